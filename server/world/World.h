#pragma once

#include "Cipher.h"
#include "Options.h"
#include "world/Records.h"
#include "world/Table.h"

// The people, their talks and files. Each change is written at once.
class World {
public:
    World(const Options& options, const Cipher& cipher, Journal& journal);

    const Options& options;
    const Cipher& cipher;

    Table<User> users;
    std::map<QString, Chat> chats;
    Table<StoredFile> files;

    User* user(const QString& uid);
    User* userByPhone(qint64 phone);
    User* userOfCommunity(qint64 id);
    Chat* chat(const QString& uid);
    Chat* privateChat(const QString& one, const QString& other);

    // Somebody new, with contacts and chats of his own.
    User& settle(qint64 phone);
    User& meet(const QString& name); // and without

    QString newUid(const QString& prefix); // never given before
    Chat& open(Chat chat); // gives uid, key and time where they are missing
    Message& add(Chat& chat, Message message); // gives id, number and time
    void close(const QString& chat);

    QString newSession(const QString& user);
    User* userBySession(const QString& key);
    void endSession(const QString& key);
    void endSessions();

    QString keep(StoredFile file, const QByteArray& bytes); // gives the uid
    void replace(const QString& uid, const QByteArray& bytes);
    void keepThumb(const QString& uid, const QByteArray& bytes);
    QByteArray bytes(const QString& uid, bool thumb) const;
    void erase(const QString& uid);

    void save(const User& user);
    void save(const Chat& chat);
    void save(const Message& message);

    static qint64 now();
    static QString random(int length);
    static QString digestOf(const QString& secret);

private:
    Journal& m_journal;
    Table<Session> m_sessions;
    std::map<QString, QByteArray> m_memory; // files, when there is no folder
    qint64 m_lastId = 5000;
    QMap<QString, int> m_lastUids {{"c", 0}, {"u", 9000}};

    void keepChats();
    QString filePath(const QString& name) const;
    void keepBytes(const QString& name, const QByteArray& bytes);
};
