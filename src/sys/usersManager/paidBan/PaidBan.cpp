/*
 * Keeps the bans on the users' records in step with the server and opens the popups in which they
 * are bought. A live event brings a short record, which putOn() places on the user; takeOff()
 * removes a ban and remembers its id for the session, so that a late profile cannot bring it back.
 * Full records are asked for by id, and an id stays in `pending` until its answer comes or the ban
 * ends. Prices are loaded on first need and outlive the session.
 */
#include "sys/usersManager/paidBan/PaidBan.h"

#include "MobileGui.h"
#include "data/paidBan/config/PaidBanConfig.h"
#include "data/paidBan/dataParser/PaidBanConfigParser.h"
#include "data/paidBan/dataParser/PaidBanParser.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/payments/SentPayments.h"
#include "sys/php/PHP.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/store/retryIfLost.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBanNotification.h"
#include "sys/usersManager/paidBan/PaidBanParts.h"
#include "sys/usersManager/paidBan/PaidBanRegistrations.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "utils/Amounts.h"
#include "utils/Convert.h"
#include "vo/screen/PaidBanScreenData.h"
#include "vo/screen/TitledScreenData.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <QSet>

#include <cmath>

namespace {
using Ban = std::shared_ptr<UserBanRavloVO>;

constexpr QLatin1String boughtOut("buyout");

struct PaidBanState {
    bool asksPrices = false;
    QSet<int> pending {}; // bans whose full records were asked for
    std::shared_ptr<PaidBanNotification> notices = make<PaidBanNotification>();
};

constinit OfSession<PaidBanState> state;
constinit OfSession<QSet<int>> takenOff; // by id

// The same for every user
bool isOffered = true;

// Never deleted, so it is not subject to the order of destruction at exit. It lies outside the
// session's state and therefore survives a new sign-in.
std::shared_ptr<PaidBanConfig>& prices()
{
    static auto* one = new std::shared_ptr<PaidBanConfig>;
    return *one;
}

// --- Prices ---

void onPrices(const PHPRespond& respond)
{
    // Cleared whatever the answer is, so that after a failure the next getConfig() may ask again.
    state().asksPrices = false;
    const bool hasData = !respond.error && Convert::isPresent(respond.data);
    const auto loaded = hasData ? PaidBanConfigParser::parse(respond.data) : nullptr;
    // A failed load keeps the prices that are there; S_UPDATED then carries false.
    if (loaded)
        prices() = loaded;
    PaidBanParts::tellNewPrices();
    PaidBan::S_UPDATED.invoke(loaded != nullptr);
}

PaidBanCost costOf(PaidBan::Purchase purchase, bool incognito)
{
    // Callers must have checked that there are prices.
    const PaidBanConfig& config = *prices();
    if (purchase == PaidBan::BUY_PROTECTION)
        return config.protect;
    if (purchase == PaidBan::BUY_UNBAN)
        return config.remove;
    // Being incognito matters only for putting a ban on, not for protection or for lifting one.
    return incognito ? config.setAsAnon : config.setCost;
}

// --- Full records ---

void askForBan(int id);

void onFullBan(int id, const PHPRespond& respond)
{
    // The ban may end while the retry waits, and then there is nothing left to ask for.
    const auto askAgain = [id] {
        if (state().pending.contains(id))
            askForBan(id);
    };
    // Without a connection the next one asks again.
    if (retryIfLost(respond, askAgain) || respond.isNetworkError())
        return;
    if (!state().pending.remove(id)) // it has ended meanwhile
        return;
    // The id has left `pending` by now, so after a bad answer getBanFullData() can ask for it
    // again.
    const Ban ban = !respond.error && respond.data.isObject() ? PaidBanParser::parse(respond.data) : nullptr;
    if (!ban)
        return;
    ban->fullData = true;
    // The answer may tell that the ban is already over; it must then be removed instead of put on.
    if (ban->status == boughtOut) {
        PaidBanParts::takeOff(*ban);
    } else {
        state().notices->onFullBan(ban);
        PaidBanParts::putOn(ban);
    }
    // Told here in any case: takeOff() is silent when the user does not hold this ban, and putOn()
    // when there is no record of him.
    PaidBan::S_USER_BAN_UPDATED.invoke(ban->user_uid);
}

void askForBan(int id)
{
    PHP::getFullBanData([id](const PHPRespond& respond) { onFullBan(id, respond); }, id);
}

void onConnectionChanged()
{
    // Serves both the network's and the socket's signal, so it may run with one of the two still
    // down. Prices and pending bans are only asked for within a session.
    if (!NetworkManager::isConnected() || !Auth::hasSession())
        return;
    PaidBan::getConfig();
    // A copy, since answers take ids out of the set.
    const auto pending = state().pending;
    for (const int id : pending)
        askForBan(id);
}

// --- Live events ---

void onBanned(const QJsonObject& event)
{
    // An incognito payer may be left out.
    const Ban ban = event.isEmpty() ? nullptr
                                    : PaidBanParser::parse(QJsonObject {
                                        {"id", Convert::toNumber(event["id"])},
                                        {"user_uid", event["user"]},
                                        {"payer_uid", Convert::orNull(Convert::toText(event["payer"]))},
                                        {"canceled", Convert::toNumber(event["canceled"]) / 1000},
                                        {"reason", event["reason"]},
                                        {"incognito", event["incognito"]},
                                    });
    if (!ban) {
        ApplicationErrors::add("bad server data");
        return;
    }
    PaidBan::addBanToUser(ban);
    state().notices->newBan(ban);
}

void onUnbanned(const QJsonObject& event)
{
    if (event.isEmpty()) {
        ApplicationErrors::add("bad server data");
        return;
    }
    // Holds just the user and the id, which is all that removing a ban reads.
    const Ban ban = make<UserBanRavloVO>();
    ban->user_uid = Convert::toText(event["user"]);
    ban->id = Convert::toNumber(event["id"]);
    // Makes onFullBan() drop an answer still on its way, which would otherwise put the ban back
    // on.
    state().pending.remove(Convert::toInt(ban->id));
    PaidBan::removeBanFromUser(*ban);
}

// --- Popups ---

void openPopup(const ScreenClass& popup, const std::shared_ptr<UserVO>& user)
{
    const auto data = make<PaidBanScreenData>();
    data->user = user;
    data->protectionData = user->paidPanProtection();
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_DIALOG, popup, data);
}

