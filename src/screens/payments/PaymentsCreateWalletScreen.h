#pragma once

#include "screens/payments/PaymentsTitledFormScreen.h"

class DDFieldButton;
class PayMessageField;
class PayWait;

// Opens a wallet in a currency that the account has none in. Who is called away finds his choice and his words.
class PaymentsCreateWalletScreen : public PaymentsTitledFormScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void dispose() override;

protected:
    void createView() override;
    void layOut() override;
    QString title() const override;

private:
    // Lies in the screen's data, for the way back.
    struct Form : Object {
        QString currency {};
        QString description = "";
    };

    void pickCurrency();
    void onCurrency(const QString& currency);
    void create();
    void onWait();
    void onAnswer(const QString& callID);

    std::shared_ptr<TextField> m_label {};
    std::shared_ptr<DDFieldButton> m_currency {};
    std::shared_ptr<PayMessageField> m_description {};
    std::shared_ptr<PayWait> m_wait {};
    std::shared_ptr<Form> m_form {};
};
