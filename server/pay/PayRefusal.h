#pragma once

#include <QString>

// The refusal of a payments request: a code that the app knows, and words for the user.
struct PayRefusal {
    enum Code {
        WrongClient = 1001,
        WrongSignature = 1002,
        NoMethod = 1003,
        WrongTime = 1020,
        NoSession = 2000,
        NeedsPassword = 2010,
        OldPassword = 2011,
        TooManyPasswords = 2012,
        Blocked = 2015,
        NotApproved = 2020,
        WrongAmount = 3002,
        NotEnough = 3003,
        NoWallet = 3004,
        NoOrder = 3005,
        Limited = 3010,
        NoAccount = 3201,
        WrongPassword = 3202,
        WeakPassword = 3203,
        UnknownKey = 3204,
        NoOperation = 3300,
        WrongCode = 3301,
        NoFilter = 3302,
        HasWallet = 3401,
        AbovePaymentLimit = 3408,
        AboveDayLimit = 3409,
        NoCards = 3801,
        WrongDigits = 3802,
        NoAnswers = 4401,
        AnsweredBefore = 4402,
        NoOwnCard = 4701,
        NotVerified = 4706,
    };

    int code = 0;
    QString words {};
    bool isExpected = false; // no fault of the app

    PayRefusal(Code code);
    PayRefusal(int code, const QString& words);
};
