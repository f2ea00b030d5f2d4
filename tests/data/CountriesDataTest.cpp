/*
 * Checks the country table: finding a country from a phone number, showing a number with its
 * calling code, the sort order, and reading a country from JSON. Finding and showing follow
 * different rules, so the same digits can give a different code in each.
 */
#include "data/CountriesData.h"

#include <QJsonArray>
#include <gtest/gtest.h>

namespace {
QString countryOf(const QString& phone)
{
    const auto country = CountriesData::getCountryByPhoneNumber(phone);
    return country ? country->title : "none";
}
}

TEST(CountriesDataTest, theFirstCountryInTheTableThatFitsWins)
{
    // Up to 20 leading zeros are dropped, and 21 are too many. Six digits are enough for a match,
    // five are not. 1345 gives Canada here, because an earlier entry with a shorter code also
    // fits.
    const std::pair<QString, QString> cases[] = {
        {"41791234567", "Switzerland"},
        {"+0041791234567", "Switzerland"},
        {QString(20, '0') + "41791234567", "Switzerland"},
        {QString(21, '0') + "41791234567", "none"},
        {"417912", "Switzerland"},
        {"41791", "none"},
        {"", "none"},
        {"1345123456", "Canada"},
        {"1684123456", "American Samoa"},
        {"79161234567", "Kazakhstan"},
        {"447911123456", "Isle of Man"},
        {"251911123456", "Ethiopia"},
        {"210123456", "none"},
    };
    for (const auto& [phone, country] : cases)
        EXPECT_EQ(countryOf(phone), country) << phone.toStdString();
}

TEST(CountriesDataTest, aShownNumberBeginsWithTheLongestCode)
{
    // Digits after the code are paired from the right, and an odd one joins the first group:
    // 791234567 becomes 791 23 45 67.
    const std::pair<QString, QString> cases[] = {
        {"41791234567", "(+41) 791 23 45 67"},
        {"13451234567", "(+1345) 123 45 67"},
        {"41123456", "(+41) 12 34 56"},
        {"2101234", "(+Earth) 210 12 34"},
        {"", ""},
    };
    for (const auto& [phone, shown] : cases)
        EXPECT_EQ(CountriesData::getDisplayPhoneNumber(phone), shown) << phone.toStdString();
}

TEST(CountriesDataTest, theTableIsSortedForThePicker)
{
    const auto& countries = CountriesData::COUNTRIES();
    EXPECT_EQ(countries.size(), 229u);
    EXPECT_TRUE(std::is_sorted(countries.begin(), countries.end(),
        [](const auto& one, const auto& other) { return one->name < other->name; }));
}

TEST(CountriesDataTest, theServerMayNameACountry)
{
    const auto country = Country::read(QJsonArray {"Switzerland", "CH", "CHE", 41});
    ASSERT_TRUE(country);
    EXPECT_EQ(country->name, "switzerland");
    EXPECT_EQ(country->phoneCode, "41");
    EXPECT_FALSE(Country::read(QJsonValue::Null));
    // An array with too few fields gives no country.
    EXPECT_FALSE(Country::read(QJsonArray {"Switzerland"}));
}
