#pragma once

#include "platform/Callback.h"

#include <QJsonArray>
#include <QString>

#include <memory>
#include <vector>

// An SQLite file. Statements run beside the app's thread, one at a time in the order given; each result comes
// between frames, before the next statement starts.
//
//     database.run({"SELECT name FROM users WHERE id = ?", {id}}, [](const SqlDatabase::Result& result) { ...
//     });
class SqlDatabase {
public:
    struct Statement {
        QString text {};
        QJsonArray values {}; // for each "?"
    };
    struct Result {
        QString error {}; // the kind of error, and its details; "" = none
        QJsonArray rows {}; // an object of its columns each
    };
    using Reply = Answer<Result>;

    explicit SqlDatabase(const QString& path);
    // What still waits runs to its end, then the file is closed.
    ~SqlDatabase();

    // True when the file is open; it is made when missing.
    void open(Answer<bool> answer);
    void run(const Statement& statement, Reply reply = {});
    // Either all of them count or none.
    void runTogether(const std::vector<Statement>& statements, Reply reply = {});
    // Drops what still waits, closes the file and deletes it. True when it is gone.
    void erase(Answer<bool> answer);

private:
    struct Connection;
    std::shared_ptr<Connection> m_connection;
};
