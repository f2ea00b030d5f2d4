#pragma once

#include "sys/signals/Signal.h"
#include "type/UserBlockStatusType.h"
#include "vo/users/UserVO.h"

class ChatUserVO;
class ChatVO;

// Owns the one record of each user. Whoever keeps a record takes a use of it, by UserUse.
class UsersManager {
public:
    // With each session; the records end with it.
    static void init();

    static inline constinit Signal<std::shared_ptr<UserVO>> S_USER{
        "UsersManager.S_USER"}; // a user became known
    static inline constinit Signal<std::shared_ptr<UserVO>> S_USER_UPDATED{"UsersManager.S_USER_UPDATED"};
    static inline constinit Signal<> S_USERS_FULL_DATA{"UsersManager.S_USERS_FULL_DATA"}; // profiles came
    // The server has answered the user's wish to block or unblock somebody: his uid.
    static inline constinit Signal<QString, UserBlockStatusType> USER_BLOCK_CHANGED{
        "UsersManager.USER_BLOCK_CHANGED"};

    // The record of the user whom the object names, made or filled from it; never null where not said.
    static std::shared_ptr<UserVO> getUserByChatUserObject(const QJsonObject& member);
    static std::shared_ptr<UserVO> getUserByContactObject(const QJsonObject& contact);
    static std::shared_ptr<UserVO> getUserByCallUserObject(const QJsonObject& user);
    static std::shared_ptr<UserVO> getUserByQuestionObject(
        const QJsonObject& question); // null without its user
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
    static void removeUser(
        const std::shared_ptr<UserVO>& user, const QString& key = {}, bool immediately = false);

    // Watches whether the user is online.
    static void registrateUserUID(const QString& uid);

    // The first member who is not the signed-in user; null without any.
    static std::shared_ptr<ChatUserVO> getInterlocutor(const std::shared_ptr<ChatVO>& chat);

    // Addresses of a picture in the size needed; null for none. `ownPicture`: the signed-in user's is taken
    // from his session.
    static QString getAvatarImage(
        const UserVO& user, const QString& address, int size, int imageType = 1, bool ownPicture = true);
    static QString getSmallUserAvatarURL(const QString& address);
};
