#pragma once

#include "sys/chatManager/ChatManager.h"
#include "sys/store/KeptRecords.h"

#include <QSet>

#include <functional>

// What is on its way into chats and needs more than one message: pictures, videos, recordings. Each record names its
// `chatUID`. The next run goes on with what this one leaves.
class UnsentRecords {
public:
    explicit UnsentRecords(const char* storeKey)
        : m_records(storeKey)
    {
    }

    QJsonObject value(const QString& name) { return m_records.value(name); }
    bool mayContain(const QString& name) { return m_records.mayContain(name); }
    void whenLoaded(const Answer<>& then) { m_records.whenLoaded(then); }
    bool contains(const QString& name) { return m_records.contains(name); }
    void set(const QString& name, const QJsonObject& record, const Answer<>& stored = {});
    void remove(const QString& name) { m_records.remove(name); }

    // Calls for each record of an earlier run that has not been resumed, also without a connection.
    void forEachLeft(const std::function<void(const QString& name)>& look);
    // Calls once for each record of an earlier run, when its chat is ready. When the server says that the user has no
    // such chat any more, `drop` removes the record and the files that go with it.
    using GoOn = void (*)(const QString& name, const ChatManager::Chat& chat);
    using Drop = void (*)(const QString& name);
    void resume(GoOn goOn, Drop drop);

private:
    void lookForChat(const QString& name, GoOn goOn, Drop drop);
    void resumeOne(const QString& name, GoOn goOn);

    KeptRecords m_records;
    QSet<QString> m_taken {}; // this run sees to them
};
