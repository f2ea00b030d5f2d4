/*
 * Turns a row of JSON into a country.
 */
#include "data/Country.h"

#include "utils/Convert.h"

#include <QJsonArray>

std::shared_ptr<Country> Country::read(const QJsonValue& row)
{
    const QJsonArray fields = row.toArray();
    // A value that is no list becomes an empty one and ends here; surplus fields are ignored.
    if (fields.size() < 4)
        return nullptr;
    return make<Country>(
        Convert::toText(fields[0]), Convert::toText(fields[1]), Convert::toText(fields[2]), Convert::toText(fields[3]));
}
