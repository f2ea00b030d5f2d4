/*
 * Enciphers texts by adding key units and writing the sums in base 62, converts numbers to and
 * from base 62, scrambles pictures tile by tile and handles AES under a pass phrase. Texts,
 * numbers and picture keys share one alphabet, so both ends need the same order of symbols.
 * KeyUnits remembers the place in the key, so one object has to serve a text from its first unit
 * to its last. Tiles gives both picture methods the same numbering. cryptAsync and cryptImage work
 * in slices through FrameWork and answer at the end.
 */
#include "sys/crypter/Crypter.h"

#include "Config.h"
#include "sys/applicationError/ApplicationError.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/Aes.h"
#include "utils/FrameWork.h"
#include "utils/GeometryUtils.h"

#include <QElapsedTimer>
#include <QStringDecoder>

#include <array>
#include <cmath>

namespace {
constexpr int base = 62;
constexpr int unitsAtOnce = 90;
constexpr qint64 millisecondsPerFrame = 2;
constexpr int aesLineLength = 64;
constexpr int tilesPerFrame = 500;
constexpr Argb noTile = 0xFF1100FF; // stays visible wherever no tile lands

struct Alphabet {
    explicit Alphabet(const QString& order)
        : symbols(order)
    {
        if (order.size() != base)
            throw ApplicationError("BASE62 needs 62 symbols");
        values.fill(-1);
        // The mask keeps the index within the 128 entries, whatever the configured character.
        for (int i = 0; i < base; ++i)
            values[order[i].unicode() & 127] = i;
    }

    // What is no symbol counts as -1.
    int valueOf(QChar symbol) const { return symbol.unicode() < values.size() ? values[symbol.unicode()] : -1; }

    QString symbols;
    std::array<int, 128> values;
};

const Alphabet& alphabet()
{
    // Built at the first use, so a BASE62 that changes later has no effect.
    static const Alphabet alphabet(Config::BASE62());
    return alphabet;
}

double numberOf(QStringView numeral)
{
    const Alphabet& symbols = alphabet();
    double number = 0;
    // Symbols of value 1 and 2 give 1 * 62 + 2 = 64. An empty numeral gives 0.
    for (const QChar symbol : numeral)
        number = number * base + symbols.valueOf(symbol);
    return number;
}

// The units of a key in turn, again and again.
class KeyUnits {
public:
    explicit KeyUnits(const QString& key)
        : m_key(key)
    {
    }

    int next()
    {
        // The key must not be empty, as nothing here checks it; callers turn an empty key away
        // before they make a KeyUnits.
        const int code = m_key[m_position].unicode();
        m_position = m_position + 1 < m_key.size() ? m_position + 1 : 0;
        return code;
    }

private:
    QString m_key;
    qsizetype m_position = 0;
};

// A sum of two units has at most three symbols.
QChar* writeSum(int sum, QChar* to, bool marked)
{
    const QChar* symbols = alphabet().symbols.constData();
    // With marks a sum takes two or four characters: 40 is "." and one symbol, 169 is the symbols
    // of 2 and 45, and 3844 is "-" and the symbols of 1, 0 and 0. decrypt relies on these lengths.
    if (sum < base) {
        if (marked)
            *to++ = '.';
    } else if (sum < base * base) {
        *to++ = symbols[sum / base];
    } else {
        if (marked)
            *to++ = '-';
        *to++ = symbols[sum / (base * base)];
        *to++ = symbols[sum / base % base];
    }
    *to++ = symbols[sum % base];
    return to;
}

QString cipherOf(QStringView text, KeyUnits& key, bool marked)
{
    // Four characters are the most a unit can take, a mark and three symbols; the unused rest is
    // cut off below.
    QString cipher(text.size() * 4, Qt::Uninitialized);
    QChar* end = cipher.data();
    for (const QChar unit : text)
        end = writeSum(unit.unicode() + key.next(), end, marked);
    cipher.truncate(end - cipher.constData());
    return cipher;
}

// The tiles of a picture, numbered row by row.
class Tiles {
public:
    Tiles(const Pixels& picture, std::size_t count)
    {
        // A key of 100 entries asks for 10 tiles a side. A count of 0 ends here, before the
        // divisions.
        const int perSide = static_cast<int>(std::sqrt(count));
        if (perSide == 0 || picture.width() < perSide || picture.height() < perSide)
            return;
        m_width = picture.width() / perSide;
        m_height = picture.height() / perSide;
        // Counted from the tile width and not taken from perSide: 19 pixels at 10 a side make
        // tiles of 1 pixel, and so 19 in a row.
        m_perRow = picture.width() / m_width;
        // The row added is for the strip beneath the last full one: a height of 105 with tiles of
        // 10 has ten full rows and 5 pixels over.
        m_count = m_perRow * (picture.height() / m_height + 1);
    }

