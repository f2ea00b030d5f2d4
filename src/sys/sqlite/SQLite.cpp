#include "sys/sqlite/SQLite.h"

#include "Config.h"
#include "platform/SqlDatabase.h"
#include "sys/echo/echo.h"
#include "sys/store/Store.h"
#include "sys/ws/WSClient.h"
#include "type/TextMark.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/ChatVO.h"

#include <QMap>

#include <cmath>

namespace {
constexpr int rowsPerStatement = 499;
constexpr int attemptsToMakeTables = 3;

using Statement = SqlDatabase::Statement;
using Statements = std::vector<Statement>;

struct State {
    std::shared_ptr<SqlDatabase> database {}; // null while closed and while being cleared
    bool ready = false;
    bool clearing = false;
    bool initWhenCleared = false;
    bool holdsOldMessages = false; // the file of the last session could not be deleted
};

State& state()
{
    static auto* state = new State;
    return *state;
}

// A reply that comes after the database was closed, or closed and opened again, concerns nobody.
template <class Function> auto ifStillOpen(Function function)
{
    return [database = state().database, function](const SqlDatabase::Result& result) {
        if (state().database == database)
            function(result);
    };
}

SQLRespond respond(const SqlDatabase::Result& result, const QString& query, const QString& id = {})
{
    if (result.error.isEmpty())
        return {.data = result.rows, .id = id, .query = query};
    return {.error = true, .errorMessage = result.error + '\n' + query, .id = id, .query = query};
}

void runTogether(const Statements& statements, SQLite::Reply reply = {}, const QString& id = {})
{
    if (!state().ready || statements.empty())
        return;
    const QString query = statements.back().text;
    state().database->runTogether(
        statements, ifStillOpen([=](const SqlDatabase::Result& result) { reply(respond(result, query, id)); }));
}

void run(const Statement& statement, SQLite::Reply reply = {}, const QString& id = {})
{
    if (!state().ready)
        return;
    state().database->run(
        statement, ifStillOpen([=](const SqlDatabase::Result& result) { reply(respond(result, statement.text, id)); }));
}

// Opening

void onReady()
{
    state().ready = true;
    state().holdsOldMessages = false;
    SQLite::S_READY.invoke();
}

void makeTables(const Statements& statements, int attempts)
{
    state().database->runTogether(statements, ifStillOpen([=](const SqlDatabase::Result& result) {
        if (result.error.isEmpty())
            onReady();
        else if (attempts > 1)
            makeTables(statements, attempts - 1);
        else
            echo("SQLite", "init", "Can't make the tables: " + result.error, true);
    }));
}

void onTables(const SqlDatabase::Result& result)
{
    Statements statements;
    bool hasRuns = false;
    for (const QJsonValue& table : result.rows) {
        QString name = table["name"].toString();
        hasRuns = hasRuns || name == "runs";
        if (name == "messages" && !table["has_reaction"].toInt())
            statements.push_back({"ALTER TABLE messages ADD COLUMN msg_reaction TEXT"});
        else if (name != "messages" && name != "latests" && name != "runs")
            statements.push_back({"DROP TABLE \"" + name.replace('"', "\"\"") + '"'});
    }
    statements.push_back({"CREATE TABLE IF NOT EXISTS messages (chat_uid TEXT(32), msg_id REAL PRIMARY KEY, "
                          "msg_num REAL, msg_created REAL, msg_text TEXT, user_uid TEXT, user_name TEXT, "
                          "user_avatar TEXT, msg_reaction TEXT)"});
    statements.push_back({"CREATE TABLE IF NOT EXISTS latests (chat_uid TEXT(32), data TEXT, "
                          "UNIQUE (chat_uid) ON CONFLICT REPLACE)"});
    statements.push_back({"CREATE TABLE IF NOT EXISTS runs (chat_uid TEXT(32), msg_id REAL, "
                          "UNIQUE (chat_uid) ON CONFLICT REPLACE)"});
    // Older versions kept the runs among the chats.
    if (!hasRuns) {
        statements.push_back({"INSERT INTO runs SELECT chat_uid, CAST(data AS INTEGER) FROM latests"});
        statements.push_back({"DELETE FROM latests"});
    }
    statements.push_back({"CREATE INDEX IF NOT EXISTS pages ON messages (chat_uid, msg_created, msg_num)"});
    if (state().holdsOldMessages) {
        for (const char* table : {"messages", "latests", "runs"})
            statements.push_back({QStringLiteral("DELETE FROM ") + table});
    }
    makeTables(statements, attemptsToMakeTables);
}

void onOpened(bool open)
{
    if (!open) {
        echo("SQLite", "init", "Can't open DB file", true);
        state().database = nullptr;
        return;
    }
    state().database->run(
        {"SELECT name, (SELECT COUNT(*) FROM pragma_table_info(tables.name) "
         "WHERE name = 'msg_reaction') AS has_reaction "
         "FROM sqlite_master AS tables WHERE type = 'table' AND name NOT LIKE 'sqlite\\_%' ESCAPE '\\'"},
        ifStillOpen(&onTables));
}

void removeLocalCopy(const MessageData& refused) { SQLite::call_removeMessage({}, -refused.mid); }

void onCleared(bool gone)
{
    if (!gone)
        echo("SQLite", "clear", "Can't remove DB file.", true);
    state().clearing = false;
    state().holdsOldMessages = !gone;
    SQLite::S_CLEARED.invoke();
    if (std::exchange(state().initWhenCleared, false))
        SQLite::init();
}

// Writing

double idOf(const QJsonObject& message) { return Convert::toNumber(message["id"]); }

// 0 = none.
double midOf(const QJsonObject& message)
{
    const double mid = Convert::toNumber(message["mid"]);
    return std::isnan(mid) ? 0 : mid;
}

// Always a text: the server sends one, too.
QString reactionOf(const QJsonObject& message)
{
    const QJsonValue reaction = message["reaction"];
    return reaction.isString() ? reaction.toString() : Json::write(reaction);
}

Statement insertion(const QString& verb, const std::vector<QJsonObject>& messages)
{
    Statement statement {verb
        + " INTO messages (chat_uid, msg_id, msg_num, msg_created, msg_text, user_uid, "
          "user_name, user_avatar, msg_reaction) VALUES "};
    const char* separator = "";
    for (const QJsonObject& message : messages) {
        statement.text += separator;
        statement.text += "(?, ?, ?, ?, ?, ?, ?, ?, ?)";
        separator = ", ";
        // An unsent message is stored as it travels, or it would be sent again to the whole chat.
        const QString text = message["address"].toString() + message["text"].toString();
        for (const QJsonValue& value :
            {message["chat_uid"], QJsonValue(idOf(message)), message["num"], message["created"], QJsonValue(text),
                message["user_uid"], message["user_name"], message["user_avatar"], QJsonValue(reactionOf(message))})
            statement.values.append(value);
    }
    return statement;
}

const QString insertOrReplace = "INSERT OR REPLACE";
const QString insertOrIgnore = "INSERT OR IGNORE";

// The copies that the server has confirmed by these messages.
void addRemovalOfCopies(Statements& statements, const std::vector<QJsonObject>& messages)
{
    Statement removal;
    for (const QJsonObject& message : messages) {
        const double mid = midOf(message);
        if (mid == 0)
            continue;
        removal.text += removal.values.isEmpty() ? "?" : ", ?";
        removal.values.append(-mid);
    }
    if (removal.values.isEmpty())
        return;
    removal.text = "DELETE FROM messages WHERE msg_id IN (" + removal.text + ')';
    statements.push_back(removal);
}

// `queries`: the insertions, each of which gets an answer of its own.
void addInsertions(
    Statements& statements, QStringList& queries, const QString& verb, const std::vector<QJsonObject>& messages)
{
    for (auto from = messages.begin(); from != messages.end();) {
        const auto to = from + std::min<std::ptrdiff_t>(rowsPerStatement, messages.end() - from);
        statements.push_back(insertion(verb, {from, to}));
        queries += statements.back().text;
        from = to;
    }
    addRemovalOfCopies(statements, messages);
}

// Reading

// Newest first. `filter`: more conditions.
void select(const SQLite::Reply& reply, const QString& chatUid, const Statement& filter, int count)
{
    // What is unsent has a negative id and belongs to the newest page alone. Its text may begin with an
    // address: "^", the uid of the only member that it is for, and "^".
    Statement statement {"SELECT chat_uid, msg_id AS id, msg_num AS num, msg_reaction AS reaction, "
                         "msg_created AS created, CASE WHEN msg_id < 0 AND msg_text LIKE '^%^%' "
                         "THEN substr(msg_text, instr(substr(msg_text, 2), '^') + 2) ELSE msg_text END AS text, "
                         "user_uid, user_name, user_avatar FROM messages WHERE chat_uid = ?",
        {chatUid}};
    statement.text += filter.text + " ORDER BY msg_created DESC, msg_num DESC LIMIT ?";
    for (const QJsonValue& value : filter.values)
        statement.values.append(value);
    statement.values.append(count);
    run(statement, reply);
}

void sendUnsent(const SQLRespond& unsent)
{
    QMap<QString, QJsonArray> chats;
    for (const QJsonValue& row : unsent.data) {
        const QString chatUid = row["chat_uid"].toString();
        const QString text = row["msg_text"].toString();
        if (!ChatVO::isLocal(chatUid) && !text.startsWith(TextMark::LOCAL))
            chats[chatUid].append(QJsonObject {{"text", text}, {"mid", -row["msg_id"].toDouble()}});
    }
    for (auto chat = chats.cbegin(); chat != chats.cend(); ++chat)
        WSClient::chats.sendAgain(chat.key(), chat.value());
}
}

