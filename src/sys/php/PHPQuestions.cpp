/*
 * Packs the arguments of question, complaint, moderation and paid-ban operations into JSON objects
 * and hands them to call() under the server's method names. Nothing is kept here: a result comes
 * back through the Reply alone. Where an operation passes about(), the ids in it are what a shared
 * handler can tell replies apart by; the others leave that to the caller. The server's names for
 * an id differ between methods (uid, uUID, qUID, userUID, chatUID), so a key can't be copied from
 * a neighbour. Paid operations come in pairs: a request first, then a finishing call with the
 * transaction.
 */
#include "sys/php/PHP.h"

#include <cmath>

namespace {
// Goes to the server as it stands, untranslated, from both kinds of ban below.
constexpr const char* banReason = "You are banned, please contact support team for any questions.";

// Shared by creating and editing. What the question doesn't have is left out of the data
// altogether and not sent as null or false, so a question without tips, categories and incognito
// adds no key at all.
void setTips(QJsonObject& data, const PHP::Question& question)
{
    // NaN stands for no tips, and as NaN equals nothing, not even itself, it needs isnan. An
    // amount of 0 is a number and is sent with its currency.
    if (!std::isnan(question.tipsAmount)) {
        data["tipsAmount"] = question.tipsAmount;
        data["tipsCurrency"] = Convert::orNull(question.tipsCurrency);
    }
    // Null means not given; a value that is empty but not null is still sent.
    if (!question.categories.isNull())
        data["categories"] = question.categories;
    if (question.incognito)
        data["anonymous"] = true;
}
}

// Questions

void PHP::question_get(Reply reply, const QString& hash, const QString& quid, const QString& categories, int limit)
{
    // The three texts may be missing, hence orNull; the limit is passed on unchecked.
    const QJsonObject data {{"hash", orNull(hash)}, {"qUID", orNull(quid)}, {"categories", orNull(categories)},
        {"ver", 4}, {"limit", limit}};
    // Hash and categories are not recorded, so two requests that differ in these alone look the
    // same to whoever compares their replies.
    call("question.get", data, reply, about({.quid = quid, .limit = limit}));
}

void PHP::question_isPaid(Reply reply, const QString& quid)
{
    call("question.isPaid", {{"qUID", orNull(quid)}}, reply);
}

void PHP::question_create(Reply reply, const Question& question)
{
    // Text and type are sent whatever they hold; tips and the like are added where there are some.
    QJsonObject data {{"text", question.text}, {"ver", 4}, {"type", question.type}};
    setTips(data, question);
    call("question.create", data, reply);
}

void PHP::question_edit(Reply reply, const QString& quid, const Question& question)
{
    // Unlike creation, an edit sends neither type nor version, and the text passes through
    // setIfGiven.
    QJsonObject data {{"qUID", quid}};
    setIfGiven(data, "text", question.text);
    setTips(data, question);
    call("question.edit", data, reply);
}

void PHP::question_answer(Reply reply, const QString& questionUID)
{
    call("question.answer", {{"qUID", questionUID}}, reply, about({.quid = questionUID}));
}

void PHP::question_answers(Reply reply, const QString& questionUID, const QString& hash)
{
    call("question.getAnswers", {{"qUID", questionUID}, {"hash", orNull(hash)}}, reply, about({.quid = questionUID}));
}

void PHP::question_top_reactions(Reply reply, const QString& chatUID)
{
    call("irc.getTopReactions", {{"chatUID", chatUID}}, reply, about({.chatUID = chatUID}));
}

// The uid is that of the answer's chat, not of the question as in question_close. The context is
// the caller's choice, as no about() is filled in here.
void PHP::question_closeAnswer(Reply reply, const QString& status, const QString& uid, Context context)
{
    call("question.closeAnswer", {{"chatUID", uid}, {"status", status}}, reply, context);
}

// Names the question and the winning user, where question_closeAnswer names a chat.
void PHP::question_closePublicAnswer(
    Reply reply, const QString& status, const QString& questionUID, const QString& winnerUID, Context context)
{
    call("question.closePublicAnswer", {{"qUID", questionUID}, {"userUID", winnerUID}, {"status", status}}, reply,
        context);
}

