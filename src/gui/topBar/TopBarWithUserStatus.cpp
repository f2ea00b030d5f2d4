/*
 * Adds a line to the title bar that tells whether one user is online or blocked. activate() reads
 * the present state from UsersManager and Auth, and two signals keep it current until
 * deactivate(). Both ways lead to drawStatus(), which creates the line on first use and redraws it
 * afterwards.
 */
#include "gui/topBar/TopBarWithUserStatus.h"

#include "gui/topBar/StatusLine.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/auth/Auth.h"
#include "sys/usersManager/UsersManager.h"

void TopBarWithUserStatus::activate(double delay)
{
    TopBarScreen::activate(delay);
    // The base class stays inactive while its view is not built, and drawStatus() needs the title
    // from that view.
    if (!isActivated() || statusUserUID.isEmpty())
        return;
    UsersManager::S_ONLINE_CHANGED.add(bind<&TopBarWithUserStatus::onOnlineChanged>(this));
    UsersManager::USER_BLOCK_CHANGED.add(bind<&TopBarWithUserStatus::onBlockChanged>(this));
    const auto status = UsersManager::isOnline(statusUserUID);
    // A user without a known status counts as offline.
    m_isOnline = status && status->online;
    m_isBlocked = Auth::blocked().contains(statusUserUID);
    drawStatus();
}

void TopBarWithUserStatus::deactivate()
{
    TopBarScreen::deactivate();
    // Runs even if the base class was inactive and returned early.
    UsersManager::S_ONLINE_CHANGED.remove(bind<&TopBarWithUserStatus::onOnlineChanged>(this));
    UsersManager::USER_BLOCK_CHANGED.remove(bind<&TopBarWithUserStatus::onBlockChanged>(this));
}

void TopBarWithUserStatus::onOnlineChanged(const std::shared_ptr<OnlineStatus>& status)
{
    // Reports about other users, and those that change nothing, cause no redraw.
    if (!status || status->uid != statusUserUID || status->online == m_isOnline)
        return;
    m_isOnline = status->online;
    drawStatus();
}

void TopBarWithUserStatus::onBlockChanged(const QString& uid, UserBlockStatusType change)
{
    // The blocked list decides; the reported change only serves to skip NO_CHANGE.
    const bool isBlocked = Auth::blocked().contains(statusUserUID);
    if (uid != statusUserUID || change == UserBlockStatusType::NO_CHANGE || isBlocked == m_isBlocked)
        return;
    m_isBlocked = isBlocked;
    drawStatus();
}

void TopBarWithUserStatus::drawStatus()
{
    const bool isNew = !m_status;
    if (isNew) {
        m_status = make<StatusLine>();
        addChild(m_status);
    }
    QString text = m_isOnline ? Lang::textOnline : Lang::textOffline;
    // A blocked user who is offline gets textOffline, a hyphen and textBlocked.
    if (m_isBlocked)
        text += QLatin1Char('-') + Lang::textBlocked;
    m_status->draw(text, titleWidth(), m_isOnline ? StatusLine::online : StatusLine::offline);
    if (isNew)
        m_status->reveal(title());
}

void TopBarWithUserStatus::setTitleY(double y)
{
    // A new title takes the old one's place.
    if (!m_status)
        TopBarScreen::setTitleY(y);
}

void TopBarWithUserStatus::dispose()
{
    // The base class's dispose() does not know of the two signals, so they are dropped here first.
    deactivate();
    TopBarScreen::dispose();
    if (!m_status)
        return;
    Tween::stop(title().get());
    m_status->dispose();
}
