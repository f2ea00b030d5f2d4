/*
 * Strips everything but digits and "+", then wants 4 to 13 digits, the first not zero, behind an
 * optional "+" or "00".
 */
#include "utils/PhoneValidator.h"

#include <QRegularExpression>

bool PhoneValidator::isValidPhoneNumber(const QString& text)
{
    static const QRegularExpression others("[^0-9+]");
    static const QRegularExpression number(R"(\A(\+|00)?[1-9][0-9]{3,12}\z)");
    return number.match(QString(text).remove(others)).hasMatch();
}
