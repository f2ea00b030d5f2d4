#pragma once

#include "sys/payments/PayRespond.h"
#include "sys/payments/vo/AccountInfoVO.h"
#include "sys/payments/vo/PayCards.h"
#include "sys/payments/vo/SystemOptionsVO.h"
#include "sys/signals/Signal.h"
#include "type/Screens.h"
#include "type/TypeCC.h"

// Empty = everything.
struct PayHistoryFilter {
    QString status {};
    QString type {};
    QString dateFrom {}; // 2026-01-31
    QString dateTo {};
    QString destination {};
    bool isQuiet = false; // see PayRequest
};

// The payments session, and one operation for everything that the payments server does.
//
// An operation takes a call id (payCallID()) and says whether anything was sent. If so, it ends exactly once for
// its sender: with its reply signal, or with S_GIVEN_UP. When the server wants a login, the password or the
// questionnaire first, the request waits here and goes out again by itself; until its end nobody may send it a
// second time. Use a PayWait, which knows all this.
//
// Signals named ..._RESPOND bring every answer of the server, refusals too (PayRespond::isRefusal()); all other
// reply signals come at the end only. Data is null when there is none.
//
// Call init() when isInitialized() is false, and add listeners after it: a reset drops them.
class PayManager {
public:
    // --- What becomes of a request, by its call id ---
    static inline constinit Signal<QString> S_ANSWERED {"PayManager.S_ANSWERED"}; // right before its reply signal
    static inline constinit Signal<QString> S_GIVEN_UP {"PayManager.S_GIVEN_UP"}; // it was not done
    // A payment that may have been made all the same: no answer came. S_ANSWERED follows.
    static inline constinit Signal<QString> S_UNANSWERED {"PayManager.S_UNANSWERED"};
    static inline constinit Signal<QString> S_SENT_AGAIN {"PayManager.S_SENT_AGAIN"};
    // A change that the user has made, such as of a setting, is on its way or waits for the password.
    static bool isChanging();
    // Its sender no longer wants it: it does not go out again.
    static void giveUp(const QString& callID);

    // --- The session ---
    static void init();
    static bool isInitialized();
    static void callLogin();
    static void callLogout();
    static void reset();

    static bool hasSession();
    static bool isLoggedIn();
    static bool isWaitingForLoggedIn();
    static bool hasPaymentAccount(); // the last login found one
    static bool needRegistration(); // it found none

    static inline constinit Signal<> S_LOGGED_IN {"PayManager.S_LOGGED_IN"}; // a login has ended, good or bad
    static inline constinit Signal<> S_LOGOUT_CALL {"PayManager.S_LOGOUT_CALL"}; // or another server was chosen
    static inline constinit Signal<> S_LOGOUT_RECEIVE {"PayManager.S_LOGOUT_RECEIVE"};
    static inline constinit Signal<> S_RESET {"PayManager.S_RESET"};
    static inline constinit Signal<> S_ACCOUNT_NOT_APPROVED {"PayManager.S_ACCOUNT_NOT_APPROVED"}; // or blocked

    // Whether the user has an account at all: S_ACCOUNT_EXISTS brings an error flag and 1, 0 or -1 (not known),
    // perhaps within the call.
    static void checkUserStatus();
    // The same, but what is known counts for nothing: he may have opened one since.
    static void recheckUserStatus();
    static inline constinit Signal<bool, int> S_ACCOUNT_EXISTS {"PayManager.S_ACCOUNT_EXISTS"};

    // Comes once the app's configuration is there, perhaps within the call.
    static void getConfig(Answer<> ready);

    // --- The account and what the server offers (PayManagerAccount.cpp); null until they are loaded ---
    static const std::shared_ptr<AccountInfoVO>& accountInfo();
    static bool callGetAccountInfo(const QString& callID = {}, bool isQuiet = false);
    static inline constinit Signal<> S_ACCOUNT_RESPOND {"PayManager.S_ACCOUNT_RESPOND"};
    static inline constinit Signal<QString> S_ACCOUNT {"PayManager.S_ACCOUNT"}; // accountInfo() is new

