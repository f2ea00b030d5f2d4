#include "vo/QuestionsStatVO.h"

#include "langs/Lang.h"
#include "utils/Convert.h"

#include <cmath>

namespace {
double amountOf(const QJsonValue& value)
{
    const double amount = Convert::toNumber(value);
    return std::isfinite(amount) ? amount : 0;
}
}

void QuestionsStatVO::setData(const QJsonObject& raw)
{
    m_hash = Convert::toText(raw["hash"]);
    if (raw["stat"].isObject())
        m_stat = raw["stat"].toObject();
}

qint32 QuestionsStatVO::count(const char* name) const { return Convert::toInt32(m_stat[QLatin1String(name)]); }

qint32 QuestionsStatVO::complaints(const char* name) const
{
    return Convert::toInt32(m_stat["complaints"][QLatin1String(name)]);
}

double QuestionsStatVO::money(const char* name) const { return amountOf(m_stat["money"][QLatin1String(name)]); }

double QuestionsStatVO::rating() const { return amountOf(m_stat["rating"]); }

double QuestionsStatVO::since() const { return Convert::toNumber(m_stat["created"]); }

QString QuestionsStatVO::banReason() const
{
    const QString reason = Convert::toText(m_stat["banReason"]);
    return reason.isEmpty() && !reason.isNull() ? QString(Lang::noReason) : reason;
}
