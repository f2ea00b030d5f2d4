#pragma once

#include "platform/Object.h"

#include <QString>

#include <vector>

class PaidBanReason : public Object {
public:
    PaidBanReason(qint32 id, const QString& label)
        : id(id)
        , label(label)
    {
    }
    const qint32 id;
    const QString label;
};

// Why one user may have another banned.
class PaidBanReasons {
public:
    // In the order to show them; the same list until the language changes.
    static const std::vector<std::shared_ptr<PaidBanReason>>& getReasons();
    // The label; null for an unknown reason.
    static QString getReason(int id);
};
