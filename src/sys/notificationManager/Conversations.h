#pragma once

#include <QString>

#include <optional>

// What notifications ask of the chats and calls. Their managers fill it when they start.
class Conversations {
public:
    struct Chat {
        QString title {};
        bool isGroup = false;
        bool isCompany = false;
        bool pushAllowed = true;
    };
    static inline std::optional<Chat> (*find)(const QString& chatUID)
        = [](const QString&) { return std::optional<Chat>(); };
    static inline QString (*currentChatUID)() = [] { return QString(); };
    static inline void (*reloadCurrentChat)() = [] {};

    // The list of chats has come from the server. When it does, PushNotificationsNative::onChatList() wants to know.
    static inline bool (*isListLoaded)() = [] { return false; };
    static inline void (*loadList)() = [] {};

    static inline bool (*isCallOnScreen)() = [] { return false; };
};
