/*
 * Fills a chat from a server object or its own stored form, merges later partial objects into it
 * and writes the stored form back. setData() reads in a fixed order, because members, title and
 * last message build on the key, type and owner read before them. update() takes a handful of
 * fields and the members, keeping the member records it already holds. Titles and pictures come
 * from what was given or, failing that, from the members; m_wasGroupTitle marks a group title that
 * member changes must not replace.
 */
#include "vo/ChatVO.h"

#include "Config.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Crypter.h"
#include "sys/imageManager/LocalAvatars.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "utils/Urls.h"
#include "utils/findFirst.h"
#include "vo/ChatMessageVO.h"
#include "vo/QuestionVO.h"
#include "vo/company/MemberVO.h"
#include "vo/users/AvatarUrls.h"
#include "vo/users/ContactVO.h"
#include "vo/users/UserCompanyVO.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {
constexpr QChar cipherMark = '!'; // before an enciphered title
constexpr QLatin1String unnamedGroup("private chat"); // the server's word for a group without a title

// Rounds because a product can fall just below the whole number: 1.005 * 1000 is 1004.999...,
// which truncation would turn into 1004 instead of 1005.
qint64 millisecondsOf(double seconds) { return Convert::toInt64(std::round(seconds * 1000)); }

// A colleague's name from the company list wins over the name in the chat; only without one is the
// phonebook asked.
QString resolvedName(const ChatUserVO& user)
{
    const auto colleague = Auth::getCompanyMemberByUID(user.uid());
    return colleague ? colleague->name : PhonebookManager::nameInsteadOfPhone(user.name());
}

// Both setData() and update() go through this, so update() compares addresses in the same secured
// form and sees no change where only the raw text differs.
QString pictureFrom(const QJsonValue& value)
{
    return AvatarUrls::secured(Convert::asText(value), Config::URL_IMAGE());
}

QJsonObject storedUser(const ChatUserVO& user)
{
    QJsonObject stored {{"uid", user.uid()}, {"anonym", user.secretMode() ? 1 : 0}};
    // A role that is null is left out, while an empty one is still written.
    if (!user.role().isNull())
        stored["role"] = user.role();
    // Without a record behind the member, only uid, secrecy and role are stored.
    if (const auto& record = user.userVO()) {
        for (const auto& [key, text] : {std::pair {"username", record->login()}, {"name", record->name()},
                 {"avatar", record->getAvatarURL()}, {"type", record->type()}}) {
            if (!text.isEmpty())
                stored[QLatin1String(key)] = text;
        }
        // The server names staff in the lists of members alone, and the first list fills the record.
        if (const auto& company = record->company())
            stored["cm"] = QJsonObject {{"username", company->name()}};
    }
    return stored;
}
}

ChatVO::ChatVO(const QJsonObject& data)
{
    // An empty object leaves the defaults of the fields, such as the title "Damaged chat" and
    // entry point -1, whereas setData() would overwrite many of them.
    if (!data.isEmpty())
        setData(data);
}

// Unread count, uid, picture, type, access time, owner and members are replaced even when their
// keys are absent. Complaint, creation time, push flag, entry point, question, its status and
// settings keep their old values then.
void ChatVO::setData(const QJsonObject& data)
{
    if (const QJsonValue complaint = data["complaint"_L1]; Convert::isPresent(complaint))
        m_complaint = Convert::toText(complaint);
    m_unreaded = Convert::toInt32(data["unreaded"_L1]);
    m_uid = Convert::toText(data["uid"_L1]);
    m_avatar = pictureFrom(data["avatar"_L1]);
    if (const QJsonValue created = data["created"_L1]; !created.isUndefined())
        m_created = millisecondsOf(Convert::toNumber(created));
    // Must come before the title, which may be enciphered with the chat's key.
    updateSecurityKey(Convert::asText(data["securityKey"_L1]));
    m_type = Convert::toText(data["type"_L1]);
    // Must exist before setUsers(), since makeUser() marks the subscription in it. A refill starts
    // with fresh data, so the mark is found anew from the members.
    if (m_type == ChatRoomType::CHANNEL)
        channelData = ChannelData();
    m_accessed = Convert::toNumber(data["accessed"_L1]);
    // Read before the members, because makeUser() gives the owner's role by comparing with it.
    m_ownerUID = Convert::toText(data["ownerID"_L1]);
    m_usersKnown = Convert::isList(data["users"_L1]);
    // No known members are passed, so each one gets a new record, unlike in update().
    setUsers(Convert::toList(data["users"_L1]), {});
    if (const QJsonValue allowed = data["pushAllowed"_L1]; !allowed.isUndefined())
        m_pushAllowed = Convert::truthy(allowed);
    if (const QJsonValue pid = data["pointID"_L1]; !pid.isUndefined())
        m_pid = Convert::toInt32(pid);
    if (const QJsonValue question = data["qUID"_L1]; !question.isUndefined())
        m_questionID = Convert::toText(question);
    // Who has left may come back.
    if (const QJsonValue status = data["qStatus"_L1]; !status.isUndefined())
        m_queStatus = status == "rejected";
    // Uses showTitle(), not setTitle(): titleFrom() has already decided whether the title was
    // given, and setTitle() would mark every group as named.
    showTitle(titleFrom(data));
    if (const QJsonValue known = data["settings"_L1]; !known.isUndefined())
        settings.update(known);
    // The greeting of a company needs the title.
    if (const QJsonValue message = data["message"_L1]; Convert::isPresent(message["text"]))
        setLastMessage(message.toObject());
    else if (const QJsonObject greets = greeting(); !greets.isEmpty())
        setLastMessage(greets);
}

