#include "sys/payments/vo/PayRecord.h"

#include "utils/Convert.h"

#include <QJsonArray>

bool PayRecord::has(const char* name) const { return Convert::isPresent(value(name)); }

QString PayRecord::text(const char* name) const
{
    const QString text = Convert::toText(value(name));
    return text.isNull() ? QStringLiteral("") : text;
}

double PayRecord::number(const char* name) const { return Convert::toNumber(value(name)); }

std::shared_ptr<PayRecord> PayRecord::of(const QJsonValue& value)
{
    return value.isObject() ? make<PayRecord>(value.toObject()) : nullptr;
}

PayRecords PayRecord::list(const QJsonValue& values)
{
    PayRecords records;
    for (const QJsonValue value : values.toArray())
        if (const auto record = of(value))
            records.push_back(record);
    return records;
}
