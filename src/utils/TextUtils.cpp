/*
 * Lays texts out in one shared text field and paints that field into bitmaps; the other functions
 * are string helpers that keep no state. A look goes through layOut, which resets and fills the
 * field, then through draw, which paints whatever the field holds, and in places through cropped,
 * which cuts the painting down to a box. Since the field is shared, its measures must be read and
 * its content drawn before the next layout. When a look asks for it, truncate shortens a line and
 * measures the field again after each cut.
 */
#include "utils/TextUtils.h"

#include "Config.h"
#include "platform/Sprite.h"
#include "platform/Stage.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/TextFieldSettings.h"
#include "utils/fittingLength.h"

#include <QUrl>

#include <algorithm>
#include <cmath>

namespace {
// The field is larger than its text by this much in total, so room for letters is the width less
// this.
constexpr int gutters = 4;
constexpr int longestText = 10000; // nobody reads more, and a peer may send much more
constexpr int longestLine = 500;
constexpr double highestImage = 20000;
constexpr QLatin1String dots("...");
constexpr QLatin1String invoiceMark(Config::BOUNDS_INVOICE);

// Gives the text's length when there is no break, so a minimum taken with it then changes nothing.
int firstBreak(const QString& text)
{
    const auto isBreak = [](QChar c) { return c == QLatin1Char('\n') || c == QLatin1Char('\r'); };
    return int(std::find_if(text.begin(), text.end(), isBreak) - text.begin());
}

// With AutoSize::Left a short text gives a narrow field. A long one is not measured to its end.
TextField& layOutInBox(TextLook look)
{
    // Wrapped text needs the full width to wrap in, so only unwrapped text may get a narrower
    // field.
    const bool mayBeNarrow = look.autoSize == AutoSize::Left && !look.wordWrap;
    look.autoSize = AutoSize::None;
    look.width = std::floor(look.width);
    TextField& field = TextUtils::layOut(look);
    const double most = field.width();
    // A single line that does not fit keeps the full width; otherwise the field shrinks to its
    // text. With 100 wide text in a 300 wide look the field becomes 104 wide.
    if (mayBeNarrow && (field.lineCount() > 1 || field.charactersWithin(most - gutters) >= field.text().size()))
        field.setWidth(std::min(most, field.textWidth() + gutters));
    field.setHeight(std::min(highestImage, field.height()));
    return field;
}

// Takes the bitmap over: it is disposed of once the box is copied, so the caller may go on only
// with the result.
std::shared_ptr<ImageBitmapData> cropped(
    const std::shared_ptr<ImageBitmapData>& bitmap, const QRect& box, const QString& name)
{
    auto result = make<ImageBitmapData>(name, box.width(), box.height());
    result->copyPixels(*bitmap, box, {0, 0});
    bitmap->dispose();
    return result;
}

bool isNumber(const QString& pair) { return !std::isnan(Convert::parseNumber(pair)); }

// "word12345678" shortened to its first two and last two digits.
std::optional<QString> shortDefaultName(const QString& name, const QString& word)
{
    // This is also where the digits begin. A name with at most four characters after the word
    // stays whole, as two digits, two dots and two digits would not be shorter.
    const int digits = int(word.size());
    if (name.size() <= digits + 4 || !name.startsWith(word, Qt::CaseInsensitive) || !isNumber(name.mid(digits, 2))
        || !isNumber(name.right(2)))
        return {};
    return name.left(digits + 2) + QLatin1String("..") + name.right(2);
}
}

const std::shared_ptr<TextField>& TextUtils::getTextField()
{
    // Allocated once and never destroyed, so references to it hold until the program ends.
    static auto* field = new std::shared_ptr<TextField>(make<TextField>());
    return *field;
}

TextField& TextUtils::layOut(const TextLook& look)
{
    TextField& field = *getTextField();
    field.setText({});
    // The field must not follow its text while it is being set up, or the width set below would
    // not hold.
    field.setAutoSize(AutoSize::None);
    field.setEditing({.password = look.isPass});
    field.setMultiline(look.multiline);
    field.setWordWrap(look.wordWrap);
    field.setFormat({
        .font = look.customFont.isEmpty() ? Config::defaultFontName : look.customFont,
        .size = look.fontSize,
        .colour = look.textColor,
        .bold = look.bold,
        .italic = look.isItalic,
        .underline = look.isUnderlined,
        .align = look.align,
    });
    field.setPosition(0, 0);
    field.setWidth(std::max(1.0, look.width));
    const QString text = look.text.left(longestText);
    look.isHtml ? field.setHtml(text) : field.setText(text);
    if (look.truncate)
        truncate(field);
    // Comes after truncate, which measures against the width of the look and needs a field that
    // keeps it.
    field.setAutoSize(look.autoSize);
    if (look.autoSize == AutoSize::None)
        field.setHeight(field.textHeight() + gutters);
    return field;
}

