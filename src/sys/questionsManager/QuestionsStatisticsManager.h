#pragma once

#include "sys/signals/Signal.h"

#include <QString>

class QuestionsStatVO;

// The statistics of the question service: first as the device has stored them, then as the server counts.
class QuestionsStatisticsManager {
public:
    using Statistics = std::shared_ptr<QuestionsStatVO>;

    // Never null. Loads them while they have no hash, and with `needUpdate` again; not at all with `dontLoad`.
    static Statistics getMyStat(bool dontLoad = false, bool needUpdate = false);
    static Statistics getUserStat(const QString& userUID, bool dontLoad = false, bool needUpdate = false);

    // Also when a request has ended without news.
    static inline constinit Signal<> S_MY_STAT {"QuestionsStatisticsManager.S_MY_STAT"};
    static inline constinit Signal<QString> S_USER_STAT {"QuestionsStatisticsManager.S_USER_STAT"}; // his uid
};
