/*
 * Plays the caller against the people that the server simulates and checks what each one does with
 * a call. A call goes out as a blackHole packet addressed to one person, with the offer encrypted
 * inside, and the replies come back as blackHole packets that are read in the order of their
 * arrival. The fixture signs in, connects the socket and takes the init packet before a test sends
 * anything.
 */
#include "ServerClient.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <gtest/gtest.h>

// The people who live at the bank call, and are called.
class TalksTest : public testing::Test {
protected:
    TalksTest()
    {
        app.signIn();
        app.connectSocket();
        app.packet("init");
    }

    void say(const QString& person, const char* method, const QJsonObject& data)
    {
        app.send(
            "blackHole", {{"mode", QJsonArray {person}}, {"data", QJsonObject {{"method", method}, {"data", data}}}});
    }

    void call(const QString& person)
    {
        const QJsonObject offer {{"id", person}, {"uid", "u1000"}, {"mode", "modeAudio"}, {"farID", "own"}};
        const QString json = QString::fromUtf8(QJsonDocument(offer).toJson());
        say(person, "call_placed", {{"cpt", ServerClient::crypt(json, "417")}});
    }

    // The next word about a call, as it was sent.
    QJsonValue answer(const QString& person)
    {
        // Relays from other senders are dropped on the way. An undefined relay ends the loop as
        // well, so a reply that does not come fails the comparison instead of hanging here.
        for (;;) {
            const QJsonValue relay = app.packet("blackHole")["data"];
            if (relay.isUndefined() || relay["sender"] == person)
                return relay["data"];
        }
    }

    ServerClient app;
};

TEST_F(TalksTest, eachAnswersInHisWay)
{
    struct Case {
        const char* person;
        QStringList methods;
    };
    for (const Case& row : std::initializer_list<Case> {{"u2009", {"call_busy"}},
             {"u2000", {"call_received", "call_accept", "call_broadcastMode"}},
             {"u2006", {"call_received", "call_reject"}}}) {
        call(row.person);
        for (const QString& method : row.methods) {
            const QJsonValue said = answer(row.person);
            EXPECT_EQ(said["method"].toString(), method) << row.person;
            // A field that is absent reads as an empty string, so the replies other than
            // call_accept must carry no farID.
            EXPECT_EQ(said["data"]["farID"].toString(), method == "call_accept" ? "own" : "") << "one hears oneself";
        }
    }
}

TEST_F(TalksTest, aCallFromTheConsoleRingsUntilItIsHeard)
{
    app.order("call u2000 video");
    const QJsonValue first = answer("u2000");
    EXPECT_EQ(first["method"], "call_placed");
    EXPECT_EQ(answer("u2000"), first);
    app.order("hangup");
    EXPECT_EQ(answer("u2000")["method"], "call_cancel");
}
