#include "sys/payments/PayRespond.h"

bool PayRespond::hasAuthorizationError() const
{
    return errorCode == ERROR_CODE_SESSION_INVALID || errorCode == ERROR_NEED_PASSWORD
        || errorCode == ERROR_NEED_PASSWORD_CHANGE || errorCode == ERROR_CODE_ACCOUNT_IS_BLOCKED
        || errorCode == ERROR_NOT_APPROVED_ACCOUNT;
}

bool PayRespond::isOverOneClickLimit() const
{
    const QString& url = savedRequestData.url;
    return (errorCode == ERROR_ONE_CLICK_AMOUNT || errorCode == ERROR_ONE_CLICK_DAILY)
        && (url.endsWith("money/send") || url.endsWith("money/merchant"));
}

bool PayRespond::isRefusal() const
{
    return error && (hasAuthorizationError() || hasTrialVersionError() || isOverOneClickLimit());
}
