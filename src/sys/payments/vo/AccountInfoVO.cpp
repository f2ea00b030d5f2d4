/*
 * Merges an account reply into the object that the app keeps. Plain fields are read key by key,
 * the settings object is replaced whole, and the limits are refilled in place. Wallets are matched
 * by ACCOUNT_NUMBER, so that whoever holds a record sees its new fields.
 */
#include "sys/payments/vo/AccountInfoVO.h"

#include "sys/payments/vo/readFields.h"
#include "utils/findFirst.h"

std::shared_ptr<PayRecord> AccountInfoVO::wallet(const QString& accountNumber) const
{
    return findFirst(
        accounts, [&accountNumber](const auto& wallet) { return wallet->text("ACCOUNT_NUMBER") == accountNumber; });
}

void AccountInfoVO::update(const QJsonObject& account)
{
    readField(account, "CUSTOMER_NUMBER", CUSTOMER_NUMBER);
    readField(account, "FIRST_NAME", FIRST_NAME);
    readField(account, "LAST_NAME", LAST_NAME);
    readField(account, "PHONE", PHONE);
    readField(account, "EMAIL", EMAIL);
    readField(account, "ADDRESS", ADDRESS);
    readField(account, "ZIP", ZIP);
    readField(account, "CITY", CITY);
    readField(account, "COUNTRY", COUNTRY);
    readField(account, "yourcard-withdrawal", yourcard_withdrawal);
    readField(account, "disable_prepaid_cards", DISABLE_PREPAID_CARDS);
    readField(account, "LIMIT_AMOUNT", LIMIT_AMOUNT);
    readField(account, "LIMIT_ACTUAL", LIMIT_ACTUAL);
    readField(account, "LIMIT_CURRENCY", LIMIT_CURRENCY);
    readField(account, "pointers", pointers);
    readField(account, "ppcard_plastic_currencies", ppcard_plastic_currencies);
    // Without the key the wallets stay as they are; an empty list under it removes them all.
    if (account.contains("accounts"))
        updateWallets(account["accounts"]);
    if (account.contains("settings"))
        setting = make<SettingPWP>(account["settings"]);
    if (account.contains("limits")) {
        if (!accountLimits)
            accountLimits = make<AccountLimit>();
        accountLimits->update(account["limits"]);
    }
}

void AccountInfoVO::updateWallets(const QJsonValue& wallets)
{
    PayRecords latest = PayRecord::list(wallets);
    // The old record takes the new fields and the fresh one's place, so the order is the reply's.
    // With A and B known, a reply of B and C leaves the old B and a new C.
    for (auto& record : latest)
        if (const auto known = wallet(record->text("ACCOUNT_NUMBER"))) {
            known->fields = record->fields;
            record = known;
        }
    // Only now, because wallet() searches the old list during the loop.
    accounts = std::move(latest);
}
