#include "gui/lightbox/UILayout.h"

#include "Config.h"
#include "platform/Stage.h"
#include "shapes/BorderBox.h"
#include "utils/TextUtils.h"

#include <cmath>

namespace {
constexpr double gutters = 4;
constexpr Rgb titleColour = 0xFFFFFF;
constexpr Rgb dialogTitleColour = 0x3E4756;

double leastIconColumn() { return int(0.6 * Config::FINGER_SIZE()); }

// A field that follows its text makes the bitmap as narrow as the text, unless it may have several lines.
std::shared_ptr<ImageBitmapData> drawn(
    const TextField& field, const TextLook& look, double height, const QString& customName)
{
    const bool isNarrow = look.autoSize == AutoSize::Left && !look.multiline;
    const double width = std::max(1.0, look.width);
    auto bitmap = make<ImageBitmapData>("UI.renderText." + customName,
        int(isNarrow ? std::min(width, field.width()) : width), int(height), look.isTransparent, look.backgroundColor);
    // What is too wide begins at the edge, also when it is centred.
    UILayout::draw(*bitmap, field, {std::max(0.0, field.x()), 0});
    return bitmap;
}

enum class Line { None, Below };

std::shared_ptr<ImageBitmapData> renderShadowed(
    const ShadowedTextLook& look, const QString& name, bool isHtml, Line line = Line::None)
{
    const bool isPass = look.isPass && line == Line::Below;
    const bool wraps = look.wordWrap || isPass;
    const bool followsText = look.autoSize == AutoSize::Left && !wraps;
    const TextField& field = UILayout::layOut({
        .text = look.text,
        .format = {.size = look.fontSize,
            .colour = look.shadowColor,
            .bold = look.bold,
            .italic = look.isItalic,
            .align = look.align},
        .width = look.width,
        .autoSize = followsText ? AutoSize::Left : AutoSize::None,
        .multiline = look.multiline,
        .wordWrap = wraps,
        .isHtml = isHtml,
        .isPass = isPass,
    });
    const int textHeight = int(std::max(1.0, look.autoSize == AutoSize::None ? look.height : field.textHeight()));
    const int lineHeight = line == Line::Below ? look.solid : 0;
    const double width = line == Line::Below && look.width > 1 ? look.width : field.width();

    auto bitmap
        = make<ImageBitmapData>(name, int(width), textHeight + lineHeight, look.isTransparent, look.backgroundColor);
    bitmap->draw(field,
        {
            .matrix = Matrix::translation(0, look.shadowYOffset),
            .colour = ColourTransform::tint(look.textColor),
            .quality = Quality::High,
        });
    UILayout::draw(*bitmap, field, {0, 0});
    bitmap->fill({0, textHeight, bitmap->width(), lineHeight}, 0xFF000000 | look.lineColor);
    return bitmap;
}

TextField& layOutRow(const SettingsTextLook& look, double width)
{
    return UILayout::layOut({
        .text = look.text,
        .format = {.size = look.fontSize, .colour = look.textColor, .align = look.align},
        .width = width,
        .autoSize = look.autoSize,
        .multiline = look.multiline,
        .wordWrap = look.wordWrap,
    });
}

double rowHeight(const SettingsTextLook& look, const TextField& field)
{
    return std::max(1.0, look.autoSize == AutoSize::None ? look.height : field.height() + 2 * look.paddingV);
}

// What an icon takes off the row's width.
double iconColumn(const std::shared_ptr<Node>& icon, double padding, double least)
{
    return icon ? std::max(icon->width() + padding, least) : 0;
}

std::shared_ptr<ImageBitmapData> renderTitle(const QString& value, double maxWidth, int fontSize, Rgb colour)
{
    if (value.isNull())
        return nullptr;
    if (value.isEmpty())
        return make<ImageBitmapData>(QStringLiteral("TopBarEmpty"), 1, 1);
    const auto field = make<TextField>();
    field->setFormat({.size = double(fontSize), .colour = colour});
    field->setText(value);
    if (field->charactersWithin(maxWidth - gutters) < value.size()) {
        // The dots take the place of the last three characters before the edge.
        qsizetype kept = std::max(0, field->charactersWithin(maxWidth - gutters / 2) - 3);
        if (kept > 0 && value[kept - 1].isHighSurrogate())
            --kept;
        field->setText(value.left(kept) + QLatin1String("..."));
    }
    field->setAutoSize(AutoSize::Left);
    auto bitmap
        = make<ImageBitmapData>(QStringLiteral("UI.renderTopBarTitle"), int(field->width()), int(field->height()));
    bitmap->draw(*field, {.quality = Quality::Best});
    return bitmap;
}
}

const std::shared_ptr<TextField>& UI::getTextField()
{
    static auto* field = new std::shared_ptr<TextField>(make<TextField>());
    return *field;
}

std::shared_ptr<ImageBitmapData> UI::renderText(const TextLook& look)
{
    if (look.text.isNull())
        return nullptr;
    TextField& field = UILayout::layOut({
        // Without the blank the slant of the last letter would be cut.
        .text = look.italic ? look.text + ' ' : look.text,
        .format = {.size = look.fontSize, .colour = look.textColor, .italic = look.italic, .align = look.align},
        .width = look.width,
        .autoSize = look.autoSize,
        .multiline = look.multiline,
        .wordWrap = look.wordWrap,
    });
    if (look.autoSize == AutoSize::None) {
        field.setHeight(std::max(1.0, look.height));
        if (look.truncate)
            TextUtils::truncate(field);
    }
    return drawn(field, look, field.height(), look.customName);
}

