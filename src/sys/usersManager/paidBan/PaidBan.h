#pragma once

#include "sys/signals/Signal.h"

#include <vector>

class PaidBanConfig;
class PaidBanProtectionRequestData;
class PaidBanRequestData;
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

    // --- Prices ---
    enum Purchase { BUY_BAN = 1, BUY_PROTECTION = 2, BUY_UNBAN = 3 };
    // Null until they are loaded, which it begins: S_UPDATED tells whether that went well.
    static const std::shared_ptr<PaidBanConfig>& getConfig();
    static double getBanCost(const UserBanRavloVO& ban, Purchase purchase); // for all its days
    static QString getCurrency(Purchase purchase);
    static inline constinit Signal<bool> S_UPDATED {"PaidBan.S_UPDATED"};

    // --- Purchases (PaidBanPurchases.cpp), one after the other. The wallet is the number of the account that pays ---
    static void processBan(const PaidBanRequestData& request, const QString& requestId, const QString& wallet);
    static void processUnban(const std::shared_ptr<UserBanRavloVO>& ban, const QString& wallet);
    static void processAddProtection(const PaidBanProtectionRequestData& request, const QString& wallet);
    struct PurchaseEnd {
        bool success = false;
        QString requestId {}; // of a ban; otherwise the user's uid
        QString message {}; // may be empty
        bool mayTryAgain = true; // nothing was paid. Otherwise the user has been told
    };
    // Whoever waits for the end of a purchase names it, and tells of it. Of all others the user hears from here.
    static void setAwaited(Purchase purchase, const QString& requestId); // "" = he has stopped
    using PurchaseSignal = Signal<PurchaseEnd>;
    static inline constinit PurchaseSignal S_BAN_SET_RESPONSE {"PaidBan.S_BAN_SET_RESPONSE"};
    static inline constinit PurchaseSignal S_ADD_PROTECTOION_RESPONSE {"PaidBan.S_ADD_PROTECTOION_RESPONSE"};
    static inline constinit PurchaseSignal S_BAN_REMOVE_RESPONSE {"PaidBan.S_BAN_REMOVE_RESPONSE"};

    // --- Who is in jail ---
    // The full record comes later, with S_USER_BAN_UPDATED. Each is asked for once.
    static void getBanFullData(double banId);
    // The server has said so: tells the signed-in user if it concerns him.
    static void addBanToUser(const std::shared_ptr<UserBanRavloVO>& ban);
    static void removeBanFromUser(const UserBanRavloVO& ban);

    static inline constinit Signal<QString> S_USER_BAN_UPDATED {"PaidBan.S_USER_BAN_UPDATED"}; // the user's uid
    static inline constinit Signal<std::shared_ptr<UserBanRavloVO>> S_SHOW_BAN_NOTIFICATION {
        "PaidBan.S_SHOW_BAN_NOTIFICATION"};

    // --- Lists: PaidBanLists.cpp ---
    using Bans = std::vector<std::shared_ptr<UserBanRavloVO>>;
    // Those that the signed-in user has paid for come with S_BANS_LIST, perhaps twice and perhaps within the call.
    static void getBans();
    static inline constinit Signal<std::shared_ptr<const Bans>> S_BANS_LIST {
        "PaidBan.S_BANS_LIST"}; // null = only the prices are new
    // Everybody's, under section titles. Newer ones are announced by S_BANS_TOP_LIST.
    static const std::vector<std::shared_ptr<Object>>& getTopBans();
    static inline constinit Signal<> S_BANS_TOP_LIST {"PaidBan.S_BANS_TOP_LIST"};
};
