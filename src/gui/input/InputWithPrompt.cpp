/*
 * Keeps a prompt in the label for as long as the field is blank, whatever the focus. Keys reach it
 * through SoftKeyboard::S_KEY while it is active; after a short delay onTextInput() refreshes the
 * prompt and raises S_CHANGED. Setting the value or the prompt takes the same path at once.
 */
#include "gui/input/InputWithPrompt.h"

#include "Config.h"
#include "gui/button/LongClick.h"
#include "platform/Delayed.h"
#include "sys/echo/echo.h"

namespace {
constexpr Rgb promptColour = 0x666666;
constexpr double keyDelay = 0.1;
}

void InputWithPrompt::construct()
{
    Input::construct();
    // Calls the base version by name: the override would ignore the colour and raise S_CHANGED.
    // The base keeps an empty label, while the prompt lives in m_prompt.
    Input::setLabelText(QStringLiteral(""), promptColour);
    getTextField()->onShownText().add(bind<&InputWithPrompt::showLabel>(this));
    m_longClick = make<LongClick>(view(), bind<&InputWithPrompt::onLongTap>(this));
    m_longClick->deactivate();
}

void InputWithPrompt::drawView()
{
    Input::drawView();
    if (!isDisposed())
        labelField()->setX(getTextField()->x() + 0.1 * Config::FINGER_SIZE());
}

void InputWithPrompt::showLabel() { labelField()->setText(getTextField()->isBlank() ? m_prompt : QString()); }

void InputWithPrompt::setLabelText(const QString& prompt, std::optional<Rgb>)
{
    m_prompt = prompt;
    onTextInput();
}

void InputWithPrompt::setValue(const QString& value)
{
    // Equal values are not filtered out, so setting the same text again raises S_CHANGED again.
    Input::setValue(value);
    onTextInput();
}

void InputWithPrompt::onTextInput()
{
    echo(QStringLiteral("InputWithPrompt"), QStringLiteral("onTextInput"));
    showLabel();
    S_CHANGED.invoke();
}

void InputWithPrompt::activate()
{
    Input::activate();
    if (isDisposed())
        return;
    SoftKeyboard::S_KEY.add(bind<&InputWithPrompt::onKey>(this));
    m_longClick->activate();
}

void InputWithPrompt::deactivate()
{
    Input::deactivate();
    SoftKeyboard::S_KEY.remove(bind<&InputWithPrompt::onKey>(this));
    // A report still waiting is dropped, so that no delayed S_CHANGED comes after the
    // deactivation.
    Delayed::cancel(bind<&InputWithPrompt::onTextInput>(this));
    m_longClick->deactivate();
}

void InputWithPrompt::dispose()
{
    if (isDisposed())
        return;
    Input::dispose();
    S_LONG_TAPPED.dispose();
    m_longClick->dispose();
}

void InputWithPrompt::onKey()
{
    // Each key restarts the delay, so quick typing gives one report: keys at 0, 0.05 and 0.08
    // seconds lead to a single one at 0.18.
    Delayed::cancel(bind<&InputWithPrompt::onTextInput>(this));
    Delayed::seconds(keyDelay, bind<&InputWithPrompt::onTextInput>(this));
}

bool InputWithPrompt::paste()
{
    // The listeners do the pasting. The result says whether there is a listener at all, not
    // whether text arrived.
    S_LONG_TAPPED.invoke();
    return S_LONG_TAPPED.callBacksCount() > 0;
}

void InputWithPrompt::onLongTap()
{
    const auto keypad = SoftKeyboard::getInstance();
    // On Android a long press is not reported while the keypad is showing; on other platforms it
    // always is.
    if (!Config::PLATFORM_ANDROID() || !keypad || !keypad->isShowed())
        S_LONG_TAPPED.invoke();
}
