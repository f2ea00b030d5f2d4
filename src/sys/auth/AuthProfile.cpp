#include "Config.h"
#include "MobileGui.h"
#include "data/CountriesData.h"
#include "data/UserBanData.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "screens/base/ScreenManager.h"
#include "sys/auth/Auth.h"
#include "sys/auth/AuthState.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/echo/echo.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/php/PHP.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/Json.h"
#include "utils/TextUtils.h"
#include "utils/Urls.h"
#include "vo/company/EntryPointVO.h"
#include "vo/company/MemberVO.h"

#include <QUrl>

#include <cmath>

namespace {
constexpr int IDENTIFIED = 2; // the status of an entry point that needs no identification any more

AuthState& state()
{
    return AuthState::get();
}

// Writes a change into the reply that is kept for the next start.
void change(const char* part, const QString& name, const QJsonValue& value)
{
    QJsonObject profile = state().reply["profile"].toObject();
    if (part) {
        QJsonObject inner = profile[QLatin1String(part)].toObject();
        inner[name] = value;
        profile[QLatin1String(part)] = inner;
    } else {
        profile[name] = value;
    }
    state().reply["profile"] = profile;
}

void keepInStep()
{
    if (state().reply.isEmpty())
        state().reply = Json::parse(Auth::getItem(AuthState::PROFILE)).toObject();
    if (state().reply.isEmpty())
        return;
    change(nullptr, "blocks", QJsonArray::fromStringList(state().blocked));
    change(nullptr, "pushAllowed", state().pushAllowed);
    state().store();
}

// Addresses

QString withSecureImageServer(const QString& address)
{
    const QUrl server(Config::URL_IMAGE());
    if (server.scheme() != "https")
        return address;
    const QString insecure = "http://" + server.authority();
    const auto at = address.indexOf(insecure);
    return at < 0 ? address : QString(address).replace(at, insecure.size(), "https://" + server.authority());
}

QString pendingAvatarAddress()
{
    return Urls::build(Config::URL_PHP_CORE_SERVER(),
        {{"method", "files.get"}, {"key", state().key}, {"uid", state().pendingAvatar}, {"type", "image"}});
}

// The image server keeps a picture in any size; null for another server's.
QString sizedAddress(const QString& address, int size)
{
    const QString server = Config::URL_IMAGE();
    const QString folder = server.mid(server.indexOf("://"));
    const auto at = address.toLower().indexOf(folder.toLower());
    const QString image = at < 0 ? QString() : address.mid(at + folder.size()).section('/', 0, 0);
    return image.isEmpty() ? QString() : server + image + '/' + QString::number(size) + "_3/image.jpg";
}

// Video identification

void openCompanyChat(int entryPoint)
{
    const auto chat = make<ChatScreenData>();
    chat->type = ChatScreenType::Company;
    chat->pid = entryPoint;
    if (MobileGui::centerScreen)
        chat->backScreen = MobileGui::centerScreen->currentScreenClass();
    MobileGui::showChatScreen(chat);
}

void offerIdentification(const EntryPointVO& entryPoint)
{
    const int id = entryPoint.id;
    PHP::call_statVI("videoIdentificationDialog", QString::number(id));
    state().dialogOpened = true;
    DialogManager::alert({
        .title = Lang::videoIdentificationTitle,
        .text = Lang::videoIdentificationDescription,
        .buttons = {Lang::startVideoIdentification.text().toUpper(), Lang::later.text().toUpper()},
        .callback =
            [id](int button) {
                state().dialogOpened = false;
                const bool accepted = button == 1;
                PHP::call_statVI(
                    accepted ? "videoIdentificationDialogAccept" : "videoIdentificationDialogReject",
                    QString::number(id));
                if (accepted)
                    openCompanyChat(id);
            },
        .opacity = 0.95,
    });
}

void applyPhases(const QJsonValue& phases, bool fromServer)
{
    state().phases.clear();
    if (!phases.isArray())
        return;
    state().dialogOpened = false;
    for (const QJsonValue& phase : phases.toArray()) {
        if (phase.isDouble())
            return;
        const auto entryPoint = make<EntryPointVO>(phase.toObject());
        state().phases.push_back(entryPoint);
        if (entryPoint->vi == 1)
            state().identificationKnown = true;
        if (fromServer && state().identificationKnown && entryPoint->status != IDENTIFIED)
            return offerIdentification(*entryPoint);
    }
}

// Takes the value only when it is there.
template <class Value, class Read>
void take(Value& value, const QJsonObject& from, const char* name, Read read)
{
    const QJsonValue found = from[QLatin1String(name)];
    if (!found.isUndefined())
        value = read(found);
}

// What the server and the users manager tell

void setBlocked(const QString& uid, bool blocked)
{
    state().blocked.removeAll(uid);
    if (blocked)
        state().blocked.append(uid);
    keepInStep();
}

void onBlockChanged(const QString& uid, UserBlockStatusType status)
{
    if (status != UserBlockStatusType::NO_CHANGE)
        setBlocked(uid, status == UserBlockStatusType::BLOCK);
}

void onPushStatus(bool allowed)
{
    state().pushAllowed = allowed;
    keepInStep();
}

void showOrHideRating(bool show)
{
    state().showRating = show;
    change(nullptr, "showRating", int(show));
    keepInStep();
}

void onProfileUpdate(const QJsonObject& update)
{
    if (state().uid.isEmpty() || update["userUID"].toString() != state().uid)
        return;
    const QJsonValue rating = update["payRating"];
    if (!rating.isNull() && !std::isnan(Convert::toNumber(rating)))
        showOrHideRating(Convert::toNumber(rating) != -1);
    Auth::AUTH_DATA_UPDATED.invoke();
}

void onEntryPointsChanged()
{
    state().refresh();
}

// Changes by the user

QString orNoName(const QString& name)
{
    return name.isEmpty() && state().type == "shadow" ? TextUtils::NO_NAME.toString() : name;
}

void alertOfAvatar(const QString& error)
{
    DialogManager::alert({.title = Lang::textWarning, .text = Lang::alertChangeUserAvatar + "\n" + error});
}

void onProfileSaved(const PHPRespond& respond, const QString& imageId, const QString& requestId)
{
    if (respond.error) {
        Auth::S_PROFILE_CHANGE.invoke({false, requestId});
        if (imageId.isEmpty())
            return;
        if (respond.errorMsg == PHP::NETWORK_ERROR)
            DialogManager::alert({.title = Lang::textAlert, .text = Lang::pleaseTryLater});
        else
            alertOfAvatar(respond.errorMsg);
        return;
    }
    if (!imageId.isEmpty()) {
        state().pendingAvatar = imageId;
    } else if (state().reply["profile"].toObject()["orbifyn"].isObject()) {
        change("orbifyn", "firstname", state().firstName);
        change("orbifyn", "lastname", state().lastName);
        state().store();
    }
    Auth::S_PROFILE_CHANGE.invoke({true, requestId});
}

// `imageId`: of a new avatar; "" when the names have changed.
void saveProfile(const QString& imageId, const QString& requestId)
{
    PHP::saveProfile(
        imageId, orNoName(state().firstName), orNoName(state().lastName),
        [=, uid = state().uid](const PHPRespond& respond) {
            if (state().uid == uid)
                onProfileSaved(respond, imageId, requestId);
        },
        imageId.isEmpty() ? PHP::NAME : PHP::AVATAR);
}
}

