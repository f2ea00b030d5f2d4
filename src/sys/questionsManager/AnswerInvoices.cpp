/*
 * Follows the accepting of an answer through to its tips. The acceptance goes through
 * AcceptedAnswers, and the rest runs in its reply. If the question has tips and the answerer is
 * known, an invoice in his name is enciphered for the chat and sent over the socket. Then a dialog
 * follows: the offer of a private chat when the bank pays, otherwise a notice about the limit,
 * which can lead on to the payment screen.
 */
#include "sys/questionsManager/AnswerInvoices.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/ChatMessageInvoiceData.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/OutgoingMessages.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/questionsManager/AcceptedAnswers.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "type/TextMark.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
using Question = QuestionsManager::Question;

void sendInvoice(const ChatVO& chat, const Question& question, const ChatUserVO& answerer)
{
    // The answerer is to be paid, so the invoice runs from him to the asker, who appears under
    // HIDDEN_NAME if he asked incognito.
    const auto invoice = ChatMessageInvoiceData::create({
        .amount = question->tipsAmount(),
        .currency = question->tipsCurrency(),
        .message = Lang::promisedTips,
        .fromUserName = answerer.name(),
        .fromUserUID = answerer.uid(),
        .toUserUID = question->userUID(),
        .id = QString::number(Clock::unixMilliseconds()),
        .toUserName = question->incognito() ? ChatMessageInvoiceData::HIDDEN_NAME.toString() : question->title(),
        .phone = Config::TIPS_PHONE(),
        .showCancel = false,
    });
    const QString cipher = OutgoingMessages::encipher(chat, invoice->toJsonString());
    // The mark stays outside the cipher, so that an invoice can be told from other texts before it
    // is deciphered.
    WSClient::call_addAnswerInvoice(chat.uid(), TextMark::INVOICE + cipher);
}

void openPrivateChat(const QString& userUID)
{
    const auto screen = make<ChatScreenData>();
    screen->chatVO = ChatManager::getChatWithUsersList({userUID});
    // Without a chat with him yet, chatVO is null, and the screen has only his uid to go by.
    screen->type = screen->chatVO ? ChatScreenType::Chat : ChatScreenType::User;
    screen->usersUIDs = QStringList {userUID};
    MobileGui::setBackToMainScreen(*screen);
    MobileGui::showChatScreen(screen);
}

void offerPrivateChat(const QString& userUID)
{
    alertWhenFree({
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
    alertWhenFree({
        .title = Lang::textAtention,
        .text = Lang::alertReachedLimit,
        .buttons = {Lang::textOk.text().toUpper(), Lang::textCancel.text().toUpper()},
        .callback =
            [question](int button) {
                // Buttons count from 1, so 1 is OK here. Any other answer frees the question:
                // while busy, it refuses to be accepted or closed again.
                if (button == 1)
                    Delayed::answer(1, &openSendMoney);
                else if (question)
                    question->busy = false;
            },
    });
}
}

void AnswerInvoices::accept(const std::shared_ptr<ChatVO>& chat, const Question& question)
{
    AcceptedAnswers::accept(chat, question, [=](bool isBankPayer) {
        const auto answerer = UsersManager::getInterlocutor(chat);
        // The invoice does not depend on who pays. Without a question or an answerer it is left
        // out, yet the notice about the limit still comes.
        if (question && question->hasTips() && answerer)
            sendInvoice(*chat, question, *answerer);
        if (!isBankPayer)
            showLimit(question);
        else if (answerer)
            offerPrivateChat(answerer->uid());
    });
}
