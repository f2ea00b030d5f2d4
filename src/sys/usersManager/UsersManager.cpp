/*
 * Holds one shared record for each uid, made from whichever server object names the user first and
 * filled further by later ones. A new record passes through add(), which announces it, watches its
 * presence and queues its full profile. Entries of the phone book lie in the same table under
 * their hash until addContactObjectToUser() moves them to a uid or merges them. After each
 * connection the banned users are asked for again, and freeUnlessBanned() lifts the bans that
 * their profiles no longer name.
 */
#include "sys/usersManager/UsersManager.h"

#include "Config.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"
#include "sys/usersManager/Presence.h"
#include "sys/usersManager/ProfileQueue.h"
#include "sys/usersManager/QuestionMarks.h"
#include "sys/usersManager/fillProfile.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/ws/WS.h"
#include "utils/Convert.h"
#include "utils/Urls.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/users/AvatarUrls.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <QHash>
#include <QJsonArray>

namespace {
constexpr int largestImage = 2000;
constexpr QLatin1String notBlocked("pbk..02"); // nor was he before
constexpr double longestAnswer = 60'000;

// By uid, and entries of the phone book without a match by their hash.
struct Users : QHash<QString, std::shared_ptr<UserVO>> {
    ~Users()
    {
        // A user and his ban hold each other.
        for (const auto& user : std::as_const(*this))
            user->dispose(true);
    }
};

constinit OfSession<Users> cache;

void add(const std::shared_ptr<UserVO>& user, const QString& uid)
{
    // Stored before anybody is told, so listeners already find the record by its uid.
    cache().insert(uid, user);
    UsersManager::S_USER.invoke(user);
    UsersManager::registrateUserUID(uid);
    ProfileQueue::add(uid);
}

// `fill` runs only for a new record, and before add(), so S_USER never shows an empty one. A known
// record comes back untouched.
template <class Fill> std::shared_ptr<UserVO> findOrMake(const QString& uid, Fill fill)
{
    if (const auto known = cache().value(uid))
        return known;
    const auto user = make<UserVO>();
    fill(*user);
    // Nobody could tell records without a uid apart.
    if (!uid.isEmpty())
        add(user, uid);
    return user;
}

std::shared_ptr<UserVO> fillOrMake(const QJsonObject& source, bool (UserVO::*fill)(const QJsonObject&))
{
    // Tells the two cases apart: a new record has just been filled and announced by S_USER, while
    // a known one is filled here and announced only if `fill` reports a change.
    bool isNew = false;
    const auto user = findOrMake(Convert::asText(source["uid"]), [&](UserVO& user) {
        isNew = true;
        (user.*fill)(source);
    });
    if (!isNew && ((*user).*fill)(source))
        UsersManager::S_USER_UPDATED.invoke(user);
    return user;
}

QString avatarImage(const QString& uid, const QString& address, int size, int imageType, bool ownPicture)
{
    // Comes before the question whose picture it is, so a missing address gives null for the
    // signed-in user too.
    if (AvatarUrls::isNone(address) || address.contains("empty_avatar"))
        return {};
    if (ownPicture && uid == Auth::uid())
        return Auth::getLargeAvatar(size);
    // A wish for 3000 is cut to 2000.
    const QString sized = AvatarUrls::sized(address, std::min(size, largestImage), imageType);
    return Urls::isFile(sized) ? QString(sized).remove("&thumb=true") : sized;
}

std::shared_ptr<UserVO> recordOf(const QString& uid)
{
    // The signed-in user's profile is held by Auth and need not be in the cache, which is only the
    // fallback for him.
    return uid == Auth::uid() && Auth::myProfile() ? Auth::myProfile() : cache().value(uid);
}

// Who was freed while there was no connection: nothing else tells.
void askForBanned(const FreshRequest::Answered& answered)
{
    QStringList uids = cache().keys();
    // The cache may hold his uid as well, and he is to be asked for once.
    if (!uids.contains(Auth::uid()))
        uids += Auth::uid();
    QJsonArray banned;
    for (const QString& uid : std::as_const(uids)) {
        const auto user = recordOf(uid);
        if (!user || !user->banRavloVO())
            continue;
        // freeUnlessBanned() measures the age of a ban by this time, so it is reset before the
        // profiles are asked for.
        user->banRavloVO()->toldAt = UserBanRavloVO::unset;
        // Without its hash: a profile that is the same as before the ban would not come.
        banned += QJsonObject {{"uid", uid}, {"hash", QJsonValue()}};
    }
    // The request must hear of an end even when there is nobody to ask about.
    if (banned.isEmpty())
        return answered(FreshRequest::End::Answered);
    const auto onProfiles = [=](const PHPRespond& respond) {
        // After an error the bans stay as they are.
        if (!respond.error)
            ProfileQueue::take(respond.data);
        answered(FreshRequest::endOf(respond));
    };
    PHP::user_getByUIDs(onProfiles, banned);
}

struct Banned {
    FreshRequest request {&askForBanned};
};

constinit OfSession<Banned> banned;

void onConnected() { banned().request.want(); }

// A whole profile names the ban that its user is under, unless it was on its way before.
void freeUnlessBanned(const QString& uid, const QJsonObject& profile)
{
    const auto user = recordOf(uid);
    const auto ban = user ? user->banRavloVO() : nullptr;
    // A ban told at 100'000 survives a profile without it at 130'000, since 30'000 is less than
    // 60'000: that answer may be older than the ban. At 170'000 the same profile frees the user.
    const bool isNews = ban && double(Clock::now()) - ban->toldAt < longestAnswer;
    if (!ban || isNews || Convert::isPresent(profile["paidBan"]))
        return;
    user->setBanRavloVO(nullptr);
    PaidBan::S_USER_BAN_UPDATED.invoke(uid);
}
}

