/*
 * Turns a paid gift, money transfer or tips into chat messages and holds each until the server has
 * it. tell numbers the notices of one payment, tellChats picks them by gift type, and postTo finds
 * the chat or parks the notice under its receiver until a chat is ready. From post on, a notice
 * waits as unsent: a new connection sends it again, and a settled message takes it off the list.
 * All of them share the session's one GiftNews. Once no notice of a payment waits in either place,
 * SentPayments is told to forget it.
 */
#include "sys/GiftNotices.h"

#include "data/GiftData.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/payments/SentPayments.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/GiftType.h"
#include "utils/Convert.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <QHash>
#include <QRegularExpression>

namespace {
using GiftChat = std::shared_ptr<ChatVO>;

// The mid is its identity: settling and refusal are matched by it, and a repeated send carries the
// same one. post fills in the chat and the key.
struct GiftNotice {
    QString text {};
    QString payment {}; // its call id
    qint64 mid = 0;
    QString chatUID {}; // "" until there is a chat with who gets it
    QString key {};
};

// What is paid already must be told, in order, but never in the next user's name.
struct GiftNews {
    QHash<QString, std::vector<GiftNotice>> byReceiver {}; // until there is a chat with him
    std::vector<GiftNotice> unsent {}; // until the server has them
    QHash<qint64, GiftNotice> sent {}; // by mid
    QString payment {}; // the one that is told of, by its call id
    qint64 mid = 0; // of its next notice
};

// constinit sets it up before any dynamic initialiser runs, so the start order of other statics
// doesn't matter to it.
constinit OfSession<GiftNews> news;

// --- Telling the chats ---

void send(const GiftNotice& notice)
{
    // Noted before the call, so that a refusal can be matched however soon it comes. Sending again
    // overwrites the same entry, and settling leaves it, so a late refusal still finds its text.
    news().sent[notice.mid] = notice;
    ChatManager::sendMessageToOtherChat(
        notice.text, notice.chatUID, notice.key, ChatManager::isAnon(notice.chatUID), notice.mid);
}

// The same in each run that tells of the payment, so that the server takes each notice once.
GiftNotice noticeOf(const QJsonObject& payload)
{
    // Counts up from the number set by tell. For the call id "1500-7", a gift in a group gives
    // 1500 to the group's notice and 1501 to the private one. A branch that makes its notices in
    // another order, or leaves one out, shifts the numbers that a later run would repeat.
    return {.text = ChatSystemMsgVO::write(payload), .payment = news().payment, .mid = news().mid++};
}

// Queued before it is sent, so that onSettled finds it and onConnected can repeat it if this
// attempt gets nowhere. The chat's uid and key are kept as they are now and used for each repeat.
void post(const ChatVO& chat, GiftNotice notice)
{
    notice.chatUID = chat.uid();
    notice.key = chat.chatSecurityKey();
    news().unsent.push_back(notice);
    send(notice);
}

void post(const ChatVO& chat, const QJsonObject& payload) { post(chat, noticeOf(payload)); }

void onConnected()
{
    // A copy, because a message that settles during the loop would erase from the list itself and
    // invalidate the iterators. The oldest goes first, which keeps the order of the notices.
    const auto unsent = news().unsent;
    for (const GiftNotice& notice : unsent)
        send(notice);
}

// A payment may have several notices. With 1500 settled and 1501 still unsent it is kept; when
// 1501 settles too it is forgotten. Those parked for a receiver count as well: iterating the hash
// gives its lists, and each is searched.
void forgetWhenTold(const QString& payment)
{
    const auto isOfIt = [&](const GiftNotice& notice) { return notice.payment == payment; };
    const auto hasOne = [&](const std::vector<GiftNotice>& notices) { return std::ranges::any_of(notices, isOfIt); };
    if (!hasOne(news().unsent) && !std::ranges::any_of(news().byReceiver, hasOne))
        SentPayments::forget(payment);
}

// Whoever has blocked the user got his money all the same.
void onRefused(const MessageData& message)
{
    // take gives an empty notice for a mid that isn't ours, and removes ours, so a second refusal
    // of the same message adds nothing.
    if (const GiftNotice notice = news().sent.take(message.mid); !notice.text.isEmpty())
        ChatManager::sendMessage(notice.text, {.chatUID = notice.chatUID, .doNotSend = true});
}

void onSettled(qint64 mid)
{
    auto& unsent = news().unsent;
    const auto taken = std::ranges::find(unsent, mid, &GiftNotice::mid);
    // Other messages settle through the same signal and are passed over here; 0 is not accepted as
    // a match.
    if (mid == 0 || taken == unsent.end())
        return;
    // Copied out first, as the erase destroys the element it belongs to.
    const QString payment = taken->payment;
    unsent.erase(taken);
    forgetWhenTold(payment);
}

// Into the chat where it was given, or the open one, if it is with him alone; else into the private one, which is made
// where there is none.
void postTo(const GiftData& gift, const QJsonObject& payload, bool mayBeGroup)
{
    // Money may go into any chat but a channel, as long as the receiver is the one other member; a
    // gift needs a chat that is between two by its kind. So a group that has shrunk to the two of
    // them takes the money notice but not the gift's.
    const QString uid = gift.user->uid();
    const auto fits = [&](const GiftChat& chat) {
        return chat && GiftNotices::isWithOnly(*chat, uid)
            && (mayBeGroup ? chat->type() != QLatin1String(ChatRoomType::CHANNEL) : chat->isBetweenTwo());
    };
    GiftChat chat = GiftNotices::chatOf(gift);
    if (!fits(chat))
        chat = ChatManager::getCurrentChat();
    if (!fits(chat)) {
        if (gift.recieverSecret || ChatManager::isAnon(gift.chatUID))
            return; // a private chat would name who hides here
        chat = ChatManager::getChatWithUsersList({uid});
    }
    if (chat) {
        post(*chat, payload);
        return;
    }
    // Parked before the chat is asked for, so onChatReady finds it even if the chat is ready
    // within the call. Its mid is drawn now, which keeps the numbering independent of when the
    // chat comes.
    news().byReceiver[uid].push_back(noticeOf(payload));
    ChatManager::openChatByUserUIDs({uid}, true);
}

void onChatReady(const GiftChat& chat)
{
    // A group can have the same partner along with others, hence the last test: parked notices are
    // for a chat with him alone.
    const auto partner = chat ? chat->partner() : nullptr;
    if (!partner || !news().byReceiver.contains(partner->uid()) || !GiftNotices::isWithOnly(*chat, partner->uid()))
        return;
    // The list is taken out before anything is posted, so another ready signal for this chat can't
    // post it twice.
    for (const GiftNotice& notice : news().byReceiver.take(partner->uid()))
        post(*chat, notice);
}

void postGift(const GiftData& gift)
{
    postTo(gift,
        {{"type", ChatSystemMsgVO::TYPE_GIFT}, {"method", "giftSent"}, {"title", "gift"},
            {"additionalData",
                QJsonObject {{"userUid", gift.user->uid()}, {"type", gift.type}, {"comment", gift.comment},
                    {"currency", Convert::orNull(gift.currency)}, {"customValue", gift.customValue}}}},
        false);
}

void postMoney(const GiftData& gift)
{
    postTo(gift,
        {{"type", ChatSystemMsgVO::TYPE_MONEY}, {"method", ChatSystemMsgVO::METHOD_MONEY_TRANSFER},
            {"additionalData",
                QJsonObject {{"userUid", gift.user->uid()}, {"comment", gift.comment},
                    {"currency", Convert::orNull(gift.currency)}, {"amount", gift.customValue}}}},
        true);
}

// Posts straight into the chat the tips belong to, however many members it has, without the search
// in postTo.
void postTips(const ChatVO& chat, const GiftData& tips)
{
    const UserVO& winner = *tips.user;
    post(chat,
        QJsonObject {{"type", ChatSystemMsgVO::TYPE_CHAT_SYSTEM}, {"method", ChatSystemMsgVO::METHOD_TIPS_PAID},
            {"additionalData",
                QJsonObject {{"type", GiftType::FIXED_TIPS}, {"customValue", tips.customValue},
                    {"currency", Convert::orNull(tips.currency)}, {"comment", tips.comment},
                    {"recieverSecret", tips.recieverSecret},
                    {"user",
                        QJsonObject {{"uid", winner.uid()}, {"avatar", Convert::orNull(winner.getAvatarURL())},
                            {"name", winner.getDisplayName()}}}}}});
}

// Without names where one of the two hides his.
void tellGroup(const GiftData& gift)
{
    // In other kinds of chat it returns without drawing a mid, so the private notice then gets the
    // payment's first number.
    const GiftChat chat = GiftNotices::chatOf(gift);
    if (!chat
        || (chat->type() != QLatin1String(ChatRoomType::GROUP) && chat->type() != QLatin1String(ChatRoomType::CHANNEL)))
        return;
    QJsonObject names;
    if (!gift.recieverSecret && !ChatManager::isAnon(chat->uid()))
        names = {{"senderUID", Auth::uid()}, {"senderName", Auth::login()}, {"toUID", gift.user->uid()},
            {"toUsername", gift.user->login()}};
    post(*chat,
        QJsonObject {{"type", ChatSystemMsgVO::TYPE_CHAT_SYSTEM},
            {"method", ChatSystemMsgVO::METHOD_GIFT_IN_GROUP_CHAT}, {"additionalData", names}});
}

// --- Tips ---

void rewardInChannel(const GiftChat& chat, const GiftData& tips)
{
    ChannelsManager::updateChannelMode(chat->uid(), "owner");
    if (!chat->questionID().isEmpty())
        QuestionsManager::closePublicAnswer(chat, tips.user->uid());
    postTips(*chat, tips);
    // The money notice goes to a chat with the winner alone and would show who asked. A question
    // that isn't loaded counts as not incognito, so it has to be loaded before a payment from an
    // earlier run is told.
    const auto question = QuestionsManager::getQuestionByUID(chat->questionID(), false);
    if (!question || !question->incognito())
        postMoney(tips);
}

// Without a chat, or in one of another kind, no notice is made, and tell then lets the payment be
// forgotten.
void reward(const GiftData& tips)
{
    const GiftChat chat = GiftNotices::chatOf(tips);
    if (!chat)
        return;
    if (!chat->questionID().isEmpty())
        QuestionsManager::onTipsPaid(chat->questionID());
    if (chat->type() == QLatin1String(ChatRoomType::CHANNEL)) {
        rewardInChannel(chat, tips);
    } else if (chat->type() == QLatin1String(ChatRoomType::QUESTION) && !chat->questionID().isEmpty()) {
        postTips(*chat, tips);
        QuestionsManager::acceptQuestionAnswer(chat);
    }
}

void tellChats(const GiftData& gift)
{
    if (!gift.user || gift.user->uid().isEmpty())
        return; // he was paid by phone, and has no chats
    if (gift.type == GiftType::FIXED_TIPS) {
        reward(gift);
    } else if (gift.type == GiftType::MONEY_TRANSFER) {
        postMoney(gift);
    } else {
        tellGroup(gift);
        postGift(gift);
    }
}
}

