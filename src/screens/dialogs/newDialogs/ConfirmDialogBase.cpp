/*
 * Puts two buttons below the scrolled content of DialogBaseScreen, side by side or, if a caption
 * would be cropped, one above the other. The base class draws the panel and background through
 * calculateBGHeight() and getMaxContentHeight(), which are overridden here to keep room for the
 * buttons. What can be tapped depends on two flags and on whether the screen is active;
 * applyButtons() brings them together, and is called whenever either changes.
 */
#include "screens/dialogs/newDialogs/ConfirmDialogBase.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "langs/Lang.h"
#include "screens/dialogs/DialogButton.h"

namespace {
constexpr double showTime = 0.3;
constexpr double okDelay = 0.15;
constexpr double paleness = 0.7;

int widest() { return Config::fingers(3.5); }
}

void ConfirmDialogBase::createView()
{
    DialogBaseScreen::createView();
    m_cancel = make<DialogButton>(Lang::textCancel, false);
    m_cancel->tapCallback = bind<&ConfirmDialogBase::onCancelTap>(this);
    m_ok = make<DialogButton>(Lang::textOk, true);
    m_ok->tapCallback = bind<&ConfirmDialogBase::onOkTap>(this);
    for (const auto& button : {m_cancel, m_ok}) {
        // Hidden until the first activation, which fades or moves them in through show().
        button->hide();
        container->addChild(button);
    }
}

void ConfirmDialogBase::setCaptions(const QString& cancel, const QString& ok)
{
    m_cancel->setValue(cancel.toUpper());
    m_ok->setValue(ok.toUpper());
}

void ConfirmDialogBase::drawView()
{
    if (_isDisposed)
        return;
    const int gap = Config::DOUBLE_MARGIN();
    const int room = componentsWidth();
    const int half = (room - gap) / 2;
    int width = 0;
    // Tries the widths from narrow to wide and stops at the first that crops no caption. With a
    // room of 400, a gap of 20 and a widest of 175 these are 175, 190 and 400; the last is kept
    // even if it still crops.
    for (const int one : {std::min(widest(), half), half, room}) {
        drawButtons(width = one);
        if (!m_cancel->isTextCropped() && !m_ok->isTextCropped())
            break;
    }
    // Must be settled before the base class draws, as buttonsHeight() reads it, along with the
    // height of the drawn button.
    m_isStacked = width > half;
    DialogBaseScreen::drawView();
    const double y = scrollPanel->view()->y() + scrollPanel->getHeight() + Config::DOUBLE_MARGIN();
    const int middle = (_width - width) / 2;
    // Side by side they keep the gap around the middle: for a dialog of 440, a gap of 20 and a
    // width of 175, "Cancel" spans 35 to 210 and "OK" starts at 230.
    m_cancel->setPosition(m_isStacked ? middle : (_width - gap) / 2 - width, y);
    m_ok->setPosition(m_isStacked ? middle : (_width + gap) / 2, m_isStacked ? y + m_ok->getHeight() + gap / 2 : y);
}

void ConfirmDialogBase::drawButtons(int width)
{
    for (const auto& button : {m_cancel, m_ok}) {
        button->setSizeLimits(width, width);
        button->draw();
    }
}

int ConfirmDialogBase::buttonsHeight() const
{
    const int second = m_isStacked ? m_ok->getHeight() + Config::DOUBLE_MARGIN() / 2 : 0;
    // MARGIN is taken off because the base class already adds one below the panel; what remains
    // under the buttons is exactly DIALOG_MARGIN.
    return second + m_ok->getHeight() + Config::DOUBLE_MARGIN() + Config::DIALOG_MARGIN() - Config::MARGIN();
}

int ConfirmDialogBase::calculateBGHeight() const { return DialogBaseScreen::calculateBGHeight() + buttonsHeight(); }

// Gives up as much as calculateBGHeight() adds, so the tallest dialog still fits.
int ConfirmDialogBase::getMaxContentHeight() const { return DialogBaseScreen::getMaxContentHeight() - buttonsHeight(); }

void ConfirmDialogBase::enableButtons(bool ok, bool cancel)
{
    // The flags are kept, so a call before activation takes effect once the screen is active.
    m_canConfirm = ok;
    m_canCancel = cancel;
    applyButtons();
}

void ConfirmDialogBase::applyButtons()
{
    if (_isDisposed)
        return;
    for (const auto& [button, isEnabled] : {std::pair(m_cancel, m_canCancel), std::pair(m_ok, m_canConfirm)}) {
        button->setAlpha(isEnabled ? 1 : paleness);
        setActive(isEnabled && _isActivated, button);
    }
}

void ConfirmDialogBase::activateScreen()
{
    DialogBaseScreen::activateScreen();
    if (_isDisposed)
        return;
    // Only the first activation shows the buttons, "OK" slightly later; a return to the dialog
    // does not repeat it.
    if (!m_ok->getIsShown()) {
        m_cancel->show(showTime);
        m_ok->show(showTime, okDelay);
    }
    applyButtons();
}

void ConfirmDialogBase::deactivateScreen()
{
    DialogBaseScreen::deactivateScreen();
    // After the base class, because applyButtons() goes by _isActivated.
    applyButtons();
}

void ConfirmDialogBase::dispose()
{
    if (_isDisposed)
        return;
    DialogBaseScreen::dispose();
    m_cancel->dispose();
    m_ok->dispose();
}
