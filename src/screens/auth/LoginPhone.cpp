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
    const auto named = typed.startsWith(QLatin1String("00")) ? CountriesData::getCountryByPhoneNumber(typed) : nullptr;
    if (named) {
        const QString whole = typed.mid(2);
        // Several countries share the beginnings of their codes: the chosen one is meant where it fits.
        if (!whole.startsWith(callingCode))
            phone.country = named;
        phone.shown = whole.mid(phone.country ? named->phoneCode.size() : callingCode.size());
    }
    const bool keepsZero = (phone.country ? phone.country->phoneCode : callingCode) == france;
    QString number = phone.shown;
    if (number == typed && callingCode.size() >= 3 && number.startsWith(callingCode))
        number = number.mid(callingCode.size());
    while (!keepsZero && number.startsWith(QLatin1Char('0')))
        number.remove(0, 1);
    if (number.size() >= shortest)
        phone.national = number;
    return phone;
}
