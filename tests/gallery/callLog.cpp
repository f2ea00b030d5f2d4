/*
 * Saves four made-up calls to the store and then opens the screen of calls on the board, so that
 * the log is there before the screen is.
 */
#include "openScreen.h"
#include "platform/Clock.h"
#include "screens/innerScreens/InnerCallsScreen.h"
#include "sys/callManager/CallsHistoryManager.h"
#include "sys/store/Store.h"

#include <QJsonArray>

namespace {
// The number is the id, part of the uid and the age in hours: 30 puts the start 108000 seconds
// before now.
QJsonObject call(int number, const char* name, const char* state, bool outgoing)
{
    constexpr int hour = 3600;
    return {{"cID", QString::number(number)}, {"type", outgoing}, {"state", state},
        {"sTime", Clock::unixMilliseconds() / 1000 - number * hour},
        {"users", QJsonArray {QJsonObject {{"uid", "caller" + QString::number(number)}, {"name", say(name)}}}}};
}

// With the log that the device keeps.
void callLog(GalleryBoard& board)
{
    CallsHistoryManager::init();
    Store::save(Store::VAR_CALLS,
        QJsonArray {call(1, "Anna", "missed", false), call(2, "Partner", "accepted", true),
            call(30, "Maria Magdalena von Habsburg", "rejected", false), call(60, "Tom", "missed", false)});
    board.row("The tab of all calls");
    open<InnerCallsScreen>(board, nullptr, 600);
}

const GalleryPage callLogPage {"callLog", &callLog};
}
