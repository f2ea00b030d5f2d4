#pragma once

#include "sys/payments/PayManager.h"

#include <QHash>
#include <QSet>

#include <optional>

// What PayManager keeps, and the steps that its replies share. PayManager.cpp holds the session, PayManagerPassword.cpp
// the payment password, PayManagerAccount.cpp the account and its limit, PayManagerMoney.cpp,
// PayManagerWallets.cpp and PayManagerCards.cpp the operations.
struct PayState {
    static PayState& get();

    // Of one server.
    struct Account {
        std::shared_ptr<AccountInfoVO> info {};
        std::shared_ptr<SystemOptionsVO> options {};
    };

    bool initialized = false;
    bool insidePayments = false;

    // Session
    bool loggedIn = false;
    bool waitingForLogin = false;
    int logins = 0; // in this session
    bool hasAccount = false;
    bool needRegistration = false;
    int accountExists = -1; // as far as checkUserStatus() knows
    Account account {};
    QHash<QString, Account> parked {}; // of the servers that are not current, by name

    // Password
    QString passCall {}; // the latest check, while it is under way
    int passwords = 0; // accepted in this session

    // Limit of an account that is not verified yet
    bool trialReached = false;
    bool questionnaireOpen = false;
    qint64 trialAskedAt = 0;
    std::optional<PayRespond> limitFound {}; // by a question of the app's own; the user has not been told
    QString trialCall {};
    Answer<const PayRespond*> trialCallback {};

    // Operations
    QString externalTransfer {}; // the one under way, by its call id
    QSet<QString> changes {}; // that have a title, until their end
    bool isWithdrawalShown = false; // the page on which the user confirms the latest one
    std::shared_ptr<PayCards> cards {};
    std::shared_ptr<PayCards> ownCards {};
    QString addCardPage {};

    // Says whether the request has ended. False = the server wants something first: the core sees to it, and the
    // handler has nothing to do. A request of a payment task waits for the password only, and only while the task runs.
    static bool settle(const PayRespond& respond, bool isOfTask = false);
    // The request is over: answered, or given up.
    void onEnded(const QString& callID, bool givenUp);
    // The error alert of an ended request.
    static void showError(const PayRespond& respond);
    // What became of the user's money. Who ordered it on a payments screen is told wherever he is by now, after the
    // dialog that is open; who did so in a chat hears it from his task.
    static void showOutcome(const PayRequest& request, const QString& title, const QString& text);
    // It was not done, though the user did not give it up himself.
    static void showCancelled(const PayRequest& request);
    // Without a connection the user is told so.
    static bool checkConnection();
    static bool isOfCurrentServer(const PayRespond& respond);
    // The choice covers the payments screen; what the former server wants must not cover the choice.
    static bool isChoosingServer();

    static QString sessionOf(const PayRespond& login); // as it travels
    static void dropSession();
    static void forgetMissingAccount(); // the next question goes to the server
    static void scheduleTokenLogin();
    // A login has ended: what waited for it goes out again or is given up.
    static void onLoginData(const QString& session, bool success);
    void endSession();
    void dropCards();
    // The difference that the next payment will be looked for by, in seconds.
    static void takeServerTime(double difference);
    // After a change that may have been made: balance, wallets and settings tell.
    static void readAccountAgain();

    // Another server becomes current, or this one again.
    void leaveServer(const QString& name);
    void enterServer(const QString& name);
};
