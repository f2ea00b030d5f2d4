/*
 * Loads the user's company when the socket connects and holds it for the session, for others to
 * read it and to turn entry point ids into names. A connect asks only while a company id is known
 * and no company is held, so a later one makes up for a failed load.
 */
#include "sys/businessListManager/BusinessListManager.h"

#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"
#include "sys/ws/WS.h"

#include <algorithm>

namespace {
void load(const FreshRequest::Answered& answered);

struct Held {
    std::shared_ptr<CompanyVO> company {};
    FreshRequest request {&load};
};

constinit OfSession<Held> held;

void load(const FreshRequest::Answered& answered)
{
    // An error or an answer that is no object leaves the company as it was; the request learns of
    // its end either way.
    PHP::company_get([=](const PHPRespond& respond) {
        if (!respond.error && respond.data.isObject())
            held().company = make<CompanyVO>(respond.data.toObject());
        answered(FreshRequest::endOf(respond));
    });
}

void onConnected()
{
    if (!Auth::companyID().isEmpty() && !held().company)
        held().request.want();
}
}

void BusinessListManager::init() { WS::S_CONNECTED.add(&onConnected); }

std::shared_ptr<CompanyVO> BusinessListManager::company() { return held().company; }

QString BusinessListManager::getNamesOfEntryPointsAsString(const std::vector<int>& ids)
{
    if (!held().company)
        return {};
    QStringList names;
    // The company's order counts, not that of the ids, and unknown ids are skipped: with points 3
    // "Main" and 7 "Payments", the ids {7, 3, 9} give "MAIN, PAYMENTS".
    for (const auto& point : held().company->entryPoints)
        if (std::find(ids.begin(), ids.end(), point->id) != ids.end())
            names += point->shortName.toUpper();
    return names.isEmpty() ? "" : names.join(", ");
}
