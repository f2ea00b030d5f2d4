#pragma once

#include <QString>

// What can be set for one chat, on this device or for all its members.
class ChatSettings {
public:
    static void init();
    // The server has given the chat another uid.
    static void move(const QString& oldUID, const QString& newUID);
};
