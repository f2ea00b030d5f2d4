/*
 * Tests the main protocol of the server: sign-in, chats, files, channels, sockets and the orders
 * that disturb it. HTTP calls are checked by their data or by the code at the start of their error
 * text, socket traffic by the packets that follow. Tests with several people build further clients
 * from app, which share its server but have their own key and socket. Since packet() drops what it
 * passes over, the order of the expectations is also the order in which packets must arrive.
 */
#include "ServerClient.h"

#include <QDateTime>
#include <QElapsedTimer>
#include <QJsonArray>
#include <gtest/gtest.h>

class ServerTest : public testing::Test {
protected:
    ServerClient app;
};

TEST_F(ServerTest, tellsTheTimeToGuestsAndNothingElse)
{
    EXPECT_NEAR(app.data("auth.serverTime").toDouble(), QDateTime::currentSecsSinceEpoch(), 2);
    EXPECT_TRUE(app.error("contacts.get").startsWith("core.02 "));
    // An unknown method is reported as such even to a guest, who would otherwise get core.02.
    EXPECT_TRUE(app.error("no.such").startsWith("core.06 "));
}

TEST_F(ServerTest, signsInWithTheRightCodeAlone)
{
    const QString phone = "41791234567";
    // The right code counts for nothing before one was requested, and the error is the same as for
    // a wrong code.
    EXPECT_TRUE(app.error("auth.checkCode", {{"phone", phone}, {"code", "123456"}}).startsWith("auth.02 "));
    app.call("auth.requestCode", {{"phone", phone}});
    EXPECT_TRUE(app.error("auth.checkCode", {{"phone", phone}, {"code", "654321"}}).startsWith("auth.02 "));
    app.signIn(phone);
    EXPECT_EQ(app.data("auth.getCurrentUser")["profile"]["uid"], "u1000");
    // The app keeps its key after this, so the next call shows that the server no longer accepts
    // it.
    app.call("auth.logout");
    EXPECT_TRUE(app.error("auth.getCurrentUser").startsWith("core.02 "));
}

TEST_F(ServerTest, aFrenchPhoneIsOneUserWithItsZeroAndWithout)
{
    const auto signIn = [this](const char* phone) {
        app.signIn(phone);
        return app.data("auth.getCurrentUser")["profile"]["uid"];
    };
    // The first two numbers differ only in the 0 after the country code 33; the third differs in
    // its last digit and must be someone else.
    const QJsonValue uid = signIn("330612345678");
    EXPECT_EQ(signIn("33612345678"), uid);
    EXPECT_NE(signIn("33612345679"), uid);
}

TEST_F(ServerTest, publishesItsLanguages)
{
    const QJsonObject languages = app.data("outTool.getLHashes").toObject();
    const QJsonObject versions = languages["projects"]["qen"].toObject();
    // A JSON object lists its keys sorted, so the order here says nothing about the server.
    EXPECT_EQ(versions.keys(), QStringList({"de", "en", "ru"}));
    EXPECT_NE(versions["de"], versions["ru"]);
    EXPECT_EQ(languages["languageNames"]["de"], "Deutsch");
    EXPECT_EQ(languages["languageNames"]["en"], "English");
    EXPECT_TRUE(app.get("out/mvx_lang/mobile/en.json").contains("appIntroStart"));
    EXPECT_TRUE(app.get("out/mvx_lang/refCodes/en.json").contains("REFERAL_ABCDEF"));
}

TEST_F(ServerTest, aMessageComesBackConfirmedAndIsEchoed)
{
    app.signIn();
    app.connectSocket();
    // The packet arrives with null data, so this line mainly serves to wait until the socket is
    // signed in.
    EXPECT_TRUE(app.packet("init")["data"].isNull());

    // The mid is the sender's own number for the message. It comes back in the confirmation, which
    // is how the app recognises its message, but not in the partner's echo.
    const QJsonObject message {{"chatUID", "c1"}, {"text", "ABCD"}, {"mid", qint64(1'700'000'000'123)}};
    app.send("msgAdd", message);
    const QJsonObject own = app.packet("msgAdd")["data"].toObject();
    EXPECT_EQ(own["mid"], message["mid"]);
    EXPECT_EQ(app.packet("chatUserEnter")["data"]["userUid"], "u2000") << "he reads it";
    EXPECT_EQ(app.packet("blackHole")["data"]["data"]["method"], "userWriting");
    const QJsonObject echo = app.packet("msgAdd")["data"].toObject();
    EXPECT_FALSE(echo.contains("mid"));
    EXPECT_EQ(echo["user_uid"], "u2000");
    EXPECT_EQ(echo["text"], "ABCD");
    // The echo is stored after the message it answers, so its id must be higher.
    EXPECT_GT(echo["id"].toInteger(), own["id"].toInteger());
    EXPECT_EQ(app.packet("chatUserExit")["data"]["userUid"], "u2000");

    // The same mid again is refused: a message repeated after a lost confirmation is not stored
    // twice.
    app.send("msgAdd", message);
    EXPECT_EQ(app.packet("msgAdd")["data"]["reason"], "Duplicate key");
}

