/*
 * Creates wallets, changes their descriptions and posts the account settings. Nothing is sent, and
 * false is returned, when PayState::checkConnection fails. A reply comes back to one of the
 * callbacks, which acts on the result after PayState::settle has let it through.
 */
#include "langs/Lang.h"
#include "sys/payments/PayServer.h"
#include "sys/payments/PayState.h"

// Wallets, and the settings of the account.

namespace {
void onWalletCreated(const PayRespond& respond)
{
    if (!PayState::settle(respond))
        return;
    if (respond.error) {
        // The call ID lets a listener match the failure to its own request.
        PayManager::S_WALLET_CREATE_ERROR.invoke(respond.callID(), respond.errorMsg);
        PayState::showError(respond);
        return;
    }
    PayManager::S_WALLET_CREATE_RECEIVE.invoke(respond.callID(), respond.data);
    PayState::showOutcome(respond.savedRequestData, Lang::textSuccess, Lang::TEXT_WALLET_CREATED);
    // Nobody else does so when the form was left meanwhile.
    PayManager::callGetAccountInfo();
}

void onWalletUpdated(const PayRespond& respond)
{
    // Success stays silent here, and a failure shows a fixed text in place of the server's
    // message.
    if (PayState::settle(respond) && respond.error)
        PayManager::showAlert(Lang::textAttention, Lang::WALLET_DETAILS_UPDATE);
}

void onSettingsChanged(const PayRespond& respond)
{
    // Sent before settle, so listeners also hear of replies that settle holds back.
    PayManager::S_ACCOUNT_SETTINGS_CHANGE_RESPOND.invoke(respond);
    if (!PayState::settle(respond))
        return;
    const auto& account = PayManager::accountInfo();
    const bool hasSettings = !respond.error && respond.data.isObject();
    // The user may have changed servers since the request, and the reply must not overwrite the
    // settings of the account loaded now. S_ACCOUNT_SETTINGS_POST still reports success in that
    // case.
    if (hasSettings && account && account->setting && PayState::isOfCurrentServer(respond))
        account->setting->update(respond.data);
    PayManager::S_ACCOUNT_SETTINGS_POST.invoke(!respond.error);
    if (respond.error)
        PayState::showError(respond);
}
}

bool PayManager::isChanging() { return !PayState::get().changes.isEmpty(); }

bool PayManager::callCreateWallet(const QString& currency, const QString& description, const QString& callID)
{
    if (!PayState::checkConnection())
        return false;
    // Announces the attempt; whether the request went out is told by the return value alone.
    S_WALLET_CREATE_CALL.invoke();
    return PayServer::call_putAccountWallet(&onWalletCreated, currency, description, callID);
}

bool PayManager::callUpdateWalletDetails(const QString& wallet, const QString& description, const QString& callID)
{
    return PayState::checkConnection()
        && PayServer::call_postAccountWallet(&onWalletUpdated, wallet, description, callID);
}

bool PayManager::callPostAccountSettings(const QString& callID, int enabled, int limitAmount, int limitDaily)
{
    return PayState::checkConnection()
        && PayServer::call_postAccountSettings(&onSettingsChanged, enabled, limitAmount, limitDaily, callID);
}
