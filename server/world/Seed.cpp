/*
 * Fills a world with sample data: people, bots, a demo user with chats, and public channels. found
 * sets the order: the users come first, because the chats name them by uid and showEverything
 * looks one up; then moveIn, makeChannels and makeOwnChannel open chats, fill them with messages
 * and save them. talk draws authors and lines from one generator, m_chance, while remainders of
 * the indexes vary the length of the chats and the number of unread messages. Times of messages
 * count back from now.
 */
#include "world/Seed.h"

#include "Picture.h"
#include "world/Payload.h"

namespace {
const QStringList latin {"Good morning! Did you sleep well?", "Shall we meet at the station at six?",
    "I have sent you the papers, please have a look.", "Zürich, Genève, Málaga: which one first?",
    "Thank you, that helped a lot.", "See https://www.example.org/menu for the restaurant",
    "Can you lend me 20 euros until Friday?",
    "The meeting moves to Thursday, 14:30, in the big room on the second floor. "
    "Please bring the figures of the last quarter and tell the others.",
    "Ok", "Haha, no way!"};
const QStringList cyrillic {"Привет! Как дела?", "Я уже еду, буду через полчаса", "Ёлка стоит, подарки готовы",
    "Спасибо большое!", "Давай созвонимся вечером и всё спокойно обсудим, сейчас я на работе", "Дякую, дуже гарно"};
const QStringList chinese {"你好！最近怎么样？", "明天一起吃午饭吧", "谢谢你的帮助",
    "会议改到下午三点，请提前十分钟到，并带上合同的原件。", "好的"};
const QStringList emoji {"😀", "👍👍", "Happy birthday! 🎂🎉", "🚆 → 🏔️", "❤️", "On my way 🏃‍♀️"};
// Has to stand below the four lists, since globals of one file are set up in the order of their
// definition.
const QStringList mixed = latin + cyrillic + chinese + emoji;

struct Person {
    const char* login;
    const char* name;
    const QStringList& speech;
};
// The place in this array makes the uid: Anna Keller at 1 is u2001, the uid that Payload's userAdd
// record names. An entry put in the middle shifts the uids of those after it.
const Person people[] {
    {"partner", "Partner", latin},
    {"anna.keller", "Anna Keller", latin},
    {"ivan", "Иван Петров", cyrillic},
    {"wangfang", "王芳", chinese},
    {"lucia", "Lucía Fernández", emoji},
    {"bjorn", "Björn Åkesson", latin},
    {"olena", "Олена Шевченко", cyrillic},
    {"li.wei", "李伟", chinese},
    {"tom", "Tom 🎸", mixed},
    {"marie", "Marie-Claire Dubois de la Fontaine", latin},
    {"yuki", "山田 雪", chinese},
    {"daniel", "Daniel Weber", latin},
    {"sofia", "София Иванова", cyrillic},
    {"marco", "Marco Rossi", emoji},
    {"zoe", "Zoë", latin},
    {"peter", "Peter Novák", latin},
    {"amira", "Amira Haddad", mixed},
    {"jan", "Jan", latin},
    {"katya", "Катя", cyrillic},
    {"chen", "陈静", chinese},
};
const QStringList groups {"", "Hiking club", "Семья", "Project Aurora", "午餐", "Neighbours 🏡"};

struct Channel {
    const char* title;
    const char* mode;
};
const Channel channels[] {
    {"Market news", "moderated"},
    {"Новости города", "all"},
    {"Travel tips ✈️", "all"},
    {"编程", "all"},
    {"Chess", "all"},
    {"Announcements", "owner"},
};

constexpr auto demoCode = "ABC234";
// Must be at least the number of people, 20, as lower indexes do not become groups in moveIn.
constexpr int foreignGroup = 21; // the group that somebody else owns
// Has to be a chat of two, since showEverything writes as the user and the person of the same
// index.
constexpr int showcase = 4; // the chat that holds messages of all kinds
constexpr auto showcasePin = "123456"; // the app takes no shorter one
constexpr qint64 hour = 3600;

QString personUid(int index) { return "u" + QString::number(2000 + index); }

QString pictureOf(const char* kind, int index)
{
    return Picture::prefix + QLatin1String(kind) + QString::number(index);
}
}

// The fixed start value makes m_chance draw the same sequence in each run, as long as the calls
// keep their order.
Seed::Seed(World& world)
    : m_world(world)
    , m_chance(7)
{
}

