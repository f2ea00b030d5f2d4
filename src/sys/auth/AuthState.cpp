/*
 * Holds the signed-in user's state in one object and keeps it in line with the server. ask()
 * fetches the profile, apply() spreads a reply over the fields, the user records and the
 * listeners, and store() saves it for the next start. Pushes and the user's own changes write into
 * the same fields and raise `changed`, by which ask() recognises an outdated answer. Entry points
 * from the server can lead to an offer of video identification, which waits until no dialog is
 * open.
 */
#include "sys/auth/AuthState.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/CountriesData.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/echo/echo.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/php/PHP.h"
#include "sys/store/retryIfLost.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/fillProfile.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/Json.h"
#include "vo/company/EntryPointVO.h"
#include "vo/users/AvatarUrls.h"

#include <cmath>

namespace {
constexpr int IDENTIFIED = 2; // the status of an entry point that needs no identification any more

constexpr int NOTHING_OFFERED = AuthState::NOTHING_OFFERED;

AuthState& state() { return AuthState::get(); }

// Video identification

void openCompanyChat(int entryPoint)
{
    const auto chat = make<ChatScreenData>();
    chat->type = ChatScreenType::Company;
    chat->pid = entryPoint;
    chat->backScreen = MobileGui::mainScreenClass();
    MobileGui::showChatScreen(chat);
}

void offerIdentification()
{
    // An alert is refused while another dialog is open: the offer waits for its end.
    if (state().offeredEntryPoint == NOTHING_OFFERED || DialogManager::hasOpenedDialog)
        return;
    // Taken out before the alert opens, so that the close of this very dialog does not offer the
    // same entry point again. The callback has its own copy of the id, as the field may hold
    // another by then.
    const int id = std::exchange(state().offeredEntryPoint, NOTHING_OFFERED);
    state().dialogOpened = true;
    PHP::call_statVI("videoIdentificationDialog", QString::number(id));
    DialogManager::alert({
        .title = Lang::videoIdentificationTitle,
        .text = Lang::videoIdentificationDescription,
        .buttons = {Lang::startVideoIdentification.text().toUpper(), Lang::later.text().toUpper()},
        .callback =
            [id](int button) {
                const bool accepted = button == 1;
                PHP::call_statVI(accepted ? "videoIdentificationDialogAccept" : "videoIdentificationDialogReject",
                    QString::number(id));
                if (accepted)
                    openCompanyChat(id);
            },
        .opacity = 0.95,
    });
}

// Does not ask which dialog was closed: an offer held back by another one gets its chance here.
void onDialogClosed()
{
    state().dialogOpened = false;
    // The answer to the closed one may open the next.
    Delayed::frames(1, &offerIdentification);
}

// Rebuilds the entry points from scratch; anything but a list leaves none. Only with `fromServer`
// is the former offer withdrawn and a new one possible.
void applyPhases(const QJsonValue& phases, bool fromServer)
{
    state().phases.clear();
    if (fromServer)
        state().offeredEntryPoint = NOTHING_OFFERED;
    if (!Convert::isList(phases))
        return;
    for (const QJsonValue& phase : Convert::toList(phases)) {
        if (phase.isDouble())
            return;
        const auto entryPoint = make<EntryPointVO>(phase.toObject());
        state().phases.push_back(entryPoint);
        if (entryPoint->vi == 1)
            state().identificationKnown = true;
        // An offer needs an entry point with vi 1 to have been seen, in this list or an earlier
        // one. With the flag still unset, a first entry with vi 0 is passed over, and a second
        // with vi 1 that is not IDENTIFIED is offered.
        if (!fromServer || !state().identificationKnown || entryPoint->status == IDENTIFIED)
            continue;
        if (!state().dialogOpened)
            state().offeredEntryPoint = entryPoint->id;
        return offerIdentification();
    }
}

// Takes the value only when it is there.
template <class Value, class Read> void take(Value& value, const QJsonObject& from, const char* name, Read read)
{
    // A missing name gives Undefined and keeps the old value; a JSON null counts as present and is
    // read.
    const QJsonValue found = from[QLatin1String(name)];
    if (!found.isUndefined())
        value = read(found);
}

void takeProfile(const QJsonObject& profile)
{
    AuthState& own = state();
    own.uid = Convert::toText(profile["uid"]);
    own.login = Convert::toText(profile["username"]);
    own.username = Convert::toText(profile["name"]);
    own.phone = Convert::toInt64(Convert::toNumber(profile["phone"]));
    own.type = Convert::toText(profile["type"]);
    own.companyID = Convert::toText(profile["companyID"]);
    own.orbifynID = Convert::toUint32(profile["orbifynid"]);
    own.showRating = Convert::looseEquals1(profile["showRating"]);
    own.blocked.clear();
    const QJsonArray blocks = Convert::toList(profile["blocks"]);
    for (const QJsonValue& uid : blocks)
        own.blocked.append(Convert::toText(uid));
    take(own.pushAllowed, profile, "pushAllowed", &Convert::truthy);
}

void takeCommunity(const QJsonObject& community)
{
    AuthState& own = state();
    take(own.avatar, community, "avatar", &Convert::asText);
    take(own.largeAvatar, community, "avatar_large", &Convert::asText);
    take(own.firstName, community, "firstname", &Convert::asText);
    take(own.lastName, community, "lastname", &Convert::asText);
    // Also runs over an avatar kept from before, when the community names none.
    own.avatar = AvatarUrls::secured(own.avatar, Config::URL_IMAGE());
}

void refuseProfile()
{
    alertWhenFree({
        .title = Lang::alertAuthorisationError,
        .text = Lang::wrongOrDamagedUser,
        .callback = [] { Auth::clearAuthorization(); },
    });
}

// Tells just the difference: with a, b before and b, c now, a is unblocked, c is blocked and b is
// not mentioned.
void tellWhoIsBlocked(const QStringList& before)
{
    // A copy, so that a listener that blocks or unblocks someone does not disturb the loops.
    const QStringList now = state().blocked;
    for (const QString& uid : before)
        if (!now.contains(uid))
            UsersManager::USER_BLOCK_CHANGED.invoke(uid, UserBlockStatusType::UNBLOCK);
    for (const QString& uid : now)
        if (!before.contains(uid))
            UsersManager::USER_BLOCK_CHANGED.invoke(uid, UserBlockStatusType::BLOCK);
}

// What the server tells

void onPushStatus(bool allowed)
{
    state().pushAllowed = allowed;
    state().keepInStep();
}

void onProfileUpdate(const QJsonObject& update)
{
    // An empty own uid is ruled out first, since an update without userUID reads as empty too and
    // would match.
    if (state().uid.isEmpty() || update["userUID"].toString() != state().uid)
        return;
    const QJsonValue rating = update["payRating"];
    // Null and whatever is not a number leave the setting alone; -1 hides the rating, any other
    // number, 0 included, shows it.
    if (!rating.isNull() && !std::isnan(Convert::toNumber(rating)))
        state().setShowRating(Convert::toNumber(rating) != -1);
    Auth::AUTH_DATA_UPDATED.invoke();
}

void onEntryPointsChanged()
{
    // An answer already under way may lack the new entry points, so it has to count as outdated.
    ++state().changed;
    Auth::updateAfterPhasePush();
}

// On his other phone the user may have changed his name or picture.
void renew() { state().refresh(); }
}

