#pragma once

#include <QString>

#include <optional>

// The console of the bank on this machine. ./run keeps it, a named pipe, beside the folder of the app's settings, and
// the answers in the bank's log.
class BankConsole {
public:
    explicit BankConsole(const QString& settingsFile);

    // False when nobody listens.
    bool order(const QString& line);
    // The first line that has come since the order.
    std::optional<QString> answer() const;

private:
    QString m_folder;
    qint64 m_logSize = 0;
};