// Paints the shared field, so layOut must have run for the same look. The look given here decides
// only the ground and its transparency; the letters come from the field. The horizontal offset is
// rounded to whole pixels, the vertical one is taken as it is.
std::shared_ptr<ImageBitmapData> TextUtils::draw(
    const TextLook& look, const QString& name, double width, double height, QPointF at)
{
    auto bitmap = make<ImageBitmapData>(name, int(width), int(height), look.isTransparent, look.backgroundColor);
    bitmap->draw(
        *getTextField(), {.matrix = Matrix::translation(std::round(at.x()), at.y()), .quality = Quality::High});
    return bitmap;
}

std::shared_ptr<ImageBitmapData> TextUtils::createTextFieldData(const TextLook& look, TextField::Line* textLineMetrics)
{
    const int height = int(look.height.value_or(0));
    // These heights count as not given: the bitmap then takes the height of the laid out text.
    const bool fitsText = height <= 1 || height == 10;
    TextLook shortened = look;
    shortened.truncate = look.truncate && !look.multiline && fitsText;
    TextField& field = layOutInBox(shortened);
    // Copied now, because the field is emptied before the ascent is worked out.
    const TextField::Line first = field.line(0);

    // Accents of capitals rise above their line. Where none do, the empty rows are cut off again.
    const int above = look.isTransparent ? int(std::ceil(look.fontSize / 4)) : 0;
    // The text is drawn lower by the rows added on top. At font size 26 these are 7, since 6.5 is
    // rounded up.
    const auto bitmap = draw(look, QStringLiteral("TextUtils.temp_1"), field.width(),
        above + (fitsText ? field.height() : height), {0, double(above)});
    QRect visible = bitmap->visibleBox();
    // Where nothing is visible, as with blanks alone, the box keeps its size and loses just the
    // added rows.
    if (visible.isEmpty())
        visible = bitmap->rect().adjusted(0, above, 0, 0);
    field.setText({});
    // The box may begin below the top of the painting, so its offset is taken off. With 7 rows
    // above, a line at 2, an ascent of 24 and a box from 10 on, the result is 23.
    if (textLineMetrics)
        textLineMetrics->ascent = above + first.y + first.ascent - visible.y(); // in the bitmap
    return cropped(bitmap, visible, QStringLiteral("TextUtils.text"));
}

std::vector<std::shared_ptr<ImageBitmapData>> TextUtils::createTextFieldImage(
    const TextLook& look, int maxHeight, bool needTrimming)
{
    TextField& field = layOutInBox(look);
    const int height = int(field.height());
    std::vector<std::shared_ptr<ImageBitmapData>> pieces;
    // With a step of 0 the loop would never end. A height of 3200 and steps of 1500 give pieces of
    // 1500, 1500 and 200.
    const int most = std::max(1, maxHeight);
    for (int top = 0; top < height; top += most) {
        auto piece = draw(look, QStringLiteral("TextUtils.createTextFieldImage"), field.width(),
            std::min(most, height - top), {0, double(-top)});
        QRect visible = piece->visibleBox();
        // A piece without anything visible keeps its full height, so a gap within a long text
        // stays as large as it was.
        if (needTrimming && !visible.isEmpty()) {
            // Only the ends lose empty rows, or the pieces would not join.
            if (top > 0)
                visible.setTop(0);
            if (top + most < height)
                visible.setBottom(piece->height() - 1);
            piece = cropped(piece, visible, QStringLiteral("TextUtils.getTrimmed"));
        }
        pieces.push_back(piece);
    }
    field.setText({});
    return pieces;
}

