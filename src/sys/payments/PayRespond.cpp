/*
 * Sorts error codes into what they mean for the request: a need that can be met, an account closed
 * to the user, or a plain error.
 */
#include "sys/payments/PayRespond.h"

#include "sys/payments/PayLoader.h"

void PayRespond::dispose()
{
    PayLoader::dispose(loader);
    *this = {};
}

bool PayRespond::hasAuthorizationError() const
{
    return errorCode == ERROR_CODE_SESSION_INVALID || errorCode == ERROR_NEED_PASSWORD || isClosedToUser();
}

bool PayRespond::isClosedToUser() const
{
    return errorCode == ERROR_NEED_PASSWORD_CHANGE || errorCode == ERROR_CODE_ACCOUNT_IS_BLOCKED
        || errorCode == ERROR_NOT_APPROVED_ACCOUNT;
}

PayNeeds PayRespond::needs() const
{
    const QString& url = savedRequestData.url;
    switch (errorCode) {
    case ERROR_CODE_SESSION_INVALID:
        return PayNeeds::Login;
    case ERROR_NEED_PASSWORD:
        return PayNeeds::Password;
    case ERROR_ONE_CLICK_AMOUNT:
    case ERROR_ONE_CLICK_DAILY:
        // The address must end this way, so "money/send/commission" yields Nothing.
        return url.endsWith("money/send") || url.endsWith("money/merchant") ? PayNeeds::Password : PayNeeds::Nothing;
    case ERROR_TRIAL_LIMIT_REACHED:
        return PayNeeds::Questionnaire;
    default:
        return PayNeeds::Nothing;
    }
}

bool PayRespond::isRefusal() const
{
    if (!error)
        return false;
    // Refused for Password after a repeat for Password, this is false; refused for Login after
    // that same repeat, it is true.
    return isClosedToUser() || (needs() != PayNeeds::Nothing && needs() != savedRequestData.repeatedAfter);
}
