/*
 * Turns users, chats, messages and bans into the JSON that apps read. Larger objects are built
 * from smaller ones: a session extends a person, and a chat embeds its people and the last message
 * for its reader. Chats and messages are shaped for one reader, so the result for one user must
 * not be handed to another. World and paid bans are held by reference and must outlive this
 * object.
 */
#include "Wire.h"

#include "Picture.h"
#include "bans/PaidBans.h"
#include "world/Lot.h"
#include "world/Payload.h"

#include <QCryptographicHash>
#include <QJsonArray>
#include <QJsonDocument>

namespace {
const QJsonObject identification {{"ep", 133}, {"full", "Video identification"}, {"short", "VI"}, {"msg", "Welcome"},
    {"status", 1}, {"vi", 1}, {"visibility", "visible"}};
}

Wire::Wire(const World& world, const PaidBans& bans)
    : m_world(world)
    , m_bans(bans)
{
}

// An unknown uid gives a shared placeholder instead of a failure, so a message whose author is
// gone can still be shown, with an empty user_uid.
const User& Wire::known(const QString& uid) const
{
    static const User nobody {.uid = "", .name = "Deleted user"};
    const auto found = m_world.users.find(uid);
    return found == m_world.users.end() ? nobody : found->second;
}

// QJsonObject keeps its keys sorted, so pages with equal content give equal text and equal hashes,
// whatever the order in which they were filled.
QString Wire::hash(const QJsonObject& page)
{
    return QString::fromLatin1(
        QCryptographicHash::hash(QJsonDocument(page).toJson(QJsonDocument::Compact), QCryptographicHash::Md5).toHex());
}

// The hash is taken before it is added as a field, so it describes the content alone. Hashing a
// returned page again would give another value. The page is a copy; the caller's stays without the
// field.
QJsonValue Wire::unlessKnown(QJsonObject page, const QString& known)
{
    const QString own = hash(page);
    page["hash"] = own;
    return own == known ? QJsonValue() : page;
}

QJsonValue Wire::picture(const QString& file) const
{
    if (file.isEmpty())
        return {};
    // Generated pictures stand in for those of the image server.
    return file.startsWith(Picture::prefix) ? address + "imageserver/img/" + file + "/240_3/image.jpg"
                                            : address + "?method=files.get&uid=" + file + "&key=web&type=image";
}

QJsonValue Wire::avatar(const User& user) const { return picture(user.avatar); }

QJsonObject Wire::person(const User& user) const
{
    QJsonObject result {{"uid", user.uid}, {"username", user.login}, {"name", user.name}, {"avatar", avatar(user)},
        {"type", user.type}, {"created", user.created}, {"payRating", user.payRating}};
    // The field is left out at 0 here, while session() gives it in any case.
    if (user.communityId != 0)
        result["orbifynid"] = user.communityId;
    if (const PaidBan* ban = m_bans.inForce(user.uid, PaidBan::ban))
        result["paidBan"] = m_bans.show(*ban);
    if (const PaidBan* protection = m_bans.inForce(user.uid, PaidBan::protection))
        result["paidProtection"] = QJsonObject {
            {"id", protection->uid.toInt()}, {"canceled", protection->canceled}, {"payer_uid", protection->payer}};
    return result;
}

QJsonObject Wire::visitor(const Chat& chat, const User& user) const
{
    // A secret member keeps the uid but loses name and picture. Somebody who is no member of the
    // chat is shown in full.
    if (const Member* member = chat.member(user.uid); member && member->secret)
        return {{"userUid", user.uid}, {"name", ""}, {"avatar", QJsonValue()}};
    return {{"userUid", user.uid}, {"name", user.name}, {"avatar", avatar(user)}};
}

QJsonArray Wire::people(const QStringList& uids) const
{
    QJsonArray result;
    // Unknown uids are skipped, where known() would turn them into placeholders, so the result may
    // be shorter than the list.
    for (const QString& uid : uids)
        if (m_world.users.contains(uid))
            result.append(person(known(uid)));
    return result;
}

QJsonObject Wire::session(const User& user, const QString& key) const
{
    const QJsonObject names {{"avatar", avatar(user)}, {"avatar_large", avatar(user)}, {"friendsOnly", "0"},
        {"ignoreGuests", "0"}, {"spoken_languages", QJsonArray()}, {"firstname", user.firstName},
        {"lastname", user.lastName}};
    QJsonObject profile = person(user);
    const QJsonObject own {{"phone", user.phone}, {"companyID", ""}, {"showRating", user.showRating},
        {"created", QString::number(user.created)}, {"orbifynid", user.communityId},
        {"blocks", QJsonArray::fromStringList(user.blocks)}, {"pushAllowed", user.push},
        {"phase", Lot::of(user.phone).identification ? QJsonArray {identification} : QJsonArray()}, {"orbifyn", names}};
    // Own fields replace those of person() with the same key: "created" becomes text, and
    // "orbifynid" is there even when it is 0.
    for (auto field = own.begin(); field != own.end(); ++field)
        profile[field.key()] = field.value();
    return {{"authKey", key}, {"firstInstall", false}, {"newUser", false}, {"profile", profile}};
}

