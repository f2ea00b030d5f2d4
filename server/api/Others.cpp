#include "Log.h"
#include "api/Areas.h"

#include <QJsonArray>

// What the app may ask on its way although nothing of it lives here yet.
namespace {
QJsonValue null(Call&) { return {}; }

QJsonValue accept(Call&) { return true; }

QJsonValue noQuestions(Call&) { return QJsonObject {{"hash", "q1"}, {"mine", QJsonArray()}, {"others", QJsonArray()}}; }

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
        {"call.getAll", null},
        {"paidBan.getPrice", null},
        {"paidBan.getBan", noBans},
        {"paidBan.getTopBans", noBans},
        {"info.saveLog", accept},
        {"report.add", report},
    };
}
