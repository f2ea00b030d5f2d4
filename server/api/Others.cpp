#include "Log.h"
#include "api/Areas.h"

#include <QJsonArray>

// What the app may ask on its way although nothing of it lives here yet.
namespace {
QJsonValue null(Call&) { return {}; }

QJsonValue accept(Call&) { return true; }

QJsonValue noQuestions(Call&) { return QJsonObject {{"hash", "q1"}, {"mine", QJsonArray()}, {"others", QJsonArray()}}; }

QJsonValue referralCode(Call&) { return "AAA111"; }

QJsonValue invites(Call&)
{
    return QJsonObject {{"code", "AAA111"}, {"invites", QJsonArray()}, {"completed", 0}, {"total", 0}};
}

QJsonValue noBans(Call&) { return QJsonObject {{"bans", QJsonArray()}}; }

QJsonValue report(Call& call)
{
    Log::note("CRASH REPORT " + call.text("message") + "\n" + call.text("lastError"));
    return true;
}
}

Methods Areas::others()
{
    return {
        {"question.get", noQuestions},
        {"referral.getCode", referralCode},
        {"referral.getInvites", invites},
        {"call.getAll", null},
        {"paidBan.getPrice", null},
        {"paidBan.getBan", noBans},
        {"paidBan.getTopBans", noBans},
        {"info.saveLog", accept},
        {"report.add", report},
    };
}
