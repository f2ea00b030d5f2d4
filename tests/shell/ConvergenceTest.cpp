/*
 * Plays random deeds on three phones of two users while the bank is disturbed, then compares each
 * phone with one that has just signed in. The test program starts itself again for every phone,
 * and there a disabled test runs the app and obeys orders, one line each on standard input. The
 * hand draws the deeds from a seeded generator and keeps account of the texts that must arrive. At
 * the end it calms the bank and polls the phones until their reports agree or the time is up.
 */
#include "Main.h"
#include "MobileGui.h"
#include "data/ChatMessageInvoiceData.h"
#include "data/screenAction/customActions/ServerAction.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/HttpClient.h"
#include "platform/Settings.h"
#include "screens/RootScreen.h"
#include "support/LocalServer.h"
#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatReading.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/php/PHP.h"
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
#include <QFile>
#include <QProcess>
#include <QSet>
#include <QSocketNotifier>
#include <QTemporaryDir>
#include <QThread>

#include <cstdio>
#include <functional>
#include <map>
#include <random>
#include <unistd.h>

// Whatever a phone has been through: once it is quiet, it shows what a phone shows that signs in anew.
//
// Each phone is a process of its own, the whole app; this one is the hand on all of them, on the bank and on the
// network. SEED=17 plays one round again, ROUNDS=500 plays so many.

namespace {
// Tells replies from whatever else the app prints on the same output. hear() cuts off exactly two
// characters, so the mark has to stay that long.
constexpr const char* answerMark = "= ";
// What a phone waits for passes sooner: the app's clock runs this many times faster than the bank's.
constexpr int haste = 8;
// Used on both sides: the phone makes its pictures this high, and the hand looks for ",width,20"
// in the bank's messages.
constexpr int pictureHeight = 20;

struct Person {
    const char* phone;
    const char* uid;
};
constexpr Person ann {"41791234567", "u1000"};
constexpr Person ben {"41790002008", "u2008"};

void keepLog(const QString& name, const QString& text)
{
    // Without LOGS the file is never opened, so nothing is written. An existing log of the same
    // name is overwritten.
    QFile file(qEnvironmentVariable("LOGS") + '/' + name + ".log");
    if (qEnvironmentVariableIsSet("LOGS") && file.open(QFile::WriteOnly))
        file.write(text.toUtf8());
}
}

// --- A phone ---

class ConvergencePhone : public StageTest {
protected:
    // The storage folder, the settings and the clock are set before Main is made. A failed ASSERT
    // leaves only this method, so the caller has to ask for fatal failures itself.
    void start()
    {
        Device::facts().storageFolder = qEnvironmentVariable("PHONE_STORAGE");
        ASSERT_TRUE(Settings::load(qEnvironmentVariable("PHONE_BANK") + "/app.json"));
        Device::facts().debugBuild = qEnvironmentVariableIsSet("LOGS"); // writes its log
        pose("android");
        Clock::setManual(QDateTime::currentMSecsSinceEpoch());
        m_main = make<Main>(&stage());
        // A phone that was restarted on its old storage may have its session already. A new one
        // has to wait for the first screen and for the time difference, which is not a number
        // until it is known.
        ASSERT_TRUE(until([this] {
            return Auth::hasSession() || (!std::isnan(NetworkManager::timeDifference()) && sees("Request code"));
        }));
        ASSERT_TRUE(signIn());
        // The bank may hold its list back: who starts again has the stored one.
        ASSERT_TRUE(until([] { return ChatManager::isListHeld(); })) << texts().join(" | ").toStdString();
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
                // Of 10 ms on the wall, advance() adds 70, the seven shares on top of the one that
                // the wall clock gives. The timer starts anew in every call, so time that passed
                // between two calls is not made up for.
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
        // Input is watched from the event loop and not by a blocking read, so the app goes on
        // living between two orders.
        QSocketNotifier orders(STDIN_FILENO, QSocketNotifier::Read);
        QObject::connect(&orders, &QSocketNotifier::activated, &orders, [&] {
            char bytes[4096];
            const auto count = ::read(STDIN_FILENO, bytes, sizeof bytes);
            // Zero is the end of the input and a negative count an error, and both end the
            // service. A negative count must not reach append(), hence the max below.
            isOver = count <= 0;
            input.append(bytes, std::max<ssize_t>(count, 0));
        });
        while (!isOver) {
            // Orders that came together are obeyed one by one: as long as a whole line is in the
            // buffer, the condition holds at once.
            until([&] { return isOver || input.contains('\n'); }, 3600);
            const auto end = input.indexOf('\n');
            if (end < 0)
                continue;
            const QString line = QString::fromUtf8(input.left(end));
            // Taken out before it is obeyed, since an order may wait in until(), and the notifier
            // can append to the input meanwhile.
            input.remove(0, end + 1);
            // The first word is the order and all the rest its argument: "write text 5" becomes
            // "write" and "text 5".
            answer(obey(line.section(' ', 0, 0), line.section(' ', 1)));
        }
    }

