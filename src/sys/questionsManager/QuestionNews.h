#pragma once

#include <QJsonObject>

class ChatVO;

// What the apps of all users tell each other about questions, in a group that the server runs for them.
class QuestionNews {
public:
    static void follow(bool on);
    static void onConnected(); // while following: the new connection is in no group

    static void onAnswer(const ChatVO& chat, bool isFromHere); // see ChatNeighbours

    // With `signedByApp` this device doesn't listen to it.
    static void tell(const char* news, const QString& questionUID, QJsonObject data, bool signedByApp);
    static void tellNew(const QString& questionUID, const QString& categories = {});
    static void tellFreePlace(const QString& questionUID, const QString& chatUID); // one more may answer
};
