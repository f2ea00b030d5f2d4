/*
 * Turns styled text into bitmaps for labels, shadowed text, planes, rows with icons and titles,
 * and ends with a few small string helpers. A renderer takes a look, has TextUtils lay out a field
 * for it, measures or adjusts that field and then paints it, alone or with icons and a background,
 * into a new bitmap. The field comes back as a reference and stays with TextUtils, so each
 * renderer is done with one layout before it asks for the next.
 */
#include "gui/lightbox/UILayout.h"

#include "Config.h"
#include "gui/tabs/MainColors.h"
#include "shapes/BorderBox.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"
#include "utils/fieldLines.h"
#include "utils/fittingSize.h"

#include <algorithm>
#include <cmath>

namespace {
// What a field needs beyond its text, both edges together; half of it belongs to one edge.
constexpr double gutters = 4;
constexpr Rgb titleColour = AppTheme::WHITE;
constexpr Rgb dialogTitleColour = MainColors::DARK_BLUE;

double leastIconColumn() { return Config::fingers(0.6); }
// An unset height becomes the usual one, and nothing goes below 1, so a height of 0 still gives a
// bitmap one pixel high.
double fixedHeight(const TextLook& look, double usual = 10) { return std::max(1.0, look.height.value_or(usual)); }

// A field that follows its text makes the bitmap as narrow as the text, unless it may have several lines.
std::shared_ptr<ImageBitmapData> drawn(const TextField& field, const TextLook& look, double height)
{
    // For a look 300 wide with a text 120 wide the bitmap is 120 wide here, but 300 when several
    // lines are allowed.
    const bool isNarrow = look.autoSize == AutoSize::Left && !look.multiline;
    const double width = std::max(1.0, look.width);
    // What is too wide begins at the edge, also when it is centred.
    return TextUtils::draw(look, "UI.renderText." + look.customName, isNarrow ? std::min(width, field.width()) : width,
        height, {std::max(0.0, field.x()), 0});
}

// Below adds a solid strip under the text and also changes how the text is wrapped and how wide
// the bitmap gets.
enum class Line { None, Below };

// The field is laid out once, in shadowColor, and painted twice: first shifted by shadowYOffset
// and tinted with textColor, then untinted at the top left. The second copy covers the first where
// they overlap, so the order of the two draws decides which colour lies on top.
std::shared_ptr<ImageBitmapData> renderShadowed(
    const TextLook& look, const TextShadow& shadow, const QString& name, Line line = Line::None)
{
    TextLook text = look;
    text.textColor = shadow.shadowColor;
    // isPass counts only together with a line, and then it forces wrapping. Wrapped text needs a
    // given width, so the field may follow its text only when nothing wraps.
    text.isPass = look.isPass && line == Line::Below;
    text.wordWrap = look.wordWrap || text.isPass;
    text.autoSize = look.autoSize == AutoSize::Left && !text.wordWrap ? AutoSize::Left : AutoSize::None;
    const TextField& field = TextUtils::layOut(text);
    // This asks the caller's look, not the changed copy: text that wraps has autoSize None in the
    // copy, yet still gets its measured height if the caller wanted Left.
    const int textHeight = int(look.autoSize == AutoSize::None ? fixedHeight(look) : field.textHeight() + gutters);
    const int lineHeight = line == Line::Below ? shadow.solid : 0;
    // A line runs along the whole width of the look, also under a short text: 200 for a text 80
    // wide. A width of 1 or less counts as not given, and the field's width is used.
    const double width = line == Line::Below && look.width > 1 ? look.width : field.width();

    auto bitmap
        = make<ImageBitmapData>(name, int(width), textHeight + lineHeight, look.isTransparent, look.backgroundColor);
    bitmap->draw(field,
        {
            .matrix = Matrix::translation(0, shadow.shadowYOffset),
            .colour = ColourTransform::tint(look.textColor),
            .quality = Quality::High,
        });
    UILayout::draw(*bitmap, field, {0, 0});
    // With a text height of 24 and a solid of 2 the bitmap is 26 high and the strip takes rows 24
    // and 25. Without a line the rectangle has no height and nothing is filled. The mask sets full
    // alpha.
    bitmap->fill({0, textHeight, bitmap->width(), lineHeight}, 0xFF000000 | shadow.lineColor);
    return bitmap;
}

// The look is a copy, so the caller's width stays whole and can still size the bitmap.
TextField& layOutWithin(double width, TextLook look)
{
    look.width = width;
    return TextUtils::layOut(look);
}

// A fixed height already includes the padding; a measured one gets it on both sides: a field 20
// high with a padding of 8 makes 36.
double planeHeight(const TextLook& look, const TextField& field, double paddingV)
{
    return look.autoSize == AutoSize::None ? fixedHeight(look, 40) : field.height() + 2 * paddingV;
}

// What an icon takes off the row's width.
double iconColumn(const std::shared_ptr<Node>& icon, double padding, double least)
{
    // An icon 30 wide with a padding of 10 takes 40, or the least width if that is larger. Without
    // an icon the text gets the room.
    return icon ? std::max(icon->width() + padding, least) : 0;
}

std::shared_ptr<ImageBitmapData> renderTitle(const QString& value, double maxWidth, int fontSize, Rgb colour)
{
    // Null must be asked first, because a null string is empty too: null gives no bitmap, while an
    // empty title gives a real one of a single pixel.
    if (value.isNull())
        return nullptr;
    if (value.isEmpty())
        return make<ImageBitmapData>(QStringLiteral("TopBarEmpty"), 1, 1);
    const TextLook look {
        .text = value,
        .multiline = false,
        .align = Align::Left,
        .autoSize = AutoSize::None,
        .fontSize = fittingSize(value, fontSize, maxWidth),
        .textColor = colour,
        .isTransparent = true,
    };
    // The text may still be too wide at the size chosen above, so the laid out field is measured
    // again before anything is cut.
    TextField& field = TextUtils::layOut(look);
    if (field.charactersWithin(maxWidth - gutters) < value.size()) {
        // The dots take the place of the last three characters before the edge.
        qsizetype kept = std::max(0, field.charactersWithin(maxWidth - gutters / 2) - 3);
        // If 12 of 20 characters fit, 9 are kept and the dots fill up to 12. When the cut falls
        // inside a surrogate pair its first half goes as well, since half a pair is no character.
        if (kept > 0 && value[kept - 1].isHighSurrogate())
            --kept;
        field.setText(value.left(kept) + QLatin1String("..."));
    }
    // Up to here the field had a fixed size; now it shrinks to the final text, and its size
    // becomes that of the bitmap.
    field.setAutoSize(AutoSize::Left);
    // The look still holds the full title. The shortened one can reach the bitmap only through the
    // field kept by TextUtils, so no other layout may come in between.
    return TextUtils::draw(look, QStringLiteral("UI.renderTopBarTitle"), field.width(), field.height());
}
}

