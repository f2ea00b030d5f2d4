#pragma once

#include "sys/signals/Signal.h"

#include <QString>
#include <QStringList>

#include <memory>
#include <vector>

class EntryPointVO;
class MemberVO;
class UserVO;

// The signed-in user's own profile, as Auth offers it. Texts are null and numbers 0 without a session.
class OwnProfile {
public:
    // The end of an avatar or name change.
    struct ProfileChange {
        bool success = false;
        QString requestId {};
    };
    static inline constinit Signal<> AUTH_DATA_UPDATED {"Auth.AUTH_DATA_UPDATED"};
    static inline constinit Signal<ProfileChange> S_PROFILE_CHANGE {"Auth.S_AVATAR_CHANGE"};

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
    static const QStringList& blocked(); // by the user
    // The server has said so. Ends in UsersManager::USER_BLOCK_CHANGED if it is news.
    static void setBlocked(const QString& uid, bool isBlocked);

    // Support entry points, in the server's order.
    static const std::vector<std::shared_ptr<EntryPointVO>>& getPhases();
    static std::shared_ptr<EntryPointVO> getPhaseByID(int id);
    static void removeVIPhase();
    static void updateAfterPhasePush();
    static void refresh(); // another phone of the user may have changed it; ends in AUTH_DATA_UPDATED
    static bool isDialogOpened(); // the invitation to the video identification is on screen
    static std::shared_ptr<MemberVO> getCompanyMemberByUID(const QString& uid);
};
