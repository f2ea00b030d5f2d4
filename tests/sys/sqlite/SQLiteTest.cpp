/*
 * Exercises the local message store against a real file, bqt.db in the store folder. Each test
 * begins with the database open and ends by clearing it. Answers come through callbacks after the
 * call has returned, so the helpers wait: store() hands in a page and collects its answers, chat()
 * reads a page back as short texts. Some tests open the same file with a second SqlDatabase, to
 * plant older contents or to see the raw columns.
 */
#include "sys/sqlite/SQLite.h"
#include "platform/Files.h"
#include "platform/SqlDatabase.h"
#include "support/StageTest.h"
#include "sys/store/Store.h"

class SQLiteTest : public StageTest {
protected:
    SQLiteTest() { open(); }
    ~SQLiteTest() override { clear(); }

    void open()
    {
        SQLite::init();
        EXPECT_TRUE(untilTrue([] { return SQLite::isReady(); }));
    }

    void clear()
    {
        bool cleared = false;
        const auto owner = make<Sprite>();
        // The listener is added before the clearing starts, so the signal cannot be missed. The
        // database stops being ready at once, but the clearing is over only when the signal comes.
        SQLite::S_CLEARED.add(bound(owner.get(), [&] { cleared = true; }));
        SQLite::clear();
        EXPECT_FALSE(SQLite::isReady());
        EXPECT_TRUE(untilTrue([&] { return cleared; }));
    }

    // Makes a message as the server would send it; fields in "more" replace the defaults. The time
    // grows with the id, so id 3 is newer than id 2. The quote in the user id, the accent in the
    // name and the null avatar are there to be carried through storage unharmed.
    static QJsonObject message(qint64 id, const QString& text, const QJsonObject& more = {})
    {
        QJsonObject message {{"chat_uid", "c1"}, {"id", id}, {"num", id}, {"created", 1700000000 + id}, {"text", text},
            {"user_uid", "u'1"}, {"user_name", "Zoë"}, {"user_avatar", QJsonValue()}, {"reaction", "{\"like\":2}"}};
        for (auto it = more.begin(); it != more.end(); ++it)
            message[it.key()] = it.value();
        return message;
    }

    // What a reader of the chat gets, newest first: "id text".
    QStringList chat(qint64 from = -1, int count = 100)
    {
        QStringList texts;
        // A flag of its own, because an empty chat is a valid answer and could not be told from
        // none by looking at the texts.
        bool come = false;
        SQLite::call_getMessages(
            [&](const SQLRespond& page) {
                for (const QJsonValue& row : page.data)
                    texts += QString::number(row["id"].toInteger()) + ' ' + row["text"].toString();
                come = true;
            },
            "c1", from, count);
        EXPECT_TRUE(untilTrue([&] { return come; }));
        return texts;
    }

    // Which answers a page gives: "null", "ok" or "error".
    QStringList store(const QJsonArray& page)
    {
        QStringList answers;
        const auto owner = make<Sprite>();
        // The callback may come several times for one page, once for each piece written, so the
        // answers are gathered in a list.
        SQLite::call_makeMessages(bound(owner.get(),
                                      [&](const SQLRespond* respond) {
                                          answers += !respond ? "null" : respond->error ? respond->errorMessage : "ok";
                                      }),
            page);
        // Called only to wait: the read is asked for after the writes, so when it is answered
        // their answers have come too.
        chat();
        return answers;
    }
};

TEST_F(SQLiteTest, aPageComesBackAsTheServerSentIt)
{
    // The text would end the statement early if it were pasted into the SQL rather than bound as a
    // value.
    const QJsonObject sent = message(7, "text'); DROP TABLE messages; --");
    store({sent});
    QJsonArray rows;
    SQLite::call_getMessages([&](const SQLRespond& page) { rows = page.data; }, "c1");
    ASSERT_TRUE(untilTrue([&] { return !rows.isEmpty(); }));
    EXPECT_EQ(rows, QJsonArray {sent});
}

TEST_F(SQLiteTest, likesAreCountedAnew)
{
    store({message(7, "hi")});
    // Differs from the stored message only in the reaction, so the comparison below also shows
    // that the other fields were left alone.
    const QJsonObject liked = message(7, "hi", {{"reaction", "{\"like\":3}"}});
    SQLite::updateReaction(liked);
    QJsonArray rows;
    SQLite::call_getMessages([&](const SQLRespond& page) { rows = page.data; }, "c1");
    ASSERT_TRUE(untilTrue([&] { return !rows.isEmpty(); }));
    EXPECT_EQ(rows, QJsonArray {liked});
}