const std::shared_ptr<TextField>& UI::getTextField() { return TextUtils::getTextField(); }

std::shared_ptr<ImageBitmapData> UI::renderText(const TextLook& look)
{
    if (look.text.isNull())
        return nullptr;
    TextLook text = look;
    // Without the blank the slant of the last letter would be cut.
    if (look.isItalic)
        text.text += ' ';
    // The field holds the text with its added blank, while drawn() gets the caller's look, from
    // which it needs only the style, width and name.
    TextField& field = TextUtils::layOut(text);
    if (look.autoSize == AutoSize::None)
        field.setHeight(fixedHeight(look));
    return drawn(field, look, field.height());
}

// Shrinks the font a step at a time until the text fits the height. At size 16 with a minimum of
// 12 it tries 15, 14, 13 and 12 and then stops, even if the text is still too high; the bitmap is
// then cut at the height.
std::shared_ptr<ImageBitmapData> UI::renderTextByHeightWithMinMaxFontSize(const TextLook& look, double minFontSize)
{
    if (look.text.isNull())
        return nullptr;
    TextField& field = TextUtils::layOut(look);
    TextFormat format = field.format();
    const double height = fixedHeight(look);
    while (field.textHeight() + gutters > height && format.size - 1 >= minFontSize) {
        --format.size;
        // The format is a copy, so the new size must be set back before textHeight() can change
        // and the loop can end.
        field.setFormat(format);
    }
    // A text lower than the limit gets a lower bitmap: 20 high text makes 24, also when 40 are
    // allowed.
    field.setHeight(field.textHeight() + gutters);
    return drawn(field, look, std::min(height, field.height()));
}

