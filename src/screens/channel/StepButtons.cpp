/*
 * Lays out a back button and an optional next button, and decides which of them can be tapped.
 * setNext() and setWidth() both lead to draw(), while activity is worked out in one place from
 * three separate flags.
 */
#include "screens/channel/StepButtons.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/setActive.h"
#include "gui/homeMarkRoom.h"
#include "langs/Lang.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb greyShadow = 0x7B8A96;

int margin() { return Config::DOUBLE_MARGIN(); }

std::shared_ptr<RoundedButton> makeButton(const QString& label, Rgb face, Rgb shadow)
{
    const auto button = make<RoundedButton>(
        RoundedLook {.label = label, .topColor = face, .bottomColor = shadow, .boxHeight = Config::fingers(0.8)});
    button->setStandartButtonParams();
    return button;
}
}

void StepButtons::construct()
{
    m_back = makeButton(Lang::textBack, AppTheme::GREY_MEDIUM, greyShadow);
    m_back->tapCallback = +[] { MobileGui::S_BACK_PRESSED.invoke(); };
    m_next = makeButton(Lang::textProceed, AppTheme::GREEN_MEDIUM, AppTheme::GREEN_DARK);
    m_next->tapCallback = bound(this, [this] { m_onNext(); });
    // Only back is shown at first; setNext() adds the other once it has a label.
    addChild(m_back);
}

// The room below the buttons is the margin or the home mark's room, whichever is larger.
int StepButtons::fullHeight() { return margin() + Config::fingers(0.8) + std::max(margin(), homeMarkRoom()); }

void StepButtons::setNext(const QString& label)
{
    m_hasNext = !label.isEmpty();
    if (m_hasNext) {
        m_next->setValue(label);
        addChild(m_next);
    } else {
        m_next->removeFromParent();
    }
    draw();
    updateActivity();
}

void StepButtons::setWidth(double width)
{
    m_width = int(width);
    draw();
}

void StepButtons::draw()
{
    if (m_width < 1)
        return;
    // At width 320 and margin 20, two buttons get 130 each and next starts at 170; back alone gets
    // 280.
    const int each = m_hasNext ? (m_width - 3 * margin()) / 2 : m_width - 2 * margin();
    for (const auto& button : {m_back, m_next}) {
        button->setSizeLimits(each, each);
        button->draw();
    }
    m_back->setPosition(margin(), margin());
    m_next->setPosition(2 * margin() + each, margin());
}

// --- Life ---

void StepButtons::setNextIsEnabled(bool enabled)
{
    // Kept apart from m_isActive, so a disabled next button stays disabled when the screen is
    // deactivated and activated again.
    m_isNextEnabled = enabled;
    updateActivity();
}

void StepButtons::updateActivity()
{
    setActive(m_isActive, m_back);
    setActive(m_isActive && m_hasNext && m_isNextEnabled, m_next);
}

void StepButtons::activate()
{
    m_isActive = true;
    updateActivity();
}

void StepButtons::deactivate()
{
    m_isActive = false;
    updateActivity();
}

void StepButtons::dispose()
{
    m_back->dispose();
    // Next may not be a child at this time, so it is disposed of by name.
    m_next->dispose();
}