AuthState& AuthState::get()
{
    static auto* state = new AuthState;
    return *state;
}

void AuthState::apply(const QJsonObject& newReply, bool fromServer)
{
    // takeProfile() clears the list, so the old one is copied for the comparison at the end.
    const QStringList blockedBefore = blocked;
    reply = newReply;
    if (const QString given = Convert::asText(reply["authKey"]); !given.isEmpty())
        key = given;
    const QJsonObject profile = reply["profile"].toObject();
    takeProfile(profile);
    applyPhases(profile["phase"], fromServer);
    takeCommunity(profile["orbifyn"].toObject());
    // Made once and then refilled, so that holders of the pointer see later replies as well.
    if (!user) {
        user = make<UserVO>();
        user->incUseCounter();
    }
    // Chats and lists have another record of him, with what he is called in his phone book.
    for (const auto& record : {user, UsersManager::getFullUserData(uid)})
        if (record)
            fillProfile(*record, profile);
    tellWhoIsBlocked(blockedBefore);
    // The fields are already taken over here; returning holds back the extension's key and
    // AUTH_DATA_UPDATED.
    if (uid.isEmpty() || username.isEmpty() || phone == 0)
        return refuseProfile();
    const auto country = CountriesData::getCountryByPhoneNumber(QString::number(phone));
    if (!country)
        return;
    countryCode = country->phoneCode.toInt();
    NativeExtensionController::setAuthKey(key);
    Auth::AUTH_DATA_UPDATED.invoke();
}

void AuthState::change(const char* name, const QJsonValue& value)
{
    // toObject() gives a copy, so the changed profile has to be put back into the reply.
    QJsonObject profile = reply["profile"].toObject();
    profile[QLatin1String(name)] = value;
    reply["profile"] = profile;
}

