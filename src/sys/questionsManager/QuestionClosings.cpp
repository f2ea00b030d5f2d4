#include "sys/questionsManager/QuestionClosings.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/ChatMessageInvoiceData.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OutgoingMessages.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/AcceptedAnswers.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "type/TextMark.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/PaymentsScreenData.h"

#include <QSet>

namespace {
using Chat = std::shared_ptr<ChatVO>;
using Question = QuestionsManager::Question;

const QString accepted = QStringLiteral("accepted");
const QString rejected = QStringLiteral("rejected");
const QString removed = QStringLiteral("removed");

struct ClosingsState {
    // Paid questions of which the server has not heard yet, also after a restart: nobody pays twice.
    QSet<QString> unconfirmed {};
    QHash<QString, QString> winners {}; // of public ones
    QHash<QString, int> answersLeft {}; // of a question whose answer is being closed
};

ClosingsState& state()
{
    static auto* state = new ClosingsState;
    return *state;
}

bool isAboutQuestion(const ChatVO& chat)
{
    return chat.type() == ChatRoomType::QUESTION || !chat.questionID().isEmpty();
}

// The server's errors begin with a code and a blank.
QString wordsOf(const QString& error) { return error.mid(8); }

void tellFailure(const QString& error)
{
    alertWhenFree(
        {.title = Lang::textError, .text = error == PHP::NETWORK_ERROR ? Lang::noInternetConnection : wordsOf(error)});
}

// --- Paid tips ---

void savePaid()
{
    QJsonObject winners;
    for (auto each = state().winners.cbegin(); each != state().winners.cend(); ++each)
        winners[each.key()] = each.value();
    Store::save(Store::VAR_PAID_QUESTIONS,
        QJsonObject {{"unconfirmed", QJsonArray::fromStringList(state().unconfirmed.values())}, {"winners", winners}});
}

void confirmPayment(const QString& questionUID)
{
    state().unconfirmed.insert(questionUID);
    savePaid();
    PHP::question_isPaid(inThisSession([=](const PHPRespond& respond) {
        if (respond.isNetworkError())
            return;
        state().unconfirmed.remove(questionUID);
        savePaid();
    }),
        questionUID);
}

void onWinnerTold(const QString& questionUID, const PHPRespond& respond, bool isRetry)
{
    const bool wasClosedBefore = respond.errorMsg.startsWith(QuestionClosings::CLOSED_BEFORE);
    const bool isDone = !respond.error || (isRetry && wasClosedBefore); // only the reply was lost
    // What the server refuses is tried once more, with the next connection.
    const bool isOver = isDone || (isRetry && !respond.isNetworkError());
    if (isOver && state().winners.remove(questionUID) > 0)
        savePaid();
    const Question question = QuestionLists::find(questionUID);
    if (question)
        question->busy = false;
    if (isDone) {
        QuestionNews::tell(WSMethodType::QUESTION_CLOSED, questionUID, {}, false);
        return QuestionLists::setClosed(questionUID, "resolved");
    }
    if (question)
        QuestionsManager::S_QUESTION.invoke(question);
    QuestionLists::fetch(questionUID);
    if (!isRetry && !wasClosedBefore)
        tellFailure(respond.errorMsg);
}

void tellWinner(const QString& questionUID, const QString& winnerUID, bool isRetry)
{
    PHP::question_closePublicAnswer(
        inThisSession([=](const PHPRespond& respond) { onWinnerTold(questionUID, respond, isRetry); }), accepted,
        questionUID, winnerUID);
}

void onConnected()
{
    const auto unconfirmed = state().unconfirmed;
    for (const QString& uid : unconfirmed)
        confirmPayment(uid);
    const auto winners = state().winners;
    for (auto each = winners.cbegin(); each != winners.cend(); ++each)
        tellWinner(each.key(), each.value(), true);
}

void loadPaid()
{
    Store::load(Store::VAR_PAID_QUESTIONS, inThisSession([](const QJsonValue& stored) {
        const QJsonArray uids = stored["unconfirmed"].toArray();
        for (const QJsonValue& uid : uids) {
            state().unconfirmed.insert(uid.toString());
            QuestionLists::setPaid(uid.toString());
        }
        const QJsonObject winners = stored["winners"].toObject();
        for (auto each = winners.begin(); each != winners.end(); ++each) {
            state().winners[each.key()] = each.value().toString();
            QuestionLists::setPaid(each.key());
        }
        if (WS::connected())
            onConnected();
    }));
}

// --- What the chats are told ---

// Signed, since it comes back: this app has counted the place already.
void tellOfFreePlace(const QString& questionUID, const QString& chatUID)
{
    QuestionNews::tell(
        WSMethodType::QUESTION_UPDATED, questionUID, {{"action", "release"}, {"chatUID", chatUID}}, true);
}

void sayNotSatisfied(const ChatVO& chat, const Question& question)
{
    const QJsonObject verdict {{"title", "Not satisfied"}, {"type", ChatSystemMsgVO::TYPE_RAVLO},
        {"method", ChatSystemMsgVO::METHOD_RAVLO_NOT_SATISFY}};
    ChatManager::sendMessageToOtherChat(
        ChatSystemMsgVO::write(verdict), chat.uid(), chat.chatSecurityKey(), question && question->incognito());
}

// --- Accepting with an invoice ---

void sendInvoice(const ChatVO& chat, const Question& question, const ChatUserVO& answerer)
{
    const auto invoice = ChatMessageInvoiceData::create({
        .amount = question->tipsAmount(),
        .currency = question->tipsCurrency(),
        .message = Lang::promisedTips,
        .fromUserName = answerer.name(),
        .fromUserUID = answerer.uid(),
        .toUserUID = question->userUID(),
        .id = QString::number(Clock::unixMilliseconds()),
        .toUserName = question->incognito() ? QStringLiteral("Secret") : question->title(),
        .phone = Config::TIPS_PHONE(),
        .showCancel = false,
    });
    const QString cipher = OutgoingMessages::encipher(chat, invoice->toJsonString());
    WSClient::call_addAnswerInvoice(chat.uid(), TextMark::INVOICE + cipher);
}

void openPrivateChat(const QString& userUID)
{
    const auto screen = make<ChatScreenData>();
    screen->chatVO = ChatManager::getChatWithUsersList({userUID});
    screen->type = screen->chatVO ? ChatScreenType::Chat : ChatScreenType::User;
    screen->usersUIDs = QStringList {userUID};
    MobileGui::setBackToMainScreen(*screen);
    MobileGui::showChatScreen(screen);
}

void offerPrivateChat(const QString& userUID)
{
    DialogManager::alert({
        .title = Lang::information,
        .text = Lang::doYouWantStartPrivateChat,
        .buttons = {Lang::textYes, Lang::no},
        .callback = ifAgreed([userUID] { openPrivateChat(userUID); }),
    });
}

void openSendMoney()
{
    const auto screen = make<PaymentsScreenData>();
    screen->destinationScreen = &Screens::PaymentsSendMoneyScreen;
    MobileGui::changeMainScreen(Screens::PaymentsScreen, screen);
}

void showLimit(const Question& question)
{
    DialogManager::alert({
        .title = Lang::textAtention,
        .text = Lang::alertReachedLimit,
        .buttons = {Lang::textOk.text().toUpper(), Lang::textCancel.text().toUpper()},
        .callback =
            [question](int button) {
                if (button == 1)
                    Delayed::answer(1, &openSendMoney);
                else if (question)
                    question->busy = false;
            },
    });
}

void acceptWithInvoice(const Chat& chat, const Question& question)
{
    AcceptedAnswers::accept(chat, question, [=](bool isBankPayer) {
        const auto answerer = UsersManager::getInterlocutor(chat);
        if (question && question->hasTips() && answerer)
            sendInvoice(*chat, question, *answerer);
        if (!isBankPayer)
            // A dialog that is just closing would swallow it.
            Delayed::answer(1, [=] { showLimit(question); });
        else if (answerer)
            offerPrivateChat(answerer->uid());
    });
}

// --- Complaints ---

void onComplained(const QuestionsManager::Complaint& complaint, const PHPRespond& respond)
{
    if (respond.error) {
        if (complaint.type == "que")
            QuestionLists::fetch(complaint.questionUID);
        if (DialogManager::hasOpenedDialog)
            DialogManager::closeDialog();
        if (!respond.errorMsg.startsWith("block04"))
            DialogManager::alert({.title = Lang::textAlert,
                .text = respond.isNetworkError() ? Lang::noInternetConnection : wordsOf(respond.errorMsg)});
        return;
    }
    const QJsonObject notice {
        {"title", complaint.reason}, {"type", ChatSystemMsgVO::TYPE_COMPLAIN}, {"method", complaint.reason.toLower()}};
    if (!complaint.withTips || complaint.reason != "Stop")
        ChatManager::sendMessageToOtherChat(
            ChatSystemMsgVO::write(notice), complaint.chatUID, complaint.chatKey, complaint.incognito);
    if (Convert::looseEquals1(respond.data["slotsReduced"]))
        tellOfFreePlace(complaint.questionUID, complaint.chatUID);
    if (complaint.reason != "Block")
        return;
    const Question question = QuestionLists::find(complaint.questionUID);
    const auto partner = UsersManager::getInterlocutor(ChatManager::getChatByUID(complaint.chatUID));
    const QString blocked = complaint.type == "chat" ? (partner ? partner->uid() : QString())
                                                     : (question ? question->userUID() : QString());
    if (!blocked.isEmpty())
        UsersManager::USER_BLOCK_CHANGED.invoke(blocked, UserBlockStatusType::BLOCK);
}
}

