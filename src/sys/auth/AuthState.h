#pragma once

#include "sys/auth/Auth.h"

#include <QJsonObject>
#include <QString>
#include <QStringList>

#include <map>
#include <memory>
#include <vector>

class EntryPointVO;
class UserBanData;
class UserVO;

// What Auth keeps, and how the server's replies and events fill it.
struct AuthState {
    static AuthState& get();

    static constexpr const char* PROFILE = "mv_tandem_profile";
    static constexpr const char* PROFILE_HASH = "mv_tandem_profile_hash";

    // Session
    QString key = Auth::NO_SESSION;
    QString devID {};
    bool loggingOut = false;
    bool expired = false;
    bool callable = true;
    bool newUser = false;

    // Own profile
    QJsonObject reply {}; // the server's last one, with later changes written into it
    QString storedHash {};
    std::shared_ptr<UserVO> user {};
    QString uid {};
    QString login {};
    QString username {};
    qint64 phone = 0;
    int countryCode = 0;
    QString type {};
    QString companyID {};
    quint32 orbifynID = 0;
    bool showRating = false;
    bool pushAllowed = true;
    QStringList blocked {};
    QString avatar {};
    QString largeAvatar {};
    QString pendingAvatar {}; // the file id of a new one, until the server's profile names it
    QString firstName {};
    QString lastName {};
    std::vector<std::shared_ptr<EntryPointVO>> phases {};
    std::map<QString, std::shared_ptr<UserBanData>> bans {};
    bool identificationKnown = false; // in this run, some entry point led to the video identification
    static constexpr int NOTHING_OFFERED = -1;
    int offeredEntryPoint = NOTHING_OFFERED; // whose identification is to be offered
    bool dialogOpened = false; // the offer is on the screen
    bool refreshing = false;
    bool mustRefresh = false;
    bool mayOffer = false; // the identification, with the next answer
    std::vector<Answer<>> refreshed {}; // who waits for it
    int changing = 0; // changes by the user that the server has not confirmed
    int changed = 0; // an answer that was asked for at a lower count may know nothing of it

    // Takes over a reply with a profile.
    void apply(const QJsonObject& newReply, bool fromServer);
    // Asks the server for the profile, which another phone may have changed. Answers also after a failure.
    void refresh(Answer<> done = {});
    // Around a change by the user: what the server has said before knows nothing of it.
    void beginChange() { ++changing; }
    void endChange();
    // Writes a change into the profile of the reply, which store() keeps for the next start.
    void change(const char* name, const QJsonValue& value);
    void store();
    // Blocked users and the push permission live outside the reply.
    void keepInStep();
    void setShowRating(bool show);
    void setBlocked(const QString& person, bool isBlocked);
    // Follows what the server tells of the own profile.
    void listen();
    // After the end of a session.
    void reset();

private:
    void ask();
};