void Seed::found()
{
    const auto settle = [&](User user) {
        user.created = 1'500'000'000;
        m_world.users[user.uid] = std::move(user);
    };
    for (int i = 0; i < int(std::size(people)); ++i) {
        const QString uid = personUid(i);
        // Remainders spread the traits: person 6 has no picture (even), is present (divisible by
        // 3), has a payRating of 3 (6 % 5 is 1) and was invited with demoCode.
        settle({.uid = uid,
            .login = people[i].login,
            .name = QString::fromUtf8(people[i].name),
            .phone = 41'790'002'000 + i,
            .avatar = i % 2 ? pictureOf("u", i) : QString(),
            .manner = i ? "" : "echo",
            .present = i % 3 == 0,
            .payRating = i % 5 == 1 ? 3 : 0,
            .communityId = i == 11 ? 7 : 0,
            .invitedBy = i > 0 && i < 8 ? demoCode : ""});
    }
    settle({.uid = support, .login = "support", .name = "Support", .manner = "support", .present = true});
    settle({.uid = m_world.options.notebookUID, .login = "notebook", .name = "Notebook"});
    settle({.uid = "!helper", .login = "helper", .name = "Helper", .type = "bot", .manner = "bot", .present = true});
    settle({.uid = "!weather", .login = "weather", .name = "Weather", .type = "bot", .manner = "bot", .present = true});

    settle({.uid = demo,
        .login = "demo",
        .name = "Demo User",
        .phone = 41'791'234'567,
        .firstName = "Demo",
        .lastName = "User",
        .blocks = {personUid(18)},
        .referralCode = demoCode});
    moveIn(m_world.users[demo]);
    makeChannels();
    makeOwnChannel();
}

void Seed::moveIn(User& user)
{
    const int count = std::max(1, m_world.options.chats);
    const qint64 now = World::now();
    for (int i = 0; i < count; ++i) {
        Chat chat {.owner = user.uid, .created = now - 400 * 24 * hour};
        QStringList speech = mixed;
        // Support takes the place of person 2, who therefore gets no private chat.
        if (i == 2) {
            chat.type = "company";
            chat.title = "Support";
            chat.entryPoint = 30;
            chat.owner = support;
            chat.members = {{.uid = support}, {.uid = user.uid}};
            speech = {"Welcome! How may I help you?"};
        } else if (i < int(std::size(people))) {
            chat.members = {{.uid = personUid(i)}, {.uid = user.uid}};
            speech = people[i].speech;
        } else {
            chat.type = "group";
            chat.title = groups[i % groups.size()];
            chat.members = {{.uid = user.uid, .role = "owner"}};
            // Steps of 3 round 20 people meet nobody twice within the at most 10 picks. Group 21
            // takes 2 + 3 = 5: persons 1, 4, 7, 10 and 13.
            for (int member = 0; member < 2 + i % 9; ++member)
                chat.members.push_back({.uid = personUid((i + member * 3) % int(std::size(people)))});
            if (i == foreignGroup) {
                std::swap(chat.members[0].role, chat.members[1].role);
                chat.owner = chat.members[1].uid;
            }
            chat.avatar = i % 2 ? pictureOf("g", i) : QString();
        }
        Chat& opened = m_world.open(std::move(chat));
        // The product is taken before the remainder: chat 5 gets 3 + 35 % 30 = 8 messages, and the
        // range is 3 to 32. Chats 1, 6, 11 and so on get the number from the options.
        const int length = i == 2 ? 1 : i % 5 == 1 ? m_world.options.messages : 3 + i * 7 % 30;
        // Each chat ends five hours before the one with the next lower index, chat 3 for instance
        // 15 hours and a minute ago.
        const qint64 last = now - 60 - i * 5 * hour;
        if (i == showcase)
            showEverything(opened, user, m_world.users[personUid(i)], last);
        else
            talk(opened, speech, length, last);
        // Both talk and showEverything mark all as read; this steps back by i % 4 messages, so in
        // chat 7 the last three come after lastRead. The check keeps the index within a short
        // chat.
        if (opened.messages.size() > size_t(i % 4))
            opened.member(user.uid)->lastRead = opened.messages.rbegin()[i % 4].id;
        m_world.save(opened);
    }
    for (int i = 0; i < 12; ++i)
        user.contacts.append(personUid(i));
}

