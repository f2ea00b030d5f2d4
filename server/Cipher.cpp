#include "Cipher.h"

Cipher::Cipher(const QString& order)
    : order(order)
{
    values.fill(-1);
    for (int i = 0; i < order.size(); ++i)
        values[order[i].unicode() % values.size()] = i;
}

QString Cipher::numeral(qint64 number) const
{
    QString result;
    do {
        result.prepend(order[number % 62]);
        number /= 62;
    } while (number > 0);
    return result;
}

std::optional<qint64> Cipher::number(QStringView numeral) const
{
    qint64 result = 0;
    if (numeral.isEmpty() || numeral.size() > 10)
        return {};
    for (QChar symbol : numeral) {
        if (symbol.unicode() >= values.size() || values[symbol.unicode()] < 0)
            return {};
        result = result * 62 + values[symbol.unicode()];
    }
    return result;
}

QString Cipher::crypt(const QString& text, const QString& key) const
{
    QString result;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QString digits = numeral(text[i].unicode() + key[i % key.size()].unicode());
        result += digits.size() == 1 ? "." + digits : digits.size() == 3 ? "-" + digits : digits;
    }
    return result;
}

qsizetype Cipher::width(QChar mark) { return mark == '-' ? 4 : 2; }

QString Cipher::decrypt(const QString& cipher, const QString& key) const
{
    QString result;
    for (qsizetype i = 0, unit = 0; i < cipher.size(); i += width(cipher[i]), ++unit) {
        QStringView group = QStringView(cipher).mid(i, width(cipher[i]));
        if (group.front() == '-' || group.front() == '.')
            group = group.mid(1);
        result += QChar(char16_t(number(group).value_or(0) - key[unit % key.size()].unicode()));
    }
    return result;
}

bool Cipher::isCipher(const QString& text) const
{
    qsizetype i = 0;
    while (i < text.size()) {
        const qsizetype marked = text[i] == '-' || text[i] == '.';
        const QStringView digits = QStringView(text).mid(i + marked, width(text[i]) - marked);
        if (digits.size() != width(text[i]) - marked || !number(digits))
            return false;
        i += width(text[i]);
    }
    return true;
}

std::optional<QString> Cipher::openRequest(const QString& body) const
{
    constexpr int keyLength = 32;
    if (body.size() < keyLength || body.size() % 2 != 0)
        return {};
    QString result;
    for (qsizetype i = keyLength; i < body.size(); i += 2) {
        const auto sum = number(QStringView(body).mid(i, 2));
        const int unit = int(sum.value_or(0)) - body[(i - keyLength) / 2 % keyLength].unicode();
        if (!sum || unit < 0)
            return {};
        result += QChar(char16_t(unit));
    }
    return result;
}
