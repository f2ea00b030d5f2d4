#pragma once

#include "platform/Object.h"

#include <QString>

// A protection that the user asks for.
class PaidBanProtectionRequestData : public Object {
public:
    PaidBanProtectionRequestData(const QString& userUID, qint32 days)
        : userUID(userUID)
        , days(days)
    {
    }
    const QString userUID;
    const qint32 days;
};
