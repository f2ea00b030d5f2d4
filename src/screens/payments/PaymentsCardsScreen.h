/*
 * Declares a payments tab that keeps cards in sections, shows one section at a time and offers to
 * order, add or activate a card. Its handlers take the answers of PayManager's calls into m_cards
 * and redraw, while the overrides build, lay out, switch on and tear down the view.
 */
#pragma once

#include "screens/payments/ButtonSpinner.h"
#include "screens/payments/PaymentsTab.h"
#include "screens/payments/card/CardSections.h"

class BitmapButton;
class FilterTabs;
class List;
class PaymentsPage;
class PayWait;
class Preloader;
class TextField;

// The cards that the bank issues to the user, those that he ordered, and his own cards of other banks.
class PaymentsCardsScreen : public PaymentsTab {
public:
    bool imidiateSync() override;

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void onHide() override;
    void dispose() override;

protected:
    std::shared_ptr<PaymentsPage> page() const override { return m_page; }
    void createView() override;
    void drawView() override;

private:
    void followNews(bool on);
    // Loading
    void load();
    void loadCards();
    void loadOwnCards();
    void onCards(const QString& callID, const std::shared_ptr<PayCards>& cards);
    void onOwnCards(const QString& callID, const std::shared_ptr<PayCards>& cards);
    void onPassword();
    void onChanged();
    void onWait();

    // Sections
    void onTab(const QString& id);
    void showCards();
    void openCard(const std::shared_ptr<Object>& row);

    // Buttons
    void onMainButton();
    void orderCard();
    bool offersActivation() const;
    void askActivationPage();
    void onActivationPage(const QString& callID, const QJsonValue& page);
    void onPageClosed(const QString& address);
    // A square view counts as upright.
    bool isLying() const { return _width > _height; }
    int buttonsHeight() const;
    void drawButtons();
    void updateInput();

    // Holds what was read so far; a section not read yet is told apart from an empty one.
    CardSections m_cards {};
    CardSections::Section m_section = CardSections::Virtual;
    bool m_hasOwnCards = false; // the account may have some
    // Set by onHide and cleared by activateScreen, which then loads again. While it is set,
    // onChanged reads nothing.
    bool m_wasHidden = false;

    std::shared_ptr<List> m_list {};
    std::shared_ptr<FilterTabs> m_tabs {};
    std::shared_ptr<TextField> m_emptyText {};
    std::shared_ptr<BitmapButton> m_mainButton {};
    std::shared_ptr<BitmapButton> m_activateButton {};
    ButtonSpinner m_activateSpinner {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<PaymentsPage> m_page {};
    // One wait for each kind of call, so that an answer is matched with its own kind and the kinds
    // can run side by side.
    std::shared_ptr<PayWait> m_cardsWait {};
    std::shared_ptr<PayWait> m_ownCardsWait {};
    std::shared_ptr<PayWait> m_activationWait {};
};
