/*
 * Takes the reports of the app: crashes go to the log, while info.saveLog is answered with true
 * and nothing is kept.
 */
#include "Log.h"
#include "api/Areas.h"

namespace {
QJsonValue accept(Call&) { return true; }

QJsonValue report(Call& call)
{
    Log::note("CRASH REPORT " + call.text("message") + "\n" + call.text("lastError"));
    return true;
}
}

Methods Areas::others()
{
    return {
        {"info.saveLog", accept},
        {"report.add", report},
    };
}
