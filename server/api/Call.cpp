/*
 * Reads the JSON fields of a request as typed values and finds the users and chats they name, so
 * that the API methods need no checks of their own for them. What cannot be found or is not
 * allowed is thrown as a Refusal. The lookups build on each other: ownChat() narrows chat(), and
 * moderated() narrows channel(). They return references to the stored objects, so a change takes
 * effect at once but still has to be saved.
 */
#include "api/Call.h"

#include <QJsonArray>

QString Call::text(const char* name) const { return fields[QLatin1String(name)].toVariant().toString(); }

// Digits in a string count like a JSON number; a missing or unreadable field gives 0.
qint64 Call::number(const char* name) const { return fields[QLatin1String(name)].toVariant().toLongLong(); }

bool Call::flag(const char* name) const { return fields[QLatin1String(name)].toVariant().toBool(); }

QStringList Call::texts(const char* name) const { return fields[QLatin1String(name)].toVariant().toStringList(); }

QString Call::base64(const char* name) const
{
    return QString::fromUtf8(QByteArray::fromBase64(text(name).toLatin1()));
}

QByteArray Call::picture(const char* name) const
{
    const QByteArray address = text(name).toLatin1();
    // Decoding starts after the comma of the header. Without a comma indexOf() gives -1, so mid()
    // starts at 0 and takes the whole text.
    const auto bytes = QByteArray::fromBase64Encoding(
        address.mid(address.indexOf(',') + 1), QByteArray::AbortOnBase64DecodingErrors);
    // An empty text decodes without an error, hence the second test.
    if (!bytes || (*bytes).isEmpty())
        throw Refusal {"file.02 No picture in " + QString::fromLatin1(name)};
    return *bytes;
}

User& Call::user(const char* name) const
{
    User* found = bank.world.user(text(name));
    if (!found)
        throw Refusal {"prfl.02 No user " + text(name)};
    return *found;
}

Chat& Call::chat(const char* name) const
{
    Chat* found = bank.world.chat(text(name));
    if (!found)
        throw Refusal {"chat.02 No chat " + text(name)};
    if (!found->admits(me().uid))
        throw Refusal {"chat.04 No access"};
    return *found;
}

Chat& Call::ownChat(const char* name) const
{
    Chat& found = chat(name);
    if (!found.member(me().uid))
        throw Refusal {"chat.07 User is not in the chat"};
    return found;
}

Chat& Call::channel(const char* name) const
{
    Chat* found = bank.world.chat(text(name));
    if (!found || found->type != "public")
        throw Refusal {"irc..02 No channel " + text(name)};
    return *found;
}

Chat& Call::moderated(const char* name) const
{
    Chat& found = channel(name);
    if (!found.isModerator(me().uid))
        throw Refusal {"irc..04 No access"};
    return found;
}

QJsonValue Call::show(const Chat& chat) const { return bank.wire.chat(chat, me()); }

void Call::block(const QString& uid)
{
    if (me().blocks.contains(uid))
        throw Refusal {"block04 Blocked already"};
    me().blocks.append(uid);
    bank.world.save(me());
    // The event goes to the caller's own sockets, not to the blocked user.
    bank.sockets.toUser(me().uid, "userBlock", QJsonObject {{"uid", uid}});
}
