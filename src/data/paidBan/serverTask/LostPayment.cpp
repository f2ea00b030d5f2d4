/*
 * Finds out what became of a payment by asking in two phases on a repeating timer. First it
 * refreshes the account until the wallet's balance differs from the one noted at creation, then it
 * searches the newest operations for the payment. A match ends it as Made, three misses in a phase
 * as NotMade. look() starts the listening and the timer, and dispose() ends both.
 */
#include "data/paidBan/serverTask/LostPayment.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/payments/PayManager.h"
#include "sys/signals/follow.h"
#include "sys/usersManager/paidBan/PaidBanRegistrations.h"
#include "utils/Convert.h"

#include <QJsonArray>

namespace {
constexpr int newestOperations = 20;
constexpr double shortPause = 2; // seconds; the bank may still be at it
constexpr double longPause = 20;
constexpr int patientQuestions = 10; // then the user is told
constexpr int missesThatCount = 3;
constexpr double clockTolerance = 120;

bool isDone(const QJsonValue& operation)
{
    const QString status = operation["STATUS"].toString();
    return status == QLatin1String("COMPLETED") || status == QLatin1String("PENDING");
}
}

void LostPayment::construct()
{
    // Local time plus the payment server's offset, from milliseconds to seconds, to compare with
    // CREATED_TS.
    m_startedAt = (double(Clock::unixMilliseconds()) + PayManager::getTimeDeltaMS()) / 1000;
    m_balanceBefore = balance();
    m_history = make<PayWait>(nullptr, "_lost");
}

QString LostPayment::balance() const
{
    // Null when the account is not loaded or lacks the wallet. Balances are compared as text, with
    // no rounding.
    if (const auto& account = PayManager::accountInfo())
        for (const auto& wallet : account->accounts)
            if (wallet->text("ACCOUNT_NUMBER") == m_wallet)
                return wallet->text("BALANCE");
    return {};
}

void LostPayment::look()
{
    PayManager::S_ACCOUNT.add(bind<&LostPayment::onAccount>(this));
    PayManager::S_HISTORY.add(bind<&LostPayment::onHistory>(this));
    PayManager::S_GIVEN_UP.add(bind<&LostPayment::onGivenUp>(this));
    ask();
}

void LostPayment::ask()
{
    // The next round is booked first, so an early return below does not break the chain.
    Delayed::seconds(m_questions < patientQuestions ? shortPause : longPause, bind<&LostPayment::ask>(this));
    if (m_history->isRunning()) // perhaps the user enters his password
        return;
    // The first ten questions come 2 seconds apart. The eleventh reports Unknown, once, and the
    // later ones follow every 20 seconds.
    if (m_questions++ == patientQuestions)
        m_onOutcome(Outcome::Unknown);
    if (m_isCharged)
        m_history->start([](const QString& callID) { return PayManager::callHistory(callID, 1, newestOperations); });
    else
        PayManager::callGetAccountInfo();
}

void LostPayment::onAccount()
{
    // The signal is shared, so account news may still arrive in the second phase, where it must
    // not count as a miss.
    if (m_isCharged)
        return;
    m_isCharged = balance() != m_balanceBefore;
    if (!m_isCharged)
        return onMiss();
    // The history gets three misses of its own.
    m_misses = 0;
    // ask() books its own successor, so the waiting one is dropped before asking at once.
    Delayed::cancel(bind<&LostPayment::ask>(this));
    ask();
}

void LostPayment::onHistory(const QString& callID, const QJsonValue& page)
{
    // Another call's page, or one without a list, is no miss: it proves nothing.
    if (!m_history->isFor(callID) || !page["data"].isArray())
        return;
    const QJsonArray operations = page["data"].toArray();
    const auto found = std::ranges::find_if(operations, [this](const QJsonValue& each) { return isIt(each); });
    if (found == operations.end())
        return onMiss();
    m_transaction = Convert::toText(QJsonValue(*found)["UID"]);
    end(Outcome::Made);
}

bool LostPayment::isIt(const QJsonValue& operation) const
{
    // All must fit. With a start at 1000, operations from 880 on are taken, and one already sent
    // for registration is left out, so an equal earlier purchase is not mistaken for this one.
    return isDone(operation) && operation["DESCRIPTION"].toString() == m_description
        && Convert::toNumber(operation["CREATED_TS"]) >= m_startedAt - clockTolerance
        && !PaidBanRegistrations::wasSent(Convert::toText(operation["UID"]));
}

void LostPayment::onMiss()
{
    if (++m_misses == missesThatCount)
        end(Outcome::NotMade);
}

void LostPayment::onGivenUp(const QString& callID)
{
    // Ends the looking too, unlike the Unknown from ask(); only another look() resumes it.
    if (m_history->isFor(callID))
        end(Outcome::Unknown);
}

void LostPayment::end(Outcome outcome)
{
    // Cleans up first, so a handler that calls look() again keeps its new listeners.
    dispose();
    m_onOutcome(outcome);
}

void LostPayment::dispose()
{
    follow(PayManager::S_ACCOUNT, bind<&LostPayment::onAccount>(this), false);
    follow(PayManager::S_HISTORY, bind<&LostPayment::onHistory>(this), false);
    follow(PayManager::S_GIVEN_UP, bind<&LostPayment::onGivenUp>(this), false);
    Delayed::cancel(bind<&LostPayment::ask>(this));
    m_history->stop();
}
