#pragma once

#include <QJsonObject>

#include <initializer_list>

// What another user's app sends through the server, which vouches for nothing but the sender. Who may send what stands
// in the table of the .cpp: listeners get no packet of anybody else.
class IncomingRelays {
public:
    static void handle(const QJsonObject& packet);

    // A field counts when it is neither absent, null nor "".
    static bool hasAll(const QJsonObject& data, std::initializer_list<const char*> names);
};