    static void answer(const QJsonValue& value)
    {
        // The hand reads one line for each reply, so the JSON must not contain a line break. The
        // object around it lets a bare string or a list travel the same way.
        std::printf("%s%s\n", answerMark, Json::write(QJsonObject {{"answer", value}}).toUtf8().constData());
        // Output into a pipe is held in a buffer. Without this the hand would wait for a reply
        // that has not left the process.
        std::fflush(stdout);
    }

private:
    // Again and again, as the network may be away.
    bool signIn()
    {
        // Static, because the handler below is a plain function pointer and can capture nothing.
        static bool asked;
        Auth::S_GET_SMS_CODE_RESPOND.add(+[](bool error) { asked = !error; });
        Store::save(Store::VAR_ROOT_SCREEN_TAB, RootScreen::CHATS_SCREEN_ID);
        const QString phone = qEnvironmentVariable("PHONE_NUMBER");
        // Five rounds at most, each with up to five seconds for the request and five for the code.
        // A code that did not bring a session is followed by a new request.
        for (int attempt = 0; attempt < 5 && !Auth::hasSession(); ++attempt) {
            asked = false;
            Auth::authorize_requestCode(phone);
            if (!until([] { return asked; }, 5))
                continue;
            DialogManager::closeDialog(); // that a code is on its way
            Auth::authorize_sendCode(phone, LocalServer::code);
            until([] { return Auth::hasSession(); }, 5);
        }
        // A session alone is not enough: the orders that follow need the socket, so its connection
        // decides the result.
        return until([] { return WS::connected(); });
    }

    template <class List> static typename List::value_type pick(const List& list, const QString& number)
    {
        // The hand does not know how long a list is, so any number is brought into range by the
        // remainder: 17 in a list of 5 gives index 2. An empty list gives a null pointer, which
        // callers must expect.
        return list.empty() ? typename List::value_type() : list[number.toUInt() % list.size()];
    }

    static void show(const std::shared_ptr<ChatScreenData>& data)
    {
        data->backScreen = &Screens::RootScreen;
        MobileGui::showChatScreen(data);
    }

    static void openChat(const ChatManager::Chat& chat)
    {
        // pick() gives null for an empty list, and then the order does nothing.
        if (!chat || chat->uid().isEmpty())
            return;
        const auto data = make<ChatScreenData>();
        data->chatVO = chat;
        show(data);
    }

    static void openPeople(const QStringList& uids)
    {
        const auto data = make<ChatScreenData>();
        data->type = ChatScreenType::User;
        data->usersUIDs = uids;
        show(data);
    }

    static void openQuestion(const std::shared_ptr<QuestionVO>& question)
    {
        if (!question)
            return;
        const auto data = make<ChatScreenData>();
        data->type = ChatScreenType::Que;
        data->question = question;
        show(data);
    }

    // The current chat counts only while its screen is shown. Elsewhere this is null, and the
    // orders that write, like or rename do nothing.
    static ChatManager::Chat chatOnScreen() { return isChatOnScreen() ? ChatManager::getCurrentChat() : nullptr; }

    // One of the user's own, which he may change.
    static ChatManager::Message pickOwn(const QString& number)
    {
        // Only messages with a positive id are offered, as an edit names its message by that id.
        std::vector<ChatManager::Message> own;
        if (const auto chat = chatOnScreen())
            for (const auto& message : chat->messages())
                if (message->userUID() == Auth::uid() && message->id() > 0 && !message->systemMessageVO())
                    own.push_back(message);
        return pick(own, number);
    }

    void expel(const QString& uid)
    {
        const auto chat = chatOnScreen();
        // Only the owner of a group may do this, and only to somebody who is in it. Otherwise
        // m_done stays empty, and the hand goes on expecting all texts.
        if (!chat || chat->type() != ChatRoomType::GROUP || !chat->isOwner(Auth::uid()) || !chat->getUser(uid))
            return;
        ChatManager::removeUser(chat->uid(), uid);
        m_done = "ends " + chat->uid();
    }

    // Channels and questions may refuse what is written.
    static bool takesAll(const ChatVO& chat)
    {
        return chat.type() == ChatRoomType::PRIVATE || chat.type() == ChatRoomType::GROUP;
    }

    void write(const QString& text)
    {
        const auto chat = chatOnScreen();
        // The order of the conditions matters: a text goes to channels and questions too, but its
        // arrival is promised only for private chats and groups. Bills and pictures are not even
        // sent to the others.
        if (chat && ChatManager::sendMessage(text) != ChatManager::Sending::Refused && takesAll(*chat))
            m_done = "writes into " + chat->uid();
    }