void SQLite::init()
{
    if (state().clearing) {
        state().initWhenCleared = true;
        return;
    }
    if (state().database)
        return;
    Store::save("sqliteVersion", Config::VERSION_SQL);
    state().database = std::make_shared<SqlDatabase>(Store::storeDirectory() + "/bqt.db");
    state().database->open([database = state().database](bool open) {
        if (state().database == database)
            onOpened(open);
    });
    WSClient::S_DUPLICATED_MESSAGE.add(&removeLocalCopy);
    WSClient::S_REMOVE_MESSAGE.add(&removeLocalCopy);
}

bool SQLite::isReady() { return state().ready; }

void SQLite::clear()
{
    state().initWhenCleared = false;
    if (state().clearing)
        return;
    WSClient::S_DUPLICATED_MESSAGE.remove(&removeLocalCopy);
    WSClient::S_REMOVE_MESSAGE.remove(&removeLocalCopy);
    state().clearing = true;
    state().ready = false;
    auto database = std::exchange(state().database, nullptr);
    if (!database)
        database = std::make_shared<SqlDatabase>(Store::storeDirectory() + "/bqt.db");
    database->erase(&onCleared);
}

void SQLite::call_makeMessage(Reply reply, const QJsonObject& message)
{
    const double id = idOf(message);
    Statements statements;
    if (id >= 0)
        addRemovalOfCopies(statements, {message});
    if (id != 0 && !std::isnan(id))
        statements.push_back(insertion(insertOrReplace, {message}));
    else
        reply = {};
    runTogether(statements, reply);
}