void AuthState::apply(const QJsonObject& newReply, bool fromServer)
{
    bans.clear();
    reply = newReply;
    if (Convert::truthy(reply["authKey"]))
        key = reply["authKey"].toString();
    const QJsonObject profile = reply["profile"].toObject();
    uid = Convert::toText(profile["uid"]);
    login = Convert::toText(profile["username"]);
    username = Convert::toText(profile["name"]);
    const double number = Convert::toNumber(profile["phone"]);
    phone = std::isfinite(number) ? qint64(number) : 0;
    type = Convert::toText(profile["type"]);
    companyID = Convert::toText(profile["companyID"]);
    orbifynID = Convert::toUint32(profile["orbifynid"]);
    showRating = Convert::looseEquals1(profile["showRating"]);
    blocked.clear();
    for (const QJsonValue& blockedUid : profile["blocks"].toArray())
        blocked.append(Convert::toText(blockedUid));
    take(pushAllowed, profile, "pushAllowed", &Convert::truthy);
    applyPhases(profile["phase"], fromServer);
    const QJsonObject community = profile["orbifyn"].toObject();
    take(avatar, community, "avatar", &Convert::asText);
    take(largeAvatar, community, "avatar_large", &Convert::asText);
    take(firstName, community, "firstname", &Convert::asText);
    take(lastName, community, "lastname", &Convert::asText);
    avatar = withSecureImageServer(avatar);

    if (!user) {
        user = make<UserVO>();
        user->incUseCounter();
    }
    user->setData(profile);
    if (uid.isEmpty() || username.isEmpty() || phone == 0) {
        DialogManager::alert({
            .title = Lang::alertAuthorisationError,
            .text = Lang::wrongOrDamagedUser,
            .callback = [] { Auth::clearAuthorization(); },
        });
        return;
    }
    const auto country = CountriesData::getCountryByPhoneNumber(QString::number(phone));
    if (!country)
        return;
    countryCode = country->phoneCode.toInt();
    NativeExtensionController::setAuthKey(key);
    Auth::AUTH_DATA_UPDATED.invoke();
}

