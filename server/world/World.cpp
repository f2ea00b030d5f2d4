/*
 * Holds the server's users, chats, files and sessions in maps and writes their changes to the
 * journal. The constructor registers how each kind of record is taken in and given out, so the
 * maps can be filled from the journal. Chats do this by hand rather than through Table, because
 * messages sit inside their chat in memory but have records of their own. Code that alters a user,
 * chat or message in place must call save afterwards. The bytes of files stay out of the journal:
 * they go to the data folder or, when none is set, to memory.
 */
#include "world/World.h"

#include "Log.h"
#include "Sample.h"
#include "world/Seed.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QRandomGenerator>
#include <QSaveFile>

namespace {
// "+33 06 ..." and "+33 6 ..." are one phone.
qint64 withoutFrenchZero(qint64 phone)
{
    // 330'612'345'678 divides to 330 and becomes 33'612'345'678; a number already without the zero
    // divides to 33 and stays as it is.
    return phone / 1'000'000'000 == 330 ? phone - 330'000'000'000 + 33'000'000'000 : phone;
}
}

World::World(const Options& options, const Cipher& cipher, Journal& journal)
    : options(options)
    , cipher(cipher)
    , users(journal, "user")
    , files(journal, "file")
    , m_journal(journal)
    , m_sessions(journal, "session")
{
    if (!options.data.isEmpty())
        QDir(options.data).mkpath("files");
    keepChats();
    journal.add("lastUids",
        {[this](const QJsonValue& json) { Json::to(m_lastUids, json); },
            [this](const Journal::Give& give) { give(Json::from(m_lastUids)); }});
}

// Messages are stored one by one, beside their chats.
void World::keepChats()
{
    m_journal.add("chat",
        {[this](const QJsonValue& json) {
             Chat chat;
             Json::to(chat, json);
             // A later record of the same chat replaces it, so the messages gathered so far are
             // moved over first or they would be lost.
             chat.messages = std::move(chats[chat.uid].messages);
             chats[chat.uid] = std::move(chat);
         },
            [this](const Journal::Give& give) {
                for (const auto& [uid, chat] : chats)
                    give(Json::from(chat));
            }});
    m_journal.add("no chat", {[this](const QJsonValue& uid) { chats.erase(uid.toString()); }});
    m_journal.add("message",
        {[this](const QJsonValue& json) {
             Message message;
             Json::to(message, json);
             // New ids go on from the highest one read, so add never gives out an id that a record
             // already uses.
             m_lastId = std::max(m_lastId, message.id);
             // This creates the chat if its messages are read before it; the chat record then
             // takes them over.
             auto& messages = chats[message.chat].messages;
             // Messages stay sorted by id, and a second record with the same id replaces the
             // first. With 5001 and 5003 present, 5002 goes between them, while another 5003
             // overwrites the old one.
             const auto place = std::ranges::lower_bound(messages, message.id, {}, &Message::id);
             if (place != messages.end() && place->id == message.id)
                 *place = std::move(message);
             else
                 messages.insert(place, std::move(message));
         },
            [this](const Journal::Give& give) {
                for (const auto& [uid, chat] : chats)
                    for (const Message& message : chat.messages)
                        give(Json::from(message));
            }});
}

qint64 World::now() { return QDateTime::currentSecsSinceEpoch(); }

QString World::random(int length)
{
    static const QString letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    QString result;
    for (int i = 0; i < length; ++i)
        result += letters[QRandomGenerator::system()->bounded(int(letters.size()))];
    return result;
}

// The same secret gives the same 64 hex digits, so a digest can serve as the key of a lookup.
QString World::digestOf(const QString& secret)
{
    return QString::fromLatin1(QCryptographicHash::hash(secret.toUtf8(), QCryptographicHash::Sha256).toHex());
}

User* World::user(const QString& uid) { return users.known(uid); }

User* World::userByPhone(qint64 phone)
{
    // Both sides are brought to one form before comparing. Zero means no phone here and must not
    // find the users who have none.
    for (auto& [uid, user] : users)
        if (phone != 0 && withoutFrenchZero(user.phone) == withoutFrenchZero(phone))
            return &user;
    return nullptr;
}

User* World::userOfCommunity(qint64 id)
{
    for (auto& [uid, user] : users)
        if (id != 0 && user.communityId == id)
            return &user;
    return nullptr;
}

Chat* World::chat(const QString& uid)
{
    const auto found = chats.find(uid);
    return found == chats.end() ? nullptr : &found->second;
}

// Two equal uids find nothing; without that check they would match the first private chat of that
// one member.
Chat* World::privateChat(const QString& one, const QString& other)
{
    for (auto& [uid, chat] : chats)
        if (chat.type == "private" && chat.member(one) && chat.member(other) && one != other)
            return &chat;
    return nullptr;
}

User& World::settle(qint64 written)
{
    const qint64 phone = withoutFrenchZero(written);
    const QString uid = newUid("u");
    const QString name = "User " + QString::number(phone).right(4);
    // The user enters the map before moveIn, which gets a reference to the stored record, and is
    // saved only afterwards, so that changes made there are written too. Phone 33612345678 gives
    // the login "user33612345678" and the name "User 5678".
    User& user = users[uid] = {.uid = uid,
        .login = "user" + QString::number(phone),
        .name = name,
        .phone = phone,
        .created = now(),
        .firstName = name};
    Seed(*this).moveIn(user);
    save(user);
    return user;
}

