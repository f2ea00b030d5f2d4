/*
 * Fills an empty question table with a fixed set: questions of the demo user, ten special cases, a
 * run of plain ones, and some of others that the demo user has answered. Each goes through add(),
 * which enciphers the text and dates it back from now, and answers go through answer(), which uses
 * the same chats as live answers do. The people named by number must be in the world already, as
 * their records are dereferenced unchecked.
 */
#include "questions/QuestionSeed.h"

#include "Bank.h"
#include "world/Seed.h"

namespace {
constexpr int othersCount = 60;
// askSpecial() adds exactly this many, and askOthers() starts counting here, so that 60 - 10 = 50
// plain ones follow. Change both together.
constexpr int special = 10; // of them have something of their own

const QStringList texts {"Which book did you read last?", "Who knows a good dentist in Zürich?",
    "How do I get a red wine stain out of a white shirt? It is from yesterday, and I have tried salt already.",
    "Куда поехать в отпуск с маленькими детьми?", "明天上海的天气怎么样？", "Pizza 🍕 or pasta 🍝?",
    "Is it true that the tram line 4 will not stop at the main station any more from next week on? I have read it "
    "somewhere but cannot find it on their page, and I have to get my grandmother to the hospital every Tuesday.",
    "Какой фильм стоит посмотреть сегодня вечером?", "请推荐一家安静的咖啡馆，我想在那里工作。",
    "Any tips for a first marathon?", "Who has a ladder?", "Что подарить папе на юбилей?",
    "🎸 Where do I learn the guitar?", "What does \"ennui\" mean?", "Ciao! Chi mi consiglia un ristorante a Lugano?"};

// person(7) is "u2007".
QString person(int index) { return "u" + QString::number(2000 + index); }
}

QuestionSeed::QuestionSeed(Bank& bank, Table<Question>& questions)
    : m_bank(bank)
    , m_questions(questions)
{
}

// The steps write to the table they were given and not through Questions::all(), which would start
// this seeding again as long as the table is empty.
void QuestionSeed::found()
{
    askOwn();
    askSpecial();
    askOthers();
    answerOthers();
}

Question& QuestionSeed::add(const QString& author, const QString& text, int minutesAgo, Question details)
{
    // These four fields are overwritten, so a caller sets just the others in details. Time is in
    // seconds: 90 minutes ago is now - 5400.
    details.uid = m_bank.world.newUid("q");
    details.author = author;
    details.text = m_bank.questions.encipher(text);
    details.time = World::now() - minutesAgo * 60;
    // Callers hold this reference while they add further questions, as askSpecial() does with full
    // and mine, so the table must not move its entries.
    return m_questions.keep(std::move(details));
}

// Writes the lines as messages of one answerer. There must be at least one line when read is true,
// because the last message is then taken without a check.
Chat& QuestionSeed::answer(const Question& question, const QString& answerer, const QStringList& lines, bool read)
{
    Chat& chat = m_bank.questions.answerChat(question, *m_bank.world.user(answerer));
    // The time grows before each use, so the first line comes 120 seconds after the question and
    // the second 180.
    qint64 time = question.time + 60;
    for (const QString& line : lines)
        m_bank.world.add(
            chat, {.author = answerer, .created = time += 60, .text = m_bank.cipher.crypt(line, chat.textKey())});
    // Everybody in the chat, the asker too, has then read up to the last line. Otherwise the
    // messages count as unread, which show() reports to the asker.
    if (read)
        for (Member& member : chat.members)
            member.lastRead = chat.messages.back().id;
    // Saved after the read marks are set, so that they are kept as well.
    m_bank.world.save(chat);
    return chat;
}

