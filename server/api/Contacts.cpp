/*
 * Finds people for the app: the caller's own lists, the bots, the owners of phone numbers and
 * those whose name fits a search. The users found are put into the answers by the bank's wire.
 * addContact() is the one handler here that changes anything, namely the memo of the caller.
 */
#include "api/Areas.h"

#include <QJsonArray>

namespace {
QJsonValue get(Call& call)
{
    const Wire& wire = call.bank.wire;
    return Wire::unlessKnown({{"contacts", wire.people(call.me().contacts)}, {"memo", wire.people(call.me().memo)},
                                 {"system", wire.people({call.bank.options.notebookUID})}},
        call.text("hash"));
}

QJsonValue botList(Call& call)
{
    QJsonArray bots;
    for (const auto& [uid, user] : call.bank.world.users)
        if (user.type == "bot")
            bots.append(call.bank.wire.person(user));
    return Wire::unlessKnown({{"bots", bots}}, call.text("hash"));
}

QJsonValue addContact(Call& call)
{
    const QString uid = call.user("uid").uid;
    User& me = call.me();
    // A user who is in either list already is not added, so the call can be repeated without
    // duplicates.
    if (!me.contacts.contains(uid) && !me.memo.contains(uid))
        me.memo.append(uid);
    call.bank.world.save(me);
    return true;
}

QJsonValue syncPhones(Call& call)
{
    QJsonArray matches;
    for (const QString& phone : call.texts("phones")) {
        // An unreadable number becomes 0 instead of a refusal, so one bad entry does not spoil the
        // whole sync.
        const User* user = call.bank.world.userByPhone(call.bank.cipher.number(phone).value_or(0));
        if (!user || user == call.caller)
            continue;
        QJsonObject match = call.bank.wire.person(*user);
        // Sent back just as the app wrote it, so that it can find the entry in its own phone book.
        match["phone"] = phone;
        matches.append(match);
    }
    return Wire::unlessKnown({{"users", matches}}, call.text("hash"));
}

QJsonValue invite(Call& call)
{
    const auto phone = call.bank.cipher.number(call.text("phone"));
    if (!phone)
        throw Refusal {"pbk..01 Wrong phone number"};
    // An invitation is for numbers without a user; the link is the same for all of them.
    if (call.bank.world.userByPhone(*phone))
        throw Refusal {"pbk..04 The number belongs to a user"};
    return QJsonObject {{"link", call.bank.wire.address + "join"}};
}

QJsonValue search(Call& call)
{
    const QString part = call.text("part").trimmed();
    QJsonArray hits;
    // Fewer than three letters after trimming find nothing. "ann" finds a user named Joanna, as
    // any part of the name or login will do, in upper or lower case.
    for (const auto& [uid, user] : call.bank.world.users)
        if (part.size() > 2 && &user != call.caller
            && (user.name.contains(part, Qt::CaseInsensitive) || user.login.contains(part, Qt::CaseInsensitive)))
            hits.append(call.bank.wire.person(user));
    return hits;
}
}

Methods Areas::contacts()
{
    return {
        {"contacts.get", get},
        {"contacts.botList", botList},
        {"memobook.addContact", addContact},
        {"phonebook.sync", syncPhones},
        {"phonebook.invite", invite},
        {"search.all", search},
    };
}
