#pragma once

// What a tap zone of a row stands for. Rows of cells name theirs by the cell's index.
class HitZoneType {
public:
    // Chat messages
    static constexpr const char* AVATAR = "av";
    static constexpr const char* BALLOON = "bl";
    static constexpr const char* FILE = "cf";
    static constexpr const char* CANCEL = "cancel";
    static constexpr const char* RESEND = "resend";
    static constexpr const char* SAVE = "save";
    static constexpr const char* PLAY_SOUND = "playSound";
    static constexpr const char* SWITCH_SOUND_SPEAKER = "switchSoundSpeaker";
    static constexpr const char* INVOICE_ACCEPT = "invoiceAccept";
    static constexpr const char* INVOICE_REJECT = "invoiceReject";
    static constexpr const char* INVOICE_CANCELLED = "invoiceCancelled";
    static constexpr const char* INVOICE_RETRY = "invoiceRetry";
    static constexpr const char* SHOW_GIFT_INFO = "showGiftInfo";
    static constexpr const char* OPEN_NEWS = "openNews";
    static constexpr const char* SYSTEM_MESSAGE_INDEX_ = "systemMessageIndex"; // the button's number follows
    static constexpr const char* BOT_MENU_ACTION = "botMenuAction";
    static constexpr const char* ADD_REACTION_LIKE = "addReactionLike";
    static constexpr const char* REMOVE_REACTION_LIKE = "removeReactionLike";
    static constexpr const char* SHOW_REACTIONS = "showReactions";

    // Questions
    static constexpr const char* TYPE_INFO = "typeInfo";
    static constexpr const char* TIPS_INFO = "tipsInfo";
    static constexpr const char* SECRET_INFO = "secretInfo";
    static constexpr const char* LANGS_INFO = "langsInfo";
    static constexpr const char* TIPS = "tips";
    static constexpr const char* QUESTION_INFO = "questionInfo";

    // People, chats and calls
    static constexpr const char* CALL = "call";
    static constexpr const char* INVITE_BUTTON = "ib";
    static constexpr const char* CALL_USER = "cu"; // or write to him
    static constexpr const char* DELETE = "delete";
    static constexpr const char* MODERATOR = "moderator";
    static constexpr const char* MODERATOR_REMOVE = "moderatorRemove";
    static constexpr const char* KICK = "kick";
    static constexpr const char* BAN = "ban";
    static constexpr const char* UNBAN = "unban";

    static constexpr const char* CVV = "cvv";
};
