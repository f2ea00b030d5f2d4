/*
 * Checks that phone numbers come out as country code plus national digits, or as nothing if they
 * belong to nobody. The first test lists hand-picked writings, many of which could be read in two
 * ways. The second takes the phone number library's own examples for its regions and writes each
 * in several ways that must all lead to the same digits.
 */
#include "utils/PhoneNumbers.h"

#include <QStringList>

#include <gtest/gtest.h>
#include <phonenumbers/phonenumberutil.h>

#include <set>

using i18n::phonenumbers::PhoneNumber;
using i18n::phonenumbers::PhoneNumberUtil;

TEST(PhoneNumbersTest, whatPeopleWriteAndWhatTheBankKnows)
{
    // The code is the country chosen by the user; what is written may still name another one.
    struct Case {
        const char* code;
        const char* written;
        const char* number; // null: nobody's
    };
    // Bare digits are the hard part. Under 49, 41790002000 is read as Swiss, yet 17612345678 gets
    // the German code in front. Under 33, 298210091 stays French although 298 is also a country
    // code, that of the Faroe Islands. Without a chosen country, a number in its home form is
    // nobody's.
    for (const Case& c : {
             Case {"41", "079 000 20 00", "41790002000"},
             {"41", "79 000 20 00", "41790002000"},
             {"41", "+41 (0)79 000 20 00", "41790002000"},
             {"41", "0041 79 000 20 00", "41790002000"},
             {"41", "41790002000", "41790002000"},
             {"41", "+1 (415) 555-1234", "14155551234"},
             {"41", "447911123456", "447911123456"},
             {"41", "079 000", nullptr},
             {"41", "", nullptr},
             {"", "079 000 20 00", nullptr},
             {"", "+07715123456", nullptr},
             {"49", "41790002000", "41790002000"},
             {"49", "4917612345678", "4917612345678"},
             {"49", "447911123456", "447911123456"},
             {"49", "436641234567", "436641234567"},
             {"49", "17612345678", "4917612345678"},
             {"49", "15202345678", "4915202345678"},
             {"62", "62812345678", "62812345678"},
             {"7", "8 916 123-45-67", "79161234567"},
             {"7", "916 123-45-67", "79161234567"},
             {"7", "8 701 123 45 67", "77011234567"},
             {"7", "8 483 554 54 55", "74835545455"},
             {"36", "06 30 123 4567", "36301234567"},
             {"375", "8 029 123-45-67", "375291234567"},
             {"375", "375 29 123-45-67", "375291234567"},
             {"39", "06 1234 5678", "390612345678"},
             {"39", "+39 035 123 4567", "390351234567"},
             {"39", "347 123 4567", "393471234567"},
             {"33", "06 12 34 56 78", "33612345678"},
             {"41", "+33 (0)6 12 34 56 78", "33612345678"},
             {"33", "6 12 34 56 78", "33612345678"},
             {"33", "2 98 21 00 91", "33298210091"},
             {"1", "960 771 2345", nullptr}, // no area there, and no Maldivian
             {"1876", "509 1234", "18765091234"},
             {"1876", "1 876 509 1234", "18765091234"},
             {"52", "55 1234 5678", "525512345678"},
             {"52", "1 55 1234 5678", "5215512345678"},
             {"52", "+52 1 55 1234 5678", "5215512345678"},
         })
        EXPECT_EQ(PhoneNumbers::valid(c.written, c.code), QString(c.number)) << c.code << ' ' << c.written;
}

TEST(PhoneNumbersTest, everyCountrysNumbersAreReadHoweverTheyAreWritten)
{
    const PhoneNumberUtil& library = *PhoneNumberUtil::GetInstance();
    std::set<std::string> regions;
    library.GetSupportedRegions(&regions);
    // Without regions the loop below would check nothing and still pass.
    ASSERT_GT(regions.size(), 200U);
    for (const std::string& region : regions) {
        for (const auto type : {PhoneNumberUtil::MOBILE, PhoneNumberUtil::FIXED_LINE}) {
            // The login drops the zero that Gabon's mobile numbers begin with.
            PhoneNumber sample;
            // A region may have no example of a type; then there is nothing to compare.
            if ((region == "GA" && type == PhoneNumberUtil::MOBILE)
                || !library.GetExampleNumberForType(region, type, &sample))
                continue;
            std::string significant;
            std::string atHome;
            // Leaves out the prefix dialled within the country but keeps a zero that belongs to
            // the number, as in Italian fixed lines.
            library.GetNationalSignificantNumber(sample, &significant);
            library.Format(sample, PhoneNumberUtil::NATIONAL, &atHome);
            const QString code = QString::number(sample.country_code());
            const QString withoutZero = QString::fromStdString(significant);
            const QString number = code + withoutZero;
            // A Swiss 790002000 is tried as 079 000 20 00, 790002000, +41790002000 and
            // 0041790002000.
            QStringList ways {QString::fromStdString(atHome), withoutZero, '+' + number, "00" + number};
            // Only mobile numbers are also expected to work as bare digits with the country code,
            // here 41790002000.
            if (type == PhoneNumberUtil::MOBILE)
                ways << number;
            for (const QString& way : ways)
                EXPECT_EQ(PhoneNumbers::valid(way, code), number) << region << ' ' << way.toStdString();
        }
    }
}