void UsersManager::init()
{
    WS::S_CONNECTED.add(&onConnected);
    Presence::init();
    QuestionMarks::init();
}

std::shared_ptr<UserVO> UsersManager::getUserByChatUserObject(const QJsonObject& member)
{
    return fillOrMake(member, &UserVO::setDataFromChatUserObject);
}

std::shared_ptr<UserVO> UsersManager::getUserByContactObject(const QJsonObject& contact)
{
    return fillOrMake(contact, &UserVO::setDataFromContactObject);
}

std::shared_ptr<UserVO> UsersManager::getUserByCallUserObject(const QJsonObject& user)
{
    return fillOrMake(user, &UserVO::setDataFromCallUserObject);
}

std::shared_ptr<UserVO> UsersManager::getUserByQuestionObject(const QJsonObject& question)
{
    const QJsonObject user = question["user"].toObject();
    // Without this test each such question would yield a fresh record that belongs to nobody.
    if (Convert::asText(user["uid"]).isEmpty())
        return nullptr;
    return fillOrMake(user, &UserVO::setDataFromQuestionUserObject);
}

std::shared_ptr<UserVO> UsersManager::getUserByMessageObject(const ChatMessageVO& message)
{
    // Fills only a new record: a message changes nothing about a user who is known already.
    return findOrMake(message.userUID(), [&](UserVO& user) { user.setDataFromMessageObject(message); });
}

std::shared_ptr<ChatUserVO> UsersManager::getInterlocutor(const std::shared_ptr<ChatVO>& chat)
{
    return chat ? chat->partner() : nullptr;
}

std::shared_ptr<UserVO> UsersManager::getUserByBanObject(const UserBanRavloVO& ban)
{
    return findOrMake(ban.user_uid, [&](UserVO& user) { user.setDataFromBanObject(ban); });
}

std::shared_ptr<UserVO> UsersManager::getUserByPhonebookObject(const QJsonObject& entry, const QString& hash)
{
    // [] puts an empty entry in place, which is filled through the reference; nothing else may be
    // inserted into the cache until then. There is no uid yet, so add() is left out: no signal, no
    // presence, no profile.
    auto& user = cache()[hash];
    if (!user) {
        user = make<UserVO>();
        user->setDataFromPhonebookObject(entry);
    }
    return user;
}

