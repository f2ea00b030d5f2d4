/*
 * Checks questions, answers, paid bans and calls by the server's replies alone. Two clients, app
 * and other, sign in as different users, and what one does is read back from the other's side,
 * either by a request or as a packet on the socket. Each test calls enter() first and connects the
 * clients whose packets it reads. Taking a packet often serves as a wait: it shows that a message
 * has been handled before lists or counters are asked for.
 */
#include "PayClient.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <algorithm>
#include <gtest/gtest.h>

class CommunityTest : public testing::Test {
protected:
    ServerClient app;
    // Made from app so that both deal with the same server and can see each other's questions.
    ServerClient other {app};

    void enter()
    {
        app.signIn();
        other.signIn("41790008888");
    }

    // Question texts use this one key, whereas messages in write() use the key that comes with
    // their chat.
    static QString ciphered(const QString& text) { return ServerClient::crypt(text, "100200300queans"); }

    // Adds text and version to the given fields, so a caller passes only what is special about his
    // question; a text of his own would be overwritten.
    QJsonValue ask(QJsonObject fields = {})
    {
        fields["text"] = ciphered("Who has a ladder?");
        fields["ver"] = 4;
        return app.data("question.create", fields);
    }

    // Needs a chat as question.answer returns it, with its uid and securityKey. It does not wait
    // for delivery; the caller takes the msgAdd packet for that.
    static void write(ServerClient& author, const QJsonValue& chat, qint64 mid, bool anonymous = false)
    {
        author.send("msgAdd",
            {{"chatUID", chat["uid"]}, {"text", ServerClient::crypt("Me", chat["securityKey"].toString())},
                {"mid", mid}, {"anonymous", anonymous}});
    }

    static void connect(ServerClient& client)
    {
        client.connectSocket();
        // Waits for the greeting, so that the client is known to the server before anyone writes
        // to it.
        client.packet("init");
    }
};

TEST_F(CommunityTest, aKnownListIsNotSentAgain)
{
    enter();
    const QJsonObject fields {{"ver", 4}, {"limit", 50}};
    const QJsonValue first = app.data("question.get", fields);
    EXPECT_EQ(first["others"].toArray().size(), 50);
    EXPECT_EQ(first["mine"].toArray().size(), 5);
    QJsonObject again = fields;
    again["hash"] = first["hash"];
    // A hash that still fits brings back nothing but itself, without the lists.
    EXPECT_EQ(app.data("question.get", again), QJsonObject({{"hash", first["hash"]}}));
    ask();
    // The new question makes the old hash outdated, so the full lists come again: the 5 from
    // before and this one.
    EXPECT_EQ(app.data("question.get", again)["mine"].toArray().size(), 6);
    EXPECT_TRUE(other.data("question.get", fields)["mine"].toArray().isEmpty());
}

TEST_F(CommunityTest, anAnswerTakesAPlaceAndIsAccepted)
{
    enter();
    connect(app);
    connect(other);
    const QJsonValue question = ask({{"categories", "2,5"}});
    const QJsonObject uid {{"qUID", question["uid"]}};
    // Sent as the text "2,5", the categories return as an array of numbers.
    EXPECT_EQ(question["categories"], QJsonArray({2, 5}));

    const QJsonValue chat = other.data("question.answer", uid);
    EXPECT_EQ(chat["type"], "que");
    EXPECT_EQ(other.data("question.get", uid)["answers"][0], 0) << "an empty chat holds no place";
    write(other, chat, 1);
    // Once the asker has this packet the message is stored, and the counters below can be relied
    // on.
    EXPECT_EQ(app.packet("msgAdd")["data"]["chatUID"], chat["uid"]);
    const QJsonValue answered = app.data("question.get", uid);
    EXPECT_EQ(answered["answers"][0], 1);
    EXPECT_EQ(answered["unread"], QJsonArray({chat["uid"]}));
    EXPECT_EQ(other.data("question.get", uid)["bind"], true);

    const QJsonObject verdict {{"chatUID", chat["uid"]}, {"status", "accepted"}};
    EXPECT_TRUE(other.error("question.closeAnswer", verdict).startsWith("que..04")) << "only the asker accepts";
    EXPECT_EQ(app.data("question.closeAnswer", verdict)["question"]["status"], "resolved");
    // The same verdict is refused the second time, because the question is already resolved.
    EXPECT_TRUE(app.error("question.closeAnswer", verdict).startsWith("que..21"));
    EXPECT_EQ(other.data("question.get", uid)["status"], "resolved") << "also a closed one is found by its uid";
}

