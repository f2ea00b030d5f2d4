/*
 * Pins down how dates turn into labels, durations into words and dates into texts and back, and
 * how a described record becomes JSON. The fixture sets the manual clock to 12:30 on 7 March 2024
 * before each test body, so labels that depend on the present come out alike on every run.
 */
#include "utils/DateUtils.h"

#include "platform/Clock.h"

#include <gtest/gtest.h>

namespace {
struct Record {
    QString name;
    int count;
    // Hands over each name with its value; the visitor is a template parameter because the values
    // differ in type.
    template <class Visitor> void describe(Visitor visit) const
    {
        visit("name", name);
        visit("count", count);
    }
};
}

class DateUtilsTest : public testing::Test {
protected:
    // The member now is declared below but already initialised when this body runs.
    DateUtilsTest() { Clock::setManual(now.toMSecsSinceEpoch()); }

    const QDateTime now {QDate(2024, 3, 7), QTime(12, 30)};
};

TEST_F(DateUtilsTest, labelsOfDates)
{
    // Minutes are rounded down but never below one: 150 seconds give 2, 30 seconds give 1, and so
    // does a date an hour ahead. Ten minutes back, the clock time takes over.
    struct {
        QDateTime date;
        const char *withMinutes, *label, *withoutYear;
    } cases[] = {
        {now.addSecs(-30), "1 min ago", "12:29", "12:29"},
        {now.addSecs(-150), "2 min ago", "12:27", "12:27"},
        {now.addSecs(-600), "12:20", "12:20", "12:20"},
        {now.addSecs(3600), "1 min ago", "13:30", "13:30"},
        {{QDate(2024, 3, 7), QTime(0, 5)}, "00:05", "00:05", "00:05"},
        {{QDate(2024, 3, 6), QTime(23, 30)}, "Yesterday", "Yesterday", "Yesterday"},
        {{QDate(2024, 3, 5), QTime(23, 30)}, "05.03.2024", "05.03", "05.03"},
        {{QDate(2023, 3, 5), QTime(1, 2)}, "05.03.2023", "05.03.2023", "05.03"},
        {{}, "", "", ""},
    };
    for (const auto& c : cases) {
        const std::string of = c.date.toString().toStdString();
        EXPECT_EQ(c.withMinutes, DateUtils::getComfortDateRepresentationWithMinutes(c.date).toStdString()) << of;
        EXPECT_EQ(c.label, DateUtils::getComfortDateRepresentation(c.date).toStdString()) << of;
        EXPECT_EQ(c.withoutYear, DateUtils::getComfortDateRepresentation(c.date, false).toStdString()) << of;
    }
}

TEST_F(DateUtilsTest, onNewYearsDayTheOldYearIsStillCurrent)
{
    // Replaces the fixture's time. Two days back is past "Yesterday", and the year is left out
    // although it differs.
    Clock::setManual(QDateTime(QDate(2024, 1, 1), QTime(12, 0)).toMSecsSinceEpoch());
    EXPECT_EQ("30.12", DateUtils::getComfortDateRepresentation(QDateTime(QDate(2023, 12, 30), QTime(12, 0))));
}

TEST_F(DateUtilsTest, durationsInWords)
{
    // 90061000 is a day, an hour, a minute and a second, and the second is dropped. 31 days are
    // 2678400000 ms, more than a 32-bit int holds.
    const std::pair<double, const char*> cases[] = {{90061000, "1 Days 1 hours 1 Minutes "}, {59999, ""},
        {-90061000, ""}, {3600000, "1 hours "}, {31.0 * 86400000, "31 Days "}};
    for (const auto& [duration, text] : cases)
        EXPECT_EQ(text, DateUtils::getComfortTimeRepresentation(duration).toStdString());
}

TEST_F(DateUtilsTest, datesAsTexts)
{
    // The odd milliseconds show that the text keeps them.
    const QDateTime date = now.addMSecs(123);
    EXPECT_EQ(date, DateUtils::fromString(DateUtils::toString(date)));
    EXPECT_EQ(0, DateUtils::fromString("").toMSecsSinceEpoch());
    EXPECT_FALSE(DateUtils::fromString("soon").isValid());
    EXPECT_FALSE(DateUtils::fromString(DateUtils::toString({})).isValid());
}

TEST_F(DateUtilsTest, fieldsOfARecord)
{
    EXPECT_EQ((QJsonObject {{"name", "a"}, {"count", 2}}), DateUtils::getObjectVariableByClass(Record {"a", 2}));
}
