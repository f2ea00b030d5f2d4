#pragma once

#include <QString>

// Turns the failure of a channel's request into words for the user.
class ErrorMessages {
public:
    static constexpr const char* PHP_IRC_MAX_CHANNELS = "irc..10";
    static constexpr const char* PHP_IRC_NO_PAYMENTS_ACCOUNT = "irc..09";
    static constexpr const char* PHP_IRC_NO_USER = "irc..03";
    static constexpr const char* PHP_IRC_NO_CHAT = "irc..02";
    static constexpr const char* PHP_IRC_NO_ACCESS = "irc..04";

    static QString getLocal(const QString& error); // null for no error
};