    void sendBill(const QString& text)
    {
        const auto chat = chatOnScreen();
        const auto bill = ChatMessageInvoiceData::create({.amount = 12.5, .currency = "EUR", .message = text});
        if (chat && takesAll(*chat) && ChatManager::sendInvoiceByData(bill) != ChatManager::Sending::Refused)
            m_done = "writes into " + chat->uid();
    }

    // Its width tells it from the others.
    void sendPicture(int width)
    {
        const auto chat = chatOnScreen();
        if (!chat || !takesAll(*chat))
            return;
        const auto picture = make<ImageBitmapData>("picture", width, pictureHeight, false, 0x336699);
        ImageUploader::uploadChatImage(picture, chat->uid(), {}, chat->getImageString());
        // Told as soon as the upload has begun. Whether the picture arrives is found out at the
        // end, from the bank's messages.
        m_done = "writes into " + chat->uid();
    }

    static void showFace(int width)
    {
        const auto face = make<ImageBitmapData>("face", width, pictureHeight, false, 0x993366);
        Auth::changeAvatar(ServerAction::jpegUrl(*face), {});
    }

    static void like(const QString& number)
    {
        std::vector<ChatManager::Message> received;
        if (const auto chat = chatOnScreen())
            std::ranges::copy_if(
                chat->messages(), std::back_inserter(received), [](const auto& message) { return message->id() > 0; });
        // A toggle: a message that is liked already loses its like. Own messages are among those
        // to pick from.
        if (const auto message = pick(received, number))
            (message->isLiked() ? ChatManager::removeMessageReaction : ChatManager::addMessageReaction)(
                message, Auth::uid(), "like");
    }

    static void acceptAnswer(const QString& number)
    {
        std::vector<ChatManager::Chat> answers;
        for (const auto& chat : AnswersManager::getAllAnswers())
            if (const auto question = chat->getQuestion(); question && question->isMine() && chat->hasAnswer())
                answers.push_back(chat);
        QuestionsManager::acceptQuestionAnswer(pick(answers, number));
    }

    static void putAway()
    {
        // The exchange makes the event go out only when the state changes, so putting away twice
        // deactivates once. takeOut() does the same in the other direction.
        if (std::exchange(MobileGui::isActive, false))
            Application::onDeactivate().call();
    }

    static void takeOut()
    {
        if (!std::exchange(MobileGui::isActive, true))
            Application::onActivate().call();
    }

    // The commands that a user's hand gives, and what they did.
    QJsonValue obey(const QString& order, const QString& what)
    {
        const std::map<QString, std::function<void()>> orders {
            {"open", [&] { openChat(pick(ChatManager::allChats(), what)); }},
            {"chat",
                [&] {
                    const auto data = make<ChatScreenData>();
                    data->chatUID = what;
                    show(data);
                }},
            {"channel", [&] { openChat(pick(ChannelsManager::getAllChannels(), what)); }},
            {"people", [&] { openPeople(what.split(' ')); }},
            {"question", [&] { openQuestion(pick(QuestionsManager::getOther(), what)); }},
            {"home", [&] { MobileGui::changeMainScreen(Screens::RootScreen); }},
            {"write", [&] { write(what); }},
            {"bill", [&] { sendBill(what); }},
            {"picture", [&] { sendPicture(what.toInt()); }},
            {"like", [&] { like(what); }},
            {"name", [&] { Auth::changeUsername(what, "Smith"); }},
            {"face", [&] { showFace(what.toInt()); }},
            {"title",
                [&] {
                    if (const auto chat = chatOnScreen(); chat && chat->type() == ChatRoomType::GROUP)
                        ChatManager::changeChatTitle(chat->uid(), what, chat->securityKey());
                }},
            {"edit",
                [&] {
                    if (const auto message = pickOwn(what.section(' ', 0, 0))) {
                        // The old text is noted before the change, as the hand has to strike
                        // exactly this one from what it expects.
                        m_done = "changes " + message->text();
                        ChatManager::updateMessage(
                            what.section(' ', 1), {.messageId = message->id(), .chatUID = message->chatUID()});
                    }
                }},
            {"remove",
                [&] {
                    if (const auto message = pickOwn(what)) {
                        m_done = "changes " + message->text();
                        ChatManager::removeMessage(message);
                    }
                }},
            {"leave",
                [&] {
                    if (const auto chat = pick(ChatManager::allChats(), what)) {
                        // Any chat may be left here, not just the one on the screen, so the hand
                        // is told which one.
                        m_done = "ends " + chat->uid();
                        ChatManager::removeUser(chat->uid());
                    }
                }},
            {"expel", [&] { expel(what); }},
            {"join",
                [&] {
                    const auto channel = pick(ChannelsManager::getAllChannels(), what);
                    if (!channel || channel->uid().isEmpty())
                        return;
                    // A second order for the same channel leaves it again. One without channel
                    // data counts as not joined.
                    const bool isIn = channel->channelData && channel->channelData->subscribed;
                    (isIn ? ChannelsManager::unsubscribe : ChannelsManager::subscribe)(channel->uid(), {});
                }},
            {"ask",
                [&] {
                    QuestionsManager::setCurrentQuestion(nullptr);
                    QuestionsManager::createUpdateQuestion(what);
                }},
            {"accept", [&] { acceptAnswer(what); }},
            {"logout",
                [&] {
                    // What the server has done already, the others would not hear of.
                    until([] { return !HttpClient::isBusy(); }, 2);
                    Auth::clearAuthorization();
                    EXPECT_TRUE(until([] { return MobileGui::mainScreenClass() == &Screens::AuthScreen; }));
                    EXPECT_TRUE(signIn());
                }},
            {"putAway", &putAway},
            {"pickUp",
                [] {
                    // obey() has taken the phone out before this runs, so both events are sent,
                    // whatever state it was in.
                    putAway();
                    takeOut();
                }},
        };
        // Answered before the phone is taken out, so that looking at one that was put away does
        // not wake it.
        if (order == "look")
            return look();
        const auto found = orders.find(order);
        if (found == orders.end())
            return "no such order";
        // What an earlier order did must not be reported again by one that does nothing.
        m_done.clear();
        if (order != "putAway")
            takeOut();
        found->second();
        if (!m_done.isEmpty())
            return m_done;
        // An order without consequences for the hand's account answers with the name of the
        // screen, which helps to follow the list of deeds after a failure.
        return MobileGui::mainScreenClass() ? MobileGui::mainScreenClass()->name() : QString();
    }

