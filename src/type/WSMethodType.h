/*
 * Gathers the method names of the socket protocol as compile-time C strings, so that the code that
 * writes a packet and the code that recognises one share a spelling. The values are what the other
 * side sees: a constant can be renamed freely, but a changed value no longer matches. Camel case
 * and underscores are mixed, and some values use other words than their constants, so a value
 * cannot be worked out from the constant's name.
 */
#pragma once

// The names of packets and relays that the app both sends and takes, or that several files write.
class WSMethodType {
public:
    // Connection and users
    static constexpr const char* AUTH = "auth";
    static constexpr const char* MY_STATUS = "myStatus";
    static constexpr const char* USERS_ONLINE = "usersOnline";
    static constexpr const char* PUSH_ALLOW = "pushAllow";
    static constexpr const char* BLACK_HOLE = "blackHole"; // carries a relay

    // Messages
    static constexpr const char* CHAT_MESSAGE_ADD = "msgAdd";
    static constexpr const char* CHAT_MESSAGE_CHANGE = "msgChange";
    static constexpr const char* CHAT_MESSAGE_REMOVE = "msgRemove";
    static constexpr const char* CHAT_MESSAGE_REACTION = "msgReaction";

    // Members of a chat
    static constexpr const char* CHAT_USER_ENTER = "chatUserEnter";
    static constexpr const char* CHAT_USER_EXIT = "chatUserExit";
    static constexpr const char* CHAT_USER_ADD = "chatUserAdd";
    static constexpr const char* CHAT_USER_REMOVE = "chatUserRemove";
    // This pair has values without "chat", unlike the member changes above.
    static constexpr const char* PAID_BAN_BANNED = "paidBan";
    static constexpr const char* PAID_BAN_UNBANNED = "paidUnban";

    // Channels: a request and the server's answer have two names.
    static constexpr const char* CHAT_USER_KICK = "chatUserKick";
    // The answer comes as "userKick", not as the "chatUserKick" that was sent, so a handler
    // registered under the request's name would not see it.
    static constexpr const char* CHAT_USER_KICK_RESPONSE = "userKick";
    static constexpr const char* CHAT_USER_BAN = "chatUserBan";
    static constexpr const char* CHAT_USER_BAN_RESPONSE = "userBan";
    static constexpr const char* CHAT_USER_UNBAN = "chatUserUnban";
    static constexpr const char* CHAT_USER_UNBAN_RESPONSE = "userUnban";
    static constexpr const char* CHAT_MODE_SET = "chatSetMode";
    // Answers CHAT_MODE_SET, although the constant's name turns the words round.
    static constexpr const char* CHAT_CHANGE_MODE_RESPONSE = "setMode";
    static constexpr const char* CHAT_MODERATOR_SET = "chatSetModerator";
    // Here the answer keeps "chat" and loses "Set", unlike the kick and ban pairs, where "chat"
    // goes.
    static constexpr const char* CHAT_MODERATOR_SET_RESPONSE = "chatModerator";

    // Company entry points
    static constexpr const char* ENTRY_POINT_START = "entryPointStart";
    static constexpr const char* ENTRY_POINT_FORWARD = "entryPointForward";
    static constexpr const char* ENTRY_POINT_ACCEPT = "entryPointAccept";
    static constexpr const char* ENTRY_POINT_CANCEL = "entryPointCancel";
    // The value begins with "get", which the constant leaves out; the next one is built the same
    // way.
    static constexpr const char* ENTRY_POINT_NOTIFICATIONS = "getEntryPointNotifications";
    static constexpr const char* COMPANY_ONLINE_USERS = "getCompanyOnlineUsers";

    // Relays
    static constexpr const char* CHAT_TITLE_CHANGE = "topicChange";
    static constexpr const char* CHAT_AVATAR_CHANGE = "avatarChange";
    static constexpr const char* CHAT_USER_WRITING = "userWriting";
    static constexpr const char* BH_METHOD_CHANNEL_MODERATOR_ADDED = "ch_mod_add";
    static constexpr const char* BH_METHOD_CHANNEL_YOU_MODERATOR = "ch_you_mod";
    static constexpr const char* BH_METHOD_CHANNEL_MODERATOR_REMOVED = "ch_mod_rem";
    static constexpr const char* BH_METHOD_CHANNEL_YOU_NOT_MODERATOR = "ch_you_not_mod";
    // In this value and the next two, "ch" stands at both ends: first for the channel, last for
    // changed, as the constants spell out.
    static constexpr const char* BH_METHOD_CHANNEL_BACKGROUND_CHANGED = "ch_back_ch";
    static constexpr const char* BH_METHOD_CHANNEL_AVATAR_CHANGED = "ch_ava_ch";
    // Not the same as "topicChange" above: code that follows the titles of both chats and channels
    // has to know both names.
    static constexpr const char* BH_METHOD_CHANNEL_TITLE_CHANGED = "ch_title_ch";
    static constexpr const char* CHANNEL_CREATED = "channelCreated";
    static constexpr const char* CHANNEL_CLOSED = "channelClosed";
    static constexpr const char* ADD_TO_COMPANY_CHAT = "addToCompanyChat";
    static constexpr const char* SET_PHASE = "set_phase";
    static constexpr const char* QUESTION_CREATED = "questionCreated";
    static constexpr const char* QUESTION_UPDATED = "questionUpdated";
    static constexpr const char* QUESTION_CLOSED = "questionClosed";
    static constexpr const char* PUZZLE_PAID = "puzzlePaid";
    // Has no underscore, so a test for the prefix "call_" finds the names below but not this one.
    static constexpr const char* CALL_SIGNALING = "callSignaling";
    static constexpr const char* CALL_PLACED = "call_placed";
    static constexpr const char* CALL_RECEIVED = "call_received";
    static constexpr const char* CALL_ACCEPT = "call_accept";
    static constexpr const char* CALL_REJECT = "call_reject";
    static constexpr const char* CALL_CANCEL = "call_cancel";
    static constexpr const char* CALL_BUSY = "call_busy";
    static constexpr const char* CALL_PING = "call_ping";
    // This name and the next two mix the styles: an underscore after "call", then camel case.
    static constexpr const char* CALL_CHANGE_MODE = "call_changeMode";
    static constexpr const char* CALL_CHANGE_QUALITY = "call_changeQuality";
    static constexpr const char* CALL_BROADCAST_MODE = "call_broadcastMode";
    // The value shortens the constant's RECOGNITION_STATE to "rstate".
    static constexpr const char* CALL_RECOGNITION_STATE = "call_rstate";
};
