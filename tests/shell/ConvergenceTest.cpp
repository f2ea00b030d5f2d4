#include "Main.h"
#include "MobileGui.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/Settings.h"
#include "screens/RootScreen.h"
#include "support/LocalServer.h"
#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "utils/Json.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/users/ContactVO.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QSocketNotifier>
#include <QTemporaryDir>
#include <QThread>

#include <cstdio>
#include <random>
#include <unistd.h>

// Whatever a phone has been through: once it is quiet, it shows what a phone shows that signs in anew.
//
// Each phone is a process of its own, the whole app; this one is the hand on all of them, on the bank and on the network.
// SEED=17 plays one round again, ROUNDS=500 plays so many.

namespace {
constexpr const char* answerMark = "= ";
// What a phone waits for passes sooner: the app's clock runs this many times faster than the bank's.
constexpr int haste = 8;

struct Person {
    const char* phone;
    const char* uid;
};
constexpr Person ann {"41791234567", "u1000"};
constexpr Person ben {"41790002008", "u2008"};
}

// --- A phone ---

class ConvergencePhone : public StageTest {
protected:
    void start()
    {
        Device::facts().storageFolder = qEnvironmentVariable("PHONE_STORAGE");
        ASSERT_TRUE(Settings::load(qEnvironmentVariable("PHONE_BANK") + "/app.json"));
        pose("android");
        Clock::setManual(QDateTime::currentMSecsSinceEpoch());
        m_main = make<Main>(&stage());
        ASSERT_TRUE(until([this] { return !std::isnan(NetworkManager::timeDifference()) && sees("Request code"); }));
        Store::save(Store::VAR_ROOT_SCREEN_TAB, RootScreen::CHATS_SCREEN_ID);
        static bool asked;
        Auth::S_GET_SMS_CODE_RESPOND.add(+[](bool error) { asked = !error; });
        const QString phone = qEnvironmentVariable("PHONE_NUMBER");
        Auth::authorize_requestCode(phone);
        ASSERT_TRUE(until([] { return asked; }));
        DialogManager::closeDialog(); // that a code is on its way
        Auth::authorize_sendCode(phone, LocalServer::code);
        ASSERT_TRUE(until([] { return WS::connected() && ChatManager::latestsResponded(); }))
            << texts().join(" | ").toStdString();
    }

    // On the wall clock, with the app's clock in haste.
    bool until(const std::function<bool()>& condition, double seconds = 20)
    {
        QElapsedTimer timer;
        timer.start();
        qint64 before = 0;
        return untilTrue(
            [&] {
                const qint64 now = timer.elapsed();
                Clock::advance((now - std::exchange(before, now)) * (haste - 1));
                Clock::setManual(QDateTime::currentMSecsSinceEpoch()); // the time of day is the bank's
                return condition();
            },
            seconds);
    }

    void serve()
    {
        bool isOver = false;
        QByteArray input;
        QSocketNotifier orders(STDIN_FILENO, QSocketNotifier::Read);
        QObject::connect(&orders, &QSocketNotifier::activated, &orders, [&] {
            char bytes[4096];
            const auto count = ::read(STDIN_FILENO, bytes, sizeof bytes);
            isOver = count <= 0;
            input.append(bytes, std::max<ssize_t>(count, 0));
        });
        while (!isOver) {
            until([&] { return isOver || input.contains('\n'); }, 3600);
            const auto end = input.indexOf('\n');
            if (end < 0)
                continue;
            const QString line = QString::fromUtf8(input.left(end));
            input.remove(0, end + 1);
            answer(obey(line.section(' ', 0, 0), line.section(' ', 1)));
        }
    }

    static void answer(const QJsonValue& value)
    {
        std::printf("%s%s\n", answerMark, Json::write(QJsonObject {{"answer", value}}).toUtf8().constData());
        std::fflush(stdout);
    }

private:
    template <class List> static typename List::value_type pick(const List& list, const QString& number)
    {
        return list.empty() ? typename List::value_type() : list[number.toUInt() % list.size()];
    }

