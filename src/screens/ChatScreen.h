/*
 * Declares the screen that stands between the chat engine and the parts of one chat. It meets
 * three contracts at once: BaseScreen for its life, IChatHost for the parts that need their chat,
 * and IChatBarOwner. The private on... methods take news of messages, names, pins, drafts,
 * questions, channels and payments. Parts are held by shared pointers that start out null, so a
 * method that may run before they are made has to allow for that.
 */
#pragma once

#include "gui/topBar/TopBarChat.h"
#include "screens/base/BaseScreen.h"
#include "screens/chat/IChatHost.h"
#include "sys/chatManager/ChatManager.h"
#include "vo/screen/ChatScreenData.h"

// Declared, not included: a shared_ptr member needs no complete type here, but whatever makes or
// calls a part must include its header.
class AboveComposer;
class AnswerButtons;
class BelowTopBar;
class ChatBackground;
class ChatMessageList;
class ChatMessageTaps;
class ChatNotices;
class ChatSender;
class ChatVoices;
class InvoiceProcessView;
class PublicQuestion;
class QuestionCard;

// The screen of every chat. Shown by MobileGui::showChatScreen(), it opens the chat once it stands, and lets its parts
// know what the chat engine tells.
class ChatScreen : public BaseScreen, public IChatHost, public IChatBarOwner {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void startRenderingBitmap() override;
    void dispose() override;
    void onBack() override;

    std::shared_ptr<ChatScreenData> chatData() const override { return dataAs<ChatScreenData>(); }
    QString getTitleValue() const override;
    bool isActive() const override { return _isActivated; }
    bool isTypedInto() const override;
    void layOut() override;
    void resume() override;
    // The one public method that overrides nothing, so its callers need a ChatScreen itself and
    // not one of the interfaces.
    void onCallChanged();
    void leave() override;
    void edit(const ChatMessageVO& message) override;
    void askForPin() override;

    void showLockButton() override;
    void hideLockButton() override;
    void showInfo() override;

protected:
    void createView() override;
    void drawView() override;
    void clearView() override;

private:
    void hearEngine();
    void onChatOpened();
    void onChatSettings(const std::shared_ptr<ChatSettingsModel>& settings);
    void onMessages();
    void onOlderMessages();
    void onMessage(const ChatManager::Message& message);
    void onMessageUpdated(const ChatManager::Message& message);
    void onReadOn(const ChatManager::Chat& chat);
    void onPin();
    void redrawMessages();
    void onNames();
    std::shared_ptr<ChatVO> knownChat() const;
    void takeDraft();
    void onChatEnded(const ChatManager::Chat& chat);
    void onError(const QString& error);
    void makeWayForRows();
    void onListRelease();
    void onComposerMoved();

    void askForQuestion();
    void onQuestion(const std::shared_ptr<QuestionVO>& question);
    void onQuestionClosed(const QString& questionUID);
    // The event comes first and the channel second here and in onModeratorsChanged; both are
    // QStrings, so swapped arguments would compile unnoticed.
    void onChannelChanged(const QString& event, const QString& channelUID);
    void onModeratorsChanged(const QString& event, const QString& channelUID);
    void onPaymentStart();
    void onPaymentEnd();
    void updateBackground();
    void onBackground();

    bool m_mustOpenChat = false;
    int m_composerTop = 0;
    // Belongs to m_composerTop: that position means something only together with the stage size it
    // was taken at, so the two must change together.
    QSize m_composerStage {}; // when it was there
    int m_panelHeight = 0; // of a public question
    int m_composerLimit = 0;
    std::shared_ptr<ChatBackground> m_background {};
    std::shared_ptr<ChatMessageList> m_messages {};
    std::shared_ptr<ChatVoices> m_voices {};
    std::shared_ptr<ChatMessageTaps> m_taps {};
    std::shared_ptr<ChatNotices> m_notices {};
    std::shared_ptr<TopBarChat> m_topBar {};
    std::shared_ptr<ChatSender> m_sender {};
    std::shared_ptr<AboveComposer> m_aboveComposer {};
    std::shared_ptr<AnswerButtons> m_answerButtons {};
    std::shared_ptr<PublicQuestion> m_publicQuestion {};
    std::shared_ptr<QuestionCard> m_questionCard {};
    std::shared_ptr<BelowTopBar> m_belowTopBar {};
    std::shared_ptr<InvoiceProcessView> m_payment {};
};
