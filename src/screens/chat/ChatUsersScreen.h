#pragma once

#include "screens/chat/ListScreen.h"
#include "sys/chatManager/ChatManager.h"

// Who is in a private chat or a group; its owner removes members here. Shown with a ChatPickerData.
class ChatUsersScreen : public ListScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    void fill() override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    void onMembersChanged(const QString& chatUID);
    void onUserRemoved(const ChatManager::UserRemoved& answer);
    void askToRemove(const QString& userUID);
    void remove(const QString& userUID);

    std::shared_ptr<ChatVO> m_chat {};
    QString m_removedUser {}; // while the server is asked
};
