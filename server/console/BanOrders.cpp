/*
 * Lets the console put users in jail, free them and protect them, through the purchases in
 * bank.paidBans. A ban or protection is first ordered and then started, as if it had been paid for
 * at once. The orders keep references to the bank, which must outlive them.
 */
#include "console/Orders.h"
#include "world/Seed.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace {
QString purchases(const Bank& bank)
{
    QJsonArray list;
    // A purchase counts as paid as soon as it has an operation.
    for (const PaidBan* purchase : bank.paidBans.all())
        list.append(QJsonObject {{"kind", purchase->kind}, {"user", purchase->user}, {"payer", purchase->payer},
            {"status", purchase->status}, {"isPaid", !purchase->operation.isEmpty()}});
    return QString::fromUtf8(QJsonDocument(list).toJson(QJsonDocument::Compact));
}
}

OrderList Orders::paidBans(Bank& bank)
{
    return {
        {"ban", "USER DAYS [REASON]", "the partner puts the user in jail",
            [&](QString line) {
                // Each cut() shortens the line, so the order of these statements matters: "u1 3
                // Rude words" gives the user u1, 3 days and the reason "Rude words". An unknown
                // user throws before anything is ordered.
                const QString uid = user(bank, cut(line)).uid;
                // Zero, a negative number or a word that is no number becomes one day.
                const int days = std::max(1, cut(line).toInt());
                const QByteArray reason = QJsonDocument({{"id", 5}, {"text", line}}).toJson(QJsonDocument::Compact);
                PaidBan& ban = bank.paidBans.order(
                    {.user = uid, .payer = Seed::partner, .days = days, .reason = QString::fromUtf8(reason)});
                bank.paidBans.start(ban);
                return ok + " " + ban.uid;
            }},
        {"unban", "USER", "and out of it",
            [&](const QString& uid) {
                const PaidBan* ban = bank.paidBans.inForce(uid, PaidBan::ban);
                if (!ban)
                    throw uid + " is not in jail";
                // inForce() gives a ban that is read-only here, so it is looked up again by its
                // uid for end().
                bank.paidBans.end(*bank.paidBans.find(ban->uid));
                return ok;
            }},
        {"protect", "USER DAYS", "he has bought protection on his other phone",
            [&](QString line) {
                const QString uid = user(bank, cut(line)).uid;
                bank.paidBans.start(bank.paidBans.order(
                    {.kind = PaidBan::protection, .user = uid, .payer = uid, .days = std::max(1, line.toInt())}));
                return ok;
            }},
        {"purchases", "", "bans, their ends and protections that anybody ordered, as one line of JSON",
            [&](const QString&) { return "purchases " + purchases(bank); }},
    };
}
