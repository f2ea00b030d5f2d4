#pragma once

#include "Cipher.h"
#include "Options.h"
#include "world/Records.h"

#include <QFile>
#include <map>

// Everybody and everything that the server knows. Each change is written at once, so that a killed server
// forgets nothing that it has confirmed.
class World {
public:
    World(const Options& options, const Cipher& cipher);

    const Options& options;
    const Cipher& cipher;

    std::map<QString, User> users;
    std::map<QString, Chat> chats;
    std::map<QString, StoredFile> files;

    User* user(const QString& uid);
    User* userByPhone(qint64 phone);
    Chat* chat(const QString& uid);
    Chat* privateChat(const QString& one, const QString& other);

    // Somebody new, with contacts and chats of his own.
    User& settle(qint64 phone);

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
    void save(const StoredFile& file);

    static qint64 now();
    static QString random(int length);

private:
    std::map<QString, Session> sessions;
    std::map<QString, QByteArray> memory; // files, when there is no folder
    QFile journal;
    qint64 lastId = 5000;
    QMap<QString, int> lastUids {{"c", 0}, {"u", 9000}};

    void load();
    void take(const QString& kind, const QJsonValue& record);
    void rewrite();
    void write(const char* kind, const QJsonValue& record);
    QString newUid(const QString& prefix);
    QString filePath(const QString& name) const;
    void keepBytes(const QString& name, const QByteArray& bytes);
};
