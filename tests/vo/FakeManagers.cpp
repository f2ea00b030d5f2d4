// Stands in for the managers that know all chats, uploads and entries of the phone book.

#include "vo/FakeManagers.h"

#include "sys/chatManager/ChatManager.h"
#include "sys/network/VideoUploader.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "vo/ChatVO.h"

namespace {
std::shared_ptr<ChatVO>& current()
{
    static auto& chat = *new std::shared_ptr<ChatVO>;
    return chat;
}
}

void openChat(const std::shared_ptr<ChatVO>& chat)
{
    current() = chat;
}

// Weak: the managers themselves take over where they are linked.

[[gnu::weak]] std::shared_ptr<ChatVO> ChatManager::getCurrentChat()
{
    return current();
}

[[gnu::weak]] std::shared_ptr<ChatVO> ChatManager::getChatByUID(const QString& uid)
{
    return current() && current()->uid() == uid ? current() : nullptr;
}

[[gnu::weak]] bool VideoUploader::existUploaderWithId(double)
{
    return false;
}

[[gnu::weak]] void QuestionsManager::setInOut(bool) { }

[[gnu::weak]] QString PhonebookManager::getUsernameByPhone(const QString& phone)
{
    return phone.contains("41791234567") ? "Aunt Anna" : "";
}