bool checkUser(const std::shared_ptr<UserVO>& user)
{
    // Whoever calls may have held the record without a use of it, so it can be disposed by now.
    if (user && !user->disposed)
        return true;
    ApplicationErrors::add(user ? "user VO disposed" : "user VO null");
    return false;
}
}

void PaidBan::init()
{
    NetworkManager::S_CONNECTION_CHANGED.add(&onConnectionChanged);
    WS::S_CONNECTED.add(&onConnectionChanged); // the server may have been away while the network stood
    Auth::S_NEED_AUTHORIZATION.add(&PaidBanParts::dropPurchases); // the payments stop next, and each would tell so
    Auth::S_AUTHORIZED.add(&PaidBanRegistrations::load);
    WS::S_CONNECTED.add(&PaidBanRegistrations::resume);
    SentPayments::S_FOUND.add(&PaidBanRegistrations::onFound);
    WSClient::S_PAID_BAN_USER_BANNED.add(&onBanned);
    WSClient::S_PAID_BAN_USER_UNBANNED.add(&onUnbanned);
}

void PaidBan::disable() { isOffered = false; }

bool PaidBan::isAvaliable() { return isOffered; }

void PaidBan::paidBanUser(const std::shared_ptr<UserVO>& user)
{
    if (checkUser(user))
        openPopup(Screens::PaidBanUserPopup, user);
}

void PaidBan::paidUnbanUser(const std::shared_ptr<UserVO>& user)
{
    if (!checkUser(user))
        return;
    if (user->banRavloVO())
        return openPopup(Screens::PaidUnbanUserPopup, user);
    ApplicationErrors::add();
    S_USER_BAN_UPDATED.invoke(user->uid()); // it is over, and who has offered this does not know yet
}

// Nobody tells this phone what was bought on another one.
void PaidBan::buyProtection()
{
    openPopup(Screens::PaidBuyProtectionUserPopup, Auth::myProfile());
    Auth::refresh();
}

void PaidBan::showProtection(const std::shared_ptr<UserVO>& user)
{
    if (user && !user->disposed && user->paidPanProtection())
        return openPopup(Screens::PaidProtectionInfoUserPopup, user);
    ApplicationErrors::add("empty model");
    // The protection is gone or never was, and the signal lets whoever offered this look again.
    if (user)
        S_USER_BAN_UPDATED.invoke(user->uid());
}

