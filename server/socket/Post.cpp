#include "socket/Post.h"

#include "Log.h"

#include <QRegularExpression>

namespace {
constexpr int thinkingTime = 150;

void deliver(Bank& bank, Chat& chat, const Message& message)
{
    for (const Link& link : bank.sockets.all()) {
        const User* reader = bank.world.user(link.user);
        if (!reader || !chat.member(reader->uid) || !message.readableBy(reader->uid))
            continue;
        QJsonObject record = bank.wire.message(message, *reader);
        if (reader->uid == message.author && message.mid != 0)
            record["mid"] = message.mid;
        bank.sockets.to(link, "msgAdd", record);
    }
}

QString answerOf(const Bank& bank, const Chat& chat, const User& user, const Message& message)
{
    const QString key = chat.textKey();
    if (user.manner == "echo" && chat.type == "private")
        return message.text;
    if (user.manner == "support" && chat.type == "company")
        return bank.cipher.crypt("Thank you for your message. A colleague will answer soon.", key);
    if (user.manner == "bot" && (chat.type == "private" || message.to == user.uid))
        return bank.cipher.crypt("You wrote: " + bank.cipher.decrypt(message.text, key), key);
    return {};
}

void answer(Bank& bank, Chat& chat, const Message& message)
{
    for (Member& member : chat.members) {
        const User* user = bank.world.user(member.uid);
        const QString text = user && user->uid != message.author ? answerOf(bank, chat, *user, message) : QString();
        if (text.isEmpty())
            continue;
        member.lastRead = message.id;
        QTimer::singleShot(thinkingTime, [&bank, chat = chat.uid, author = user->uid, text] {
            if (Chat* open = bank.world.chat(chat))
                Post::send(bank, *open, *bank.world.user(author), text);
        });
    }
}
}

void Post::send(Bank& bank, Chat& chat, const User& author, const QString& text, qint64 mid)
{
    static const QRegularExpression address("^\\^([^^]+)\\^");
    const QRegularExpressionMatch addressed = address.match(text);
    const QString body = text.mid(addressed.capturedLength());
    QString cipher = body;
    cipher.remove(0, cipher.startsWith(Message::invoiceMark) ? int(qstrlen(Message::invoiceMark)) : 0);
    cipher.remove(0, cipher.startsWith('!') ? 1 : 0);
    if (!bank.cipher.isCipher(cipher))
        Log::refused("message", "its text is not enciphered");

    for (Member& member : chat.members)
        member.hidden = false;
    const Message message
        = bank.world.add(chat, {.author = author.uid, .to = addressed.captured(1), .mid = mid, .text = body});
    if (Member* own = chat.member(author.uid))
        own->lastRead = message.id;
    deliver(bank, chat, message);
    if (author.manner.isEmpty())
        answer(bank, chat, message);
    bank.world.save(chat);
}