void PHP::question_close(Reply reply, const QString& uid)
{
    call("question.close", {{"qUID", uid}}, reply, about({.quid = uid}));
}

// Calls the same server method as question_getStatUser, but without a uid and without a record of
// whom it was about.
void PHP::question_getStatMy(Reply reply, const QString& hash)
{
    call("question.getUserStat", {{"hash", orNull(hash)}}, reply);
}

void PHP::question_getStatUser(Reply reply, const QString& userUID, const QString& hash)
{
    call("question.getUserStat", {{"uid", userUID}, {"hash", orNull(hash)}}, reply, about({.userUID = userUID}));
}

void PHP::question_createFirstRavlo(Reply reply, const QString& currentLang, const QString& questionText)
{
    call("question.createFirstRavlo", {{"language", currentLang}, {"text", questionText}}, reply);
}

void PHP::complain_complain(
    Reply reply, const QString& type, const QString& data, const QString& reason, const QString& info)
{
    call("complain.add", {{"type", type}, {"data", data}, {"reason", reason}, {"info", info}}, reply);
}

// The rating is fixed at -1; the caller picks the user and nothing else.
void PHP::adminRavlo_changeRating(Reply reply, const QString& userUID)
{
    call("adminRavlo.changeRating", {{"uUID", userUID}, {"rating", -1}}, reply);
}

// Takes the user as uUID, while banForever below calls a method of another group that takes him as
// uid.
void PHP::adminRavlo_ban(Reply reply, const QString& userUID)
{
    call("adminRavlo.ban", {{"uUID", userUID}, {"reason", banReason}}, reply);
}

void PHP::adminRavlo_banForever(Reply reply, const QString& userUID)
{
    call("ban.byUser", {{"uid", userUID}, {"reason", banReason}}, reply);
}

// Paid bans

void PHP::loadPaidBanConfig(Reply reply) { call("paidBan.getPrice", {}, reply); }
void PHP::paidBan_getBan(Reply reply) { call("paidBan.getBan", {}, reply); }
// The limit of 50 is fixed here and not recorded for the reply.
void PHP::paidBan_getTopBans(Reply reply) { call("paidBan.getTopBans", {{"limit", 50}}, reply); }

// The id is recorded too, so that with several bans loading at once a handler knows which one a
// reply, or an error, belongs to.
void PHP::getFullBanData(Reply reply, int banID)
{
    call("paidBan.getBanByID", {{"id", banID}}, reply, about({.banId = banID}));
}

// First half of a paid ban; requestFinishUserBan is the second and needs the ban's id, not the
// user's.
void PHP::requestPaidUserBan(Reply reply, const QString& userUID, int days, const QString& reason, bool incognito)
{
    call("paidBan.setBan", {{"uid", userUID}, {"days", days}, {"reason", reason}, {"incognito", incognito}}, reply);
}

void PHP::requestFinishUserBan(Reply reply, int banID, const QString& transactionID)
{
    call("paidBan.registerSetBanPaid", {{"id", banID}, {"trid", transactionID}}, reply);
}

void PHP::requestUnban(Reply reply, const QString& userUID, const QString& reason)
{
    call("paidBan.removeBan", {{"uid", userUID}, {"reason", reason}}, reply);
}

// Expects the id of the unban request, which is not the banID that requestFinishUserBan takes.
void PHP::requestFinishUserUnban(Reply reply, int unbanRequestID, const QString& transactionID)
{
    call("paidBan.registerRemoveBanPaid", {{"id", unbanRequestID}, {"trid", transactionID}}, reply);
}

void PHP::requestBanProtection(Reply reply, const QString& userUID, int days)
{
    call("paidBan.setProtection", {{"uid", userUID}, {"days", days}}, reply);
}

// Here too the id is that of the request, and the transaction is what ties the payment to it.
void PHP::requestFinishBanProtection(Reply reply, int protectionRequestId, const QString& transactionID)
{
    call("paidBan.registerSetProtectionPaid", {{"id", protectionRequestId}, {"trid", transactionID}}, reply);
}
