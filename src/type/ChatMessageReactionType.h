#pragma once

// Only LIKE is sent and shown.
class ChatMessageReactionType {
public:
    static constexpr const char* LIKE = "like";
    static constexpr const char* DISLIKE = "dislike";
    static constexpr const char* HEART = "heart";
    static constexpr const char* SMILE = "smile";
    static constexpr const char* WOW = "wow";
    static constexpr const char* ANGRY = "angry";
    static constexpr const char* PLUS_ONE = "+1";
    static constexpr const char* MINUS_ONE = "-1";
};
