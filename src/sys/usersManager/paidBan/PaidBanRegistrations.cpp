/*
 * Keeps the order of each ban payment in a store, by transaction, until the server has confirmed
 * it. send() stores and tells it for the first time, and onRegistered() takes it out. resume()
 * tells all that are left again, and onToldAgain() passes a late success to PaidBanParts.
 */
#include "sys/usersManager/paidBan/PaidBanRegistrations.h"

#include "sys/store/KeptRecords.h"
#include "sys/store/retryIfLost.h"
#include "sys/usersManager/paidBan/PaidBanParts.h"

namespace {
// Orders by transaction
KeptRecords& openPayments()
{
    static auto* records = new KeptRecords("paidBanPayments", KeptRecords::End::WhenSettled);
    return *records;
}

void tellServer(const QString& transaction, const QJsonObject& order, const PHP::Reply& reply)
{
    // The keys are those of Order::toJson(). Orders outlive the run with the number of their
    // purchase, so the values of the enum must stay as they are.
    const int id = order["id"].toInt();
    switch (PaidBan::Purchase(order["purchase"].toInt())) {
    case PaidBan::BUY_BAN:
        return PHP::requestFinishUserBan(reply, id, transaction);
    case PaidBan::BUY_UNBAN:
        return PHP::requestFinishUserUnban(reply, id, transaction);
    case PaidBan::BUY_PROTECTION:
        return PHP::requestFinishBanProtection(reply, id, transaction);
    }
}

void tellAgain(const QString& transaction);

void onToldAgain(const QString& transaction, const PHPRespond& respond)
{
    // A lost answer is tried again. After an error the order stays in the store for the next
    // resume(). If it is gone from there, it was registered meanwhile and must not be announced
    // twice.
    if (retryIfLost(respond, [=] { tellAgain(transaction); }) || respond.error || !openPayments().contains(transaction))
        return;
    // Must be read before onRegistered() removes it.
    const QJsonObject order = openPayments().value(transaction);
    PaidBanRegistrations::onRegistered(transaction);
    PaidBanParts::onRegisteredLate(
        PaidBan::Purchase(order["purchase"].toInt()), order["id"].toInt(), order["end"].toDouble());
}

void tellAgain(const QString& transaction)
{
    if (openPayments().contains(transaction))
        tellServer(transaction, openPayments().value(transaction),
            [transaction](const PHPRespond& respond) { onToldAgain(transaction, respond); });
}

void tellAll()
{
    // A copy of the keys, since answers remove records.
    const QStringList transactions = openPayments().all().keys();
    for (const QString& transaction : transactions)
        tellAgain(transaction);
}
}

QJsonObject PaidBanRegistrations::Order::toJson() const
{
    return {{"purchase", int(purchase)}, {"id", id}, {"end", end}};
}

void PaidBanRegistrations::send(const QString& transaction, const Order& order, PHP::Reply reply)
{
    // Stored before it is sent: if the run ends before the answer, the next one still knows of the
    // payment.
    openPayments().set(transaction, order.toJson());
    tellServer(transaction, order.toJson(), reply);
}

void PaidBanRegistrations::onRegistered(const QString& transaction) { openPayments().remove(transaction); }

bool PaidBanRegistrations::isOpen(const QString& transaction) { return openPayments().contains(transaction); }

void PaidBanRegistrations::load() { openPayments().whenLoaded({}); }

void PaidBanRegistrations::resume() { openPayments().whenLoaded(&tellAll); }

void PaidBanRegistrations::onFound(const QString&, const SentPayment& payment)
{
    // Only payments for a ban purchase carry an order here.
    if (payment.sequel.ban.isEmpty())
        return;
    openPayments().set(payment.transaction, payment.sequel.ban);
    resume();
}
