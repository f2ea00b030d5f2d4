/*
 * Finds out what became of a payment whose answer never came. The trace taken beforehand holds the
 * balance, the time and the server; look() starts rounds of ask(), each of which sets the timer
 * for the next. While the balance is as it was, a round asks for the account; once it differs, the
 * rounds walk through the history page by page. The answers come back through PayManager's signals
 * to onAccount() and onHistory(), and end() stops the rounds before it reports.
 */
#include "sys/payments/LostPayment.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/SentPayments.h"
#include "sys/signals/follow.h"
#include "type/TransferType.h"
#include "utils/Convert.h"

#include <QJsonArray>

namespace {
constexpr int pageSize = 20;
constexpr double shortPause = 2; // seconds; the bank may still be at it
constexpr double longPause = 20;
constexpr int patientQuestions = 10; // then the user is told
constexpr double longestWay = 120; // seconds that a payment may need to the bank
constexpr double clockTolerance = 120;

struct PaidBy {
    const char* path;
    const char* type;
};
constexpr PaidBy paths[] {
    {"/money/send", TransferType::OUTGOING_TRANSFER},
    {"/money/merchant", TransferType::MERCHANT_TRANSFER},
    {"/money/transfer", TransferType::INTERNAL_TRANSFER},
    {"/money/withdrawal", TransferType::WITHDRAWAL},
    {"/money/deposit", TransferType::DEPOSIT},
    {"/account/cards", TransferType::ORDER_OF_PREPAID_CARD},
};

// Only the end of the address is compared, so it does not matter which server stands in front. An
// address that matches no path gives an empty type.
QString typeOf(const PayRequest& request)
{
    const auto* const path = std::ranges::find_if(
        paths, [&](const PaidBy& each) { return request.url.endsWith(QLatin1String(each.path)); });
    return path == std::end(paths) ? QString() : QString::fromLatin1(path->type);
}

// A pending operation counts as well: the bank already has it. With any other status the search
// passes it by.
bool isDone(const QJsonValue& operation)
{
    const QString status = operation["STATUS"].toString();
    return status == QLatin1String("COMPLETED") || status == QLatin1String("PENDING");
}

// For a payment traced at second 1000, operations created from second 880 on are accepted.
bool isSince(const QJsonValue& operation, const LostPayment::Trace& trace)
{
    return Convert::toNumber(operation["CREATED_TS"]) >= trace.time - clockTolerance;
}

bool isIt(const QJsonValue& operation, const LostPayment::Trace& trace)
{
    // What SentPayments knows already belongs to another payment. Without the last test, an equal
    // payment made shortly before could be taken for the lost one.
    return isDone(operation) && trace.fits(operation) && isSince(operation, trace) && !SentPayments::isKnown(operation);
}

// What comes from a card goes to a wallet of its currency.
QString balanceOf(const LostPayment::Trace& trace)
{
    // The result is compared as text and never calculated with: two matching wallets with 10.00
    // and 5.00 give "10.00 5.00". Without account data it is empty, so a trace taken then differs
    // as soon as a matching wallet is loaded, and the search moves on to the history.
    QStringList balances;
    if (const auto& account = PayManager::accountInfo())
        for (const auto& wallet : account->accounts)
            if (trace.from.isEmpty() ? wallet->text("CURRENCY") == trace.currency
                                     : wallet->text("ACCOUNT_NUMBER") == trace.from)
                balances += wallet->text("BALANCE");
    return balances.join(u' ');
}
}

LostPayment::Trace LostPayment::traceOf(const PayRequest& request)
{
    const QJsonObject& data = request.data;
    Trace trace {
        .server = PayConfig::PAY_API_URL(),
        .type = typeOf(request),
        .from = data["from"].toString(),
        .to = data["to"].toString(),
        .amount = data.contains("amount") ? Convert::toNumber(data["amount"]) : 0,
        .currency = data["currency"].toString(),
        .description = data["description"].toString(),
        .time = bankTime(),
    };
    // This has to follow the initializer, because balanceOf() reads the wallet and the currency
    // from the trace.
    trace.balance = balanceOf(trace);
    return trace;
}

QString LostPayment::findIn(const QJsonArray& operations, const Trace& trace)
{
    const auto found = std::ranges::find_if(operations, [&](const QJsonValue& each) { return isIt(each, trace); });
    return found == operations.end() ? QString() : Convert::toText(QJsonValue(*found)["UID"]);
}

// The device's clock plus the server's offset, both in milliseconds: 1000000 and 2000 give 1002
// seconds.
double LostPayment::bankTime() { return (double(Clock::unixMilliseconds()) + PayManager::getTimeDeltaMS()) / 1000; }

