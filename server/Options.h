#pragma once

#include <QJsonObject>
#include <QString>

// What the command line and the settings file decide.
struct Options {
    QString data {}; // folder of certificate, world and files; empty keeps nothing
    QString code {}; // fixed login code; empty draws one for each request
    quint16 port = 8443;
    bool plain = false;
    int chats = 32;
    int messages = 300;

    QString base62 = "y52F4ZBOw6UrRMSaPWiCh9lzqGuVL1e8xkdocEtJ3vjXDAHgfKmnNI0TspYbQ7";
    QString relayKey = "417";
    QString notebookUID = "u0001";

    void take(const QJsonObject& settings);
};