TEST_F(ServerTest, aForeignKeyOpensNoSocket)
{
    app.key = "stolen-or-outdated-session-key";
    // The connection itself succeeds; the refusal comes as the answer to auth.
    app.connectSocket();
    EXPECT_TRUE(app.packet("auth")["error"].toBool());
}

TEST_F(ServerTest, theHashCoversThePageAndNotTheWholeList)
{
    app.signIn();
    const QJsonValue ten = app.data("chat.hLatest", {{"ignore", "que,public"}, {"limit", 10}});
    // The hash of the ten-entry page is sent with a larger limit. It must not pass for the hash of
    // the whole list, or the app would miss the other 22 entries.
    const QJsonValue fifty = app.data("chat.hLatest", {{"ignore", "que,public"}, {"limit", 50}, {"hash", ten["hash"]}});
    EXPECT_EQ(ten["latest"].toArray().size(), 10);
    EXPECT_EQ(fifty["latest"].toArray().size(), 32);
    // With the hash of the very page it asks for, the app gets null: nothing has changed.
    EXPECT_TRUE(app.data("chat.hLatest", {{"ignore", "que,public"}, {"limit", 50}, {"hash", fifty["hash"]}}).isNull());
}

TEST_F(ServerTest, olderPagesJoinWithoutGapOrOverlap)
{
    app.signIn();
    // Messages are numbered 300 down to 1 and come newest first. The counter falls with each one,
    // so a gap or an overlap between pages fails at the first wrong number.
    int expected = 300;
    QJsonValue banan = 0;
    // A 0 stands for a request without a limit, where the server chooses the size. The first page
    // brings 50, and the other three must bring the remaining 250.
    for (int limit : {50, 0, 0, 0}) {
        QJsonObject fields {{"chatUID", "c2"}, {"banan", banan}};
        if (limit > 0)
            fields["limit"] = limit;
        for (const QJsonValue& message : app.data("chat.hGetMessages", fields)["messages"].toArray()) {
            EXPECT_EQ(message["num"].toInt(), expected--);
            // After each page this holds the id of the oldest message seen, with a minus in front,
            // and the next request continues from there.
            banan = "-" + QString::number(message["id"].toInteger());
        }
    }
    EXPECT_EQ(expected, 0);
}

TEST_F(ServerTest, aKilledServerForgetsNothingItConfirmed)
{
    app.signIn();
    app.connectSocket();
    app.send("msgAdd", {{"chatUID", "c1"}, {"text", "ABCD"}, {"mid", 77}});
    // The confirmation has to be in before the restart, since only confirmed messages are promised
    // to last. The key isn't renewed afterwards, so the session has to survive too.
    const QJsonValue id = app.packet("msgAdd")["data"]["id"];
    app.restart();

    const QJsonArray page = app.data("chat.hGetMessages", {{"chatUID", "c1"}, {"limit", 5}})["messages"].toArray();
    // Looks through the whole page rather than at its first entry, because the partner may have
    // answered in the meantime.
    EXPECT_TRUE(std::any_of(page.begin(), page.end(), [&](const QJsonValue& message) { return message["id"] == id; }));
}

