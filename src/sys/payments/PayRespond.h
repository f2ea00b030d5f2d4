#pragma once

#include <QByteArray>
#include <QJsonObject>
#include <QString>

class PayRespond;

// A plain function: a refused request goes out again with the same one.
using PayHandler = void (*)(const PayRespond&);

// What a server may want before it does what was asked for.
enum class PayNeeds {
    Nothing,
    Login,
    Password,
    Questionnaire, // for an account that is not verified yet
};

// A request to a payments server, as it can be sent again unchanged.
struct PayRequest {
    QString url {}; // without the fields of a GET
    QByteArray method = "POST";
    QJsonObject data {};
    PayHandler callBack = nullptr;
    QString callID {}; // stays inside the app
    QString item {}; // the id of what it is about, where the address names one
    QString title {}; // of the change that it makes, for the user; the core tells him when it was not made
    PayNeeds repeatedAfter = PayNeeds::Nothing; // it was refused for this, and goes out again
    int loginsBefore = 0; // in this run, when it was sent
    int passwordsBefore = 0;
    bool mayFollowClock = false; // when it is refused for the phone's clock, that is corrected and it goes out again
    bool isQuiet = false; // the app asks on its own account: a failure is no news for the user
    bool isFromPayments = false; // a payments screen was on show: the core tells what became of it

    // Sent twice, it would be done twice.
    bool changesSomething() const { return method != "GET"; }
};

// The outcome of one request.
class PayRespond {
public:
    static constexpr int ERROR_CODE_NETWORK = -2; // no connection, or no answer
    static constexpr int ERROR_SERVER_NOT_RESPONDING = 0;
    static constexpr int ERROR_EXPIRED_TIMESTAMP = 1020;
    static constexpr int ERROR_CODE_SESSION_INVALID = 2000;
    static constexpr int ERROR_NEED_PASSWORD = 2010;
    static constexpr int ERROR_NEED_PASSWORD_CHANGE = 2011;
    static constexpr int ERROR_CODE_TOO_MANY_WRONG_PASSWORD_ENTERED = 2012;
    static constexpr int ERROR_CODE_ACCOUNT_IS_BLOCKED = 2015;
    static constexpr int ERROR_NOT_APPROVED_ACCOUNT = 2020;
    static constexpr int ERROR_TRIAL_LIMIT_REACHED = 3010; // of an account that is not verified yet
    static constexpr int ERROR_NO_ACCOUNT = 3201;
    static constexpr int ERROR_PASSWORD_INVALID = 3202;
    static constexpr int ERROR_ONE_CLICK_AMOUNT = 3408; // more than may be paid without the password at once
    static constexpr int ERROR_ONE_CLICK_DAILY = 3409; // or in a day
    static constexpr int ERROR_NO_CARDS = 3801;

    bool error = false;
    QString errorMsg {}; // for the user
    int errorCode = -1; // -1 = none
    QJsonValue data {}; // any JSON value; null when there is none
    PayRequest savedRequestData {};
    bool hasNoAnswer = false; // it was sent, and no answer came

    quint64 loader = 0; // its number
    void dispose(); // empties the reply and ends its loader

    const QString& callID() const { return savedRequestData.callID; }

    bool hasAuthorizationError() const;
    bool isClosedToUser() const; // blocked, not approved, or the password must be changed
    bool hasNetworkError() const { return errorCode == ERROR_CODE_NETWORK; }
    bool hasServerRespondError() const { return errorCode == ERROR_SERVER_NOT_RESPONDING; }
    bool hasTrialVersionError() const { return errorCode == ERROR_TRIAL_LIMIT_REACHED; }

    PayNeeds needs() const;
    // The server wants something done first. That is not the end of the request: see PayManager::S_GIVEN_UP. Only when
    // it wants the same thing again is the refusal an error like any other.
    bool isRefusal() const;
};
