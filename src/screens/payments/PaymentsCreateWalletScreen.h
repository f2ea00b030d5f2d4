#pragma once

#include "screens/payments/PaymentsTitledFormScreen.h"

class DDFieldButton;
class PayMessageField;
class PayWait;

// Opens a wallet in a currency that the account has none in.
class PaymentsCreateWalletScreen : public PaymentsTitledFormScreen {
public:
    void drawViewLang() override;
    void dispose() override;

protected:
    void createView() override;
    void layOut() override;
    QString title() const override;

private:
    void pickCurrency();
    void onCurrency(const QString& currency);
    void create();
    void onWait();
    void onAnswer(const QString& callID);

    std::shared_ptr<TextField> m_label {};
    std::shared_ptr<DDFieldButton> m_currency {};
    std::shared_ptr<PayMessageField> m_description {};
    std::shared_ptr<PayWait> m_wait {};
    QString m_chosen {}; // currency
};