TEST_F(ServerTest, aPictureOfAChatIsForItsMembers)
{
    app.signIn();
    // The file has 7 bytes: 3 in this chunk and 4 still to come.
    const QMap<QString, QString> chunk {{"method", "files.uploadChunk"}, {"chatUID", "c1"}, {"fileName", "a.png"},
        {"fileIndex", "0"}, {"totalSize", "7"}, {"chunkSize", "3"}, {"position", "0"}};
    EXPECT_EQ(app.upload(chunk, "abc")["data"]["status"], "progress");
    auto middle = chunk;
    middle["position"] = "3";
    middle["chunkSize"] = "2";
    // These bytes, and the two dashes further down, look like the start of a multipart boundary,
    // so they check that the server cuts the body only at the real one.
    EXPECT_EQ(app.upload(middle, "\r\n")["data"]["status"], "progress");
    // The answer to that one was lost: its bytes come again.
    auto last = chunk;
    // Starts at 3 again and so overlaps the two bytes already stored. The file is complete at 3 +
    // 4 = 7, with the repeated bytes counted once.
    last["position"] = "3";
    last["chunkSize"] = "4";
    const QJsonValue done = app.upload(last, "\r\n--")["data"];
    EXPECT_EQ(done["status"], "complete");
    EXPECT_EQ(app.upload(last, "\r\n--")["data"], done) << "who asks again learns the same";

    const QString address = "?method=files.get&uid=" + done["completionData"]["uid"].toString() + "&key=";
    EXPECT_EQ(app.get(address + app.key), "abc\r\n--");
    app.signIn("41790009999");
    // The address stays the same and only the key changes, so the refusal is due to the person.
    EXPECT_TRUE(app.get(address + app.key).contains("file.07"));
}

TEST_F(ServerTest, aBanInAChannelHoldsEverywhere)
{
    ServerClient guest(app);
    app.signIn();
    guest.signIn("41790009999");
    const QString me = guest.data("auth.getCurrentUser")["profile"]["uid"].toString();
    // The topic is sent as Base64 of UTF-8, and the title comes back as readable text.
    const QJsonValue channel = app.data("irc.start", {{"topic", "0J/RgNC40LLQtdGC"}, {"type", "all"}})["uid"];
    EXPECT_EQ(guest.data("chat.get", {{"chatUID", channel}})["title"], "Привет");
    guest.data("irc.signChannel", {{"cuid", channel}});
    app.connectSocket();
    guest.connectSocket();
    app.packet("init");
    guest.packet("init");

    const QJsonObject ban {{"chatUID", channel}, {"userUid", "u1000"}, {"time", 60}};
    // The guest tries to ban the channel's owner and gets a userBan packet with the refusal.
    // Reading it here also keeps it from being mistaken for the real ban below.
    guest.send("chatUserBan", ban);
    EXPECT_EQ(guest.packet("userBan")["data"]["reason"], "You don't have right");
    app.send("chatUserBan", {{"chatUID", channel}, {"userUid", me}, {"reason", "Rude"}, {"time", 60}});
    const QJsonValue event = guest.packet("userBan")["data"];
    EXPECT_EQ(event["reason"], "Rude");
    // The time of a ban is given in minutes and its ends in milliseconds: 60 minutes are 3600 *
    // 1000.
    EXPECT_EQ(event["banEndTime"].toInteger() - event["banCreateTime"].toInteger(), 3600 * 1000);

    // The ban must hold on both ways in: writing over the socket and reading over HTTP, where the
    // reply also carries the reason.
    guest.send("msgAdd", {{"chatUID", channel}, {"text", "ABCD"}, {"mid", 5}});
    EXPECT_EQ(guest.packet("msgAdd")["data"]["reason"], "You are banned");
    const QJsonValue refused = guest.call("chat.hGetMessages", {{"chatUID", channel}});
    EXPECT_EQ(refused["status"]["errorMsg"].toString().left(7), "irc..04");
    EXPECT_EQ(refused["data"]["banInfo"]["reason"], "Rude");
}

TEST_F(ServerTest, whoOnlyLooksIntoAChannelTakesPartInTheTalk)
{
    ServerClient guest(app);
    app.signIn();
    guest.signIn("41790009999");
    const QJsonValue channel = app.data("irc.start", {{"topic", "RmlsbXM="}, {"type", "all"}})["uid"];
    app.connectSocket();
    guest.connectSocket();
    app.packet("init");
    guest.packet("init");
    // The guest only enters and does not sign the channel, unlike in the test above.
    guest.send("chatUserEnter", {{"chatUID", channel}});
    // Waits until the server has let him in; otherwise the message could be sent out before he
    // counts as present.
    guest.packet("chatUserEnter");
    app.send("msgAdd", {{"chatUID", channel}, {"text", "ABCD"}, {"mid", 5}});
    EXPECT_EQ(guest.packet("msgAdd")["data"]["text"], "ABCD");
    // Takes the app's own confirmation out of the way, so the next msgAdd is the guest's.
    app.packet("msgAdd");
    guest.send("msgAdd", {{"chatUID", channel}, {"text", "EFGH"}, {"mid", 6}});
    EXPECT_EQ(app.packet("msgAdd")["data"]["text"], "EFGH");
}

