#pragma once

// Why the server refused a message.
class ErrorCode {
public:
    static constexpr const char* YOU_BLOCKED_IN_CHAT = "youBlockedInChat";
    static constexpr const char* NO_RIGHTS_SEND_IN_CHANNEL = "noRightsSendInChannel";
    static constexpr const char* NO_FREE_SLOTS_IN_QUESTION = "noFreeSlotsInQuestion";
    static constexpr const char* QUESTION_CLOSED = "questionClosed";
    static constexpr const char* NO_RIGHTS_SEND_IN_CHANNEL_BLOCKED = "noRightsSendInChannelBlocked";
    static constexpr const char* YOU_BANNED = "youBanned";
};