    // No tiles to cut: too small a picture, or no key.
    bool none() const { return m_count == 0; }
    bool has(int tile) const { return tile >= 0 && tile < m_count; }
    // With 10 tiles of 10 by 8 pixels in a row, tile 23 lies in column 3 of row 2, at (30, 16).
    // Ask has or none first, since m_perRow is 0 without tiles.
    QRect box(int tile) const { return {tile % m_perRow * m_width, tile / m_perRow * m_height, m_width, m_height}; }

private:
    int m_width = 0;
    int m_height = 0;
    int m_perRow = 0;
    int m_count = 0;
};

// Scaled to fill the size, centred and cropped.
std::shared_ptr<ImageBitmapData> cover(const ImageBitmapData& picture, int width, int height)
{
    auto covering = make<ImageBitmapData>(picture.name(), width, height);
    covering->draw(picture, {.matrix = GeometryUtils::covering(picture.rect().size(), QSizeF(width, height))});
    return covering;
}
}

QString Crypter::crypt(const QString& text, const QString& key)
{
    if (text.isNull())
        return "";
    if (key.isEmpty())
        return "NO KEY!";
    KeyUnits units(key);
    return cipherOf(text, units, true);
}

QString Crypter::decrypt(const QString& cipherText, const QString& key)
{
    // crypt writes two or four characters for each unit, so a text of odd length is none of its
    // whole ciphers and comes back as it is.
    if (key.isEmpty() || cipherText.size() % 2 != 0)
        return cipherText;

    const Alphabet& symbols = alphabet();
    KeyUnits units(key);
    QString text(cipherText.size() / 2, Qt::Uninitialized);
    QChar* end = text.data();
    const QChar* at = cipherText.constData();
    const QChar* const stop = at + cipherText.size();
    while (at < stop) {
        int sum = 0;
        if (*at == '-') {
            // A text cut short may end within the group.
            const QChar* const groupEnd = qMin(at + 4, stop);
            while (++at < groupEnd)
                sum = sum * base + symbols.valueOf(*at);
        } else {
            sum = *at == '.' ? 0 : symbols.valueOf(*at) * base;
            // The second character is there, because the length is even and each earlier group
            // took two or four.
            sum += symbols.valueOf(at[1]);
            at += 2;
        }
        *end++ = QChar(static_cast<char16_t>(sum - units.next()));
    }
    text.truncate(end - text.constData());
    return text;
}

void Crypter::cryptAsync(const QString& text, const QString& key, const Answer<QString>& callback)
{
    if (key.isEmpty() || text.isNull()) {
        callback(text.isNull() ? "" : text);
        return;
    }
    echo("Crypter", "cryptAsync", "start encrypting");

    // Shared by the step and the final answer, so that the place in the text and in the key lasts
    // from one frame to the next.
    struct Work {
        QString text;
        KeyUnits key;
        QString cipher {};
        qsizetype position = 0;
    };
    const auto work = std::make_shared<Work>(Work {text, KeyUnits(key)});
    FrameWork::run(
        [work] {
            QElapsedTimer timer;
            timer.start();
            // The clock is read once per slice of 90 units, so a frame can overrun its time by at
            // most the slice in hand.
            while (work->position < work->text.size() && timer.elapsed() < millisecondsPerFrame) {
                const QStringView slice = QStringView(work->text).mid(work->position, unitsAtOnce);
                work->cipher += cipherOf(slice, work->key, false);
                work->position += slice.size();
            }
            return work->position < work->text.size();
        },
        [work, callback] { callback(work->cipher); });
}

QString Crypter::getBaseNumber(double number)
{
    // Infinity would stay infinite under the division below, and the loop would not end.
    if (!std::isfinite(number) || number < 0)
        return "";
    QString numeral;
    // The lowest digit comes first and is put in front: 64 gives 2, then 1. The test at the end
    // lets 0 have one symbol.
    do {
        numeral.prepend(alphabet().symbols[static_cast<int>(std::fmod(number, base))]);
        number = std::floor(number / base);
    } while (number > 0);
    return numeral;
}

double Crypter::getNumberByBase(const QString& numeral) { return numberOf(numeral); }

std::vector<int> Crypter::parseImageKey(const QString& securityKey)
{
    if (securityKey.isNull()) {
        echo("Crypter", "parseImageKey", "Security key null!", true);
        return {};
    }
    if (securityKey.size() % 3 != 0) {
        echo("Crypter", "parseImageKey", "Security key damaged!", true);
        return {};
    }
    std::vector<int> tiles;
    // Each tile number takes three characters. Dots fill up the shorter ones and are removed
    // before reading.
    for (qsizetype i = 0; i < securityKey.size(); i += 3)
        tiles.push_back(static_cast<int>(numberOf(securityKey.mid(i, 3).remove('.'))));
    return tiles;
}