    static const std::shared_ptr<SystemOptionsVO>& systemOptions();
    static bool systemOptionsReady() { return systemOptions() != nullptr; }
    static bool callGetSystemOptions(const QString& callID = {}); // answers within the call when they are there
    static inline constinit Signal<> S_SYSTEM_OPTIONS_READY {"PayManager.S_SYSTEM_OPTIONS_READY"};
    static inline constinit Signal<> S_SYSTEM_OPTIONS_ERROR {"PayManager.S_SYSTEM_OPTIONS_ERROR"};
    static bool isAllowedCurrency(const QString& currency); // for prepaid cards
    static bool OPTION_DISABLE_PREPAID_CARDS();
    static bool OPTION_PREPAID_CARDS_ACTION_DISABLED();
    static bool OPTION_DISABLE_PLASTIC_CARDS_ORDER();

    static bool checkBalance(double amount, const QString& currency, const QString& callID = {});
    static inline constinit Signal<PayRespond> S_BALANCE_CHECKED {"PayManager.S_BALANCE_CHECKED"};

    // --- The server's clock ---
    static bool callGetServerTime();
    static double getTimeDeltaMS();
    static bool hasServerTime();
    static void forgetServerTime();
    // Measured anew: the user may have set his clock since.
    static void correctServerTime(double difference); // seconds
    static inline constinit Signal<bool> S_SERVER_TIME_DELTA_RECEIVED {
        "PayManager.S_SERVER_TIME_DELTA_RECEIVED"}; // error

    // --- The payments area ---
    static bool isInsidePaymentsScreenNow(); // the main screen is one of the payments screens
    static void setInsidePaymentsScreenNow(bool inside);
    static inline constinit Signal<> S_ON_EXIT_PAYMENTS {"PayManager.S_ON_EXIT_PAYMENTS"};

    static const ScreenClass* currentScreen; // the tab on show, one of these
    static constexpr const ScreenClass* SCREEN_HOME = &Screens::PaymentsHomeScreen;
    static constexpr const ScreenClass* SCREEN_DEPOSITE = &Screens::PaymentsDepositeScreen;
    static constexpr const ScreenClass* SCREEN_WITHDRAWAL = &Screens::PaymentsWithdrawalScreen;
    static constexpr const ScreenClass* SCREEN_INTERNAL_TRANSFER = &Screens::PaymentsInternalTransferScreen;
    static constexpr const ScreenClass* SCREEN_HISTORY = &Screens::PaymentsHistoryScreen;
    static constexpr const ScreenClass* SCREEN_CARDS = &Screens::PaymentsCardsScreen;
    static constexpr const ScreenClass* SCREEN_SEND_MONEY = &Screens::PaymentsSendMoneyScreen;

    // An alert of the payments: only while a payments screen is on show.
    static void showAlert(const QString& title, const QString& text, Answer<int> callback = {},
        const QStringList& buttons = {}, bool htmlText = false);

    // --- The payment password (PayManagerPassword.cpp). PayPassPrompt asks for it and tells how that ended ---
    static bool callPass(const QString& password);
    static bool isWaitingForPass(); // it is being checked
    static inline constinit Signal<> S_NEED_AUTHORIZATION {"PayManager.S_NEED_AUTHORIZATION"};
    static inline constinit Signal<PayRespond> S_PASS_RESPONDED {"PayManager.S_PASS_RESPONDED"};
    static inline constinit Signal<> S_PASS_AUTHORIZE_SUCESS {
        "PayManager.S_PASS_AUTHORIZE_SUCESS"}; // before what waited for it goes out again

    static bool callChangePassword(const QString& current, const QString& next, const QString& callID = {});
    static inline constinit Signal<> S_NEED_PASS_CHANGE {"PayManager.S_NEED_PASS_CHANGE"};
    static inline constinit Signal<PayRespond> S_PASS_CHANGE_RESPOND {"PayManager.S_PASS_CHANGE_RESPOND"};
    static inline constinit Signal<> S_PASS_CHANGED {"PayManager.S_PASS_CHANGED"};