bool ChatVO::update(const QJsonObject& data)
{
    bool changed = false;
    // Changes a field only if the key is there and the converted value differs: with 5 unread,
    // another 5 does nothing, while 6 is stored and reported. An explicit null counts as present
    // and is converted.
    const auto take = [&](const char* key, auto& field, auto convert) {
        const QJsonValue value = data[QLatin1String(key)];
        if (value.isUndefined() || convert(value) == field)
            return;
        field = convert(value);
        changed = true;
    };
    take("unreaded", m_unreaded, &Convert::toInt32);
    take("avatar", m_avatar, &pictureFrom);
    take("type", m_type, &Convert::toText);
    take("accessed", m_accessed, &Convert::toNumber);
    // Follows the type, which may just have become a channel, and precedes the members. Existing
    // data is kept, so a known subscription survives.
    if (m_type == ChatRoomType::CHANNEL && !channelData)
        channelData = ChannelData();
    // Counts as a change even when the complaint is the same as before.
    if (const QJsonValue complaint = data["complaint"_L1]; Convert::isPresent(complaint)) {
        m_complaint = Convert::toText(complaint);
        changed = true;
    }
    if (changed) {
        // Only an object that changed one of the fields above is remembered; one with nothing but
        // members is not. The key is then overwritten with the chat's own, whatever the object
        // carried.
        m_lastUpdate = data;
        m_lastUpdate["securityKey"_L1] = securityKey();
    }
    if (const QJsonValue members = data["users"_L1]; Convert::isList(members)) {
        m_usersKnown = true;
        // The present list serves as the known one, so whoever holds a member's record goes on
        // seeing its updates.
        setUsers(Convert::toList(members), m_users);
        updateTitle();
    }
    return changed;
}

QString ChatVO::toString() const { return m_lastUpdate.isEmpty() ? "" : Json::write(m_lastUpdate); }

QJsonObject ChatVO::getRawData() const
{
    QJsonArray users;
    for (const auto& user : m_users)
        users.append(storedUser(*user));
    // Times go back to seconds, so 1500 ms is written as 1.5 and read again as 1500. The
    // question's status is written even when empty, because setData() clears the rejection only if
    // the key is present.
    QJsonObject data {{"unreaded", m_unreaded}, {"_unreaded", m_unreaded}, {"uid", m_uid}, {"avatar", avatar()},
        {"created", double(m_created) / 1000}, {"accessed", m_accessed}, {"securityKey", securityKey()},
        {"type", m_type}, {"ownerID", m_ownerUID}, {"users", users}, {"pushAllowed", m_pushAllowed},
        {"qUID", m_questionID}, {"qStatus", m_queStatus ? "rejected" : ""}, {"title", storedTitle()}};
    if (!m_complaint.isEmpty())
        data["complaint"_L1] = m_complaint;
    if (m_messageVO)
        data["message"_L1] = m_messageVO->rawObject();
    // Settings that never arrived are left out, and setData() then leaves its own untouched.
    if (settings.dataReady)
        data["settings"_L1] = settings.getRawData();
    return data;
}

