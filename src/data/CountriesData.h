#pragma once

#include "data/Country.h"

#include <vector>

// The countries of the world, in alphabetical order, and what phone numbers tell about them.
class CountriesData {
public:
    static const std::vector<std::shared_ptr<Country>>& COUNTRIES();

    // The first country whose calling code begins the number; null when there is none or the number is too
    // short.
    static std::shared_ptr<Country> getCountryByPhoneNumber(const QString& phone);

    // "41791234567" gives "(+41) 791 23 45 67".
    static QString getDisplayPhoneNumber(const QString& phone);

    // What the user chose in this run; null at start.
    static void setCurrentCountry(std::shared_ptr<Country> country);
    static std::shared_ptr<Country> getCurrentCountry();
};
