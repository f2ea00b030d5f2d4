/*
 * Sends calls to a FakeApi on the local host and checks both ends: what arrives there and what the
 * callbacks are given. sent() runs a call and returns the request that it caused, reply() runs one
 * and returns its answer, and both give up after a while, so that a silent call fails its test
 * instead of blocking it. Auth is shared by all tests, so the fixture sets a session first, and
 * tests that need none put "web" in its place.
 */
#include "sys/php/PHP.h"

#include "data/Value.h"
#include "platform/Settings.h"
#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/php/FakeApi.h"
#include "sys/php/PHPFormData.h"
#include "sys/php/PHPLoader.h"
#include "utils/Json.h"

namespace {
const QString session = "kU7pR2sX9vB4nM1qZ8tC";

class PHPTest : public StageTest {
protected:
    PHPTest() { Auth::not_recomendet_setAuth(session); }

    // Counts the requests first, so that an older one is not taken for the new one. If none comes,
    // the empty Request has no fields and the comparison in the test fails.
    FakeApi::Request sent(const std::function<void()>& call)
    {
        const auto before = api.requests.size();
        call();
        return untilTrue([&] { return api.requests.size() > before; }, 3) ? api.requests.last() : FakeApi::Request();
    }

    // What came back, which is an error named "none" if nothing did.
    PHPRespond reply(const std::function<void(PHP::Reply)>& call)
    {
        PHPRespond result {.error = true, .errorMsg = "none"};
        bool came = false;
        call([&](const PHPRespond& respond) {
            result = respond;
            came = true;
        });
        untilTrue([&] { return came; }, 3);
        return result;
    }

    // A new one for each test, so requests starts empty and the default answer is back.
    FakeApi api {};
};

void nothing(const PHPRespond&) {}
}

// Whole objects are compared, so a parameter too many fails as well as a missing one. Both sides
// are parsed, so the order of the names does not count.
TEST_F(PHPTest, parametersTravelAsTheServerReadsThem)
{
    struct Case {
        std::function<void()> call;
        const char* json;
    };
    // The same parameter can change its form with its value: in chat_getMessages an empty hash
    // becomes "-1" and 0 stays a number, while 120 becomes the text "-120". A limit that is not
    // given is left out, but chat_getLatest sends its empty hash as null.
    const Case cases[] = {
        {[] { PHP::chat_getMessages(&nothing, "c1", {}, 0, {}, 10); },
            R"({"method":"chat.hGetMessages","chatUID":"c1","hash":"-1","banan":0,"stat":true,"limit":10})"},
        {[] { PHP::chat_getMessages(&nothing, "c1", "h", 120, "que"); },
            R"({"method":"chat.hGetMessages","chatUID":"c1","hash":"h","banan":"-120","stat":true,"tp":"que"})"},
        {[] { PHP::chat_getLatest(&nothing, {}, "que"); },
            R"({"method":"chat.hLatest","sort":"msg","hash":null,"ignore":"que","limit":50})"},
        {[] {
             PHP::phonebook_sync(&nothing, {"a", "b"}, "", "dev");
         },
            R"({"method":"phonebook.sync","phones":["a","b"],"hash":"0","devID":"dev","ver":1})"},
        {[] { PHP::question_create(&nothing, {.text = "why"}); },
            R"({"method":"question.create","text":"why","ver":4,"type":"private"})"},
        {[] { PHP::question_edit(&nothing, "q1", {.tipsAmount = 1.5, .tipsCurrency = "EUR", .incognito = true}); },
            R"({"method":"question.edit","qUID":"q1","tipsAmount":1.5,"tipsCurrency":"EUR","anonymous":true})"},
        {[] { PHP::addUserToMemo(&nothing, "u1"); },
            R"({"method":"memobook.addContact","uid":"u1","name":null,"info":"","c":true})"},
        // The server reads two symbols a character, whatever the text.
        {[] { PHP::search_all(&nothing, QString::fromUtf8("王 \xF0\x9F\x98\x80\n~\x7F")); },
            R"({"method":"search.all","part":"王 \uD83D\uDE00\n~\u007F","ver":1})"},
    };
    for (const Case& row : cases) {
        QJsonObject expected = Json::parse(QString::fromUtf8(row.json)).toObject();
        // Each of these calls must carry the session, so it is added here and not in every row.
        expected["key"] = session;
        EXPECT_EQ(sent(row.call).parameters(), expected) << row.json;
    }
}

