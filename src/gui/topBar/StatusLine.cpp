/*
 * Draws a line of text and an optional dot as two pictures, and later fades them in below a title.
 * draw() must come before reveal(), which shares out the bar's height by the height of the drawn
 * text.
 */
#include "gui/topBar/StatusLine.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "utils/FastUtils.h"

#include <cmath>

namespace {
constexpr double revealTime = 0.7;
constexpr double revealDelay = 1;
constexpr int gutter = 2;

int dotRadius() { return int(Config::TOP_BAR_HEIGHT() * 0.11); }
}

void StatusLine::construct()
{
    m_text = make<Picture>(nullptr, true);
    m_dot = make<Picture>();
    addChild(m_text);
    addChild(m_dot);
}

void StatusLine::draw(const QString& text, double width, std::optional<Rgb> dot)
{
    // The dot's diameter and a margin: with a radius of 5 and a margin of 8, the text begins at
    // 18.
    const double left = dot ? 2 * dotRadius() + Config::MARGIN() : 0;
    UI::replaceBitmap(*m_text,
        UI::renderText({
            .text = text,
            .width = std::max(1.0, width - left),
            .multiline = false,
            .align = Align::Left,
            .fontSize = Config::TOP_BAR_HEIGHT() * 0.25,
            .textColor = AppTheme::WHITE,
            .isTransparent = true,
            .truncate = true,
            .customName = QStringLiteral("ChatTop.status"),
        }));
    m_text->setX(left);
    m_dot->setBitmap(dot ? FastUtils::drawCircleBitmap(*dot, dotRadius()) : nullptr);
    // Reads the field that renderText() has just used, so no other text may be rendered in
    // between.
    const double baseline = m_text->height() - gutter - UI::getTextField()->line(0).descent;
    m_dot->setY(std::round(baseline) - 2 * dotRadius());
}

void StatusLine::reveal(const std::shared_ptr<Picture>& title)
{
    // A third of the spare height goes above the title: in a bar of 60 with a title of 26 and a
    // line of 16, 18 * 0.33 gives 5. The line then begins 2 above the title's lower edge.
    const int space = int((Config::TOP_BAR_HEIGHT() - title->height() - m_text->height()) * 0.33);
    const double titleY = Config::APPLE_TOP_OFFSET() + space;
    // Close together, but no "g" of the title may reach into the line.
    setPosition(title->x() + gutter, titleY + title->height() - std::min(space, gutter));
    setVisible(true);
    setAlpha(0);
    Tween::to(shared(this), {.time = revealTime, .delay = revealDelay, .alpha = 1});
    Tween::to(title, {.time = revealTime, .delay = revealDelay, .y = titleY});
}

void StatusLine::dispose()
{
    Tween::stop(this);
    UI::destroy(m_text);
    UI::destroy(shared(this));
}
