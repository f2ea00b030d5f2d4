/*
 * Checks the order that ArrayUtils gives to names and languages, and which texts PhoneValidator
 * accepts as numbers.
 */
#include "utils/ArrayUtils.h"

#include "utils/PhoneValidator.h"

#include <gtest/gtest.h>

namespace {
struct Record {
    QString id;
};
}

TEST(ArrayUtilsTest, cyrillicNamesComeFirst)
{
    const QList<QString> names = {"bob", "Ялта", "Алла", "ёлка", "alice", "", "Борис", "Ёж", "Éva", "Bea", {}};
    // Eleven names go in and nine come out: the empty and the null one are dropped. Case does not
    // part alice, Bea and bob.
    const QList<QString> sorted = {"Алла", "Борис", "Ялта", "ёлка", "alice", "Bea", "bob", "Éva", "Ёж"};
    EXPECT_EQ(sorted, ArrayUtils::sortArray(names, [](const QString& name) { return name; }));

    QList<std::shared_ptr<Record>> records;
    for (const char* id : {"b", "A"})
        records += std::make_shared<Record>(Record {id});
    EXPECT_EQ(records[1], ArrayUtils::sortArray(records, &Record::id)[0]);
}

TEST(ArrayUtilsTest, languagesByRank)
{
    QList<Record> languages = {{"xx"}, {"ja"}, {"ru"}, {""}, {"en"}};
    QString order;
    for (const Record& language : ArrayUtils::sortLanguages(languages))
        order += language.id + " ";
    // The unknown "xx" follows the ranked languages and the empty id comes last, hence the two
    // spaces at the end.
    EXPECT_EQ("en ru ja xx  ", order);
}

TEST(PhoneValidatorTest, numbersWithTheirCountryCode)
{
    // Four digits are enough and thirteen still pass, while "123" and fourteen digits are refused
    // below.
    for (const char* text : {"+41 79 123 45 67", "0041 79 123 45 67", "(44) 20-7946", "1234", "+1234567890123"})
        EXPECT_TRUE(PhoneValidator::isValidPhoneNumber(text)) << text;
    for (const char* text :
        {"", "abc", "079 123 45 67", "+0 123 456", "123", "12+3456", "++41791234567", "12345678901234"})
        EXPECT_FALSE(PhoneValidator::isValidPhoneNumber(text)) << text;
}