TEST_F(CommunityTest, aQuestionIsListedByThoseWhoseAnswersItHas)
{
    enter();
    connect(app);
    connect(other);
    const auto lists = [](ServerClient& client, const QJsonValue& chat) {
        // The other kinds of chat are left out, so that those about questions are not crowded off
        // the page of 50.
        const QJsonValue page
            = client.data("chat.hLatest", {{"ignore", "private,group,public,company"}, {"limit", 50}});
        const QJsonArray latest = page["latest"].toArray();
        return std::ranges::any_of(latest, [&](const QJsonValue& each) { return each["uid"] == chat["uid"]; });
    };
    for (const char* type : {"private", "public"}) {
        const QJsonValue question = ask({{"type", type}, {"tipsAmount", 3}, {"tipsCurrency", "EUR"}});
        const QJsonObject uid {{"qUID", question["uid"]}};
        const QJsonValue chat = other.data("question.answer", uid);
        EXPECT_FALSE(lists(app, chat) || lists(other, chat)) << type << ": he only looks";
        write(app, chat, 1);
        other.packet("msgAdd");
        // The asker's message brings a private chat into the other's list, but a public one stays
        // out until he has written himself. QLatin1String makes this a comparison of text; two
        // plain literals would compare pointers.
        EXPECT_EQ(lists(other, chat), type == QLatin1String("private")) << "in public it is others who write";
        write(other, chat, 2);
        app.packet("msgAdd");
        EXPECT_TRUE(lists(app, chat) && lists(other, chat)) << type;
    }
}

TEST_F(CommunityTest, theAskerComesBackToHisPublicQuestion)
{
    enter();
    connect(other);
    const QJsonValue question = ask({{"type", "public"}, {"tipsAmount", 3}, {"tipsCurrency", "EUR"}});
    const QJsonObject uid {{"qUID", question["uid"]}};
    const QJsonValue chat = other.data("question.answer", uid);
    write(other, chat, 1);
    // The author gets his own message back as well, which tells that it has arrived before the
    // question is closed.
    other.packet("msgAdd");
    const QString winner = other.data("auth.getCurrentUser")["profile"]["uid"].toString();
    app.data("question.closePublicAnswer", {{"qUID", question["uid"]}, {"userUID", winner}, {"status", "accepted"}});
    // After closing, the asker and the winner are still led to the same chat, while a newcomer is
    // turned away with que..07.
    EXPECT_EQ(app.data("question.answer", uid)["uid"], chat["uid"]);
    EXPECT_EQ(other.data("question.answer", uid)["uid"], chat["uid"]);
    ServerClient third {app};
    third.signIn("41790007777");
    EXPECT_TRUE(third.error("question.answer", uid).startsWith("que..07"));
}

TEST_F(CommunityTest, whoAsksInSecretIsNeverNamed)
{
    enter();
    connect(app);
    connect(other);
    const QJsonValue question = ask({{"anonymous", true}, {"tipsAmount", 3}, {"tipsCurrency", "EUR"}});
    const QJsonObject uid {{"qUID", question["uid"]}};
    const QJsonValue chat = other.data("question.answer", uid);
    write(other, chat, 1);
    app.packet("msgAdd");
    // Sent with anonymous false, yet expected as true below: the secrecy follows from the
    // question, not from what the client says.
    write(app, chat, 2);
    // The first packet is the other's own message coming back; the one taken after it is the
    // asker's.
    other.packet("msgAdd");
    const QJsonValue message = other.packet("msgAdd")["data"];
    EXPECT_EQ(message["anonymous"], true);
    // Each whole reply is searched as text, so the name would be noticed in any nested field, by
    // whichever of the three ways it came.
    for (const QJsonValue& seen :
        {message, other.data("question.get", uid), other.data("chat.get", {{"chatUID", chat["uid"]}})})
        EXPECT_FALSE(QJsonDocument(seen.toObject()).toJson().contains("Demo"));
}

