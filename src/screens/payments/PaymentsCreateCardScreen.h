#pragma once

#include "screens/payments/PaymentsTitledFormScreen.h"

class DDAccountButton;
class DDFieldButton;
class FilterTabs;
class FormPicture;
class PayRespond;
class PayWait;

// Orders a prepaid card of the bank. Takes a PaymentsScreenData with the kind of card, or with an earlier order.
class PaymentsCreateCardScreen : public PaymentsTitledFormScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void dispose() override;

protected:
    void createView() override;
    void layOut() override;
    QString title() const override;

private:
    // The form
    void repeat(const PayRecord& order);
    bool isPlastic() const;
    void onType();
    void pickCurrency();
    void onCurrency(const QString& currency);
    void pickWallet();
    void onWallet(const std::shared_ptr<PayRecord>& wallet);
    int putAddress(int y);
    void drawAddress();
    void writeToSupport();
    void keepForm() const;

    // The commission
    void askCommission();
    void onCommission(const QJsonValue& pairs, const QString& callID);

    // The order
    void onContinue();
    void onTerms(int button);
    void onOrdered(const QString& callID, const PayRespond& respond, bool isDone);
    void onWait();

    std::shared_ptr<TextField> m_typeLabel {};
    std::shared_ptr<FilterTabs> m_type {};
    std::shared_ptr<TextField> m_currencyLabel {};
    std::shared_ptr<DDFieldButton> m_currencyField {};
    std::shared_ptr<TextField> m_walletLabel {};
    std::shared_ptr<DDAccountButton> m_walletField {};
    std::shared_ptr<TextField> m_commissionLine {};
    std::shared_ptr<TextField> m_addressLabel {};
    std::shared_ptr<FormPicture> m_address {};
    std::shared_ptr<BitmapButton> m_contact {};

    QString m_currency {};
    std::shared_ptr<PayRecord> m_wallet {};
    QString m_commission {};
    std::shared_ptr<PayWait> m_commissionWait {};
    std::shared_ptr<PayWait> m_orderWait {};
};
