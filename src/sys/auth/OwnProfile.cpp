/*
 * Lets the program read the signed-in user's profile and carries his changes to the server. The
 * data lives in AuthState; nothing is kept here. New names and the rating setting are taken over
 * at once and put back if the server refuses, while a new avatar is first uploaded and then saved
 * by its id. Each save runs between beginChange() and endChange(), so that no profile from before
 * it overwrites the change, and S_PROFILE_CHANGE reports the outcome of name and avatar changes
 * under the caller's request id.
 */
#include "sys/auth/OwnProfile.h"

#include "Config.h"
#include "langs/Lang.h"
#include "sys/auth/AuthState.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/errors/tellFailure.h"
#include "sys/php/PHP.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "utils/Urls.h"
#include "utils/findFirst.h"
#include "vo/company/EntryPointVO.h"
#include "vo/company/MemberVO.h"
#include "vo/users/UserVO.h"

#include <functional>

namespace {
AuthState& state() { return AuthState::get(); }

// Addresses

QString pendingAvatarAddress()
{
    return Urls::build(Config::URL_PHP_CORE_SERVER(),
        {{"method", "files.get"}, {"key", state().key}, {"uid", state().pendingAvatar}, {"type", "image"}});
}

// The image server keeps a picture in any size; null for another server's.
QString sizedAddress(const QString& address, int size)
{
    // The comparison starts at "://" and ignores case, so an address with another scheme matches
    // too. The first path part after the server is the picture: for abc and size 100 the result is
    // the server followed by abc/100_3/image.jpg.
    const QString server = Config::URL_IMAGE();
    const QString folder = server.mid(server.indexOf("://"));
    const auto at = address.toLower().indexOf(folder.toLower());
    const QString image = at < 0 ? QString() : address.mid(at + folder.size()).section('/', 0, 0);
    return image.isEmpty() ? QString() : server + image + '/' + QString::number(size) + "_3/image.jpg";
}

// Changes by the user

QString orNoName(const QString& name)
{
    // Only what is sent gets the substitute; the state keeps the empty name.
    return name.isEmpty() && state().type == "shadow" ? TextUtils::NO_NAME.toString() : name;
}

void alertOfAvatar(const QString& error)
{
    alertWhenFree(
        {.title = Lang::textWarning, .text = Lang::alertChangeUserAvatar + "\n" + ErrorLocalizer::getText(error)});
}

// Both names together, so that a refused change can tell whether they are still the ones it set.
struct Names {
    QString first {};
    QString last {};
    bool operator==(const Names&) const = default;
};

Names names() { return {state().firstName, state().lastName}; }

void setNames(const Names& names)
{
    state().firstName = names.first;
    state().lastName = names.last;
}

// The record that chats show and calls send along.
void nameOwnRecord()
{
    QJsonObject profile = state().reply["profile"].toObject();
    // Newer ones may have come since.
    profile.remove("paidBan");
    profile.remove("paidProtection");
    if (state().user)
        state().user->setData(profile);
}

void onProfileSaved(const PHPRespond& respond, const QString& imageId, const QString& requestId)
{
    if (respond.error) {
        OwnProfile::S_PROFILE_CHANGE.invoke({false, requestId});
        // A failed change of names raises no alert here; the caller learns of it by the event
        // alone.
        if (imageId.isEmpty())
            return;
        if (respond.isNetworkError())
            alertWhenFree({.title = Lang::textAlert, .text = Lang::pleaseTryLater});
        else
            alertOfAvatar(respond.errorMsg);
        return;
    }
    if (!imageId.isEmpty()) {
        // Until a refreshed profile arrives, avatar() and getLargeAvatar() show the uploaded file
        // by this id.
        state().pendingAvatar = imageId;
    } else if (QJsonObject community = state().reply["profile"].toObject()["orbifyn"].toObject();
               !community.isEmpty()) {
        // The state has the new names already, but the reply still holds the former ones, and it
        // is the reply that store() keeps. Without a community object there is nothing to write
        // them into.
        community["firstname"] = state().firstName;
        community["lastname"] = state().lastName;
        state().change("orbifyn", community);
        state().store();
        nameOwnRecord();
    }
    // What others are shown, the server makes of the names, and the picture has an address of its own there.
    state().refresh();
    OwnProfile::S_PROFILE_CHANGE.invoke({true, requestId});
}

// `imageId`: of a new avatar; "" when the names have changed.
void saveProfile(const QString& imageId, const QString& requestId, const std::function<void()>& onRefused = {})
{
    // Held open until the answer has been handled: the refresh() in onProfileSaved() finds
    // `changing` at 1 and waits, and endChange() brings it to 0 and sends the request.
    state().beginChange();
    PHP::saveProfile(
        imageId, orNoName(state().firstName), orNoName(state().lastName),
        [=](const PHPRespond& respond) {
            // Before onProfileSaved(), so that listeners of the failure event already read the
            // restored names.
            if (respond.error && onRefused)
                onRefused();
            onProfileSaved(respond, imageId, requestId);
            state().endChange();
        },
        imageId.isEmpty() ? PHP::NAME : PHP::AVATAR);
}
}

// Reading

QString OwnProfile::uid() { return state().uid; }
QString OwnProfile::login() { return state().login; }
QString OwnProfile::username() { return state().username; }
qint64 OwnProfile::phone() { return state().phone; }
QString OwnProfile::type() { return state().type; }
QString OwnProfile::companyID() { return state().companyID; }
quint32 OwnProfile::orbifynID() { return state().orbifynID; }
int OwnProfile::countryCode() { return state().countryCode; }
const std::shared_ptr<UserVO>& OwnProfile::myProfile() { return state().user; }
bool OwnProfile::showRating() { return state().showRating; }
bool OwnProfile::getPushNitificationsAllowed() { return state().pushAllowed; }
bool OwnProfile::isDialogOpened() { return state().dialogOpened; }
const QStringList& OwnProfile::blocked() { return state().blocked; }
QString OwnProfile::profileAvatar() { return state().avatar; }

