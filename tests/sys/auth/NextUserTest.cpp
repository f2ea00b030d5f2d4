/*
 * Runs one scenario over a table of managers to show that nothing of one user reaches the next. A
 * Request says which server method to answer, with what, how to make the manager ask and how to
 * see whether a record has come. The fixture plants the answer, signs a user in and asks. The
 * scenario covers both ways a record could leak: from what a manager still remembers after the
 * logout, and from a reply that arrives when its user has gone.
 */
#include "data/SelectorItemData.h"
#include "platform/AddressBook.h"
#include "platform/HttpClient.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/AuthState.h"
#include "sys/businessListManager/BusinessListManager.h"
#include "sys/callManager/CallsHistoryManager.h"
#include "sys/categories/CategoryManager.h"
#include "sys/channelsManager/BotManager.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/questionsManager/QuestionsStatisticsManager.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/ws/WS.h"
#include "utils/findFirst.h"
#include "vo/CallsHistoryItemVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/QuestionsStatVO.h"
#include "vo/users/ChatUserVO.h"
#include "vo/users/ContactVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <algorithm>

namespace {
// What a manager asks for its user, and whether it knows the record that came.
struct Request {
    const char* name;
    const char* method;
    const char* answer; // with one record, named %1
    // Plain function pointers, so the lambdas in the table capture nothing. Lists that come by
    // signal therefore pass through the global heard.
    void (*ask)();
    bool (*knows)(const QString& record);
};

// GoogleTest finds this function by the type's namespace and uses it to name the case in its
// messages instead of printing bytes.
void PrintTo(const Request& request, std::ostream* out) { *out << request.name; }

template <class List> bool hasUid(const List& list, const QString& uid)
{
    return std::ranges::any_of(list, [&](const auto& each) { return each->uid() == uid; });
}

// Some lists are only told.
QStringList heard;

// Replaces what was heard before, and a null list counts as an empty one.
void hearBots(const std::shared_ptr<BotManager::Bots>& bots)
{
    heard.clear();
    for (const auto& bot : bots ? *bots : BotManager::Bots())
        heard += bot->uid();
}

void hearBans(const std::shared_ptr<const PaidBan::Bans>& bans)
{
    if (!bans) // only the prices are new
        return;
    heard.clear();
    for (const auto& ban : *bans)
        heard += ban->user_uid;
}

// A whole page may follow at once, and it lacks what the test has made up.
void hearChats()
{
    for (const auto& chat : ChatManager::allChats())
        heard += chat->uid();
}

// Adds to what was heard, as hearChats() does. A record told even for a moment stays known, so the
// test also notices a leak that is soon overwritten.
void hearAnswers()
{
    for (const auto& chat : AnswersManager::getAllAnswers())
        heard += chat->uid();
}

void hearQuestions()
{
    for (const auto& question : QuestionsManager::getAll())
        heard += question->uid();
}

// The chats and the answers share one server method and differ in the type of the chat. The toads
// have an empty ask, because their request comes without one.
const Request requests[] = {
    {"contacts", "contacts.get", R"({"hash":"h","contacts":[{"uid":"%1","name":"Eve"}]})",
        [] { ContactsManager::activate(); },
        [](const QString& uid) {
            // The list may be null as long as no contacts have arrived.
            const auto* contacts = ContactsManager::getContacts();
            return contacts && hasUid(*contacts, uid);
        }},
    {"channels", "irc.channels", R"({"hash":"h","channels":[{"uid":"%1","type":"public","title":"Ours"}]})",
        [] { ChannelsManager::getChannels(); },
        [](const QString& uid) { return ChannelsManager::getChannel(uid) != nullptr; }},
    {"bots", "contacts.botList", R"({"hash":"h","bots":[{"uid":"%1","name":"Robot"}]})",
        [] {
            BotManager::S_BOTS.add(&hearBots);
            BotManager::getAllBots();
        },
        [](const QString& uid) { return heard.contains(uid); }},
    {"chats", "chat.hLatest", R"({"hash":"h","latest":[{"uid":"%1","type":"private"}]})",
        [] {
            ChatManager::S_LATEST.add(&hearChats);
            ChatManager::getChats();
        },
        [](const QString& uid) { return heard.contains(uid); }},
    {"answers", "chat.hLatest", R"({"hash":"h","latest":[{"uid":"%1","type":"que","message":{"id":1,"text":"I do"}}]})",
        [] {
            AnswersManager::S_ANSWERS.add(&hearAnswers);
            AnswersManager::getAnswers();
        },
        [](const QString& uid) { return heard.contains(uid); }},
    {"address book", "phonebook.sync", R"([{"phone":"O","uid":"%1"}])",
        [] {
            // Provides an address book that may be read and has one entry, so that there is
            // something to sync.
            AddressBook::provide({.isAllowed = [] { return true; },
                .read =
                    [](const Answer<AddressBook::Entries>& answer) {
                        answer({{"Eve", "+7"}});
                    }});
            PhonebookManager::getPhones();
        },
        [](const QString& uid) { return PhonebookManager::getUserModelByUserUID(uid) != nullptr; }},
    {"company", "company.get", R"({"uid":"%1"})",
        [] {
            // The request is set off by the connect signal, so the company's id must be in the
            // state before it.
            AuthState::get().companyID = "c1";
            WS::S_CONNECTED.invoke();
        },
        [](const QString& uid) {
            const auto company = BusinessListManager::company();
            return company && company->uid == uid;
        }},
    {"calls", "call.getAll", R"({"hash":"h","calls":[{"cID":"%1","sTime":1}]})",
        [] { CallsHistoryManager::getCalls(); },
        [](const QString& id) {
            return std::ranges::count(CallsHistoryManager::getAllCalls(), id, &CallsHistoryItemVO::id) > 0;
        }},
    {"categories", "question.getCategories", R"([{"id":1,"name":"%1"}])", [] { CategoryManager::loadAllCategories(); },
        [](const QString& name) {
            return std::ranges::any_of(
                CategoryManager::getCategoriesData(), [&](const auto& each) { return each->data["name"] == name; });
        }},
    {"friends invited", "referral.getInvites", R"({"code":"%1"})", [] { ReferralProgram::update(); },
        [](const QString& code) { return ReferralProgram::myPromoData().code == code; }},
    {"own bans", "paidBan.getBan", R"({"bans":[{"id":1,"canceled":0,"payer_uid":"u1","user_uid":"%1"}]})",
        [] {
            PaidBan::S_BANS_LIST.add(&hearBans);
            PaidBan::getBans();
        },
        [](const QString& uid) { return heard.contains(uid); }},
    {"all bans", "paidBan.getTopBans", R"({"bans":[{"id":1,"canceled":0,"payer_uid":"u1","user_uid":"%1"}]})",
        [] { PaidBan::getTopBans(); },
        [](const QString& uid) {
            // The call that asks for the top bans also returns those at hand. Its rows are of a
            // general type, and the cast passes over the ones that are no bans.
            return std::ranges::any_of(PaidBan::getTopBans(), [&](const std::shared_ptr<Object>& row) {
                const auto ban = std::dynamic_pointer_cast<UserBanRavloVO>(row);
                return ban && ban->user_uid == uid;
            });
        }},
    {"questions", "question.get",
        R"({"hash":"h","others":[{"uid":"%1","status":"created","answers":[0,5],"user":{"uid":"u2001"}}]})",
        [] {
            QuestionsManager::S_QUESTIONS.add(&hearQuestions);
            QuestionsManager::getNotResolved();
        },
        [](const QString& uid) { return heard.contains(uid); }},
    {"statistics", "question.getUserStat", R"({"hash":"%1"})", [] { QuestionsStatisticsManager::getMyStat(); },
        [](const QString& hash) { return QuestionsStatisticsManager::getMyStat(true)->hash() == hash; }},
    {"profiles", "profile.getByUIDs", R"([{"uid":"%1","name":"Eve"}])",
        [] { UsersManager::getFullUserData("u2001", true); },
        [](const QString& uid) { return UsersManager::getFullUserData(uid) != nullptr; }},
    {"toads", "profile.latestToads", R"([{"uid":"%1"}])", [] {}, &UsersManager::checkForToad},
};

class NextUserTest : public EngineTest, public testing::WithParamInterface<Request> {
protected:
    // The managers are set up before the first user signs in, so that they witness each login and
    // logout of the test.
    NextUserTest()
    {
        AnswersManager::init();
        BusinessListManager::init();
        CallsHistoryManager::init();
        ChannelsManager::init();
        PaidBan::init();
        QuestionsManager::init();
        ReferralProgram::init();
        server.tell("expect"); // who asks for made up people
    }