std::shared_ptr<ImageBitmapData> TextUtils::createbutton(const TextFieldSettings& text, const ButtonImage& look)
{
    const TextField& field = layOut({
        .text = text.text,
        .multiline = false,
        .align = Align::Left,
        .fontSize = text.size,
        .textColor = text.color,
    });
    // A padding or width of -1 means that none was given.
    const double down = look.verticalPadding == -1 ? Config::MARGIN() : look.verticalPadding;
    double across = look.sidePadding == -1 ? 4 * Config::MARGIN() : look.sidePadding;
    double width = field.width() + 2 * across;
    if (look.overridedWidth != -1) {
        width = look.overridedWidth;
        // A given width replaces the side padding and centres the text: 300 for a field 100 wide
        // leaves 100 on each side.
        across = (width - field.width()) / 2;
    }
    const double height = field.height() + 2 * down;
    const int outline = look.outlineColor ? std::max(1, int(0.02 * Config::FINGER_SIZE())) : 0;

    const auto pill = make<Sprite>();
    Graphics& graphics = pill->graphics();
    if (look.outlineColor)
        graphics.lineStyle(outline, *look.outlineColor);
    graphics.beginFill(look.backgroundColor, look.backgroundAlpha);
    graphics.drawRoundRect(0, 0, width, height, height);
    graphics.endFill();

    // The line runs along the edge with half its thickness outside. The bitmap therefore grows by
    // one thickness, and the pill moves in by half of it.
    auto bitmap = make<ImageBitmapData>(
        QStringLiteral("TextUtils.createbutton"), int(std::ceil(width + outline)), int(std::ceil(height + outline)));
    bitmap->draw(*pill, {.matrix = Matrix::translation(outline / 2.0, outline / 2.0), .quality = Quality::High});
    bitmap->draw(field, {.matrix = Matrix::translation(across, down)});
    return bitmap;
}

void TextUtils::truncate(TextField& field)
{
    const double most = field.width() - gutters;
    const QString text = field.text();
    // Text that wraps, or whose lines all fit, may keep its lines. Anything else ends up as a
    // single line.
    if (field.multiline() && (field.wordWrap() || field.textWidth() <= most))
        return;
    // Cut before measuring, which would otherwise lay out thousands of characters. The full text
    // is still compared below, so such a line gets its dots as well.
    if (text.size() > longestLine)
        field.cut(longestLine);
    const int kept = std::min(field.charactersWithin(most), firstBreak(text));
    // The dots take the place of a few characters.
    if (kept < text.size())
        fittingLength(text, kept, [&field, most](int length) {
            // The test passes when the shortened text fits together with its three dots. If 20
            // characters fit without them, 20 are tried with dots, then 19, and so on; at 0 the
            // dots stand alone.
            field.cut(length, dots);
            return field.charactersWithin(most) >= length + dots.size();
        });
}

QString TextUtils::getServerName(const QString& url)
{
    if (!url.contains(QLatin1String("://")))
        return {};
    // As whoever opens it reads it: in front of an "@" may stand anything.
    const QUrl address(url);
    const QString host = address.host();
    // Signs of other alphabets look like those of a known host, or like its end.
    const bool isPlain = std::ranges::all_of(host, [](QChar c) { return c.unicode() <= 0xFF; });
    // One character above Latin-1 is enough to show the whole host in its "xn--" form, where a
    // lookalike letter stands out.
    return isPlain ? host : address.host(QUrl::FullyEncoded);
}

QString TextUtils::clearDelimeters(QString text)
{
    // The characters are dropped, not replaced by blanks: "a\nb" becomes "ab".
    for (const char delimiter : {'\r', '\n', '\b'})
        text.remove(QLatin1Char(delimiter));
    return text;
}

// Each kind of character counts once, however often it occurs, and lengths from 9 and from 16 on
// add one each. "Abcdef12!" has all four kinds and 9 characters, which makes 5; an empty password
// gets 0.
int TextUtils::getPassStrenghtLevel(const QString& password)
{
    const auto between = [](QChar c, char16_t from, char16_t to) { return c.unicode() >= from && c.unicode() <= to; };
    bool digit = false;
    bool lower = false;
    bool upper = false;
    bool other = false;
    for (const QChar c : password) {
        if (between(c, u'0', u'9'))
            digit = true;
        else if (between(c, u'a', u'z') || between(c, u'а', u'я'))
            lower = true;
        else if (between(c, u'A', u'Z') || between(c, u'А', u'Я'))
            upper = true;
        else
            other = true;
    }
    return digit + lower + upper + other + (password.size() > 8) + (password.size() > 15);
}

QString TextUtils::parseChatInvoiceText(const QString& text)
{
    // The text begins with the mark, so section 0 is empty and section 1 is what stands between
    // the first mark and the second, or the end if there is no second.
    return text.startsWith(invoiceMark) ? text.section(QString(invoiceMark), 1, 1) : text;
}