    static bool isChatOnScreen() { return MobileGui::mainScreenClass() == &Screens::ChatScreen; }

    static QString line(ChatVO& chat)
    {
        // The uid has to stay in front, without a space in it: the hand cuts off the first word to
        // learn which chats there are.
        return QStringLiteral("%1 %2 \"%3\" %4: %5")
            .arg(chat.uid(), chat.type(), chat.isPublicQuestion() ? chat.nameOfAsker() : chat.title(), chat.avatar(),
                chat.message());
    }

    // Of two that are of the same second, either may come first. Nobody is told of a chat in which nothing was said.
    // Of what lies beyond a page a new phone knows nothing.
    static ChatManager::Chats newest(ChatManager::Chats list)
    {
        std::erase_if(list, [](const auto& chat) { return !chat->messageVO(); });
        // Chats of different seconds count as equal and so stay in the order in which the app gave
        // them, which is therefore compared as well. Within a second the uid decides: 12300 and
        // 12900 ms are both second 12.
        std::ranges::stable_sort(list, [](const auto& one, const auto& other) {
            return one->getTime() / 1000 == other->getTime() / 1000 && one->uid() < other->uid();
        });
        // The minimum keeps resize() from lengthening a short list with null chats, which the
        // callers would then use.
        list.resize(std::min(list.size(), size_t(PHP::WHOLE_PAGE - 5)));
        return list;
    }

    static QStringList counts()
    {
        QStringList result;
        for (const auto& chats : {newest(ChatManager::allChats()), newest(AnswersManager::getAllAnswers())})
            for (const auto& chat : chats)
                if (chat->unreaded() > 0)
                    result += chat->uid() + " " + QString::number(chat->unreaded());
        // Unlike the lists of chats, these lines have no order of their own that would be worth
        // comparing.
        result.sort();
        return result;
    }

    // Those of chats with a reading that the server has not heard of.
    static QStringList countsOfHalfRead()
    {
        const auto readings = ChatReading::unconfirmed();
        QStringList result = counts();
        result.removeIf([&](const QString& line) { return !readings.contains(line.section(' ', 0, 0)); });
        return result;
    }

    static QStringList lines(const ChatManager::Chats& list)
    {
        QStringList result;
        for (const auto& chat : newest(list))
            result += line(*chat);
        return result;
    }

    // What a stranger wrote waits until he is let in, but only on the phone that was on when he began.
    static QStringList openMessages()
    {
        QStringList result;
        const auto chat = ChatManager::getCurrentChat();
        if (!chat || !isChatOnScreen() || ChatManager::currentChatApproveStatus())
            return {};
        // The uid goes first, because the hand reads entry 0 to open the same chat on the new
        // phone.
        result += chat->uid();
        // A new phone has loaded one page, which may lack some that were removed.
        const auto& messages = chat->messages();
        // Counted from the end, so the newest messages are compared. With fewer messages than
        // that, all are taken.
        const auto shared = std::min(messages.size(), size_t(PHP::WHOLE_PAGE - 10));
        for (const auto& message : std::ranges::subrange(messages.end() - std::ptrdiff_t(shared), messages.end())) {
            message->decrypt(chat->chatSecurityKey(), chat->pin());
            // The id is printed without an exponent. The default format keeps six digits and would
            // show 1234567 as 1.23457e+06, so that different ids could look alike.
            result += QStringLiteral("%1 %2, %3 likes, by %4")
                          .arg(QString::number(message->id(), 'f', 0), message->text())
                          .arg(message->reactions.size())
                          .arg(message->avatarForChat());
        }
        return result;
    }

