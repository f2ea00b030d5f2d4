#include "sys/usersManager/paidBan/PaidBanRegistrations.h"

#include "sys/auth/inThisSession.h"
#include "sys/store/KeptRecords.h"

namespace {
// By transaction: {purchase, id}
KeptRecords& openPayments()
{
    static auto* records = new KeptRecords("paidBanPayments");
    return *records;
}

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

void tellAgain()
{
    const QJsonObject open = openPayments().all();
    for (auto each = open.begin(); each != open.end(); ++each) {
        const QString transaction = each.key();
        const QJsonObject payment = each.value().toObject();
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
    openPayments().set(payment.transaction, {{"purchase", int(payment.purchase)}, {"id", payment.id}});
    tellServer(payment, reply);
}

void PaidBanRegistrations::onRegistered(const QString& transaction) { openPayments().remove(transaction); }

bool PaidBanRegistrations::isOpen(const QString& transaction) { return openPayments().contains(transaction); }

void PaidBanRegistrations::resume() { openPayments().whenLoaded(&tellAgain); }

void PaidBanRegistrations::onFound(const QString&, const QJsonObject& sequel, const QString& transaction)
{
    if (!sequel.contains("ban"))
        return;
    openPayments().set(transaction, sequel["ban"].toObject());
    resume();
}
