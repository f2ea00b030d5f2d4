/*
 * Runs SQL on an SQLite file in the background: each public method sends a job under the file's
 * path, and the job shares ownership of the connection. open() has to come first, since run() does
 * not open the file and answers with an error instead. Values arrive as JSON and rows go back as
 * JSON objects; an empty error means success. Prepared statements are kept by their text for the
 * next use and finalized before the connection closes.
 */
#include "platform/SqlDatabase.h"

#include "platform/Background.h"
#include "platform/Files.h"

#include <QFileInfo>
#include <QHash>
#include <QJsonObject>

#include <sqlite3.h>

#include <atomic>
#include <cmath>

namespace {
constexpr int keptStatements = 32;

void bind(sqlite3_stmt* statement, int index, const QJsonValue& value)
{
    if (value.isString()) {
        const QByteArray text = value.toString().toUtf8();
        // SQLITE_TRANSIENT makes SQLite copy the bytes, which are gone at the end of this block.
        sqlite3_bind_text(statement, index, text.constData(), int(text.size()), SQLITE_TRANSIENT);
    } else if (value.isDouble()) {
        const double number = value.toDouble();
        // JSON knows only one kind of number, so whole ones are told by value: 3.0 is stored as
        // the integer 3, 2.5 as a double. The limit stays below 2^63, about 9.22e18, where int64
        // ends.
        if (std::floor(number) == number && std::abs(number) < 9e18)
            sqlite3_bind_int64(statement, index, value.toInteger());
        else
            sqlite3_bind_double(statement, index, number);
    } else if (value.isBool()) {
        sqlite3_bind_int(statement, index, value.toBool());
    } else {
        // Arrays and objects end up here as well.
        sqlite3_bind_null(statement, index);
    }
}

// Makes an object of each row: a copy of one that holds the names alone, since an object keeps the room of a text that
// was replaced. Much of a page repeats from row to row and is not decoded again.
class RowReader {
public:
    explicit RowReader(sqlite3_stmt* statement)
        : m_statement(statement)
    {
        const int count = sqlite3_column_count(statement);
        // Of two columns with the same name the later one wins.
        for (int i = 0; i < count; ++i)
            m_names.insert(QString::fromUtf8(sqlite3_column_name(statement, i)), i);
        // Objects keep their names in an order of their own.
        for (QJsonValueRef value : m_names) {
            // The values hold column numbers just for this loop. SELECT b, a is kept in the order
            // a, b, so the columns become 1, 0, and row() can go through both side by side without
            // looking up names.
            m_columns.push_back({.index = value.toInt()});
            value = QJsonValue();
        }
    }

    QJsonObject row()
    {
        QJsonObject row = m_names;
        auto value = row.begin();
        for (Column& column : m_columns)
            read(column, *value++);
        return row;
    }

private:
    struct Column {
        int index = 0;
        QByteArray text {}; // the last one
        QString decoded {};
    };

    void read(Column& column, QJsonValueRef value)
    {
        // A NULL matches no branch and leaves the null that the copied object already has.
        const int type = sqlite3_column_type(m_statement, column.index);
        if (type == SQLITE_TEXT || type == SQLITE_BLOB) {
            const auto* bytes = static_cast<const char*>(sqlite3_column_blob(m_statement, column.index));
            const int size = sqlite3_column_bytes(m_statement, column.index);
            if (column.text.isNull() || column.text != QByteArrayView(bytes, size)) {
                // An empty blob comes as a null pointer. The "" keeps the text from being null,
                // which means that nothing has been read yet.
                column.text = QByteArray(bytes ? bytes : "", size);
                column.decoded = QString::fromUtf8(column.text);
            }
            value = column.decoded;
        } else if (type == SQLITE_INTEGER)
            value = qint64(sqlite3_column_int64(m_statement, column.index));
        else if (type == SQLITE_FLOAT)
            value = sqlite3_column_double(m_statement, column.index);
    }

    sqlite3_stmt* m_statement;
    QJsonObject m_names {};
    std::vector<Column> m_columns {};
};
}

// Lives in the background: between two jobs nobody uses it.
struct SqlDatabase::Connection {
    explicit Connection(const QString& path)
        : path(path)
    {
    }
    ~Connection() { close(); }

    bool open()
    {
        if (openFile())
            return true;
        // What is no database any more would stay closed for ever, and lose whatever comes.
        const int error = sqlite3_errcode(database);
        // Only these two errors cost the file its content; one that is locked or cannot be opened
        // is left as it is.
        return (error == SQLITE_NOTADB || error == SQLITE_CORRUPT) && removeFiles() && openFile();
    }

    // SQLite does not read the file when it opens it. The two statements at the end do, so a file
    // that is no database shows here and not at the first real query.
    bool openFile()
    {
        // Made here, so that nobody else can read it.
        if (!QFileInfo::exists(path) && !Files::write(path, {}))
            return false;
        // Without locks of its own: jobs of one subject never overlap.
        const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
        if (sqlite3_open_v2(path.toUtf8().constData(), &database, flags, nullptr) != SQLITE_OK) {
            // SQLite usually hands out a connection even when opening fails, and it has to be
            // closed.
            close();
            return false;
        }
        // Waits up to five seconds for a lock that another connection holds before it reports the
        // file as busy.
        sqlite3_busy_timeout(database, 5000);
        // A log beside the file: a page of messages costs one write, and a crash at any moment loses none.
        return run({"PRAGMA journal_mode = WAL", {}}).error.isEmpty()
            && run({"SELECT COUNT(*) FROM sqlite_master", {}}).error.isEmpty();
    }

