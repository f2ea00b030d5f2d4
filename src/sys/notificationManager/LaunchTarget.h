#pragma once

#include <QJsonObject>

// What a link or a notification has opened the app for, until it is acted on.
class LaunchTarget {
public:
    static void set(const QJsonObject& target);
    static bool setLink(const QString& link); // false when it leads nowhere
    static void forget();
    static QString chatUID(); // "" when it is no chat

    // Takes a dialog out of the way. False while no screen can be opened.
    static bool makeWay();
    // True when it has led to a screen. What can't be reached yet waits for the next call.
    static bool follow();
};
