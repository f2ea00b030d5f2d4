#pragma once

#include "sys/payments/PayRespond.h"
#include "sys/payments/PayServerConfig.h"

// The payments API: one function for each thing that a payments server does, on the current server unless one is
// named. The handler is called once: without a connection within the call, and never after the app's session has
// ended. False = nothing was sent, and nobody will be called.
//
// Only PayManager sends what changes something: it knows what has to wait for the password. A null text is not sent,
// an empty one is.
class PayServer {
public:
    using Data = QJsonObject;

    // Unchanged, to the server that it went to, but signed anew.
    static bool callAgain(const PayRequest& request);

    // Session and password. A login tells whether the user has an account.
    static QString loginToken(); // the app's session key, as the payments servers take it
    static bool call_loginWithToken(PayHandler callBack, const QString& token);
    static bool call_loginWithTokenAdvanced(PayHandler callBack, const QString& token, const PayServerConfig& server);
    static bool call_logout(PayHandler callBack);
    static bool call_passCheck(PayHandler callBack, const QString& password, const QString& callID);
    static bool call_passChange(
        PayHandler callBack, const QString& current, const QString& next, const QString& callID);

    // Time
    static bool call_getServerTime(PayHandler callBack, const QString& callID);
    static bool call_getServerTimeAdvanced(PayHandler callBack, const PayServerConfig& server, const QString& callID);

    // Account and wallets
    static bool call_getSystemOptions(PayHandler callBack, const QString& callID);
    static bool call_getAccount(PayHandler callBack, const QString& callID = {}, bool isQuiet = false);
    static bool call_getAccountStatement(PayHandler callBack, const QString& wallet, int page, const QString& callID);
    static bool call_postAccountSettings(PayHandler callBack, int enabled, int limitAmount, int limitDaily,
        const QString& callID); // -1 = not sent
    static bool call_putAccountWallet(
        PayHandler callBack, const QString& currency, const QString& description, const QString& callID);
    static bool call_postAccountWallet(
        PayHandler callBack, const QString& wallet, const QString& description, const QString& callID);
    static bool call_getAccountBalancecheck(
        PayHandler callBack, double amount, const QString& currency, const QString& callID);
    static bool call_removeTrial(PayHandler callBack, const Data& answers, const QString& callID);
    static bool call_checkKYC(PayHandler callBack);
    static bool call_getNews(PayHandler callBack);
    static bool call_postNews(PayHandler callBack, const QString& newsId);

    // Prepaid cards
    static bool call_getCards(PayHandler callBack, bool withExtra, const QString& callID);
    static bool call_putAccountCards(PayHandler callBack, const QString& wallet, const QString& type,
        const QString& currency, const QString& callID);
    static bool call_getCardCommission(
        PayHandler callBack, const QString& currency, const QString& type, const QString& callID);
    static bool call_getCardsActivate(PayHandler callBack, const QString& type, const QString& callID);
    static bool call_getCardInfo(PayHandler callBack, const QString& cardId, const Data& filter, const QString& callID);
    static bool call_blockCard(PayHandler callBack, const QString& cardId, const QString& callID);
    static bool call_unblockCard(PayHandler callBack, const QString& cardId, const QString& callID);
    static bool call_activateCard(
        PayHandler callBack, const QString& cardId, const QString& digits, const QString& callID);

    // The user's own bank cards
    static bool call_getMoneyCards(PayHandler callBack, const QString& callID);
    static bool call_putMoneyCards(PayHandler callBack, const QString& callID);
    static bool call_postMoneyCards(PayHandler callBack, const Data& verification, const QString& callID);
    static bool call_deleteMoneyCards(PayHandler callBack, const QString& cardUid, const QString& callID);

    // Money
    static bool call_getMoneyTransferRate(PayHandler callBack, const QString& from, const QString& to, double amount,
        const QString& currency, const QString& callID);
    static bool call_internalTransfer(PayHandler callBack, const Data& transfer, const QString& callID);
    static bool call_getMoneySendCommision(
        PayHandler callBack, double amount, const QString& currency, const QString& callID);
    static bool call_putMoneySendAdvanced(PayHandler callBack, const Data& payment, const QString& callID);
    static bool call_putMoneyMerchant(PayHandler callBack, const Data& payment, const QString& callID);
    static bool call_getMoneyDepositCommission(
        PayHandler callBack, double amount, const QString& currency, const QString& type, const QString& callID);
    static bool call_putMoneyDeposit(PayHandler callBack, const Data& deposit, const QString& callID);
    static bool call_getMoneyWithdrawalCommission(
        PayHandler callBack, double amount, const QString& currency, const QString& type, const QString& callID);
    static bool call_putMoneyWithdrawal(PayHandler callBack, const Data& withdrawal, const QString& callID);
    static bool call_getMoneyHistory(
        PayHandler callBack, const Data& filter, const QString& callID, bool isQuiet = false);
    static bool call_getMoneySpecific(
        PayHandler callBack, const QString& uid, const QString& code, const QString& callID);

    // --- Offered; the app does without them so far ---
    static bool call_loginStepOne(PayHandler callBack, const QString& phone, const QString& password);
    static bool call_loginStepTwo(
        PayHandler callBack, const QString& phone, const QString& password, const QString& code);
    static bool call_forgotStepOne(PayHandler callBack, const QString& phone, const QString& email);
    static bool call_forgotStepTwo(PayHandler callBack, const QString& phone, const QString& email,
        const QString& token, const QString& emailCode);
    // A new account, in three steps. The second and the third bring the token and a code that was sent to the user.
    static bool call_registerStepOne(PayHandler callBack, const QString& firstName, const QString& lastName,
        const QString& phone, const QString& country, const QString& email);
    static bool call_registerStepTwo(PayHandler callBack, const QString& firstName, const QString& lastName,
        const QString& phone, const QString& country, const QString& email, const QString& token,
        const QString& emailCode);
    static bool call_registerStepThree(PayHandler callBack, const QString& firstName, const QString& lastName,
        const QString& phone, const QString& country, const QString& email, const QString& token,
        const QString& smsCode);
    static bool call_getAccountVerification(PayHandler callBack);
    static bool call_getPendingTransfers(PayHandler callBack, const QString& phone, const QString& callID);
    static bool call_getAccountCards(PayHandler callBack);
    static bool call_getAccountCardsSpecific(PayHandler callBack, const QString& cardId);
    static bool call_putMoneyTransfer(PayHandler callBack, const QString& fromWallet, const QString& toWallet,
        double amount, const QString& currency);
    static bool call_putMoneySend(PayHandler callBack, const QString& fromWallet, const QString& to,
        const QString& toType, double amount, const QString& currency, const QString& code, const QString& message,
        const QString& callID); // the code protects it; "" = none
    static bool call_putMoneySendFromUIDToUID(PayHandler callBack, const QString& fromWallet, const QString& fromUID,
        const QString& toUID, double amount, const QString& currency, const QString& message, const QString& callID);
    static bool call_postMoneyHistory(PayHandler callBack, const QString& uid);
};
