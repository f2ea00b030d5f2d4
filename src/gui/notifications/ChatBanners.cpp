/*
 * Turns chat messages and puzzle payments that come over the socket into banners. Both handlers
 * ask isSilent first, then push picks the name and the words and hands them to
 * InnerNotificationManager. When a chat is opened, that manager is told to forget it. hush leaves
 * a chat's uid where isSilent finds it, for one second.
 */
#include "gui/notifications/ChatBanners.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/Value.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/isolated.h"
#include "utils/shortened.h"
#include "vo/ChatVO.h"

namespace {
constexpr double hushSeconds = 1;
constexpr int longestName = 40; // a longer one would leave no room for the words that say whose it is

// Made at first use and never deleted, so it does not depend on the order in which statics are
// built and destroyed.
QString& hushedChat()
{
    static auto* uid = new QString;
    return *uid;
}

void endHush() { hushedChat().clear(); }

// The current chat counts only while the chat screen is the main one; on any other screen this is
// null.
std::shared_ptr<ChatVO> chatOnScreen()
{
    return MobileGui::mainScreenClass() == &Screens::ChatScreen ? ChatManager::getCurrentChat() : nullptr;
}

bool isSilent(const QJsonObject& event)
{
    const QString chatUID = Convert::toText(event["chatUID"]);
    if (chatUID.isEmpty() || ChatNeighbours::isCallActive() || !Auth::getPushNitificationsAllowed())
        return true;
    const auto onScreen = chatOnScreen();
    // A company chat on the screen silences the messages of all chats, any other chat only its
    // own.
    if (onScreen && (onScreen->type() == ChatRoomType::COMPANY || onScreen->uid() == chatUID))
        return true;
    const auto chat = ChatManager::getChatByUID(chatUID);
    // A chat that is not known here cannot forbid its banner. Messages that begin with
    // Config::BOUNDS and the user's own get none.
    return (chat && !chat->getPushAllowed()) || chatUID == hushedChat()
        || Convert::toText(event["text"]).startsWith(Config::BOUNDS)
        || Convert::toText(event["user_uid"]) == Auth::uid();
}

void push(int type, const QJsonObject& event, const QString& companyName, const QString& toMe, const QString& toGroup)
{
    const QString chatUID = Convert::toText(event["chatUID"]);
    const auto chat = ChatManager::getChatByUID(chatUID);
    QString name = event.contains("user_name") ? Convert::toText(event["user_name"]) : Lang::textSomeone.text();
    if (chat && chat->type() == ChatRoomType::COMPANY)
        name = companyName;
    // Comes last, so that an anonymous sender is hidden whatever name was chosen above.
    if (event["anonymous"] == true)
        name = Lang::textIncognito;
    const QString& news = chat && chat->type() == ChatRoomType::GROUP ? toGroup : toMe;
    InnerNotificationManager::pushNewMessageNotification(isolated(shortened(name, longestName))
            + (news.startsWith(' ') ? "" : " ") + news, // some texts begin with the blank
        &InnerNotificationManager::onNotificationClickCallback, make<TextValue>(chatUID), type);
}

void onMessage(const QJsonObject& message)
{
    if (MobileGui::isActive && !isSilent(message))
        push(
            NotificationVO::TYPE_NEW_MESSAGE, message, Lang::textSupport, Lang::sentYouMessage, Lang::sentGroupMessage);
}

// Money has come: this is told in the background, too. The name that the buyer's app gives him may be any words.
void onPuzzlePaid(const QJsonObject& payment)
{
    // Unlike a message, a payment needs a known chat, because the buyer's name and the title are
    // taken from it.
    const auto chat = ChatManager::getChatByUID(Convert::toText(payment["chatUID"]));
    if (!chat || isSilent(payment))
        return;
    const QString name = chat->nameOf(Convert::toText(payment["user_uid"]));
    QJsonObject event = payment;
    // push reads the name from the event, so a copy carries the one the chat knows in place of the
    // one that was sent.
    event["user_name"] = name.isEmpty() ? Lang::textSomeone.text() : name;
    push(NotificationVO::TYPE_PUZZLE, event, chat->title(), Lang::boughtYourPuzzle, Lang::boughtAPuzzle);
}

void onChatOpened()
{
    if (const auto chat = chatOnScreen())
        InnerNotificationManager::forgetChat(chat->uid());
}
}

void ChatBanners::init()
{
    ChatManager::S_CHAT_OPENED.add(&onChatOpened);
    WSClient::S_CHAT_MSG.add(&onMessage);
    WSClient::S_PUZZLE_PAID.add(&onPuzzlePaid);
}

void ChatBanners::hush(const QString& chatUID)
{
    hushedChat() = chatUID;
    // Without this the timer of an earlier hush would end the new one too soon: after hushes at 0
    // and 0.6 seconds, the second would end at 1 instead of 1.6.
    Delayed::cancel(&endHush);
    Delayed::seconds(hushSeconds, &endHush);
}
