#include "gui/button/AttachScreenButtonLabel.h"

#include "Config.h"
#include "data/Value.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "platform/Picture.h"
#include "platform/TextField.h"

namespace {
constexpr Rgb dark = MainColors::DARK_BLUE;
constexpr int gutters = 4; // above and below a text

double fontSize() { return 0.27 * Config::FINGER_SIZE(); }
double gap() { return 0.5 * Config::MARGIN(); }
}

void AttachScreenButtonLabel::create()
{
    AttachScreenButton::create();
    m_label = make<Picture>(nullptr, true);
    m_label->setTakesPointer(false); // it lies in the button's margin
    addChild(m_label);
}

// One line, so that all icons of a panel are of one size: a second one runs into the margin below.
double AttachScreenButtonLabel::getAdditionalContentHeight() const { return m_lineHeight + gap(); }

void AttachScreenButtonLabel::draw()
{
    const QString text = action() ? TextValue::of(action()->getData()) : QString();
    // Keeps the space around the letters, so that the icons of a row stand at one height.
    UI::replaceBitmap(*m_label,
        UI::renderText({
            .text = text.isNull() ? QStringLiteral("") : text,
            .width = double(box().width()),
            .fontSize = fontSize(),
            .wordWrap = true,
            .textColor = dark,
            .isTransparent = true,
        }));
    m_lineHeight = (m_label->height() - gutters) / std::max(1, UI::getTextField()->lineCount()) + gutters;
    AttachScreenButton::draw();
    m_label->setPosition(
        int((box().width() - m_label->width()) / 2), buttonClip()->y() + buttonClip()->height() + gap());
}

void AttachScreenButtonLabel::show(double time, double delay, bool overrideAnimation)
{
    buttonClip()->show(time, delay, overrideAnimation);
}

void AttachScreenButtonLabel::dispose()
{
    UI::destroy(m_label);
    AttachScreenButton::dispose();
}
