#pragma once

// The menu of a message that is held.
class ChatItemContextMenuItemType {
public:
    static constexpr const char* COPY = "copy";
    static constexpr const char* EDIT = "edit";
    static constexpr const char* REMOVE = "remove";
    static constexpr const char* FORWARD = "forward";
    static constexpr const char* RESEND = "resend";
    static constexpr const char* SEND_GIFT = "sendGift";
};
