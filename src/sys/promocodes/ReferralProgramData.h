#pragma once

#include "sys/promocodes/ReferralProgramInviteData.h"

#include <vector>

// The user's own code and whom he has brought to the app with it.
struct ReferralProgramData {
    QString code = QStringLiteral("--- ---");
    bool loaded = false; // by the server in this session; the device keeps what it told last
    double money = 0; // earned, in euros
    int totalCompleted = 0;
    int totalInvites = 0;
    qint64 lastLoadTime = 0; // 0: there is nothing yet
    std::vector<std::shared_ptr<ReferralProgramInviteData>> invites {}; // the latest first
};
