#include "platform/Clock.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayRefusals.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"
#include "sys/payments/payCallID.h"
#include "utils/Convert.h"

#include <cmath>

namespace {
constexpr qint64 limitCheckPause = 3'600'000;

// --- Account and options ---

void onAccount(const PayRespond& respond)
{
    PayManager::S_ACCOUNT_RESPOND.invoke();
    if (!PayState::settle(respond) || !PayState::isOfCurrentServer(respond))
        return;
    if (respond.error) {
        PayState::showError(respond);
        if (!respond.savedRequestData.isQuiet)
            InvoiceManager::onNoAccount(respond.errorMsg);
        return;
    }
    PayState& state = PayState::get();
    const QJsonObject data = respond.data.toObject();
    auto& info = state.account.info;
    if (!info
        || (data.contains("CUSTOMER_NUMBER") && Convert::toInt32(data["CUSTOMER_NUMBER"]) != info->CUSTOMER_NUMBER))
        info = make<AccountInfoVO>();
    info->update(data);
    state.needRegistration = false;
    PayManager::S_ACCOUNT.invoke(respond.callID());
}

void onSystemOptions(const PayRespond& respond)
{
    PayState::get().onEnded(respond.callID(), false);
    if (!PayState::isOfCurrentServer(respond))
        return;
    if (respond.error) {
        PayManager::S_SYSTEM_OPTIONS_ERROR.invoke();
        return;
    }
    auto& options = PayState::get().account.options;
    if (!options)
        options = make<SystemOptionsVO>();
    options->update(respond.data.toObject());
    PayManager::S_SYSTEM_OPTIONS_READY.invoke();
}

void onBalanceChecked(const PayRespond& respond)
{
    if (PayState::settle(respond))
        PayManager::S_BALANCE_CHECKED.invoke(respond);
}

// --- Clock ---

struct PayClock {
    bool known = false;
    double difference = 0; // seconds
    qint64 askedAt = 0; // seconds
    QString call {};
};

PayClock& payClock()
{
    static auto* one = new PayClock;
    return *one;
}

void onServerTime(const PayRespond& respond)
{
    PayClock& clock = payClock();
    if (respond.callID() != clock.call)
        return;
    if (!respond.error && Convert::isPresent(respond.data)) {
        clock.known = true;
        clock.difference = Convert::toNumber(respond.data) - double(clock.askedAt);
    }
    PayManager::S_SERVER_TIME_DELTA_RECEIVED.invoke(respond.error);
}

// --- The limit of an account that is not verified yet ---

void onLimitChecked(const PayRespond& respond)
{
    if (!respond.hasTrialVersionError())
        return;
    PayState::get().limitFound = respond;
    PayManager::S_LIMIT_FOUND.invoke();
}

void onQuestionnaire(const PayRespond& respond)
{
    // The limit itself can't stop what lifts it.
    if (!respond.hasTrialVersionError() && !PayState::settle(respond))
        return;
    PayState& state = PayState::get();
    if (respond.callID() == state.trialCall)
        std::exchange(state.trialCallback, {})(&respond);
    if (respond.error) {
        PayState::showError(respond);
        return;
    }
    // It closes after any answer but an error.
    state.questionnaireOpen = false;
    if (!Convert::looseEquals1(respond.data)) {
        PayRefusals::giveUpAndTell(PayNeeds::Questionnaire);
        return;
    }
    state.trialReached = false;
    PayManager::S_TRIAL_RESETED.invoke();
    PayRefusals::sendAgain(PayNeeds::Questionnaire);
}
}

const std::shared_ptr<AccountInfoVO>& PayManager::accountInfo() { return PayState::get().account.info; }

bool PayManager::callGetAccountInfo(const QString& callID, bool isQuiet)
{
    return PayState::checkConnection() && PayServer::call_getAccount(&onAccount, callID, isQuiet);
}

void PayState::takeServerTime(double difference) { payClock().difference = difference; }

void PayState::readAccountAgain()
{
    NetworkManager::S_CONNECTION_CHANGED.remove(&readAccountAgain);
    if (NetworkManager::isConnected())
        PayServer::call_getAccount(&onAccount, {}, true);
    else
        NetworkManager::S_CONNECTION_CHANGED.add(&readAccountAgain);
}

