#pragma once

#include "sys/signals/Signal.h"
#include "sys/usersManager/OnlineStatus.h"
#include "type/UserBlockStatusType.h"
#include "vo/users/UserVO.h"

class ChatUserVO;
class ChatVO;

// Owns the one record of each user. Whoever keeps a record takes a use of it, by UserUse.
class UsersManager {
public:
    // With each session; the records end with it.
    static void init();

    static inline constinit Signal<std::shared_ptr<UserVO>> S_USER {"UsersManager.S_USER"}; // a user became known
    static inline constinit Signal<std::shared_ptr<UserVO>> S_USER_UPDATED {"UsersManager.S_USER_UPDATED"};
    static inline constinit Signal<> S_USERS_FULL_DATA {"UsersManager.S_USERS_FULL_DATA"}; // profiles came
    // The user has blocked or unblocked somebody, perhaps on another phone: his uid. Auth::blocked() knows it already.
    // NO_CHANGE: he was not blocked anyway.
    static inline constinit Signal<QString, UserBlockStatusType> USER_BLOCK_CHANGED {"UsersManager.USER_BLOCK_CHANGED"};

    // The record of the user whom the object names, made or filled from it; never null where not said.
    static std::shared_ptr<UserVO> getUserByChatUserObject(const QJsonObject& member);
    static std::shared_ptr<UserVO> getUserByContactObject(const QJsonObject& contact);
    static std::shared_ptr<UserVO> getUserByCallUserObject(const QJsonObject& user);
    static std::shared_ptr<UserVO> getUserByQuestionObject(const QJsonObject& question); // null without its user
    static std::shared_ptr<UserVO> getUserByMessageObject(const ChatMessageVO& message);
    static std::shared_ptr<UserVO> getUserByBanObject(const UserBanRavloVO& ban);

    // Entries of the phone book are kept under a hash until the server tells whose phone it is: the second
    // gives the user's record then, and null when nothing is kept under the hash.
    static std::shared_ptr<UserVO> getUserByPhonebookObject(const QJsonObject& entry, const QString& hash);
    static std::shared_ptr<UserVO> addContactObjectToUser(const QJsonObject& contact, const QString& hash);

    // Null for who is not known. The server is only asked for profiles that did not come yet.
    static std::shared_ptr<UserVO> getFullUserData(const QString& uid, bool fromServer = false);
    // A full profile of anybody.
    static void setFullUserData(const QJsonObject& profile);

    // Gives one use back; records of the phone book without a match are found by their hash.
    static void removeUser(const std::shared_ptr<UserVO>& user, const QString& key = {}, bool immediately = false);

    // Watches whether the user is online: see Presence.cpp.
    static void registrateUserUID(const QString& uid);
    // Null for who is not watched.
    static std::shared_ptr<OnlineStatus> isOnline(const QString& uid);
    // The user's record, and what brought the news: "methodOnlineStatus", "methodOfflineStatus", "methodOnlineList"
    // or "methodDisconnected".
    static inline constinit Signal<std::shared_ptr<OnlineStatus>, QString> S_ONLINE_CHANGED {
        "UsersManager.S_ONLINE_CHANGED"};
    static inline constinit Signal<> S_ONLINE_STATUS_LIST {
        "UsersManager.S_ONLINE_STATUS_LIST"}; // after the news of many
    static inline constinit Signal<> S_OFFLINE_ALL {"UsersManager.S_OFFLINE_ALL"}; // the connection is gone

    // The question service has marked him as a toad for a while: see QuestionMarks.cpp.
    static bool checkForToad(const QString& uid);
    static inline constinit Signal<> S_TOAD_UPDATED {"UsersManager.S_TOAD_UPDATED"}; // marks or pay ratings

    // The first member who is not the signed-in user; null without any.
    static std::shared_ptr<ChatUserVO> getInterlocutor(const std::shared_ptr<ChatVO>& chat);
    struct Person {
        QString uid {};
        QString avatar {};
        QString name {};
    };
    // None when the owner is no member.
    static std::optional<Person> getChatOwner(const std::shared_ptr<ChatVO>& chat);

    // Ends in USER_BLOCK_CHANGED, or in an alert.
    static void changeUserBlock(const QString& uid, UserBlockStatusType status);

    // Addresses of a picture in the size needed; null for none. `ownPicture`: the signed-in user's is taken
    // from his session.
    static QString getAvatarImage(
        const UserVO& user, const QString& address, int size, int imageType = 1, bool ownPicture = true);
    static QString getAvatarImageById(const QString& uid, const QString& address, int size);
    static QString getSmallUserAvatarURL(const QString& address);
};
