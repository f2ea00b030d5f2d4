#include "sys/phonebookManager/phoneWithCode.h"

#include "sys/auth/Auth.h"
#include "utils/digitsOf.h"

namespace {
constexpr int shortestNumber = 6; // with its calling code
}

QString phoneWithCode(const QString& written)
{
    const QString digits = digitsOf(written);
    if (written.trimmed().startsWith('+'))
        return digits;
    if (digits.startsWith(QLatin1String("00")))
        return digits.mid(2);
    if (Auth::countryCode() == 0)
        return digits;
    const QString code = QString::number(Auth::countryCode());
    if (digits.startsWith('0'))
        return code + digits.mid(1);
    // Many countries write no zero. Their numbers are as long as the user's own without its code.
    const bool isFromHome = code.size() + digits.size() == QString::number(Auth::phone()).size();
    return isFromHome || (!digits.isEmpty() && digits.size() < shortestNumber) ? code + digits : digits;
}