TEST_F(PHPTest, whatChangesSomethingIsSentOnce)
{
    // FakeApi keeps the request before it hangs up, so the server may have acted although the
    // caller sees a network error. Sending it again could ban, and charge, a second time, hence
    // the count of 1 below.
    api.hangsUp = true;
    EXPECT_TRUE(
        reply([](PHP::Reply answer) { PHP::requestPaidUserBan(answer, "u1", 3, "1", false); }).isNetworkError());
    EXPECT_EQ(api.requests.size(), 1);
}

TEST_F(PHPTest, withoutASessionOnlyTheLoginGetsThrough)
{
    // The key "web" stands for having no session. The ping and the statistics still go out with
    // it, while the contacts and the report are held back.
    Auth::not_recomendet_setAuth("web");
    // Neither sent nor answered: the callback must not even hear of an error.
    PHP::contacts_get([](const PHPRespond&) { ADD_FAILURE(); });
    PHP::call_reportAdd({}, "crash", "log", "hash");
    EXPECT_EQ(sent([] { PHP::call_ping(&nothing); }).parameters()["key"], "web");
    EXPECT_EQ(sent([] { PHP::call_statVI("seen", "133"); }).fields().value("action"), "seen");
    // Gives a call that was merely delayed the time to show up before the count.
    frames(30);
    EXPECT_EQ(api.requests.size(), 2);
}

TEST_F(PHPTest, plainFormsFlattenWhatIsNested)
{
    const FakeApi::Request request = sent([] { PHP::changeChatAvatar("c&1", {}, nullptr); });
    // Unescaped, the & would end the value after "c" and begin another field.
    EXPECT_EQ(request.fields().value("chatUID"), "c&1");
    EXPECT_FALSE(request.fields().contains("img"));

    const auto loader = make<PHPLoader>();
    // One value of each kind: list places and names go into brackets, so {"name":true} at place 1
    // becomes users[1][name] with the text "true", 1.5 becomes "1.5", and null sends no field at
    // all.
    const QJsonObject data
        = Json::parse(R"({"method":"x","users":["a",{"name":true}],"none":null,"n":1.5})").toObject();
    const auto fields = sent([&] {
        loader->load({.url = Settings::text("URL_PHP_CORE_SERVER"), .data = data, .crypt = false});
    }).fields();
    const QHash<QString, QString> expected {
        {"method", "x"}, {"users[0]", "a"}, {"users[1][name]", "true"}, {"n", "1.5"}};
    EXPECT_EQ(fields, expected);
}

TEST_F(PHPTest, aNameCannotWriteHeaders)
{
    // The line break in the value would end the header and make X-Admin one of its own. Both of
    // its characters are dropped and the rest stays in one line, as "user=EveX-Admin: 1".
    HttpClient::send(
        {.url = Settings::text("URL_PHP_CORE_SERVER"), .headers = {{"User-Agent", "user=Eve\r\nX-Admin: 1"}}}, nullptr);
    ASSERT_TRUE(untilTrue([&] { return !api.requests.isEmpty(); }));
    EXPECT_EQ(api.requests.last().header("X-Admin"), "");
    EXPECT_EQ(api.requests.last().header("User-Agent"), "user=EveX-Admin: 1");
}