void LostPayment::construct() { m_question = make<PayWait>(nullptr, "_lost"); }

// What was learnt about the balance stays: if it had changed before, a repeated search starts with
// the history at once.
void LostPayment::look()
{
    m_isLooking = true;
    m_questions = 0;
    m_page = 1;
    ask();
}

void LostPayment::ask()
{
    // A reset of the payments core forgets its listeners.
    PayManager::S_ACCOUNT.add(bind<&LostPayment::onAccount>(this));
    PayManager::S_HISTORY.add(bind<&LostPayment::onHistory>(this));
    PayManager::S_GIVEN_UP.add(bind<&LostPayment::onGivenUp>(this));
    // The next round is set before any of the returns below, so a round that can't ask now is
    // merely put off. The search thus resumes when the user comes back to the trace's server.
    Delayed::seconds(m_questions < patientQuestions ? shortPause : longPause, bind<&LostPayment::ask>(this));
    const bool isElsewhere = m_trace.server != PayConfig::PAY_API_URL();
    // Perhaps the user enters his password. A refused question would put the login off.
    if (isElsewhere || m_question->isRunning() || PayManager::isWaitingForLoggedIn())
        return;
    // Rounds held up by a login or the other server are not counted, those without a network are.
    // The first ten pass silently, the eleventh reports Unknown, once, and the questions go on at
    // the longer pause.
    if (m_questions++ == patientQuestions)
        m_onOutcome(Outcome::Unknown);
    if (!NetworkManager::isConnected())
        return;
    // For a payment traced at second 1000, a miss counts from second 1120 on. Later pages keep the
    // verdict of the first: a payment that arrives during the walk would stand on a page already
    // read.
    if (m_page == 1)
        m_isDecisive = bankTime() >= m_trace.time + longestWay;
    m_question->start([this](const QString& callID) {
        return m_isCharged ? PayManager::callHistory(callID, m_page, pageSize, {.isQuiet = true})
                           : PayManager::callGetAccountInfo(callID, true);
    });
}

// Whoever has asked: a changed balance is a sign, an unchanged one only in the search's own time.
void LostPayment::onAccount(const QString& callID)
{
    // Another server's wallets would look like a changed balance.
    if (m_isCharged || m_trace.server != PayConfig::PAY_API_URL())
        return;
    m_isCharged = balanceOf(m_trace) != m_trace.balance;
    if (m_isCharged) {
        // ask() sets a timer of its own, so the waiting one goes first.
        Delayed::cancel(bind<&LostPayment::ask>(this));
        ask();
    } else if (m_question->isFor(callID)) {
        onMiss();
    }
}

void LostPayment::onHistory(const QString& callID, const QJsonValue& page)
{
    // An unusable answer changes nothing; the next round asks for the same page.
    if (!m_question->isFor(callID) || !Convert::isList(page["data"]))
        return;
    const QJsonArray operations = Convert::toList(page["data"]);
    m_transaction = findIn(operations, m_trace);
    if (!m_transaction.isEmpty())
        return end(Outcome::Made);
    // Whoever looks days later has paid for other things since.
    const bool hasMore = m_page < Convert::toInt32(page["page_count"]);
    // This relies on the newest operations coming first: once the last one on a page is too old,
    // further pages can't hold the payment. The next page is read in the next round; after the
    // last one the walk starts again at page 1.
    const bool goesOn = hasMore && !operations.isEmpty() && isSince(operations.last(), m_trace);
    m_page = goesOn ? m_page + 1 : 1;
    if (!goesOn)
        onMiss();
}

// An early miss does nothing, as the timer for the next round is already running.
void LostPayment::onMiss()
{
    if (m_isDecisive)
        end(Outcome::NotMade);
}

// Nobody gave the password. After a login that failed it tries again.
void LostPayment::onGivenUp(const QString& callID)
{
    if (m_question->isFor(callID) && PayManager::hasSession())
        end(Outcome::Unknown);
}

void LostPayment::end(Outcome outcome)
{
    // Stopping comes first, so that a listener may call look() again without having its new search
    // cancelled.
    dispose();
    m_onOutcome(outcome);
}

// The transaction is kept, since the listener reads it after this.
void LostPayment::dispose()
{
    m_isLooking = false;
    follow(PayManager::S_ACCOUNT, bind<&LostPayment::onAccount>(this), false);
    follow(PayManager::S_HISTORY, bind<&LostPayment::onHistory>(this), false);
    follow(PayManager::S_GIVEN_UP, bind<&LostPayment::onGivenUp>(this), false);
    Delayed::cancel(bind<&LostPayment::ask>(this));
    m_question->forget();
}
