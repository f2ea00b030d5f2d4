/*
 * Lets users with a manner act like people at an app. For a new message, hear chooses what each
 * such member does: pay an invoice, answer with a text, or stay silent. The deed then runs in two
 * timed steps: he reads, enters and types, and later acts and leaves. Answers go out through Post,
 * which does not bring a resident's message back here, so the chain ends after one answer.
 */
#include "socket/Residents.h"

#include "socket/Post.h"
#include "world/Payload.h"

#include <QRegularExpression>

namespace {
constexpr int readingTime = 150;
constexpr int writingTime = 1000;

// What somebody asks for by plain words, as in "invoice 12.50 EUR".
QJsonObject wishIn(Bank& bank, const Chat& chat, const User& asked, const Message& message)
{
    // Phones begin a message with a capital letter.
    static const QRegularExpression form("^([iI]nvoice|[pP]uzzle) ([0-9.]+) ([A-Z]{3})$");
    // The whole text has to fit: "puzzle 3 EUR" is a wish, "puzzle 3 eur" is not, since the
    // currency needs three capitals. An empty object means that nothing was wished for.
    const auto wish = form.match(bank.cipher.decrypt(message.text, chat.textKey()));
    if (!wish.hasMatch())
        return {};
    const double amount = wish.captured(2).toDouble();
    const QString currency = wish.captured(3);
    return wish.captured(1).toLower() == "puzzle"
        ? Payload::puzzle(bank.world, chat, amount, currency)
        : Payload::invoice(asked, *bank.world.user(message.author), amount, currency, "Lunch");
}

QString botAnswer(const Bank& bank, const Chat& chat, const User& bot, const Message& message)
{
    const QString text = bank.cipher.decrypt(message.text, chat.textKey());
    // Only the bot's name is put in lower case, not the message: a bot called "Helper" shows its
    // menu for "bot:helper menu", while "Bot:helper menu" is just repeated.
    if (text == "bot:" + bot.name.toLower() + " menu")
        return Payload::seal(bank.cipher, chat, Payload::botMenu());
    return bank.cipher.crypt("You wrote: " + text, chat.textKey());
}

QString answerOf(Bank& bank, const Chat& chat, const User& user, const Message& message)
{
    if (user.manner == "echo" && (chat.type == "private" || chat.type == "que")) {
        // A notice of this type is no talk and must not be echoed: one whose method begins with
        // "satisfy" is thanked for, the others get no answer.
        const QJsonObject notice = Payload::open(bank.cipher, chat, message.text);
        if (notice["type"].toString().toLower() == "ravlo")
            return notice["method"].toString().startsWith("satisfy")
                ? bank.cipher.crypt("You are welcome!", chat.textKey())
                : QString();
        const QJsonObject wish = wishIn(bank, chat, user, message);
        // The echo is the message's own cipher, unopened; it goes back into the same chat, where
        // the same key holds.
        return wish.isEmpty() ? message.text : Payload::seal(bank.cipher, chat, wish);
    }
    if (user.manner == "support" && chat.type == "company")
        return bank.cipher.crypt("Thank you for your message. A colleague will answer soon.", chat.textKey());
    // In a private chat the bot answers each text, elsewhere only one that is addressed to him.
    if (user.manner == "bot" && (chat.type == "private" || message.to == user.uid))
        return botAnswer(bank, chat, user, message);
    return {};
}

void pay(Bank& bank, Chat& chat, User& payer, qint64 id)
{
    Message* message = chat.message(id);
    QJsonObject invoice = message ? Payload::open(bank.cipher, chat, message->text) : QJsonObject();
    // A missing message leaves an empty object, whose status is not 0, so this ends before the
    // message is touched. Nothing is given unless the status is 0; the change to 3 below keeps the
    // same invoice from being paid twice.
    if (invoice["status"] != 0 || !bank.payments.give(payer, *bank.world.user(message->author), invoice))
        return;
    invoice["status"] = 3;
    Post::change(bank, chat, *message, Payload::seal(bank.cipher, chat, invoice));
}

// Reads, writes for a while, and then does what he has to do.
template <class Deed> void after(Bank& bank, const Chat& chat, const User& user, const Deed& deed)
{
    // Keeps uids instead of references, because the chat may be gone when the timer fires; it is
    // looked up again, and without it the step is dropped.
    const auto later = [&bank, chat = chat.uid, user = user.uid](int time, const auto& step) {
        QTimer::singleShot(time, [&bank, chat, user, step] {
            if (Chat* open = bank.world.chat(chat))
                step(*open, *bank.world.user(user));
        });
    };
    later(readingTime, [&bank](Chat& open, User& person) {
        // Counts the deeds he has begun, so that he leaves after the last one. With messages at 0
        // and 500 ms it becomes 1 at 150, 2 at 650, 1 at 1150 and 0 at 1650, when he goes.
        ++person.busy;
        Residents::enter(bank, open, person);
        Residents::type(bank, open, person);
    });
    // Both timers start now, so this one needs the sum: he acts 1150 ms after the message, 1000
    // after he came in.
    later(readingTime + writingTime, [&bank, deed](Chat& open, User& person) {
        deed(open, person);
        if (--person.busy == 0)
            Residents::leave(bank, open, person);
    });
}
}