    static void show(const std::shared_ptr<ChatScreenData>& data)
    {
        data->backScreen = &Screens::RootScreen;
        MobileGui::showChatScreen(data);
    }

    static void openChat(const ChatManager::Chat& chat)
    {
        if (!chat || chat->uid().isEmpty())
            return;
        const auto data = make<ChatScreenData>();
        data->chatVO = chat;
        show(data);
    }

    static void openPerson(const QString& uid)
    {
        const auto data = make<ChatScreenData>();
        data->type = ChatScreenType::User;
        data->usersUIDs = QStringList {uid};
        show(data);
    }

    static void openQuestion(const std::shared_ptr<QuestionVO>& question)
    {
        if (!question || question->uid().isEmpty())
            return;
        const auto data = make<ChatScreenData>();
        data->type = ChatScreenType::Que;
        data->question = question;
        show(data);
    }

    // The commands that a user's hand gives, and what they did.
    QJsonValue obey(const QString& order, const QString& what)
    {
        if (order == "open") {
            openChat(pick(ChatManager::allChats(), what));
        } else if (order == "chat") {
            const auto data = make<ChatScreenData>();
            data->chatUID = what;
            show(data);
        } else if (order == "channel") {
            openChat(pick(ChannelsManager::getAllChannels(), what));
        } else if (order == "person") {
            openPerson(what);
        } else if (order == "question") {
            openQuestion(pick(QuestionsManager::getNotResolved(), what));
        } else if (order == "home") {
            MobileGui::changeMainScreen(Screens::RootScreen);
        } else if (order == "write") {
            if (const auto chat = ChatManager::getCurrentChat(); chat && isChatOnScreen())
                ChatManager::sendMessage(what);
        } else if (order == "leave") {
            if (const auto chat = pick(ChatManager::allChats(), what))
                ChatManager::removeUser(chat->uid());
        } else if (order == "join") {
            if (const auto channel = pick(ChannelsManager::getAllChannels(), what); channel && !channel->uid().isEmpty())
                ChannelsManager::subscribe(channel->uid(), {});
        } else if (order == "look") {
            return look();
        } else {
            return "no such order";
        }
        return MobileGui::mainScreenClass() ? MobileGui::mainScreenClass()->name() : QString();
    }

    static bool isChatOnScreen() { return MobileGui::mainScreenClass() == &Screens::ChatScreen; }

    static QString line(ChatVO& chat)
    {
        return QStringLiteral("%1 %2 \"%3\" unread %4: %5")
            .arg(chat.uid(), chat.type(), chat.title())
            .arg(chat.unreaded())
            .arg(chat.message());
    }

    // Of two that are of the same second, either may come first. Nobody is told of a chat in which nothing was said.
    static QStringList lines(ChatManager::Chats list)
    {
        std::ranges::stable_sort(list, [](const auto& one, const auto& other) {
            return one->getTime() / 1000 == other->getTime() / 1000 && one->uid() < other->uid();
        });
        QStringList result;
        for (const auto& chat : list)
            if (chat->messageVO())
                result += line(*chat);
        return result;
    }

    static QStringList openMessages()
    {
        QStringList result;
        const auto chat = ChatManager::getCurrentChat();
        if (!chat || !isChatOnScreen())
            return {};
        result += chat->uid();
        for (const auto& message : chat->messages()) {
            message->decrypt(chat->chatSecurityKey(), chat->pin());
            result += QString::number(message->id(), 'f', 0) + " " + message->text();
        }
        return result;
    }

