#pragma once

#include "screens/payments/PaymentsFormScreen.h"
#include "sys/payments/vo/PayRecord.h"

class DDAccountButton;
class DDFieldButton;
class PayRespond;
class PayWait;

// Moves money between two of the user's own wallets, once he agrees to the rate.
class PaymentsInternalTransferScreen : public PaymentsFormScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void onHide() override;
    void dispose() override;

protected:
    void createView() override;
    void layOut() override;
    void onAccount() override;
    std::shared_ptr<PayWait> payment() const override { return m_transferWait; }

private:
    enum Direction { Debit, Credit };
    struct Side {
        std::shared_ptr<PayRecord> wallet {};
        std::shared_ptr<TextField> label {};
        std::shared_ptr<DDAccountButton> field {};
        std::shared_ptr<TextField> result {}; // what the transfer does to the wallet
    };

    void pickDebitWallet();
    void pickCreditWallet();
    void setWallet(Direction direction, const std::shared_ptr<PayRecord>& wallet);
    void pickCurrency();
    void setCurrency(const QString& currency);
    QString currencyOf(Direction direction) const;
    void updateAllowedCurrencies();

    QJsonObject transfer() const; // as the form stands
    void validateInputsAndGetRates();
    void onFocusOut();
    void renewRate();
    void onCurrencyRateReceive(const QString& callID, const QJsonValue& data);
    QString resultOf(Direction direction) const;

    void onProceed();
    void onAgreed(const QString& rateCallID);
    void onTransactionComplete(const QString& callID);
    void onWait();

    Side m_sides[2] {};
    std::shared_ptr<DDFieldButton> m_currencyField {};
    QString m_currency = QStringLiteral(""); // that of the amount

    QJsonObject m_transfer {}; // for which the latest rate was asked
    QJsonObject m_rate {}; // empty until it is there
    std::shared_ptr<PayWait> m_rateWait {};
    std::shared_ptr<PayWait> m_transferWait {};
};
