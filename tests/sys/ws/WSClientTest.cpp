/*
 * Feeds packets as JSON text straight into WSClient::handlePacket, with no server behind it, and
 * checks which signals fire, in which order and with which values. A test first hooks signals with
 * note, which writes each firing as a line into events; eventsOf then handles one packet and
 * returns the lines it caused. An empty list means that the packet was dropped. The last test
 * takes the other direction and checks what a message leaves behind when it cannot be sent.
 */
#include "sys/ws/WSClient.h"

#include "data/UserBanData.h"
#include "data/Value.h"
#include "platform/Settings.h"
#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "utils/Json.h"

namespace {
// Read by the isOpen hook at every call, so a test can set it after the fixture has been built.
QString openChat;

class WSClientTest : public StageTest {
protected:
    // Replaces the lookups in the chat list with fixed rules, so no chats need to be loaded:
    // "owner" manages every chat, everybody but "stranger" is a member, and only "group" is a
    // group.
    WSClientTest()
    {
        WSClient::chats.isOpen = [](const QString& chatUID) { return chatUID == openChat; };
        WSClient::chats.isManagedBy = [](const QString&, const QString& userUID) { return userUID == "owner"; };
        WSClient::chats.isMember = [](const QString&, const QString& userUID) { return userUID != "stranger"; };
        WSClient::chats.isGroup = [](const QString& chatUID) { return chatUID == "group"; };
    }

    // Writes down what a signal passes.
    template <class... Args, class Text> void note(Signal<Args...>& signal, const QString& name, Text text)
    {
        // All hooked signals write into the same list, so the order between different signals can
        // be checked too.
        signal.add(
            bound(m_owner.get(), [this, name, text](const Args&... args) { events += name + ' ' + text(args...); }));
    }

    QStringList eventsOf(const char* packet)
    {
        events.clear();
        const QJsonValue value = Json::parse(QString::fromUtf8(packet));
        EXPECT_TRUE(value.isObject()) << packet;
        // The events are returned right after this call, so only signals fired before handlePacket
        // returns are seen.
        WSClient::handlePacket(value.toObject());
        return events;
    }

    QStringList events {};

private:
    std::shared_ptr<Object> m_owner = make<TextValue>("notes");
};

// Writes the mid as a number, so a packet with the text "5" and one with the number 5 both read
// "c2 5".
QString midOf(const MessageData& message) { return message.chatUID + ' ' + QString::number(message.mid); }

QString json(const QJsonObject& object) { return Json::write(object); }
}

TEST_F(WSClientTest, refusedMessagesGoWhereTheyBelong)
{
    // Adds " null" when the update carries no ban data, as is the case for the refusal of a banned
    // sender below.
    note(WSClient::S_CHANNEL_UPDATE, "update",
        [](const ChannelUpdate& update) { return update.event + (update.ban ? "" : " null"); });
    note(WSClient::S_BLOCKED_MESSAGE, "blocked", midOf);
    note(WSClient::S_BLOCKED_NO_SLOTS_MESSAGE, "noslots", midOf);
    note(WSClient::S_REMOVE_MESSAGE, "remove", midOf);
    note(WSClient::S_DUPLICATED_MESSAGE, "duplicate", midOf);
    note(WSClient::S_MSG_ADD_ERROR, "error", [](const QString& code) { return code; });
    note(WSClient::S_CHAT_MSG, "message", json);

    openChat = "c1";
    // The order is part of the check. None of the refused packets in this test may reach
    // S_CHAT_MSG, which is hooked for that reason.
    EXPECT_EQ(
        eventsOf(
            R"({"method":"msgAdd","data":{"error":true,"reason":"You are banned","chatUID":"c1","mid":1700000000001}})"),
        QStringList(
            {"update eventBanned null", "blocked c1 1700000000001", "remove c1 1700000000001", "error youBanned"}));
    EXPECT_EQ(eventsOf(R"({"method":"msgAdd","data":{"error":true,"reason":"Wrong status","chatUID":"c2","mid":"5"}})"),
        QStringList({"remove c2 5"}));
    EXPECT_EQ(eventsOf(R"({"method":"msgAdd","data":{"error":true,"reason":"No free slots","chatUID":"c2","mid":5}})"),
        QStringList({"noslots c2 5", "error noFreeSlotsInQuestion"}));
    EXPECT_EQ(eventsOf(R"({"method":"msgAdd","data":{"error":true,"reason":"Duplicate key","chatUID":"c1","mid":5}})"),
        QStringList({"duplicate c1 5"}));
    // Without a mid there is no message to point to, and no signal fires at all.
    EXPECT_EQ(eventsOf(R"({"method":"msgAdd","data":{"error":true,"reason":"You are blocked","chatUID":"c1"}})"),
        QStringList());
}

