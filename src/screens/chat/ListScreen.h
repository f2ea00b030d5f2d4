#pragma once

#include "gui/list/List.h"
#include "screens/base/BaseScreen.h"

class ChatEndWatch;
class ChatVO;
class ListUpdater;
class ListWait;
class Preloader;
class RectangleButton;
class TopBarScreen;

// A title bar over a list, which fills the rest of the screen. The list follows its managers by the updater.
//
//     void ChatUsersScreen::initScreen(const std::shared_ptr<ScreenData>& data)
//     {
//         ListScreen::initScreen(data);
//         topBar()->setData(Lang::usersList);
//         ChatManager::S_CHAT_USERS_CHANGED.add(bind<&ListUpdater::refill>(updater()));
//         fill();
//     }
class ListScreen : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

    virtual void fill() = 0; // ends in list()->updateData()
    virtual void onItemTap(const std::shared_ptr<Object>& record, int index) = 0;
    virtual int listTop() const; // below the title bar
    // Home is shown when the chat ends.
    void dependOn(const std::shared_ptr<ChatVO>& chat);
    // Across the bottom, for who chooses several rows.
    void addOkButton(const Callback<QString>& onTap);
    // While a request is on its way: whatever happens to the screen, neither rows nor button answer. A spinner says so.
    void setIsLocked(bool locked);
    // In place of rows that have not come yet stands why.
    void setIsWaiting(bool waiting);

    const std::shared_ptr<TopBarScreen>& topBar() const { return m_topBar; }
    const std::shared_ptr<List>& list() const { return m_list; }
    ListUpdater* updater() const { return m_updater.get(); }

private:
    void updateActivity();
    void showSpinner();

    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<List> m_list {};
    std::shared_ptr<ListUpdater> m_updater {};
    std::shared_ptr<ListWait> m_wait {};
    std::shared_ptr<RectangleButton> m_ok {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<ChatEndWatch> m_endWatch {};
    bool m_isLocked = false;
};