// The handlers are added for the whole run, while the state they work on is that of the session.
void GiftNotices::init()
{
    ChatManager::S_CHAT_READY.add(&onChatReady);
    WS::S_CONNECTED.add(&onConnected);
    MessagesController::S_SETTLED.add(&onSettled);
    WSClient::S_REMOVE_MESSAGE.add(&onRefused);
}

void GiftNotices::tell(const GiftData& gift, const QString& callID)
{
    static const QRegularExpression suffix("\\D.*");
    news().payment = callID;
    // Keeps the digits before the first other character: "1500-7" becomes 1500. The id has to
    // begin with a digit for this to give a usable number. Both fields must be set before
    // tellChats, since noticeOf reads them.
    news().mid = QString(callID).remove(suffix).toLongLong(); // the time of the payment
    tellChats(gift);
    // Covers a payment that has left nothing to wait for, such as one made by phone, for which no
    // settled message would ever come.
    forgetWhenTold(callID);
}

// Counts the members besides the user: 0 or 2 fail even if the uid is among them. partner() is
// read only once there is exactly one.
bool GiftNotices::isWithOnly(const ChatVO& chat, const QString& uid)
{
    const auto others = std::ranges::count_if(
        chat.users(), [](const std::shared_ptr<ChatUserVO>& member) { return member->uid() != Auth::uid(); });
    return others == 1 && chat.partner()->uid() == uid;
}

// Tries the open chat, then the known chats, then the channels, so a chat that is open is found
// even if neither list has it.
GiftChat GiftNotices::chatOf(const GiftData& gift)
{
    if (gift.chatUID.isEmpty())
        return nullptr;
    if (const GiftChat open = ChatManager::getCurrentChat(); open && open->uid() == gift.chatUID)
        return open;
    const GiftChat chat = ChatManager::getChatByUID(gift.chatUID);
    return chat ? chat : ChannelsManager::getChannel(gift.chatUID);
}
