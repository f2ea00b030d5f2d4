#include "sys/payments/LostPayment.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/SentPayments.h"
#include "sys/signals/follow.h"
#include "utils/Convert.h"

#include <QJsonArray>

#include <cmath>

namespace {
constexpr int pageSize = 20;
constexpr double shortPause = 2; // seconds; the bank may still be at it
constexpr double longPause = 20;
constexpr int patientQuestions = 10; // then the user is told
constexpr int missesThatCount = 3;
constexpr double clockTolerance = 120;
constexpr double halfCent = 0.005;

bool isDone(const QJsonValue& operation)
{
    const QString status = operation["STATUS"].toString();
    return status == QLatin1String("COMPLETED") || status == QLatin1String("PENDING");
}

QString balanceOf(const QString& wallet)
{
    const auto& account = PayManager::accountInfo();
    const auto own = account ? account->wallet(wallet) : nullptr;
    return own ? own->text("BALANCE") : QString();
}
}

QJsonObject LostPayment::traceOf(const QJsonObject& request)
{
    return {{"server", PayConfig::PAY_API_URL()}, {"from", request["from"]}, {"to", request["to"]},
        {"amount", Convert::toNumber(request["amount"])}, {"currency", request["currency"]},
        {"description", request["description"].toString()}, {"balance", balanceOf(request["from"].toString())},
        {"time", (double(Clock::unixMilliseconds()) + PayManager::getTimeDeltaMS()) / 1000}}; // on the bank's clock
}

void LostPayment::construct() { m_question = make<PayWait>(nullptr, "_lost"); }

void LostPayment::look()
{
    m_isLooking = true;
    m_questions = m_misses = 0;
    m_page = 1;
    ask();
}

void LostPayment::ask()
{
    // A reset of the payments core forgets its listeners.
    PayManager::S_ACCOUNT.add(bind<&LostPayment::onAccount>(this));
    PayManager::S_HISTORY.add(bind<&LostPayment::onHistory>(this));
    PayManager::S_GIVEN_UP.add(bind<&LostPayment::onGivenUp>(this));
    Delayed::seconds(m_questions < patientQuestions ? shortPause : longPause, bind<&LostPayment::ask>(this));
    const bool isElsewhere = m_trace["server"] != PayConfig::PAY_API_URL();
    // Perhaps the user enters his password. A refused question would put the login off.
    if (isElsewhere || m_question->isRunning() || PayManager::isWaitingForLoggedIn())
        return;
    if (m_questions++ == patientQuestions)
        m_onOutcome(Outcome::Unknown);
    if (!NetworkManager::isConnected())
        return;
    m_question->start([this](const QString& callID) {
        return m_isCharged ? PayManager::callHistory(callID, m_page, pageSize, {.isQuiet = true})
                           : PayManager::callGetAccountInfo(callID, true);
    });
}

void LostPayment::onAccount()
{
    if (m_isCharged || m_trace["server"] != PayConfig::PAY_API_URL())
        return;
    m_isCharged = balanceOf(m_trace["from"].toString()) != m_trace["balance"].toString();
    if (!m_isCharged)
        return onMiss();
    m_misses = 0;
    Delayed::cancel(bind<&LostPayment::ask>(this));
    ask();
}

void LostPayment::onHistory(const QString& callID, const QJsonValue& page)
{
    if (!m_question->isFor(callID) || !page["data"].isArray())
        return;
    const QJsonArray operations = page["data"].toArray();
    const auto found = std::ranges::find_if(operations, [this](const QJsonValue& each) { return isIt(each); });
    if (found == operations.end()) {
        // Whoever looks days later has paid for other things since.
        const bool hasMore = m_page < Convert::toInt32(page["page_count"]);
        const bool goesOn = hasMore && !operations.isEmpty() && isSince(operations.last());
        m_page = goesOn ? m_page + 1 : 1;
        if (!goesOn)
            onMiss();
        return;
    }
    m_transaction = Convert::toText(QJsonValue(*found)["UID"]);
    end(Outcome::Made);
}

bool LostPayment::isIt(const QJsonValue& operation) const
{
    const double amount = std::abs(Convert::toNumber(operation["AMOUNT"]));
    const QString description = m_trace["description"].toString();
    return isDone(operation) && operation["FROM"] == m_trace["from"] && operation["CURRENCY"] == m_trace["currency"]
        && std::abs(amount - m_trace["amount"].toDouble()) < halfCent
        && (description.isEmpty() || operation["DESCRIPTION"] == description) // else the bank writes its own
        && isSince(operation) && !SentPayments::isKnown(Convert::toText(operation["UID"]));
}

bool LostPayment::isSince(const QJsonValue& operation) const
{
    return Convert::toNumber(operation["CREATED_TS"]) >= m_trace["time"].toDouble() - clockTolerance;
}

void LostPayment::onMiss()
{
    if (++m_misses == missesThatCount)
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
    dispose();
    m_onOutcome(outcome);
}

void LostPayment::dispose()
{
    m_isLooking = false;
    follow(PayManager::S_ACCOUNT, bind<&LostPayment::onAccount>(this), false);
    follow(PayManager::S_HISTORY, bind<&LostPayment::onHistory>(this), false);
    follow(PayManager::S_GIVEN_UP, bind<&LostPayment::onGivenUp>(this), false);
    Delayed::cancel(bind<&LostPayment::ask>(this));
    m_question->forget();
}
