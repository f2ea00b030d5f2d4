/*
 * Draws buttons, check boxes and settings rows into new bitmaps and hands these to the caller.
 * Where there is a ground, it goes into the bitmap before the icons and texts, which it would
 * cover otherwise. Captions are fields that TextUtils::layOut gives by reference, so nothing here
 * keeps or frees them, while row texts are bitmaps that are copied in and then disposed. UILayout
 * does the placing: callers give a left edge and the height of a middle line, and it turns these
 * into whole pixels.
 */
#include "gui/lightbox/UILayout.h"

#include "Config.h"
#include "platform/Picture.h"
#include "shapes/BorderBox.h"
#include "shapes/Box3D.h"
#include "sys/assets/makeIcon.h"
#include "utils/TextUtils.h"

namespace {
// Used at both sides of a centred caption, and between an icon and its caption.
constexpr double padding = 10; // a fixed number of pixels
constexpr Rgb lockGreen = 0x63C02B;

double captionSize() { return 0.28 * Config::FINGER_SIZE(); }
int rowGap() { return Config::fingers(0.06); }

// Fractions are cut off and a side is at least one pixel: 80.9 by 0 becomes 80 by 1.
std::shared_ptr<ImageBitmapData> newBitmap(const QString& name, double width, double height)
{
    return make<ImageBitmapData>(name, int(std::max(1.0, width)), int(std::max(1.0, height)));
}

// One line; what is too long ends at the edge.
TextField& layOutCaption(const QString& text, Rgb colour, double width, Align align = Align::Center)
{
    // The field keeps the given width instead of shrinking to its text, as the alignment needs
    // that room to work in.
    return TextUtils::layOut({
        .text = text,
        .width = width,
        .multiline = false,
        .align = align,
        .autoSize = AutoSize::None,
        .fontSize = captionSize(),
        .textColor = colour,
    });
}

// The box takes the whole bitmap, its side included, so callers take the side height off before
// they centre anything on the front. A negative side height becomes 0, because converting a
// negative double to uint is undefined.
void drawRaisedBox(Pixels& bitmap, const ButtonLook& look)
{
    const auto box = make<Box3D>(
        look.fillColor, look.sideColor, bitmap.width(), bitmap.height(), uint(std::max(0.0, look.sideHeight)));
    box->setRadius(look.borderRadius);
    box->setAllowRedraw(true);
    UILayout::draw(bitmap, *box, {0, 0});
}

void drawFlatBox(Pixels& bitmap, Rgb fill, Rgb border, double corner)
{
    UILayout::draw(bitmap,
        *make<BorderBox>(fill, BorderBox::Border {.colour = border}, bitmap.width(), bitmap.height(), corner), {0, 0});
}

// What is too long for the room ends in dots, if something stands beside it.
std::shared_ptr<ImageBitmapData> drawnFlat(
    const FlatButtonLook& look, const QString& name, double inset, Align align, double beside = 0)
{
    auto bitmap = newBitmap(name, look.width, look.height);
    drawFlatBox(*bitmap, look.fillColor, look.borderColor, look.borderRadius);
    // For a dropdown of 300 by 50 with an inset of 20, beside is 18 and the caption gets 300 - 40
    // - 18 = 242 pixels, from 20 to 262.
    TextField& caption = layOutCaption(look.text, look.textColor, bitmap->width() - 2 * inset - beside, align);
    if (beside > 0)
        TextUtils::truncate(caption);
    UILayout::drawAround(*bitmap, caption, inset, bitmap->height() / 2.0);
    return bitmap;
}

std::shared_ptr<ImageBitmapData> renderIcon(IconId icon, double fitWidth, double fitHeight)
{
    return UILayout::ownIcon(icon, fitWidth, fitHeight, "UI.renderButtonBitmapByClass." + iconName(icon));
}

// The caller owns the bitmap and has to dispose it. If a line is passed, it receives the metrics
// of the text, from which the ascent is used to find the baseline.
std::shared_ptr<ImageBitmapData> renderRowText(
    const TextFieldSettings& text, double width, TextField::Line* line = nullptr)
{
    return TextUtils::createTextFieldData(
        {
            .text = text.text,
            .width = width,
            .multiline = false,
            .align = Align::Left,
            .fontSize = text.size,
            .textColor = text.color,
            .isTransparent = true,
            .truncate = true,
        },
        line);
}

// How far a capital rises above its line.
double capitalHeight(TextFieldSettings text)
{
    // The letter is really rendered, as the ascent comes from a finished line. A width of twice
    // the font size leaves the H enough room not to be truncated. The settings come by value, so
    // the caller's title keeps its text.
    TextField::Line line;
    text.text = QStringLiteral("H");
    UI::disposeBMD(renderRowText(text, 2 * text.size, &line));
    return line.ascent;
}

// From the right edge to the left: gives where the room for the other texts ends.
double drawRightEnd(ImageBitmapData& bitmap, const SettingsRowLook& look)
{
    const double middle = bitmap.height() / 2.0;
    // Each part moves this edge left by its own width and a margin. In a row of 400 with a margin
    // of 10, an icon of 30 stands at 370 and a text of 80 at 280, and 270 is returned. Without
    // both it stays at the full width.
    double right = bitmap.width();
    if (look.iconRight) {
        right -= look.iconRight->width();
        UILayout::drawAround(bitmap, *look.iconRight, right, middle);
        right -= Config::MARGIN();
    }
    if (look.rightText) {
        const TextField& field = TextUtils::layOut({
            .text = look.rightText->text,
            .multiline = false,
            .align = look.rightText->align,
            .fontSize = look.rightText->size,
            .textColor = look.rightText->color,
        });
        right -= field.width();
        UILayout::drawAround(bitmap, field, right, middle - 1);
        right -= Config::MARGIN();
    }
    return right;
}
}

