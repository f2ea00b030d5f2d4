#pragma once

#include "gui/list/List.h"

#include <QSet>

class OnlineStatus;

// Keeps a list up to date without disturbing who reads it: fills it anew after news, and redraws the rows of who comes
// or goes. Both at most once a frame, and only while the screen is active; new rows also wait until the list stands
// still, since they would stop it. "1 min ago" and "Yesterday" don't stay true: once a minute all on show is redrawn.
//
//     m_updater = make<ListUpdater>(m_list, bind<&ChatUsersScreen::fill>(this)); // fill() ends in m_list->updateData()
//     hear<ChatManager::S_CHAT_USERS_CHANGED>(bind<&ListUpdater::refill>(m_updater.get()));
//     m_updater->activate(); // with the screen, after the list; deactivate() before it
//
// Whose row a record is, says its field "userUID" in RecordFields.cpp.
class ListUpdater : public Object {
public:
    ListUpdater(const std::shared_ptr<List>& list, const Callback<>& fill)
        : m_list(list)
        , m_fill(fill)
    {
    }

    void refill();
    // What has waited is done at once.
    void activate();
    void deactivate();

protected:
    void construct() override;

private:
    void onOnlineChanged(const std::shared_ptr<OnlineStatus>& status);
    void workSoon();
    void work();
    void followClock();

    std::shared_ptr<List> m_list;
    Callback<> m_fill;
    bool m_isActive = false;
    bool m_willWork = false;
    bool m_mustFill = false;
    QSet<QString> m_changedUsers {};
};
