/*
 * Keeps the questions and decides who may answer them. Answers are not stored with a question:
 * they are the world's chats that carry its uid, and the answerers, free slots and unread marks
 * are worked out from these chats on each call. A public question has one chat that all share, any
 * other has one chat for each answerer. objection() tells whether a message may be written, and
 * hear() moves the question on once somebody else has written.
 */
#include "questions/Questions.h"

#include "Bank.h"
#include "questions/QuestionSeed.h"

#include <QJsonArray>
#include <algorithm>

namespace {
constexpr qint64 newbieTime = 30 * 24 * 3600;
constexpr auto editMark = "~#$bkw#2d~UPD:"; // stands before each later text

// Where the answerer himself gave up or was refused, his place is free again.
bool holdsPlace(const Chat& chat) { return chat.verdict.isEmpty() || chat.verdict == "accepted"; }

bool hasAnswer(const Chat& chat, const QString& asker)
{
    return std::ranges::any_of(
        chat.messages, [&](const Message& message) { return message.author != asker && !message.removed; });
}
}

Questions::Questions(Bank& bank, Journal& journal)
    : m_bank(bank)
    , m_questions(journal, "question")
{
}

// Seeds the table on first use. ask() comes through here too, since a question kept in a still
// empty table would stop the seeding for good.
Table<Question>& Questions::all()
{
    if (m_questions.empty())
        QuestionSeed(m_bank, m_questions).found();
    return m_questions;
}

Question& Questions::ask(const User& author, Question question)
{
    question.uid = m_bank.world.newUid("q");
    question.author = author.uid;
    question.time = World::now();
    // The argument is moved from here, so what follows reads the kept question.
    Question& asked = all().keep(std::move(question));
    QStringList categories;
    for (const int id : asked.categories)
        categories.append(QString::number(id));
    announce(author, "questionCreated",
        {{"quid", asked.uid}, {"categories", categories.isEmpty() ? QJsonValue() : categories.join(',')}});
    return asked;
}

// Earlier text stays as it is: an addition goes behind it, led by the mark, the time in seconds
// and a colon. An empty addition changes just the status.
void Questions::edit(Question& question, const QString& addition)
{
    if (!addition.isEmpty())
        question.text += editMark + QString::number(World::now()) + ':' + addition;
    // This also saves, so the text has to be changed before it.
    setStatus(question, Question::edited);
}

void Questions::setStatus(Question& question, const QString& status)
{
    question.status = status;
    m_questions.save(question);
}

// Goes through all chats of the world on every call, in the order of their uids. The pointers lead
// to the world's own chats, so changes made through them are real.
std::vector<Chat*> Questions::chats(const Question& question) const
{
    std::vector<Chat*> result;
    for (auto& [uid, chat] : m_bank.world.chats)
        if (chat.question == question.uid)
            result.push_back(&chat);
    return result;
}

// In a public question each author of a message that still stands counts once. Otherwise a chat
// counts if its verdict leaves the place taken and a message of the answerer still stands, so
// removing his last one frees the slot.
QStringList Questions::answerers(const Question& question) const
{
    QStringList result;
    for (const Chat* chat : chats(question)) {
        if (question.isPublic()) {
            for (const Message& message : chat->messages)
                if (message.author != question.author && !message.removed && !result.contains(message.author))
                    result.append(message.author);
        } else if (holdsPlace(*chat) && hasAnswer(*chat, question.author)) {
            // answerChat() puts the asker first and the answerer behind him, so the last member is
            // the answerer.
            result.append(chat->members.back().uid);
        }
    }
    return result;
}

bool Questions::isFull(const Question& question) const { return answerers(question).size() >= question.slots; }

