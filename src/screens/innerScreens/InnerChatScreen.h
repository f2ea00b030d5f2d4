#pragma once

#include "screens/innerScreens/InnerListScreen.h"
#include "sys/chatManager/ChatManager.h"

#include <map>

class StatusClip;

// The user's conversations: his chats, those about questions, and those with the support.
class InnerChatScreen : public InnerListScreen {
public:
    InnerChatScreen();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;

protected:
    void createView() override;
    void drawView() override;
    void drawViewLang() override;
    void fill() override;
    bool isLoaded() const override;
    void onFilter() override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    using Chat = ChatManager::Chat;

    bool mustLoadAnswers() const;
    bool load(); // true when the list is to come by a signal
    const ChatManager::Chats& rows();
    void hearChats();
    void followLoading(bool on);
    void drawButton();
    void placeStatusClip();

    void openWithoutUid(const Chat& chat);
    void onHold(const std::shared_ptr<Object>& record);
    void onButton();

    void onNames();
    void onChats();
    void onReposition();
    void onChatChanged(const Chat& chat);
    void onAnswers();
    void onConnected();
    void onLoadStart();
    void onLoadEnd();

    std::map<QString, ChatManager::Chats> m_rows {}; // by filter; built anew when missing
    bool m_mustLoadChats = true; // they changed while the tab was not on show
    bool m_mustLoadAnswers = true;
    std::shared_ptr<StatusClip> m_statusClip {};
};
