#pragma once

#include "sys/signals/Signal.h"

class UserBanRavloVO;
class UserVO;

// Users pay to put others in jail, to free themselves and to be protected.
class PaidBan {
public:
    static void init();
    static void disable(); // for the rest of the run
    static bool isAvaliable();

    // Popups and screens
    static void paidBanUser(const std::shared_ptr<UserVO>& user);
    static void paidUnbanUser(const std::shared_ptr<UserVO>& user); // buys him out
    static void buyProtection(); // for the signed-in user
    static void showProtection(const std::shared_ptr<UserVO>& user);
    static void showMyBans();

    // The full record comes later, with S_USER_BAN_UPDATED. Each is asked for once.
    static void getBanFullData(double banId);
    // Ends what is over.
    static void checkBanStatus(const std::shared_ptr<UserBanRavloVO>& ban);
    static void checkProtectionStatus(const std::shared_ptr<UserVO>& user);

    static inline constinit Signal<QString> S_USER_BAN_UPDATED {"PaidBan.S_USER_BAN_UPDATED"}; // the user's uid
    static inline constinit Signal<std::shared_ptr<UserBanRavloVO>> S_SHOW_BAN_NOTIFICATION {
        "PaidBan.S_SHOW_BAN_NOTIFICATION"};
};