    QJsonObject look()
    {
        // Nothing here waits for what these calls may fetch. The report shows what the phone holds
        // at this moment, and the hand asks again until it settles.
        ChatManager::getChats();
        ChannelsManager::getChannels();
        ContactsManager::load({});
        QStringList contacts;
        // There may be no list of contacts yet, and then the report has an empty one.
        if (const auto* list = ContactsManager::getContacts())
            for (const auto& contact : *list)
                contacts += contact->uid() + " " + contact->name() + " " + contact->avatarURL();
        // The names are agreed with the hand, which picks the parts to compare by them.
        return {{"connected", WS::connected()}, {"chats", QJsonArray::fromStringList(lines(ChatManager::allChats()))},
            {"channels", QJsonArray::fromStringList(lines(ChannelsManager::getAllChannels()))},
            {"answers", QJsonArray::fromStringList(lines(AnswersManager::getAllAnswers()))},
            {"contacts", QJsonArray::fromStringList(contacts)}, {"unread", QJsonArray::fromStringList(counts())},
            {"halfRead", QJsonArray::fromStringList(countsOfHalfRead())},
            {"open", QJsonArray::fromStringList(openMessages())}};
    }

    std::shared_ptr<Object> m_main {};
    QString m_done {}; // by the last order, if it matters to the hand
};

// Disabled, so that an ordinary run passes it by. Phone::start() asks for it by name and with the
// flag that lets disabled tests run.
TEST_F(ConvergencePhone, DISABLED_run)
{
    start();
    // Said even if the start has failed, so the hand need not wait for it. The failure is found in
    // the output when the phone is put down.
    answer("ready");
    if (!HasFatalFailure())
        serve();
    std::fflush(stdout);
    // Leaves at once, without destructors or the usual flush at exit, which is why the output is
    // flushed before.
    _exit(HasFailure());
}

// --- The hand ---

namespace {
// The hand's end of one phone process, which answers each order with one reply. The constructor
// only starts the process, so "ready" must be heard before the first ask(). Otherwise ask() would
// take it for the reply, and all later replies would be one behind.
class Phone {
public:
    Phone(const QString& bank, const Person& owner)
        : owner(owner)
    {
        // The hand's own environment is passed on, so LOGS reaches the phone as well.
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert("PHONE_BANK", bank);
        environment.insert("PHONE_STORAGE", m_storage.path());
        environment.insert("PHONE_NUMBER", owner.phone);
        m_app.setProcessEnvironment(environment);
        start();
    }
    ~Phone()
    {
        m_app.kill();
        m_app.waitForFinished();
        // Read after the process has ended, so that its last words are included.
        m_said += QString::fromUtf8(m_app.readAllStandardOutput() + m_app.readAllStandardError());
        // An expectation that fails inside the phone cannot fail this process by itself. It prints
        // the word "Failure", and that is looked for here.
        EXPECT_FALSE(m_said.contains("Failure")) << m_said.toStdString();
        keepLog(QStringLiteral("phone%1").arg(m_number), m_said);
    }

    // A reference, so the person must outlive the phone, as the constants ann and ben do.
    const Person& owner;

    // Its system ends the app, and the user opens it again.
    void restart()
    {
        m_app.kill();
        m_app.waitForFinished();
        // What was printed before the end goes into the log, so the next reply that is heard comes
        // from the new process.
        m_said += QString::fromUtf8(m_app.readAllStandardOutput());
        start();
        EXPECT_EQ(hear(), "ready");
    }