void QuestionClosings::init()
{
    WS::S_CONNECTED.add(&onConnected);
    Auth::S_AUTHORIZED.add(&loadPaid);
    AcceptedAnswers::init();
}

void QuestionClosings::clear()
{
    state() = {};
    AcceptedAnswers::clear();
}

void QuestionClosings::begin(const Question& question)
{
    if (!question)
        return;
    question->setUpdatedAnswersCount(question->answersCount() - 1);
    question->busy = true;
    state().answersLeft[question->uid()] = question->answersCount();
}

void QuestionClosings::giveUp(const QString& questionUID, const QString& error)
{
    if (const Question question = QuestionLists::find(questionUID)) {
        // The server may have told the right number meanwhile.
        const int left = state().answersLeft.take(questionUID);
        if (std::exchange(question->busy, false) && question->answersCount() == left)
            question->setUpdatedAnswersCount(question->answersCount() + 1);
        QuestionsManager::S_QUESTION.invoke(question);
    }
    if (!error.startsWith(CLOSED_BEFORE))
        tellFailure(error);
    // It may have been closed before, or by this very try.
    QuestionLists::fetch(questionUID);
}

void QuestionsManager::acceptQuestionAnswer(const Chat& chat)
{
    const Question question = chat && chat->type() == ChatRoomType::QUESTION ? KnownChats::questionOf(*chat) : nullptr;
    if (!question || question->busy)
        return;
    // With tips the answer is accepted only after they were paid.
    if (!question->isPaid())
        onTipsPaid(question->uid());
    AcceptedAnswers::accept(chat, question);
}

