#pragma once

#include "support/MainScreens.h"
#include "support/ServerTest.h"
#include "sys/chatManager/ChatManager.h"

#include <QJsonArray>

// The engine of a signed-in user, against the real server.
class EngineTest : public ServerTest {
protected:
    explicit EngineTest(const QStringList& serverArguments = {});

    void signIn(const QString& phone = "41791234567");
    void loadList();
    void lookAt(const ScreenClass& screen);
    void startAnew(); // the next run, with what this one has stored
    // The user's chat with the partner, on the screen.
    ChatManager::Chat open(const QString& userUID = "u2000");
    // The user leaves his chat with the partner, which the server still knows. Gives its uid.
    QString leaveChatWith(const QString& userUID);
    // What the server has of the chat, oldest first: {id, mid, author, to, text}.
    QJsonArray messagesAtServer(const QString& chatUID);
    QStringList textsAtServer(const QString& chatUID, int count);
    // Whether the next run would find records under the store's key.
    bool hasKept(const char* storeKey);
    int callsOf(const QString& method) { return server.callsOf(method); }

    // The newest loaded texts, oldest first.
    static QStringList shown(const ChatVO& chat, int count);

    MainScreens screens {stage()};
};
