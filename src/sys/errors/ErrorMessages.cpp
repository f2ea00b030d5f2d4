/*
 * Picks the text shown to the user for a raw error string: special cases first, then a table of
 * codes, then a general text.
 */
#include "sys/errors/ErrorMessages.h"

#include "langs/Lang.h"
#include "sys/php/PHP.h"

namespace {
struct Message {
    const char* code;
    LangText text;
};
constexpr Message messages[] = {
    {ErrorMessages::PHP_IRC_NO_USER, Lang::errorUserNotFound},
    {ErrorMessages::PHP_IRC_NO_CHAT, Lang::errorChannelNotFound},
    {ErrorMessages::PHP_IRC_NO_ACCESS, Lang::errorYouHaveNoAccess},
    {ErrorMessages::PHP_IRC_MAX_CHANNELS, Lang::maxChannels},
    {ErrorMessages::PHP_IRC_NO_PAYMENTS_ACCOUNT, Lang::needPaymentsToCreateChannel},
};
}

QString ErrorMessages::getLocal(const QString& error)
{
    if (error.isEmpty())
        return {};
    if (error == PHP::NETWORK_ERROR)
        return Lang::alertProvideInternetConnection;
    if (error.contains("SERVER ERROR"))
        return Lang::serverError + error;
    // Codes match as prefixes, so "irc..03 any detail" gives errorUserNotFound. Text with SERVER
    // ERROR in it never gets this far.
    for (const Message& message : messages)
        if (error.startsWith(QLatin1String(message.code)))
            return message.text;
    return Lang::somethingWentWrong;
}
