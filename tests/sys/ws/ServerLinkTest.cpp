/*
 * Runs the client's HTTP calls and its web socket against the test server, from the login to the
 * end of the session, and checks how both recover when the server or the network fails. The
 * fixture starts the network check and the socket, and signIn brings a test to an open connection.
 * A test then steers the server with text commands such as "drop" or "silent on" and polls with
 * untilTrue until a signal, a state or the server's log shows the effect.
 */
#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "data/Value.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/HttpClient.h"
#include "platform/Reachability.h"
#include "support/ServerTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/SessionEnd.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/crypter/Crypter.h"
#include "sys/network/DocumentUploader.h"
#include "sys/notificationManager/PushNotificationsNative.h"
#include "sys/php/PHP.h"
#include "sys/store/retryIfLost.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "utils/Urls.h"

#include <QFile>

namespace {
// The link to the real servers' stand-in, over TLS, from the first request on.
class ServerLinkTest : public ServerTest {
protected:
    ServerLinkTest()
    {
        // gtest builds a new fixture for each test, so both calls run before every test body.
        // theServersReturnIsNoticed relies on that, as it never signs in.
        NetworkManager::init();
        WS::init();
    }

    // Turns a call with a callback into one that returns: the callback stores the answer and
    // untilTrue polls until it has run.
    PHPRespond reply(const std::function<void(PHP::Reply)>& call)
    {
        // Starts as a failure, so an answer that does not come in time leaves "none" and fails the
        // check below.
        PHPRespond result {.error = true, .errorMsg = "none"};
        bool came = false;
        call([&](const PHPRespond& respond) {
            result = respond;
            came = true;
        });
        untilTrue([&] { return came; });
        EXPECT_EQ(result.errorMsg, "");
        return result;
    }

    // A failed ASSERT leaves only this function, not the test that called it.
    void signIn()
    {
        sendCode();
        ASSERT_TRUE(untilTrue([] { return WS::connected(); }));
    }

    // The next message record that fits.
    QJsonObject message(const std::function<bool(const QJsonObject&)>& fits)
    {
        QJsonObject found;
        // Each poll searches the whole list from its start, so a record that came before this call
        // counts too. After a timeout the object stays empty.
        untilTrue([&] {
            const auto it = std::find_if(messages.begin(), messages.end(), fits);
            if (it != messages.end())
                found = *it;
            return it != messages.end();
        });
        return found;
    }

    QList<QJsonObject> messages {};
    std::shared_ptr<Object> owner = make<TextValue>("test");
};
}

