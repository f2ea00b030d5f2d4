/*
 * Draws the word in red capitals within two rounded frames and gives it back as a bitmap. All
 * measures are fractions of the height, and the width follows from the word.
 */
#include "gui/list/renderers/renderPaidStamp.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Sprite.h"
#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"

#include <algorithm>
#include <cmath>

namespace {
// Of the stamp's height
constexpr double letters = 0.55;
// On each side: at a height of 100 the word has 35 to its left and 35 to its right.
constexpr double besideText = 0.35;
constexpr double outerLine = 0.07;
constexpr double innerLine = 0.02;
constexpr double innerFrame = 0.14; // from the edge

// A line is at least 1 thick: at a height of 40 the inner one would be 0.8.
void drawFrame(Sprite& stamp, double width, double height, double inset, double line)
{
    stamp.graphics().lineStyle(std::max(1.0, line * height), AppTheme::RED_MEDIUM);
    stamp.graphics().drawRoundRect(
        inset * height, inset * height, width - 2 * inset * height, height - 2 * inset * height, 0.2 * height);
}
}

std::shared_ptr<ImageBitmapData> renderPaidStamp(double height, double maxWidth)
{
    const auto stamp = make<Sprite>();
    const auto text = make<TextField>();
    text->setFormat({
        .font = Config::defaultFontName,
        .size = letters * height,
        .colour = AppTheme::RED_MEDIUM,
        .bold = true,
    });
    text->setAutoSize(AutoSize::Left);
    text->setText(Lang::textPaid.text().toUpper());
    const double width = text->width() + 2 * besideText * height;
    // Width goes with height, so the height shrinks by the same ratio: 300 wide at 60 high, with
    // room for 200, is tried again at 40. Each try is lower than the last, and from 1 downwards
    // the stamp is drawn even if it is too wide.
    if (width > maxWidth && height > 1)
        return renderPaidStamp(std::floor(height * maxWidth / width), maxWidth);
    text->setPosition((width - text->width()) / 2, (height - text->height()) / 2);
    stamp->addChild(text);
    drawFrame(*stamp, width, height, outerLine / 2, outerLine);
    drawFrame(*stamp, width, height, innerFrame, innerLine);
    return UI::getSnapshot(stamp);
}
