#pragma once

#include <QJsonObject>
#include <QStringList>

// What one side of a call has said and the other must hear, in its order, though either may lose its connection
// meanwhile.
class CallWords {
public:
    struct Word {
        QString call {};
        QStringList users {};
        QString method {};
        QJsonObject data {};
    };

    static void init();
    static void say(const Word& word);
    static void repeat(const QString& call, const QString& user); // who has missed something
    static bool haveArrived(); // at the server
    static void endCall(); // only its end remains to be said
};
