#pragma once

#include "sys/payments/vo/AccountLimit.h"
#include "sys/payments/vo/PayRecord.h"
#include "sys/payments/vo/SettingPWP.h"

#include <QJsonArray>
#include <limits>

// The user's account on one payments server.
class AccountInfoVO : public Object {
public:
    int CUSTOMER_NUMBER = 0;
    QString FIRST_NAME {};
    QString LAST_NAME {};
    QString PHONE {};
    QString EMAIL {};
    QString ADDRESS {};
    QString ZIP {};
    QString CITY {};
    QString COUNTRY {};

    // ACCOUNT_NUMBER, IBAN (or none), CURRENCY, BALANCE, DESCRIPTION. A wallet keeps its record as long as the
    // account has it, whatever the server says about it next.
    PayRecords accounts {};
    std::shared_ptr<PayRecord> wallet(const QString& accountNumber) const; // null when there is none

    std::shared_ptr<SettingPWP> setting {}; // one-click payments
    std::shared_ptr<AccountLimit> accountLimits {};
    bool yourcard_withdrawal = false; // the user's own bank cards may be used
    bool DISABLE_PREPAID_CARDS = false;

    // As the server has them
    double LIMIT_AMOUNT = std::numeric_limits<double>::quiet_NaN();
    double LIMIT_ACTUAL = std::numeric_limits<double>::quiet_NaN();
    QString LIMIT_CURRENCY {};
    QJsonArray pointers {};
    QJsonObject ppcard_plastic_currencies {}; // empty = none

    // Copies the keys that are there.
    void update(const QJsonObject& account);

private:
    void updateWallets(const QJsonValue& wallets);
};
