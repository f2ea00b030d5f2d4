#include "screens/auth/LoginPhone.h"

#include "data/CountriesData.h"

namespace {
constexpr int shortest = 5;
const QString france = QStringLiteral("33"); // numbers there keep their zero
}

LoginPhone LoginPhone::read(const QString& typed, const QString& callingCode)
{
    LoginPhone phone {.shown = typed};
    if (typed.size() < shortest)
        return phone;
    if (typed.startsWith(QLatin1String("00"))) {
        if (const auto country = CountriesData::getCountryByPhoneNumber(typed))
            phone.shown = typed.mid(country->phoneCode.size() + 2);
    }
    QString number = phone.shown;
    if (number == typed && callingCode.size() >= 3 && number.startsWith(callingCode))
        number = number.mid(callingCode.size());
    while (callingCode != france && number.startsWith(QLatin1Char('0')))
        number.remove(0, 1);
    if (number.size() >= shortest)
        phone.national = number;
    return phone;
}
