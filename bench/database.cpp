// 100,000 messages in 200 chats: what a page of 50 costs beside the same statement in plain SQLite.

#include "Measure.h"
#include "platform/Device.h"
#include "platform/SqlDatabase.h"
#include "sys/sqlite/SQLite.h"
#include "sys/store/Store.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <sqlite3.h>

#include <cstdio>
#include <limits>

namespace {
constexpr int chats = 200;
// 200 chats of 10 pages of 50 messages make the 100,000.
constexpr int pagesPerChat = 10;
constexpr int pageSize = 50;
constexpr int rounds = 20;
constexpr double mostTimes = 5;
constexpr int manyRows = 1000;
constexpr double mostHeld = 3; // MB

// Both ways of reading run this one text, so the ratio compares the access and not the query. The
// first parameter is the chat, the second the number of rows.
const char* const pageOfChat = "SELECT chat_uid, msg_id AS id, msg_num AS num, msg_reaction AS reaction, "
                               "msg_created AS created, msg_text AS text, "
                               "user_uid, user_name, user_avatar FROM messages WHERE chat_uid = ? ORDER BY "
                               "msg_created DESC, msg_num DESC LIMIT ?";

// Numbers wrap round: 0, 200 and 400 all give "chat-0", so consecutive pages go to different
// chats.
QString chat(int number) { return "chat-" + QString::number(number % chats); }

QJsonArray page(int number)
{
    QJsonArray messages;
    for (int i = 0; i < pageSize; ++i) {
        // Ids fall within a page and do not repeat between pages: page 0 has 50 down to 1, page 1
        // has 100 down to 51.
        const int id = (number + 1) * pageSize - i;
        // The id stands at the end of 200 characters filled up with "x", so the texts have one
        // length but all differ.
        messages.append(QJsonObject {{"chat_uid", chat(number)}, {"id", id}, {"num", id}, {"created", 1700000000 + id},
            {"text", QString::number(id).rightJustified(200, 'x')}, {"user_uid", "u1000"}, {"user_name", "Partner"},
            {"user_avatar", "https://pictures.example/a.jpg"}, {"reaction", QJsonValue()}});
    }
    return messages;
}

void waitFor(const bool& done)
{
    // Sleeps until an event comes instead of spinning, so waiting adds next to no processor time.
    // `done` is a reference that a callback must set; without that call the loop does not end.
    while (!done)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

// Of each run, on all threads, without the wait for an event.
template <class Work> double microseconds(int runs, Work work)
{
    // `workTime` gives milliseconds for all runs together: 400 ms for 2,000 runs are 1000 / 2000 *
    // 400 = 200 microseconds each.
    return 1000 / double(runs) * workTime([&] {
        for (int run = 0; run < runs; ++run)
            work(run);
    });
}

QString path() { return Store::storeDirectory() + "/bqt.db"; }

double storing()
{
    return microseconds(chats * pagesPerChat, [](int number) {
        SQLite::call_makeMessages({}, page(number));
        bool done = false;
        // Storing gets no callback, so the answer to this small query marks its end. That relies
        // on calls being served in order.
        SQLite::call_getMessages([&] { done = true; }, {}, -1, 1);
        waitFor(done);
    });
}

// All in one go, without the way from thread to thread.
double reading()
{
    SqlDatabase file(path());
    file.open({});
    std::vector<SqlDatabase::Statement> pages;
    // 200 chats times 20 rounds are 4,000 statements, built before the clock starts.
    for (int number = 0; number < chats * rounds; ++number)
        pages.push_back({pageOfChat, {chat(number), pageSize}});
    // One run covers the whole batch; the division by the number of pages follows at the return.
    const double time = microseconds(1, [&](int) {
        bool done = false;
        file.runTogether(pages, [&] { done = true; });
        waitFor(done);
    });

    // A page is read once more, untimed, to see that it has its 50 rows. If not, the result is
    // infinity, which no limit lets pass.
    bool isWhole = false;
    bool done = false;
    file.run(pages.back(), [&](const SqlDatabase::Result& result) {
        isWhole = result.rows.size() == pageSize;
        done = true;
    });
    waitFor(done);
    return isWhole ? time / double(pages.size()) : std::numeric_limits<double>::infinity();
}

// By rows whose texts all differ.
double megabytesHeld()
{
    SqlDatabase file(path());
    file.open({});
    SqlDatabase::Result whole;
    bool done = false;
    // Taken after opening, so that what the open file already holds is not counted.
    const double before = heldBytes();
    file.run({"SELECT * FROM messages LIMIT ?", {manyRows}}, [&](const SqlDatabase::Result& result) {
        // The result is kept in `whole`, so that its rows are still alive when the memory is read
        // again.
        whole = result;
        done = true;
    });
    waitFor(done);
    return whole.rows.size() == manyRows ? (heldBytes() - before) / 1e6 : std::numeric_limits<double>::infinity();
}

double readingPlain()
{
    sqlite3* database = nullptr;
    sqlite3_stmt* statement = nullptr;
    sqlite3_open(path().toUtf8().constData(), &database);
    sqlite3_busy_timeout(database, 5000); // the app's connection may still have the file
    sqlite3_prepare_v2(database, pageOfChat, -1, &statement, nullptr);
    qint64 bytes = 0;
    const double time = microseconds(chats * rounds, [&](int number) {
        const QByteArray uid = chat(number).toUtf8();
        // SQLITE_TRANSIENT makes SQLite copy the text, because `uid` ends with this run while the
        // statement lives on.
        sqlite3_bind_text(statement, 1, uid.constData(), -1, SQLITE_TRANSIENT);
        sqlite3_bind_int(statement, 2, pageSize);
        // Stepping through all rows and asking for the text sizes makes SQLite fetch them. The
        // reaction, stored as null, is passed over.
        while (sqlite3_step(statement) == SQLITE_ROW)
            for (int column = 0; column < sqlite3_column_count(statement); ++column)
                if (sqlite3_column_type(statement, column) == SQLITE_TEXT)
                    bytes += sqlite3_column_bytes(statement, column);
        // A statement has to be reset before new values can be bound to it.
        sqlite3_reset(statement);
    });
    sqlite3_finalize(statement);
    sqlite3_close(database);
    // If no text was read, the base is 0, and any positive cost then fails the check.
    return bytes > 0 ? time : 0;
}
}

int main(int argc, char** argv)
{
    const QCoreApplication application(argc, argv);
    const QTemporaryDir folder;
    // The folder has to be set before the database starts, so that its file lands there and goes
    // away with `folder`.
    Device::facts().storageFolder = folder.path();
    SQLite::init();
    while (!SQLite::isReady())
        QCoreApplication::processEvents();

    // Storing has to come first: everything measured after it reads these pages.
    std::printf("storing a page: %.0f us\n", storing());
    // Microseconds become milliseconds here, the unit that `check` prints for a cost and its base.
    const double ours = reading() / 1000;
    const bool isQuick = check("reading a page beside plain SQLite", ours, readingPlain() / 1000, mostTimes);
    return check("1,000 rows", megabytesHeld(), mostHeld, "MB") && isQuick ? 0 : 1;
}
