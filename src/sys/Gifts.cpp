#include "sys/Gifts.h"

#include "data/GiftData.h"
#include "langs/Lang.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/php/PHPRespond.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "type/GiftType.h"
#include "utils/Convert.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <QRegularExpression>

#include <array>

namespace {
struct GiftLook {
    IconId picture;
    Gifts::Colours colours;
};

// By GiftType
constexpr std::array<GiftLook, 8> looks {{
    {IconId::Gift_1, {0xFDCF17, 0xC87203}},
    {IconId::Gift_5, {0x93EBF5, 0x2A84B6}},
    {IconId::Gift_10, {0xA9BF5B, 0x3B5E1E}},
    {IconId::Gift_25, {0xF8BB01, 0xBD2033}},
    {IconId::Gift_50, {0xE58DE1, 0x73276F}},
    {IconId::Gift_x, {0xEB3F57, 0x8E2029}},
    {IconId::MoneyManyIcon, {0xFDCF17, 0xC87203}},
    {IconId::WinnerIcon, {0xFDCF17, 0xC87203}},
}};

bool isKnown(int giftType) { return giftType >= 0 && giftType < int(looks.size()); }

using GiftChat = std::shared_ptr<ChatVO>;

struct GiftNotice {
    QString text {};
    QString payment {}; // its call id
    qint64 mid = 0;
    QString chatUID {}; // "" until there is a chat with who gets it
    QString key {};
};

struct GiftPayment {
    std::shared_ptr<PayTaskVO> payment {};
    std::shared_ptr<GiftData> gift {};
    UserUse receiver {}; // the popup may be gone by then
};

// What is paid already must be told, in order, but never in the next user's name.
struct GiftNews {
    QHash<QString, std::vector<GiftNotice>> byReceiver {}; // until there is a chat with him
    std::vector<GiftNotice> unsent {}; // until the server has them
    std::vector<GiftPayment> payments {};
    QString payment {}; // the one that is told of, by its call id
    qint64 mid = 0; // of its next notice
};

constinit OfSession<GiftNews> news;

// --- Telling the chats ---

bool leaves(const GiftNotice& notice)
{
    return ChatManager::sendMessageToOtherChat(
        notice.text, notice.chatUID, notice.key, ChatManager::isAnon(notice.chatUID), notice.mid);
}

// The same in each run that tells of the payment, so that the server takes each notice once.
GiftNotice noticeOf(const QJsonObject& payload)
{
    return {.text = ChatSystemMsgVO::write(payload), .payment = news().payment, .mid = news().mid++};
}

void post(const ChatVO& chat, GiftNotice notice)
{
    notice.chatUID = chat.uid();
    notice.key = chat.chatSecurityKey();
    news().unsent.push_back(notice);
    leaves(notice);
}

void post(const ChatVO& chat, const QJsonObject& payload) { post(chat, noticeOf(payload)); }

void onConnected()
{
    const auto unsent = news().unsent;
    for (const GiftNotice& notice : unsent)
        leaves(notice);
}

void forgetWhenTold(const QString& payment)
{
    const auto isOfIt = [&](const GiftNotice& notice) { return notice.payment == payment; };
    const auto hasOne = [&](const std::vector<GiftNotice>& notices) { return std::ranges::any_of(notices, isOfIt); };
    if (!hasOne(news().unsent) && !std::ranges::any_of(news().byReceiver, hasOne))
        SentPayments::forget(payment);
}

void onSettled(qint64 mid)
{
    auto& unsent = news().unsent;
    const auto taken = std::ranges::find(unsent, mid, &GiftNotice::mid);
    if (mid == 0 || taken == unsent.end())
        return;
    const QString payment = taken->payment;
    unsent.erase(taken);
    forgetWhenTold(payment);
}

bool isWithOnly(const ChatVO& chat, const QString& uid)
{
    const auto others = std::ranges::count_if(
        chat.users(), [](const std::shared_ptr<ChatUserVO>& member) { return member->uid() != Auth::uid(); });
    return others == 1 && chat.partner()->uid() == uid;
}

GiftChat chatOf(const GiftData& gift)
{
    if (gift.chatUID.isEmpty())
        return nullptr;
    if (const GiftChat open = ChatManager::getCurrentChat(); open && open->uid() == gift.chatUID)
        return open;
    const GiftChat chat = ChatManager::getChatByUID(gift.chatUID);
    return chat ? chat : ChannelsManager::getChannel(gift.chatUID);
}

// Into the chat where it was given, or the open one, if it is with him alone; else into the private one, which is made
// where there is none.
void postTo(const GiftData& gift, const QJsonObject& payload, bool mayBeGroup)
{
    const QString uid = gift.user->uid();
    const auto fits = [&](const GiftChat& chat) {
        return chat && isWithOnly(*chat, uid)
            && (mayBeGroup ? chat->type() != QLatin1String(ChatRoomType::CHANNEL) : chat->isBetweenTwo());
    };
    GiftChat chat = chatOf(gift);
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
    news().byReceiver[uid].push_back(noticeOf(payload));
    ChatManager::openChatByUserUIDs({uid}, true);
}

void onChatReady(const GiftChat& chat)
{
    const auto partner = chat ? chat->partner() : nullptr;
    if (!partner || !news().byReceiver.contains(partner->uid()) || !isWithOnly(*chat, partner->uid()))
        return;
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
    const GiftChat chat = chatOf(gift);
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
    const auto question = QuestionsManager::getQuestionByUID(chat->questionID(), false);
    if (!question || !question->incognito())
        postMoney(tips);
}

void reward(const GiftData& tips)
{
    const GiftChat chat = chatOf(tips);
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

// --- Payments ---

void tell(const GiftData& gift)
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

void onGiftPaid(const std::shared_ptr<GiftData>& gift, const QString& callID)
{
    static const QRegularExpression suffix("\\D.*");
    news().payment = callID;
    news().mid = QString(callID).remove(suffix).toLongLong(); // the time of the payment
    tell(*gift);
    forgetWhenTold(callID);
    Gifts::S_MONEY_SEND_SUCCESS.invoke();
}

QJsonObject sequelOf(const GiftData& gift)
{
    const UserVO& user = *gift.user;
    return {{"isKept", true}, // until the chats have been told
        {"gift",
            QJsonObject {{"type", gift.type}, {"customValue", gift.customValue}, {"currency", gift.currency},
                {"comment", gift.comment}, {"recieverSecret", gift.recieverSecret}, {"chatUID", gift.chatUID},
                {"user",
                    QJsonObject {{"uid", user.uid()}, {"name", user.getDisplayName()},
                        {"avatar", Convert::orNull(user.getAvatarURL())}}}}}};
}

// Without its question an answer can't be accepted, and who asks in secret would be named.
void tellWithQuestion(const std::shared_ptr<GiftData>& gift, const QString& callID)
{
    const GiftChat chat = chatOf(*gift);
    if (!chat || chat->questionID().isEmpty())
        return onGiftPaid(gift, callID);
    ChatNeighbours::questions.ask(chat->questionID(),
        [=, use = std::make_shared<UserUse>(gift->user)](const std::shared_ptr<QuestionVO>& question) {
            if (question) // else the next run tells
                onGiftPaid(gift, callID);
        });
}

// Of an earlier run.
void onFound(const QString& callID, const QJsonObject& sequel)
{
    if (!sequel.contains("gift"))
        return;
    const QJsonObject stored = sequel["gift"].toObject();
    const auto gift = make<GiftData>(stored, QString());
    gift->user = UsersManager::getUserByChatUserObject(stored["user"].toObject());
    gift->chatUID = stored["chatUID"].toString();
    if (gift->chatUID.isEmpty() || chatOf(*gift))
        return tellWithQuestion(gift, callID);
    KnownChats::ask(gift->chatUID,
        [=, use = std::make_shared<UserUse>(gift->user)](const PHPRespond& respond, const SinceAsked& since) {
            KnownChats::take(respond, since);
            if (!respond.isNetworkError()) // else the next run tells
                tellWithQuestion(gift, callID);
        });
}

void onPaid(const std::shared_ptr<PayTaskVO>& payment)
{
    auto& payments = news().payments;
    const auto paid = std::ranges::find(payments, payment, &GiftPayment::payment);
    if (paid == payments.end())
        return;
    const GiftPayment done = std::move(*paid);
    payments.erase(paid);
    onGiftPaid(done.gift, payment->callID);
}

// Tips are promised once, so paid once: also to another winner only after the first payment has failed.
QString subjectOf(const GiftData& gift)
{
    if (gift.type != GiftType::FIXED_TIPS)
        return {};
    const GiftChat chat = chatOf(gift);
    return "tips " + (chat && !chat->questionID().isEmpty() ? chat->questionID() : gift.chatUID);
}

// --- Whom it is for ---

struct GiftReceiver {
    std::shared_ptr<UserVO> user {};
    bool isSecret = false;
};

GiftReceiver partnerOfOpenChat()
{
    const GiftChat chat = ChatManager::getCurrentChat();
    const auto partner = chat && chat->isBetweenTwo() ? UsersManager::getInterlocutor(chat) : nullptr;
    return partner ? GiftReceiver {partner->userVO(), partner->secretMode()} : GiftReceiver();
}

void openPopup(const GiftReceiver& receiver, int giftType, const std::shared_ptr<GiftData>& gift = nullptr)
{
    if (receiver.user)
        ServiceScreenManager::showNewGiftDialog(receiver.user, giftType, gift, receiver.isSecret);
    else
        ApplicationErrors::add("empty userModel");
}
}

void Gifts::init()
{
    ChatManager::S_CHAT_READY.add(&onChatReady);
    WS::S_CONNECTED.add(&onConnected);
    MessagesController::S_SETTLED.add(&onSettled);
    InvoiceManager::S_PAY_TASK_COMPLETED.add(&onPaid);
    SentPayments::S_FOUND.add(&onFound);
}

void Gifts::startGift(int giftType, const std::shared_ptr<GiftData>& predefinedGift)
{
    if (predefinedGift)
        openPopup({predefinedGift->user, predefinedGift->recieverSecret}, predefinedGift->type, predefinedGift);
    else
        openPopup(partnerOfOpenChat(), giftType);
}

void Gifts::startSendMoney(const std::shared_ptr<GiftData>& predefinedGift)
{
    if (predefinedGift && SentPayments::holdsUp(subjectOf(*predefinedGift)))
        return;
    const bool isForSomebody = predefinedGift && predefinedGift->user;
    openPopup(isForSomebody ? GiftReceiver {predefinedGift->user, predefinedGift->recieverSecret} : partnerOfOpenChat(),
        predefinedGift ? predefinedGift->type : GiftType::MONEY_TRANSFER, predefinedGift);
}

void Gifts::awaitPayment(const std::shared_ptr<PayTaskVO>& payment, const std::shared_ptr<GiftData>& gift)
{
    const GiftChat open = ChatManager::getCurrentChat();
    if (gift->chatUID.isEmpty() && open && isWithOnly(*open, gift->user->uid()))
        gift->chatUID = open->uid();
    payment->subject = subjectOf(*gift);
    payment->sequel = sequelOf(*gift);
    news().payments.push_back({payment, gift, UserUse(gift->user)});
}

void Gifts::showTutorial()
{
    ServiceScreenManager::showGiftsTutorialScreen();
    // What nobody could show has not been seen.
    if (!ServiceScreenManager::hasOpenedDialog)
        return;
    tuturialShown = true;
    Store::save(Store::VAR_GIFTS_TUTORIAL_SHOWN, true);
}

void Gifts::showGiftInfo(const std::shared_ptr<GiftData>& gift) { ServiceScreenManager::showGiftInfoScreen(gift); }

Gifts::Colours Gifts::getColors(int giftType) { return looks[isKnown(giftType) ? giftType : 0].colours; }

std::optional<IconId> Gifts::getGiftImage(int giftType)
{
    if (!isKnown(giftType))
        return {};
    return looks[giftType].picture;
}