TEST_F(WSClientTest, formsAreNoMessages)
{
    note(WSClient::S_CHAT_MSG, "message", json);
    EXPECT_EQ(eventsOf(R"({"method":"msgAdd","data":{"text":".&70o}.?F{\"method\":\"form\",\"id\":1}"}})").size(), 0);
    // The same text with "formal" is an ordinary message: the method has to match as a whole, not
    // just at its beginning.
    EXPECT_EQ(eventsOf(R"({"method":"msgAdd","data":{"text":".&70o}.?F{\"method\":\"formal\"}"}})").size(), 1);
}

TEST_F(WSClientTest, everybodyRelaysWhatHeMay)
{
    Auth::not_recomendet_setAuth("kU7pR2sX9vB4nM1qZ8tC");
    note(WSClient::S_USER_WRITING, "writing", [](const WSClient::Writing& writing) { return writing.userUID; });
    note(WSClient::S_PUZZLE_PAID, "paid", json);
    note(WSClient::S_CHAT_TITLE_CHANGE, "title", [](const WSClient::ChatChange& change) { return change.value; });
    note(WSClient::S_CHAT_AVATAR_CHANGE, "avatar", [](const WSClient::ChatChange& change) { return change.value; });
    note(WSClient::S_CHANNEL_UPDATE, "channel",
        [](const ChannelUpdate& update) { return update.event + ' ' + update.value; });
    note(WSClient::S_BLACK_HOLE, "relay", json);

    struct Case {
        const char* sender;
        const char* payload;
        const char* event; // "" = dropped
    };
    // Writing and puzzlePaid pass only if the sender is the user named inside and a member of the
    // chat. Title and avatar of a group may be changed by any member, so u3 passes for "group",
    // but is dropped for "c1" and a stranger for both kinds of reason. ch_title_ch needs a
    // manager, call_cancel needs a sender equal to senderUID, and a payload without a method is
    // dropped.
    const Case cases[] = {
        {"u2", R"({"method":"userWriting","chatUID":"c1","userUID":"u2","userName":"Ann"})", "writing u2"},
        {"u3", R"({"method":"userWriting","chatUID":"c1","userUID":"u2","userName":"Ann"})", ""},
        {"stranger", R"({"method":"userWriting","chatUID":"c1","userUID":"stranger","userName":"Ann"})", ""},
        {"u2", R"({"method":"puzzlePaid","data":{"chatUID":"c1","user_uid":"u2"}})",
            R"(paid {"chatUID":"c1","user_uid":"u2"})"},
        {"u3", R"({"method":"puzzlePaid","data":{"chatUID":"c1","user_uid":"u2"}})", ""},
        {"stranger", R"({"method":"puzzlePaid","data":{"chatUID":"c1","user_uid":"stranger"}})", ""},
        {"u3", R"({"method":"topicChange","chatUID":"group","topic":"x"})", "title x"},
        {"u3", R"({"method":"topicChange","chatUID":"c1","topic":"x"})", ""},
        {"stranger", R"({"method":"topicChange","chatUID":"group","topic":"x"})", ""},
        {"u3", R"({"method":"avatarChange","chatUID":"group","avatar":"x"})", "avatar x"},
        {"u3", R"({"method":"avatarChange","chatUID":"c1","avatar":"x"})", ""},
        {"owner", R"({"method":"ch_title_ch","chatUID":"c1","title":"New"})", "channel eventTitleChanged New"},
        {"u3", R"({"method":"ch_title_ch","chatUID":"c1","title":"New"})", ""},
        {"u3", R"({"method":"call_cancel","data":{"senderUID":"u2"}})", ""},
        {"u2", R"({"method":"call_cancel","data":{"senderUID":"u2"}})",
            R"(relay {"data":{"data":{"senderUID":"u2"},"method":"call_cancel"},"sender":"u2"})"},
        {"u2", R"({"data":{"senderUID":"u2"}})", ""},
    };
    for (const Case& row : cases) {
        const QString packet
            = QStringLiteral(R"({"method":"blackHole","data":{"sender":"%1","data":%2}})").arg(row.sender, row.payload);
        // A dropped packet joins to an empty text. Two events would be joined by a plus sign and
        // so could not pass for one.
        EXPECT_EQ(eventsOf(packet.toUtf8()).join('+').toStdString(), row.event) << row.sender << row.payload;
    }
}