void ChatVO::dispose()
{
    m_isDisposed = true;
    m_lastUpdate = {};
    disposeMessages();
    setLastMessage({});
    // The list is emptied before the members are disposed of, so code that asks this chat
    // meanwhile finds no half-disposed member.
    for (const auto& user : std::exchange(m_users, {}))
        user->dispose();
    m_usersKnown = false;
    settings = {};
    m_question.reset();
    m_avatars.clear();
    updateSecurityKey({});
    showTitle({});
    m_uid = m_avatar = m_type = QString();
    m_accessed = 0;
}

// Keys

void ChatVO::setPin(const QString& pin)
{
    // Set before the messages are told, as they get no pin passed to them. The last message is
    // told separately because it is held apart from the loaded page.
    m_pin = pin;
    for (const auto& message : m_messages)
        message->setPin();
    if (m_messageVO)
        m_messageVO->setPin();
}

// Members

bool ChatVO::isMe(const QString& uid) const { return uid == Auth::uid(); }

bool ChatVO::isBetweenTwo() const { return m_type == ChatRoomType::PRIVATE || m_type == ChatRoomType::QUESTION; }

// Members who are `known` stay the same records. The list changes at the end: making a user tells others of him,
// who may ask this chat.
void ChatVO::setUsers(const QJsonArray& members, const Users& known)
{
    Users users;
    users.reserve(size_t(members.size()));
    for (const QJsonValue value : members) {
        const QJsonObject member = value.toObject();
        // Entries that are not objects become empty ones and are skipped too.
        if (member.isEmpty())
            continue;
        const auto user = findByUid(known, Convert::toText(member["uid"]));
        if (user)
            user->update(member);
        users.push_back(user ? user : makeUser(member));
    }
    m_users.swap(users);
    hideAsker();
}

std::shared_ptr<ChatUserVO> ChatVO::makeUser(const QJsonObject& member)
{
    const auto user = make<ChatUserVO>(member);
    // The owner's role is set before the role is tested below, and it replaces whatever the server
    // sent.
    if (isOwner(user->uid()))
        user->setRole(ChatUserVO::ROLE_OWNER);
    const bool isReader = user->role() == ChatUserVO::ROLE_USER || user->type() == UserVO::TYPE_USER;
    if (channelData && isReader && isMe(user->uid()))
        channelData->subscribed = true;
    return user;
}

std::shared_ptr<ChatUserVO> ChatVO::getUser(const QString& uid) const { return findByUid(m_users, uid); }

std::shared_ptr<ChatUserVO> ChatVO::partner() const
{
    return findFirst(m_users, [&](const auto& user) { return !isMe(user->uid()); });
}

bool ChatVO::isNotebook() const
{
    const auto other = partner();
    return other && other->isNotebook();
}

void ChatVO::addUser(const std::shared_ptr<ChatUserVO>& user)
{
    if (!m_usersKnown || !user)
        return;
    // Replaces a member of the same uid and moves him to the end: adding B to A, B, C gives A, C,
    // B. The title of an unnamed group follows this order once updateTitle() is called.
    m_users.erase(std::remove(m_users.begin(), m_users.end(), getUser(user->uid())), m_users.end());
    m_users.push_back(user);
}

void ChatVO::removeUser(const QString& uid)
{
    const auto user = getUser(uid);
    if (!user)
        return;
    // Outside channels everybody is erased. In a channel only bots are; a moderator loses his role
    // and other members stay as they are.
    if (m_type != ChatRoomType::CHANNEL || user->type() == UserVO::TYPE_BOT)
        m_users.erase(std::remove(m_users.begin(), m_users.end(), user), m_users.end());
    else if (user->isChatModerator())
        user->setRole(ChatUserVO::ROLE_USER);
    updateTitle();
}

bool ChatVO::isModerator(const QString& uid) const
{
    const auto user = getUser(uid);
    return user && user->isChatModerator();
}

QString ChatVO::nameOf(const QString& uid) const
{
    const auto user = getUser(uid);
    if (!user)
        return {};
    return user->secretMode() ? Lang::textIncognito.text() : user->name();
}

// Title

void ChatVO::setTitle(const QString& title)
{
    // From here on updateTitle() leaves a group's title alone. For other types the flag stays
    // false, so a chat between two can be renamed after the partner again.
    m_wasGroupTitle = m_type == ChatRoomType::GROUP;
    showTitle(title);
}