    // --- The limit of an account that is not verified yet, and the questionnaire that lifts it ---
    static bool trialReached();
    static void callKYCStatus(); // once an hour at most; ends in S_LIMIT_FOUND, if at all
    // Nobody waits for the questionnaire: who shows the payments opens it when the user is busy with nothing else.
    static inline constinit Signal<> S_LIMIT_FOUND {"PayManager.S_LIMIT_FOUND"};
    static void openQuestionnaire();
    static inline constinit Signal<> S_TRIAL_REACHED {"PayManager.S_TRIAL_REACHED"};
    static inline constinit Signal<> S_TRIAL_RESETED {"PayManager.S_TRIAL_RESETED"};
    struct TrialAnswers {
        QString make_transfers_number {};
        QString make_transfers_amount {};
        QString make_payments_number {};
        QString make_payments_amount {};
        QString receive_payments_number {};
        QString receive_payments_amount {};
        QString form_html {}; // the whole form, to read
    };
    // The final reply; null without a connection, or when the request was given up.
    static void submitTrialData(Answer<const PayRespond*> callback, const TrialAnswers& answers);
    // The questionnaire was left: what waited for it is given up.
    static void onTrialDismissed();

    // --- Money (PayManagerMoney.cpp). Amounts go out as numbers, or as typed in the records of the forms ---
    static bool callGetCurrencyTransferRate(
        const QString& from, const QString& to, double amount, const QString& currency, const QString& callID = {});
    static inline constinit Signal<QString, QJsonValue> S_CURRENCY_RATE_RECEIVE {"PayManager.S_CURRENCY_RATE_RECEIVE"};
    static inline constinit Signal<QString> S_CURRENCY_RATE_ERROR {"PayManager.S_CURRENCY_RATE_ERROR"};

    // Commissions are lists of pairs: amount, currency.
    static bool callGetSendMoneyCommission(double amount, const QString& currency, const QString& callID = {});
    static inline constinit Signal<PayRespond> S_SEND_MONEY_COMMISSION_RESPOND {
        "PayManager.S_SEND_MONEY_COMMISSION_RESPOND"};
    static inline constinit Signal<QString, QJsonValue> S_SEND_MONEY_COMMISSION_RECEIVED {
        "PayManager.S_SEND_MONEY_COMMISSION_RECEIVED"};
    static bool callGetDepositCommission(
        double amount, const QString& currency, const QString& type = "DINPAY", const QString& callID = {});
    static inline constinit Signal<QString, QJsonValue> S_DEPOSITE_COMMISSION_RECEIVED {
        "PayManager.S_DEPOSITE_COMMISSION_RECEIVED"};
    static inline constinit Signal<QString> S_DEPOSITE_COMMISSION_RECEIVED_ERROR {
        "PayManager.S_DEPOSITE_COMMISSION_RECEIVED_ERROR"};
    static bool callGetWithdrawalCommission(
        double amount, const QString& currency, const QString& type = TypeCC::WIRE, const QString& callID = {});
    static inline constinit Signal<QString, QJsonValue> S_WITHDRAWAL_COMMISSION_RECEIVED {
        "PayManager.S_WITHDRAWAL_COMMISSION_RECEIVED"};
    static inline constinit Signal<QString> S_WITHDRAWAL_COMMISSION_RECEIVED_ERROR {
        "PayManager.S_WITHDRAWAL_COMMISSION_RECEIVED_ERROR"};

    static bool callPutDeposit(double amount, const QString& currency, const QString& type = TypeCC::WIRE,
        const QString& callID = {}, bool byEmail = false);
    static inline constinit Signal<QJsonValue, QString> S_DEPOSIT_URL_RECEIVED {"PayManager.S_DEPOSIT_URL_RECEIVED"};
    static bool callPutMyCardDeposit(double amount, const QString& currency, const QString& type = TypeCC::CC,
        const QString& cardUid = {}, const QString& callID = {}, bool byEmail = false);
    static inline constinit Signal<QJsonValue, QString> S_DEPOSIT_MY_CARD_URL_RECEIVED {
        "PayManager.S_DEPOSIT_MY_CARD_URL_RECEIVED"};