// Writes count messages, oldest first, the last one less than ten minutes before lastTime. count
// must be at least 1, because the end reads the last message.
void Seed::talk(Chat& chat, const QStringList& lines, int count, qint64 lastTime)
{
    chat.messages.reserve(size_t(count));
    for (int left = count - 1; left >= 0; --left) {
        const QString& author = chat.members[size_t(m_chance.bounded(int(chat.members.size())))].uid;
        const QString& line = lines[m_chance.bounded(int(lines.size()))];
        // Half an hour apart, each moved back by up to 599 seconds, so neighbours stay at least
        // 1201 seconds apart and the times rise along the list. In a company chat the owner says
        // everything.
        m_world.add(chat,
            {.author = chat.type == "company" ? chat.owner : author,
                .created = lastTime - left * hour / 2 - m_chance.bounded(600),
                .text = m_world.cipher.crypt(line, chat.textKey())});
    }
    for (Member& member : chat.members)
        member.lastRead = chat.messages.back().id;
}

void Seed::showEverything(Chat& chat, const User& one, const User& other, qint64 lastTime)
{
    struct Line {
        const User& author;
        QString text {};
    };
    std::vector<Line> lines;
    const QString key = chat.textKey();
    const auto write = [&](const User& author, const QString& text) {
        lines.push_back({author, m_world.cipher.crypt(text, key)});
    };
    write(other, "Here is one of everything.");
    write(one, "And here are mine 👍");
    const auto send = [&](const User& author, const QJsonObject& record) {
        // Only the news record has an img, and its "{bank}" must stay in clear until the address
        // is filled in.
        const bool namesBank = record.contains("img");
        lines.push_back({author, namesBank ? Payload::draft(record) : Payload::seal(m_world.cipher, chat, record)});
    };
    const auto mine = Payload::ofEveryKind(m_world, chat, one, other);
    const auto others = Payload::ofEveryKind(m_world, chat, other, one);
    for (size_t i = 0; i < mine.size(); ++i) {
        send(other, others[i]);
        send(one, mine[i]);
    }
    lines.push_back({other, m_world.cipher.lock("Only who knows the PIN reads this", showcasePin, key)});
    write(other, QStringLiteral("The PIN of the text above is %1.").arg(showcasePin));

    // With 19 records from each side and four other texts there are 42 lines: the first lands 41
    // minutes before lastTime, the last right on it.
    qint64 time = lastTime - qint64(lines.size()) * 60;
    for (const Line& line : lines)
        m_world.add(chat, {.author = line.author.uid, .created = time += 60, .text = line.text});
    chat.messages[0].likes = {one.uid, other.uid};
    chat.messages[1].likes = {other.uid};
    for (Member& member : chat.members)
        member.lastRead = chat.messages.back().id;
}

void Seed::makeChannels()
{
    for (int i = 0; i < int(std::size(channels)); ++i) {
        const QString title = QString::fromUtf8(channels[i].title);
        Chat channel {.type = "public",
            .title = title,
            .avatar = pictureOf("p", i),
            .owner = personUid(i + 1),
            .created = World::now() - 90 * 24 * hour};
        channel.members = {{.uid = channel.owner, .role = "owner"}, {.uid = personUid(i + 2), .role = "moderator"},
            {.uid = personUid(i + 3)}, {.uid = "!helper"}};
        if (i < 3)
            channel.members.push_back({.uid = demo, .role = i == 2 ? "moderator" : "user"});
        channel.settings
            = {{"mode", channels[i].mode}, {"info", QString::fromLatin1(("About " + title).toUtf8().toBase64())}};
        Chat& opened = m_world.open(std::move(channel));
        talk(opened, mixed, 40, World::now() - i * 7 * hour);
        m_world.save(opened);
    }
}

void Seed::makeOwnChannel()
{
    // Hides the array of the same name. It is also the number of the picture, clear of the 0 to 5
    // that makeChannels uses.
    constexpr int people = 12;
    const qint64 now = World::now();
    Chat channel {.type = "public",
        .title = "Balcony gardens 🌱",
        .avatar = pictureOf("p", people),
        .owner = demo,
        .created = now - 30 * 24 * hour,
        .members = {{.uid = demo, .role = "owner"}, {.uid = "!weather"}},
        .settings = {{"mode", "all"}, {"info", QString::fromLatin1(QByteArray("Plants in small places").toBase64())}}};
    for (int i = 0; i < people; ++i)
        channel.members.push_back(
            {.uid = personUid(i), .role = i == 1 || i == 2 ? "moderator" : "user", .secret = i == 5});
    // One ban for an hour, one for two days and one without end, which is what 0 means to
    // isBanned. The three persons are not among the members, who end with person 11.
    channel.bans = {{personUid(13), {now, now + hour, "Advertisements", demo}},
        {personUid(14), {now, now + 48 * hour, "Rude words", personUid(1)}},
        {personUid(15), {now, 0, "Rude words again and again", demo}}};
    Chat& opened = m_world.open(std::move(channel));
    talk(opened, mixed, 40, now - 2 * hour);
    m_world.save(opened);
}