TEST_F(PHPTest, repliesAreReadOrNamedAsWhatTheyAre)
{
    struct Case {
        const char* answer;
        const char* error; // "" = good
        const char* data;
    };
    // Data that is null is a good reply, while a reply without data is an error, though both read
    // as null. If the status is missing or no proper one, data holds the whole reply, and text
    // that is no JSON is quoted in the error.
    const Case cases[] = {
        {R"({"status":{"error":false},"data":[1]})", "", "[1]"},
        {R"({"status":{"error":false},"data":null})", "", "null"},
        {R"({"status":{"error":false}})", "No data object", "null"},
        {R"({"status":{}})", "No proper status object, no error", R"({"status":{}})"},
        {R"({"status":7})", "No proper status object, no error", R"({"status":7})"},
        {"{}", "No status object", "{}"},
        {"[]", "No status object", "[]"},
        {"<html>", "Json error:  <html>", "null"},
        {R"({"data":{"authKey":"kU7pR2sX9vB4","uid":"u1)", R"(Json error:  {"data":{"authKey":"","uid":"u1)", "null"},
        {R"({"status":{"error":true,"errorMsg":"chat.02 No"}})", "chat.02 No",
            R"({"status":{"error":true,"errorMsg":"chat.02 No"}})"},
        {R"({"status":{"error":true}})", "", R"({"status":{"error":true}})"},
    };
    for (const Case& row : cases) {
        api.answer = row.answer;
        const PHPRespond respond = reply([](PHP::Reply reply) { PHP::contacts_get(reply); });
        EXPECT_EQ(respond.errorMsg, row.error) << row.answer;
        EXPECT_EQ(Json::write(respond.data), row.data) << row.answer;
    }
}

TEST_F(PHPTest, theReplyKnowsWhatWasAsked)
{
    const PHPRespond respond = reply([](PHP::Reply reply) { PHP::question_get(reply, {}, "q7", {}, 10); });
    EXPECT_EQ(respond.request().quid, "q7");
    EXPECT_EQ(respond.request().limit, 10);
    // A call that names no question must not show the one of the call before.
    EXPECT_EQ(reply([](PHP::Reply reply) { PHP::contacts_get(reply); }).request().quid, "");
}

TEST_F(PHPTest, loginTakesTheKeyAndTheNamesOfTheCommunity)
{
    Auth::not_recomendet_setAuth("web");
    // The names under orbifyn come in a form that nobody can read, and the reply offers them as
    // firstname and lastname.
    api.answer = R"({"status":{"error":false},"data":{"authKey":"newKey",
        "profile":{"type":"shadow","name":"Jo","orbifyn":{"name":"UMOqdGU=","surname":"fiF+"}}}})";
    const PHPRespond respond
        = reply([](PHP::Reply reply) { PHP::auth_sendCode(reply, "41790000000", "dev", "123456", "2", "Linux"); });
    EXPECT_EQ(Auth::key(), "newKey");
    const QJsonValue names = respond.data["profile"]["orbifyn"];
    EXPECT_EQ(names["firstname"].toString(), QString::fromUtf8("Pête"));
    EXPECT_EQ(names["lastname"], QJsonValue(""));

    // A key of "web" is no session and must not replace the one just won. Without orbifyn the
    // plain name "Jo" serves as the firstname.
    api.answer = R"({"status":{"error":false},"data":{"authKey":"web","profile":{"type":"shadow","name":"Jo"}}})";
    const PHPRespond guest
        = reply([](PHP::Reply reply) { PHP::auth_sendCode(reply, "41790000000", "dev", "123456", "2", "Linux"); });
    EXPECT_EQ(Auth::key(), "newKey");
    EXPECT_EQ(guest.data["profile"]["orbifyn"]["firstname"], QJsonValue("Jo"));
}

TEST_F(PHPTest, chunksTravelByteForByte)
{
    // Asked for before the upload and expected in its body, so getBoundary() has to give the same
    // value each time.
    const QByteArray boundary = PHPFormData::getBoundary();
    EXPECT_EQ(boundary.size(), 32);
    // Holds what could upset a form: a zero, a line break, the two dashes that begin a boundary,
    // and a byte that is not UTF-8. The length is given because the zero comes first.
    const QByteArray bytes("\0\r\n--\xFF", 6);
    const FakeApi::Request request = sent([&] {
        PHP::file_chunkUpload(nullptr,
            {.bytes = bytes,
                .fileName = QString::fromUtf8("ü.png"),
                .chunkSize = 6,
                .totalSize = 6,
                .chatUID = "c1",
                .type = "png"});
    });
    const auto field = [&](const QByteArray& name, const QByteArray& value) {
        return "--" + boundary + "\r\nContent-Disposition: form-data; name=\"" + name + "\"\r\n\r\n" + value + "\r\n";
    };
    // The body is compared byte for byte, so the order of the fields counts, and so does the
    // second fileName. The chunk comes last, with a file name and a type of its own.
    const QByteArray expected = field("method", "files.uploadChunk") + field("key", session.toUtf8())
        + field("position", "0") + field("totalSize", "6") + field("chatUID", "c1") + field("type", "png")
        + field("fileIndex", "0") + field("fileName", "ü.png") + field("ver", "1") + field("crypted", "false")
        + field("chunkSize", "6") + field("fileName", "ü.png") + "--" + boundary
        + "\r\nContent-Disposition: form-data; name=\"chunk\"; filename=\"chunk.data\"\r\n"
          "Content-Type: application/octet-stream\r\n\r\n"
        + bytes + "\r\n--" + boundary + "--";
    EXPECT_EQ(request.body, expected);
    EXPECT_EQ(request.header("Content-Type"), "multipart/form-data; boundary=" + boundary);
}

