/*
 * Answers the app's requests about user profiles and blocked people. A handler reads its input
 * from the Call, works on the world's own records and returns JSON; a Refusal thrown on the way
 * turns the request down. Changes to the caller's own User are made in place, so set,
 * setShowRating and release save him afterwards. The table at the end ties request names to
 * handlers.
 */
#include "api/Areas.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace {
constexpr auto noName = "~!~"; // stands for an empty name

// Names travel as base64 of UTF-8. A missing key decodes to an empty string, the same result that
// noName gives.
QString nameIn(const QJsonObject& data, const char* key)
{
    const QString name = QString::fromUtf8(QByteArray::fromBase64(data[QLatin1String(key)].toString().toLatin1()));
    return name == noName ? QString() : name;
}

QJsonValue set(Call& call)
{
    User& me = call.me();
    const QJsonObject data = QJsonDocument::fromJson(call.text("data").toUtf8()).object();
    // The picture is checked before anything is written, so a refused one leaves avatar and names
    // untouched. An empty avatar passes and clears the picture.
    if (data.contains("avatar")) {
        const QString avatar = data["avatar"].toString();
        if (!avatar.isEmpty() && !call.bank.world.files.contains(avatar))
            throw Refusal {"prfl.03 No such picture"};
        me.avatar = avatar;
    }
    // Both parts are replaced together: a name sent without a surname empties the last name. If
    // nothing is left after trimming, the login is shown instead.
    if (data.contains("name")) {
        me.firstName = nameIn(data, "name");
        me.lastName = nameIn(data, "surname");
        const QString name = (me.firstName + " " + me.lastName).trimmed();
        me.name = name.isEmpty() ? me.login : name;
    }
    call.bank.world.save(me);
    return true;
}

QJsonValue saveAvatar(Call& call)
{
    return call.bank.world.keep({.name = "avatar", .owner = call.me().uid}, call.picture("img"));
}

QJsonValue getByUIDs(Call& call)
{
    QJsonArray result;
    // Unknown people and profiles that unlessKnown turns into null are left out, so the reply can
    // be shorter than the list asked for.
    for (const QJsonValue& wanted : call.fields["users"].toArray()) {
        const User* user = call.bank.world.user(wanted["uid"].toString());
        const QJsonValue profile
            = user ? Wire::unlessKnown(call.bank.wire.person(*user), wanted["hash"].toString()) : QJsonValue();
        if (!profile.isNull())
            result.append(profile);
    }
    return result;
}

QJsonValue getUserByPhone(Call& call)
{
    const User* user = call.bank.world.userByPhone(call.bank.cipher.number(call.text("phone")).value_or(0));
    return user ? call.bank.wire.person(*user) : QJsonValue();
}

QJsonValue nothing(Call&) { return QJsonArray(); }

QJsonValue getGallery(Call& call)
{
    const qint64 id = call.number("orbifynid");
    QJsonArray pictures;
    // An unknown id gets an empty list. Otherwise the pictures are p1 to p3, and p1 alone is the
    // main one.
    if (call.bank.world.userOfCommunity(id))
        for (int i = 1; i <= 3; ++i)
            pictures.append(QJsonObject {{"user_id", id}, {"text", ""}, {"main", i == 1 ? "1" : "0"},
                {"gallery_id", QString::number(i)}, {"created", "1700000000"}, {"image_id", "p" + QString::number(i)}});
    return pictures;
}

QJsonValue setShowRating(Call& call)
{
    call.me().showRating = call.flag("val");
    call.bank.world.save(call.me());
    return true;
}

QJsonValue block(Call& call)
{
    call.block(call.user("uid").uid);
    return true;
}

QJsonValue release(Call& call)
{
    const QString uid = call.user("uid").uid;
    if (!call.me().blocks.removeOne(uid))
        throw Refusal {"pbk..02 Not blocked"};
    call.bank.world.save(call.me());
    // The event goes to the caller's own connections, not to the person released.
    call.bank.sockets.toUser(call.me().uid, "userUnblock", QJsonObject {{"uid", uid}});
    return true;
}
}

Methods Areas::profiles()
{
    return {
        {"profile.set", set},
        {"profile.saveAvatar", saveAvatar},
        {"profile.getByUIDs", getByUIDs},
        {"profile.getUserByPhone", getUserByPhone},
        {"profile.latestToads", nothing},
        {"profile.getOrbifynGallery", getGallery},
        {"profile.setShowRating", setShowRating},
        {"block.set", block},
        {"block.release", release},
    };
}