std::shared_ptr<ImageBitmapData> UI::renderTextShadowed(const TextLook& look, const TextShadow& shadow)
{
    return renderShadowed(look, shadow, QStringLiteral("UI.renderTextShadowed"));
}

std::shared_ptr<ImageBitmapData> UI::renderHtmlTextShadowed(const TextLook& look, const TextShadow& shadow)
{
    TextLook html = look;
    html.isHtml = true;
    return renderShadowed(html, shadow, QStringLiteral("UI.renderHtmlTextShadowed"));
}

std::shared_ptr<ImageBitmapData> UI::renderTextShadowedUnderline(const TextLook& look, const TextShadow& shadow)
{
    return renderShadowed(look, shadow, {}, Line::Below);
}

std::shared_ptr<ImageBitmapData> UI::renderTextPlane(const TextLook& look, const TextPlane& plane)
{
    const double iconWidth = plane.icon ? plane.icon->width() + 2 * plane.paddingH : 0;
    // With a padding of 10, an icon 20 wide and no right offset, iconWidth is 40 and 60 are taken
    // from the row. In a plane 200 wide the text then has 140, from 50 to 190.
    const double besideText = 2 * plane.paddingH + iconWidth + plane.rightOffset;
    double width = std::max(1.0, look.width);
    // A width of 1 means that none was given. The text is measured on one line, without wrapping,
    // since at that width it would break everywhere; 100 wide text then makes 164 with the numbers
    // above.
    if (width == 1 && plane.isIconCenter) {
        TextLook line = look;
        line.wordWrap = false;
        width = TextUtils::layOut(line).textWidth() + gutters + besideText;
    }
    const TextField& field = layOutWithin(width - besideText, look);
    // With a centred icon the plane is just as high as the field, without vertical padding, so the
    // text is later drawn at 0.
    const double height = plane.isIconCenter ? field.height() : planeHeight(look, field, plane.paddingV);

    auto bitmap = make<ImageBitmapData>(QStringLiteral("UI.renderTextPlane"), int(width), int(height));
    if (!look.isTransparent) {
        const BorderBox::Border border {.colour = plane.borderColor, .thickness = plane.borderThickness};
        UILayout::draw(
            *bitmap, *make<BorderBox>(look.backgroundColor, border, width, height, plane.borderRadius), {0, 0});
    }
    // A centred icon goes to the left padding at half height; any other keeps the position it
    // brings along.
    if (plane.icon && plane.isIconCenter)
        UILayout::drawAround(*bitmap, *plane.icon, plane.paddingH, height / 2);
    else if (plane.icon)
        UILayout::draw(*bitmap, *plane.icon, {plane.icon->x(), plane.icon->y()});
    const double textX = plane.paddingH + iconWidth + field.x();
    UILayout::draw(*bitmap, field, {textX, plane.isIconCenter ? 0 : plane.paddingV});
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderSettingsText(const TextLook& look, const RowFrame& row)
{
    const double iconWidth = iconColumn(row.icon, row.paddingH, Config::FINGER_SIZE_DOT_5());
    // Beside a narrow icon the text still begins at 0.6 of a finger or further right, so that
    // texts in rows with small icons line up.
    const double textX = row.icon ? std::max(row.paddingH + iconWidth, 0.6 * Config::FINGER_SIZE()) : row.paddingH;
    const TextField& field = layOutWithin(look.width - row.paddingH - iconWidth, look);
    const double height = planeHeight(look, field, row.paddingV);

    auto bitmap = make<ImageBitmapData>(
        "UI.renderSettingsText." + look.customName, int(std::max(1.0, look.width)), int(height));
    if (row.icon)
        UILayout::drawAround(*bitmap, *row.icon, row.icon->x(), height / 2);
    // The text hangs from the top padding, also in a fixed height, while the icon is centred.
    UILayout::draw(*bitmap, field, {textX + field.x(), row.paddingV});
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderSettingsTextAdvanced(const TextLook& look, const RowFrame& row)
{
    // Each side keeps its padding even without an icon. At a width of 300, a padding of 10 and a
    // left column of 40, the text gets 300 - 50 - 10 = 240.
    const double left = row.paddingH + iconColumn(row.icon, row.paddingH, leastIconColumn());
    const double right = row.paddingH + iconColumn(row.icon2, row.paddingH, leastIconColumn());
    const TextField& field = layOutWithin(look.width - left - right, look);
    const double height = planeHeight(look, field, row.paddingV);

    auto bitmap = make<ImageBitmapData>(
        QStringLiteral("UI.renderSettingsTextAdvanced"), int(std::max(1.0, look.width)), int(height));
    if (row.icon)
        UILayout::drawAround(*bitmap, *row.icon, row.icon->x(), height / 2);
    // The second icon touches the right edge; its own x is not used.
    if (row.icon2)
        UILayout::drawAround(*bitmap, *row.icon2, bitmap->width() - row.icon2->width(), height / 2);
    // The text is centred here, so paddingV only adds to the height and does not place the text.
    UILayout::drawAround(*bitmap, field, left + field.x(), height / 2);
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderTopBarTitle(const QString& value, double maxWidth)
{
    return renderTitle(value, maxWidth, Config::TOP_BAR_FONT_SIZE(), titleColour);
}

std::shared_ptr<ImageBitmapData> UI::renderTopBarDialogTitle(const QString& value, double maxWidth)
{
    return renderTitle(value, maxWidth, Config::TOP_BAR_DIALOG_FONT_SIZE(), dialogTitleColour);
}

// --- Plain texts ---

bool UI::isEmpty(const QString& value)
{
    // Text of nothing but white space counts as empty, and so do null and "", as all_of holds for
    // an empty range.
    return std::all_of(value.begin(), value.end(), [](QChar character) { return character.isSpace(); });
}

QString UI::trim(const QString& text)
{
    // Only these four characters are cut. trimLeft() and trimRight() go by isSpace(), which also
    // covers others such as the no-break space.
    const auto isKept = [](QChar character) { return !QStringLiteral(" \r\n\t").contains(character); };
    const auto from = std::find_if(text.begin(), text.end(), isKept);
    // The search from the back ends at the first kept character, so a text of blanks gives length
    // 0 and not a negative one. For "  a b " from is 2 and to is 5, which leaves "a b".
    const auto to = std::find_if(text.rbegin(), std::make_reverse_iterator(from), isKept).base();
    return text.mid(from - text.begin(), to - from);
}

QString UI::trimLeft(const QString& text)
{
    const auto isSpace = [](QChar character) { return character.isSpace(); };
    return text.mid(std::find_if_not(text.begin(), text.end(), isSpace) - text.begin());
}

QString UI::trimRight(const QString& text)
{
    const auto isSpace = [](QChar character) { return character.isSpace(); };
    // The distance from the end of the reverse range is the number of characters to keep: 2 for
    // "ab ".
    return text.left(text.rend() - std::find_if_not(text.rbegin(), text.rend(), isSpace));
}

QString UI::trimFront(const QString& text, const QString& character)
{
    // front() needs at least one character. Of a longer string only the first counts, and all its
    // repeats at the front go: "007" with "0" gives "7".
    if (character.isEmpty())
        return text;
    const auto isIt = [first = character.front()](QChar one) { return one == first; };
    return text.mid(std::find_if_not(text.begin(), text.end(), isIt) - text.begin());
}

QString UI::stringToCharacter(const QString& text) { return text.left(1); }

QString UI::tracedObj(const QJsonObject& object) { return fieldLines(object); }
