#include "utils/PhoneNumbers.h"

#include "utils/digitsOf.h"

#include <phonenumbers/phonenumberutil.h>

using i18n::phonenumbers::PhoneNumber;
using i18n::phonenumbers::PhoneNumberUtil;

namespace {
constexpr int france = 33; // accounts there may have been opened with the zero
constexpr int longestCode = 3;
constexpr int mexico = 52; // mobile numbers had a 1 before their ten digits until 2019, and newer libraries forgot it
constexpr int longestMexican = 10;

const PhoneNumberUtil& library() { return *PhoneNumberUtil::GetInstance(); }

std::string regionOf(int code)
{
    std::string region;
    library().GetRegionCodeForCountryCode(code, &region);
    return region;
}

// To the library "1876" is "1" and the beginning of the number. No calling code begins another one, nor with a zero.
int codeOf(const QString& number)
{
    if (number.startsWith(u'0'))
        return 0;
    for (int size = 1; size <= longestCode; ++size)
        if (const int code = number.left(size).toInt(); regionOf(code) != "ZZ")
            return code;
    return 0;
}

// Parsing would drop prefixes that belong to the number: who has +52 1 55 ... is not who has +52 55 ...
PhoneNumber filled(const QString& number)
{
    const int code = codeOf(number);
    QString national = number.mid(QString::number(code).size());
    if (code == mexico && national.size() > longestMexican && national.startsWith(u'1'))
        national.remove(0, 1);
    PhoneNumber filled;
    filled.set_country_code(code);
    filled.set_national_number(national.toULongLong());
    filled.set_italian_leading_zero(national.startsWith(u'0'));
    return filled;
}

bool isValid(const QString& number) { return library().IsValidNumber(filled(number)); }

bool isMobile(const QString& number)
{
    const auto type = library().GetNumberType(filled(number));
    return type == PhoneNumberUtil::MOBILE || type == PhoneNumberUtil::FIXED_LINE_OR_MOBILE;
}

// As the library writes landlines there for an example.
int usualLength(int code)
{
    PhoneNumber sample;
    std::string national;
    library().GetExampleNumberForType(regionOf(code), PhoneNumberUtil::FIXED_LINE, &sample);
    library().GetNationalSignificantNumber(sample, &national);
    return int(national.size());
}

QString parsed(const QString& digits, int code)
{
    PhoneNumber number;
    const auto error = library().Parse(digits.toStdString(), regionOf(code), &number);
    if (error != PhoneNumberUtil::NO_PARSING_ERROR || !library().IsValidNumber(number))
        return {};
    std::string national;
    library().GetNationalSignificantNumber(number, &national);
    return QString::number(number.country_code()) + QString::fromStdString(national);
}
}

QString PhoneNumbers::valid(const QString& written, const QString& callingCode)
{
    const QString digits = digitsOf(written);
    const bool hasPlus = written.trimmed().startsWith(u'+');
    if (hasPlus || digits.startsWith(QLatin1String("00"))) {
        const QString whole = hasPlus ? digits : digits.mid(2);
        return isValid(whole) ? whole : parsed(u'+' + whole, 0);
    }
    const QString number = joined(callingCode, digits);
    const int home = codeOf(callingCode);
    const bool isAtHome = isValid(number);
    if (const QString other = isAtHome ? QString() : parsed(digits, home); !other.isNull())
        return other;
    // Old SIM cards and imported lists leave the "+" away. Behind a second code nearly anything passes for a landline
    // where these have no fixed length.
    if (isMobile(digits) && !isMobile(number) && digits.size() > usualLength(home))
        return digits;
    return isAtHome ? number : QString();
}

QString PhoneNumbers::joined(const QString& callingCode, const QString& digits)
{
    QString national = digits;
    if (callingCode.size() >= longestCode && national.startsWith(callingCode))
        national.remove(0, callingCode.size());
    while (callingCode.toInt() != france && national.startsWith(u'0'))
        national.remove(0, 1);
    return callingCode + national;
}
