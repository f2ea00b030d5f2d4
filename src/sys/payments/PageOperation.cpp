#include "sys/payments/PageOperation.h"

#include "sys/auth/OfSession.h"
#include "sys/payments/LostPayment.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/payCallID.h"
#include "utils/Convert.h"

#include <QHash>
#include <QJsonArray>

#include <cmath>

namespace {
constexpr int pageSize = 20;
constexpr double clockTolerance = 5; // seconds
constexpr double halfCent = 0.005;

constinit OfSession<QHash<QString, Answer<QJsonArray>>> questions; // by call id

// Not settled by the core: it would ask for the password.
void onHistory(const PayRespond& respond)
{
    if (const auto answer = questions().take(respond.callID()))
        answer(respond.data["data"].toArray());
}
}

PageOperation::PageOperation(const char* type, double amount, const QString& currency, const QString& wallet)
    : m_type(QString::fromLatin1(type))
    , m_amount(amount)
    , m_currency(currency)
    , m_wallet(wallet)
    , m_since(LostPayment::bankTime() - clockTolerance)
{
}

void PageOperation::find(const Answer<QString>& answer) const
{
    const QString callID = payCallID();
    questions()[callID] = [wanted = *this, answer](const QJsonArray& operations) {
        const auto found
            = std::ranges::find_if(operations, [&](const QJsonValue& operation) { return wanted.isIt(operation); });
        answer(found == operations.end() ? QString() : QJsonValue(*found)["STATUS"].toString());
    };
    PayServer::call_getMoneyHistory(&onHistory, {{"page", 1}, {"page_size", pageSize}, {"type", m_type}}, callID, true);
}

bool PageOperation::isIt(const QJsonValue& operation) const
{
    return operation["TYPE"] == m_type && operation["CURRENCY"] == m_currency
        && (m_wallet.isEmpty() || operation["FROM"] == m_wallet)
        && std::abs(std::abs(Convert::toNumber(operation["AMOUNT"])) - m_amount) < halfCent
        && Convert::toNumber(operation["CREATED_TS"]) >= m_since;
}
