#include "sys/crypter/Crypter.h"

#include "Config.h"
#include "sys/applicationError/ApplicationError.h"
#include "sys/echo/echo.h"
#include "utils/Aes.h"
#include "utils/FrameWork.h"

#include <QStringDecoder>

#include <array>
#include <cmath>

namespace {
constexpr int base = 62;
constexpr int unitsPerFrame = 90;
constexpr int aesLineLength = 64;

struct Alphabet {
    explicit Alphabet(const QString& order)
        : symbols(order)
    {
        if (order.size() != base)
            throw ApplicationError("BASE62 needs 62 symbols");
        values.fill(-1);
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
    static const Alphabet alphabet(Config::BASE62());
    return alphabet;
}

double numberOf(QStringView numeral)
{
    const Alphabet& symbols = alphabet();
    double number = 0;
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
    QString cipher(text.size() * 4, Qt::Uninitialized);
    QChar* end = cipher.data();
    for (const QChar unit : text)
        end = writeSum(unit.unicode() + key.next(), end, marked);
    cipher.truncate(end - cipher.constData());
    return cipher;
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

    struct Work {
        QString text;
        KeyUnits key;
        QString cipher {};
        qsizetype position = 0;
    };
    const auto work = std::make_shared<Work>(Work{text, KeyUnits(key)});
    FrameWork::run(
        [work] {
            const QStringView slice = QStringView(work->text).mid(work->position, unitsPerFrame);
            work->cipher += cipherOf(slice, work->key, false);
            work->position += slice.size();
            return !slice.isEmpty();
        },
        [work, callback] { callback(work->cipher); });
}

QString Crypter::getBaseNumber(double number)
{
    if (!std::isfinite(number) || number < 0)
        return "";
    QString numeral;
    do {
        numeral.prepend(alphabet().symbols[static_cast<int>(std::fmod(number, base))]);
        number = std::floor(number / base);
    } while (number > 0);
    return numeral;
}

double Crypter::getNumberByBase(const QString& numeral)
{
    return numberOf(numeral);
}

QList<int> Crypter::parseImageKey(const QString& securityKey)
{
    if (securityKey.isNull()) {
        echo("Crypter", "parseImageKey", "Security key null!", true);
        return {};
    }
    if (securityKey.size() % 3 != 0) {
        echo("Crypter", "parseImageKey", "Security key damaged!", true);
        return {};
    }
    QList<int> tiles;
    for (qsizetype i = 0; i < securityKey.size(); i += 3)
        tiles += static_cast<int>(numberOf(securityKey.mid(i, 3).remove('.')));
    return tiles;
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
    if (const auto plain = Aes::decryptSalted(QByteArray::fromBase64(cipherText.toLatin1()), passPhrase.toUtf8())) {
        // A wrong pass phrase passes as right once in 256 times and gives random bytes.
        QStringDecoder decoder(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
        const QString text = decoder.decode(*plain);
        if (!decoder.hasError())
            return text.isNull() ? "" : text;
    }
    echo("Crypter", "decryptAES", "damaged, or enciphered under another pass phrase", true);
    return {};
}
