/*
 * Adds an input with a thin line under it to the scrolling content of an alert. Each change of the
 * shown text leads to updateFirstButton(), which asks isReady() whether the first button may work;
 * drawing and activation ask again, since both can change the outcome. An answer settles the input
 * first and then hands number and text to the callback together.
 */
#include "screens/dialogs/InputAlertDialog.h"

#include "Config.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double waitingAlpha = 0.7;
}

void InputAlertDialog::createView()
{
    ScreenAlertDialog::createView();
    input = make<Input>();
    input->setBorderVisibility(false);
    input->setRoundBG(false);
    input->getTextField()->onShownText().add(bind<&InputAlertDialog::updateFirstButton>(this));
    m_line = make<Sprite>();
}

void InputAlertDialog::drawView()
{
    ScreenAlertDialog::drawView();
    updateFirstButton();
}

void InputAlertDialog::recreateContent(double padding)
{
    ScreenAlertDialog::recreateContent(padding);
    const int width = int(_width - 2 * padding);
    recreateHeader(width);
    double y = content->itemsHeight();
    if (y > 0)
        y += Config::MARGIN();
    input->setWidth(width);
    input->view()->setY(y);
    content->addObject(input);

    y += input->height();
    m_line->graphics().clear();
    m_line->graphics().fillRect(0, 0, width, 1, AppTheme::GREY_MEDIUM);
    m_line->setY(y);
    content->addObject(m_line);
    // The line is one unit high, so the footer starts right below it.
    recreateFooter(y + 1);
}

void InputAlertDialog::recreateFooter(double) {}

// When the content has to scroll, it is moved so that the input stands one margin below the top
// edge.
void InputAlertDialog::updateScrollArea()
{
    ScreenAlertDialog::updateScrollArea();
    if (!content->fitInScrollArea())
        content->scrollToPosition(int(input->view()->y()) - Config::MARGIN());
}

bool InputAlertDialog::isReady() const { return !UI::isEmpty(input->getTextField()->shownText()); }

// The opacity follows isReady() alone, while the button reacts only if the dialog is active too.
void InputAlertDialog::updateFirstButton()
{
    button0->setAlpha(isReady() ? 1 : waitingAlpha);
    setActive(isReady() && _isActivated, button0);
}

void InputAlertDialog::fireCallbackFunctionWithValue(int value)
{
    // Enter may come before the keyboard gives back the last word.
    input->getTextField()->settle();
    // The member is emptied before the call, so the callback already finds it cleared while it
    // runs.
    std::exchange(callback, {})(value, input->value());
}

void InputAlertDialog::activateScreen()
{
    ScreenAlertDialog::activateScreen();
    // The base may leave the screen inactive; the input must not take the focus then.
    if (!_isActivated)
        return;
    input->activate();
    input->setFocus();
    updateFirstButton();
}

void InputAlertDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    ScreenAlertDialog::deactivateScreen();
    input->deactivate();
}

void InputAlertDialog::dispose()
{
    if (_isDisposed)
        return;
    ScreenAlertDialog::dispose();
    input->dispose();
}
