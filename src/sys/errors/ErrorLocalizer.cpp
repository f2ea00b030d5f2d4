/*
 * Chooses the text a user sees for a server's failure. getText() first sorts out failures that
 * carry no code, then looks up the first seven characters in up to three tables: the login codes,
 * the texts for a user search if that is the target, and the general ones. A code found in none of
 * them falls back on the server's own words. hasCode() guards each way in, so texts without a code
 * end in a general message and not in a wrong cut of the string.
 */
#include "sys/errors/ErrorLocalizer.h"

#include "langs/Lang.h"

namespace {
// Four letters, a dot and two digits, as in "auth.02". Shorter names are filled up with dots,
// "sms..04" or "ban..01", and five-letter ones drop the dot, "block01", so the length is the same
// throughout the tables.
constexpr int codeLength = 7;

constexpr const char* ERROR_NEED_AUTHORIZATION = "prfl.01";
// This code and the next stand in two tables: the general text applies unless the target is the
// user search, which has its own wording.
constexpr const char* ERROR_NO_USER = "prfl.02";
constexpr const char* ERROR_BAD_DATA = "prfl.03";
// From here on the codes belong to loginTexts and are not repeated in the general table.
constexpr const char* WRONG_CODE = "auth.02";
constexpr const char* WRONG_PHONE_NUMBER = "auth.08";
constexpr const char* REPEATED_REQUEST_SMS = "sms..04";
constexpr const char* CALLS_LIMIT = "sms..11";

// Holds the LangText and not a finished string, so the tables can be constexpr and the wording is
// fetched when an entry is returned.
struct CodeText {
    const char* code;
    LangText text;
};

constexpr CodeText texts[] = {
    {ERROR_NEED_AUTHORIZATION, Lang::notAuthorized},
    {ERROR_NO_USER, Lang::unknownUser},
    {ERROR_BAD_DATA, Lang::invalidInputData},
    {"auth.01", Lang::noCreateCode},
    {"auth.03", Lang::codeExpired},
    {"auth.04", Lang::noAddOrbifynUser},
    {"auth.05", Lang::orbifynResponseIsInvalid},
    {"auth.06", Lang::orbifynFormatWasChanged},
    {"auth.07", Lang::orbifynAuthError},
    {"auth.09", Lang::noUserCheckKey},
    {"auth.10", Lang::ldapAuthError},
    {"auth.11", Lang::mustBeLoggedIn},
    {"auth.12", Lang::wrongTraderApi},
    {"auth.13", Lang::wrongTraderHash},
    {"auth.14", Lang::wrongTraderTokenResponse},
    {"auth.15", Lang::wrongTraderToken},
    {"auth.16", Lang::ldapWrongRespond},
    {"auth.17", Lang::wrongNetwork},
    {"auth.18", Lang::noExternalIpsInConfig},
    {"auth.19", Lang::unauthorizedAccess},
    {"auth.21", Lang::userAlreadyExistsUID},
    {"auth.22", Lang::wrongPayerHash},
    {"auth.23", Lang::wrongPayerTokenResponse},
    {"auth.24", Lang::wrongPayerToken},
    {"ban..01", Lang::noChatUidProvided},
    {"ban..02", Lang::noChat},
    {"ban..03", Lang::noUser},
    {"ban..04", Lang::noAccess},
    {"ban..05", Lang::usersToMatch},
    {"ban..06", Lang::userNotExists},
    {"ban..07", Lang::userOrIPAlreadyBanned},
    {"block01", Lang::noUser},
    {"block02", Lang::noAccess},
    {"block03", Lang::noSecurityKey},
    {"block04", Lang::userAlreadyBlocked},
    {"call.01", Lang::unauthorizedAccess},
    {"call.02", Lang::wrongInputParameters},
    {"call.03", Lang::noUser},
    {"call.04", Lang::noCallRecord},
    {"call.05", Lang::duplicateIDforOtherUsers},
    {"cfg..02", Lang::noDirectoryToStore},
    {"chat.01", Lang::noChatUidProvided},
    {"chat.02", Lang::noChat},
    {"chat.03", Lang::noUser},
    {"chat.04", Lang::noAccess},
    {"chat.05", Lang::usersToMatch},
    {"chat.06", Lang::userNotExists},
    {"chat.07", Lang::userNotInChat},
    {"chat.08", Lang::noUsersToAdd},
    {"chat.09", Lang::noRemoveOwnerFromChat},
    {"chat.10", Lang::noLeavePrivateChat},
    {"chat.11", Lang::noGetCompanySecurityKey},
    {"chat.12", Lang::noUserUidProvied},
    {"chat.13", Lang::noDirectCall},
    {"chat.14", Lang::wrongChatType},
    {"chat.15", Lang::onlyOwnerCanRemoveUsers},
    {"chat.16", Lang::invalidBase64Data},
    {"chat.17", Lang::canNotFindWritePath},
    {"chat.18", Lang::noChangeAvatar},
    {"chat.19", Lang::databaseError},
    {"chat.20", Lang::userWasBannedInChatRoom},
    {"chatd00", Lang::someDatabaseError},
    {"chatd01", Lang::accessDenied},
    {"chatd02", Lang::needToByAuthorized},
    {"chatd03", Lang::badInputParameters},
    {"cmp..01", Lang::youHaveNoCompany},
    {"cmp..02", Lang::noCompanyFound},
    {"cmp..03", Lang::companyMemberNoCreate},
    {"cmp..04", Lang::noStartChatWithAnonym},
    {"cmp..05", Lang::wrongEntryPoint},
    {"cmp..06", Lang::noCompanySecurityKey},
    {"cmp..07", Lang::wrongCompanySecurityKey},
    {"cmp..08", Lang::accessDenied},
    {"cmp..09", Lang::wrongSupporterUID},
    {"cmp..10", Lang::databaseError},
    {"com..01", Lang::wrongData},
    {"com..02", Lang::noUser},
    {"com..03", Lang::mySQLError},
    {"com..04", Lang::notAllowed},
    {"com..05", Lang::unknownUser},
    {"cont.01", Lang::unauthorizedAccess},
    {"cont.02", Lang::wrongOrbifynRespond},
    {"cont.03", Lang::noOrbifynUser},
    {"core.01", Lang::noUserCheckKey},
    {"core.02", Lang::authKeyExpired},
    {"core.03", Lang::noSecurityKey},
    {"core.04", Lang::authKeyIsCompromised},
    {"core.05", Lang::cDATADamaged},
    {"core.06", Lang::noMethod},
    {"core.07", Lang::invalidUTF8Symbols},
    {"core.08", Lang::youAreBanned},
    {"core.09", Lang::youAreBanned},
    {"core.10", Lang::databaseError},
    {"geo..00", Lang::someDatabaseError},
    {"geo..01", Lang::accessDenied},
    {"file.01", Lang::userUnknown},
    {"file.02", Lang::wrongFileInputData},
    {"file.03", Lang::badInputParameters},
    {"file.04", Lang::needAuthorization},
    {"file.05", Lang::wrongUserParamsInStorage},
    {"file.07", Lang::accessDenied},
    {"file.08", Lang::dbErrorDueGuestCreation},
    {"file.09", Lang::noThumbInStorage},
    {"file.11", Lang::storageError},
    {"file.12", Lang::chunkNotUploaded},
    {"hist.01", Lang::needAuthorization},
    {"hist.02", Lang::noCompanyUser},
    {"hist.03", Lang::wrongCompanyMember},
    {"hist.04", Lang::noChatFound},
    {"hist.05", Lang::maxPeriodSearchExceeded},
    {"hist.06", Lang::noGivenCriteria},
    {"prfl.07", Lang::orbifynGalleryFail},
    {"rms..01", Lang::invalidInputData},
    {"rms..02", Lang::wrongUsername},
    {"rms..03", Lang::RMSError},
    {"sms..01", Lang::userUnknown},
    {"sms..03", Lang::wrongParams},
    {"sms..05", Lang::needFullAuthorization},
    {"sms..06", Lang::antispamRobot},
    {"sms..07", Lang::wrongPhoneNumber},
    {"sms..08", Lang::requestCodeViaSmsFirst},
    {"sms..09", Lang::yourTodaysCallsLimit},
    {"sms..10", Lang::todaysCallsLimitIP},
    {"sms..12", Lang::otherError},
    {"sms..13", Lang::phoneBannedFromVoiceCalls},
    {"srch.01", Lang::unauthorizedAccess},
    {"srch.02", Lang::wrongInputData},
    {"stat.01", Lang::unauthorizedAccess},
    {"stck.01", Lang::wrongGroupID},
    {"stck.02", Lang::wrongStickerID},
    {"stck.03", Lang::fileHasBeenBroken},
    {"stck.04", Lang::notValidInputData},
    {"stck.05", Lang::databaseError},
    {"stck.06", Lang::notEmptyGroup},
    {"stck.10", Lang::needToBeInside},
    {"store01", Lang::nameCanNotBeEmpty},
    {"store02", Lang::numberMustContainOnly},
    {"store03", Lang::databaseError},
    {"store04", Lang::nothingToUpdate},
    {"store05", Lang::nothingToDecrement},
    {"store06", Lang::numberAndDataNoNULL},
    {"supp.01", Lang::unauthorizedAccess},
    {"supp.02", Lang::wrongInputParameters},
    {"supp.03", Lang::noUser},
    {"supp.05", Lang::wrongEntryPoint},
    {"supp.06", Lang::wrongSupporterUID},
    {"team.01", Lang::unauthorizedAccess},
    {"team.02", Lang::teamMembersIsEmpty},
    {"team.03", Lang::membersIsEmpty},
    {"team.04", Lang::wrongRequestSign},
    {"refer00", Lang::unknownError},
    {"refer01", Lang::mySQLError},
    {"refer02", Lang::needAuthorized},
    {"refer03", Lang::registeredInPayments},
    {"refer04", Lang::userUnknown},
    {"refer05", Lang::invalidInputData},
    {"refer06", Lang::inviteAlreadyStored},
    {"refer07", Lang::alreadyInvited},
    {"refer08", Lang::deviceAlreadyInList},
    {"refer09", Lang::unknownPromoCode},
    {"refer10", Lang::alreadyInPayments},
};

// Searched before the other tables, and a match ends the search for every target. A code added
// here therefore hides an entry with the same code in the tables below.
constexpr CodeText loginTexts[] = {
    {WRONG_CODE, Lang::wrongCode},
    {WRONG_PHONE_NUMBER, Lang::wrongPhoneNumber},
    {REPEATED_REQUEST_SMS, Lang::youHaveRequestedSMS},
    {CALLS_LIMIT, Lang::callsLimitReached},
};

// Overrides for FIND_USER_TARGET: "prfl.02" reads as phoneNotFound there and as unknownUser
// elsewhere. Codes not listed go on to the general table.
constexpr CodeText findUserTexts[] = {
    {ERROR_NO_USER, Lang::phoneNotFound},
    {ERROR_BAD_DATA, Lang::wrongPhoneNumber},
};

// Takes the table by reference to keep its size, so one function serves all three. It compares
// whole codes, case included, and the first match wins. The pointer leads into a constant table
// and stays valid; null means not found.
template <std::size_t size> const CodeText* find(const CodeText (&table)[size], const QString& code)
{
    for (const CodeText& entry : table)
        if (code == QLatin1String(entry.code))
            return &entry;
    return nullptr;
}
}

