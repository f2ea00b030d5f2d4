#include "sys/payments/PayManager.h"

const ScreenClass* PayManager::currentScreen = PayManager::SCREEN_HOME;

namespace {
bool insidePayments = false;
}

void PayManager::giveUp(const QString&) {}

void PayManager::init() {}

bool PayManager::isInitialized() { return false; }

void PayManager::callLogin() {}

void PayManager::callLogout() {}

void PayManager::reset() {}

bool PayManager::hasSession() { return false; }

bool PayManager::isLoggedIn() { return false; }

bool PayManager::isWaitingForLoggedIn() { return false; }

bool PayManager::hasPaymentAccount() { return false; }

bool PayManager::needRegistration() { return false; }

void PayManager::checkUserStatus() { S_ACCOUNT_EXISTS.invoke(false, 0); }

void PayManager::getConfig(Answer<> ready) { ready(); }

const std::shared_ptr<AccountInfoVO>& PayManager::accountInfo()
{
    static const std::shared_ptr<AccountInfoVO> none;
    return none;
}

bool PayManager::callGetAccountInfo() { return false; }

const std::shared_ptr<SystemOptionsVO>& PayManager::systemOptions()
{
    static const std::shared_ptr<SystemOptionsVO> none;
    return none;
}

void PayManager::callGetSystemOptions() { S_SYSTEM_OPTIONS_ERROR.invoke(); }

bool PayManager::isAllowedCurrency(const QString&) { return false; }

bool PayManager::OPTION_DISABLE_PREPAID_CARDS() { return false; }

bool PayManager::OPTION_PREPAID_CARDS_ACTION_DISABLED() { return false; }

bool PayManager::OPTION_DISABLE_PLASTIC_CARDS_ORDER() { return false; }

bool PayManager::checkBalance(double, const QString&, const QString&) { return false; }

void PayManager::callGetServerTime() {}

double PayManager::getTimeDeltaMS() { return 0; }

bool PayManager::hasServerTime() { return false; }

void PayManager::forgetServerTime() {}

bool PayManager::isInsidePaymentsScreenNow() { return insidePayments; }

void PayManager::setInsidePaymentsScreenNow(bool inside) { insidePayments = inside; }

void PayManager::showAlert(const QString&, const QString&, Answer<int>, const QStringList&, bool) {}

bool PayManager::callPass(const QString&) { return false; }

bool PayManager::isWaitingForPass() { return false; }

bool PayManager::callChangePassword(const QString&, const QString&) { return false; }

bool PayManager::trialReached() { return false; }

void PayManager::callKYCStatus() {}

void PayManager::submitTrialData(Answer<const PayRespond*> callback, const TrialAnswers&) { callback(nullptr); }

void PayManager::onTrialDismissed() {}

bool PayManager::callGetCurrencyTransferRate(const QString&, const QString&, double, const QString&, const QString&)
{
    return false;
}

bool PayManager::callGetSendMoneyCommission(double, const QString&, const QString&) { return false; }

bool PayManager::callGetDepositCommission(double, const QString&, const QString&, const QString&) { return false; }

bool PayManager::callGetWithdrawalCommission(double, const QString&, const QString&, const QString&) { return false; }

bool PayManager::callPutDeposit(double, const QString&, const QString&, const QString&, bool) { return false; }

bool PayManager::callPutMyCardDeposit(double, const QString&, const QString&, const QString&, const QString&, bool)
{
    return false;
}

bool PayManager::callInternalTransfer(const QJsonObject&, const QString&) { return false; }

bool PayManager::callExternalTransfer(const QJsonObject&, const QString&) { return false; }

bool PayManager::externalTransferBusy() { return false; }

bool PayManager::callInvoiceTransfer(const QJsonObject&, const QString&) { return false; }

bool PayManager::callMerchTransfer(const QJsonObject&, const QString&) { return false; }

bool PayManager::callPutWithdrwal(const QJsonObject&, const QString&) { return false; }

bool PayManager::checkLuhn(const QString&) { return false; }

bool PayManager::callHistory(const QString&, int, int, const PayHistoryFilter&) { return false; }

bool PayManager::getWaletDetails(const QString&, int, const QString&) { return false; }

bool PayManager::walletDetailsBusy() { return false; }

bool PayManager::getTransactionDetails(const QString&, const QString&, const QString&) { return false; }

bool PayManager::callCreateWallet(const QString&, const QString&, const QString&) { return false; }

bool PayManager::callUpdateWalletDetails(const QString&, const QString&, const QString&) { return false; }

bool PayManager::callPostAccountSettings(const QString&, int, int, int) { return false; }

const std::shared_ptr<PayCards>& PayManager::cachedCardsData()
{
    static const std::shared_ptr<PayCards> none;
    return none;
}

void PayManager::updateCardDataInsideCachedCards(const std::shared_ptr<PayRecord>&) {}

bool PayManager::callGetCards(const QString&, bool) { return false; }

bool PayManager::callGetCardsActivate(const QString&, const QString&) { return false; }

bool PayManager::callGetCardDetails(const QString&, const QString&) { return false; }

bool PayManager::callGetCardInfo(const QString&, const QJsonObject&, const QString&) { return false; }

bool PayManager::callGetCardCommission(const QString&, const QString&, const QString&) { return false; }

bool PayManager::callIssueNewCard(const QString&, const QString&, const QString&, const QString&) { return false; }

bool PayManager::callActivateCard(const QString&, const QString&, const QString&) { return false; }

bool PayManager::callCardBlock(const QString&, const QString&) { return false; }

bool PayManager::callCardUnblock(const QString&, const QString&) { return false; }

const std::shared_ptr<PayCards>& PayManager::cachedCardsDataMyCard()
{
    static const std::shared_ptr<PayCards> none;
    return none;
}

bool PayManager::callGetMoneyCards(const QString&) { return false; }

const QString& PayManager::path_add_new_card()
{
    static const QString none;
    return none;
}

bool PayManager::callPutMoneyCards(const QString&) { return false; }

bool PayManager::callVerifyMyCardCards(const QString&, const QString&, const QString&, const QString&) { return false; }

bool PayManager::callPostMoneyCards(const QString&, const QString&, const QString&, const QString&) { return false; }

bool PayManager::callDeleteMoneyCards(const QString&, const QString&) { return false; }