    QJsonObject look()
    {
        ChannelsManager::getChannels();
        ContactsManager::load({});
        QStringList contacts;
        if (const auto* list = ContactsManager::getContacts())
            for (const auto& contact : *list)
                contacts += contact->uid() + " " + contact->name();
        return {{"connected", WS::connected()}, {"chats", QJsonArray::fromStringList(lines(ChatManager::allChats()))},
            {"channels", QJsonArray::fromStringList(lines(ChannelsManager::getAllChannels()))},
            {"answers", QJsonArray::fromStringList(lines(AnswersManager::getAllAnswers()))},
            {"contacts", QJsonArray::fromStringList(contacts)},
            {"open", QJsonArray::fromStringList(openMessages())}};
    }

    std::shared_ptr<Object> m_main {};
};

TEST_F(ConvergencePhone, DISABLED_run)
{
    start();
    answer("ready");
    if (!HasFatalFailure())
        serve();
    std::fflush(stdout);
    _exit(HasFailure());
}

// --- The hand ---

namespace {
class Phone {
public:
    Phone(const QString& bank, const Person& owner)
        : owner(owner)
    {
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert("PHONE_BANK", bank);
        environment.insert("PHONE_STORAGE", m_storage.path());
        environment.insert("PHONE_NUMBER", owner.phone);
        m_app.setProcessEnvironment(environment);
        m_app.setProcessChannelMode(QProcess::MergedChannels);
        m_app.start(QCoreApplication::applicationFilePath(),
            {"--gtest_filter=ConvergencePhone.DISABLED_run", "--gtest_also_run_disabled_tests"});
    }
    ~Phone()
    {
        m_app.kill();
        m_app.waitForFinished();
        m_said += QString::fromUtf8(m_app.readAll());
        EXPECT_FALSE(m_said.contains("Failure")) << m_said.toStdString();
    }

    const Person& owner;

    QJsonValue hear()
    {
        for (;;) {
            while (m_app.canReadLine()) {
                const QString line = QString::fromUtf8(m_app.readLine());
                if (line.startsWith(answerMark))
                    return Json::parse(line.mid(2))["answer"];
                m_said += line;
            }
            if (!m_app.waitForReadyRead(60'000)) {
                ADD_FAILURE() << "a phone has ended: " << m_said.toStdString();
                return {};
            }
        }
    }

    QJsonValue ask(const QString& order)
    {
        m_app.write(order.toUtf8() + '\n');
        return hear();
    }

private:
    QTemporaryDir m_storage {};
    QProcess m_app {};
    QString m_said {};
};

std::vector<int> seeds()
{
    if (qEnvironmentVariableIsSet("SEED"))
        return {qEnvironmentVariableIntValue("SEED")};
    std::vector<int> all {1, 2};
    for (int seed = int(all.size()) + 1; seed <= qEnvironmentVariableIntValue("ROUNDS"); ++seed)
        all.push_back(seed);
    return all;
}

QString difference(const QJsonObject& shown, const QJsonObject& expected, const QStringList& parts)
{
    QStringList result;
    for (const QString& part : parts) {
        if (shown[part] == expected[part])
            continue;
        const QStringList has = shown[part].toVariant().toStringList();
        const QStringList wants = expected[part].toVariant().toStringList();
        result += part + ':';
        for (const QString& line : has)
            if (!wants.contains(line))
                result += "  shows   " + line;
        for (const QString& line : wants)
            if (!has.contains(line))
                result += "  instead " + line;
        if (result.last() == part + ':')
            result += "  in the order " + has.join(" | ") + "\n  instead of " + wants.join(" | ");
    }
    return result.join('\n');
}
}

class ConvergenceTest : public testing::TestWithParam<int> {
protected:
    int chance(int count) { return int(m_chance() % quint32(count)); }