std::shared_ptr<ImageBitmapData> UI::renderButton(const ButtonLook& look)
{
    auto bitmap = newBitmap(QStringLiteral("UI.renderButton"), look.width, look.height);
    drawRaisedBox(*bitmap, look);
    const TextField& caption = layOutCaption(look.text, look.textColor, bitmap->width() - 2 * padding);
    // The middle of the front, without the side below it: a height of 60 and a side of 4 give 28.
    UILayout::drawAround(*bitmap, caption, padding, (bitmap->height() - look.sideHeight) / 2);
    return bitmap;
}

// Lays the caption out on one line first to learn its natural width, and only then decides whether
// it has to wrap and how wide the bitmap becomes. With autoSize the caption never wraps; if there
// is an icon too, the bitmap grows around both and look.width no longer counts.
std::shared_ptr<ImageBitmapData> UI::renderButtonWithIcon(const ButtonLook& look)
{
    TextLook text {.text = look.text, .multiline = false, .fontSize = look.fontSize, .textColor = look.textColor};
    const TextField& caption = TextUtils::layOut(text);
    const double iconWidth = look.icon ? look.icon->width() : 0;
    double width = std::max(1.0, look.width);
    // What the icon leaves for the caption and its padding: a width of 200 and an icon of 24 leave
    // 166, so a caption wider than 146 wraps.
    const double room = width - (look.icon ? iconWidth + padding : 0);
    if (!look.autoSize && caption.width() > room - 2 * padding) {
        text.width = room - 2 * padding;
        text.multiline = text.wordWrap = true;
        text.autoSize = AutoSize::None;
        // The result is not taken, because caption already refers to the field that is laid out
        // again here. Its width and height below are therefore those of the wrapped text.
        TextUtils::layOut(text);
    }
    double captionX = (width - caption.width()) / 2;
    double iconX = 0;
    // The width is built from the left: a horizontal padding of 16, an icon of 24 and a caption of
    // 100 put the icon at 16 and the caption at 50, and make the bitmap 166 wide.
    if (look.icon && look.autoSize) {
        iconX = look.horizontalPadding;
        captionX = iconX + iconWidth + padding;
        width = captionX + caption.width() + look.horizontalPadding;
    } else if (look.icon) {
        // The caption makes way to the right and the icon goes in front of it. With a width of
        // 200, an icon of 24 and a caption of 100, the caption moves from 50 to 72 and the icon
        // stands at 38.
        captionX += iconWidth / 2 + padding;
        iconX = captionX - iconWidth - padding;
    }

    auto bitmap = newBitmap(QStringLiteral("UI.renderButton"), width, look.height + look.bottomOffset);
    drawRaisedBox(*bitmap, look);
    // Taken from look.height and not from the bitmap, so that bottomOffset makes the box taller
    // without moving the icon or the caption.
    const double middle = (std::max(1.0, look.height) - look.sideHeight) / 2;
    if (look.icon)
        UILayout::drawAround(*bitmap, *look.icon, iconX, middle);
    UILayout::drawAround(*bitmap, caption, captionX, middle);
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderButtonOld(const FlatButtonLook& look)
{
    return drawnFlat(look, QStringLiteral("UI.renderButtonOld"), padding, Align::Center);
}

std::shared_ptr<ImageBitmapData> UI::renderDropdownButton(const FlatButtonLook& look)
{
    const double inset = Config::FINGER_SIZE_DOT_25();
    // The arrow is at most 0.24 of the height wide, so 0.36 keeps a gap before it. At a height of
    // 50 the arrow takes 12 of the 18 reserved pixels and 6 stay free.
    auto bitmap = drawnFlat(look, QStringLiteral("UI.renderDropdownButton"), inset, Align::Left, 0.36 * look.height);
    const auto arrow = make<Sprite>();
    UILayout::drawDropDownArrow(arrow->graphics(), bitmap->width() - inset, bitmap->height(), look.triangleColor);
    UILayout::draw(*bitmap, *arrow, {0, 0});
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderDialogButton(const DialogButtonLook& look)
{
    auto bitmap = newBitmap(QStringLiteral("UI.renderDialogButton"), look.width, look.height);
    const auto box = make<Sprite>();
    drawRoundRect(box->graphics(),
        {
            .color = look.fillColor,
            .width = look.width,
            .height = look.height,
            .topLeft = look.topLeftRadius,
            .topRight = look.topRightRadius,
            .bottomLeft = look.bottomLeftRadius,
            .bottomRight = look.bottomRightRadius,
            .thick = 1,
            .borderColor = look.borderColor,
        });
    UILayout::draw(*bitmap, *box, {0, 0});
    const TextField& caption = layOutCaption(look.text, look.textColor, bitmap->width() - 2 * padding);
    UILayout::drawAround(*bitmap, caption, padding, bitmap->height() / 2.0);
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderIconButton(const IconButtonLook& look)
{
    auto bitmap = newBitmap(QStringLiteral("UI.renderIconButton"), look.width, look.height);
    drawFlatBox(*bitmap, look.fillColor, look.borderColor, look.borderRadius);
    // The icon keeps its own size; without one the empty box is returned.
    if (look.icon)
        UILayout::drawAround(*bitmap, *look.icon, (bitmap->width() - look.icon->width()) / 2, bitmap->height() / 2.0);
    return bitmap;
}

// The caller gets a bitmap of its own and may dispose it. If either side of the box is not
// positive, the icon comes in its natural size.
std::shared_ptr<ImageBitmapData> UI::renderLockButton(double fitWidth, double fitHeight)
{
    return renderIcon(IconId::LockIcon, fitWidth, fitHeight);
}

std::shared_ptr<ImageBitmapData> UI::renderUnlockButton(double fitWidth, double fitHeight)
{
    return renderIcon(IconId::UnlockIcon, fitWidth, fitHeight);
}

std::shared_ptr<ImageBitmapData> UI::renderLockButtonRound(double size, Rgb borderColor)
{
    auto bitmap = newBitmap(QStringLiteral("UI.renderLockButtonRound"), size, size);
    const auto disc = make<Sprite>();
    disc->graphics().beginFill(borderColor);
    disc->graphics().drawCircle(size / 2, size / 2, size / 2);
    disc->graphics().endFill();
    UILayout::draw(*bitmap, *disc, {0, 0});
    // A little above the middle.
    const auto lock = make<Picture>(makeIcon(IconId::LockIcon, int(size / 3), int(size), lockGreen));
    // At a size of 90 the icon's box is 30 wide and starts at 30, and its top is 60 / 2.2, rounded
    // to 27. An icon 30 high then has its middle at 42, above the disc's 45. The icon itself is
    // shared and must not be disposed here.
    UILayout::draw(*bitmap, *lock, {size / 3, 2 * size / 3 / 2.2});
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderCheckBox(const CheckBoxLook& look)
{
    // Only -1 asks for the default size; 0 and other negative sizes become one pixel.
    const int size = look.size == -1 ? Config::fingers(0.6) : std::max(1, look.size);
    const auto box = make<Sprite>();
    const auto drawSquare = [&box](Rgb colour, double alpha, int inset, int side) {
        box->graphics().beginFill(colour, alpha);
        box->graphics().drawRect(inset, inset, side, side);
        box->graphics().endFill();
    };
    if (look.borderSize > 0)
        drawSquare(look.borderColor, look.borderAlpha, 0, size);
    // The squares lie on top of each other, so the order matters and the border shows only as a
    // rim. A size of 40 with a border of 2 gives a background of 36 at 2 and a check of 20 at 10.
    drawSquare(look.backgroundColor, 1, look.borderSize, size - 2 * look.borderSize);
    if (look.check)
        drawSquare(look.birdColor, 1, (size - size / 2) / 2, size / 2);

    auto bitmap = newBitmap(QStringLiteral("UI.renderCheckBox"), size, size);
    UILayout::draw(*bitmap, *box, {0, 0});
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderSettingsButtonCustomPositions(const SettingsRowLook& look)
{
    auto bitmap = newBitmap(QStringLiteral("UI.renderSettingsButtonCustomPositions"), look.width, look.height);
    const double middle = bitmap->height() / 2.0;
    // The right end has to be drawn first, since it tells how much room the title and subtitle
    // have: an end at 270 and a text position of 60 leave 210.
    const double textWidth = drawRightEnd(*bitmap, look) - look.textPosition;
    TextField::Line titleLine;
    const auto title = renderRowText(look.title, textWidth, &titleLine);
    const auto subtitle = look.subtitle ? renderRowText(*look.subtitle, textWidth) : nullptr;
    // The height of letters, so that a "g" does not lift its title.
    const double titleHeight = look.title.size / 1.27;
    // Title and subtitle are centred as one block. A title height of 20, a gap of 2 and a subtitle
    // of 18 make 40, so in a row 80 high the block starts at 20.
    const double height = titleHeight + (subtitle ? subtitle->height() + rowGap() : 0);
    // All titles stand on one line, whatever accents rise above it.
    const double baseline = int(middle - height / 2) + capitalHeight(look.title);
    // If the block starts at 20 and a capital is 22 high, the baseline is 42. A title with an
    // ascent of 26 is then copied to 16, and its letters still stand on 42.
    const QPoint at(int(look.textPosition), int(baseline - titleLine.ascent));
    bitmap->copyPixels(*title, title->rect(), at);
    if (subtitle)
        bitmap->copyPixels(*subtitle, subtitle->rect(), at + QPoint(0, title->height() + rowGap()));
    // Both were made only to be copied. The subtitle may be null, which disposeBMD accepts.
    disposeBMD(title);
    disposeBMD(subtitle);

    // iconPosition is the middle of the icon and not its left edge, so icons of different widths
    // line up in a column.
    if (look.iconLeft)
        UILayout::drawAround(*bitmap, *look.iconLeft, look.iconPosition - look.iconLeft->width() / 2, middle);
    return bitmap;
}