void Residents::hear(Bank& bank, Chat& chat, const Message& message)
{
    for (const Member& member : chat.members) {
        const User* user = bank.world.user(member.uid);
        if (!user || user->uid == message.author || user->manner.isEmpty())
            continue;
        // An echo pays an invoice instead of repeating it. The deed takes only the id along and
        // finds the message again after the wait.
        if (user->manner == "echo" && Payload::open(bank.cipher, chat, message.text)["type"] == "invoice") {
            after(
                bank, chat, *user, [&bank, id = message.id](Chat& open, User& person) { pay(bank, open, person, id); });
        } else if (const QString text = answerOf(bank, chat, *user, message); !text.isEmpty()) {
            // The text is settled now, but whether it may stand in the chat is asked when he sends
            // it, as the wait may have changed that.
            after(bank, chat, *user, [&bank, text](Chat& open, const User& person) {
                if (bank.questions.objection(open, person).isEmpty()) // else his answer was thrown away
                    Post::send(bank, open, person, text);
            });
        }
    }
}

bool Residents::isIn(const Chat& chat, const User& user)
{
    // A visit is to one chat at a time, while somebody who is present counts as being in any
    // public one.
    return user.visits == chat.uid || (user.present && chat.type == "public");
}

void Residents::enter(Bank& bank, Chat& chat, User& user)
{
    // The reading mark moves before the return below, so a resident who is already in the chat
    // still reads the newest message.
    Member* member = chat.member(user.uid);
    if (member && !chat.messages.empty())
        member->lastRead = chat.messages.back().id;
    if (user.visits == chat.uid)
        return;
    user.visits = chat.uid;
    QJsonObject arrival = bank.wire.visitor(chat, user);
    arrival["chatUID"] = chat.uid;
    bank.sockets.toMembers(chat, "chatUserEnter", arrival);
}

void Residents::leave(Bank& bank, Chat& chat, User& user)
{
    // Once this is empty, his next entry is announced again.
    user.visits.clear();
    bank.sockets.toMembers(chat, "chatUserExit", QJsonObject {{"chatUID", chat.uid}, {"userUid", user.uid}});
}

void Residents::type(Bank& bank, const Chat& chat, const User& user)
{
    const QJsonObject notice {
        {"method", "userWriting"}, {"userUID", user.uid}, {"userName", user.name}, {"chatUID", chat.uid}};
    // Has the form of a relay from an app, with sender and data, but no address, as no device
    // stands behind it.
    bank.sockets.toMembers(chat, "blackHole", QJsonObject {{"sender", user.uid}, {"data", notice}});
}
