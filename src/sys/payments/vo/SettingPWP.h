#pragma once

#include "platform/Object.h"

#include <QJsonValue>

// One-click payments: made without the payment password, up to an amount for each payment and for each day.
class SettingPWP : public Object {
public:
    explicit SettingPWP(const QJsonValue& setting = {}) { update(setting); }

    // Copies the keys that are there.
    void update(const QJsonValue& setting);

    bool PWP_ENABLED() const { return m_enabled; }
    bool PWP_IS_EMPTY() const { return m_empty; } // the user never made a choice

    // The maximum, while the user has set none.
    int PWP_LIMIT_AMOUNT() const { return m_limitAmount == unset ? maxPWPLimitAmount() : m_limitAmount; }
    int PWP_LIMIT_DAILY() const { return m_limitDaily == unset ? maxPWPLimitDaily() : m_limitDaily; }
    // What the server allows; 0 while its options are not loaded.
    static int maxPWPLimitAmount();
    static int maxPWPLimitDaily();

private:
    static constexpr int unset = -1;

    bool m_enabled = false;
    bool m_empty = true;
    int m_limitAmount = unset;
    int m_limitDaily = unset;
};
