#pragma once

#include "platform/Sprite.h"
#include "sys/payments/vo/PayRecord.h"

class BitmapButton;
class DDCardButton;
class PayCards;
class PayWait;
class TextField;

// The choice of an own bank card to take money from, below the form of a deposit. Only cards that the bank has verified
// are offered; who has none in the currency may add one.
class DepositeMyCardsSubView : public Sprite {
public:
    // `onAddNewCard` opens the page for it; `onChange` is told when the card or the height is another one.
    DepositeMyCardsSubView(const Callback<QString>& onAddNewCard, const Callback<>& onChange);

    // Loads the cards, unless they are there. Another currency drops the card.
    void show(const QString& currency);
    void hide();
    const std::shared_ptr<PayRecord>& card() const { return m_card; } // null = none
    void forgetCard();

    void drawView(int width);
    void drawViewLang();
    double height() const override;
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    bool offersNewCard() const;
    void onCards(const QString& callID, const std::shared_ptr<PayCards>& cards);
    void pickCard();
    void onCard(const std::shared_ptr<PayRecord>& card);
    void draw();
    void updateInput();

    Callback<QString> m_onAddNewCard;
    Callback<> m_onChange;
    std::shared_ptr<TextField> m_caption {};
    std::shared_ptr<DDCardButton> m_selector {};
    std::shared_ptr<BitmapButton> m_addNewCard {};
    std::shared_ptr<PayWait> m_wait {};
    // Null until they are there, without any after an error. The core drops its own with each question for the
    // password.
    std::shared_ptr<PayCards> m_cards {};
    std::shared_ptr<PayRecord> m_card {};
    QString m_currency = QStringLiteral("");
    int m_width = 0;
    bool m_isShown = false;
    bool m_isActive = false;
    bool m_isDisposed = false;
};
