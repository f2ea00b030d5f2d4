/*
 * Loads two lists of bans, those the signed-in user has paid for and the top list, and keeps them
 * for the session. Both take the same path: loadUnlessFresh() sets off a FreshRequest, start()
 * hands out the stored copy if the list is not known yet, and askServer() then fetches, stores and
 * hands out the new one. The `take` function of the source turns the JSON into records, fills the
 * session's list and signals it. A purchase drops the first list through dropMyBans().
 */
#include "data/SectionTitle.h"
#include "data/paidBan/dataParser/PaidBanParser.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"
#include "sys/store/Store.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBanParts.h"
#include "utils/Convert.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
// A list of the server: the stored copy comes first, and the server is not asked again too soon.
struct BanSource {
    const char* key;
    void (*ask)(PHP::Reply);
    // In milliseconds: 180'000 is three minutes, 600'000 is ten.
    qint64 interval;
    void (*take)(const QJsonArray& bans);

    struct State {
        std::optional<FreshRequest> request {}; // made with the first load
        bool isKnown = false; // perhaps empty
        // Stays 0 until the server has answered. The stored copy does not set it, so that copy is
        // shown but does not count as fresh.
        qint64 loadedAt = 0;
    };
    OfSession<State> state {};

    bool isLoading() { return state().request && state().request->isUnderWay(); }
    bool isFresh()
    {
        return state().isKnown && state().loadedAt != 0 && Clock::unixMilliseconds() - state().loadedAt <= interval;
    }
};

constinit OfSession<std::shared_ptr<const PaidBan::Bans>> myBans;
constinit OfSession<std::vector<std::shared_ptr<Object>>> topBans;

// Entries that the parser gives no record for are skipped, so the result may be shorter than the
// source.
PaidBan::Bans parsed(const QJsonArray& source)
{
    PaidBan::Bans bans;
    for (const QJsonValue& each : source)
        if (const auto ban = PaidBanParser::parse(each)) {
            ban->setUser(UsersManager::getUserByBanObject(*ban));
            bans.push_back(ban);
        }
    return bans;
}

void takeMine(const QJsonArray& source)
{
    // A new vector for each answer: whoever still holds the previous list keeps it unchanged.
    myBans() = std::make_shared<const PaidBan::Bans>(parsed(source));
    PaidBan::S_BANS_LIST.invoke(myBans());
}

void addSection(const QString& title, const PaidBan::Bans& bans)
{
    if (bans.empty())
        return;
    topBans().push_back(make<SectionTitle>(title));
    topBans().insert(topBans().end(), bans.begin(), bans.end());
}

void takeTop(const QJsonArray& source)
{
    PaidBan::Bans active;
    PaidBan::Bans over;
    for (const auto& ban : parsed(source)) {
        (ban->isExpired() ? over : active).push_back(ban);
        // Only fills a gap: a ban that the user already has, perhaps with its full data, is not
        // replaced by the one from the list.
        if (!ban->isExpired() && !ban->user()->banRavloVO())
            ban->user()->setBanRavloVO(ban);
    }
    // Refilled in place. getTopBans() returns a reference to this vector, so its holders see the
    // new content, but their iterators end here.
    topBans().clear();
    addSection(Lang::inJail, active);
    addSection(Lang::jailOver, over);
    PaidBan::S_BANS_TOP_LIST.invoke();
}

BanSource mine {Store::VAR_MY_BANS, &PHP::paidBan_getBan, 180'000, &takeMine};
BanSource top {Store::VAR_TOP_BANS, &PHP::paidBan_getTopBans, 600'000, &takeTop};

void askServer(BanSource& source, const FreshRequest::Answered& answered)
{
    source.ask([&source, answered](const PHPRespond& respond) {
        // With an empty `answered` the reply is dropped whole: nothing is stored and no list
        // changes.
        if (!answered)
            return;
        answered(FreshRequest::endOf(respond));
        // Leaves loadedAt as it was, so a lost connection does not hold back the next request for
        // the length of the interval.
        if (respond.isNetworkError())
            return;
        source.state().loadedAt = Clock::unixMilliseconds();
        const QJsonValue bans = respond.error ? QJsonValue() : respond.data["bans"];
        if (!Convert::isList(bans))
            return;
        const QJsonArray list = Convert::toList(bans);
        // Saved as the server sent it, before parsing, so that start() can pass it through the
        // same `take` in a later run.
        Store::save(QLatin1String(source.key), list);
        source.state().isKnown = true;
        source.take(list);
    });
}

void start(BanSource& source, const FreshRequest::Answered& answered)
{
    // The stored copy is read only while nothing is known, or it would be shown over a list that
    // is already there.
    if (source.state().isKnown)
        return askServer(source, answered);
    Store::load(QLatin1String(source.key), inThisSession([&source, answered](const QJsonValue& stored, bool error) {
        if (!error && stored.isArray()) {
            source.state().isKnown = true;
            source.take(stored.toArray());
        }
        askServer(source, answered);
    }));
}

void loadUnlessFresh(BanSource& source)
{
    if (source.isFresh())
        return;
    auto& request = source.state().request;
    if (!request)
        request.emplace([&source](const FreshRequest::Answered& answered) { start(source, answered); });
    request->renew();
}
}

void PaidBan::getBans()
{
    if (myBans())
        S_BANS_LIST.invoke(myBans());
    loadUnlessFresh(mine);
}

const std::vector<std::shared_ptr<Object>>& PaidBan::getTopBans()
{
    getConfig();
    loadUnlessFresh(top);
    return topBans();
}

void PaidBanParts::dropMyBans()
{
    // Clearing isKnown is enough to make isFresh() fail, whatever loadedAt says.
    myBans() = nullptr;
    mine.state().isKnown = false;
    if (!mine.isLoading())
        return;
    // The answer may know nothing of the purchase.
    mine.state().request->expire();
    mine.state().request->renew();
}

void PaidBanParts::tellNewPrices()
{
    // A list that is still loading is signalled by its own `take` when it comes.
    if (!top.isLoading())
        PaidBan::S_BANS_TOP_LIST.invoke();
    if (!mine.isLoading())
        PaidBan::S_BANS_LIST.invoke(nullptr);
}
