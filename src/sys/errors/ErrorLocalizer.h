#pragma once

#include <QString>

// Turns the failure text of a server into one for the user. It begins with a code of seven characters,
// "auth.02", followed by a blank and the server's own words.
class ErrorLocalizer {
public:
    // Where an error arose; the login screens pass "AUTH".
    static constexpr const char* FIND_USER_TARGET = "findUser";
    static constexpr const char* ENTER_PROMOCODE_TARGET = "enterPromocodeTarget";

    // What this app has to say of a damaged reply has none, and is not for the user.
    static bool hasCode(const QString& error);
    static QString getText(const QString& error, const QString& target = {});
    static QString serversWords(const QString& error); // what stands behind the code
    static QString withCode(const QString& error); // "Server Error: ", the code and the words
};
