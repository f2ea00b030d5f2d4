/*
 * Draws a step number over a badge, both centred on the sprite's origin, so the owner places the
 * point by its middle. construct renders both pictures once; setState then shows or hides the
 * badge and recolours the number, so it needs construct to have run.
 */
#include "gui/progress/CheckPoint.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb numberColours[] = {0x5CFF01, AppTheme::WHITE, 0x616473}; // by state

void centre(Node& node) { node.setPosition(-node.width() / 2, -node.height() / 2); }
}

int CheckPoint::SIZE() { return Config::fingers(0.6); }

void CheckPoint::construct()
{
    Sprite::construct();
    m_badge = make<Picture>(makeIcon(IconId::StepIcon, SIZE(), SIZE()));
    m_number = make<Picture>(UI::renderText({
        .text = QString::number(m_index + 1),
        .width = double(Config::fingers(0.4)),
        .multiline = false,
        .align = Align::Left,
        .fontSize = double(Config::fingers(0.34)),
        .textColor = AppTheme::WHITE,
        .isTransparent = true,
    }));
    for (const auto& part : {m_badge, m_number}) {
        centre(*part);
        addChild(part);
    }
    setState(STATE_UNCHECKED);
}

void CheckPoint::setState(State state)
{
    m_badge->setVisible(state == STATE_CURRENT);
    // The state is the index into numberColours, so the order of the enum and of the table must
    // agree.
    UI::colorize(*m_number, numberColours[state]);
}

void CheckPoint::dispose()
{
    UI::destroy(m_number);
    UI::destroy(m_badge);
    removeFromParent();
}