void SQLite::call_makeMessages(const PageReply& reply, const QJsonValue& messages)
{
    if (!messages.isArray())
        return;
    std::vector<QJsonObject> cleaned;
    std::vector<QJsonObject> others;
    bool first = true;
    for (const QJsonValue& value : messages.toArray()) {
        const QJsonObject message = value.toObject();
        if (std::isnan(idOf(message)))
            continue;
        if (message["status"].toString().toLower() == "cleaned")
            cleaned.push_back(message);
        else if (std::exchange(first, false) || !message["text"].toString().isEmpty())
            others.push_back(message);
    }
    if (others.empty())
        reply(nullptr);

    Statements statements;
    QStringList queries;
    addInsertions(statements, queries, insertOrIgnore, cleaned);
    addInsertions(statements, queries, insertOrReplace, others);
    if (!state().ready || statements.empty())
        return;
    state().database->runTogether(statements, ifStillOpen([=](const SqlDatabase::Result& result) {
        for (const QString& query : queries) {
            const SQLRespond one = respond(result, query);
            reply(&one);
        }
    }));
}

void SQLite::call_getMessages(Reply reply, const QString& chatUid, qint64 messageFromID, int messagesCount)
{
    const Statement olderOnly {" AND msg_id >= 0 AND msg_id < ?", {messageFromID}};
    select(reply, chatUid, messageFromID == -1 ? Statement() : olderOnly, messagesCount);
}