    // Every field of these records is sent.
    static bool callInternalTransfer(const QJsonObject& record, const QString& callID = {});
    static inline constinit Signal<> S_INTERNAL_TRANSFER_CALL {"PayManager.S_INTERNAL_TRANSFER_CALL"};
    static inline constinit Signal<PayRespond> S_MONEY_TRANSFERED_ERROR {"PayManager.S_MONEY_TRANSFERED_ERROR"};
    static bool callExternalTransfer(const QJsonObject& record, const QString& callID = {});
    static bool externalTransferBusy(); // one of these is not over yet
    static inline constinit Signal<> S_EXTERNAL_TRANSFER_CALL {"PayManager.S_EXTERNAL_TRANSFER_CALL"};
    static inline constinit Signal<PayRespond> S_MONEY_TRANSFER_RESPOND {"PayManager.S_MONEY_TRANSFER_RESPOND"};
    static bool callInvoiceTransfer(const QJsonObject& record, const QString& callID = {});
    static inline constinit Signal<PayRespond> S_INVOICE_TRANSFER_RESPOND {"PayManager.S_INVOICE_TRANSFER_RESPOND"};
    static bool callMerchTransfer(const QJsonObject& record, const QString& callID = {});
    static inline constinit Signal<PayRespond> S_MERCH_TRANSFER_RESPOND {"PayManager.S_MERCH_TRANSFER_RESPOND"};
    // After every transfer that was made, but a merchant's, with its call id.
    static inline constinit Signal<QString> S_MONEY_TRANSFERED {"PayManager.S_MONEY_TRANSFERED"};
    static inline constinit Signal<QString> S_EXTERNAL_TRANSFER_COMPLETE {
        "PayManager.S_EXTERNAL_TRANSFER_COMPLETE"}; // not after an internal one

    // `from`, `type`, `amount`, `currency` and, unless null, `card`.
    static bool callPutWithdrwal(const QJsonObject& record, const QString& callID = {});
    static inline constinit Signal<PayRespond> S_PUT_WITHDRAWAL_RESPOND {"PayManager.S_PUT_WITHDRAWAL_RESPOND"};
    // By its handler: the user sees the page, `url` of the reply, on which he confirms it.
    static void withdrawalPageOpened();

    static bool checkLuhn(const QString& digits);

    // --- Operations and statements (PayManagerMoney.cpp) ---
    static bool callHistory(const QString& callID, int page, int pageSize = 10, const PayHistoryFilter& filter = {});
    static inline constinit Signal<> S_HISTORY_CALL {"PayManager.S_HISTORY_CALL"};
    static inline constinit Signal<QString, QJsonValue> S_HISTORY {
        "PayManager.S_HISTORY"}; // "" and null after an error

    static bool getWaletDetails(const QString& wallet, int page = 1, const QString& callID = {});
    static inline constinit Signal<> S_WALLET_DETAILS_CALL {"PayManager.S_WALLET_DETAILS_CALL"};
    static inline constinit Signal<QString, QJsonValue> S_WALLET_DETAILS {
        "PayManager.S_WALLET_DETAILS"}; // call id, statement

    // With the protection code it completes the transfer; the data is then true.
    static bool getTransactionDetails(const QString& uid, const QString& code = {}, const QString& callID = {});
    static inline constinit Signal<bool> S_TRANSACTION_DETAILS_CALL {
        "PayManager.S_TRANSACTION_DETAILS_CALL"}; // asked for; false = failed
    static inline constinit Signal<QString, QJsonValue> S_TRANSACTION_DETAILS {
        "PayManager.S_TRANSACTION_DETAILS"}; // uid, details

    // --- Wallets and settings (PayManagerWallets.cpp) ---
    static bool callCreateWallet(const QString& currency, const QString& description = {}, const QString& callID = {});
    static inline constinit Signal<> S_WALLET_CREATE_CALL {"PayManager.S_WALLET_CREATE_CALL"};
    static inline constinit Signal<QString, QJsonValue> S_WALLET_CREATE_RECEIVE {"PayManager.S_WALLET_CREATE_RECEIVE"};
    static inline constinit Signal<QString, QString> S_WALLET_CREATE_ERROR {
        "PayManager.S_WALLET_CREATE_ERROR"}; // call id, message
    static bool callUpdateWalletDetails(
        const QString& wallet, const QString& description = {}, const QString& callID = {});

    // One-click payments; -1 leaves a value as it is.
    static bool callPostAccountSettings(
        const QString& callID, int enabled = -1, int limitAmount = -1, int limitDaily = -1);
    static inline constinit Signal<PayRespond> S_ACCOUNT_SETTINGS_CHANGE_RESPOND {
        "PayManager.S_ACCOUNT_SETTINGS_CHANGE_RESPOND"};
    static inline constinit Signal<bool> S_ACCOUNT_SETTINGS_POST {
        "PayManager.S_ACCOUNT_SETTINGS_POST"}; // saved; accountInfo()->setting is as it is now