std::shared_ptr<ImageBitmapData> UI::renderTextByHeightWithMinMaxFontSize(const FittedTextLook& look)
{
    if (look.text.isNull())
        return nullptr;
    TextFormat format {
        .font = Config::defaultFontName, .size = look.maxFontSize, .colour = look.textColor, .align = look.align};
    TextField& field = UILayout::layOut({
        .text = look.text,
        .format = format,
        .width = look.width,
        .autoSize = look.autoSize,
        .multiline = look.multiline,
        .wordWrap = look.wordWrap,
    });
    const double height = std::max(1.0, look.height);
    while (field.textHeight() + gutters > height && format.size - 1 >= look.minFontSize) {
        --format.size;
        field.setFormat(format);
    }
    field.setHeight(field.textHeight() + gutters);
    const TextLook asText {
        .width = look.width,
        .multiline = look.multiline,
        .autoSize = look.autoSize,
        .backgroundColor = look.backgroundColor,
        .isTransparent = look.isTransparent,
    };
    return drawn(field, asText, std::min(height, field.height()), look.customName);
}

std::shared_ptr<ImageBitmapData> UI::renderTextShadowed(const ShadowedTextLook& look)
{
    return renderShadowed(look, QStringLiteral("UI.renderTextShadowed"), false);
}

std::shared_ptr<ImageBitmapData> UI::renderHtmlTextShadowed(const ShadowedTextLook& look)
{
    return renderShadowed(look, QStringLiteral("UI.renderHtmlTextShadowed"), true);
}

std::shared_ptr<ImageBitmapData> UI::renderTextShadowedUnderline(const ShadowedTextLook& look)
{
    return renderShadowed(look, {}, false, Line::Below);
}

std::shared_ptr<ImageBitmapData> UI::renderTextPlane(const TextPlaneLook& look)
{
    const double iconWidth = look.icon ? look.icon->width() + 2 * look.paddingH : 0;
    const double besideText = 2 * look.paddingH + iconWidth + look.rightOffset;
    UILayout::Label label {
        .text = look.text,
        .format = {.size = look.fontSize, .colour = look.textColor, .align = look.align},
        .autoSize = look.autoSize,
        .multiline = look.multiline,
        .isHtml = look.isHtml,
    };
    const bool fitsContent = look.width <= 1 && look.isIconCenter;
    const double width
        = fitsContent ? UILayout::layOut(label).textWidth() + gutters + besideText : std::max(1.0, look.width);
    label.wordWrap = look.wordWrap;
    label.width = width - besideText;
    const TextField& field = UILayout::layOut(label);

    double height = std::max(1.0, look.height);
    if (look.isIconCenter)
        height = field.height();
    else if (look.autoSize != AutoSize::None)
        height = field.height() + 2 * look.paddingV;

    auto bitmap = make<ImageBitmapData>(QStringLiteral("UI.renderTextPlane"), int(width), int(height));
    if (!look.isTransparent) {
        const BorderBox::Border border {.colour = look.borderColor, .thickness = look.borderThickness};
        UILayout::draw(*bitmap, *make<BorderBox>(look.fillColor, border, width, height, look.borderRadius), {0, 0});
    }
    if (look.icon && look.isIconCenter)
        UILayout::drawAround(*bitmap, *look.icon, look.paddingH, height / 2);
    else if (look.icon)
        UILayout::draw(*bitmap, *look.icon, {look.icon->x(), look.icon->y()});
    const double textX = look.paddingH + iconWidth + field.x();
    UILayout::draw(*bitmap, field, {textX, look.isIconCenter ? 0 : look.paddingV});
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderSettingsText(const SettingsTextLook& look)
{
    const double iconWidth = iconColumn(look.icon, look.paddingH, Config::FINGER_SIZE_DOT_5());
    const double textX = look.icon ? std::max(look.paddingH + iconWidth, 0.6 * Config::FINGER_SIZE()) : look.paddingH;
    const TextField& field = layOutRow(look, look.width - look.paddingH - iconWidth);
    const double height = rowHeight(look, field);

    auto bitmap = make<ImageBitmapData>(
        "UI.renderSettingsText." + look.customName, int(std::max(1.0, look.width)), int(height));
    if (look.icon)
        UILayout::drawAround(*bitmap, *look.icon, look.icon->x(), height / 2);
    UILayout::draw(*bitmap, field, {textX + field.x(), look.paddingV});
    return bitmap;
}

std::shared_ptr<ImageBitmapData> UI::renderSettingsTextAdvanced(const SettingsTextLook& look)
{
    const double left = look.paddingH + iconColumn(look.icon, look.paddingH, leastIconColumn());
    const double right = look.paddingH + iconColumn(look.icon2, look.paddingH, leastIconColumn());
    const TextField& field = layOutRow(look, look.width - left - right);
    const double height = rowHeight(look, field);

    auto bitmap = make<ImageBitmapData>(
        QStringLiteral("UI.renderSettingsTextAdvanced"), int(std::max(1.0, look.width)), int(height));
    if (look.icon)
        UILayout::drawAround(*bitmap, *look.icon, look.icon->x(), height / 2);
    if (look.icon2)
        UILayout::drawAround(*bitmap, *look.icon2, bitmap->width() - look.icon2->width(), height / 2);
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