void ChatVO::showTitle(const QString& title)
{
    m_title = title;
    // The shortened forms were made from the old title and would go on showing it.
    truncatedTitle = QString();
    m_truncatedTitles.clear();
}

bool ChatVO::updateTitle()
{
    // Company chats, channels and groups with a given title are never renamed after their members.
    const bool isGroup = m_type == ChatRoomType::GROUP && !m_wasGroupTitle;
    if (m_users.empty() || (!isGroup && !isBetweenTwo()))
        return false;
    const QString title = isGroup ? titleOfMembers() : titleOfPartner();
    if (title == m_title)
        return false;
    showTitle(title);
    return true;
}

// Also sets m_wasGroupTitle, so it is more than a lookup; type, members and key must be in place.
QString ChatVO::titleFrom(const QJsonObject& data)
{
    const QString given = Convert::toText(data["title"_L1]);
    m_wasGroupTitle = false;
    if (m_type == ChatRoomType::COMPANY || m_type == ChatRoomType::CHANNEL)
        return given;
    // The server's placeholder counts as no title in any case of letters, so "Private Chat" leads
    // to the members' names.
    if (m_type == ChatRoomType::GROUP && !given.isEmpty() && given.compare(unnamedGroup, Qt::CaseInsensitive) != 0) {
        m_wasGroupTitle = true;
        return given.startsWith(cipherMark) ? Crypter::decrypt(given.mid(1), chatSecurityKey()) : given;
    }
    if (m_users.empty())
        return "Empty chat";
    return m_type == ChatRoomType::GROUP ? titleOfMembers() : isBetweenTwo() ? titleOfPartner() : "Empty chat";
}

// A title that itself begins with the mark would be deciphered once more when it is read back.
QString ChatVO::storedTitle() const
{
    // Read back as empty, it makes titleFrom() build the names anew.
    if (m_type == ChatRoomType::GROUP && !m_wasGroupTitle)
        return {}; // made of the members, who may change
    if (!m_wasGroupTitle || !m_title.startsWith(cipherMark))
        return m_title;
    // With a key, the title is enciphered behind one mark. Without one, "!Hi" is stored as "!!Hi",
    // and titleFrom() strips the first mark.
    return cipherMark + (chatSecurityKey().isEmpty() ? m_title : Crypter::crypt(m_title, chatSecurityKey()));
}

QString ChatVO::titleOfPartner() const
{
    QString title = "Empty chat";
    for (const auto& user : m_users) {
        if (isMe(user->uid()))
            continue;
        if (user->isNotebook())
            return ContactVO::ownNotesTitle();
        title = user->secretMode() ? "Secret chat" : resolvedName(*user);
    }
    // "Empty chat" means nobody but the signed-in user is there, "unknown chat" that the partner
    // has no name.
    return title.isEmpty() ? "unknown chat" : title;
}

QString ChatVO::titleOfMembers() const
{
    QStringList names;
    for (const auto& user : m_users) {
        // Secret members are left out rather than hinted at: Anna, a secret Ben and Carla give
        // "Anna, Carla". The signed-in user is named as well.
        if (const QString name = user->secretMode() ? QString() : resolvedName(*user); !name.isEmpty())
            names.append(name);
    }
    return names.isEmpty() ? "Secret chat" : names.join(", ");
}

// Picture

QString ChatVO::avatar() const
{
    if (!m_avatar.isEmpty()) {
        const QString ofNetwork = AvatarUrls::ofNetwork(m_avatar);
        // An address that stands for no picture gives null at once, without falling back to the
        // partner's.
        return AvatarUrls::isNone(m_avatar) ? QString() : ofNetwork.isNull() ? m_avatar : ofNetwork;
    }
    const auto other = isBetweenTwo() ? partner() : nullptr;
    return other ? other->avatarURL() : QString();
}

QString ChatVO::avatarURL() const
{
    const QString address = avatar();
    if (address.isEmpty() || AvatarUrls::isNone(address))
        return {};
    // Checked before the rest, since a picture of this device must not be wrapped in a server's
    // address.
    if (LocalAvatars::isLocal(address))
        return address;
    // This address carries the session key, so keep it out of logs.
    if (m_type == ChatRoomType::GROUP)
        return Urls::file(Config::URL_PHP_CORE_SERVER(), Auth::key(), address) + "&type=image";
    return AvatarUrls::viaBank(AvatarUrls::sized(address, int(Config::FINGER_SIZE() * 0.92)));
}