// Finds the chat in which this person answers, or opens it. Opening takes no slot, as answerers()
// counts a person from his first message on.
Chat& Questions::answerChat(const Question& question, const User& answerer)
{
    for (Chat* chat : chats(question)) {
        // Somebody else's chat will not do for a private question; for a public one the first chat
        // found is the shared one, and the person joins it below.
        if (!question.isPublic() && !chat->member(answerer.uid))
            continue;
        if (!chat->member(answerer.uid)) {
            chat->members.push_back({.uid = answerer.uid});
            m_bank.world.save(*chat);
        }
        return *chat;
    }
    Chat chat {.type = question.isPublic() ? "public" : "que",
        .owner = question.author,
        .question = question.uid,
        .members = {{.uid = question.author, .role = "owner", .secret = question.secret}}};
    // An asker who opens the chat of his own question is in it already as owner.
    if (answerer.uid != question.author)
        chat.members.push_back({.uid = answerer.uid});
    return m_bank.world.open(std::move(chat));
}

// Gives the reason why the author may not write in this chat, or an empty text if he may. Chats
// without a question and the asker himself meet no objection.
QString Questions::objection(const Chat& chat, const User& author)
{
    const Question* question = chat.question.isEmpty() ? nullptr : find(chat.question);
    if (!question || question->author == author.uid)
        return {};
    const QStringList answering = answerers(*question);
    // Without a verdict the question must still be open. An accepted answerer may write on after
    // it is closed, and any other verdict shuts him out.
    if (chat.verdict.isEmpty() ? !question->isOpen() : chat.verdict != "accepted")
        return "Wrong status";
    // Full slots stop newcomers alone: with five of five taken, those five write on and a sixth is
    // refused.
    return answering.size() >= question->slots && !answering.contains(author.uid) ? "No free slots" : "";
}

// The first message from somebody other than the asker puts an open question in process, also one
// that was edited since. If it is in process already, nothing is saved.
void Questions::hear(const Chat& chat, const User& author)
{
    Question* question = chat.question.isEmpty() ? nullptr : find(chat.question);
    if (question && question->author != author.uid && question->isOpen() && question->status != Question::process)
        setStatus(*question, Question::process);
}

QJsonObject Questions::show(const Question& question, const User& reader) const
{
    const User* author = m_bank.world.user(question.author);
    const bool isMine = reader.uid == question.author;
    // The asker sees his own record even when the question is secret; other readers then get the
    // bare uid.
    const bool isHidden = question.secret && !isMine;
    QJsonObject user = isHidden ? QJsonObject {{"uid", question.author}} : m_bank.wire.person(*author);
    user["missMV"] = false;
    // Stays empty for readers other than the asker.
    QJsonArray unread;
    if (isMine)
        for (const Chat* chat : chats(question))
            if (chat->unreadFor(reader.uid) > 0)
                unread.append(chat->uid);
    const QStringList answering = answerers(question);
    QJsonArray categories;
    for (const int id : question.categories)
        categories.append(id);

    // "answers" pairs the taken slots with all of them, such as [2, 5], and "bind" tells whether
    // the reader holds one. Tips of 1000 become an amount of 10, and no tips become null.
    QJsonObject result {{"uid", question.uid}, {"user", user}, {"ctime", question.time}, {"status", question.status},
        {"type", question.type}, {"anonymous", int(question.secret)},
        {"newbie", author && World::now() - author->created < newbieTime}, {"bind", answering.contains(reader.uid)},
        {"answers", QJsonArray {answering.size(), question.slots}}, {"unread", unread},
        {"tips",
            question.tips == 0
                ? QJsonValue()
                : QJsonObject {{"amount", double(question.tips) / 100}, {"currency", question.currency}}},
        {"paid", question.paid}, {"categories", categories}, {"text", question.text}};
    if (question.secret)
        result["anonymData"] = QJsonObject {{"gender", question.gender}, {"country", question.country}};
    return result;
}

QString Questions::encipher(const QString& text) const { return m_bank.cipher.crypt(text, m_bank.options.questionKey); }

// Goes out to a whole group and not to one person; the sender stands beside the payload, so that
// receivers can tell whose action it was.
void Questions::announce(const User& person, const char* method, const QJsonObject& data) const
{
    const QJsonObject payload {{"method", method}, {"data", data}};
    m_bank.sockets.toGroup("que", "blackHole", QJsonObject {{"sender", person.uid}, {"data", payload}});
}
