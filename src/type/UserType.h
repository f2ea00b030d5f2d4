/*
 * Holds the kinds of user as lower-case texts to compare with.
 */
#pragma once

class UserType {
public:
    static constexpr const char* SHADOW = "shadow";
    static constexpr const char* USER = "user";
    static constexpr const char* BOT = "bot";
};