void QuestionsManager::closeAnswer(const Chat& chat, const QString& status)
{
    if (!chat || !isAboutQuestion(*chat))
        return;
    const Question question = KnownChats::questionOf(*chat);
    if (status == accepted)
        return acceptWithInvoice(chat, question);
    QuestionClosings::begin(question);
    PHP::question_closeAnswer(inThisSession([=, uid = chat->questionID()](const PHPRespond& respond) {
        if (respond.error)
            return QuestionClosings::giveUp(uid, respond.errorMsg);
        const QJsonObject record = respond.data["question"].toObject();
        if (status == rejected)
            sayNotSatisfied(*chat, question);
        if (status == rejected || Convert::toText(record["status"]) != "resolved")
            tellOfFreePlace(uid, chat->uid());
        if (const Question changed = QuestionLists::take(record))
            S_QUESTION.invoke(changed);
    }),
        status, chat->uid());
}

void QuestionsManager::closePublicAnswer(const Chat& chat, const QString& winnerUID)
{
    const Question question = chat && chat->type() == ChatRoomType::CHANNEL ? KnownChats::questionOf(*chat) : nullptr;
    if (!question || question->busy)
        return;
    if (!question->isPaid())
        onTipsPaid(question->uid());
    question->busy = true;
    state().winners[question->uid()] = winnerUID;
    savePaid();
    tellWinner(question->uid(), winnerUID, false);
}

void QuestionsManager::onTipsPaid(const QString& questionUID)
{
    QuestionLists::setPaid(questionUID);
    confirmPayment(questionUID);
    if (const Question question = QuestionLists::find(questionUID))
        S_QUESTION.invoke(question);
}

void QuestionsManager::close(const QString& uid)
{
    const Question question = getQuestionByUID(uid);
    if (question && std::exchange(question->isRemoving, true))
        return;
    PHP::question_close(inThisSession([=](const PHPRespond& respond) {
        if (!respond.error) {
            QuestionLists::setClosed(uid, removed);
            return QuestionNews::tell(WSMethodType::QUESTION_CLOSED, uid, {{"status", removed}}, false);
        }
        if (respond.isNetworkError())
            DialogManager::alert({.title = Lang::information, .text = Lang::noInternetConnection});
        else
            DialogManager::alert({.title = Lang::textError, .text = Lang::serverError + respond.errorMsg});
        if (const Question known = QuestionLists::find(uid)) {
            known->isRemoving = false;
            S_QUESTION.invoke(known);
        }
    }),
        uid);
}

void QuestionsManager::complain(const Complaint& complaint)
{
    const bool isAboutChat = complaint.type == "chat";
    PHP::complain_complain(inThisSession([=](const PHPRespond& respond) { onComplained(complaint, respond); }),
        complaint.type, isAboutChat ? complaint.chatUID : complaint.questionUID, complaint.reason.toLower(), "");
    if (isAboutChat)
        QuestionLists::fetch(complaint.questionUID);
    else
        QuestionLists::setClosed(complaint.questionUID, "resolved");
}