TEST_F(WSClientTest, encipheredRelaysArriveClear)
{
    note(WSClient::S_BLACK_HOLE, "relay",
        [](const QJsonObject& relay) { return relay["data"]["data"]["name"].toString(); });
    const auto packet = [](const QJsonObject& payload) {
        const QJsonObject call {{"method", "call_placed"}, {"data", payload}};
        return Json::write(
            QJsonObject {{"method", "blackHole"}, {"data", QJsonObject {{"sender", "u2"}, {"data", call}}}})
            .toUtf8();
    };
    const QString name = QString::fromUtf8("Žofie 王");
    EXPECT_EQ(
        eventsOf(packet(WSClient::enciphered({{"senderUID", "u2"}, {"name", name}}))), QStringList({"relay " + name}));
    // What cannot be deciphered is dropped as a whole; a relay let through without a name would
    // show up here as "relay " with nothing behind it.
    EXPECT_EQ(eventsOf(packet({{"cpt", "nonsense"}})), QStringList());
}

TEST_F(WSClientTest, bansCountInSeconds)
{
    std::shared_ptr<UserBanData> ban;
    note(WSClient::S_CHANNEL_UPDATE, "", [&](const ChannelUpdate& update) {
        ban = update.ban;
        return QString();
    });
    // The packet counts in milliseconds, the ban in seconds: 1700086400000 becomes 1700086400. The
    // two times lie 86400 seconds apart, which reads "1 Day".
    eventsOf(R"({"method":"userBan","data":{"chatUID":"c1","userUid":"u2","moderatorUID":"u3","reason":"spam",
        "banCreateTime":1700000000000,"banEndTime":1700086400000}})");
    ASSERT_TRUE(ban);
    EXPECT_EQ(ban->banEndTime, 1700086400);
    EXPECT_EQ(ban->getDurationText(), "1 Day");
    // Without times and moderator a ban still arrives. Its empty duration also proves that it has
    // replaced the first one, which said "1 Day".
    eventsOf(R"({"method":"userBan","data":{"chatUID":"c1","userUid":"u2"}})");
    ASSERT_TRUE(ban);
    EXPECT_EQ(ban->uid, "");
    EXPECT_EQ(ban->getDurationText(), "");
}

TEST_F(WSClientTest, whatCannotLeaveStaysAsACopy)
{
    QList<QJsonObject> copies;
    note(WSClient::S_CHAT_MSG, "", [&](const QJsonObject& copy) {
        copies += copy;
        return QString();
    });
    // There is no connection, so all four calls fail, but only the first two leave a copy. The
    // third forbids it, and the fourth names an existing mid, for which even 0 counts.
    EXPECT_FALSE(WSClient::call_sendTextMessage({.chatUID = "c1", .text = "^u2^cipher"}));
    EXPECT_FALSE(WSClient::call_sendTextMessage({.chatUID = "c1", .text = "cipher"}));
    EXPECT_FALSE(WSClient::call_sendTextMessage({.chatUID = "c1", .text = "x", .addLocallyOnNetworkFailed = false}));
    EXPECT_FALSE(WSClient::call_sendTextMessage({.chatUID = "c1", .text = "x", .existingMid = 0}));

    ASSERT_EQ(copies.size(), 2);
    // The leading "^u2^" is cut off the text and kept apart as the address; a text without it gets
    // no address field.
    EXPECT_EQ(copies[0]["text"], "cipher");
    EXPECT_EQ(copies[0]["address"], "^u2^");
    EXPECT_FALSE(copies[1].contains("address"));
    // The negative id marks a copy that the server has not confirmed.
    EXPECT_EQ(copies[0]["id"].toDouble(), -copies[0]["mid"].toDouble());
    // Within one millisecond, yet each has its own name.
    EXPECT_NE(copies[0]["mid"], copies[1]["mid"]);
}
