#pragma once

#include "support/LocalServer.h"
#include "support/StageTest.h"

// Beside the real server, at which users sign in.
class ServerTest : public StageTest {
protected:
    explicit ServerTest(const QStringList& serverArguments = {})
        : server(serverArguments)
    {
    }

    // Asks for a code and sends it; what follows is the caller's to wait for.
    void sendCode(const QString& phone = "41791234567");
    // The replies that the server was told to hold back arrive.
    void releaseReplies();

    LocalServer server;
};
