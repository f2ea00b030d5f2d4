/*
 * Keeps requests that a server refused until the thing it wants is done, in one list that belongs
 * to the session. keep() adds to it, sendAgain() takes out what waited for the finished need and
 * sends it, and the giveUp functions take requests out and report them to PayState. Entries are
 * removed through take() first and acted on afterwards.
 */
#include "sys/payments/PayRefusals.h"

#include "sys/auth/OfSession.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"

#include <QList>

namespace {
struct RefusedRequest {
    PayNeeds needs = PayNeeds::Nothing;
    PayRequest request {};
    // Set on a reading request that giveUp() puts back, so that it is not reported a second time.
    bool toldGivenUp = false;
};

constinit OfSession<QList<RefusedRequest>> refused;

void tell(const RefusedRequest& waiting)
{
    if (!waiting.toldGivenUp)
        PayRefusals::tellGivenUp(waiting.request);
}

// Signals may add to the list, so it is done with before they are raised.
template <class Condition> QList<RefusedRequest> take(Condition condition)
{
    QList<RefusedRequest> taken;
    refused().removeIf([&](const RefusedRequest& waiting) {
        const bool isMeant = condition(waiting);
        if (isMeant)
            taken.append(waiting);
        return isMeant;
    });
    return taken;
}

bool isReplaced(const PayRequest& old, const PayRequest& newer)
{
    // A newer PUT replaces a waiting POST whatever their addresses, while a GET replaces just a
    // GET with the same address, data and call ID.
    if (newer.changesSomething())
        return old.changesSomething();
    return !old.changesSomething() && old.url == newer.url && old.data == newer.data && old.callID == newer.callID;
}
}

void PayRefusals::keep(PayNeeds needs, const PayRequest& request)
{
    const auto replaced = take(
        [&](const RefusedRequest& waiting) { return waiting.needs == needs && isReplaced(waiting.request, request); });
    refused().append({needs, request});
    // With the same call ID the newer request carries on for the old one, so reporting that ID as
    // ended would be wrong.
    for (const RefusedRequest& waiting : replaced)
        if (waiting.request.callID != request.callID)
            tell(waiting);
}

void PayRefusals::sendAgain(PayNeeds done)
{
    const auto waiting = take([done](const RefusedRequest& one) { return one.needs == done; });
    for (RefusedRequest one : waiting) {
        // Lets isRefusal() see a second refusal for the same need as an ordinary error, which
        // prevents an endless round.
        one.request.repeatedAfter = done;
        if (done != PayNeeds::Password)
            sendAgain(one.request);
        else
            InvoiceManager::lookOnceMore(one.request.callID,
                [request = one.request](bool isWanted) { isWanted ? sendAgain(request) : tellGivenUp(request); });
    }
}

void PayRefusals::sendAgain(const PayRequest& request)
{
    if (!request.callID.isEmpty())
        PayManager::S_SENT_AGAIN.invoke(request.callID);
    PayServer::callAgain(request);
}

void PayRefusals::giveUp(PayNeeds needs)
{
    for (const RefusedRequest& waiting : take([needs](const RefusedRequest& one) { return one.needs == needs; })) {
        // Put back before tell() raises anything, so handlers already find it in the list.
        if (!waiting.request.changesSomething())
            refused().append({waiting.needs, waiting.request, true});
        tell(waiting);
    }
}

void PayRefusals::giveUpAndTell(PayNeeds needs)
{
    // Copied first, since giveUp() removes the changes that are still to be shown as cancelled.
    const QList<RefusedRequest> waiting = refused();
    giveUp(needs);
    for (const RefusedRequest& one : waiting)
        if (one.needs == needs)
            PayState::showCancelled(one.request);
}

void PayRefusals::giveUp(const QString& callID)
{
    // An empty ID would match every waiting request that was sent without one.
    if (callID.isEmpty())
        return;
    for (const RefusedRequest& waiting :
        take([&callID](const RefusedRequest& one) { return one.request.callID == callID; }))
        tell(waiting);
}

void PayRefusals::giveUpAll()
{
    for (const RefusedRequest& waiting : take([](const RefusedRequest&) { return true; }))
        tell(waiting);
}

void PayRefusals::tellGivenUp(const PayRequest& request) { PayState::get().onEnded(request.callID, true); }