TEST_F(ServerLinkTest, fromTheLoginToAnAnsweredMessage)
{
    EXPECT_FALSE(reply([](PHP::Reply reply) { PHP::langhash_get(reply, ""); }).data["projects"].isUndefined());
    EXPECT_EQ(reply([](PHP::Reply reply) { PHP::call_gelLocation(reply); }).data.toArray().size(), 4);
    signIn();
    EXPECT_TRUE(reply([](PHP::Reply reply) { PHP::call_getConfig(reply); }).data.isString());
    reply([](PHP::Reply reply) { PHP::call_getToads(reply); });
    EXPECT_TRUE(reply([](PHP::Reply reply) { PHP::question_get(reply, {}, {}, {}, 10); }).data["others"].isArray());
    EXPECT_TRUE(WSClient::call_blackHoleToGroup("que", "subscribe"));

    // A null hash and a limit of 10 give ten chats and a hash. Passing that hash back without a
    // limit gives more than ten, and the search below runs on this longer list.
    const QJsonValue first = reply([](PHP::Reply reply) { PHP::chat_getLatest(reply, {}, "que,public", 10); }).data;
    EXPECT_EQ(first["latest"].toArray().size(), 10);
    const QString hash = first["hash"].toString();
    const QJsonArray chats
        = reply([&](PHP::Reply reply) { PHP::chat_getLatest(reply, hash, "que,public"); }).data["latest"].toArray();
    EXPECT_GT(chats.size(), 10);

    const auto partners = std::find_if(chats.begin(), chats.end(),
        [](const QJsonValue& chat) { return chat["type"] == "private" && chat["users"][0]["uid"] == "u2000"; });
    ASSERT_NE(partners, chats.end());
    const QJsonObject partnersChat = partners->toObject();
    const QString chat = partnersChat["uid"].toString();
    // The first 32 characters of securityKey encipher the text that is sent and also decipher the
    // partner's echo.
    const QString key = partnersChat["securityKey"].toString().left(32);
    EXPECT_TRUE(WSClient::call_chatUserEnter(chat));
    EXPECT_FALSE(reply([&](PHP::Reply reply) { PHP::chat_getMessages(reply, chat, {}, 0, "private", 10); })
                     .data["messages"]
                     .toArray()
                     .isEmpty());

    // Added before the sending, because the client signals its own copy while call_sendTextMessage
    // still runs: the size is checked right after it, without a wait.
    WSClient::S_CHAT_MSG.add(bound(owner.get(), [this](const QJsonObject& message) { messages += message; }));
    const QString text = QString::fromUtf8("Привет, 王 \xF0\x9F\x98\x80");
    EXPECT_TRUE(WSClient::call_sendTextMessage({.chatUID = chat, .text = Crypter::crypt(text, key)}));
    ASSERT_EQ(messages.size(), 1);
    const QJsonValue mid = messages[0]["mid"];

    // The mid ties this record to the copy above, and the positive id picks the server's version
    // of it.
    const QJsonObject confirmed
        = message([&](const QJsonObject& message) { return message["id"].toDouble() > 0 && message["mid"] == mid; });
    EXPECT_EQ(confirmed["user_uid"].toString(), Auth::uid());
    const QJsonObject echo = message([](const QJsonObject& message) { return message["user_uid"] == "u2000"; });
    EXPECT_EQ(Crypter::decrypt(echo["text"].toString(), key), text);
    EXPECT_FALSE(echo.contains("mid"));
}

// The first four calls are checked by the server's log. It shows the method and the JSON with
// sorted keys, so call_entryPointForward("u1", "c1") appears with chatUID before userUid.
TEST_F(ServerLinkTest, packetsWithoutAnAnswer)
{
    signIn();
    EXPECT_TRUE(WSClient::call_entryPointFinish("c1"));
    EXPECT_TRUE(WSClient::call_entryPointForward("u1", "c1"));
    EXPECT_TRUE(WSClient::call_notificationBadgeCount(3));
    EXPECT_TRUE(WSClient::updateUserStatus());
    for (const char* packet : {R"(entryPointFinish {"chatUID":"c1"})",
             R"(entryPointForward {"chatUID":"c1","userUid":"u1"})", R"(msgPushBadge {"badge":3})", "myStatus {}"})
        EXPECT_TRUE(untilTrue([&] { return server.log().contains(packet); })) << packet;

    // Relays to oneself come back.
    QString companyChat;
    // Null until the relay arrives, so isObject tells when the wait may end. The company chat was
    // sent first and gets no wait of its own.
    QJsonValue payload;
    WSClient::S_BL_ADD_TO_COMPANY_CHAT_BY_REQUEST.add(
        bound(owner.get(), [&](const QString& chatUID) { companyChat = chatUID; }));
    WSClient::S_BLACK_HOLE.add(bound(owner.get(), [&](const QJsonObject& relay) { payload = relay["data"]; }));
    EXPECT_TRUE(WSClient::call_addMemberToCompanyChat({Auth::uid()}, "c1"));
    EXPECT_TRUE(WSClient::call_blackHoleWebRTC({Auth::uid()}, "offer", "sdp"));
    EXPECT_TRUE(untilTrue([&] { return payload.isObject(); }));
    EXPECT_EQ(companyChat, "c1");
    EXPECT_EQ(payload.toObject(), (QJsonObject {{"method", "offer"}, {"message", "sdp"}}));
}

