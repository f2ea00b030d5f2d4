/*
 * Carries a message from its sender to the readers. Sending splits off the address, stores the
 * message, delivers it to each link that may read it, and then lets the questions and the
 * residents hear it. Residents answer later through the same send. Changing a text is shorter: it
 * is replaced, saved and told to the members.
 */
#include "socket/Post.h"

#include "Log.h"
#include "socket/Residents.h"

#include <QRegularExpression>

namespace {
void deliver(Bank& bank, Chat& chat, const Message& message)
{
    // Goes by links and not by members, so each device gets a record made for its own reader.
    for (const Link& link : bank.sockets.all()) {
        const User* reader = bank.world.user(link.user);
        if (!reader || !link.follows(chat) || chat.isBanned(reader->uid, World::now())
            || !message.readableBy(reader->uid))
            continue;
        QJsonObject record = bank.wire.message(message, *reader);
        if (reader->uid == message.author && message.mid != 0)
            record["mid"] = message.mid;
        bank.sockets.to(link, "msgAdd", record);
    }
}

}

void Post::send(Bank& bank, Chat& chat, const User& author, const QString& text, qint64 mid, bool anonymous)
{
    // The addressee may stand in front between two carets: "^u7^abc" gives "u7" and the body
    // "abc". Without a match the captured length is 0 and the whole text is the body.
    static const QRegularExpression address("^\\^([^^]+)\\^");
    const QRegularExpressionMatch addressed = address.match(text);
    const QString body = text.mid(addressed.capturedLength());
    // The marks are cut from a copy, for the check alone; the stored body keeps them. A text that
    // fails is logged and still sent.
    QString cipher = body;
    cipher.remove(0, cipher.startsWith(Message::invoiceMark) ? int(qstrlen(Message::invoiceMark)) : 0);
    cipher.remove(0, cipher.startsWith('!') ? 1 : 0);
    if (!bank.cipher.isCipher(cipher))
        Log::refused("message", "its text is not enciphered");

    for (Member& member : chat.members)
        member.hidden = false;
    // May be null, as one can write in a channel without being a member. A secret member stays
    // without a name even if his app did not ask for it.
    Member* own = chat.member(author.uid);
    const Message message = bank.world.add(chat,
        {.author = author.uid,
            .to = addressed.captured(1),
            .mid = mid,
            .text = body,
            .anonymous = anonymous || (own && own->secret)});
    deliver(bank, chat, message);
    bank.questions.hear(chat, author);
    // An author with a manner is a resident himself. If others heard him, two of them in one chat
    // could answer each other without end.
    if (author.manner.isEmpty())
        Residents::hear(bank, chat, message);
    bank.world.save(chat);
}

void Post::change(Bank& bank, const Chat& chat, Message& message, const QString& text)
{
    message.text = text;
    bank.world.save(message);
    bank.sockets.toMembers(chat, "msgChange",
        QJsonObject {{"chatUID", chat.uid}, {"id", message.id}, {"text", text}, {"status", "created"}});
}
