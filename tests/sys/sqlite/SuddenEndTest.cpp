/*
 * Checks that messages reported as stored survive when the writing process is killed. The test
 * starts its own program again with only the writer enabled, and passes the folder and the first
 * number through the environment. The writer prints each number once its message is stored; the
 * parent listens, kills it at varying moments and counts the rows in the shared file. Numbers run
 * on from round to round, so each count also covers all rounds before.
 */
#include "platform/Device.h"
#include "platform/SqlDatabase.h"
#include "support/StageTest.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/Store.h"

#include <QCoreApplication>
#include <QJsonObject>
#include <QProcess>

#include <cstdio>

// A second process writes until it is killed; this one looks at what it left.
class SuddenEndTest : public StageTest {
protected:
    static constexpr const char* folder = "SUDDEN_END_FOLDER";

    // The length follows from the number, so a loaded value can be rebuilt and compared whole: 1
    // gives 7919 letters, 8 gives 63352 - 60000 = 3352.
    static QJsonObject value(int number) { return {{"number", number}, {"text", QString(number * 7919 % 60000, 'x')}}; }

    // Says each number once its message is stored.
    void write(int from)
    {
        SQLite::init();
        untilTrue([] { return SQLite::isReady(); });
        for (int number = from;; ++number) {
            Store::save("value", value(number));
            bool stored = false;
            SQLite::call_makeMessage([&](const SQLRespond& respond) { stored = !respond.error; },
                {{"chat_uid", "c1"}, {"id", -number}, {"text", "unsent"}});
            untilTrue([&] { return stored; });
            std::printf("%d\n", number);
            // Output to a pipe is buffered; without the flush a kill would swallow numbers already
            // printed.
            std::fflush(stdout);
        }
    }
};

// Skipped in normal runs because of its prefix. It never returns by itself, since write() loops
// until the process is killed.
TEST_F(SuddenEndTest, DISABLED_writer)
{
    ASSERT_TRUE(qEnvironmentVariableIsSet(folder));
    Device::facts().storageFolder = qEnvironmentVariable(folder);
    write(qEnvironmentVariableIntValue("SUDDEN_END_FROM"));
}

TEST_F(SuddenEndTest, losesNothing)
{
    int last = 0;
    bool hadValue = false;
    for (int round = 0; round < 50; ++round) {
        QProcess writer;
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert(folder, Device::facts().storageFolder);
        environment.insert("SUDDEN_END_FROM", QString::number(last + 1));
        writer.setProcessEnvironment(environment);
        writer.start(QCoreApplication::applicationFilePath(),
            {"--gtest_filter=SuddenEndTest.DISABLED_writer", "--gtest_also_run_disabled_tests"});
        const auto listen = [&] {
            // The test framework prints lines of its own; they convert to 0 and leave the maximum
            // as it is.
            while (writer.canReadLine())
                last = std::max(last, writer.readLine().trimmed().toInt());
        };
        // Waits for at least one new number, so every round makes progress.
        for (const int before = last; last == before; listen())
            ASSERT_TRUE(writer.waitForReadyRead());
        // Anywhere within the writing of a few messages.
        writer.waitForFinished(round * 13 % 40);
        writer.kill();
        writer.waitForFinished();
        // Numbers still in the pipe after the kill count too, for their messages were reported as
        // stored.
        listen();

        SqlDatabase file(Store::storeDirectory() + "/bqt.db");
        file.open({});
        int unsent = -1;
        // Ids are negated numbers, so with last = 12 this counts -12 to -1 and expects 12. A
        // message stored but not yet printed would be -13 and is left out.
        file.run({"SELECT COUNT(*) AS number FROM messages WHERE msg_id >= ?", {-last}},
            [&](const SqlDatabase::Result& result) { unsent = result.rows[0]["number"].toInt(); });
        QJsonValue left;
        bool loaded = false;
        Store::load("value", [&](const QJsonValue& value) {
            left = value;
            loaded = true;
        });
        ASSERT_TRUE(untilTrue([&] { return unsent >= 0 && loaded; })) << "round " << round;
        EXPECT_EQ(unsent, last) << "round " << round;
        // The first values may not have come so far; later there is always a whole one.
        if (left.isObject() || hadValue) {
            EXPECT_EQ(left, QJsonValue(value(left["number"].toInt()))) << "round " << round;
        }
        hadValue = hadValue || left.isObject();
        // The next one goes on behind whatever got through.
        int newest = -1;
        // The kill may fall between storing and printing, so the file can be ahead of what was
        // heard. Starting from its newest number avoids using an id twice.
        file.run({"SELECT -MIN(msg_id) AS number FROM messages"},
            [&](const SqlDatabase::Result& result) { newest = result.rows[0]["number"].toInt(); });
        untilTrue([&] { return newest >= 0; });
        last = newest;
    }
    EXPECT_GT(last, 50);
}