TEST_F(ServerLinkTest, filesArriveWholeAndInChunks)
{
    signIn();
    const QByteArray bytes(5000, 'x');
    // Position and size must describe the same slice. 0 and 3000 leave 2000 of the 5000 bytes
    // open, so the answer is "progress"; 3000 and 2000 reach the total and bring completionData
    // with the file's uid.
    const auto send = [&](int position, int size) {
        return reply([&](PHP::Reply reply) {
            PHP::file_chunkUpload(reply,
                {.bytes = bytes.mid(position, size),
                    .fileName = "a.png",
                    .chunkSize = size,
                    .totalSize = bytes.size(),
                    .position = position,
                    .chatUID = "c1",
                    .type = "png"});
        }).data;
    };
    EXPECT_EQ(send(0, 3000)["status"], "progress");
    const QString uid = send(3000, 2000)["completionData"]["uid"].toString();
    const QString address
        = Urls::build(Config::URL_PHP_CORE_SERVER(), {{"method", "files.get"}, {"uid", uid}, {"key", Auth::key()}});
    QByteArray stored;
    HttpClient::send({.url = address}, [&](const HttpClient::Reply& reply) { stored = reply.body; });
    EXPECT_TRUE(untilTrue([&] { return stored == bytes; }));

    const QString path = Device::facts().storageFolder + "/voice.m4a";
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size());
    // Closing writes the buffered bytes to the file before the uploader is given its path.
    file.close();
    const auto voice = make<RemoteFileData>();
    make<DocumentUploader>(voice, nullptr)
        ->start(path,
            Urls::build(
                Config::URL_PHP_CORE_SERVER(), {{"chatUID", "c1"}, {"method", "files.addDoc"}, {"key", Auth::key()}}));
    EXPECT_TRUE(untilTrue([&] { return !voice->id.isEmpty(); }));
}

TEST_F(ServerLinkTest, aLostSocketIsReplaced)
{
    signIn();
    int lost = 0;
    WS::S_DISCONNECTED.add(bound(owner.get(), [&] { ++lost; }));
    server.tell("drop");
    ASSERT_TRUE(untilTrue([&] { return lost == 1; }));
    EXPECT_FALSE(WSClient::call_sendTextMessage({.chatUID = "c1", .text = "x"}));
    // A talk would not outlive a longer break.
    EXPECT_TRUE(untilTrue([] { return WS::connected(); }, 5));
    server.tell("away 2"); // so the first attempt fails
    ASSERT_TRUE(untilTrue([&] { return lost == 2; }));
    EXPECT_TRUE(untilTrue([] { return WS::connected(); }));

    // A socket that says nothing is as good as none, also one that never answered the key.
    server.tell("silent on");
    seconds(21);
    EXPECT_EQ(lost, 3);
    // A condition that never holds makes untilTrue use up its limit. Here this gives the next
    // socket time to open while the server is still silent; that socket has to be given up in turn
    // during the second seconds(21).
    untilTrue([] { return false; }, 1);
    server.tell("silent off");
    seconds(21);
    EXPECT_TRUE(untilTrue([] { return WS::connected(); }));
}

TEST_F(ServerLinkTest, aServerThatIsDownIsNotBesieged)
{
    signIn();
    server.tell("away 60");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    // Counted from the loss on. Over 120 steps of one second, 10 to 30 attempts mean one every 4
    // to 12 seconds on average.
    int attempts = 0;
    WS::S_START_CONNECTING.add(bound(owner.get(), [&] { ++attempts; }));
    for (int second = 0; second < 120; ++second) {
        seconds(1);
        untilTrue([] { return false; }, 0.01); // the attempt fails
    }
    EXPECT_GE(attempts, 10);
    EXPECT_LE(attempts, 30);
}

TEST_F(ServerLinkTest, requestsLeaveConnectionsThatDieWithoutAWord)
{
    signIn();
    // The first call after the login opens a new connection, which would not be among those that stall.
    reply([](PHP::Reply reply) { PHP::call_getConfig(reply); });
    server.tell("stall 60");
    bool came = false;
    PHP::call_getConfig([&] { came = true; });
    // The missing answer shows that the call really hangs. The test does not repeat it, so this
    // same call has to complete later.
    EXPECT_FALSE(untilTrue([&] { return came; }, 0.5));
    seconds(21); // the socket is silent for too long
    EXPECT_TRUE(untilTrue([&] { return came && WS::connected(); }));
}

