#pragma once

#include "langs/LangText.h"
#include "platform/Object.h"

#include <vector>

class PaidBanReason : public Object {
public:
    PaidBanReason(qint32 id, LangText label)
        : id(id)
        , label(label)
    {
    }
    const qint32 id;
    const LangText label;
};

// Why one user may have another banned.
class PaidBanReasons {
public:
    // In the order to show them.
    static const std::vector<std::shared_ptr<PaidBanReason>>& getReasons();
    // The label; null for an unknown reason.
    static QString getReason(qint32 id);
};