QJsonObject Wire::settings(const Chat& channel) const
{
    QJsonObject result;
    for (auto setting = channel.settings.begin(); setting != channel.settings.end(); ++setting)
        result[setting.key()] = setting.value();
    return result;
}

QJsonObject Wire::chat(const Chat& chat, const User& reader) const
{
    const bool everybody = chat.type == "group" || chat.type == "public";
    QJsonArray users;
    for (const Member& member : chat.members) {
        // Groups and public chats list the reader among the members; in other chats the list holds
        // only the other side.
        if (member.uid == reader.uid && !everybody)
            continue;
        // Secret members still see themselves in full; everybody else gets only their uid and a
        // mark.
        const bool isHidden = member.secret && member.uid != reader.uid;
        QJsonObject user = isHidden ? QJsonObject {{"uid", member.uid}, {"anonym", true}} : person(known(member.uid));
        if (chat.type == "company")
            user["cm"] = QJsonObject {{"username", user["name"]}};
        if (everybody)
            user["role"] = member.role;
        users.append(user);
    }
    const Message* last = chat.lastFor(reader.uid);
    const Member* own = chat.member(reader.uid);
    // A chat without a message for this reader counts as accessed when it was created, and its
    // "message" is null. Push is reported as allowed for a reader who is no member, since there is
    // no setting to consult.
    QJsonObject result {{"uid", chat.uid}, {"type", chat.type}, {"title", chat.title}, {"created", chat.created},
        {"accessed", last ? last->created : chat.created}, {"ownerID", chat.owner}, {"securityKey", chat.key},
        {"users", users}, {"unreaded", chat.unreadFor(reader.uid)}, {"pushAllowed", !own || own->push},
        {"avatar", chat.avatar.isEmpty() ? QJsonValue() : chat.avatar},
        {"message", last ? message(*last, reader) : QJsonValue()}};
    if (!chat.question.isEmpty()) {
        result["qUID"] = chat.question;
        // Only a rejection is told to the app; another verdict goes out as empty text, just like
        // none.
        result["qStatus"] = chat.verdict == "rejected" ? chat.verdict : "";
        result["complaint"] = chat.complaint.isEmpty() ? QJsonValue() : chat.complaint;
    }
    if (chat.type == "company")
        result["pointID"] = chat.entryPoint;
    // Apps make the address of a group's picture themselves, with their key.
    if (chat.type == "public") {
        result["settings"] = settings(chat);
        // Replaces the bare file uid, set above, by a full link.
        result["avatar"] = picture(chat.avatar);
    }
    return result;
}

QJsonObject Wire::message(const Message& message, const User& reader) const
{
    const User& author = known(message.author);
    QJsonValue reaction;
    // The reaction is JSON packed as text inside the JSON: with three likes, one of them the
    // reader's, like is 3 and mine is 1. Without the reader's like, mine is null; without any
    // likes the whole reaction is null.
    if (!message.likes.isEmpty()) {
        const QJsonObject likes {{"like", message.likes.size()},
            {"mine", message.likes.contains(reader.uid) ? QJsonValue(1) : QJsonValue()}};
        reaction = QString::fromUtf8(QJsonDocument(likes).toJson(QJsonDocument::Compact));
    }
    // The chat of the message must be in the world, because its record is needed to seal the text.
    QJsonObject result {{"id", message.id}, {"num", message.num}, {"chatUID", message.chat}, {"chat_uid", message.chat},
        {"user_uid", author.uid}, {"user_name", author.name}, {"user_avatar", avatar(author)},
        {"created", message.created},
        {"text", Payload::sealed(m_world.cipher, m_world.chats.at(message.chat), message.text, address)},
        {"status", "created"}, {"reaction", reaction}};
    // The mark is set for every reader, but authors keep seeing their own name and picture on what
    // they wrote.
    if (message.anonymous) {
        result["anonymous"] = true;
        if (author.uid != reader.uid) {
            result["user_name"] = "";
            result["user_avatar"] = QJsonValue();
        }
    }
    return result;
}

QJsonObject Wire::ban(const Ban& ban) const
{
    return {{"created", ban.created}, {"canceled", ban.end}, {"reason", ban.reason}, {"moderator", ban.moderator}};
}