TEST_F(ServerLinkTest, afterASleepEverythingBeginsAnewAtOnce)
{
    signIn();
    reply([](PHP::Reply reply) { PHP::call_getConfig(reply); });
    server.tell("stall 60");
    bool came = false;
    PHP::call_getConfig([&] { came = true; });
    EXPECT_FALSE(untilTrue([&] { return came; }, 0.3));
    // Unlike in the test before, no 21 seconds of silence are needed: one frame after the sleep
    // the old socket must already count as lost, and the hanging call must still come back.
    Clock::sleep(31'000);
    frames(1);
    EXPECT_FALSE(WS::connected());
    EXPECT_TRUE(untilTrue([&] { return came && WS::connected(); }));
}

TEST_F(ServerLinkTest, whatANewNetworkLosesFirstIsSoonAskedAgain)
{
    pose("android");
    signIn();
    Reachability::setNetwork(false);
    bool isTold = false;
    // Added after the network has gone, so isTold stands for its return. The server falls silent
    // before that return, which leaves the first question without an answer until "silent off".
    NetworkManager::S_CONNECTION_CHANGED.add(bound(owner.get(), [&] { isTold = true; }));
    server.tell("silent on");
    Reachability::setNetwork(true);
    EXPECT_FALSE(untilTrue([&] { return isTold; }, 0.3));
    server.tell("silent off");
    seconds(21);
    EXPECT_TRUE(untilTrue([&] { return isTold && WS::connected(); }));
}

TEST_F(ServerLinkTest, aSocketThatLivesStays)
{
    signIn();
    int attempts = 0;
    WS::S_START_CONNECTING.add(bound(owner.get(), [&] { ++attempts; }));
    // Fired by hand while the socket is open, this must not start another connection. Losing the
    // network and getting it back must start exactly one.
    NetworkManager::S_CONNECTION_CHANGED.invoke(); // the first answer of the server
    EXPECT_EQ(attempts, 0);
    Reachability::setNetwork(false);
    Reachability::setNetwork(true);
    EXPECT_TRUE(untilTrue([&] { return attempts == 1 && WS::connected(); })) << "another network";
}

TEST_F(ServerLinkTest, whoWasWithoutANetworkWaitsNoLongerForTheBank)
{
    pose("android");
    signIn();
    Reachability::setNetwork(false);
    bool hasFailed = false;
    PHP::call_getConfig([&] { hasFailed = true; });
    ASSERT_TRUE(untilTrue([&] { return hasFailed; }));
    // A long time offline must not leave a long wait behind: once the socket is back, the next try
    // has to be less than 5 seconds away.
    seconds(200);
    server.tell("nonsense on");
    Reachability::setNetwork(true);
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }));
    EXPECT_LT(secondsUntilNextTry(), 5);
}

TEST_F(ServerLinkTest, aWrongPinLeavesTheConnectionAlone)
{
    server.tell("expect not enciphered");
    signIn();
    int lost = 0;
    WS::S_DISCONNECTED.add(bound(owner.get(), [&] { ++lost; }));
    WSClient::S_CHAT_MSG.add(bound(owner.get(), [this](const QJsonObject& message) { messages += message; }));
    const QString secret = Crypter::cryptAES("between us", "123456");
    // A wrong pin gives a null string, not garbled text. The message sent afterwards is still
    // confirmed with a positive id, and lost stays 0.
    for (const char* pin : {"654321", "000000"})
        EXPECT_TRUE(Crypter::decryptAES(secret, pin).isNull());
    EXPECT_TRUE(WSClient::call_sendTextMessage({.chatUID = "c1", .text = "x"}));
    EXPECT_FALSE(message([](const QJsonObject& message) { return message["id"].toDouble() > 0; }).isEmpty());
    EXPECT_EQ(lost, 0);
}