    // One of these hands does something, and a moment passes.
    void play(std::vector<Phone*> phones)
    {
        Phone& phone = *phones[size_t(chance(int(phones.size())))];
        const QString number = QString::number(chance(1000));
        const QString text = QStringLiteral("text %1").arg(++m_texts);
        const QString stranger = "u" + QString::number(2010 + chance(10));
        const QString other = phone.owner.uid == ann.uid ? ben.uid : ann.uid;
        const QStringList methods {"chat.hLatest", "chat.hGetMessages", "chat.start", "chat.get", "chat.updateUnreaded",
            "irc.channels", "contacts.get", "question.answer", "chat.remove"};
        const QString method = methods[chance(int(methods.size()))];
        struct Deed {
            int weight;
            QString phone, bank {};
        };
        const Deed deeds[] = {
            {4, "open " + number},
            {8, "write " + text},
            {4, "person " + other},
            {4, "home"},
            {1, "person " + stranger},
            {1, "leave " + number},
            {1, "join " + number},
            {1, "channel " + number},
            {1, "question " + number},
            {2, "", "hold " + method},
            {2, "", "release"},
            {2, "", "drop"},
            {1, "", "away 1"},
            {1, "", "fail " + method + " io"},
        };
        int sum = 0;
        for (const Deed& deed : deeds)
            sum += deed.weight;
        int left = chance(sum);
        const Deed* deed = deeds;
        while (left >= deed->weight)
            left -= (deed++)->weight;
        if (deed->phone.isEmpty()) {
            bank.tell(deed->bank);
            m_played += "bank " + deed->bank;
        } else {
            const auto which = std::ranges::find(phones, &phone) - phones.begin();
            m_played += QStringLiteral("phone %1 %2 -> %3").arg(which).arg(deed->phone, phone.ask(deed->phone).toString());
        }
        QThread::msleep(ulong(chance(4) * 50));
    }

    // Once both have come to rest.
    void expectSame(Phone& phone, Phone& fresh, const QStringList& parts)
    {
        QString different;
        QElapsedTimer timer;
        timer.start();
        do {
            QThread::msleep(50);
            different = difference(phone.ask("look").toObject(), fresh.ask("look").toObject(), parts);
        } while (!different.isEmpty() && timer.elapsed() < 8000);
        EXPECT_TRUE(different.isEmpty()) << "SEED=" << GetParam() << ", phone of " << phone.owner.uid << "\n"
                                         << different.toStdString() << "\n"
                                         << m_played.join('\n').toStdString();
    }

    LocalServer bank {{"--chats", "14", "--messages", "30", "--heartbeat", "1000"}};

private:
    std::minstd_rand m_chance {quint32(GetParam())};
    int m_texts = 0;
    QStringList m_played {};
};

TEST_P(ConvergenceTest, everyPhoneShowsWhatANewOneShows)
{
    Phone anns(bank.dataFolder(), ann);
    Phone bens(bank.dataFolder(), ben);
    ASSERT_EQ(anns.hear(), "ready"); // a code signs one phone in
    Phone annsSecond(bank.dataFolder(), ann);
    const std::vector<Phone*> phones {&anns, &annsSecond, &bens};
    for (Phone* phone : {&annsSecond, &bens})
        ASSERT_EQ(phone->hear(), "ready");
    for (int i = 0; i < 40; ++i)
        play(phones);
    bank.tell("calm");

    Phone annsNew(bank.dataFolder(), ann);
    Phone bensNew(bank.dataFolder(), ben);
    for (Phone* phone : {&annsNew, &bensNew})
        ASSERT_EQ(phone->hear(), "ready");
    for (Phone* phone : phones) {
        Phone& fresh = phone == &bens ? bensNew : annsNew;
        expectSame(*phone, fresh, {"connected", "chats", "channels", "answers", "contacts"});
    }
    for (Phone* phone : phones) {
        Phone& fresh = phone == &bens ? bensNew : annsNew;
        const QString chat = phone->ask("look")["open"][0].toString();
        if (chat.isEmpty())
            continue;
        fresh.ask("chat " + chat);
        expectSame(*phone, fresh, {"open"});
    }
}

INSTANTIATE_TEST_SUITE_P(seeds, ConvergenceTest, testing::ValuesIn(seeds()), testing::PrintToStringParamName());
