/*
 * Tells records left by an earlier run from those this run handles, and takes up the former once
 * their chat is ready. m_taken holds the names set or resumed in this run. resume() goes through
 * the others, asks the server about chats unknown here, and reaches the caller's callback by
 * resumeOne().
 */
#include "sys/chatManager/UnsentRecords.h"

#include "sys/auth/inThisSession.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/OutgoingMessages.h"
#include "sys/php/PHP.h"
#include "vo/ChatVO.h"

void UnsentRecords::set(const QString& name, const QJsonObject& record, const Answer<>& stored)
{
    m_taken.insert(name);
    m_records.set(name, record, stored);
}

void UnsentRecords::forEachLeft(const std::function<void(const QString& name)>& look)
{
    m_records.whenLoaded([=, this] {
        // The names are taken out first, as `look` may add or remove records.
        const QStringList names = m_records.all().keys();
        for (const QString& name : names)
            if (!m_taken.contains(name))
                look(name);
    });
}

void UnsentRecords::resume(GoOn goOn, Drop drop)
{
    forEachLeft([=, this](const QString& name) { lookForChat(name, goOn, drop); });
}

void UnsentRecords::lookForChat(const QString& name, GoOn goOn, Drop drop)
{
    const QString chatUID = value(name)["chatUID"].toString();
    const auto waitForChat
        = [=, this] { OutgoingMessages::whenReady(chatUID, inThisSession([=, this] { resumeOne(name, goOn); })); };
    // The server knows nothing of one that was begun offline.
    if (ChatVO::isLocal(chatUID) || KnownChats::find(chatUID))
        return waitForChat();
    KnownChats::ask(chatUID, [=](const PHPRespond& respond) {
        // On a network error the name stays untaken, so a later resume() tries it again.
        if (KnownChats::isGone(respond))
            drop(name);
        else if (!respond.isNetworkError())
            waitForChat();
    });
}

// Several connections may have asked for the chat, and it may have ended while its question was asked for.
void UnsentRecords::resumeOne(const QString& name, GoOn goOn)
{
    const auto chat = ChatManager::getChatByUID(value(name)["chatUID"].toString());
    if (!chat || m_taken.contains(name))
        return;
    // Marked before goOn(), so a second callback for the same name returns above.
    m_taken.insert(name);
    goOn(name, chat);
}
