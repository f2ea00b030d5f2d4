#include "sys/businessListManager/BusinessListManager.h"

#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/php/PHP.h"
#include "sys/ws/WS.h"

#include <algorithm>

namespace {
constinit OfSession<std::shared_ptr<CompanyVO>> held;

void load()
{
    if (Auth::companyID().isEmpty() || held())
        return;
    PHP::company_get([](const PHPRespond& respond) {
        if (!respond.error && respond.data.isObject())
            held() = make<CompanyVO>(respond.data.toObject());
    });
}
}

void BusinessListManager::init() { WS::S_CONNECTED.add(&load); }

std::shared_ptr<CompanyVO> BusinessListManager::company() { return held(); }

QString BusinessListManager::getNamesOfEntryPointsAsString(const std::vector<int>& ids)
{
    if (!held())
        return {};
    QStringList names;
    for (const auto& point : held()->entryPoints)
        if (std::find(ids.begin(), ids.end(), point->id) != ids.end())
            names += point->shortName.toUpper();
    return names.isEmpty() ? "" : names.join(", ");
}
