#pragma once

#include "sys/signals/Signal.h"

#include <vector>

class CallsHistoryItemVO;

// The log of the user's calls.
class CallsHistoryManager {
public:
    using Calls = std::vector<std::shared_ptr<CallsHistoryItemVO>>;

    static void init();
    static void getCalls(); // ends in S_CALLS
    static Calls getAllCalls();
    static Calls getMissedCalls();
    static void markNewAsSeen();
    static int getMissedNum(); // of those not seen yet
    static int getNewMissedNum(); // the same, without counting again
    static bool callsResponded(); // a list has come in this session, from the device or the server
    // While the log is on the screen, each new connection brings it up to date.
    static void activate();
    static void deactivate();
    static QString convertToPhpStatus(const QString& status); // what the server does not know counts as placed

    static inline constinit Signal<> S_CALLS {"CallsHistoryManager.S_CALLS"};
    static inline constinit Signal<bool> S_CALLS_FINISHED_LOADING {
        "CallsHistoryManager.S_CALLS_FINISHED_LOADING"}; // the server's reply has come; whether it is an error
    static inline constinit Signal<int> S_MISSED_NUM {"CallsHistoryManager.S_MISSED_NUM"};
};