TEST_F(ServerTest, relaysNameTheirTrueSender)
{
    ServerClient other(app);
    app.signIn();
    other.signIn("41790009999");
    const QString uid = other.data("auth.getCurrentUser")["profile"]["uid"].toString();
    const QJsonValue chat = app.data("chat.start", {{"userUIDS", QJsonArray {uid}}})["uid"];
    app.connectSocket();
    other.connectSocket();
    app.packet("init");
    other.packet("init");

    const QJsonObject typing {{"method", "userWriting"}, {"userUID", "u2000"}, {"chatUID", chat}};
    // Claims a false sender. The server must put the true one on the envelope, while the inner
    // data passes through unchanged, even though it names u2000 too.
    app.send("blackHole", {{"mode", "chat"}, {"chatUID", chat}, {"sender", "u2000"}, {"data", typing}});
    const QJsonValue relay = other.packet("blackHole")["data"];
    EXPECT_EQ(relay["sender"], "u1000");
    EXPECT_EQ(relay["data"], typing);
}

TEST_F(ServerTest, ordersChangeTheNextAnswerOnly)
{
    EXPECT_EQ(app.order("fail auth.serverTime core.10 Database"), "ok");
    EXPECT_EQ(app.error("auth.serverTime"), "core.10 Database");
    // The failure was used up by the call before; an empty message means success.
    EXPECT_EQ(app.error("auth.serverTime"), "");
    // The call that was made to fail is counted as well.
    EXPECT_EQ(app.order("count auth.serverTime"), "count 2");
}

TEST_F(ServerTest, aStalledConnectionLosesNothing)
{
    app.signIn();
    app.connectSocket();
    app.packet("init");
    // From here on the open connection is held up in both directions: the news doesn't reach the
    // app, and its message doesn't reach the chat until calm.
    app.order("stall 60");
    app.order(R"(packet {"method":"news","data":1})");
    app.send("msgAdd", {{"chatUID", "c1"}, {"text", "ABCD"}, {"mid", 1}});

    ServerClient other(app);
    other.signIn("41790002000");
    other.connectSocket();
    // Checks the method because the data of init is null; a timeout would give an empty object
    // without one.
    EXPECT_EQ(other.packet("init")["method"], "init") << "who comes new is served";
    EXPECT_FALSE(app.order("messages c1").contains("ABCD"));

    app.order("calm");
    // Nothing held back may be lost. The news was sent first and is asked for first, as packet()
    // would drop it while looking for the message.
    EXPECT_EQ(app.packet("news")["data"], 1);
    EXPECT_EQ(app.packet("msgAdd")["data"]["text"], "ABCD");
}

TEST_F(ServerTest, allShareASlowLine)
{
    ServerClient other(app);
    for (ServerClient* each : {&app, &other}) {
        each->signIn(each == &app ? "41791234567" : "41790002000");
        each->connectSocket();
        // Both sign-ins are finished before the line is slowed, so they don't count in the
        // measured time.
        each->packet("init");
    }
    const QString page(8000, 'x');
    const auto timeOf = [](const std::function<void()>& deed) {
        QElapsedTimer timer;
        timer.start();
        deed();
        return timer.elapsed();
    };
    // One order sends the page to both clients, 16000 characters together. At 20000 a second that
    // takes 0.8 seconds on a shared line, but only 0.4 if each had its own, and the limit of 750
    // ms lies between.
    const auto tellBoth = [&] {
        app.order(R"(packet {"method":"news","data":")" + page + R"("})");
        EXPECT_EQ(app.packet("news")["data"], page);
        EXPECT_EQ(other.packet("news")["data"], page);
    };
    // Here one client uses the line twice, 8000 characters up and 8000 back in the confirmation,
    // which again makes 0.8 seconds.
    const auto write = [&] {
        app.send("msgAdd", {{"chatUID", "c1"}, {"text", page}, {"mid", 1}});
        EXPECT_EQ(app.packet("msgAdd")["data"]["text"], page);
    };
    app.order("speed 20000");
    EXPECT_GT(timeOf(tellBoth), 750);
    EXPECT_GT(timeOf(write), 750) << "there and back";
    app.order("speed 0");
    // With speed 0 the limit is lifted, which shows that the delay came from the order and not
    // from the test itself.
    EXPECT_LT(timeOf(tellBoth), 750);
}