    // --- Prepaid cards (PayManagerCards.cpp) ---
    static const std::shared_ptr<PayCards>& cachedCardsData(); // null until the next callGetCards()
    static void updateCardDataInsideCachedCards(const std::shared_ptr<PayRecord>& card); // the record with its id
    static bool callGetCards(const QString& callID = {}, bool withExtra = false);
    static inline constinit Signal<QString, std::shared_ptr<PayCards>> S_PPCARDS_RECEIVE {
        "PayManager.S_PPCARDS_RECEIVE"}; // null after an error
    static bool callGetCardsActivate(const QString& type, const QString& callID = {});
    static inline constinit Signal<QString, QJsonValue> S_PPCARDS_ACTIVATE_RECEIVE {
        "PayManager.S_PPCARDS_ACTIVATE_RECEIVE"};
    static bool callGetCardDetails(const QString& cardId, const QString& callID = {});
    static bool callGetCardInfo(const QString& cardId, const QJsonObject& filter = {}, const QString& callID = {});
    static inline constinit Signal<QJsonValue, QString> S_PPCARD_DETAILS_RECEIVE {
        "PayManager.S_PPCARD_DETAILS_RECEIVE"}; // of both
    static bool callGetCardCommission(const QString& currency, const QString& type, const QString& callID = {});
    static inline constinit Signal<QJsonValue, QString> S_PPCARD_COMMISSION_RECEIVE {
        "PayManager.S_PPCARD_COMMISSION_RECEIVE"};
    static bool callIssueNewCard(
        const QString& wallet, const QString& type, const QString& currency, const QString& callID = {});
    // These tell the call id, the reply, and whether it was done; the data is then the card, or the order, as it is
    // now.
    static inline constinit Signal<QString, PayRespond, bool> S_PPCARD_ISSUE_RECEIVE {
        "PayManager.S_PPCARD_ISSUE_RECEIVE"};
    static bool callActivateCard(const QString& cardId, const QString& digits, const QString& callID);
    static inline constinit Signal<QString, PayRespond, bool> S_PPCARD_ACTIVATED {"PayManager.S_PPCARD_ACTIVATED"};
    static bool callCardBlock(const QString& cardId, const QString& callID);
    static inline constinit Signal<QString, PayRespond, bool> S_PPCARD_BLOCKED {"PayManager.S_PPCARD_BLOCKED"};
    static bool callCardUnblock(const QString& cardId, const QString& callID);
    static inline constinit Signal<QString, PayRespond, bool> S_PPCARD_UNBLOCKED {"PayManager.S_PPCARD_UNBLOCKED"};

    // --- The user's own bank cards ---
    static const std::shared_ptr<PayCards>& cachedCardsDataMyCard(); // null until the next callGetMoneyCards()
    static bool callGetMoneyCards(const QString& callID = {});
    static inline constinit Signal<QString, std::shared_ptr<PayCards>> S_MONEY_CARDS_RECEIVE {
        "PayManager.S_MONEY_CARDS_RECEIVE"};
    static const QString& path_add_new_card(); // the page that adds one; "" until callPutMoneyCards() brings it
    static bool callPutMoneyCards(const QString& callID = {});
    static inline constinit Signal<QJsonValue> S_MONEY_CARDS_URL {"PayManager.S_MONEY_CARDS_URL"};
    // The kind is "code" or "amount".
    static bool callVerifyMyCardCards(
        const QString& callID, const QString& cardUid, const QString& value, const QString& kind);
    static inline constinit Signal<QString, PayRespond, bool> S_MYCARD_VERIFIED {"PayManager.S_MYCARD_VERIFIED"};
    static bool callPostMoneyCards(
        const QString& callID, const QString& cardUid, const QString& value, const QString& kind);
    static inline constinit Signal<bool> S_MONEY_CARDS_POST {
        "PayManager.S_MONEY_CARDS_POST"}; // error; then after its alert
    static bool callDeleteMoneyCards(const QString& cardUid, const QString& callID = {});
    static inline constinit Signal<PayRespond> S_MONEY_CARDS_DELETE_RECEIVE {"PayManager.S_MONEY_CARDS_DELETE_RECEIVE"};
};
