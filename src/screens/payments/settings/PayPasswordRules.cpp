#include "screens/payments/settings/PayPasswordRules.h"

#include <QRegularExpression>
#include <QSet>

bool PayPasswordRules::isVaried(const QString& password)
{
    constexpr int different = 4;
    return QSet<QChar>(password.begin(), password.end()).size() >= different;
}

bool PayPasswordRules::isNoNumber(const QString& password)
{
    static const QRegularExpression number(QRegularExpression::anchoredPattern(
        R"(\s*([+-]?((\d+\.?\d*|\.\d+)([eE][+-]?\d+)?|Infinity|0[xX][0-9a-fA-F]+))?\s*)"));
    return !number.match(password).hasMatch();
}
