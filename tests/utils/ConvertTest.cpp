/*
 * Checks how Convert reads loosely typed JSON values as numbers, texts, truth values and lists,
 * and how it writes, rounds and limits numbers. The tests are tables: each row holds an input with
 * its expected results and is run through the functions in a loop. Expected numbers go through
 * expectNumber where NaN may occur.
 */
#include "utils/Convert.h"

#include "utils/Json.h"

#include <QJsonArray>
#include <QJsonObject>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {
constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();
const QJsonValue absent = QJsonValue(QJsonValue::Undefined);

// NaN equals nothing, not even itself, so a plain EXPECT_EQ would fail on a correct NaN.
void expectNumber(double expected, double actual, const QString& of)
{
    if (std::isnan(expected))
        EXPECT_TRUE(std::isnan(actual)) << of.toStdString() << " gave " << actual;
    else
        EXPECT_EQ(expected, actual) << of.toStdString();
}
}

TEST(ConvertTest, readsLooselyTypedValues)
{
    // Whole numbers wrap at 32 bits instead of stopping at the limit: 1.5e12 less 349 times
    // 4294967296 leaves 1056413696, and 4294967295 becomes -1.
    struct {
        QJsonValue value;
        double number;
        int whole;
        QString text;
        bool truthy, isOne, isTrue;
    } cases[] = {
        {absent, notANumber, 0, QString(), false, false, false},
        {QJsonValue::Null, 0, 0, QString(), false, false, false},
        {"", 0, 0, "", false, false, false},
        {false, 0, 0, "false", false, false, false},
        {true, 1, 1, "true", true, true, true},
        {"true", notANumber, 0, "true", true, false, true},
        {"false", notANumber, 0, "false", true, false, false},
        {0, 0, 0, "0", false, false, false},
        {"0", 0, 0, "0", true, false, false},
        {1, 1, 1, "1", true, true, false},
        {" 1 ", 1, 1, " 1 ", true, true, false},
        {"12abc", notANumber, 0, "12abc", true, false, false},
        {"-7.9", -7.9, -7, "-7.9", true, false, false},
        {1.5e12, 1.5e12, 1056413696, "1500000000000", true, false, false},
        {4294967295.0, 4294967295.0, -1, "4294967295", true, false, false},
        {QJsonObject {{"a", 1}}, notANumber, 0, QString(), true, false, false},
        {QJsonArray {}, notANumber, 0, QString(), true, false, false},
    };
    for (const auto& c : cases) {
        const QString of = QString("%1 of type %2").arg(c.value.toVariant().toString()).arg(c.value.type());
        expectNumber(c.number, Convert::toNumber(c.value), of);
        EXPECT_EQ(c.whole, Convert::toInt32(c.value)) << of.toStdString();
        EXPECT_EQ(static_cast<quint32>(c.whole), Convert::toUint32(c.value)) << of.toStdString();
        EXPECT_EQ(c.text, Convert::toText(c.value)) << of.toStdString();
        // QString treats null and empty as equal, so the line above cannot tell them apart: ""
        // must stay an empty text, while null gives a null one.
        EXPECT_EQ(c.text.isNull(), Convert::toText(c.value).isNull()) << of.toStdString();
        EXPECT_EQ(c.value.isString() ? c.text : QString(), Convert::asText(c.value)) << of.toStdString();
        EXPECT_EQ(c.truthy, Convert::truthy(c.value)) << of.toStdString();
        EXPECT_EQ(c.isOne, Convert::looseEquals1(c.value)) << of.toStdString();
        EXPECT_EQ(c.isTrue, Convert::textIsTrue(c.value)) << of.toStdString();
    }
}

TEST(ConvertTest, parsesOnlyDecimalNumbers)
{
    const std::pair<const char*, double> cases[]
        = {{"", 0}, {" \n", 0}, {"+5", 5}, {"-.5", -0.5}, {"1e3", 1000}, {"1,000", notANumber}, {"--5", notANumber},
            {"-", notANumber}, {"0x10", notANumber}, {"inf", notANumber}, {"nan", notANumber}, {"1 2", notANumber}};
    for (const auto& [text, number] : cases)
        expectNumber(number, Convert::parseNumber(text), text);
}

TEST(ConvertTest, aListWithAGapIsAList)
{
    // An object counts as a list if its keys are all numbers. They are ordered as numbers and gaps
    // close up: 10, 0 and 2 give a, b, c, where an order by text would put "10" before "2".
    const struct {
        const char* value;
        bool isList;
        const char* list;
    } cases[] = {{R"({"v":["a","b"]})", true, R"(["a","b"])"}, {R"({"v":[]})", true, "[]"}, {R"({"v":{}})", true, "[]"},
        {R"({"v":{"10":"c","0":"a","2":"b"}})", true, R"(["a","b","c"])"}, {R"({"v":{"0":"a","x":"b"}})", false, "[]"},
        {R"({"v":null})", false, "[]"}, {"{}", false, "[]"}, {R"({"v":"0"})", false, "[]"}};
    for (const auto& [text, isList, list] : cases) {
        const QJsonValue value = Json::parse(text)["v"];
        EXPECT_EQ(isList, Convert::isList(value)) << text;
        EXPECT_EQ(list, Json::write(Convert::toList(value))) << text;
    }
}

TEST(ConvertTest, writesNumbersWithoutExponent)
{
    const std::pair<double, const char*> cases[]
        = {{0.1, "0.1"}, {-0.0, "0"}, {1e21, "1000000000000000000000"}, {1e-7, "0.0000001"}, {notANumber, "NaN"}};
    for (const auto& [number, text] : cases)
        EXPECT_EQ(QString(text), Convert::numberText(number));
}

TEST(ConvertTest, idsAndTimesStayInRange)
{
    // This is 2 to the power of 53, up to which a double holds every whole number exactly. Larger
    // values and infinity stop there, and NaN becomes 0.
    constexpr qint64 most = 9007199254740992;
    const std::pair<double, qint64> cases[]
        = {{-1700000000500.9, -1700000000500}, {1e300, most}, {-1e300, -most}, {HUGE_VAL, most}, {notANumber, 0}};
    for (const auto& [number, whole] : cases)
        EXPECT_EQ(Convert::toInt64(number), whole) << number;
}

TEST(ConvertTest, roundsHalvesUpAndCutsTowardsZero)
{
    // Halves go up, not away from zero, so -2.5 rounds to -2. The cut drops the fraction and then
    // wraps: 4294967297.5 gives 1 and -2147483649 gives 2147483647. Infinity and NaN cut to 0.
    struct {
        double number, rounded;
        int cut;
    } cases[] = {{2.5, 3, 2}, {-2.5, -2, -2}, {-2.6, -3, -2}, {0.4, 0, 0}, {4294967297.5, 4294967298.0, 1},
        {-2147483649.0, -2147483649.0, 2147483647}, {1e300, 1e300, 0}, {HUGE_VAL, HUGE_VAL, 0},
        {notANumber, notANumber, 0}};
    for (const auto& c : cases) {
        expectNumber(c.rounded, Convert::roundHalfUp(c.number), QString::number(c.number));
        EXPECT_EQ(c.cut, Convert::toInt(c.number)) << c.number;
    }
}
