#pragma once

#include "sys/payments/PayServerConfig.h"
#include "sys/signals/Signal.h"

#include <QJsonValue>

struct PayRequest;

// The two payments servers: which one is current, and on which the user has an account. Each app login asks for the
// app's configuration, hands it out to whom it concerns, and checks both.
class PayAPIManager {
public:
    static constexpr const char* SWISS_API_NAME = "api_swiss";
    static constexpr const char* EUROPE_API_NAME = "api_europe";

    static void init();

    // --- The app's configuration ---
    static void callLoadConfig();
    static bool configSeted();
    static inline constinit Signal<> S_CONFIG_READY {"PayAPIManager.S_CONFIG_READY"};

    // --- Which server ---
    static void selectMainAPI(); // unless it is current
    static void selectAPIOf(const QString& url); // likewise
    static QString nameOf(const QString& url);
    static void selectSwissAPI();
    static void selectEuropeAPI();
    static QString getMainAPI();
    static QString getCurrentAPI(); // "" before the first choice
    static bool isCurrentlySwiss();
    static const PayServerConfig& swissConfig();
    static const PayServerConfig& europeConfig();

    // The user's own choice, on the payments screens.
    static QString selectedAPI;
    static bool needSelectAPI; // he has to choose before he sees an account
    static QString keptAPI; // for all visits; "" = he chooses at each
    static QString accountAPI; // whose account he has left last; "" = none
    // Who comes back to a page of an account finds it at its bank, though he has paid at the main one since.
    static void returnToAccount();

    // --- Accounts ---
    // Both servers, or without force only what was not checked yet: then the signals may come within the call.
    static void checkAPIS(bool forceCheck = false);
    static inline constinit Signal<> S_SWISS_API_CHECKED {"PayAPIManager.S_SWISS_API_CHECKED"};
    static inline constinit Signal<> S_EUROPE_API_CHECKED {"PayAPIManager.S_EUROPE_API_CHECKED"};
    static inline constinit Signal<> S_MAIN_API_CHECKED {"PayAPIManager.S_MAIN_API_CHECKED"};

    static bool isSwissApiChecked();
    static bool isEuropeApiChecked();
    static bool mainAPIAccountExistanceChecked();
    static bool hasSwissAccount(); // as the last good check said
    static bool hasEuropeAccount();
    static bool hasMainAPIAccount();
    static bool hasSwissAccountLocal(); // found on this device, perhaps in an earlier run
    static bool hasErrorGettingSwissAPI();
    static bool hasErrorGettingEuropeAPI();
    static bool hasErrorGettingMainAPI();
    static bool hasSwissTimestampError(); // the phone's clock is wrong
    static bool hasEuropeTimestampError();
    // For the payments core: one of the clocks has jumped since the check. The refused request goes out once more.
    static void correctClock(PayRequest refused);

    // Opens the page on which an account is opened, in the browser.
    static void openSwissQEN();
    static void openEuropeQEN();
    static void openQENLink(); // of the current server
};
