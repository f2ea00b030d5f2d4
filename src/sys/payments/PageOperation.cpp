/*
 * Looks in the bank's history for the operation that a bank page has led to, and reports its
 * status. find() stores a matching function under a new call id and sends the request; onHistory()
 * takes the function out by that id and hands it the operations. await() repeats find() with
 * pauses. The transactions found are shared by all operations of the session, so that two pages
 * don't claim the same one.
 */
#include "sys/payments/PageOperation.h"

#include "platform/Delayed.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/payments/LostPayment.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/payCallID.h"
#include "utils/Convert.h"

#include <QHash>
#include <QJsonArray>
#include <QSet>

namespace {
constexpr int pageSize = 20;
constexpr double clockTolerance = 5; // seconds
constexpr int betweenLooks = 300; // frames

constinit OfSession<QHash<QString, Answer<QJsonArray>>> questions; // by call id
constinit OfSession<QSet<QString>> found; // transactions: each belongs to one page

// Not settled by the core: it would ask for the password.
void onHistory(const PayRespond& respond)
{
    PayState::readAccountAgain();
    // Taking the entry out means that each question is answered once; for an unknown id an empty
    // function comes back.
    if (const auto answer = questions().take(respond.callID()))
        answer(Convert::toList(respond.data["data"]));
}
}

PageOperation::PageOperation(SentPayment::Trace wanted)
    : m_wanted(std::move(wanted))
{
    // These replace whatever the caller has filled in. An operation constructed at second 1000
    // accepts what was created from second 995 on, so construct it before the user can agree.
    m_wanted.time = LostPayment::bankTime() - clockTolerance;
    m_wanted.server = PayConfig::PAY_API_URL();
}

void PageOperation::await(const Answer<QString>& answer, int looks) const
{
    // The callbacks hold a copy, as this object may be gone by then. Three looks mean at most two
    // pauses, and the last look passes on even an empty status. The count runs down to 1, so it
    // must start at 1 or more.
    find(inThisSession([operation = *this, answer, looks](const QString& status) {
        if (!status.isEmpty() || looks == 1)
            return answer(status);
        Delayed::answer(betweenLooks, inThisSession([=] { operation.await(answer, looks - 1); }));
    }));
}

void PageOperation::find(const Answer<QString>& answer) const
{
    if (m_session != SessionEnd::count()) // the logout has closed the page, and the next user must not hear of it
        return;
    if (m_wanted.server != PayConfig::PAY_API_URL()) // the user has gone on to the other bank
        return answer({});
    const QString callID = payCallID();
    // The status is not tested here, so a refused operation is found too and its status reported.
    questions()[callID] = [wanted = m_wanted, answer](const QJsonArray& operations) {
        const auto own = std::ranges::find_if(operations, [&](const QJsonValue& each) {
            return wanted.fits(each) && Convert::toNumber(each["CREATED_TS"]) >= wanted.time
                && !found().contains(Convert::toText(each["UID"]));
        });
        if (own == operations.end())
            return answer({});
        const QJsonValue operation = *own;
        const QString transaction = Convert::toText(operation["UID"]);
        // Marked before the answer goes out, so that a search started from there already skips it.
        found().insert(transaction);
        SentPayments::note(transaction);
        answer(operation["STATUS"].toString());
    };
    // Only the first page is read: an operation beyond its 20 entries is not found.
    PayServer::call_getMoneyHistory(&onHistory,
        {{"page", 1}, {"page_size", pageSize}, {"type", m_wanted.type}, {"status", ""}, {"date_from", ""},
            {"date_to", ""}, {"destination", ""}},
        callID, true);
}
