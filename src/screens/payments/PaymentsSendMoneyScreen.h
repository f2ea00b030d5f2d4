#pragma once

#include "screens/payments/PaymentsFormScreen.h"
#include "sys/payments/vo/PayRecord.h"

class DDAccountButton;
class DDFieldButton;
class FilterTabs;
class InputWithPrompt;
class PayMessageField;
class PayWait;
class ReceiverPhone;
class SendMoneySecureCodeItem;
class UserVO;

// Sends money to a phone number, to a wallet, or to the user whom the opener named.
class PaymentsSendMoneyScreen : public PaymentsFormScreen {
public:
    static constexpr int DESTINATION_PHONE = 0;
    static constexpr int DESTINATION_WALLET = 1;
    static constexpr int DESTINATION_UID = 2; // a UserVO

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void onHide() override;
    void dispose() override;

protected:
    void createView() override;
    void layOut() override;
    std::shared_ptr<PayWait> payment() const override { return m_transferWait; }

private:
    void repeat(const PayRecord& operation);
    void fillIn();

    // The destination
    void setDestinationType(int type);
    void updateReceiverLabel();
    void onTab(const QString& id);
    void onPasteWallet();

    // The money
    void pickWallet();
    void onWallet(const std::shared_ptr<PayRecord>& wallet);
    void pickCurrency();
    void onCurrency(const QString& currency);

    // Sending
    void onSend();
    QString problem(); // with what stands in the form, which it reads; "" when all is there
    void onCommission(const QString& callID, const QJsonValue& data);
    QString confirmation(const QString& commission) const;
    void send(const QJsonObject& transfer);
    void onWait();
    void onGivenUp(const QString& callID);
    void onComplete(const QString& callID);

    QJsonObject m_transfer {}; // as it is sent
    QJsonObject m_asked {}; // the one whose commission is to be confirmed
    int m_destinationType = DESTINATION_PHONE;
    std::shared_ptr<UserVO> m_user {};
    std::shared_ptr<PayWait> m_commissionWait {};
    std::shared_ptr<PayWait> m_transferWait {};

    std::shared_ptr<TextField> m_walletLabel {};
    std::shared_ptr<DDAccountButton> m_wallet {};
    std::shared_ptr<FilterTabs> m_tabs {};
    std::shared_ptr<TextField> m_receiverLabel {};
    std::shared_ptr<ReceiverPhone> m_phone {};
    std::shared_ptr<InputWithPrompt> m_receiverWallet {};
    std::shared_ptr<DDFieldButton> m_currency {};
    std::shared_ptr<PayMessageField> m_message {};
    std::shared_ptr<SendMoneySecureCodeItem> m_secureCode {};
};