TEST_F(CommunityTest, thePeopleOfTheBankAnswer)
{
    enter();
    connect(app);
    app.send("blackHole", {{"mode", "group"}, {"group", "que"}, {"action", "subscribe"}, {"data", QJsonObject()}});
    // The question goes another way, and must not overtake it.
    app.send("usersOnline", QJsonObject());
    // The reply shows that the server has also read the subscription sent before it on the same
    // socket.
    app.packet("usersOnline");
    const QJsonValue question = ask();
    EXPECT_EQ(app.packet("blackHole")["data"]["data"]["method"], "questionCreated");
    // The answer comes from u2000 without any second client; the packet after it tells the group
    // who took the question.
    EXPECT_EQ(app.packet("msgAdd")["data"]["user_uid"], "u2000");
    const QJsonValue taken = app.packet("blackHole")["data"]["data"];
    EXPECT_EQ(taken["data"]["quid"], question["uid"]);
    EXPECT_EQ(taken["data"]["action"], "take");
}

TEST_F(CommunityTest, aBanCountsOnceItIsPaidWithTheRightSum)
{
    enter();
    connect(other);
    PayClient money(app, "europe");
    money.signIn();
    money.givePassword();
    const QJsonValue ban = app.data("paidBan.setBan", {{"uid", "u2002"}, {"days", 3}, {"reason", "{\"id\":5}"}});
    // The payHash ties the payment to this one ban.
    const QString details = QString(R"({"payHash":"%1","id":1,"type":"set_ban"})").arg(ban["payHash"].toString());
    PayClient::Fields payment {{"from", money.get("account")["accounts"][0]["ACCOUNT_NUMBER"].toString()},
        {"to", "morvane"}, {"amount", "5"}, {"currency", "EUR"}, {"order_details", details}};
    // The 5 is refused as the wrong sum; the same payment with 6 goes through, and only once.
    EXPECT_EQ(money.code("PUT", "money/merchant", payment), 3002);
    payment["amount"] = "6";
    const QJsonValue paid = money.call("PUT", "money/merchant", payment);
    EXPECT_EQ(money.code("PUT", "money/merchant", payment), 3005) << "paid already";

    QJsonObject registration {{"id", ban["id"]}, {"trid", "WRONG123"}};
    EXPECT_TRUE(app.error("paidBan.registerSetBanPaid", registration).startsWith("pban.06"));
    // The first element of the payment's reply is the transaction that the ban accepts as proof;
    // an invented one was refused with pban.06.
    registration["trid"] = paid[0];
    EXPECT_EQ(app.data("paidBan.registerSetBanPaid", registration)["status"], "paid");
    EXPECT_EQ(other.packet("paidBan")["data"]["user"], "u2002");
    // The ban must also stand in the profile, for those who did not get the packet.
    const QJsonArray people
        = other.data("profile.getByUIDs", {{"users", QJsonArray {QJsonObject {{"uid", "u2002"}}}}}).toArray();
    EXPECT_EQ(people[0]["paidBan"]["id"], ban["id"]);
}

TEST_F(CommunityTest, aCallStandsInBothLogs)
{
    enter();
    EXPECT_EQ(app.data("call.getAll", {{"hash", "0"}})["calls"].toArray().size(), 40);
    const QString callee = other.data("auth.getCurrentUser")["profile"]["uid"].toString();
    app.data("call.set", {{"cID", "x1"}, {"toUID", callee}, {"t", "placed"}});
    app.data("call.upd", {{"cID", "x1"}, {"t", "missed"}});
    // Read by the one who was called: the call is the first of his list, and the change from
    // placed to missed has reached him.
    const QJsonValue missed = other.data("call.getAll", {{"hash", "0"}});
    EXPECT_EQ(missed["calls"][0]["state"], "missed");
    EXPECT_EQ(missed["calls"][0]["type"], false);
    other.call("call.viewed");
    // The hash is the one from before viewing. Since viewing changed the log, the calls are sent
    // again, now marked as seen.
    EXPECT_EQ(other.data("call.getAll", {{"hash", missed["hash"]}})["calls"][0]["view"], true);
}