TEST_F(SQLiteTest, aDamagedFileIsBegunAnew)
{
    clear();
    // 5000 letters x are no SQLite file; open() must still become ready and the new file must take
    // messages.
    ASSERT_TRUE(Files::write(Store::storeDirectory() + "/bqt.db", QByteArray(5000, 'x')));
    open();
    store({message(7, "kept")});
    EXPECT_EQ(chat(), QStringList("7 kept"));
}

TEST_F(SQLiteTest, theServersCopyReplacesTheOwnOne)
{
    // Own messages have negative ids; the server's copy names the same number without the sign as
    // "mid".
    SQLite::call_makeMessage({}, message(-1700000000500, "a"));
    SQLite::call_makeMessage({}, message(-1700000000501, "b"));
    SQLite::call_makeMessage({}, message(-1700000000502, "c"));
    EXPECT_EQ(chat().size(), 3);
    SQLite::call_makeMessage({}, message(1, "a", {{"mid", 1700000000500.0}}));
    // Id 0 with a "mid" only removes the own message: neither "b" nor "never" is read back.
    SQLite::call_makeMessage({}, message(0, "never", {{"mid", 1700000000501.0}}));
    // Here "mid" is text instead of a number and comes in a page; it must find its own message all
    // the same.
    store({message(3, "c", {{"mid", "1700000000502"}})});
    EXPECT_EQ(chat(), (QStringList {"3 c", "1 a"}));
}

TEST_F(SQLiteTest, olderPagesHoldNothingUnsent)
{
    // Created at 1800000000, after the others at about 1700000003, so it stands first on the
    // newest page.
    SQLite::call_makeMessage({}, message(-9, "unsent", {{"created", 1800000000}}));
    store({message(3, "c"), message(2, "b"), message(1, "a")});
    EXPECT_EQ(chat(-1, 2), (QStringList {"-9 unsent", "3 c"}));
    // The page holds what is older than id 3, without 3 itself and without the unsent message,
    // which the first page already gave.
    EXPECT_EQ(chat(3), (QStringList {"2 b", "1 a"}));
}

TEST_F(SQLiteTest, trimmingKeepsWhatIsUnsent)
{
    // Created at 1 it is the oldest of all and would go first if trimming looked at age alone.
    SQLite::call_makeMessage({}, message(-9, "unsent", {{"created", 1}}));
    store({message(3, "c"), message(2, "b"), message(1, "a")});
    SQLite::call_limitMessagesInChat({}, "c1", 1);
    EXPECT_EQ(chat(), (QStringList {"3 c", "-9 unsent"}));
}

TEST_F(SQLiteTest, cleanedMessagesDoNotOverwrite)
{
    store({message(1, "kept")});
    const auto cleaned = [](qint64 id) { return message(id, "", {{"status", "Cleaned"}}); };
    // Message 1 has a text, so its cleaned copy changes nothing; 2 was unknown and is stored with
    // an empty text. Hence one "null" and one "ok".
    EXPECT_EQ(store({cleaned(1), cleaned(2)}), (QStringList {"null", "ok"}));
    EXPECT_EQ(store({cleaned(2), message(3, ""), message(4, ""), message(5, "e")}), (QStringList {"ok", "ok"}));
    EXPECT_EQ(chat(), (QStringList {"5 e", "3 ", "2 ", "1 kept"}));
    // Even an empty page is answered, so a caller that waits for the callback is not left hanging.
    EXPECT_EQ(store({}), QStringList {"null"});
}

TEST_F(SQLiteTest, aLongListIsWrittenInPieces)
{
    QJsonArray page;
    for (int i = 1000; i > 0; --i)
        page.append(message(i, "x"));
    // One call with 1000 messages is answered three times, so callers must not take the first
    // answer for the end.
    EXPECT_EQ(store(page), (QStringList {"ok", "ok", "ok"}));
    // The limit of 2000 lies above what was stored, so it cannot hide surplus rows.
    EXPECT_EQ(chat(-1, 2000).size(), 1000);
}

TEST_F(SQLiteTest, anAddressIsStoredButNotShown)
{
    SQLite::call_makeMessage({}, message(-5, "cipher", {{"address", "^u2000^"}}));
    EXPECT_EQ(chat(), QStringList {"-5 cipher"});
    // A second connection reads the raw column, where the address stands in front of the text;
    // chat() above has already waited for the row.
    SqlDatabase file(Store::storeDirectory() + "/bqt.db");
    QString stored;
    file.open({});
    file.run(
        {"SELECT msg_text FROM messages"}, [&](const auto& result) { stored = result.rows[0]["msg_text"].toString(); });
    untilTrue([&] { return !stored.isEmpty(); });
    EXPECT_EQ(stored, "^u2000^cipher");
}

