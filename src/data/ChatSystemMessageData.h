#pragma once

#include "data/ButtonActionData.h"

#include <vector>

// A notice that the chat screen puts into a chat; it is never sent or stored.
class ChatSystemMessageData : public Object {
public:
    static constexpr const char* NOT_IN_CONTACTS = "notInContacts"; // offers to add the partner
    static constexpr const char* YOU_BANNED = "youBanned";
    static constexpr const char* YOU_BLOCKED = "youBlocked";
    static constexpr const char* NOT_LOADED = "notLoaded"; // the server can't be reached

    QString type {};
    QString title {};
    QString message {};
    double backAlpha = 1;
    std::vector<std::shared_ptr<ButtonActionData>> buttons {};

    void addButton(const std::shared_ptr<ButtonActionData>& button)
    {
        if (!m_disposed)
            buttons.push_back(button);
    }

    void dispose()
    {
        m_disposed = true;
        title = message = QString();
        for (const auto& button : std::exchange(buttons, {}))
            button->dispose();
    }

private:
    bool m_disposed = false;
};