std::shared_ptr<ImageBitmapData> Crypter::decryptImage(const Pixels& bitmap, const std::vector<int>& tiles)
{
    auto clear = make<ImageBitmapData>("uncrypted image", bitmap.width(), bitmap.height(), true, noTile);
    const Tiles grid(bitmap, tiles.size());
    // Without a grid the picture is copied whole, and the loop below then moves nothing, as has
    // refuses each number.
    if (grid.none())
        clear->copyPixels(bitmap, bitmap.rect(), {0, 0});
    for (int n = 0; n < static_cast<int>(tiles.size()); ++n) {
        // With tiles[0] = 5, tile 5 of the scrambled picture goes to place 0. A number outside the
        // grid leaves its place in the fill colour.
        if (grid.has(tiles[n]))
            clear->copyPixels(bitmap, grid.box(tiles[n]), grid.box(n).topLeft());
    }
    return clear;
}

void Crypter::cryptImage(const std::shared_ptr<ImageBitmapData>& bitmap, const std::vector<int>& tiles,
    const Answer<std::shared_ptr<ImageBitmapData>>& callback)
{
    if (tiles.empty()) {
        echo("Crypter", "cryptImage", "no key!", true);
        return;
    }
    if (!bitmap || Tiles(*bitmap, tiles.size()).none()) {
        echo("Crypter", "cryptImage", "no image!", true);
        return;
    }

    struct Work {
        std::shared_ptr<ImageBitmapData> source;
        Tiles grid;
        std::shared_ptr<ImageBitmapData> scrambled;
        std::vector<int> tiles;
        std::size_t next = 0;
    };
    const int perSide = static_cast<int>(std::sqrt(tiles.size()));
    // Both sides are rounded down to a multiple of perSide, 105 to 100 at 10 a side, so that no
    // strip is left over. The check above has made sure that neither side becomes 0.
    const auto source = cover(*bitmap, bitmap->width() / perSide * perSide, bitmap->height() / perSide * perSide);
    const auto work = std::make_shared<Work>(Work {source, Tiles(*source, tiles.size()),
        make<ImageBitmapData>(bitmap->name() + ".crypted", source->width(), source->height()), tiles});
    FrameWork::run(
        [work] {
            const std::size_t end = qMin(work->next + tilesPerFrame, work->tiles.size());
            if (work->next == end)
                return false;
            for (; work->next < end; ++work->next) {
                // The reverse of decryptImage: with tiles[0] = 5, tile 0 goes to place 5. The
                // numbers must differ, or a later tile overwrites an earlier one.
                const int place = work->tiles[work->next];
                if (work->grid.has(place))
                    work->scrambled->copyPixels(
                        *work->source, work->grid.box(work->next), work->grid.box(place).topLeft());
            }
            // True after the last slice too; the next call finds nothing left and ends the run.
            // 1,200 tiles take slices of 500, 500 and 200, and then that call.
            return true;
        },
        [work, bitmap, callback] {
            // Both pictures are freed before the answer, so the caller must leave the bitmap alone
            // from the call on. The receiver gets the scrambled one.
            work->source->dispose();
            bitmap->dispose();
            callback(work->scrambled);
        });
}

QString Crypter::cryptAES(const QString& text, const QString& passPhrase)
{
    const QByteArray cipher = Aes::encryptSalted(text.toUtf8(), passPhrase.toUtf8()).toBase64();
    // Readers know the line feed behind a single line, and only there.
    if (cipher.size() <= aesLineLength)
        return QString::fromLatin1(cipher + '\n');
    QByteArrayList lines;
    for (qsizetype i = 0; i < cipher.size(); i += aesLineLength)
        lines += cipher.mid(i, aesLineLength);
    return QString::fromLatin1(lines.join('\n'));
}

QString Crypter::decryptAES(const QString& cipherText, const QString& passPhrase)
{
    // fromBase64 skips characters outside the alphabet, so the line feeds of cryptAES need no
    // removal.
    if (const auto plain = Aes::decryptSalted(QByteArray::fromBase64(cipherText.toLatin1()), passPhrase.toUtf8())) {
        // A wrong pass phrase passes as right once in 256 times and gives random bytes.
        QStringDecoder decoder(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
        const QString text = decoder.decode(*plain);
        // An empty text is returned as non-null, because null means failure to the caller.
        if (!decoder.hasError())
            return text.isNull() ? "" : text;
    }
    echo("Crypter", "decryptAES", "damaged, or enciphered under another pass phrase", true);
    return {};
}
