#pragma once

#include <QString>

// A chat's settings on this device; stored as an object with the fields' names.
class ChatSettingsModel {
public:
    static constexpr const char* CHAT_ID_FIELD = "chatId";
    static constexpr const char* BACKGROUND_ID_FIELD = "chatBackId";

    QString chatId {};
    QString chatBackId {}; // a built-in background; null = the usual one
};
