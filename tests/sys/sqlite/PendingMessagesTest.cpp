/*
 * Writes unsent messages into the local database and checks which of them sendPendingMessages puts
 * on the chat socket. The server's confirmations are noted and written back through
 * call_makeMessage, which lets the server's copy take the place of the own one, so a second
 * sending finds nothing. The socket must be connected and the database ready before the first
 * write.
 */
#include "support/ServerTest.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/sqlite/SQLite.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"

// What the server never confirmed goes out once, oldest first.
class PendingMessagesTest : public ServerTest {
protected:
    PendingMessagesTest()
    {
        NetworkManager::init();
        WS::init();
        Auth::init();
        WSClient::chats.sendAgain = &MessagesController::sendTextMessages;
    }

    void signIn()
    {
        sendCode();
        ASSERT_TRUE(untilTrue([] { return WS::connected(); }));
        SQLite::init();
        ASSERT_TRUE(untilTrue([] { return SQLite::isReady(); }));
    }

    static void write(qint64 id, const QString& chat, const QString& text, const QString& address = {})
    {
        SQLite::call_makeMessage({}, {{"id", id}, {"chat_uid", chat}, {"text", text}, {"address", address}});
    }
};

TEST_F(PendingMessagesTest, eachGoesOutOnce)
{
    signIn();
    QStringList confirmed;
    const auto owner = make<Sprite>();
    WSClient::S_CHAT_MSG.add(bound(owner.get(), [&](const QJsonObject& message) {
        // Only a message that carries "mid" answers one of our own; others are stored but not
        // counted.
        if (message.contains("mid"))
            confirmed += message["text"].toString();
        SQLite::call_makeMessage({}, message);
    }));
    // Ids are negated times, so the greatest id is the oldest: ...001 ("CD") goes out before
    // ...003 ("AB"), whatever the order of writing.
    write(-1700000000003, "c1", "AB");
    write(-1700000000001, "c1", "CD", "^u2000^");
    write(-1700000000002, "c1", "|video");
    write(-1700000000004, "#LOCAL_1", "EF");
    SQLite::sendPendingMessages();
    EXPECT_TRUE(untilTrue([&] { return confirmed.size() == 2; }));
    EXPECT_EQ(confirmed, (QStringList {"CD", "AB"}));

    SQLite::sendPendingMessages();
    // Waits for a third confirmation that must not come, so the result of the wait is ignored.
    untilTrue([&] { return confirmed.size() > 2; }, 1);
    EXPECT_EQ(confirmed.size(), 2);
}