    // The server answers the user's request with the given record.
    void signInAndAsk(const QString& record, const QString& phone = "41791234567")
    {
        // The answer is planted before the login, as some requests go out during it and not only
        // in ask().
        server.tell("answer " + QString(GetParam().method) + ' ' + QString(GetParam().answer).arg(record));
        signIn(phone);
        GetParam().ask();
    }

    void signOut()
    {
        bool hasEnded = false;
        const auto owner = make<Sprite>();
        Auth::S_NEED_AUTHORIZATION.add(bound(owner.get(), [&] { hasEnded = true; }));
        Auth::clearAuthorization();
        // clearAuthorization() may return before the logout is complete, so the signal is awaited
        // before anyone signs in again. A failed ASSERT leaves only this helper, not the test that
        // called it.
        ASSERT_TRUE(untilTrue([&] { return hasEnded; }));
    }

    bool knows(const QString& record) { return GetParam().knows(record); }
};
}

TEST_P(NextUserTest, seesHisOwnAndNothingOfTheLast)
{
    const QString method = GetParam().method;
    signInAndAsk("first");
    ASSERT_TRUE(untilTrue([this] { return knows("first"); }));
    seconds(0.5); // some ask for more at once
    // No request of the first user may still be running, or it could be mistaken for one of the
    // next.
    ASSERT_TRUE(untilTrue([] { return !HttpClient::isBusy(); }));
    signOut();
    // This list is the test's own memory. Once it is empty, a "first" found later can come only
    // from a manager.
    heard.clear();

    server.tell("hold " + method);
    const int calls = callsOf(method);
    signInAndAsk("late");
    // The reply for this login is still held, so a "first" seen here would be left over from the
    // last user.
    EXPECT_FALSE(knows("first"));
    // The request must have reached the server before the logout, or there would be no late reply
    // to test.
    ASSERT_TRUE(untilTrue([&] { return callsOf(method) > calls; }));
    signOut();

    signInAndAsk("second", "41790000201");
    // The held reply arrives while the second user is signed in. It must be dropped, and the
    // manager must not go on waiting for it either, or "second" would not be fetched.
    releaseReplies();
    EXPECT_TRUE(untilTrue([this] { return knows("second"); })) << "a wait of the last user never ended";
    EXPECT_FALSE(knows("late"));
}

// GoogleTest allows only letters, digits and underscores in these names, so blanks go: "own bans"
// becomes "ownbans".
INSTANTIATE_TEST_SUITE_P(asks, NextUserTest, testing::ValuesIn(requests),
    [](const auto& info) { return QString(info.param.name).remove(' ').toStdString(); });
