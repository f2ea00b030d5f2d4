#pragma once

#include <QString>
#include <optional>

// Amounts are whole cents everywhere; texts only on the wire.
class Money {
public:
    static const QStringList& currencies();

    static std::optional<qint64> cents(const QString& text); // "12.5"
    static QString text(qint64 cents); // "12.50"
    static QString rate(const QString& from, const QString& to); // what one unit is worth

    static qint64 convert(qint64 cents, const QString& from, const QString& to);
    static qint64 convertFee(qint64 cents, const QString& from, const QString& to); // rounded up
    static qint64 commission(qint64 cents);
};