QString TextUtils::generateRandomString(int length)
{
    constexpr char characters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    constexpr int count = int(sizeof(characters)) - 1;
    QString text;
    // Rejected bytes leave the text short, so fresh ones are drawn until it is full. Of 62
    // characters four rounds fit into a byte: 248 to 255 are skipped, and 130 gives index 6, a
    // "G".
    while (text.size() < length) {
        // What lies beyond the last whole multiple would favour the first characters.
        for (const char byte : Digest::randomBytes(length))
            if (const int value = quint8(byte); value < 256 / count * count && text.size() < length)
                text += QLatin1Char(characters[value % count]);
    }
    return text;
}

bool TextUtils::isAvatarLetterSupported(QChar letter)
{
    const char16_t code = letter.unicode();
    // This letter lies outside the alphabet's continuous range and has to be named.
    return (code >= u'a' && code <= u'z') || (code >= u'A' && code <= u'Z') || (code >= u'А' && code <= u'я')
        || code == u'ё';
}

QString TextUtils::checkForNumber(const QString& name)
{
    // The word with the blank goes first: for "user 12345678" the bare word would take the blank
    // and the "1" for the first two digits.
    if (const auto shorter = shortDefaultName(name, QStringLiteral("user ")))
        return *shorter;
    return shortDefaultName(name, QStringLiteral("user")).value_or(name);
}

QString TextUtils::toReadbleFileSize(qint64 bytes)
{
    constexpr const char* units[] = {"bytes", "kb", "MB", "GB", "TB", "PB"};
    // Zero and negative sizes have no text at all. Otherwise 500 gives "500.00 bytes" and 1536
    // gives "1.50 kb".
    if (bytes <= 0)
        return {};
    double size = double(bytes);
    std::size_t unit = 0;
    // Stops at the last unit, so larger sizes stay in it with a number above 1024.
    for (; size >= 1024 && unit + 1 < std::size(units); ++unit)
        size /= 1024;
    return QString::number(size, 'f', 2) + QLatin1Char(' ') + QLatin1String(units[unit]);
}

QString TextUtils::formatTime(double milliseconds)
{
    if (std::isnan(milliseconds))
        return {};
    // Fractions of a second are dropped: 65999 still gives "01:05". Hours appear from 3600 seconds
    // on.
    const auto seconds = qint64(milliseconds / 1000);
    const auto digits = [](qint64 number) { return QStringLiteral("%1").arg(number, 2, 10, QLatin1Char('0')); };
    const QString rest = digits(seconds / 60 % 60) + QLatin1Char(':') + digits(seconds % 60);
    return seconds < 3600 ? rest : digits(seconds / 3600) + QLatin1Char(':') + rest;
}

QString TextUtils::getHTMLTemplate(QString body)
{
    // HTML would show tabs and line breaks as mere blanks. Markup in the body takes effect, so
    // plain text has to be escaped before it comes here.
    body.replace(QLatin1Char('\t'), QLatin1String("&#9;")).replace(QLatin1Char('\n'), QLatin1String("<br>"));
    return QStringLiteral(
               "<!DOCTYPE html><html><head><meta charset='UTF-8'><meta name='viewport' content='width=device-width, "
               "initial-scale=1, user-scalable=no'><title>title</title></head><body style='font-family:Helvetica "
               "Neue,Helvetica,Arial,sans-serif;color:#3e4756;padding:")
        + QString::number(Config::MARGIN()) + QLatin1String("px;'>") + body + QLatin1String("</body></html>");
}

QString TextUtils::objectToString(
    const ObjectDescription& object, bool omitNull, int depth, int indent, const QString& prefix)
{
    QString text = QStringLiteral("|\t").repeated(indent) + QLatin1Char('[')
        + (prefix.isEmpty() ? QString() : prefix + QLatin1Char(':')) + object.className;
    std::map<QString, QString> values = object.values;
    // At the last level inner objects are only named, sorted among the values; above it each gets
    // a line of its own, indented by one more step and led by its name.
    if (depth <= 0)
        for (const auto& [name, inner] : object.objects)
            values[name] = QLatin1String("[object ") + inner.className + QLatin1Char(']');
    for (const auto& [name, value] : values)
        if (!omitNull || !value.isEmpty())
            text += QLatin1String(" | ") + name + QLatin1String(" = ")
                + (value.isNull() ? QStringLiteral("null") : value);
    text += QLatin1Char(']');
    if (depth > 0)
        for (const auto& [name, inner] : object.objects)
            text += QLatin1Char('\n') + objectToString(inner, omitNull, depth - 1, indent + 1, name);
    return text;
}
