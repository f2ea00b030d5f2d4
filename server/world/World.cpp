#include "world/World.h"

#include "Log.h"
#include "world/Json.h"
#include "world/Seed.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QJsonDocument>
#include <QRandomGenerator>
#include <QSaveFile>

namespace {
constexpr auto ownerOnly = QFile::ReadOwner | QFile::WriteOwner;

QString digestOf(const QString& key)
{
    return QString::fromLatin1(QCryptographicHash::hash(key.toUtf8(), QCryptographicHash::Sha256).toHex());
}

QByteArray lineOf(const char* kind, const QJsonValue& record)
{
    return QJsonDocument(QJsonObject {{QLatin1String(kind), record}}).toJson(QJsonDocument::Compact) + '\n';
}

template <class Map> auto* find(Map& map, const QString& uid)
{
    const auto found = map.find(uid);
    return found == map.end() ? nullptr : &found->second;
}
}

World::World(const Options& options, const Cipher& cipher)
    : options(options)
    , cipher(cipher)
{
    if (!options.data.isEmpty()) {
        QDir(options.data).mkpath("files");
        journal.setFileName(options.data + "/world.jsonl");
        load();
    }
    if (users.empty())
        Seed(*this).found();
    if (!options.data.isEmpty())
        rewrite();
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

User* World::user(const QString& uid) { return find(users, uid); }

User* World::userByPhone(qint64 phone)
{
    for (auto& [uid, user] : users)
        if (user.phone == phone && phone != 0)
            return &user;
    return nullptr;
}

Chat* World::chat(const QString& uid) { return find(chats, uid); }

Chat* World::privateChat(const QString& one, const QString& other)
{
    for (auto& [uid, chat] : chats)
        if (chat.type == "private" && chat.member(one) && chat.member(other) && one != other)
            return &chat;
    return nullptr;
}

User& World::settle(qint64 phone)
{
    const QString uid = newUid("u");
    const QString name = "User " + QString::number(phone).right(4);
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
    message.id = ++lastId;
    message.num = chat.messages.empty() ? 1 : chat.messages.back().num + 1;
    message.chat = chat.uid;
    if (message.created == 0)
        message.created = now();
    save(message);
    return chat.messages.emplace_back(std::move(message));
}

void World::close(const QString& chat)
{
    write("gone", chat);
    chats.erase(chat);
}

QString World::newSession(const QString& user)
{
    const QString key = random(40);
    const Session session {digestOf(key), user};
    sessions[session.digest] = session;
    write("session", Json::from(session));
    return key;
}

User* World::userBySession(const QString& key)
{
    const Session* session = find(sessions, digestOf(key));
    return session ? user(session->user) : nullptr;
}

void World::endSession(const QString& key)
{
    const QString digest = digestOf(key);
    if (sessions.erase(digest))
        write("session", Json::from(Session {digest, {}}));
}

void World::endSessions()
{
    for (const auto& [digest, session] : sessions)
        write("session", Json::from(Session {digest, {}}));
    sessions.clear();
}

QString World::keep(StoredFile file, const QByteArray& bytes)
{
    file.uid = random(24);
    keepBytes(file.uid, bytes);
    save(file);
    files[file.uid] = file;
    return file.uid;
}

void World::replace(const QString& uid, const QByteArray& bytes) { keepBytes(uid, bytes); }

void World::keepThumb(const QString& uid, const QByteArray& bytes) { keepBytes(uid + ".thumb", bytes); }

QString World::filePath(const QString& name) const { return options.data + "/files/" + name; }

void World::keepBytes(const QString& name, const QByteArray& bytes)
{
    if (options.data.isEmpty()) {
        memory[name] = bytes;
        return;
    }
    QSaveFile file(filePath(name));
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size() || !file.commit())
        Log::note("Cannot write " + file.fileName() + ": " + file.errorString());
}

