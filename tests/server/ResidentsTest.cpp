/*
 * Tests the simulated people and bots who answer the app in its chats. The app writes over the
 * socket, waits for the resident's packet and then reads the stored chat through the server's
 * messages order. Waiting comes first because the answer arrives on its own time; the last message
 * could otherwise still be the app's own. Other tests here cover the stock of sample messages and
 * the promo codes.
 */
#include "ServerClient.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QSet>
#include <gtest/gtest.h>

// The people who live at the bank.
class ResidentsTest : public testing::Test {
protected:
    ServerClient app;

    // Waits for init, so the socket is signed in before a test writes.
    void enter()
    {
        app.signIn();
        app.connectSocket();
        app.packet("init");
    }

    QJsonArray messages(const QString& chat)
    {
        // The first word of the answer is cut off; the rest is the JSON list, spaces included.
        return QJsonDocument::fromJson(app.order("messages " + chat).section(' ', 1).toUtf8()).array();
    }

    // Skips whatever stands before the first brace, since some texts carry a prefix there. Plain
    // text doesn't parse and gives an empty object.
    static QJsonObject record(const QJsonValue& message)
    {
        const QString text = message["text"].toString();
        return QJsonDocument::fromJson(text.mid(text.indexOf('{')).toUtf8()).object();
    }

    // Enciphers the text with the chat's own key and takes a new mid, because a repeated one is
    // refused as a duplicate. It also consumes the app's own confirmation, so the next msgAdd a
    // test waits for is the resident's.
    void write(const QString& chat, const QString& text)
    {
        const QString key = app.data("chat.get", {{"chatUID", chat}})["securityKey"].toString();
        app.send("msgAdd", {{"chatUID", chat}, {"text", ServerClient::crypt(text, key)}, {"mid", ++lastMid}});
        app.packet("msgAdd");
    }

private:
    qint64 lastMid = 1'700'000'000'000;
};

TEST_F(ResidentsTest, oneChatHoldsMessagesOfEveryKindWithRealPictures)
{
    app.signIn();
    QSet<QString> kinds;
    QString picture;
    for (const QJsonValue& message : messages("c5")) {
        const QJsonObject object = record(message);
        // Both names are joined: a file of type cimg counts as "filecimg", and plain text, having
        // neither, as the empty kind.
        kinds += object["type"].toString() + object["fileType"].toString();
        if (object["fileType"] == "cimg")
            picture = object["additionalData"].toString().section(',', 0, 0);
    }
    for (const char* kind : {"sticker", "voice", "filefile", "filecimg", "filecimgPuzzle", "filevideo", "invoice",
             "gift", "money", "chatSystem", "forwarded", "Ravlo", "Complain", ""})
        EXPECT_TRUE(kinds.contains(kind)) << kind;

    QByteArray bytes = app.get("?method=files.get&uid=" + picture + "&key=" + app.key);
    // An assertion that stops the test, because the bytes are indexed below.
    ASSERT_TRUE(bytes.startsWith('\x01') && bytes.endsWith(QByteArray::fromHex("FFFFDDDDFFFF")));
    const QByteArray key = app.data("chat.get", {{"chatUID", "c5"}})["securityKey"].toString().toLatin1();
    // The first byte is a marker, so bytes[2] is the file's second byte, shifted by the second
    // character of the key. The cast to char drops any carry beyond 8 bits.
    EXPECT_EQ(char(bytes[2] - key[1]), 'P') << "of PNG";
}

TEST_F(ResidentsTest, thePartnerSendsAnInvoiceAndPaysOne)
{
    enter();
    write("c1", "invoice 12.50 EUR");
    app.packet("msgAdd");
    const QJsonObject invoice = record(messages("c1").last());
    EXPECT_EQ(invoice["amount"], 12.5);
    EXPECT_EQ(invoice["fromUserUID"], "u2000");

    write("c1", ".&70o}.?F" + QString(R"({"type":"invoice","amount":3,"currency":"EUR","status":0})"));
    // The partner pays by changing the message already there: status 0 becomes 3, announced by
    // msgChange rather than by a new msgAdd.
    EXPECT_TRUE(app.packet("msgChange")["data"]["text"].toString().startsWith("#07INVOICE"));
    EXPECT_EQ(record(messages("c1").last())["status"], 3);
}

TEST_F(ResidentsTest, aBotShowsItsMenu)
{
    enter();
    const QString chat = app.data("chat.start", {{"userUIDS", QJsonArray {"!helper"}}})["uid"].toString();
    write(chat, "bot:helper menu");
    app.packet("msgAdd");
    EXPECT_EQ(record(messages(chat).last())["method"], "botMenu");
}

TEST_F(ResidentsTest, aStrangerWritesFirst)
{
    enter();
    // The second word of the answer names the chat, and the third must not turn up among the
    // contacts.
    const QStringList answer = app.order("stranger Hello you").split(' ');
    const QJsonValue message = app.packet("msgAdd")["data"];
    EXPECT_EQ(message["chatUID"], answer.value(1));
    const QJsonValue contacts = app.data("contacts.get");
    EXPECT_FALSE(QJsonDocument(contacts.toObject()).toJson().contains(answer.value(2).toLatin1()));
}

TEST_F(ResidentsTest, aPromoCodeCountsOnce)
{
    app.signIn("41790008888");
    EXPECT_EQ(app.data("referral.getInvite"), false);
    EXPECT_TRUE(app.error("referral.saveInvite", {{"code", "XXXXXX"}}).startsWith("refer09"));
    EXPECT_EQ(app.data("referral.saveInvite", {{"code", "ABC234"}}), true);
    // Refused because this user has already saved a code, unlike the unknown one above, which gave
    // refer09 and used nothing up.
    EXPECT_TRUE(app.error("referral.saveInvite", {{"code", "ABCDEF"}}).startsWith("refer06"));
    EXPECT_EQ(app.data("referral.getInvites"), QJsonArray()) << "no code of his own yet";
    app.signIn();
    const QJsonValue invites = app.data("referral.getInvites");
    EXPECT_EQ(invites["total"], 8);
    EXPECT_EQ(invites["completed"], 3);
}
