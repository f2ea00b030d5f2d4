/*
 * Lays the values of a JSON settings object over the defaults, and holds the fixed referral codes.
 */
#include "Options.h"

const QStringList& Options::referralCodes()
{
    static const QStringList codes {"ABCDEF", "GHJKLM"};
    return codes;
}

void Options::take(const QJsonObject& settings)
{
    // The present value is the fallback, so a key that is absent or holds no string leaves its
    // field as it was.
    base62 = settings["BASE62"].toString(base62);
    relayKey = settings["RELAY_KEY"].toString(relayKey);
    notebookUID = settings["NOTEBOOK_USER_UID"].toString(notebookUID);
    swissKeys.clientId = settings["SWISS_PAY_CLIENT_ID"].toString(swissKeys.clientId);
    swissKeys.clientSecret = settings["SWISS_PAY_CLIENT_SECRET"].toString(swissKeys.clientSecret);
    europeKeys.clientId = settings["EUROPE_PAY_CLIENT_ID"].toString(europeKeys.clientId);
    europeKeys.clientSecret = settings["EUROPE_PAY_CLIENT_SECRET"].toString(europeKeys.clientSecret);
    questionKey = settings["MESSAGE_KEY"].toString(questionKey);
    // Adds to the list, so admins named before stay; "a,,b" gives two names.
    admins += settings["ADMIN_UIDS"].toString().split(',', Qt::SkipEmptyParts);
    tokenWord = settings["PAY_TOKEN_WORD"].toString(tokenWord);
    cardCreditMark = settings["CARD_CREDIT_MARK"].toString(cardCreditMark);
}
