#pragma once

#include "gui/topBar/TopBarChat.h"
#include "screens/base/BaseScreen.h"
#include "screens/chat/IChatHost.h"
#include "screens/chat/IChatInfo.h"
#include "sys/chatManager/ChatManager.h"
#include "vo/screen/ChatScreenData.h"

class ChatBackground;
class ChatBottomRows;
class ChatMessageList;
class ChatSender;
class ChatTopRows;
class InvoiceProcessView;

// The screen of every chat. Shown by MobileGui::showChatScreen(), it opens the chat once it stands, and lets its parts
// know what the chat engine tells.
class ChatScreen : public BaseScreen, public IChatHost, public IChatBarOwner, public IChatInfo {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void startRenderingBitmap() override;
    void dispose() override;
    void onBack() override;

    std::shared_ptr<ChatScreenData> chatData() const override { return dataAs<ChatScreenData>(); }
    bool isActive() const override { return _isActivated; }
    void layOut() override;
    void resume() override;

    QString getTitleValue() const override;
    void showLockButton() override;
    void hideLockButton() override;
    void showInfo() override;
    void subscribe() override;
    void unsubscribe() override;

protected:
    void createView() override;
    void drawView() override;
    void clearView() override;

private:
    void followEngine(bool on);
    void openChat(const ChatScreenData& data);
    void onChatOpened();
    void onChatSettings(const std::shared_ptr<ChatSettingsModel>& settings);
    void onMessages();
    void onOlderMessages();
    void onMessage(const ChatManager::Message& message);
    void onMessageUpdated(const ChatManager::Message& message);
    void onReadOn(const ChatManager::Chat& chat);
    void onPin();
    void redrawMessages();
    void onError(const QString& error);
    void onConnection();

    void onPaymentStart();
    void onPaymentEnd();
    void updateBackground();
    void onBackground();
    void onLockTap();

    bool m_mustOpenChat = false;
    std::shared_ptr<ChatBackground> m_background {};
    std::shared_ptr<ChatMessageList> m_messages {};
    std::shared_ptr<TopBarChat> m_topBar {};
    std::shared_ptr<ChatSender> m_sender {};
    std::shared_ptr<ChatBottomRows> m_bottomRows {};
    std::shared_ptr<ChatTopRows> m_topRows {};
    std::shared_ptr<InvoiceProcessView> m_payment {};
};
