#pragma once

#include "screens/payments/PaymentsFormScreen.h"

class DDFieldButton;
class PaymentsTitleBar;
class PayMessageField;
class PayWait;

// Opens a wallet in a currency that the account has none in.
class PaymentsCreateWalletScreen : public PaymentsFormScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    void layOut() override;
    int formTop() const override;

private:
    void pickCurrency();
    void onCurrency(const QString& currency);
    void onComposing(bool composing);
    void create();
    void onWait();
    void onCreated(const QString& callID);
    void onError(const QString& callID, const QString& message);
    void report(const QString& title, const QString& text);

    std::shared_ptr<PaymentsTitleBar> m_bar {};
    std::shared_ptr<TextField> m_label {};
    std::shared_ptr<DDFieldButton> m_currency {};
    std::shared_ptr<PayMessageField> m_description {};
    std::shared_ptr<PayWait> m_wait {};
    QString m_chosen {}; // currency
};
