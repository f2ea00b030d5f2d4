/*
 * Starts 30 seconds before midnight and lets the clock run past it, expecting the new day to be
 * told once.
 */
#include "support/StageTest.h"

#include "platform/Clock.h"
#include "utils/GlobalDate.h"

namespace {
QList<int> days;
void onNewDate(int day) { days += day; }
}

class GlobalDateTest : public StageTest {};

TEST_F(GlobalDateTest, tellsOfANewDayOnce)
{
    const QDateTime now = Clock::localTime();
    const QDateTime midnight(now.date().addDays(1), QTime(0, 0));
    GlobalDate::S_NEW_DATE.add(&onNewDate);
    Clock::advance(now.msecsTo(midnight) - 30'000);
    GlobalDate::init();
    // A second start must not make the day arrive twice.
    GlobalDate::init();
    seconds(29);
    EXPECT_TRUE(days.isEmpty());
    seconds(130);
    EXPECT_EQ(days, QList<int> {midnight.date().day()});
}
