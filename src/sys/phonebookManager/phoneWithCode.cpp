#include "sys/phonebookManager/phoneWithCode.h"

#include "sys/auth/Auth.h"
#include "utils/PhoneNumbers.h"
#include "utils/digitsOf.h"

namespace {
constexpr int shortestNumber = 6; // with its calling code
}

QString phoneWithCode(const QString& written)
{
    const QString code = Auth::countryCode() == 0 ? QString() : QString::number(Auth::countryCode());
    if (const QString phone = PhoneNumbers::valid(written, code); !phone.isNull())
        return phone;
    const QString digits = digitsOf(written);
    if (written.trimmed().startsWith('+'))
        return digits;
    if (digits.startsWith(QLatin1String("00")))
        return digits.mid(2);
    if (digits.startsWith('0') && !code.isEmpty())
        return code + digits.mid(1);
    return !digits.isEmpty() && digits.size() < shortestNumber ? code + digits : digits;
}
