#pragma once

#include "platform/Callback.h"
#include "sys/auth/OfSession.h"

#include <QJsonObject>
#include <QString>

// Records that outlive the app's sudden end: what this run leaves in the store the next one finds, until the session
// ends. Lives as long as the run.
class KeptRecords {
public:
    enum class End {
        WithSession,
        // What concerns money: after a logout it waits for its user, who would pay twice. It must be loaded with the
        // login, since the server may end a session that it has not even connected.
        WhenSettled,
    };
    explicit KeptRecords(const char* storeKey, End end = End::WithSession);

    // Perhaps within the call. Before that, those of the last run are missing.
    void whenLoaded(const Answer<>& then);
    bool isLoaded() { return m_state().isLoaded; }
    const QJsonObject& all() { return m_state().records; } // by name
    QJsonObject value(const QString& name) { return all()[name].toObject(); }
    bool contains(const QString& name) { return all().contains(name); }
    // Before the store has answered everything may be there.
    bool mayContain(const QString& name) { return !isLoaded() || contains(name); }
    using Stored = Answer<bool>; // error: on a full disk it would not outlive the run
    void set(const QString& name, const QJsonObject& record, const Stored& stored = {});
    void remove(const QString& name);

    // Where they wait in the key store, each user's for himself, whoever signs in meanwhile.
    static constexpr const char* UNSETTLED = "unsettled_payments";

private:
    struct State {
        const int session = SessionEnd::count();
        bool isAsked = false;
        bool isLoaded = false;
        std::vector<Answer<>> waiting {};
        QJsonObject records {};
    };

    static void keepUnsettled();
    void takeUnsettled();
    void onLoaded(const QJsonValue& stored);
    void add(const QJsonObject& old);
    void save(const Stored& stored = {});

    const QString m_storeKey;
    const End m_end;
    OfSession<State> m_state {};
};