// The server sends who is present no notifications.
TEST_F(ServerLinkTest, aConnectionMadeInTheBackgroundSaysThatTheAppSleeps)
{
    PushNotificationsNative::init();
    signIn();
    // Must be set before the drop, so that the new connection is made while the app counts as
    // inactive. The flag is static and is set back at the end for later tests.
    MobileGui::isActive = false;
    server.tell("drop");
    EXPECT_TRUE(untilTrue([this] { return server.log().contains("WS sleepStatus"); }));
    MobileGui::isActive = true;
}

TEST_F(ServerLinkTest, aRefusedKeyEndsTheSession)
{
    signIn();
    // The open socket has already shown its key, so the drop is needed to make the client present
    // it again. The session's end shows in Auth::key() becoming "web".
    server.tell("expire");
    server.tell("drop");
    EXPECT_TRUE(untilTrue([] { return Auth::key() == "web"; }));
}

TEST_F(ServerLinkTest, aKeyThatCouldNotLeaveGoesWithTheNetworksReturn)
{
    pose("android");
    signIn();
    Reachability::setNetwork(false);
    EXPECT_FALSE(WS::connected());
    // Counts from before the login signal to the end, so the 1 below covers both the time without
    // a network and its return.
    int attempts = 0;
    WS::S_START_CONNECTING.add(bound(owner.get(), [&] { ++attempts; }));
    Auth::S_AUTHORIZED.invoke();
    untilTrue([] { return WS::connected(); }, 1);
    EXPECT_FALSE(WS::connected());

    Reachability::setNetwork(true);
    EXPECT_TRUE(untilTrue([] { return WS::connected(); }));
    EXPECT_EQ(attempts, 1);
}

TEST_F(ServerLinkTest, anIPhoneKeepsTheSocketItself)
{
    pose("ios");
    MobileGui::mte = make<MorvaneExtension>();
    ASSERT_TRUE(MobileGui::mte->isConnected());
    signIn();
    // The states follow the WebSocket standard: 1 is open, 0 connecting and 3 closed. After the
    // silence the extension must therefore already be busy with the next socket.
    EXPECT_EQ(MobileGui::mte->webSocketReadyState(), 1);
    bool came = false;
    WSClient::S_ONLINE_USERS.add(bound(owner.get(), [&] { came = true; }));
    EXPECT_TRUE(WSClient::call_contactsOnline({"u2000"}, 0));
    ASSERT_TRUE(untilTrue([&] { return came; })); // within the silence it would count as life

    // The goodbye of the silent socket comes when the next one is on its way.
    int lost = 0;
    WS::S_DISCONNECTED.add(bound(owner.get(), [&] { ++lost; }));
    server.tell("silent on");
    seconds(21);
    server.tell("silent off");
    EXPECT_EQ(lost, 1);
    EXPECT_EQ(MobileGui::mte->webSocketReadyState(), 0);
    EXPECT_TRUE(untilTrue([] { return WS::connected(); }));
    // Still 1: the late goodbye of the old socket must not count as a second loss.
    EXPECT_EQ(lost, 1);
    SessionEnd::come();
    EXPECT_FALSE(WS::connected());
    EXPECT_EQ(MobileGui::mte->webSocketReadyState(), 3);
    MobileGui::mte = nullptr;
}

TEST_F(ServerLinkTest, theServersReturnIsNoticed)
{
    // The time difference is NaN until the server has answered, so this wait makes the later loss
    // a change from a working state.
    ASSERT_TRUE(untilTrue([] { return !std::isnan(NetworkManager::timeDifference()); }));
    int changes = 0;
    NetworkManager::S_CONNECTION_CHANGED.add(bound(owner.get(), [&] { ++changes; }));
    server.tell("away 2");
    ASSERT_TRUE(untilTrue([this] { return server.log().contains("ok"); }));
    // This second start meets a server that is away. The loss changes isConnected without a
    // signal; S_CONNECTION_CHANGED fires once, on the return.
    NetworkManager::init();
    EXPECT_TRUE(untilTrue([] { return !NetworkManager::isConnected(); }));
    EXPECT_EQ(changes, 0);
    EXPECT_TRUE(untilTrue([] { return NetworkManager::isConnected(); }, 15));
    EXPECT_EQ(changes, 1);
}