    QJsonValue hear()
    {
        for (;;) {
            while (m_app.canReadLine()) {
                const QString line = QString::fromUtf8(m_app.readLine());
                // The other lines are the app's own output and are kept for the log and for the
                // message of a failure.
                if (line.startsWith(answerMark))
                    return Json::parse(line.mid(2))["answer"];
                m_said += line;
            }
            // False after a minute without output and also when the process has ended. The null
            // value returned then lets the test go on to its own checks.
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
    void start()
    {
        m_app.start(QCoreApplication::applicationFilePath(),
            {"--gtest_filter=ConvergencePhone.DISABLED_run", "--gtest_also_run_disabled_tests"});
    }

    // Stays the same over a restart(), so the app finds its session and its stored lists again,
    // and is removed together with the phone.
    QTemporaryDir m_storage {};
    QProcess m_app {};
    QString m_said {};
    // Counted over all rounds in this process, so the logs of a later round do not overwrite those
    // of an earlier one.
    int m_number = s_count++;
    static inline int s_count = 0;
};

std::vector<int> seeds()
{
    if (qEnvironmentVariableIsSet("SEED"))
        return {qEnvironmentVariableIntValue("SEED")};
    std::vector<int> all {1, 2};
    // ROUNDS counts from seed 1 and includes the two that are always there: 5 gives the seeds 1 to
    // 5, while 1 or no value at all leaves 1 and 2.
    for (int seed = int(all.size()) + 1; seed <= qEnvironmentVariableIntValue("ROUNDS"); ++seed)
        all.push_back(seed);
    return all;
}

// The server can only be told that all of a chat is read. So what was read without a connection counts elsewhere until
// what came after it is read, too.
QJsonObject withReadingsOf(const QJsonObject& shown, QJsonObject fresh)
{
    // If the phone shows "c 2" as half read and the new one "c 5", the latter is changed to "c 2"
    // and they agree. A smaller count on the new phone is left as it is and shows up as a
    // difference.
    QStringList unread = fresh["unread"].toVariant().toStringList();
    for (const QString& line : shown["halfRead"].toVariant().toStringList())
        for (QString& other : unread)
            if (other.section(' ', 0, 0) == line.section(' ', 0, 0)
                && other.section(' ', 1).toInt() > line.section(' ', 1).toInt())
                other = line;
    fresh["unread"] = QJsonArray::fromStringList(unread);
    return fresh;
}

QString difference(const QJsonObject& shown, const QJsonObject& expected, const QStringList& parts)
{
    QStringList result;
    for (const QString& part : parts) {
        // Lists are compared with their order. An empty result of the whole function means that
        // nothing differs.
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
        // No line was found on one side only, so the two differ in order or in repetitions, or the
        // part is no list at all, such as "connected".
        if (result.last() == part + ':')
            result += "  in the order " + has.join(" | ") + "\n  instead of " + wants.join(" | ");
    }
    return result.join('\n');
}
}

class ConvergenceTest : public testing::TestWithParam<int> {
protected:
    ~ConvergenceTest() override
    {
        // The phones belong to the test's body and are gone by now, while the bank, a member,
        // lives until this destructor has run.
        bank.tell("calm"); // and all that it has written before has come
        keepLog("bank", bank.log());
    }

    // From 0 to count - 1. The standard fixes the sequence of this engine, and the remainder keeps
    // the draw the same with any library, which a standard distribution would not promise.
    int chance(int count) { return int(m_chance() % quint32(count)); }

