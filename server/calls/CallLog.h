#pragma once

#include "world/Table.h"

struct Bank;
struct User;

struct CallEntry {
    QString uid {}, caller {}, callee {};
    QString state = "placed";
    bool seen = false; // by the one who was called
    qint64 started = 0, updated = 0;
    QString data {}; // which only the caller's app can read

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("caller", self.caller);
        visit("callee", self.callee);
        visit("state", self.state);
        visit("seen", self.seen);
        visit("started", self.started);
        visit("updated", self.updated);
        visit("data", self.data);
    }
};

// Who called whom.
class CallLog {
public:
    CallLog(Bank& bank, Journal& journal);

    void place(CallEntry call);
    bool update(const QString& uid, const User& person, const QString& state); // false for a call of others
    void markSeen(const User& person);
    std::vector<const CallEntry*> of(const User& person); // newest first

private:
    Bank& m_bank;
    Table<CallEntry> m_calls;

    Table<CallEntry>& all(); // founds them at the first call
    void found();
};