void AuthState::store()
{
    const QString text = Json::write(reply);
    const QString hash = Digest::md5(text);
    if (hash == storedHash)
        return;
    Auth::setItem(PROFILE, text);
    Auth::setItem(PROFILE_HASH, hash);
    storedHash = hash;
}

void AuthState::refresh()
{
    if (refreshing || key == "web")
        return;
    refreshing = true;
    PHP::auth_getCurrentUser(
        [this, asked = key](const PHPRespond& respond) {
            // A reply to a session that has ended must not revive it.
            if (key != asked)
                return;
            refreshing = false;
            if (respond.error)
                return echo("Auth", "refresh", respond.errorMsg, true);
            if (!respond.data.isObject())
                return;
            apply(respond.data.toObject(), true);
            store();
        },
        storedHash);
}

void AuthState::listen()
{
    WSClient::S_USER_BLOCK_STATUS.add(&setBlocked);
    WSClient::S_PUSH_GLOBAL_STATUS.add(&onPushStatus);
    WSClient::S_UPDATE_ENTRY_POINTS.add(&onEntryPointsChanged);
    WSClient::S_USER_PROFILE_UPDATE.add(&onProfileUpdate);
    UsersManager::USER_BLOCK_CHANGED.add(&onBlockChanged);
}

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

// Reading

QString Auth::uid()
{
    return state().uid;
}
QString Auth::login()
{
    return state().login;
}
QString Auth::username()
{
    return state().username;
}
qint64 Auth::phone()
{
    return state().phone;
}
QString Auth::type()
{
    return state().type;
}
QString Auth::companyID()
{
    return state().companyID;
}
quint32 Auth::orbifynID()
{
    return state().orbifynID;
}
int Auth::countryCode()
{
    return state().countryCode;
}
const std::shared_ptr<UserVO>& Auth::myProfile()
{
    return state().user;
}
bool Auth::showRating()
{
    return state().showRating;
}
bool Auth::getPushNitificationsAllowed()
{
    return state().pushAllowed;
}
bool Auth::isDialogOpened()
{
    return state().dialogOpened;
}
const QStringList& Auth::blocked()
{
    return state().blocked;
}
QString Auth::profileAvatar()
{
    return state().avatar;
}

QString Auth::avatar()
{
    return state().pendingAvatar.isEmpty() ? state().avatar : pendingAvatarAddress();
}

