/*
 * Stacks the forwarding offer and the strip for a lost connection, with the lock below them at the
 * right. Each is made when first needed and then hidden rather than removed, so heights are worked
 * out from what is shown. A change of a row has to be followed by arrange(), which moves what lies
 * below it. onRows tells the owner to read rowsHeight() again.
 */
#include "screens/chat/BelowTopBar.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/InfoButtonPanel.h"
#include "gui/chat/ConnectionIndicator.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/connectionManager/NetworkManager.h"

namespace {
constexpr double lockTime = 0.3;
constexpr double lockScale = 1.3;
constexpr int lockMargin = 20; // around its face, for fingers
}

void BelowTopBar::construct()
{
    Sprite::construct();
    NetworkManager::S_CONNECTION_CHANGED.add(bind<&BelowTopBar::onNetworkChanged>(this));
}

void BelowTopBar::place(int top, int width)
{
    setY(top);
    // Compared before m_width is replaced, so the strip is drawn anew only for a new width.
    if (m_width != width && m_strip)
        m_strip->draw(width, Config::FINGER_SIZE_DOT_5());
    m_width = width;
    if (m_forwarding)
        m_forwarding->setViewWidth(width);
    arrange();
}

void BelowTopBar::arrange()
{
    if (m_strip)
        m_strip->setY(forwardingHeight());
    // With an offer 80 high, a strip of 40 and a margin of 10, the lock stands at 130; without the
    // strip, at 90.
    if (m_lock)
        m_lock->setPosition(m_width - Config::FINGER_SIZE() - Config::DOUBLE_MARGIN(), rowsHeight() + Config::MARGIN());
}

int BelowTopBar::forwardingHeight() const
{
    return m_forwarding && m_forwarding->isShown() ? int(m_forwarding->height()) : 0;
}

int BelowTopBar::rowsHeight() const
{
    return forwardingHeight() + (m_strip && m_strip->visible() ? Config::FINGER_SIZE_DOT_5() : 0);
}

// --- Forwarding ---

void BelowTopBar::showForwarding()
{
    if (!ForwardingManager::currentForwardingMessage())
        return;
    m_forwarding = make<InfoButtonPanel>();
    m_forwarding->setViewWidth(m_width);
    m_forwarding->setText(Lang::forwardMessage);
    m_forwarding->tapCallback = bind<&BelowTopBar::onForwarding>(this);
    // Behind the strip and the lock, if they are there already.
    addChildAt(m_forwarding, 0);
    m_forwarding->show();
    arrange();
}

void BelowTopBar::onChatOpened()
{
    // The offer forwards to the current chat, so activate() leaves it without taps until this is
    // set.
    m_isChatOpen = true;
    if (m_forwarding && m_forwarding->isShown())
        m_forwarding->activate();
}

void BelowTopBar::onForwarding(bool isCancelled)
{
    m_forwarding->deactivate();
    // Hidden before arrange(), which otherwise would still count its height.
    m_forwarding->hide();
    arrange();
    onRows();
    if (!isCancelled)
        ForwardingManager::forwardForwardingMessageToCurrentChat();
    // Comes after the forwarding, which needs the message, and also drops it when the offer was
    // cancelled.
    ForwardingManager::clearForwardingMessage();
}

// --- Connection ---

void BelowTopBar::onNetworkChanged()
{
    const bool isMissing = !NetworkManager::isConnected();
    // With a connection from the start, no strip is made at all.
    if (isMissing && !m_strip) {
        m_strip = make<ConnectionIndicator>();
        m_strip->draw(m_width, Config::FINGER_SIZE_DOT_5());
        addChild(m_strip);
    }
    if (m_strip)
        m_strip->setVisible(isMissing);
    arrange();
    onRows();
}

// --- The lock ---

void BelowTopBar::showLock(bool shown)
{
    if (!m_lock && !shown)
        return;
    if (!m_lock) {
        m_lock = make<BitmapButton>();
        m_lock->setStandartButtonParams();
        m_lock->setDownScale(lockScale);
        m_lock->setOverflow(lockMargin, lockMargin, lockMargin, lockMargin);
        m_lock->setBitmapData(UI::renderLockButtonRound(Config::FINGER_SIZE()), true);
        m_lock->tapCallback = bind<&BelowTopBar::onLock>(this);
        // Starts hidden, so that show() below can bring it in over lockTime.
        m_lock->hide();
        addChild(m_lock);
        arrange();
    }
    if (shown) {
        m_lock->activate();
        m_lock->show(lockTime);
    } else {
        m_lock->hide(lockTime);
    }
}

// Reads onLockTap at the moment of the tap, so it may be set after the lock was made.
void BelowTopBar::onLock() { onLockTap(); }

// --- Life ---

void BelowTopBar::activate()
{
    if (m_forwarding && m_isChatOpen && m_forwarding->isShown())
        m_forwarding->activate();
    if (m_lock && m_lock->getIsShown())
        m_lock->activate();
    // The signal reports changes only; this call takes in the state there is already.
    onNetworkChanged();
}

void BelowTopBar::deactivate()
{
    if (m_forwarding)
        m_forwarding->deactivate();
    if (m_lock)
        m_lock->deactivate();
}

void BelowTopBar::dispose()
{
    NetworkManager::S_CONNECTION_CHANGED.remove(bind<&BelowTopBar::onNetworkChanged>(this));
    if (m_forwarding)
        m_forwarding->dispose();
    if (m_strip)
        m_strip->dispose();
    if (m_lock)
        m_lock->dispose();
    removeFromParent();
}
