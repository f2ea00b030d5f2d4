#include "sys/questionsManager/complainAbout.h"

#include "sys/questionsManager/QuestionsManager.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

void complainAbout(const QuestionVO& question, ChatVO& chat, const QString& reason, bool withTips)
{
    if (question.isMine())
        chat.setStoped();
    QuestionsManager::complain({
        .questionUID = question.uid(),
        .chatUID = chat.uid(),
        .chatKey = chat.chatSecurityKey(),
        .reason = reason,
        .type = question.isMine() ? "chat" : "que",
        .incognito = question.isMine() && question.incognito(),
        .withTips = withTips,
    });
}
