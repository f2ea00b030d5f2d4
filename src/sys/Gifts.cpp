/*
 * Takes a gift from the choice of its receiver to the news that it is paid. startGift and
 * startSendMoney open the popup; awaitPayment pairs the payment with its gift and writes the gift
 * into the payment, so that a later run can rebuild it. onPaid finds the pair again when the
 * payment completes. A payment left from an earlier run enters through onFound, which first has
 * the missing chat and question loaded; both paths end in onGiftPaid.
 */
#include "sys/Gifts.h"

#include "data/GiftData.h"
#include "sys/GiftNotices.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/php/PHPRespond.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "type/GiftType.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <array>

namespace {
// The table below is indexed by gift type, so its entries must stay in the order of those numbers,
// and a new type needs one at its own index.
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

// With eight looks, 0 to 7 are known; -1 and 8 are not and must not reach the table.
bool isKnown(int giftType) { return giftType >= 0 && giftType < int(looks.size()); }

// --- Payments ---

struct GiftPayment {
    std::shared_ptr<PayTaskVO> payment {};
    std::shared_ptr<GiftData> gift {};
    UserUse receiver {}; // the popup may be gone by then
};

constinit OfSession<std::vector<GiftPayment>> payments; // on their way

// The notices are made before the signal goes out, so its listeners run when the chats have been
// dealt with.
void onGiftPaid(const std::shared_ptr<GiftData>& gift, const QString& callID)
{
    GiftNotices::tell(*gift, callID);
    Gifts::S_MONEY_SEND_SUCCESS.invoke();
}

// onFound reads this back in a later run, the user and chatUID by these very keys, so a key
// renamed here must be renamed there too. The gift must have a user.
QJsonObject write(const GiftData& gift)
{
    const UserVO& user = *gift.user;
    return {{"type", gift.type}, {"customValue", gift.customValue}, {"currency", gift.currency},
        {"comment", gift.comment}, {"recieverSecret", gift.recieverSecret}, {"chatUID", gift.chatUID},
        {"user",
            QJsonObject {{"uid", user.uid()}, {"name", user.getDisplayName()},
                {"avatar", Convert::orNull(user.getAvatarURL())}}}};
}

// Without its question an answer can't be accepted, and who asks in secret would be named.
void tellWithQuestion(const std::shared_ptr<GiftData>& gift, const QString& callID)
{
    const auto chat = GiftNotices::chatOf(*gift);
    if (!chat || chat->questionID().isEmpty())
        return onGiftPaid(gift, callID);
    // The answer may come much later; the UserUse travels in the callback to hold the user until
    // then. It is shared because the callback has to be copyable.
    ChatNeighbours::questions.ask(chat->questionID(),
        [=, use = std::make_shared<UserUse>(gift->user)](const std::shared_ptr<QuestionVO>& question) {
            if (question) // else the next run tells
                onGiftPaid(gift, callID);
        });
}

// Of an earlier run.
void onFound(const QString& callID, const SentPayment& payment)
{
    // Payments for other things are found too; they carry no gift and are left alone.
    const QJsonObject& stored = payment.sequel.gift;
    if (stored.isEmpty())
        return;
    const auto gift = make<GiftData>(stored, QString());
    gift->user = UsersManager::getUserByChatUserObject(stored["user"].toObject());
    gift->chatUID = stored["chatUID"].toString();
    // Only a gift with a chat uid that leads to no known chat has to wait for the server.
    if (gift->chatUID.isEmpty() || GiftNotices::chatOf(*gift))
        return tellWithQuestion(gift, callID);
    KnownChats::ask(gift->chatUID,
        [=, use = std::make_shared<UserUse>(gift->user)](const PHPRespond& respond, const SinceAsked& since) {
            // The chat is taken in first, so that chatOf can find it. An answer without the chat
            // still leads on to telling, since only a network error is worth another try.
            KnownChats::take(respond, since);
            if (!respond.isNetworkError()) // else the next run tells
                tellWithQuestion(gift, callID);
        });
}

void onPaid(const std::shared_ptr<PayTaskVO>& payment)
{
    // Matched by the payment object itself, not by its contents. Whatever else completes through
    // this signal isn't in the list and is ignored.
    const auto paid = std::ranges::find(payments(), payment, &GiftPayment::payment);
    if (paid == payments().end())
        return;
    // Moved out and erased before anyone is told: a listener may start another payment, which
    // would invalidate the iterator, and a repeated signal finds nothing to tell twice.
    const GiftPayment done = std::move(*paid);
    payments().erase(paid);
    onGiftPaid(done.gift, payment->callID);
}

// Tips are promised once, so paid once: also to another winner only after the first payment has failed.
QString subjectOf(const QString& questionUID) { return "tips " + questionUID; }

QString subjectOf(const GiftData& gift)
{
    if (gift.type != GiftType::FIXED_TIPS)
        return {};
    // Chats about one question share a subject. If "c1" and "c2" both belong to question "q7",
    // each gives "tips q7"; without a question, the first gives "tips c1".
    const auto chat = GiftNotices::chatOf(gift);
    return subjectOf(chat && !chat->questionID().isEmpty() ? chat->questionID() : gift.chatUID);
}

// Besides answering, it tells the user when such a payment is under way, so a caller that gets
// true just stops.
bool tellUnderWay(const QString& subject)
{
    const bool isUnderWay = SentPayments::isUnderWay(subject);
    if (isUnderWay)
        SentPayments::tellUnderWay(subject);
    return isUnderWay;
}

// ChatNeighbours calls it through the pointer set in init, with a question's uid and no gift.
bool tellReward(const QString& questionUID) { return tellUnderWay(subjectOf(questionUID)); }

// --- Whom it is for ---

struct GiftReceiver {
    std::shared_ptr<UserVO> user {};
    bool isSecret = false;
};

// In a group, or with no chat open, the receiver stays empty, and openPopup reports an error
// instead of opening.
GiftReceiver partnerOfOpenChat()
{
    const auto chat = ChatManager::getCurrentChat();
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
    GiftNotices::init();
    ChatNeighbours::tellReward = &tellReward;
    InvoiceManager::S_PAY_TASK_COMPLETED.add(&onPaid);
    SentPayments::S_FOUND.add(&onFound);
}

// A predefined gift decides the type as well: startGift(2, gift) with a gift of type 4 opens the
// popup for 4.
void Gifts::startGift(int giftType, const std::shared_ptr<GiftData>& predefinedGift)
{
    if (predefinedGift)
        openPopup({predefinedGift->user, predefinedGift->recieverSecret}, predefinedGift->type, predefinedGift);
    else
        openPopup(partnerOfOpenChat(), giftType);
}

void Gifts::startSendMoney(const std::shared_ptr<GiftData>& predefinedGift)
{
    // Asked before the popup opens, so nobody fills it in for tips that are already being paid.
    if (predefinedGift && tellUnderWay(subjectOf(*predefinedGift)))
        return;
    // Unlike in startGift, a predefined gift without a user goes to the partner in the open chat
    // and keeps its own type.
    const bool isForSomebody = predefinedGift && predefinedGift->user;
    openPopup(isForSomebody ? GiftReceiver {predefinedGift->user, predefinedGift->recieverSecret} : partnerOfOpenChat(),
        predefinedGift ? predefinedGift->type : GiftType::MONEY_TRANSFER, predefinedGift);
}

void Gifts::awaitPayment(const std::shared_ptr<PayTaskVO>& payment, const std::shared_ptr<GiftData>& gift)
{
    const auto open = ChatManager::getCurrentChat();
    // The chat is filled in only if the receiver is alone in it with the user. It has to be done
    // first, as both the subject and the stored gift are made from chatUID.
    if (gift->chatUID.isEmpty() && open && GiftNotices::isWithOnly(*open, gift->user->uid()))
        gift->chatUID = open->uid();
    payment->subject = subjectOf(*gift);
    payment->sequel = {.gift = write(*gift), .isKept = true}; // until the chats have been told
    payments().push_back({payment, gift, UserUse(gift->user)});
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

// An unknown type borrows the colours of type 0, while getGiftImage returns no picture: 9 gives
// the first colours and an empty optional.
Gifts::Colours Gifts::getColors(int giftType) { return looks[isKnown(giftType) ? giftType : 0].colours; }

std::optional<IconId> Gifts::getGiftImage(int giftType)
{
    if (!isKnown(giftType))
        return {};
    return looks[giftType].picture;
}
