#pragma once

#include "platform/Object.h"

#include <QString>

// Protects a user against paid bans.
class PaidBanProtectionData : public Object {
public:
    double canceled = 0; // its end, Unix seconds
    qint32 id = 0;
    QString payer_uid {};
};