QString Auth::getLargeAvatar(int size)
{
    if (!state().pendingAvatar.isEmpty())
        return pendingAvatarAddress();
    const QString& avatar = state().avatar;
    // Some addresses lead through a proxy, with the picture's own at the end.
    const QString proxied = "uid=http:";
    const auto at = avatar.lastIndexOf(proxied);
    const QString address = at < 0 ? avatar : "https:" + avatar.mid(at + proxied.size());
    if (address.contains("method=files.get"))
        return state().largeAvatar.isEmpty() ? avatar : state().largeAvatar;
    const QString sized = sizedAddress(address, size);
    return sized.isNull() ? avatar : sized;
}

bool Auth::hasOrbifynName()
{
    const QString& first = state().firstName;
    const QString& last = state().lastName;
    if (!first.isEmpty() && !last.isEmpty())
        return true;
    const QString only = first + last;
    return !only.isEmpty() && only != state().username;
}

QString Auth::getOrbifynName()
{
    return QString(getFirstName() + ' ' + getLastName()).trimmed();
}

QString Auth::getFirstName()
{
    return state().firstName.isEmpty() ? "" : state().firstName;
}

QString Auth::getLastName()
{
    return state().lastName.isEmpty() ? "" : state().lastName;
}

// Changing

void Auth::changeAvatar(const QString& image, const QString& requestId)
{
    PHP::changeUserAvatar(image, [requestId, uid = state().uid](const PHPRespond& respond) {
        if (state().uid != uid)
            return;
        if (!respond.error)
            return saveProfile(Convert::toText(respond.data), requestId);
        S_PROFILE_CHANGE.invoke({false, requestId});
        alertOfAvatar(respond.errorMsg);
    });
}

void Auth::changeUsername(const QString& firstName, const QString& lastName, const QString& requestId)
{
    state().firstName = firstName;
    state().lastName = lastName;
    saveProfile({}, requestId);
}

void Auth::setShowRating(bool show)
{
    showOrHideRating(show);
    PHP::auth_showRating(
        [show, uid = state().uid](const PHPRespond& respond) {
            if (!respond.error || state().uid != uid)
                return;
            showOrHideRating(!show);
            AUTH_DATA_UPDATED.invoke();
        },
        show);
}

void Auth::changeNotifications(bool allowed)
{
    WSClient::call_changeNotoficationsMode(allowed);
}

// Entry points

const std::vector<std::shared_ptr<EntryPointVO>>& Auth::getPhases()
{
    return state().phases;
}

std::shared_ptr<EntryPointVO> Auth::getPhaseByID(int id)
{
    const auto& phases = state().phases;
    const auto found
        = std::find_if(phases.begin(), phases.end(), [id](const auto& phase) { return phase->id == id; });
    return found == phases.end() ? nullptr : *found;
}

void Auth::removeVIPhase()
{
    auto& phases = state().phases;
    const auto found = std::find_if(phases.begin(), phases.end(),
        [](const auto& phase) { return phase->vi == 1 && phase->id == Config::EP_VI_DEF; });
    if (found != phases.end())
        phases.erase(found);
}

void Auth::updateAfterPhasePush()
{
    state().refresh();
}

std::shared_ptr<MemberVO> Auth::getCompanyMemberByUID(const QString&)
{
    return nullptr; // the session never loads the company
}

// Bans

void Auth::addBan(const QString& channelUid, const std::shared_ptr<UserBanData>& ban)
{
    state().bans[channelUid] = ban;
}

bool Auth::isBanned(const QString& chatUid)
{
    const auto ban = getBanData(chatUid);
    // 0 and an unknown end are bans for ever.
    if (ban && ban->banEndTime > 0 && ban->banEndTime * 1000 < Clock::unixMilliseconds())
        removeBan(chatUid);
    return getBanData(chatUid) != nullptr;
}

std::shared_ptr<UserBanData> Auth::getBanData(const QString& chatUid)
{
    const auto found = state().bans.find(chatUid);
    return found == state().bans.end() ? nullptr : found->second;
}

void Auth::removeBan(const QString& chatUid)
{
    state().bans.erase(chatUid);
}
