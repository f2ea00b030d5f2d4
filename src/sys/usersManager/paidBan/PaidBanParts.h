#pragma once

#include "sys/usersManager/paidBan/PaidBan.h"

// What the files of PaidBan share.
struct PaidBanParts {
    // PaidBan.cpp: without a toast
    static void putOn(const std::shared_ptr<UserBanRavloVO>& ban);
    static void takeOff(const UserBanRavloVO& ban);
    static bool wasTakenOff(const UserBanRavloVO& ban);

    // PaidBanLists.cpp
    static void dropMyBans(); // the next getBans() asks the server
    static void tellNewPrices();

    // PaidBanPurchases.cpp
    static void dropPurchases(); // without a word
    // The server heard of the payment after the purchase had ended.
    static void onRegisteredLate(PaidBan::Purchase purchase, int id, double end);
};