    // One of these hands does something, and a moment passes.
    void play(std::vector<Phone*> phones)
    {
        // The phone, number, stranger and method are drawn before the deed is known, so they use
        // up the same draws whichever deed follows.
        Phone& phone = *phones[size_t(chance(int(phones.size())))];
        const QString number = QString::number(chance(1000));
        // The number makes each text unique within a round, and expectArrived() relies on that
        // when it counts.
        const QString text = QStringLiteral("text %1").arg(++m_texts);
        const QString stranger = "u" + QString::number(2010 + chance(10));
        // These are character pointers compared by address. That works because owner refers to one
        // of the two constants.
        const QString other = phone.owner.uid == ann.uid ? ben.uid : ann.uid;
        const QStringList methods {"chat.hLatest", "chat.hGetMessages", "chat.start", "chat.get", "chat.updateUnreaded",
            "irc.channels", "contacts.get", "question.answer", "chat.remove", "files.uploadChunk"};
        const QString method = methods[chance(int(methods.size()))];
        // Who was not told that he has left a chat keeps it as long as it is open.
        const QString finished = method == "chat.remove" ? "chat.get" : method;
        // A deed has either an order for a phone or one for the bank. An empty phone text marks
        // the second kind.
        struct Deed {
            int weight;
            QString phone, bank {};
        };
        const Deed deeds[] = {
            {4, "open " + number},
            {8, "write " + text},
            {1, "edit " + number + " new " + text},
            {1, "remove " + number},
            {2, "bill " + text},
            {2, QStringLiteral("picture %1").arg(narrowest + m_texts)},
            {2, "like " + number},
            {1, "name " + text},
            {1, "title " + text},
            {1, "pickUp"},
            {2, "putAway"},
            {1, QStringLiteral("face %1").arg(narrowest + m_texts)},
            {4, "people " + other},
            {4, "home"},
            {1, "people " + stranger},
            {1, "people " + other + " " + stranger},
            {1, "expel " + other},
            {1, "leave " + number},
            {1, "join " + number},
            {1, "channel " + number},
            {2, "question " + number},
            {1, "ask " + text},
            {1, "accept " + number},
            {1, "logout"},
            {1, "restart"},
            {2, "", "hold " + method},
            {2, "", "release"},
            {2, "", "drop"},
            {1, "", "away 1"},
            {1, "", "fail " + method + " io"},
            {1, "", "cut " + finished},
            {1, "", "late 1 " + finished},
            {1, "", "stall 1"},
            {1, "", "speed 20000"},
            {1, "", "speed 0"},
            {1, "", "nonsense on"},
            {2, "", "nonsense off"},
            {1, "", "rename " + stranger + " " + text},
        };
        int sum = 0;
        for (const Deed& deed : deeds)
            sum += deed.weight;
        // The draw walks down the table, weight by weight: 5 passes "open" with its 4, leaves 1,
        // and stops at "write". It starts below the sum, so it cannot run past the last deed.
        int left = chance(sum);
        const Deed* deed = deeds;
        while (left >= deed->weight)
            left -= (deed++)->weight;
        if (deed->phone.isEmpty()) {
            bank.tell(deed->bank);
            m_played += "bank " + deed->bank;
        } else if (deed->phone == "restart") {
            // What was just written has reached the disk. Who has no list yet may get none as long as the bank acts up.
            if (phone.ask("look")["chats"].toArray().isEmpty())
                return;
            // Noted before it happens, so the list of deeds names the restart even if the phone
            // does not come back.
            m_played += QStringLiteral("phone %1 restart").arg(std::ranges::find(phones, &phone) - phones.begin());
            phone.restart();
        } else {
            const auto which = int(std::ranges::find(phones, &phone) - phones.begin());
            // Who logs out signs in again at once, and who is not told that he has left a chat keeps it.
            if (deed->phone == "logout" || deed->phone.startsWith("leave "))
                bank.tell("nonsense off");
            const QString done = phone.ask(deed->phone).toString();
            m_played += QStringLiteral("phone %1 %2 -> %3").arg(which).arg(deed->phone, done);
            // The last word is the uid of the chat in "writes into" and "ends". For the other
            // replies it is not used.
            const QString chat = done.section(' ', -1);
            const bool isPicture = deed->phone.startsWith("picture ");
            // Only what the phone has confirmed is expected later, under the text that will be
            // searched for. For a picture that is its size: the first deed of a round would give
            // ",101,20".
            if (done.startsWith("writes ") && !m_ended.contains(chat))
                m_written[isPicture ? pictureOf(narrowest + m_texts) : text] = which;
            else if (done.startsWith("changes "))
                m_written.erase(done.section(' ', 1));
            else if (done.startsWith("ends ")) {
                // The account does not say which text went into which chat, so all of them are
                // given up when one chat ends.
                m_written.clear();
                m_ended.insert(chat);
            } else if (deed->phone == "logout")
                std::erase_if(m_written, [&](const auto& written) { return written.second == which; });
        }
        // A pause of 0, 50, 100 or 150 ms, so that some deeds overlap with the traffic of the one
        // before and others do not.
        QThread::msleep(ulong(chance(4) * 50));
    }

    static void waitForNetwork(Phone& phone)
    {
        // Some ten seconds and the time of the replies. A phone that is still not connected does
        // not fail here but in the comparison of "connected".
        for (int i = 0; i < 200 && !phone.ask("look")["connected"].toBool(); ++i)
            QThread::msleep(50);
    }

    // Nothing that was written may be lost, and nothing come twice.
    void expectArrived(const QStringList& chats)
    {
        QStringList wrong;
        // The first pass is forced, as the list of wrong texts starts out empty. Later ones give
        // messages on their way time to arrive.
        for (int i = 0; i < 100 && (i == 0 || !wrong.isEmpty()); ++i) {
            QThread::msleep(50);
            QStringList all;
            for (const QString& chat : chats)
                for (const QJsonValue& message : Json::parse(bank.ask("messages " + chat, "messages ")).toArray())
                    if (message["mid"] != 0) // the partner repeats what he is told
                        all += message["text"].toString() + '"';
            wrong.clear();
            // The closing quote keeps "text 1" from being found in "text 12". Zero hits mean that
            // a text was lost, and two that it was sent twice.
            for (const auto& [text, phone] : m_written)
                if (const auto count = all.filter(text + '"').size(); count != 1)
                    wrong += QStringLiteral("%1 of phone %2 came %3 times").arg(text).arg(phone).arg(count);
        }
        EXPECT_TRUE(wrong.isEmpty()) << "SEED=" << GetParam() << "\n"
                                     << wrong.join('\n').toStdString() << "\n"
                                     << m_played.join('\n').toStdString();
    }