User& World::meet(const QString& name)
{
    const QString uid = newUid("u");
    return users.keep({.uid = uid, .login = name.toLower() + uid, .name = name, .created = now()});
}

// A uid that is already set is kept, and a chat open under the same uid is replaced.
Chat& World::open(Chat chat)
{
    if (chat.uid.isEmpty())
        chat.uid = newUid("c");
    if (chat.key.isEmpty())
        chat.key = random(32);
    if (chat.created == 0)
        chat.created = now();
    save(chat);
    return chats[chat.uid] = std::move(chat);
}

Message& World::add(Chat& chat, Message message)
{
    // The id counts through all chats, while num counts within this one, from 1. As the new id is
    // the highest so far, adding at the end keeps the order that keepChats searches by.
    message.id = ++m_lastId;
    message.num = chat.messages.empty() ? 1 : chat.messages.back().num + 1;
    message.chat = chat.uid;
    if (message.created == 0)
        message.created = now();
    save(message);
    return chat.messages.emplace_back(std::move(message));
}

// The messages live inside the chat, so this one record removes them as well.
void World::close(const QString& chat)
{
    m_journal.write("no chat", chat);
    chats.erase(chat);
}

// Only the digest is stored. The key itself is returned here and can't be read back later, so
// userBySession and endSession digest what they are given.
QString World::newSession(const QString& user)
{
    const QString key = random(40);
    m_sessions.keep({digestOf(key), user});
    return key;
}

User* World::userBySession(const QString& key)
{
    const Session* session = m_sessions.known(digestOf(key));
    return session ? user(session->user) : nullptr;
}

void World::endSession(const QString& key) { m_sessions.drop(digestOf(key)); }

void World::endSessions()
{
    // Each drop erases the first session, so the loop starts from begin again. The key is copied
    // because the original dies with its record.
    while (!m_sessions.empty())
        m_sessions.drop(QString(m_sessions.begin()->first));
}

// A uid set by the caller is overwritten. The bytes are stored before the record that refers to
// them.
QString World::keep(StoredFile file, const QByteArray& bytes)
{
    file.uid = random(24);
    keepBytes(file.uid, bytes);
    return files.keep(std::move(file)).uid;
}

void World::replace(const QString& uid, const QByteArray& bytes) { keepBytes(uid, bytes); }

void World::keepThumb(const QString& uid, const QByteArray& bytes) { keepBytes(uid + ".thumb", bytes); }

QString World::filePath(const QString& name) const { return options.data + "/files/" + name; }

void World::keepBytes(const QString& name, const QByteArray& bytes)
{
    if (options.data.isEmpty()) {
        m_memory[name] = bytes;
        return;
    }
    // QSaveFile puts the new content in place only at commit, so a failed write leaves the old
    // file whole. The failure is logged, and callers aren't told.
    QSaveFile file(filePath(name));
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size() || !file.commit())
        Log::note("Cannot write " + file.fileName() + ": " + file.errorString());
}

// Looks for the wanted form first, then for the other one, so a missing thumbnail falls back to
// the full picture and the reverse. For each name memory comes before the folder. If neither has
// bytes, a sample is made with the text key of the file's chat; without a sample or a chat the
// result is empty.
QByteArray World::bytes(const QString& uid, bool thumb) const
{
    const auto file = files.find(uid);
    if (file == files.end())
        return {};
    for (const QString& name : thumb ? QStringList {uid + ".thumb", uid} : QStringList {uid, uid + ".thumb"}) {
        // A picture whose thumbnail came first is empty until its own bytes follow.
        if (const auto kept = m_memory.find(name); kept != m_memory.end() && !kept->second.isEmpty())
            return kept->second;
        QFile stored(filePath(name));
        if (!options.data.isEmpty() && stored.size() > 0 && stored.open(QIODevice::ReadOnly))
            return stored.readAll();
    }
    const auto home = chats.find(file->second.chat);
    return file->second.sample.isEmpty() || home == chats.end()
        ? QByteArray()
        : Sample::of(file->second.sample, file->second.name, thumb, home->second.textKey().toLatin1());
}

// An unknown uid ends here before any bytes are touched. Otherwise the picture and its thumbnail
// both go, from memory and from the folder.
void World::erase(const QString& uid)
{
    if (!files.drop(uid))
        return;
    for (const QString& name : {uid, uid + ".thumb"}) {
        m_memory.erase(name);
        if (!options.data.isEmpty())
            QFile::remove(filePath(name));
    }
}

void World::save(const User& user) { users.save(user); }

void World::save(const Chat& chat) { m_journal.write("chat", Json::from(chat)); }

void World::save(const Message& message) { m_journal.write("message", Json::from(message)); }

// The counters are written before the uid is handed out, so it isn't given again after the journal
// is read back. The first user gets u9001 and the first chat c1; a new prefix starts at 1.
QString World::newUid(const QString& prefix)
{
    ++m_lastUids[prefix];
    m_journal.write("lastUids", Json::from(m_lastUids));
    return prefix + QString::number(m_lastUids[prefix]);
}
