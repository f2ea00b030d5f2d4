#include "screens/auth/LoginPhone.h"

#include "data/CountriesData.h"
#include "utils/PhoneNumbers.h"

namespace {
constexpr int shortest = 5;
constexpr const char* france = "33";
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
    const QString code = phone.country ? phone.country->phoneCode : callingCode;
    const QString valid = PhoneNumbers::valid(phone.shown, code);
    // The bank knows the account by either, and sends the code to what was typed.
    const bool keepsZero = code == QLatin1String(france) && phone.shown.startsWith(u'0');
    const QString number = valid.startsWith(code) && !keepsZero ? valid : PhoneNumbers::joined(code, phone.shown);
    if (const QString national = number.mid(code.size()); national.size() >= shortest)
        phone.national = national;
    return phone;
}
