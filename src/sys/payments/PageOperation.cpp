#include "sys/payments/PageOperation.h"

#include "sys/auth/OfSession.h"
#include "sys/payments/LostPayment.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/payCallID.h"
#include "utils/Convert.h"

#include <QHash>
#include <QJsonArray>

namespace {
constexpr int pageSize = 20;
constexpr double clockTolerance = 5; // seconds

constinit OfSession<QHash<QString, Answer<QJsonArray>>> questions; // by call id

// Not settled by the core: it would ask for the password.
void onHistory(const PayRespond& respond)
{
    PayState::readAccountAgain();
    if (const auto answer = questions().take(respond.callID()))
        answer(respond.data["data"].toArray());
}
}

PageOperation::PageOperation(SentPayment::Trace wanted)
    : m_wanted(std::move(wanted))
{
    m_wanted.time = LostPayment::bankTime() - clockTolerance;
}

void PageOperation::find(const Answer<QString>& answer) const
{
    const QString callID = payCallID();
    questions()[callID] = [wanted = m_wanted, answer](const QJsonArray& operations) {
        const auto found = std::ranges::find_if(operations, [&](const QJsonValue& each) {
            return wanted.fits(each) && Convert::toNumber(each["CREATED_TS"]) >= wanted.time;
        });
        if (found == operations.end())
            return answer({});
        SentPayments::note(Convert::toText(QJsonValue(*found)["UID"]));
        answer(QJsonValue(*found)["STATUS"].toString());
    };
    PayServer::call_getMoneyHistory(&onHistory,
        {{"page", 1}, {"page_size", pageSize}, {"type", m_wanted.type}, {"status", ""}, {"date_from", ""},
            {"date_to", ""}, {"destination", ""}},
        callID, true);
}
