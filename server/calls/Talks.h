#pragma once

#include <QJsonObject>
#include <QSet>
#include <QString>
#include <memory>
#include <vector>

struct Bank;
class Talk;

// The calls of all who live on the server.
class Talks {
public:
    explicit Talks(Bank& bank);
    ~Talks();

    // An app says something to one of them.
    void hear(const QString& user, const QString& person, const QJsonObject& payload);
    // One of them calls.
    void call(const QString& person, const QString& user, bool video);
    // The staff call to see who the user is. Document: "docid" or "docpass".
    void identify(const QString& user, int entryPoint, const QString& document);

    Talk* last() const; // null = nobody talks
    void end(const Talk* talk);

    bool plainMicrophones = false; // those of the people who live here do not cancel the echo

private:
    Bank& m_bank;
    QSet<QString> m_ended {};
    std::vector<std::unique_ptr<Talk>> m_talks {};
    int m_identifications = 0;

    Talk& begin(const QString& person, const QString& user, const QString& id, bool video);
};