bool ErrorLocalizer::hasCode(const QString& error)
{
    // The length is tested first, since reading the seventh character of a shorter string is out
    // of range. Only that character is looked at: "auth.02 Wrong code" has "2" there and passes,
    // "Bad reply" has "p" and fails. Any other text with a digit in that place passes too.
    return error.size() >= codeLength && error[codeLength - 1].isDigit();
}

QString ErrorLocalizer::withCode(const QString& error)
{
    // The error is added whole, so code and words both stay readable, as in "auth.02 Wrong code".
    // Without a code its text is withheld and the general message given.
    return hasCode(error) ? Lang::serverError + error : Lang::TEXT_SERVER_CANNT_RESPOND.text();
}

QString ErrorLocalizer::getText(const QString& error, const QString& target)
{
    // Must come before the length test, which would otherwise turn this two-letter mark into the
    // plain error text.
    if (error == "io")
        return Lang::alertProvideInternetConnection;
    // Also catches an empty or null error. Short texts get textError, while longer ones without a
    // code get the message that the server cannot respond.
    if (error.size() < codeLength)
        return Lang::textError;
    if (!hasCode(error))
        return Lang::TEXT_SERVER_CANNT_RESPOND;

    const QString code = error.left(codeLength);
    // The table's own text is given for the target "AUTH" alone.
    if (const CodeText* entry = find(loginTexts, code))
        return target == "AUTH" ? entry->text.text() : "Error!!!Needed phrase is missing in ErrorLocalizer.";
    // For other targets the pointer is null without a search, and the lookup moves on to the
    // general table.
    if (const CodeText* entry = target == FIND_USER_TARGET ? find(findUserTexts, code) : nullptr)
        return entry->text;
    if (const CodeText* entry = find(texts, code))
        return entry->text;
    // Can be an empty string, when an unknown code came with no words behind it; the caller has to
    // be ready for that.
    return serversWords(error);
}

QString ErrorLocalizer::serversWords(const QString& error)
{
    if (!hasCode(error))
        return Lang::TEXT_SERVER_CANNT_RESPOND;
    // Skips the code and the one character after it, without checking that it is a blank: "auth.02
    // Wrong code" gives "Wrong code" from position 8. A bare "auth.02" has nothing behind it and
    // gives an empty string.
    return error.size() > codeLength ? error.mid(codeLength + 1) : QString("");
}
