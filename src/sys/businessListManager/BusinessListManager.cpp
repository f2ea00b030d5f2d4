#include "sys/businessListManager/BusinessListManager.h"

#include "sys/auth/Auth.h"
#include "sys/php/PHP.h"
#include "sys/ws/WS.h"

#include <algorithm>

namespace {
std::shared_ptr<CompanyVO>& held()
{
    static auto& company = *new std::shared_ptr<CompanyVO>;
    return company;
}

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

void BusinessListManager::init()
{
    WS::S_CONNECTED.add(&load);
    Auth::S_NEED_AUTHORIZATION.add(+[] { held() = nullptr; });
}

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
