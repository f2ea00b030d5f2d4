#pragma once

#include "sys/signals/Signal.h"

#include <QString>
#include <QStringList>

#include <memory>
#include <optional>
#include <vector>

class EntryPointVO;
class MemberVO;
class UserBanData;
class UserVO;

// The session and the signed-in user's own profile.
class Auth {
public:
    // The end of an avatar or name change.
    struct ProfileChange {
        bool success = false;
        QString requestId {};
    };

    static inline constinit Signal<> S_AUTHORIZED {"Auth.S_AUTHORIZED"}; // a session is ready: managers start
    static inline constinit Signal<> S_NEED_AUTHORIZATION {
        "Auth.S_NEED_AUTHORIZATION"}; // there is none: managers drop their state
    static inline constinit Signal<> S_LOGOUT {"Auth.S_LOGOUT"}; // the user's own wish, before anything is cleared
    static inline constinit Signal<bool> S_GET_SMS_CODE_RESPOND {"Auth.S_GET_SMS_CODE_RESPOND"}; // error
    static inline constinit Signal<bool> S_SMS_CODE_VERIFICATION_RESPOND {
        "Auth.S_SMS_CODE_VERIFICATION_RESPOND"}; // error
    static inline constinit Signal<> S_SYS_ERROR_DEVICE_NOT_SUPPORTED {"Auth.S_SYS_ERROR_DEVICE_NOT_SUPPORTED"};
    static inline constinit Signal<> AUTH_DATA_UPDATED {"Auth.AUTH_DATA_UPDATED"};
    static inline constinit Signal<ProfileChange> S_PROFILE_CHANGE {"Auth.S_AVATAR_CHANGE"};
    static inline constinit Signal<> S_FIRST_INSTALL {"Auth.S_FIRST_INSTALL"}; // the first login after an install

    // Restores the stored session or raises S_NEED_AUTHORIZATION. Once a run.
    static void init();

    // Session
    static QString key(); // NO_SESSION without one
    static constexpr const char* NO_SESSION = "web"; // opens what everybody may see
    static bool hasSession() { return key() != NO_SESSION; }
    static void not_recomendet_setAuth(const QString& key);
    static QString devID();
    static bool isExpired();
    static void setExpired(bool expired);
    // With an error text, "" included, the logout is not the user's own.
    static void clearAuthorization(const std::optional<QString>& error = {});

    // Login: a code comes by message or call; the phone is given with its calling code, digits only.
    static void authorize_requestCode(const QString& phone, int attempt = 0);
    static void authorize_requestCall(const QString& phone);
    static void authorize_sendCode(const QString& phone, const QString& code, int attempt = 0);
    static bool isCallableToObtainLoginCode();
    static bool newUser();
    static bool needToAskFirstQuestion;
    static QString getMyPhone(); // without the calling code, as typed last
    static void setMyPhone(const QString& phone);

    // Texts in the encrypted key store; a null text = no such item.
    static QString getItem(const QString& key);
    static void setItem(const QString& key, const QString& value);
    static void removeItem(const QString& key);

    // Own profile. Texts are null and numbers 0 without a session.
    static QString uid();
    static QString login();
    static QString username(); // the name to show
    static qint64 phone();
    static QString type(); // "user", "shadow" or "guest"
    static QString companyID();
    static quint32 orbifynID();
    static int countryCode(); // calling code
    static const std::shared_ptr<UserVO>& myProfile();

    // Carries the session key after a change of the avatar: for showing only.
    static QString avatar();
    static QString getLargeAvatar(int size);
    // For records that are stored or sent.
    static QString profileAvatar();
    static void changeAvatar(const QString& image, const QString& requestId);

    static bool hasOrbifynName();
    static QString getOrbifynName();
    static QString getFirstName();
    static QString getLastName();
    static void changeUsername(const QString& firstName, const QString& lastName, const QString& requestId = {});

    static bool showRating();
    static void setShowRating(bool show);
    static bool getPushNitificationsAllowed();
    static void changeNotifications(bool allowed);

    // Support entry points, in the server's order.
    static const std::vector<std::shared_ptr<EntryPointVO>>& getPhases();
    static std::shared_ptr<EntryPointVO> getPhaseByID(int id);
    static void removeVIPhase();
    static void updateAfterPhasePush();
    static bool isDialogOpened(); // the invitation to the video identification is on screen
    static std::shared_ptr<MemberVO> getCompanyMemberByUID(const QString& uid);

    // Users whom the user blocked, and channels that banned him.
    static const QStringList& blocked();
    static void addBan(const QString& channelUid, const std::shared_ptr<UserBanData>& ban);
    static bool isBanned(const QString& chatUid);
    static std::shared_ptr<UserBanData> getBanData(const QString& chatUid);
    static void removeBan(const QString& chatUid);
};