std::shared_ptr<UserVO> UsersManager::addContactObjectToUser(const QJsonObject& contact, const QString& hash)
{
    const auto entry = cache().value(hash);
    const QString uid = Convert::asText(contact["uid"]);
    if (!entry || uid.isEmpty())
        return nullptr;
    // The person has a record under his uid already. That one stays and takes over the name and
    // phone of the entry, whose use is then given back.
    if (const auto known = cache().value(uid)) {
        if (known->setDataFromPhonebookObject({{"name", entry->phoneName()}, {"phone", entry->phone()}}))
            S_USER_UPDATED.invoke(known);
        removeUser(entry, hash);
        return known;
    }
    entry->setDataFromContactObject(contact);
    // The entry itself becomes the user's record, so it leaves its hash before add() stores it
    // under the uid. The local pointer keeps it alive in between.
    cache().remove(hash);
    add(entry, uid);
    return entry;
}

std::shared_ptr<UserVO> UsersManager::getFullUserData(const QString& uid, bool fromServer)
{
    const auto user = cache().value(uid);
    // Only queues the request: the caller gets what is held now, perhaps null, and
    // S_USERS_FULL_DATA tells when profiles have come.
    if (fromServer && !uid.isEmpty() && !(user && user->setted()))
        ProfileQueue::add(uid);
    return user;
}

void UsersManager::setFullUserData(const QJsonObject& profile)
{
    const QString uid = Convert::asText(profile["uid"]);
    if (uid.isEmpty())
        return;
    const auto known = cache().value(uid);
    const auto user = known ? known : make<UserVO>();
    // A new record is filled before add() announces it.
    fillProfile(*user, profile);
    if (!known)
        add(user, uid);
    // Has to follow add(), because it looks the user up by his uid again.
    freeUnlessBanned(uid, profile);
}

void UsersManager::removeUser(const std::shared_ptr<UserVO>& user, const QString& key, bool immediately)
{
    if (!user)
        return;
    // Only a null key stands for the user's own uid; an empty one that is not null is taken as it
    // is. The record leaves the cache only if dispose() agrees.
    const QString kept = key.isNull() ? user->uid() : key;
    // After a new sign-in, another record may bear the uid of one that is still held.
    if (cache().value(kept) == user && user->dispose(immediately))
        cache().remove(kept);
}

std::optional<UsersManager::Person> UsersManager::getChatOwner(const std::shared_ptr<ChatVO>& chat)
{
    if (!chat)
        return {};
    // The signed-in user is described from his session, whether or not the chat lists him as a
    // member.
    if (chat->isOwner(Auth::uid()))
        return Person {Auth::uid(), Auth::avatar(), Auth::username()};
    const auto owner = chat->getUser(chat->ownerUID());
    if (!owner)
        return {};
    return Person {owner->uid(), owner->avatarURL(), owner->name()};
}

void UsersManager::changeUserBlock(const QString& uid, UserBlockStatusType status)
{
    // Holds copies, because the reply comes after this method has returned.
    const auto onReply = [uid, status](const PHPRespond& respond) {
        if (!respond.error) {
            Auth::setBlocked(uid, status == UserBlockStatusType::BLOCK);
            return;
        }
        alertWhenFree({.title = Lang::information, .text = Lang::somethingWentWrong});
        if (respond.errorMsg.startsWith(notBlocked))
            USER_BLOCK_CHANGED.invoke(uid, UserBlockStatusType::NO_CHANGE);
    };
    // NO_CHANGE sends nothing.
    if (status == UserBlockStatusType::BLOCK)
        PHP::block_user(onReply, uid);
    else if (status == UserBlockStatusType::UNBLOCK)
        PHP::unblock_user(onReply, uid);
}

QString UsersManager::getAvatarImage(
    const UserVO& user, const QString& address, int size, int imageType, bool ownPicture)
{
    return avatarImage(user.uid(), address, size, imageType, ownPicture);
}

QString UsersManager::getAvatarImageById(const QString& uid, const QString& address, int size)
{
    return avatarImage(uid, address, size, 1, true);
}

QString UsersManager::getSmallUserAvatarURL(const QString& address)
{
    // Goes past avatarImage(), so neither its test for a missing picture nor its size limit nor
    // the session's own picture applies here.
    return AvatarUrls::sized(address, Config::SMALL_AVATAR_SIZE());
}