    // Once both have come to rest.
    void expectSame(Phone& phone, Phone& fresh, const QStringList& parts)
    {
        QString different;
        QElapsedTimer timer;
        timer.start();
        do {
            QThread::msleep(50);
            // One report serves for both the half-read chats and the comparison. Two reports might
            // come from different moments and disagree by themselves.
            const QJsonObject shown = phone.ask("look").toObject();
            different = difference(shown, withReadingsOf(shown, fresh.ask("look").toObject()), parts);
        } while (!different.isEmpty() && timer.elapsed() < 40'000);
        EXPECT_TRUE(different.isEmpty()) << "SEED=" << GetParam() << ", phone of " << phone.owner.uid << "\n"
                                         << different.toStdString() << "\n"
                                         << m_played.join('\n').toStdString();
    }

    LocalServer bank {{"--chats", "60", "--messages", "30", "--heartbeat", "1000"}};

private:
    // Added to the number of the text, so no two pictures or faces of a round are equally wide.
    static constexpr int narrowest = 100;
    static QString pictureOf(int width) { return QStringLiteral(",%1,%2").arg(width).arg(pictureHeight); }

    std::minstd_rand m_chance {quint32(GetParam())};
    int m_texts = 0;
    // The deeds in their order, printed with each failure of this test's comparisons.
    QStringList m_played {};
    std::map<QString, int> m_written {}; // texts that must arrive, with their phones
    QSet<QString> m_ended {}; // chats that somebody is leaving: what is said there meanwhile may go with them
};

TEST_P(ConvergenceTest, everyPhoneShowsWhatANewOneShows)
{
    Phone anns(bank.dataFolder(), ann);
    Phone bens(bank.dataFolder(), ben);
    ASSERT_EQ(anns.hear(), "ready"); // a code signs one phone in
    Phone annsSecond(bank.dataFolder(), ann);
    // The place in this list is the number by which the deeds and the lost texts name a phone.
    const std::vector<Phone*> phones {&anns, &annsSecond, &bens};
    for (Phone* phone : {&annsSecond, &bens})
        ASSERT_EQ(phone->hear(), "ready");
    // A phone that has not heard yet that its user has left a chat on the other one.
    bank.tell("expect no such chat\nexpect No access\nexpect You don't have right\nexpect Access denied");
    bank.tell("expect changes nothing"); // both phones of a user like the same
    for (int i = 0; i < 40; ++i)
        play(phones);
    bank.tell("calm");
    for (Phone* phone : phones)
        waitForNetwork(*phone);
    QThread::msleep(1500); // the support answers a second after it is written to

    // Made only after the bank is calm, and with an empty storage, so they know nothing but what
    // the bank tells them now.
    Phone annsNew(bank.dataFolder(), ann);
    Phone bensNew(bank.dataFolder(), ben);
    for (Phone* phone : {&annsNew, &bensNew})
        ASSERT_EQ(phone->hear(), "ready");
    // Nobody tells a phone what is read on another one that stays in the chat, nor that an old chat was opened there
    // anew, nor who has a new name: it asks when it is looked at.
    for (Phone* phone : phones)
        phone->ask("pickUp");
    // Both of ann's phones are measured against the same new one.
    const auto freshOf = [&](const Phone* phone) -> Phone& { return phone == &bens ? bensNew : annsNew; };
    for (Phone* phone : phones)
        expectSame(*phone, freshOf(phone), {"connected", "chats", "channels", "answers", "contacts"});
    // A report of reading that came late counts for all that the server has by then.
    bens.ask("pickUp");
    for (Phone* phone : phones)
        expectSame(*phone, freshOf(phone), {"unread"});
    QStringList chats;
    for (Phone* phone : {&annsNew, &bensNew})
        for (const QJsonValue& line : phone->ask("look")["chats"].toArray())
            chats += line.toString().section(' ', 0, 0);
    // A chat that both users share would otherwise be read twice, and every text in it would count
    // as having come twice.
    chats.removeDuplicates();
    expectArrived(chats);
    for (Phone* phone : phones) {
        Phone& fresh = freshOf(phone);
        // Empty when no chat is on the screen or its stranger has not been let in, and then there
        // is nothing to compare.
        const QString chat = phone->ask("look")["open"][0].toString();
        if (chat.isEmpty())
            continue;
        // Left to the end, because opening a chat may count as reading it, and the unread counts
        // had to be compared before that. The new phone of ann changes to another chat here if her
        // two phones have different ones open.
        fresh.ask("chat " + chat);
        expectSame(*phone, fresh, {"open"});
    }
}

// The seed becomes the last part of the test's name, so the name of a failed round gives the value
// for SEED.
INSTANTIATE_TEST_SUITE_P(seeds, ConvergenceTest, testing::ValuesIn(seeds()), testing::PrintToStringParamName());
