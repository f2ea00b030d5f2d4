#include "sys/chatManager/UnsentRecords.h"

#include "sys/auth/inThisSession.h"
#include "sys/chatManager/OutgoingMessages.h"

void UnsentRecords::set(const QString& name, const QJsonObject& record, const Answer<>& stored)
{
    m_taken.insert(name);
    m_records.set(name, record, stored);
}

void UnsentRecords::resume(GoOn goOn)
{
    m_records.whenLoaded([this, goOn] {
        const QStringList names = m_records.all().keys();
        for (const QString& name : names)
            if (!m_taken.contains(name))
                OutgoingMessages::whenReady(
                    value(name)["chatUID"].toString(), inThisSession([=, this] { resumeOne(name, goOn); }));
    });
}

// Several connections may have asked for the chat, and it may have ended while its question was asked for.
void UnsentRecords::resumeOne(const QString& name, GoOn goOn)
{
    const auto chat = ChatManager::getChatByUID(value(name)["chatUID"].toString());
    if (!chat || m_taken.contains(name))
        return;
    m_taken.insert(name);
    goOn(name, chat);
}
