/*
 * Remembers until when each user is marked, from single events and from the whole list that is
 * asked for on every connection. Nothing removes a mark when it runs out: checkForToad() compares
 * its end with the server's time at each call, so no signal tells of that moment. Pay ratings go
 * straight into the user's record.
 */
#include "sys/usersManager/QuestionMarks.h"

#include "sys/auth/OfSession.h"
#include "sys/connectionManager/serverTime.h"
#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "utils/Convert.h"

#include <QHash>

#include <cmath>

namespace {
void askForToads(const FreshRequest::Answered& answered);

struct Toads {
    QHash<QString, double> ends {}; // in the server's seconds
    FreshRequest request {&askForToads};
};

constinit OfSession<Toads> toads;

// True when it is news. A mark without an end lasts as long as the session.
bool take(const QJsonValue& toad)
{
    const QString uid = Convert::toText(toad["uid"]);
    const QJsonValue till = toad["till"];
    const double end = Convert::isPresent(till) ? Convert::toNumber(till) : HUGE_VAL;
    // NaN never equals itself, so it would count as news each time. contains() comes first because
    // [] would insert an end for an unknown user.
    if (uid.isEmpty() || std::isnan(end) || (toads().ends.contains(uid) && toads().ends[uid] == end))
        return false;
    toads().ends[uid] = end;
    return true;
}

void onToad(const QJsonObject& toad)
{
    if (take(toad))
        UsersManager::S_TOAD_UPDATED.invoke();
}

void onToads(const PHPRespond& respond)
{
    // A failed request gives an empty list and leaves the marks as they are.
    const QJsonArray list = respond.error ? QJsonArray() : respond.data.toArray();
    bool isNews = false;
    // Not a short-circuit ||, which would skip take() for the rest of the list after the first
    // news.
    for (const QJsonValue& toad : list)
        isNews |= take(toad);
    if (isNews)
        UsersManager::S_TOAD_UPDATED.invoke();
}

void askForToads(const FreshRequest::Answered& answered)
{
    PHP::call_getToads([=](const PHPRespond& respond) {
        onToads(respond);
        answered(FreshRequest::endOf(respond));
    });
}

void onConnected() { toads().request.want(); }

void onProfile(const QJsonObject& profile)
{
    const QJsonValue rating = profile["payRating"];
    const auto user = UsersManager::getFullUserData(Convert::toText(profile["userUID"]));
    if (!user || !rating.isDouble())
        return;
    user->updateRating(Convert::toInt32(rating));
    UsersManager::S_TOAD_UPDATED.invoke();
}
}

void QuestionMarks::init()
{
    WS::S_CONNECTED.add(&onConnected);
    WSClient::S_USER_TOAD.add(&onToad);
    WSClient::S_USER_PROFILE_UPDATE.add(&onProfile);
}

// A user without a mark has the end 0. With an end of 100 he is marked at 99 and no longer at 100.
bool UsersManager::checkForToad(const QString& uid) { return toads().ends.value(uid, 0) > serverTime(); }