    bool removeFiles()
    {
        close();
        bool gone = true;
        // The companions go too, since an old log must not meet a new file. Files::remove() stands
        // before the &&, so one failure does not spare the rest.
        for (const char* part : {"", "-journal", "-wal", "-shm"})
            gone = Files::remove(path + part) && gone;
        return gone;
    }

    void close()
    {
        // Statements go first: sqlite3_close() refuses while one is left. For a null connection it
        // does nothing, so closing twice does no harm.
        forgetStatements();
        sqlite3_close(database);
        database = nullptr;
    }

    void forgetStatements()
    {
        for (sqlite3_stmt* statement : std::as_const(prepared))
            sqlite3_finalize(statement);
        prepared.clear();
    }

    sqlite3_stmt* prepare(const QString& text)
    {
        if (sqlite3_stmt* known = prepared.value(text))
            return known;
        // No order of use is kept, so the 33rd text drops all 32 at once. None is in use then,
        // because run() is done with one statement before it prepares the next.
        if (prepared.size() >= keptStatements)
            forgetStatements();
        sqlite3_stmt* statement = nullptr;
        const QByteArray sql = text.toUtf8();
        // Compiles only the first statement in the text. An error leaves the pointer null, which
        // run() turns into a failure.
        sqlite3_prepare_v3(database, sql.constData(), int(sql.size()), SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
        if (statement)
            prepared.insert(text, statement);
        return statement;
    }

    // The error is never empty, not even for an abandoned connection on which SQLite itself
    // reports no error; callers tell success by an empty one.
    Result failure() const
    {
        const int code = database ? sqlite3_errcode(database) : SQLITE_CANTOPEN;
        const char* details = database ? sqlite3_errmsg(database) : "the file is not open";
        return {QString::fromUtf8(sqlite3_errstr(code)) + ' ' + QString::fromUtf8(details), {}};
    }

    Result run(const Statement& statement)
    {
        sqlite3_stmt* prepared = database && !abandoned ? prepare(statement.text) : nullptr;
        if (!prepared)
            return failure();
        // SQLite counts its parameters from 1.
        for (int i = 0; i < statement.values.size(); ++i)
            bind(prepared, i + 1, statement.values.at(i));
        Result result;
        RowReader reader(prepared);
        int state = 0;
        while ((state = sqlite3_step(prepared)) == SQLITE_ROW)
            result.rows.append(reader.row());
        // Taken before the reset, while code and message belong to the failed step. Rows read so
        // far are dropped.
        if (state != SQLITE_DONE)
            result = failure();
        // The statement stays in the cache: without the reset it could hold its lock, and without
        // the clearing a later call with fewer values would run with old ones.
        sqlite3_reset(prepared);
        sqlite3_clear_bindings(prepared);
        return result;
    }

    Result runTogether(const std::vector<Statement>& statements)
    {
        // IMMEDIATE takes the write lock at the start, so a second writer is met here and not
        // halfway through.
        Result result = run({"BEGIN IMMEDIATE", {}});
        if (!result.error.isEmpty())
            return result;
        for (auto it = statements.begin(); it != statements.end() && result.error.isEmpty(); ++it)
            result = run(*it);
        // On success the result is that of COMMIT, so rows of the single statements do not reach
        // the caller.
        if (result.error.isEmpty())
            result = run({"COMMIT", {}});
        // The outcome of ROLLBACK is ignored, so the caller gets the error that stopped the work.
        if (!result.error.isEmpty())
            run({"ROLLBACK", {}});
        return result;
    }

    const QString path;
    // Set on the caller's side while a job may be reading it in the background, hence atomic.
    std::atomic<bool> abandoned = false;
    sqlite3* database = nullptr;
    QHash<QString, sqlite3_stmt*> prepared {};
};

SqlDatabase::SqlDatabase(const QString& path)
    : m_connection(std::make_shared<Connection>(path))
{
}

SqlDatabase::~SqlDatabase()
{
    // The job's share keeps the connection alive after this object is gone, so the file is closed
    // in the background.
    Background::run(m_connection->path, [connection = m_connection] {
        connection->close();
        return true;
    });
}

void SqlDatabase::open(Answer<bool> answer)
{
    Background::run(
        m_connection->path, [connection = m_connection] { return connection->open(); }, answer);
}

void SqlDatabase::run(const Statement& statement, Reply reply)
{
    Background::run(
        m_connection->path, [connection = m_connection, statement] { return connection->run(statement); }, reply);
}

void SqlDatabase::runTogether(const std::vector<Statement>& statements, Reply reply)
{
    Background::run(
        m_connection->path, [connection = m_connection, statements] { return connection->runTogether(statements); },
        reply);
}

void SqlDatabase::erase(Answer<bool> answer)
{
    // Set at once and not in the job, so that statements still waiting fail instead of delaying
    // the removal. Nothing resets it: later calls of run() and open() on this object fail too.
    m_connection->abandoned = true;
    Background::run(
        m_connection->path, [connection = m_connection] { return connection->removeFiles(); }, answer);
}