TEST_F(PHPTest, whatTheServerHasNotSaidIsLost)
{
    const QByteArray page = "<html>Welcome</html>";
    const QByteArray refusal = R"({"status":{"error":true,"errorMsg":"core.02 Session expired"}})";
    const QByteArray success = R"({"status":{"error":false},"data":1})";
    // An upload and an ordinary call must judge the same answer alike.
    const std::pair<const char*, std::function<void(PHP::Reply)>> calls[] = {
        {"upload", [](PHP::Reply reply) { PHP::file_chunkUpload(reply, {}); }},
        {"call", [](PHP::Reply reply) { PHP::contacts_get(reply); }},
    };
    // A 413 counts as the server's word even with a page or nothing in it. Otherwise a page is
    // lost under any status here, and proper JSON is lost under 500 and 503. The refusal under 200
    // stands last, since nothing in the loop takes back the expiry that it causes.
    for (const auto& [status, answer, isLost] : {std::tuple {413, page, false}, {413, QByteArray(), false},
             {200, page, true}, {403, page, true}, {503, refusal, true}, {500, success, true}, {200, refusal, false}})
        for (const auto& [name, call] : calls) {
            api.status = status;
            api.answer = answer;
            const PHPRespond respond = reply(call);
            EXPECT_TRUE(respond.error) << name << status;
            EXPECT_EQ(respond.isNetworkError(), isLost) << name << status << answer.toStdString();
            EXPECT_FALSE(respond.isUnreachable()) << name << status; // the user has a connection
            // The same refusal under 503 must not end the session, as it counts as lost.
            EXPECT_EQ(Auth::isExpired(), status == 200 && answer == refusal) << name << status;
        }
}

TEST_F(PHPTest, aLateAnswerLeavesTheNextSessionAlone)
{
    api.answer = R"({"status":{"error":true,"errorMsg":"core.02 Session expired"}})";
    QString error;
    PHP::contacts_get([&](const PHPRespond& respond) { error = respond.errorMsg; });
    // The request left with the old session, and FakeApi can answer only once untilTrue() lets
    // events run. So the refusal arrives under a session that it does not concern, while its
    // caller still gets the error.
    Auth::not_recomendet_setAuth("Qw8eR5tY2uI9oP4aS7dF");
    EXPECT_TRUE(untilTrue([&] { return !error.isEmpty(); }, 3));
    EXPECT_FALSE(Auth::isExpired());
}

TEST_F(PHPTest, anEndedSessionIsToldBeforeItEnds)
{
    std::shared_ptr<DialogData> alert;
    // The listener writes to the local alert, so it is bound to an owner that goes before alert
    // does when the test ends.
    const auto owner = make<TextValue>("owner");
    DialogManager::S_SHOW.add(bound(owner.get(), [&](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
        alert = std::dynamic_pointer_cast<DialogData>(data);
    }));

    // Only the code decides: core.05 is an error for the caller and raises no alert, while core.02
    // does, in capitals too.
    api.answer = R"({"status":{"error":true,"errorMsg":"core.05 Not this one"}})";
    reply([](PHP::Reply reply) { PHP::contacts_get(reply); });
    EXPECT_FALSE(alert);

    DialogManager::hasOpenedDialog = true; // somebody types his password
    api.answer = R"({"status":{"error":true,"errorMsg":"CORE.02 Session expired"}})";
    EXPECT_EQ(reply([](PHP::Reply reply) { PHP::contacts_get(reply); }).errorMsg, "CORE.02 Session expired");
    ASSERT_TRUE(alert);
    // The user reads the text without its code, while the caller above gets both.
    EXPECT_EQ(alert->text, "Session expired");
    EXPECT_TRUE(Auth::isExpired());
    // The key stays until the alert is answered. Only its callback, called below, puts "web" in
    // its place.
    EXPECT_EQ(Auth::key(), session);
    alert->callback(1, {}, {});
    EXPECT_EQ(Auth::key(), "web");
}