QByteArray World::bytes(const QString& uid, bool thumb) const
{
    if (!files.contains(uid))
        return {};
    for (const QString& name : thumb ? QStringList {uid + ".thumb", uid} : QStringList {uid, uid + ".thumb"}) {
        // A picture whose thumbnail came first is empty until its own bytes follow.
        if (const auto kept = memory.find(name); kept != memory.end() && !kept->second.isEmpty())
            return kept->second;
        QFile file(filePath(name));
        if (!options.data.isEmpty() && file.size() > 0 && file.open(QIODevice::ReadOnly))
            return file.readAll();
    }
    return {};
}

void World::erase(const QString& uid)
{
    if (!files.erase(uid))
        return;
    write("gone", uid);
    for (const QString& name : {uid, uid + ".thumb"}) {
        memory.erase(name);
        if (!options.data.isEmpty())
            QFile::remove(filePath(name));
    }
}

void World::save(const User& user) { write("user", Json::from(user)); }

void World::save(const Chat& chat) { write("chat", Json::from(chat)); }

void World::save(const Message& message) { write("message", Json::from(message)); }

void World::save(const StoredFile& file) { write("file", Json::from(file)); }

QString World::newUid(const QString& prefix)
{
    ++lastUids[prefix];
    write("lastUids", Json::from(lastUids));
    return prefix + QString::number(lastUids[prefix]);
}

void World::write(const char* kind, const QJsonValue& record)
{
    if (!journal.isOpen())
        return;
    const QByteArray line = lineOf(kind, record);
    if (journal.write(line) != line.size() || !journal.flush())
        Log::note("Cannot write " + journal.fileName() + ": " + journal.errorString());
}

void World::load()
{
    if (!journal.open(QIODevice::ReadOnly))
        return;
    while (!journal.atEnd()) {
        // A line that a killed server left half-written reads as nothing.
        const QJsonObject entry = QJsonDocument::fromJson(journal.readLine()).object();
        for (auto field = entry.begin(); field != entry.end(); ++field)
            take(field.key(), field.value());
    }
    journal.close();
}

void World::take(const QString& kind, const QJsonValue& record)
{
    const auto read = [&]<class T>(T value) {
        Json::to(value, record);
        return value;
    };
    if (kind == "user") {
        const User user = read(User {});
        users[user.uid] = user;
    } else if (kind == "chat") {
        Chat chat = read(Chat {});
        chat.messages = std::move(chats[chat.uid].messages);
        chats[chat.uid] = std::move(chat);
    } else if (kind == "message") {
        const Message message = read(Message {});
        auto& messages = chats[message.chat].messages;
        const auto place = std::ranges::lower_bound(messages, message.id, {}, &Message::id);
        if (place != messages.end() && place->id == message.id)
            *place = message;
        else
            messages.insert(place, message);
        lastId = std::max(lastId, message.id);
    } else if (kind == "session") {
        const Session session = read(Session {});
        if (session.user.isEmpty())
            sessions.erase(session.digest);
        else
            sessions[session.digest] = session;
    } else if (kind == "file") {
        const StoredFile file = read(StoredFile {});
        files[file.uid] = file;
    } else if (kind == "gone") {
        files.erase(record.toString());
        chats.erase(record.toString());
    } else if (kind == "lastUids") {
        Json::to(lastUids, record);
    }
}

// Starts the journal anew with what holds now.
void World::rewrite()
{
    QSaveFile fresh(journal.fileName());
    bool written = fresh.open(QIODevice::WriteOnly) && fresh.setPermissions(ownerOnly);
    const auto put = [&](const char* kind, const QJsonValue& record) {
        const QByteArray line = lineOf(kind, record);
        written = written && fresh.write(line) == line.size();
    };
    put("lastUids", Json::from(lastUids));
    for (const auto& [uid, user] : users)
        put("user", Json::from(user));
    for (const auto& [uid, file] : files)
        put("file", Json::from(file));
    for (const auto& [digest, session] : sessions)
        put("session", Json::from(session));
    for (const auto& [uid, chat] : chats) {
        put("chat", Json::from(chat));
        for (const Message& message : chat.messages)
            put("message", Json::from(message));
    }
    if (!written || !fresh.commit() || !journal.open(QIODevice::Append))
        qFatal("Cannot write %s", qPrintable(journal.fileName()));
}
