/*
 * Gives each refusal its words. Whoever knows just a code throws that alone and gets the phrase
 * from one table; whoever has words of his own passes both and goes past the table. Both ways end
 * in the second constructor, and PayServer::refuse sends code and words on to the app.
 */
#include "pay/PayRefusal.h"

#include <QMap>

namespace {
const QMap<int, QString>& phrases()
{
    // Built once, on the first call. A code added to the enum needs a line here, or its refusal
    // goes out without words.
    static const QMap<int, QString> table {
        {PayRefusal::WrongClient, "Unknown client"},
        {PayRefusal::WrongSignature, "Wrong signature"},
        {PayRefusal::NoMethod, "No such method"},
        {PayRefusal::WrongTime, "The time of your phone is wrong"},
        {PayRefusal::NoSession, "Session expired"},
        {PayRefusal::NeedsPassword, "Please enter your payment password"},
        {PayRefusal::OldPassword, "Please change your payment password"},
        {PayRefusal::TooManyPasswords, "Too many wrong passwords, please try again in a minute"},
        {PayRefusal::Blocked, "Your account is blocked"},
        {PayRefusal::NotApproved, "Your account is not approved yet"},
        {PayRefusal::WrongAmount, "Wrong amount"},
        {PayRefusal::NotEnough, "Not enough money"},
        {PayRefusal::NoWallet, "No such wallet"},
        {PayRefusal::NoOrder, "Unknown order"},
        {PayRefusal::Limited, "The limit of your account is reached"},
        {PayRefusal::NoAccount, "You have no account here"},
        {PayRefusal::WrongPassword, "Wrong password"},
        {PayRefusal::WeakPassword, "The new password is too weak"},
        {PayRefusal::UnknownKey, "Unknown token"},
        {PayRefusal::NoOperation, "No such operation"},
        {PayRefusal::WrongCode, "Wrong security code"},
        {PayRefusal::NoFilter, "A filter of the history is missing"},
        {PayRefusal::HasWallet, "You have a wallet in this currency"},
        {PayRefusal::AbovePaymentLimit, "Above the limit of one payment without a password"},
        {PayRefusal::AboveDayLimit, "Above the day's limit of payments without a password"},
        {PayRefusal::NoCards, "You have no cards"},
        {PayRefusal::WrongDigits, "These are not the digits of the card"},
        {PayRefusal::NoAnswers, "Please answer a question at least"},
        {PayRefusal::AnsweredBefore, "You have answered these questions before"},
        {PayRefusal::NoOwnCard, "No such card"},
        {PayRefusal::NotVerified, "The card could not be verified"},
    };
    return table;
}
}

// The table is const, so [] gives an empty string for a code that it lacks and adds nothing.
PayRefusal::PayRefusal(Code code)
    : PayRefusal(code, phrases()[code])
{
}

// Takes an int, since a staged error may bring a number that Code does not name. An enumerator
// converts to it, as in PayCall::currency.
PayRefusal::PayRefusal(int code, const QString& words)
    : code(code)
    , words(words)
{
}
