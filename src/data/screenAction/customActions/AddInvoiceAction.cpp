/*
 * Opens the invoice dialog and turns what the user composed there into an invoice message for the
 * current chat. The action disposes itself as soon as the dialog has been requested, so the answer
 * goes to a static function that needs no living action. Chat and partner are looked up only when
 * that answer arrives.
 */
#include "data/screenAction/customActions/AddInvoiceAction.h"

#include "data/ChatMessageInvoiceData.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/users/ChatUserVO.h"

namespace {
const QString secret = ChatMessageInvoiceData::HIDDEN_NAME.toString();

QString ownNameIn(const ChatVO& chat)
{
    const auto question = chat.getQuestion();
    // The own name is hidden only if the chat has a question that is both incognito and the user's
    // own; in other chats it is shown.
    return question && question->incognito() && question->isMine() ? secret
                                                                   : TextUtils::checkForNumber(Auth::username());
}
}

void AddInvoiceAction::execute()
{
    DialogManager::showAddInvoice(&AddInvoiceAction::send);
    dispose();
}

void AddInvoiceAction::send(const InvoiceDialogData& composed)
{
    const auto chat = ChatManager::getCurrentChat();
    const auto partner = UsersManager::getInterlocutor(chat);
    const double amount = Convert::parseNumber(composed.amount);
    // Written as a negated comparison so that NaN is refused along with zero and negative amounts.
    if (!partner || !(amount > 0) || composed.currency.isEmpty())
        return;
    ChatManager::sendInvoiceByData(ChatMessageInvoiceData::create({
        .amount = amount,
        .currency = composed.currency,
        .message = composed.message,
        .fromUserName = ownNameIn(*chat),
        .fromUserUID = Auth::uid(),
        .toUserUID = partner->uid(),
        .id = Convert::numberText(chat->messageID()),
        .toUserName = partner->secretMode() ? secret : partner->name(),
        .phone = '+' + QString::number(Auth::phone()),
    }));
}
