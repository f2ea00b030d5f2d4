#pragma once

#include "platform/Object.h"

#include <QString>

// A ban that the user asks for.
class PaidBanRequestData : public Object {
public:
    PaidBanRequestData(const QString& userUID, qint32 days, qint32 reason, bool incognito)
        : userUID(userUID)
        , days(days)
        , reason(reason)
        , incognito(incognito)
    {
    }
    const QString userUID;
    const qint32 days;
    const qint32 reason; // of PaidBanReasons
    const bool incognito;
};
