/*
 * Serves the question market: asking, listing, answering, choosing an answer, statistics and
 * complaints. Handlers find a Question through named() or, where only the author may act, through
 * own(), and leave storage and status changes to the bank's Questions. Each answer is a Chat tied
 * to its question, and the chat's verdict and complaint decide whether it still counts. Refusals
 * are thrown as codes. Amounts are kept in cents and turned into whole units only on the way in
 * and out.
 */
#include "api/Areas.h"
#include "questions/QuestionResidents.h"

#include <QJsonArray>
#include <algorithm>

namespace {
const QStringList categoryNames {"General", "Cars", "Travel", "Dating", "Health", "Food", "Sports", "Music", "Films",
    "Books", "Computers", "Phones", "Games", "Law", "Money", "Work", "School", "Languages", "Children", "Pets",
    "Garden", "Home", "Fashion", "Beauty", "Art", "History", "Science", "Nature", "News", "Humour"};

Question& named(Call& call)
{
    Question* question = call.bank.questions.find(call.text("qUID"));
    if (!question)
        throw Refusal {"que..06 No question"};
    return *question;
}

// Adds the author check to named(), so an unknown question is refused as missing before access is
// judged.
Question& own(Call& call)
{
    Question& question = named(call);
    if (question.author != call.me().uid)
        throw Refusal {"que..04 No access"};
    return question;
}

QJsonValue show(Call& call, const Question& question) { return call.bank.questions.show(question, call.me()); }

bool isIn(const Question& question, const QStringList& categories)
{
    return std::ranges::any_of(question.categories, [&](int id) { return categories.contains(QString::number(id)); });
}

QJsonValue get(Call& call)
{
    // With a qUID the request is for a single question, and hash, limit and categories play no
    // part. An unknown one yields an empty array, not a refusal.
    if (const QString uid = call.text("qUID"); !uid.isEmpty()) {
        const Question* question = call.bank.questions.find(uid);
        return question ? show(call, *question) : QJsonArray();
    }
    std::vector<const Question*> newest;
    // Pointers are sorted, not questions. They point into the bank's table, which must not change
    // until the loop below is done.
    for (const auto& [uid, question] : call.bank.questions.all())
        newest.push_back(&question);
    std::ranges::sort(newest, std::greater(), [](const Question* question) { return question->time; });

    const QStringList categories = call.text("categories").split(',', Qt::SkipEmptyParts);
    // The limit is forced into 1 to 1000, so a request for 0 still gets one question of others.
    const qint64 limit = std::clamp<qint64>(call.number("limit"), 1, 1000);
    QJsonArray mine;
    QJsonArray others;
    // One pass fills both lists, newest first. It goes on after others is full, because older
    // questions of the caller may still follow. Neither limit nor categories apply to his own;
    // those he removed are left out.
    for (const Question* question : newest) {
        if (question->author == call.me().uid) {
            if (question->status != Question::removed)
                mine.append(show(call, *question));
        } else if (question->isOpen() && others.size() < limit
            && (categories.isEmpty() || isIn(*question, categories))) {
            others.append(show(call, *question));
        }
    }
    // The app takes a reply without data for a fault.
    const QJsonValue page = Wire::unlessKnown({{"mine", mine}, {"others", others}}, call.text("hash"));
    return page.isNull() ? QJsonObject {{"hash", call.text("hash")}} : page;
}

// Shared by create() and edit(). Tips and categories change only if they were sent, so an edit
// without them keeps the old ones.
void takeDetails(const Call& call, Question& question)
{
    if (call.fields.contains("tipsAmount")) {
        // Rounding comes after the multiplication, so 2.50 becomes 250 cents. The range allowed is
        // 1 to 10'000'000 cents, that is 0.01 to 100000.00.
        question.tips = std::llround(call.fields["tipsAmount"].toVariant().toDouble() * 100);
        question.currency = call.text("tipsCurrency");
        if (question.tips <= 0 || question.tips > 10'000'000)
            throw Refusal {"que..28 Wrong tip amount"};
    }
    if (call.fields.contains("categories")) {
        question.categories.clear();
        for (const QString& id : call.text("categories").split(',', Qt::SkipEmptyParts))
            question.categories.push_back(id.toInt());
    }
    // Unlike the fields above, this one is read whether it was sent or not, so an edit must repeat
    // it.
    question.secret = call.flag("anonymous");
}

QJsonValue create(Call& call)
{
    if (!call.me().banReason.isEmpty())
        throw Refusal {"que..16 You are banned"};
    Question question {.text = call.text("text")};
    if (call.text("type") == "public")
        question.type = "public";
    takeDetails(call, question);
    if (question.text.isEmpty() || !call.bank.cipher.isCipher(question.text))
        throw Refusal {"que..05 Text damaged"};
    // A question without tips is allowed only if it is neither anonymous nor public. The test
    // needs the values that takeDetails() has just read.
    if (question.tips == 0 && (question.secret || question.isPublic()))
        throw Refusal {"que..28 Wrong tip amount"};
    // The local question is moved away here. From now on only the reference that ask() returns may
    // be used, and the residents hear of the question once it is stored.
    const Question& asked = call.bank.questions.ask(call.me(), std::move(question));
    QuestionResidents::hear(call.bank, asked);
    return show(call, asked);
}

QJsonValue createFirst(Call& call)
{
    // Drops every field but the text, so that type, tips, categories and anonymity sent along have
    // no effect in create().
    call.fields = {{"text", call.fields["text"]}};
    return create(call);
}

QJsonValue edit(Call& call)
{
    Question& question = own(call);
    takeDetails(call, question);
    call.bank.questions.edit(question, call.text("text"));
    return show(call, question);
}

QJsonValue close(Call& call)
{
    // The question is only marked: get() then hides it from its author's list, while
    // getCategories() and getStatistics() go on counting it.
    call.bank.questions.setStatus(own(call), Question::removed);
    return true;
}

QJsonValue answer(Call& call)
{
    const Question& question = named(call);
    const bool isMine = question.author == call.me().uid;
    if (isMine && !question.isPublic())
        throw Refusal {"que..04 No access"};
    // Whoever takes part already passes both checks below, so he can return to his chat after the
    // question was closed or its places were filled. The author counts as taking part, but gets
    // this far only with a public question.
    const bool takesPart = isMine || call.bank.questions.answerers(question).contains(call.me().uid);
    if (!question.isOpen() && !takesPart)
        throw Refusal {"que..07 Closed"};
    if (call.bank.questions.isFull(question) && !takesPart)
        throw Refusal {"que..09 No free slots"};
    Chat& chat = call.bank.questions.answerChat(question, call.me());
    // Who gave his place up may take it again.
    if (chat.verdict == "removed" && chat.complaint.isEmpty())
        chat.verdict.clear();
    return call.show(chat);
}

QJsonValue getAnswers(Call& call)
{
    const Question& question = own(call);
    QJsonArray answers;
    // Chats where nobody has written yet, and those given up or complained about, are no answers
    // to the author.
    for (const Chat* chat : call.bank.questions.chats(question))
        if (!chat->messages.empty() && chat->verdict != "removed")
            answers.append(call.show(*chat));
    return Wire::unlessKnown({{"qUID", question.uid}, {"answers", answers}}, call.text("hash"));
}

QJsonValue closeAnswer(Call& call)
{
    Chat& chat = call.ownChat("chatUID");
    Question* question = call.bank.questions.find(chat.question);
    const QString status = call.text("status");
    if (!question)
        throw Refusal {"que..06 No question"};
    // Anybody in the chat may withdraw with "removed"; every other verdict belongs to the author
    // of the question.
    if (status != "removed" && question->author != call.me().uid)
        throw Refusal {"que..04 No access"};
    // A verdict is final here: a second one is refused, so an accepted answer can't be turned into
    // a rejected one later.
    if (!chat.verdict.isEmpty())
        throw Refusal {"que..21 Closed before"};
    chat.verdict = status;
    call.bank.world.save(chat);
    QJsonArray others;
    // Accepting one answer resolves the whole question. The remaining chats are returned with
    // their keys. With answers A, B and C and A accepted, the list holds B and C.
    if (status == "accepted") {
        call.bank.questions.setStatus(*question, Question::resolved);
        for (const Chat* other : call.bank.questions.chats(*question))
            if (other != &chat)
                others.append(QJsonObject {{"chatUID", other->uid}, {"securityKey", other->key}});
    }
    return QJsonObject {{"isBankPayer", true}, {"chats", others}, {"question", show(call, *question)}};
}

// Public questions are settled by naming a person instead of a chat. He must be among the
// answerers, but only the question's status changes; his name is not noted.
QJsonValue closePublicAnswer(Call& call)
{
    Question& question = own(call);
    if (!question.isOpen())
        throw Refusal {"que..21 Closed before"};
    if (!call.bank.questions.answerers(question).contains(call.text("userUID")))
        throw Refusal {"que..06 No answer"};
    call.bank.questions.setStatus(question, Question::resolved);
    return true;
}

QJsonValue markPaid(Call& call)
{
    Question& question = own(call);
    question.paid = true;
    // The status is passed on as it is, so the call carries the new paid mark without closing or
    // reopening the question.
    call.bank.questions.setStatus(question, question.status);
    return true;
}

QJsonValue getCategories(Call& call)
{
    const QString part = call.text("search");
    // Totals take in questions of any status. One question in two categories adds one to each.
    QMap<int, int> totals;
    for (const auto& [uid, question] : call.bank.questions.all())
        for (const int id : question.categories)
            ++totals[id];
    QJsonArray result;
    // Ids start at 2 and follow the order of categoryNames: General is 2, Cars is 3, Humour is 31.
    // A new name belongs at the end, or the categories stored in questions change their meaning.
    for (int i = 0; i < categoryNames.size(); ++i)
        if (const int id = i + 2; categoryNames[i].contains(part, Qt::CaseInsensitive))
            result.append(QJsonObject {{"id", id}, {"name", categoryNames[i]}, {"total", totals.value(id)}});
    return result;
}

QJsonValue getStatistics(Call& call)
{
    const User& person = call.text("uid").isEmpty() ? call.me() : call.user("uid");
    Questions& questions = call.bank.questions;
    int asked = 0;
    int answered = 0;
    int accepted = 0;
    qint64 received = 0;
    qint64 expected = 0;
    QMap<QString, int> complaints;
    for (const auto& [uid, question] : questions.all()) {
        asked += question.author == person.uid;
        // His own questions count as asked, never as answered, even if he wrote in a public one.
        if (question.author == person.uid || !questions.answerers(question).contains(person.uid))
            continue;
        // The full tips count as expected while the question is open and as received in any other
        // status, whichever answer was chosen.
        ++answered;
        (question.isOpen() ? expected : received) += question.tips;
    }
    for (const auto& [uid, chat] : call.bank.world.chats) {
        // Only chats about questions count, and only those where he is a member without being the
        // owner.
        if (chat.question.isEmpty() || chat.owner == person.uid || !chat.member(person.uid))
            continue;
        accepted += chat.verdict == "accepted";
        if (!chat.complaint.isEmpty())
            ++complaints[chat.complaint], ++complaints["total"];
    }
    QJsonObject counted;
    // Each of these keys is present even at 0. A complaint for another reason raises the total but
    // gets no entry of its own.
    for (const char* reason : {"abuse", "block", "spam", "stop", "total"})
        counted[QLatin1String(reason)] = complaints.value(reason);
    const QJsonObject money {
        {"expected", double(expected) / 100}, {"pending", 0}, {"received", double(received) / 100}, {"wasted", 0}};
    const QJsonObject statistics {{"questions", asked}, {"answers", answered}, {"accepted", accepted},
        {"banned", int(!person.banReason.isEmpty())}, {"banReason", person.banReason},
        {"rating", accepted > 0 ? 1.5 : 0.0}, {"selfPayer", false}, {"complaints", counted}, {"money", money},
        {"created", person.created}};
    return Wire::unlessKnown({{"stat", statistics}}, call.text("hash"));
}

QJsonValue complain(Call& call)
{
    const QString reason = call.text("reason");
    // Anything but a chat is looked up as a question. Nothing is stored about it; the one effect
    // is that "block" blocks its author.
    if (call.text("type") != "chat") {
        const Question* question = call.bank.questions.find(call.text("data"));
        if (question && reason == "block")
            call.block(question->author);
        return QJsonObject {{"slotsReduced", 0}};
    }
    Chat& chat = call.ownChat("data");
    if (reason == "block")
        for (const Member& member : chat.members)
            if (member.uid != call.me().uid)
                call.block(member.uid);
    // Must be worked out before the verdict is set below. Only a question's chat without a verdict
    // frees a place, so a second complaint reports 0. The complaint stored next to "removed" also
    // keeps answer() from clearing that verdict.
    const bool freesPlace = chat.type == "que" && chat.verdict.isEmpty();
    chat.complaint = reason;
    if (freesPlace)
        chat.verdict = "removed";
    call.bank.world.save(chat);
    return QJsonObject {{"slotsReduced", int(freesPlace)}};
}
}

Methods Areas::questions()
{
    return {
        {"question.get", get},
        {"question.create", create},
        {"question.createFirstRavlo", createFirst},
        {"question.edit", edit},
        {"question.close", close},
        {"question.answer", answer},
        {"question.getAnswers", getAnswers},
        {"question.closeAnswer", closeAnswer},
        {"question.closePublicAnswer", closePublicAnswer},
        {"question.isPaid", markPaid},
        {"question.getCategories", getCategories},
        {"question.getUserStat", getStatistics},
        {"complain.add", complain},
    };
}