// A picture just uploaded goes before the one in the last profile, which may still be the old one.
QString OwnProfile::avatar() { return state().pendingAvatar.isEmpty() ? state().avatar : pendingAvatarAddress(); }

QString OwnProfile::getLargeAvatar(int size)
{
    if (!state().pendingAvatar.isEmpty())
        return pendingAvatarAddress();
    const QString& avatar = state().avatar;
    // Some addresses lead through a proxy, with the picture's own at the end.
    const QString proxied = "uid=http:";
    const auto at = avatar.lastIndexOf(proxied);
    const QString address = at < 0 ? avatar : "https:" + avatar.mid(at + proxied.size());
    // Such an address has no variant by size, so the large avatar of the profile serves instead,
    // or the plain one if there is none.
    if (address.contains("method=files.get"))
        return state().largeAvatar.isEmpty() ? avatar : state().largeAvatar;
    const QString sized = sizedAddress(address, size);
    // Null means that the picture is not on the image server; its address is then given whole,
    // whatever size was asked for.
    return sized.isNull() ? avatar : sized;
}

bool OwnProfile::hasOrbifynName()
{
    const QString& first = state().firstName;
    const QString& last = state().lastName;
    if (!first.isEmpty() && !last.isEmpty())
        return true;
    // At most one of the two is filled here, so the sum is that one. It counts only if it differs
    // from the username: with username a, a lone a gives false and a lone b true; no name at all
    // gives false.
    const QString only = first + last;
    return !only.isEmpty() && only != state().username;
}

// trimmed() removes the space that is left over when one of the names is missing.
QString OwnProfile::getOrbifynName() { return QString(getFirstName() + ' ' + getLastName()).trimmed(); }

// A null string is turned into an empty one that is not null.
QString OwnProfile::getFirstName() { return state().firstName.isEmpty() ? "" : state().firstName; }

QString OwnProfile::getLastName() { return state().lastName.isEmpty() ? "" : state().lastName; }

// Changing

void OwnProfile::changeAvatar(const QString& image, const QString& requestId)
{
    // Three steps, each started by the answer to the one before: upload the picture, refresh the
    // profile, save the id with the names. The refresh answers after a failure too, and then the
    // names known so far are sent.
    PHP::changeUserAvatar(image, [requestId](const PHPRespond& respond) {
        // Without an id nothing has been set, whatever the server says.
        const QString imageId = respond.error ? QString() : Convert::toText(respond.data);
        // The names go along, and those that this phone knows may be old.
        if (!imageId.isEmpty())
            return state().refresh([=] { saveProfile(imageId, requestId); });
        S_PROFILE_CHANGE.invoke({false, requestId});
        alertOfAvatar(respond.error ? respond.errorMsg : Lang::somethingWentWrong.text());
    });
}

void OwnProfile::changeUsername(const QString& firstName, const QString& lastName, const QString& requestId)
{
    const Names former = names();
    const Names wanted {firstName, lastName};
    // Must come before saveProfile(), which reads the names to send from the state.
    setNames(wanted);
    saveProfile({}, requestId, [=] {
        // A later change has names of its own.
        if (names() == wanted)
            setNames(former);
    });
}

// The new value is stored and in force before the server answers. On an error the opposite is set
// again, and AUTH_DATA_UPDATED lets the views follow.
void OwnProfile::setShowRating(bool show)
{
    state().setShowRating(show);
    state().beginChange();
    PHP::auth_showRating(
        [show](const PHPRespond& respond) {
            if (respond.error) {
                state().setShowRating(!show);
                AUTH_DATA_UPDATED.invoke();
                tellFailure(respond);
            }
            // Last, so that a value put back above is in place before the profile is asked for
            // again.
            state().endChange();
        },
        show);
}

void OwnProfile::setBlocked(const QString& uid, bool isBlocked) { state().setBlocked(uid, isBlocked); }

// Just sends the wish. The stored permission changes when onPushStatus() hears of it or a profile
// brings it.
void OwnProfile::changeNotifications(bool allowed) { WSClient::call_changeNotoficationsMode(allowed); }

// Entry points

const std::vector<std::shared_ptr<EntryPointVO>>& OwnProfile::getPhases() { return state().phases; }

std::shared_ptr<EntryPointVO> OwnProfile::getPhaseByID(int id)
{
    return findFirst(state().phases, [id](const auto& phase) { return phase->id == id; });
}

// Takes the entry point out of the list in memory, not out of the reply, so a later profile that
// still names it brings it back.
void OwnProfile::removeVIPhase()
{
    auto& phases = state().phases;
    const auto found = std::find_if(phases.begin(), phases.end(),
        [](const auto& phase) { return phase->vi == 1 && phase->id == Config::EP_VI_DEF; });
    if (found != phases.end())
        phases.erase(found);
}

void OwnProfile::updateAfterPhasePush()
{
    // Lets the next applied profile count as coming from the server in apply(); with a plain
    // refresh() the entry points are renewed without an offer.
    state().mayOffer = true;
    refresh();
}

void OwnProfile::refresh() { state().refresh(); }

std::shared_ptr<MemberVO> OwnProfile::getCompanyMemberByUID(const QString&)
{
    return nullptr; // the session never loads the company
}