void PaidBan::showMyBans()
{
    // Called for its side effect: it starts loading the prices if there are none yet.
    getConfig();
    const auto data = make<TitledScreenData>(Lang::myBans);
    MobileGui::setBackToMainScreen(*data);
    MobileGui::changeMainScreen(Screens::PaidBanUsersListScreen, data);
}

// --- Prices ---

const std::shared_ptr<PaidBanConfig>& PaidBan::getConfig()
{
    // exchange() raises the flag and gives its old value, so only the first call sends a request
    // until onPrices() lowers it. It stands last, so the flag stays down when nothing is to be
    // sent. The result may still be null, and S_UPDATED tells when loading has ended.
    if (!prices() && isOffered && !std::exchange(state().asksPrices, true))
        PHP::loadPaidBanConfig(&onPrices);
    return prices();
}

double PaidBan::getBanCost(const UserBanRavloVO& ban, Purchase purchase)
{
    // The price is for one day: 2.5 for 3 days makes 7.5. It is 0 while there are no prices, and
    // also for a ban whose days are not known yet.
    return prices() ? Amounts::times(costOf(purchase, ban.incognito).value, ban.days) : 0;
}

QString PaidBan::getCurrency(Purchase purchase)
{
    return prices() ? costOf(purchase, false).currency : QStringLiteral("EUR");
}

// --- Who is in jail ---

void PaidBanParts::putOn(const std::shared_ptr<UserBanRavloVO>& ban)
{
    // The start of the time in which freeUnlessBanned() does not let a profile without this ban
    // lift it.
    ban->toldAt = double(Clock::now());
    const bool isOwn = ban->user_uid == Auth::uid();
    // A banned stranger gets a record here, so the ban has somebody to sit on. The signed-in
    // user's record comes from Auth instead.
    if (!isOwn && !ban->user())
        ban->setUser(UsersManager::getUserByBanObject(*ban));
    const auto user = isOwn ? Auth::myProfile() : ban->user();
    if (!user)
        return;
    const auto held = user->banRavloVO();
    // A live event brings no days. If ban 7 is held with 3 days, an event for ban 7 with 0 days
    // would wipe them out, so the held one stays; an event for ban 8 replaces it.
    const bool tellsLess = held && held->id == ban->id && ban->days == 0; // a live event
    if (!tellsLess)
        user->takeBan(ban);
    PaidBan::S_USER_BAN_UPDATED.invoke(ban->user_uid);
}

bool PaidBanParts::wasTakenOff(const UserBanRavloVO& ban) { return takenOff().contains(Convert::toInt(ban.id)); }

void PaidBanParts::takeOff(const UserBanRavloVO& ban)
{
    // Remembered even if the user is unknown or holds another ban, because a profile that still
    // names this one may come later.
    takenOff().insert(Convert::toInt(ban.id));
    const QString uid = ban.user_uid;
    const auto user = uid == Auth::uid() ? Auth::myProfile() : UsersManager::getFullUserData(uid);
    const auto held = user ? user->banRavloVO() : nullptr;
    // The end of ban 7 must not free a user who is already under ban 8.
    if (!held || held->id != ban.id)
        return;
    user->setBanRavloVO(nullptr);
    PaidBan::S_USER_BAN_UPDATED.invoke(uid);
}

void PaidBan::addBanToUser(const std::shared_ptr<UserBanRavloVO>& ban)
{
    // The toast belongs to live events; onFullBan() calls putOn() directly and so shows none.
    if (ban->user_uid == Auth::uid())
        ToastMessage::display(Lang::youWereBanned);
    PaidBanParts::putOn(ban);
}

void PaidBan::removeBanFromUser(const UserBanRavloVO& ban)
{
    if (ban.user_uid == Auth::uid())
        ToastMessage::display(Lang::youWereUnbanned);
    PaidBanParts::takeOff(ban);
}

void PaidBan::getBanFullData(double banId)
{
    // NaN has no place among the integer ids of `pending`.
    if (std::isnan(banId))
        return;
    const int id = Convert::toInt(banId);
    if (state().pending.contains(id))
        return;
    // Has to come before the request, since onFullBan() takes a missing id for a ban that has
    // ended.
    state().pending.insert(id);
    askForBan(id);
}