void SQLite::call_removeMessage(Reply reply, qint64 id) { run({"DELETE FROM messages WHERE msg_id = ?", {id}}, reply); }

void SQLite::call_updateMessage(Reply reply, qint64 id, const QString& text)
{
    run({"UPDATE messages SET msg_text = ? WHERE msg_id = ?", {text, id}}, reply);
}

void SQLite::updateReaction(const QJsonObject& message)
{
    run({"UPDATE messages SET msg_reaction = ? WHERE msg_id = ?", {reactionOf(message), idOf(message)}});
}

void SQLite::call_updateMessages_chatUid_text(Reply reply, const QJsonArray& messages)
{
    Statements statements;
    for (const QJsonValue& message : messages)
        statements.push_back({"UPDATE messages SET chat_uid = ?, msg_text = ? WHERE msg_id = ?",
            {message["chat_uid"], message["text"], message["id"]}});
    runTogether(statements, reply);
}

void SQLite::updateChatUidInMessages(Reply reply, const QString& oldChatUid, const QString& newChatUid)
{
    run({"UPDATE messages SET chat_uid = ? WHERE chat_uid = ?", {newChatUid, oldChatUid}}, reply);
}

void SQLite::call_limitMessagesInChat(Reply reply, const QString& chatUid, int messagesCount)
{
    // Unsent messages stay, however old they are.
    run({"DELETE FROM messages WHERE chat_uid = ? AND msg_id >= 0 AND msg_id NOT IN (SELECT msg_id FROM "
         "messages "
         "WHERE chat_uid = ? ORDER BY msg_created DESC, msg_num DESC LIMIT ?)",
            {chatUid, chatUid, messagesCount}},
        reply);
}

void SQLite::sendPendingMessages()
{
    run({"SELECT * FROM messages WHERE msg_id < 0 ORDER BY msg_id DESC"}, &sendUnsent);
}

void SQLite::resendMessage(qint64 id) { run({"SELECT * FROM messages WHERE msg_id = ?", {id}}, &sendUnsent); }

void SQLite::saveStartOfRun(const QString& chatUid, qint64 id)
{
    run({"INSERT INTO runs (chat_uid, msg_id) VALUES (?, ?)", {chatUid, id}});
}

void SQLite::beginRunAfterGap(const QJsonObject& message)
{
    const QJsonValue chatUid = message["chat_uid"];
    const double id = idOf(message);
    run({"INSERT INTO runs (chat_uid, msg_id) SELECT ?, ? WHERE "
         "(SELECT msg_num FROM messages WHERE chat_uid = ? AND msg_id > 0 AND msg_id < ? ORDER BY msg_id DESC LIMIT 1) "
         "<> ?",
        {chatUid, id, chatUid, id, Convert::toInt32(message["num"]) - 1}});
}

void SQLite::call_getRun(Reply reply, const QString& chatUid, int messagesCount)
{
    select(reply, chatUid,
        {" AND (msg_id < 0 OR msg_id >= IFNULL((SELECT msg_id FROM runs WHERE chat_uid = ?), 0))", {chatUid}},
        messagesCount);
}

void SQLite::call_saveChatItem(const QString& chatUid, const QString& data)
{
    // It holds the chat's key.
    if (const QString sealed = Store::seal(data); !sealed.isNull())
        run({"INSERT INTO latests (chat_uid, data) VALUES (?, ?)", {chatUid, sealed}});
}

void SQLite::call_getLatest(Reply reply)
{
    run({"SELECT * FROM latests LIMIT 200"}, [reply](SQLRespond latest) {
        for (QJsonValueRef row : latest.data) {
            QJsonObject chat = row.toObject();
            chat["data"] = Store::open(chat["data"].toString());
            row = chat;
        }
        reply(latest);
    });
}