TEST_F(SQLiteTest, anOldFileIsBroughtUpToDate)
{
    clear();
    {
        SqlDatabase old(Store::storeDirectory() + "/bqt.db");
        bool made = false;
        old.open({});
        // The planted table has no column for reactions, though the messages stored below carry
        // them. The list entries have no unique key, and one table name contains quotes and SQL
        // that must not be run when tables are looked through.
        old.runTogether(
            {{"CREATE TABLE messages (chat_uid TEXT(32), msg_id REAL PRIMARY KEY, msg_num REAL, "
              "msg_created REAL, msg_text TEXT, user_uid TEXT, user_name TEXT, user_avatar TEXT)"},
                {"INSERT INTO messages (chat_uid, msg_id, msg_text) VALUES ('c1', 1, 'old')"},
                {"CREATE TABLE latests (chat_uid TEXT(32), data TEXT)"}, {"INSERT INTO latests VALUES ('c1', '2')"},
                {"CREATE TABLE \"x\"\"; DROP TABLE messages; --\" (id INTEGER PRIMARY KEY AUTOINCREMENT)"}},
            [&](const SqlDatabase::Result& result) { made = result.error.isEmpty(); });
        ASSERT_TRUE(untilTrue([&] { return made; }));
    }
    open();
    store({message(2, "new")});
    EXPECT_EQ(chat(), (QStringList {"2 new", "1 old"}));

    // Where a chat's unbroken run begins stood among the entries of the list.
    for (int time = 0; time < 2; ++time) {
        QJsonArray run;
        SQLite::call_getRun([&](const SQLRespond& page) { run = page.data; }, "c1");
        ASSERT_TRUE(untilTrue([&] { return !run.isEmpty(); }));
        EXPECT_EQ(run.size(), 1);
        // Saves a list entry under the same chat; on the second pass the run must still be there
        // and still have one element.
        SQLite::call_saveChatItem("c1", "3");
    }
}

TEST_F(SQLiteTest, entriesOfTheListLieEnciphered)
{
    // The second entry for the same chat replaces the first, so one remains. The ü shows that
    // enciphering and deciphering keep text beyond ASCII.
    for (const char* data : {"old", R"({"securityKey":"kü"})"})
        SQLite::call_saveChatItem("c1", data);
    QJsonArray latest;
    SQLite::call_getLatest([&](const SQLRespond& chats) { latest = chats.data; });
    ASSERT_TRUE(untilTrue([&] { return !latest.isEmpty(); }));
    EXPECT_EQ(latest, (QJsonArray {QJsonObject {{"chat_uid", "c1"}, {"data", R"({"securityKey":"kü"})"}}}));
    const auto file = Files::read(Store::storeDirectory() + "/bqt.db");
    EXPECT_FALSE(file->contains("securityKey"));
}

TEST_F(SQLiteTest, theNextSessionFindsNothing)
{
    store({message(1, "secret")});
    // Asked just before the end of the session, so this callback must never run, not even after
    // the next open().
    SQLite::call_getMessages([](const SQLRespond&) { ADD_FAILURE() << "answered after the end"; }, "c1");
    SQLite::clear();
    open();
    EXPECT_EQ(chat(), QStringList());
}

TEST_F(SQLiteTest, aLogoutDuringTheNextLoginLeavesItClosed)
{
    SQLite::clear();
    // Opening begins while the first clearing may still be going on, and the second clear() has to
    // win over it.
    SQLite::init();
    clear();
    EXPECT_FALSE(untilTrue([] { return SQLite::isReady(); }, 0.3));
}

TEST_F(SQLiteTest, aFailedStatementSaysWhy)
{
    SqlDatabase file(Store::storeDirectory() + "/bqt.db");
    file.open({});
    QStringList errors;
    const auto look = [&](const SqlDatabase::Result& result) { errors += result.error; };
    file.run({"SELECT missing"}, look);
    // Both inserts use the same key, so the second fails; the group gives one result, which makes
    // three errors in all with the two single statements.
    file.runTogether(
        {{"INSERT INTO messages (msg_id) VALUES (1)"}, {"INSERT INTO messages (msg_id) VALUES (1)"}}, look);
    // After the failures the connection must still work, shown by an empty error.
    file.run({"SELECT 1"}, look);
    untilTrue([&] { return errors.size() == 3; });
    EXPECT_EQ(errors,
        (QStringList {"SQL logic error no such column: missing",
            "constraint failed UNIQUE constraint failed: messages.msg_id", ""}));
    EXPECT_EQ(chat(), QStringList());
}
