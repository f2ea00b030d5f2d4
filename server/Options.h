#pragma once

#include <QJsonObject>
#include <QString>

// How an app proves to a payments server that it is one.
struct PayKeys {
    QString clientId {}, clientSecret {};
};

// What the command line and the settings file decide.
struct Options {
    QString data {}; // folder of certificate, world and files; empty keeps nothing
    QString code {}; // fixed login code; empty draws one for each request
    quint16 port = 8443;
    bool plain = false;
    QString purpose {}; // of the certificate
    int chats = 32;
    int messages = 300;
    int operations = 47;
    int heartbeat = 10'000; // milliseconds between two pings of the web socket

    QString base62 = "y52F4ZBOw6UrRMSaPWiCh9lzqGuVL1e8xkdocEtJ3vjXDAHgfKmnNI0TspYbQ7";
    QString relayKey = "417";
    QString notebookUID = "u0001";
    PayKeys swissKeys {"4e1b7c02d95f4a83b6607f2ad1c8e935", "a07d53be12f84c96987ce4106b3fd25a"};
    PayKeys europeKeys {"c92f60a4e7184d3b85f1093bd67ea21c", "1d84f3c6b05e4972ae9b7c20e5f6138d"};
    QString questionKey = "100200300queans"; // enciphers the texts of questions
    QStringList admins {}; // may ban people and lower their rating
    QString tokenWord = "Vq7nK2xR9d"; // enciphers the token by which an app signs in to the payments
    QString cardCreditMark = "Payment operation"; // begins the comment of a card's credit that names its operation

    void take(const QJsonObject& settings);
    static const QStringList& referralCodes(); // that belong to nobody
};