void QuestionSeed::askOwn()
{
    const QString me = Seed::demo;
    const Question& answered
        = add(me, "Where can one swim in the lake?", 90, {.status = Question::process, .categories = {2}});
    answer(answered, person(1), {"At the Mythenquai, it is lovely there."});
    // The one answer left unread, so the demo user finds something new at the start.
    answer(answered, person(5), {"Everywhere!", "But mind the boats."}, false);
    add(me, "Which phone has the best camera?", 200);

    const Question& open = add(me, "What is the best pizza in town?", 400,
        {.status = Question::process, .type = "public", .tips = 1000, .currency = "EUR", .categories = {2, 7}});
    // The question is public, so the three write into one chat, which each of them joins in turn.
    for (int i : {2, 6, 9})
        answer(open, person(i), {"The one at the corner of my street, number " + QString::number(i)});

    const Question& paid = add(me, "Who repairs old radios?", 3000,
        {.status = Question::process, .tips = 500, .currency = "CHF", .paid = true});
    answer(paid, person(11), {"I do. Bring it along!"});
    const Question& solved = add(me, "How do I cut a hedge?", 9000, {.status = Question::resolved});
    answer(solved, person(12), {"With a pair of shears."}).verdict = "accepted";
}

void QuestionSeed::askSpecial()
{
    add(person(1), "Who walks my dog on Friday?", 15, {.tips = 1000, .currency = "EUR", .categories = {2}});
    // Tips are in hundredths: 2550 is shown as 25.5 CHF.
    add(person(4), "Who translates a letter into Spanish for me?", 45, {.tips = 2550, .currency = "CHF"});
    add(person(9), "Who can tune a piano?", 75, {.tips = 100'000, .currency = "RUB"});
    add(person(13), "How do I tell my boss that I am leaving?", 100,
        {.secret = true, .gender = "female", .country = "CH", .tips = 300, .currency = "EUR"});
    add(person(15), "Is it normal to be afraid of the dark?", 130, {.secret = true, .tips = 300, .currency = "EUR"});
    add(m_bank.world.meet("Nina").uid, "Hello! How does this work?", 5);

    const Question& full = add(person(3), "哪里可以买到好茶？", 160, {.status = Question::process});
    const Question& mine = add(person(7), "Tea or coffee?", 190, {.status = Question::process});
    // Five different people answer each of the two, which makes both full at five slots or fewer.
    // In the second the demo user stands in for person 16, so that one full question counts him
    // among its answerers.
    for (int i : {8, 10, 12, 14, 16}) {
        answer(full, person(i), {"Ask me!"});
        answer(mine, i == 16 ? QString(Seed::demo) : person(i), {"Tea, of course."});
    }
    add(person(14), "Who comes to the cinema with me?", 220, {.categories = {5}});

    const Question& open = add(person(5), "What was your best holiday?", 250,
        {.status = Question::process, .type = "public", .tips = 1500, .currency = "EUR", .categories = {2}});
    for (int i : {2, 6, 11}) {
        // All three answers go into the same chat, so this reference is used up before the next
        // one adds a message that might move it.
        Message& told = answer(open, person(i), {"By train to the sea 🌊"}).messages.back();
        told.likes = {person(1), person(i + 1)};
        // The likes come after answer() has saved, so the message is saved once more.
        m_bank.world.save(told);
    }
}

void QuestionSeed::askOthers()
{
    // The author runs through u2001 to u2019: i = 10 gives 70 % 19 + 1 = 14, i = 11 gives 2. As 7
    // and 19 share no factor, nineteen questions in a row have nineteen authors. Each i divisible
    // by 3 gets no category.
    for (int i = special; i < othersCount; ++i)
        add(person(i * 7 % 19 + 1), texts[i % texts.size()], 300 + i * 47,
            {.categories = i % 3 ? std::vector<int> {2} : std::vector<int> {}});
}

void QuestionSeed::answerOthers()
{
    const QString me = Seed::demo;
    // The author's number is added to the age, so the three differ: person 2 asked 6002 minutes
    // ago, a little over four days.
    const auto by = [&](int author, const char* text, const char* status) -> Question& {
        return add(person(author), text, 6000 + author, {.status = status});
    };
    answer(by(2, "Who is coming to the game?", Question::process), me, {"I am!"});
    answer(by(6, "Где купить лыжи?", Question::resolved), me, {"В центре, рядом с вокзалом."}).verdict = "accepted";
    Chat& stopped = answer(by(8, "Who helps me to move house?", Question::process), me, {"For 100 euros an hour."});
    // With this verdict the demo user no longer holds a place, and objection() refuses him further
    // messages. Both fields are set after answer() has saved, hence the save below.
    stopped.complaint = "stop";
    stopped.verdict = "removed";
    m_bank.world.save(stopped);
}
