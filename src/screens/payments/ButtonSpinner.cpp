/*
 * Keeps at most one spinner. Another button, or null, disposes of the old one; the same button
 * just has it placed again, to suit its present width.
 */
#include "screens/payments/ButtonSpinner.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/Preloader.h"

namespace {
constexpr int besideSpinner = 10;
int spinnerSize() { return Config::fingers(0.4); }
}

void ButtonSpinner::showIn(const std::shared_ptr<BitmapButton>& button)
{
    if (m_spinner && m_spinner->parent() != button)
        std::exchange(m_spinner, nullptr)->dispose();
    if (!button)
        return;
    if (!m_spinner) {
        m_spinner = make<Preloader>(spinnerSize());
        button->addChild(m_spinner);
        m_spinner->show();
    }
    // With a size of 40 on a button 300 wide, x is 300 - 10 - 20 = 270.
    m_spinner->setPosition(button->width() - besideSpinner - spinnerSize() / 2.0, Config::FINGER_SIZE() / 2.0);
}
