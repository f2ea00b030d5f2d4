/*
 * Marks the chat's question as paid in the local object and reports it to the server.
 */
#include "sys/payments/tellQuestionPaid.h"

#include "sys/php/PHP.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

void tellQuestionPaid(const ChatVO& chat)
{
    if (chat.questionID().isEmpty())
        return;
    // The server is told even when no question is found here.
    if (const auto question = QuestionsManager::getQuestionByUID(chat.questionID(), false))
        question->setIsPaid();
    PHP::question_isPaid({}, chat.questionID());
}
