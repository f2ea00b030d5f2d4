#pragma once

#include <QtGlobal>

// What somebody finds at the bank, by the last digits of his phone number, so that every screen can be seen full,
// empty and failing.
struct Lot {
    enum class Account {
        Full,
        None,
        Bare, // neither wallets nor operations, cards and limits
        Fresh, // one empty wallet
        Limited, // its trial limit is reached until the questionnaire is given
        OldPassword, // must be changed
        Blocked,
        NotApproved,
    };

    Account europe = Account::Full;
    Account swiss = Account::Full;
    bool identification = false; // the bank wants to see him by video

    static Lot of(qint64 phone);
};
