#include "sys/payments/vo/SettingPWP.h"

#include "sys/payments/PayManager.h"
#include "sys/payments/vo/SystemOptionsVO.h"
#include "utils/Convert.h"

#include <QJsonObject>

void SettingPWP::update(const QJsonValue& setting)
{
    if (!Convert::isPresent(setting))
        return;
    const QJsonObject fields = setting.toObject();
    m_empty = !fields.contains("PWP_ENABLED");
    if (!m_empty)
        m_enabled = Convert::looseEquals1(fields["PWP_ENABLED"]);

    const auto readLimit = [&fields](const char* name, int& limit) {
        const QJsonValue value = fields[QLatin1String(name)];
        if (!value.isUndefined())
            limit = value.isNull() ? unset : Convert::toInt32(value);
    };
    readLimit("PWP_LIMIT_AMOUNT", m_limitAmount);
    readLimit("PWP_LIMIT_DAILY", m_limitDaily);
}

int SettingPWP::maxPWPLimitAmount()
{
    const auto& options = PayManager::systemOptions();
    return options ? Convert::toInt(options->max_pwp_limit_amount) : 0;
}

int SettingPWP::maxPWPLimitDaily()
{
    const auto& options = PayManager::systemOptions();
    return options ? Convert::toInt(options->max_pwp_limit_daily) : 0;
}