const std::shared_ptr<SystemOptionsVO>& PayManager::systemOptions() { return PayState::get().account.options; }

bool PayManager::callGetSystemOptions(const QString& callID)
{
    if (systemOptions()) {
        S_SYSTEM_OPTIONS_READY.invoke();
        return false;
    }
    const bool isSent = PayServer::call_getSystemOptions(&onSystemOptions, callID);
    if (!isSent)
        S_SYSTEM_OPTIONS_ERROR.invoke();
    return isSent;
}

bool PayManager::isAllowedCurrency(const QString& currency)
{
    return systemOptions() && systemOptions()->ppcardsCurrencies.contains(currency);
}

bool PayManager::OPTION_DISABLE_PREPAID_CARDS() { return !accountInfo() || accountInfo()->DISABLE_PREPAID_CARDS; }

bool PayManager::OPTION_PREPAID_CARDS_ACTION_DISABLED()
{
    return !systemOptions() || systemOptions()->pp_cards_actions_disabled;
}

bool PayManager::OPTION_DISABLE_PLASTIC_CARDS_ORDER()
{
    return !systemOptions() || systemOptions()->disable_plastic_ppcard_order;
}

bool PayManager::checkBalance(double amount, const QString& currency, const QString& callID)
{
    return PayServer::call_getAccountBalancecheck(&onBalanceChecked, amount, currency, callID);
}

// --- Clock ---

bool PayManager::callGetServerTime()
{
    if (!NetworkManager::isConnected())
        return false;
    payClock()
        = {.difference = payClock().difference, .askedAt = Clock::unixMilliseconds() / 1000, .call = payCallID()};
    return PayServer::call_getServerTime(&onServerTime, payClock().call);
}

double PayManager::getTimeDeltaMS() { return payClock().difference * 1000; }

bool PayManager::hasServerTime() { return payClock().known; }

void PayManager::forgetServerTime() { payClock().known = false; }

void PayManager::correctServerTime(double difference)
{
    if (payClock().difference != 0) // else the servers still refuse a wrong clock, and the user is told
        payClock().difference = difference;
}

// --- The limit of an account that is not verified yet ---

bool PayManager::trialReached() { return PayState::get().trialReached; }

void PayManager::callKYCStatus()
{
    PayState& state = PayState::get();
    if (state.limitFound)
        return S_LIMIT_FOUND.invoke();
    const qint64 now = Clock::unixMilliseconds();
    if (state.trialAskedAt + limitCheckPause > now)
        return;
    state.trialAskedAt = now;
    PayServer::call_checkKYC(&onLimitChecked);
}

void PayManager::openQuestionnaire()
{
    if (const auto found = std::exchange(PayState::get().limitFound, {}))
        PayState::settle(*found);
}

void PayManager::submitTrialData(Answer<const PayRespond*> callback, const TrialAnswers& answers)
{
    if (!PayState::checkConnection()) {
        callback(nullptr);
        return;
    }
    QJsonObject fields;
    const auto add = [&fields](const char* name, const QString& value) {
        if (!value.trimmed().isEmpty())
            fields[QLatin1String(name)] = value;
    };
    add("make_transfers_number", answers.make_transfers_number);
    add("make_transfers_amount", answers.make_transfers_amount);
    add("make_payments_number", answers.make_payments_number);
    add("make_payments_amount", answers.make_payments_amount);
    add("receive_payments_number", answers.receive_payments_number);
    add("receive_payments_amount", answers.receive_payments_amount);
    add("form_html", QString(answers.form_html).replace(QChar(0x20AC), "EUR"));

    PayState& state = PayState::get();
    const QString callID = payCallID();
    PayRefusals::giveUp(std::exchange(state.trialCall, callID));
    std::exchange(state.trialCallback, callback)(nullptr);
    if (!PayServer::call_removeTrial(&onQuestionnaire, fields, callID))
        std::exchange(state.trialCallback, {})(nullptr);
}

void PayManager::onTrialDismissed()
{
    PayState::get().questionnaireOpen = false;
    PayRefusals::giveUp(PayNeeds::Questionnaire);
}
