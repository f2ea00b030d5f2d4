/*
 * Runs the controls around a login code's entry as one unit on a shared layout. enter() adds
 * Cancel, Resend and a countdown; when the countdown ends, onTick() swaps it for the call button
 * and reports onChange so the owner can place it. A tap on that button locks it for a while and
 * starts the count again. Membership in the layout tells what is present, while m_isActive and
 * m_isHidden remember the owner's wishes for controls that appear later.
 */
#include "screens/auth/CodeEntry.h"

#include "Config.h"
#include "gui/components/Layout.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/TextField.h"
#include "sys/auth/Auth.h"

namespace {
constexpr int secondsBeforeCall = 60;
constexpr double secondsBetweenCalls = 10;
constexpr double growTime = 0.3;
constexpr double lockedAlpha = 0.5;
}

CodeEntry::CodeEntry(std::shared_ptr<Layout> layout)
    : m_layout(std::move(layout))
    , m_timer(1000, true)
{
}

void CodeEntry::construct()
{
    m_timer.setCallback(bind<&CodeEntry::onTick>(this));
    m_cancel = make<LoginButton>();
    // The lambda reads onCancel at the tap, so the owner can set it after construction.
    m_cancel->tapCallback = bound(this, [this] { onCancel(); });
    m_resend = make<ResendButton>();
    m_resend->onSend = bound(this, [this] { onResend(); });
    m_call = make<LoginButton>();
    m_call->tapCallback = bind<&CodeEntry::onCallTap>(this);
    const int overflow = Config::MARGIN() / 2;
    for (const auto& button : buttons()) {
        button->setOverflow(overflow, overflow, overflow, overflow);
        button->hide();
    }
    m_countdown = make<TextField>();
    m_countdown->setFormat({.size = Config::FINGER_SIZE() * 0.25, .align = Align::Center});
}

void CodeEntry::draw(int buttonWidth)
{
    m_buttonWidth = buttonWidth;
    // With a width of 300 and a margin of 20, each half is 140. place() puts Resend 160 to the
    // right of Cancel, so the pair fills 300 with a whole margin between them.
    const int half = int(buttonWidth / 2.0 - Config::MARGIN() / 2.0);
    m_cancel->setText(Lang::textCancel, half);
    m_resend->draw(half);
    m_call->setText(Lang::requestCall, buttonWidth);
    showCountdown();
}

// Cancel stands for the whole group: enter() adds it and leave() removes it.
bool CodeEntry::isEntered() const { return m_layout->getIsContain(m_cancel); }

void CodeEntry::enter()
{
    m_isHidden = false;
    m_layout->add(m_cancel);
    m_layout->add(m_resend);
    m_layout->add(m_countdown);
    m_cancel->show(growTime);
    m_resend->show(growTime);
    m_countdown->setVisible(true);
    startCountdown();
    // activate() may have come before enter(), when there was nothing to switch on yet.
    if (m_isActive)
        activate();
}

void CodeEntry::leave()
{
    m_timer.stop();
    // A pending unlock would otherwise switch the call button on after it has left the layout.
    Delayed::cancel(bind<&CodeEntry::unlockCall>(this));
    for (const auto& button : buttons()) {
        button->hide();
        button->deactivate();
        m_layout->remove(button);
    }
    m_layout->remove(m_countdown);
}

void CodeEntry::hide()
{
    m_isHidden = true;
    for (const auto& button : buttons())
        button->hide(growTime);
    m_countdown->setVisible(false);
}

void CodeEntry::show()
{
    m_isHidden = false;
    m_cancel->show(growTime);
    m_resend->show(growTime);
    if (!Auth::isCallableToObtainLoginCode())
        return;
    m_countdown->setVisible(true);
    // The call button may have joined the layout while hidden; onTick() leaves its showing to this
    // line.
    if (m_layout->getIsContain(m_call))
        m_call->show(growTime);
}

void CodeEntry::setScreenWidth(int width) { m_countdown->setWidth(width - 4 * Config::MARGIN()); }

// Only Cancel's x comes from the main button. Its y is read as it stands and carries over to the
// other two, so it must be settled before this call.
void CodeEntry::place(const Node& mainButton)
{
    const double gap = Config::MARGIN() / 2.0;
    m_cancel->setX(mainButton.x());
    m_resend->setPosition(m_cancel->x() + m_buttonWidth / 2.0 + gap, m_cancel->y());
    m_call->setPosition(m_cancel->x(), m_cancel->y() + m_cancel->height() + gap);
}

void CodeEntry::startCountdown()
{
    m_rest = secondsBeforeCall;
    showCountdown();
    m_timer.start();
}

void CodeEntry::showCountdown()
{
    m_countdown->setText(Lang::youCanRequestCall + QString::number(m_rest) + QLatin1Char(' ') + Lang::textSeconds);
    m_countdown->setHeight(m_countdown->textHeight() + 4);
}

void CodeEntry::onTick()
{
    --m_rest;
    showCountdown();
    if (m_rest > 0)
        return;
    // Without the stop, the count would go below zero and this branch would run again every
    // second.
    m_timer.stop();
    m_layout->remove(m_countdown);
    // After a requested call the count runs again and finds the button already in the layout.
    if (Auth::isCallableToObtainLoginCode() && !m_layout->getIsContain(m_call)) {
        m_layout->add(m_call);
        if (!m_isHidden)
            m_call->show(growTime);
    }
    unlockCall();
    onChange();
}

void CodeEntry::onCallTap()
{
    m_call->deactivate();
    m_call->setAlpha(lockedAlpha);
    // Dropping the older unlock keeps it from ending the new lock early.
    Delayed::cancel(bind<&CodeEntry::unlockCall>(this));
    Delayed::seconds(secondsBetweenCalls, bind<&CodeEntry::unlockCall>(this));
    startCountdown();
    onCall();
}

void CodeEntry::unlockCall()
{
    if (!Auth::isCallableToObtainLoginCode())
        return;
    m_call->setAlpha(1);
    // Unlocking restores the look in any case, but input only while the group is active;
    // activate() catches up later.
    if (m_isActive)
        m_call->activate();
}

void CodeEntry::activate()
{
    m_isActive = true;
    if (!isEntered())
        return;
    m_cancel->activate();
    m_resend->activate();
    // The alpha doubles as the lock's state: onCallTap() sets 0.5 and unlockCall() sets 1, so a
    // locked button stays off.
    if (m_layout->getIsContain(m_call) && m_call->alpha() == 1)
        m_call->activate();
}

void CodeEntry::deactivate()
{
    m_isActive = false;
    for (const auto& button : buttons())
        button->deactivate();
}

void CodeEntry::dispose()
{
    m_timer.stop();
    Delayed::cancel(bind<&CodeEntry::unlockCall>(this));
    for (const auto& button : buttons())
        button->dispose();
}