// Blocking someone twice, or unblocking someone not in the list, leaves it as it is and tells no
// one.
void AuthState::setBlocked(const QString& person, bool isBlocked)
{
    const QStringList before = blocked;
    if (!isBlocked)
        blocked.removeAll(person);
    else if (!blocked.contains(person))
        blocked.append(person);
    keepInStep();
    tellWhoIsBlocked(before);
}

void AuthState::setShowRating(bool show)
{
    showRating = show;
    // Written as 1 or 0, which takeProfile() reads with looseEquals1().
    change("showRating", int(show));
    keepInStep();
}

void AuthState::keepInStep()
{
    ++changed;
    // Before the first reply of a run the change goes into the profile stored earlier; with none
    // there either, it lives in the fields alone.
    if (reply.isEmpty())
        reply = Json::parse(Auth::getItem(PROFILE)).toObject();
    if (reply.isEmpty())
        return;
    change("blocks", QJsonArray::fromStringList(blocked));
    change("pushAllowed", pushAllowed);
    store();
}

void AuthState::store()
{
    // What comes during a logout must not be kept beyond it.
    if (!Auth::hasSession())
        return;
    const QString text = Json::write(reply);
    const QString hash = Digest::md5(text);
    // An equal profile is not written again. ask() sends this hash along, so it has to belong to
    // the stored text.
    if (hash == storedHash)
        return;
    Auth::setItem(PROFILE, text);
    Auth::setItem(PROFILE_HASH, hash);
    storedHash = hash;
}

void AuthState::refresh(Answer<> done)
{
    if (!Auth::hasSession())
        return;
    if (done)
        refreshed.push_back(std::move(done));
    // Set before ask(), which may return at once: the wish is then met by the request under way or
    // by endChange().
    mustRefresh = true;
    ask();
}

void AuthState::endChange()
{
    // Lowered first, or ask() would still be held up by this very change.
    --changing;
    ++changed;
    ask();
}

void AuthState::ask()
{
    // One request at a time, and none while a change is open, since its answer could hold the
    // values from before.
    if (refreshing || changing > 0 || !mustRefresh)
        return;
    mustRefresh = false;
    refreshing = true;
    // `known` is the count at the time of sending. If a change begins and ends meanwhile, say from
    // 7 to 8, the answer is not applied and a new request goes out.
    PHP::auth_getCurrentUser(
        [this, known = changed](const PHPRespond& respond) {
            // Cleared first, or the ask() below would return without sending.
            refreshing = false;
            if (respond.error)
                echo("Auth", "refresh", respond.errorMsg, true);
            retryIfLost(respond, &renew);
            // The request may have hung on a connection that was gone when it was wanted again.
            mustRefresh = respond.error ? mustRefresh : changing > 0 || known != changed;
            if (mustRefresh)
                return ask();
            // Without a profile object nothing is applied and mayOffer stays set for a later
            // answer.
            if (respond.data["profile"].isObject()) {
                pendingAvatar = QString(); // the profile names it, or a later one of another phone
                apply(respond.data.toObject(), std::exchange(mayOffer, false));
                store();
            }
            // Taken out as a whole, so that a callback calling refresh() does not add to the list
            // being walked through.
            for (const Answer<>& answer : std::exchange(refreshed, {}))
                answer();
        },
        storedHash);
}

void AuthState::listen()
{
    WSClient::S_USER_BLOCK_STATUS.add(&OwnProfile::setBlocked);
    WSClient::S_PUSH_GLOBAL_STATUS.add(&onPushStatus);
    WSClient::S_UPDATE_ENTRY_POINTS.add(&onEntryPointsChanged);
    WSClient::S_USER_PROFILE_UPDATE.add(&onProfileUpdate);
    DialogManager::S_CLOSE_DIALOG.add(&onDialogClosed);
    WS::S_CONNECTED.add(&renew);
    Application::onActivate().add(&renew);
}

// Each field falls back to its default, the key to NO_SESSION. A new field is emptied too, unless
// it is copied back here.
void AuthState::reset()
{
    // What the next login overwrites stays readable until then.
    const AuthState old = std::exchange(*this, {});
    devID = old.devID;
    loggingOut = old.loggingOut;
    expired = old.expired;
    newUser = old.newUser;
    login = old.login;
    showRating = old.showRating;
    phases = old.phases;
    identificationKnown = old.identificationKnown;
    NativeExtensionController::setAuthKey({});
}
