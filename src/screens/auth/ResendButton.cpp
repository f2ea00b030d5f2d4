/*
 * Alternates between sending and locking: a sent request stays pending until a lock has run out,
 * and m_isWanted keeps the owner's wish for input meanwhile.
 */
#include "screens/auth/ResendButton.h"

#include "langs/Lang.h"

namespace {
constexpr int lockSeconds = 60;
}

ResendButton::ResendButton()
    : m_timer(1000, true)
{
}

void ResendButton::construct()
{
    LoginButton::construct();
    tapCallback = bind<&ResendButton::onTap>(this);
    m_timer.setCallback(bind<&ResendButton::onTick>(this));
}

void ResendButton::draw(int width)
{
    m_width = width;
    // A fresh lock of 60 shows no number; the first tick shows (59), the last number is (1), and 0
    // restores the plain caption.
    const bool counts = m_rest > 0 && m_rest < lockSeconds;
    setText(Lang::resendCode + (counts ? QStringLiteral("(%1)").arg(m_rest) : QString()), width);
}

void ResendButton::onTap()
{
    if (m_isPending) {
        lock();
        return;
    }
    m_isPending = true;
    onSend();
}

void ResendButton::onReply(bool error)
{
    if (error && m_isPending)
        lock();
}

void ResendButton::lock()
{
    // A running lock is not extended.
    if (m_rest > 0)
        return;
    m_rest = lockSeconds;
    // The base is called directly, since the own deactivate() would clear m_isWanted and the
    // button would stay off after the lock.
    LoginButton::deactivate();
    m_timer.start();
}

void ResendButton::onTick()
{
    if (--m_rest == 0) {
        m_timer.stop();
        // From here a tap sends again.
        m_isPending = false;
        if (m_isWanted)
            LoginButton::activate();
    }
    draw(m_width);
}

void ResendButton::activate()
{
    m_isWanted = true;
    if (m_rest == 0)
        LoginButton::activate();
}

void ResendButton::deactivate()
{
    m_isWanted = false;
    LoginButton::deactivate();
}

void ResendButton::dispose()
{
    m_timer.stop();
    LoginButton::dispose();
}
