#pragma once

#include "vo/screen/ScreenData.h"

#include <QJsonObject>

#include <vector>

class PayRecord;
using PayRecords = std::vector<std::shared_ptr<PayRecord>>;

// A wallet, a card, an operation: anything that the payments servers keep. Who shows it shares the one record, and
// sees what the others write into it. Records are compared by their pointers.
class PayRecord : public ScreenData {
public:
    explicit PayRecord(const QJsonObject& fields = {})
        : fields(fields)
    {
    }

    QJsonObject fields {}; // under the server's names

    QJsonValue value(const char* name) const { return fields[QLatin1String(name)]; } // `Undefined` = absent
    bool has(const char* name) const; // neither absent nor null
    QString text(const char* name) const; // "" when there is none
    double number(const char* name) const; // as Convert::toNumber
    QString message() const; // the sender's words, which come encoded
    void set(const char* name, const QJsonValue& value) { fields[QLatin1String(name)] = value; }

    // Null for what is no JSON object.
    static std::shared_ptr<PayRecord> of(const QJsonValue& value);
    // The objects of a list; none for anything else.
    static PayRecords list(const QJsonValue& values);

    QString identity() const override { return QString::number(objectId()); }
    QString describe() const override { return {}; } // the fields are nobody's business
};
