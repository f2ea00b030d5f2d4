#include "gui/notifications/ChatBanners.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/Value.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/notificationManager/Conversations.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "utils/Convert.h"

namespace {
constexpr double hushSeconds = 1;

QString& hushedChat()
{
    static auto* uid = new QString;
    return *uid;
}

void endHush() { hushedChat().clear(); }

bool isSilent(const QJsonObject& event)
{
    const QString chatUID = Convert::toText(event["chatUID"]);
    if (chatUID.isEmpty() || Conversations::isCallOnScreen() || !Auth::getPushNitificationsAllowed())
        return true;
    const QString openChat
        = MobileGui::mainScreenClass() == &Screens::ChatScreen ? Conversations::currentChatUID() : QString();
    const auto open = Conversations::find(openChat);
    const auto chat = Conversations::find(chatUID);
    return (open && open->isCompany) || (chat && !chat->pushAllowed) || chatUID == openChat || chatUID == hushedChat()
        || Convert::toText(event["text"]).startsWith(Config::BOUNDS)
        || Convert::toText(event["user_uid"]) == Auth::uid();
}

void push(const QJsonObject& event, const QString& companyName, const QString& toMe, const QString& toGroup)
{
    const QString chatUID = Convert::toText(event["chatUID"]);
    const auto chat = Conversations::find(chatUID);
    QString name = event.contains("user_name") ? Convert::toText(event["user_name"]) : Lang::textSomeone.text();
    if (chat && chat->isCompany)
        name = companyName;
    if (event["anonymous"] == true)
        name = Lang::textIncognito;
    InnerNotificationManager::pushNewMessageNotification(name + (chat && chat->isGroup ? toGroup : toMe),
        &InnerNotificationManager::onNotificationClickCallback, make<TextValue>(chatUID));
}

void onMessage(const QJsonObject& message)
{
    if (MobileGui::isActive && !isSilent(message))
        push(message, Lang::textSupport, Lang::sentYouMessage, Lang::sentGroupMessage);
}

// Money has come: this is told in the background, too.
void onPuzzlePaid(const QJsonObject& payment)
{
    const auto chat = Conversations::find(Convert::toText(payment["chatUID"]));
    if (!isSilent(payment))
        push(payment, chat ? chat->title : QString(), Lang::boughtYourPuzzle, Lang::boughtAPuzzle);
}
}

void ChatBanners::init()
{
    WSClient::S_CHAT_MSG.add(&onMessage);
    WSClient::S_PUZZLE_PAID.add(&onPuzzlePaid);
}

void ChatBanners::hush(const QString& chatUID)
{
    hushedChat() = chatUID;
    Delayed::cancel(&endHush);
    Delayed::seconds(hushSeconds, &endHush);
}
