#include "sys/chatManager/isSecretHere.h"

#include "sys/chatManager/ChatManager.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

bool isSecretHere(const UserVO& user)
{
    const auto chat = ChatManager::getCurrentChat();
    if (!chat)
        return false;
    const auto member = chat->getUser(user.uid());
    const auto question = chat->getQuestion();
    // Who asks in secret is no member of a public chat.
    return (member && member->secretMode()) || (question && question->incognito() && question->userUID() == user.uid());
}
