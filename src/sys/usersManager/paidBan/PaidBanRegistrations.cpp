#include "sys/usersManager/paidBan/PaidBanRegistrations.h"

#include "sys/auth/inThisSession.h"
#include "sys/store/Store.h"

namespace {
const QString storeKey = QStringLiteral("paidBanPayments");

// By transaction. The store has the same.
struct OpenPayments {
    int session = 0;
    QJsonObject list {};
    QStringList sent {};
};

OpenPayments& thisSession()
{
    static auto* open = new OpenPayments;
    if (open->session != endedSessions())
        *open = {.session = endedSessions()};
    return *open;
}

QJsonObject& openPayments() { return thisSession().list; }

void save() { Store::save(storeKey, openPayments()); }

void tellServer(const PaidBanRegistrations::Payment& payment, const PHP::Reply& reply)
{
    switch (payment.purchase) {
    case PaidBan::BUY_BAN:
        return PHP::requestFinishUserBan(reply, payment.id, payment.transaction);
    case PaidBan::BUY_UNBAN:
        return PHP::requestFinishUserUnban(reply, payment.id, payment.transaction);
    case PaidBan::BUY_PROTECTION:
        return PHP::requestFinishBanProtection(reply, payment.id, payment.transaction);
    }
}

void onStored(const QJsonValue& stored)
{
    const QJsonObject old = stored.toObject();
    for (auto each = old.begin(); each != old.end(); ++each) {
        const QString transaction = each.key();
        const QJsonObject payment = each.value().toObject();
        openPayments().insert(transaction, payment);
        tellServer({PaidBan::Purchase(payment["purchase"].toInt()), payment["id"].toInt(), transaction},
            inThisSession([transaction](const PHPRespond& respond) {
                if (!respond.error)
                    PaidBanRegistrations::onRegistered(transaction);
            }));
    }
}
}

void PaidBanRegistrations::send(const Payment& payment, PHP::Reply reply)
{
    openPayments().insert(
        payment.transaction, QJsonObject {{"purchase", int(payment.purchase)}, {"id", payment.id}});
    thisSession().sent += payment.transaction;
    save();
    tellServer(payment, reply);
}

bool PaidBanRegistrations::wasSent(const QString& transaction) { return thisSession().sent.contains(transaction); }

void PaidBanRegistrations::onRegistered(const QString& transaction)
{
    openPayments().remove(transaction);
    save();
}

void PaidBanRegistrations::resume() { Store::load(storeKey, inThisSession(&onStored)); }
