#pragma once

#include "platform/Callback.h"
#include "sys/auth/OfSession.h"

#include <QJsonObject>
#include <QString>

// Records that outlive the app's sudden end: what this run leaves in the store the next one finds, until the session
// ends. Lives as long as the run.
class KeptRecords {
public:
    explicit KeptRecords(const char* storeKey)
        : m_storeKey(QLatin1String(storeKey))
    {
    }

    // Perhaps within the call. Before that, those of the last run are missing.
    void whenLoaded(const Answer<>& then);
    bool isLoaded() { return m_state().isLoaded; }
    const QJsonObject& all() { return m_state().records; } // by name
    QJsonObject value(const QString& name) { return all()[name].toObject(); }
    bool contains(const QString& name) { return all().contains(name); }
    bool mayContain(const QString& name); // asks for those of the last run; until they are there: yes
    void set(const QString& name, const QJsonObject& record, const Answer<>& stored = {});
    void remove(const QString& name);

private:
    struct State {
        const int session = SessionEnd::count();
        bool isAsked = false;
        bool isLoaded = false;
        std::vector<Answer<>> waiting {};
        QJsonObject records {};
    };

    void onLoaded(const QJsonValue& stored);
    void save(const Answer<>& stored = {});

    const QString m_storeKey;
    OfSession<State> m_state {};
};
