#pragma once

#include "screens/payments/PaymentsFormScreen.h"

class DDFieldButton;
class DepositeMyCardsSubView;
class PayWait;
class PaymentsPage;
class TabsPay;

// Brings money into the account: by a payment card on the server's page, by a bank transfer, or from an own card.
class PaymentsDepositeScreen : public PaymentsFormScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void onHide() override;
    void dispose() override;

protected:
    std::shared_ptr<PaymentsPage> page() const override { return m_page; }
    void createView() override;
    void drawView() override;
    void layOut() override;
    std::shared_ptr<PayWait> payment() const override { return m_wait; }

private:
    void fillTabs();
    void onTab();
    void updateCards();
    bool isOwnCard() const;

    void pickCurrency();
    void onCurrency(const QString& currency);

    void onProceed();
    void onAgreed(const QString& tab);
    void send(const char* type);
    void onWait();
    void onLimitReached();
    void onReply(const QJsonValue& data, const QString& callID);
    void onCardReply(const QJsonValue& data, const QString& callID);

    void openAddCard();
    void onSettled(const QString& status);
    void showInstructions(const QString& text);
    void copyInstructions();
    void mailInstructions();

    std::shared_ptr<TextField> m_title {};
    std::shared_ptr<TabsPay> m_tabs {};
    std::shared_ptr<DDFieldButton> m_currencyField {};
    std::shared_ptr<DepositeMyCardsSubView> m_myCards {};
    std::shared_ptr<PaymentsPage> m_page {};

    QString m_currency = QStringLiteral("");
    QString m_instructions {};
    std::shared_ptr<PayWait> m_wait {};
    bool m_isQuiet = false; // the request does not look busy
    bool m_isForgotten = false; // its reply opens nothing any more
};
