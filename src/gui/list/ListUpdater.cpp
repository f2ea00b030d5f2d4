/*
 * Collects what has to be done in m_mustFill and m_changedUsers, and does it in work(). News books
 * one work() for the next frame through workSoon(); activate() and the list's stop signal call it
 * directly. While inactive nothing is booked, but the requests stay in the fields.
 */
#include "gui/list/ListUpdater.h"

#include "gui/list/RecordFields.h"
#include "platform/Delayed.h"
#include "sys/usersManager/UsersManager.h"

namespace {
constexpr double minute = 60;
}

void ListUpdater::construct()
{
    m_list->S_STOPED.add(bind<&ListUpdater::work>(this));
    // Also while the screen is not active, which would miss them.
    UsersManager::S_ONLINE_CHANGED.add(bind<&ListUpdater::onOnlineChanged>(this));
}

void ListUpdater::activate()
{
    m_isActive = true;
    work();
    // A second activate() would otherwise start a second clock.
    Delayed::cancel(bind<&ListUpdater::followClock>(this));
    Delayed::seconds(minute, bind<&ListUpdater::followClock>(this));
}

void ListUpdater::deactivate()
{
    m_isActive = false;
    Delayed::cancel(bind<&ListUpdater::followClock>(this));
}

void ListUpdater::refill()
{
    m_mustFill = true;
    workSoon();
}

void ListUpdater::onOnlineChanged(const std::shared_ptr<OnlineStatus>& status)
{
    m_changedUsers.insert(status->uid);
    workSoon();
}

void ListUpdater::workSoon()
{
    if (!m_isActive || m_willWork)
        return;
    m_willWork = true;
    Delayed::frames(1, bind<&ListUpdater::work>(this));
}

void ListUpdater::work()
{
    m_willWork = false;
    if (!m_isActive)
        return;
    // While the list scrolls the flag stays set, and S_STOPED brings work() back.
    if (m_mustFill && (!m_list->getScrolling() || m_list->data().empty())) {
        // Cleared first, so that a refill() asked for during the fill is kept.
        m_mustFill = false;
        m_fill();
    }
    const auto users = std::exchange(m_changedUsers, {});
    if (!users.isEmpty())
        m_list->updateItems([&](const Object& record) { return users.contains(recordField(record, "userUID")); });
}

void ListUpdater::followClock()
{
    m_list->updateItems([](const Object&) { return true; });
    Delayed::seconds(minute, bind<&ListUpdater::followClock>(this));
}
