#pragma once

#include "screens/payments/PaymentsFormScreen.h"
#include "screens/payments/card/CardNotice.h"
#include "sys/payments/vo/PayCards.h"

class DDAccountButton;
class DDCardButton;
class DDFieldButton;
class PayRespond;
class PayWait;
class PaymentsPage;
class TabsPay;

// Takes money out of a wallet: to a bank account, to a prepaid card, or to an own bank card that was verified.
class PaymentsWithdrawalScreen : public PaymentsFormScreen {
public:
    bool imidiateSync() override;

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void onHide() override;
    void dispose() override;

protected:
    std::shared_ptr<PaymentsPage> page() const override { return m_page; }
    void createView() override;
    void drawView() override;
    void layOut() override;
    std::shared_ptr<PayWait> payment() const override { return m_withdrawalWait; }

private:
    void followNews(bool on);
    enum Type { Bank, Prepaid, Own };
    struct TypeEntry;
    static const TypeEntry types[3];
    // What stands between the wallet and the amount.
    struct CardArea {
        bool hasLabel = false;
        bool hasSelector = false;
        CardNotice::Content notice {};
        QString button {};
        void (PaymentsWithdrawalScreen::*onButton)() = nullptr;
    };

    // The form
    void repeat(const PayRecord& operation);
    void topUp(const PayRecord& card);
    void beginWith(const std::shared_ptr<PayRecord>& wallet);
    void fillTabs();
    Type type() const;
    void onTab();
    void pickWallet();
    void onWallet(const std::shared_ptr<PayRecord>& wallet);
    QString currency() const; // the wallet's, "" without one
    void clearAmount();

    // The commission
    void onKeyboard();
    void askCommission();
    QString question() const;
    void onCommission(const QString& callID, const QJsonValue& pairs);

    // The withdrawal
    void onProceed();
    void onRespond(const PayRespond& respond);
    void onSettled(const QString& status);
    void onWait();
    void onCardsWait();

    // Cards, in PaymentsWithdrawalCards.cpp
    CardArea cardArea() const;
    CardArea prepaidArea() const;
    CardArea ownArea() const;
    CardArea unreadArea() const;
    bool isVerified() const;
    void prepareCards();
    void reloadCards();
    void onCardOrdered();
    void loadCards();
    void onPrepaidCards(const QString& callID, const std::shared_ptr<PayCards>& cards)
    {
        onCards(Prepaid, callID, cards);
    }
    void onOwnCards(const QString& callID, const std::shared_ptr<PayCards>& cards) { onCards(Own, callID, cards); }
    void onCards(Type type, const QString& callID, const std::shared_ptr<PayCards>& cards);
    PayRecords offeredCards() const;
    void chooseRemembered();
    void pickCard();
    void onCard(const std::shared_ptr<PayRecord>& card);
    void setCard(const std::shared_ptr<PayRecord>& card);
    void onCardButton();
    void orderCard();
    void addCard();
    void verifyCard();
    void askForProof();
    void onProof(const QString& value, const QString& kind);
    void onProofPosted(bool error);
    void onPageClosed(const QString& address);

    std::shared_ptr<TextField> m_typeLabel {};
    std::shared_ptr<TabsPay> m_tabs {};
    std::shared_ptr<TextField> m_walletLabel {};
    std::shared_ptr<DDAccountButton> m_walletField {};
    std::shared_ptr<TextField> m_cardLabel {};
    std::shared_ptr<DDCardButton> m_cardField {};
    std::shared_ptr<CardNotice> m_notice {};
    std::shared_ptr<BitmapButton> m_cardButton {};
    std::shared_ptr<DDFieldButton> m_currencyField {};
    std::shared_ptr<TextField> m_commissionLine {};
    std::shared_ptr<PaymentsPage> m_page {};

    std::shared_ptr<PayRecord> m_wallet {};
    std::shared_ptr<PayRecord> m_card {}; // the one on show
    std::shared_ptr<PayCards> m_cards[3] {}; // by type; null until they are loaded
    QString m_rememberedDigits = QStringLiteral(""); // of a card to choose once the cards are there
    bool m_choosesFirst = false; // any prepaid card will do
    bool m_mustLoad = false; // the cards, once the tab is back
    bool m_isProving = false;
    QString m_commission {};
    QString m_asked {}; // what the commission was asked for last
    QString m_answered {}; // and what it is known for
    std::shared_ptr<PayWait> m_commissionWait {};
    std::shared_ptr<PayWait> m_withdrawalWait {};
    std::shared_ptr<PayWait> m_cardsWait {};
};
