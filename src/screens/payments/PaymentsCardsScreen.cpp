/*
 * Shows the user's cards by section in tabs, above buttons that order, add or activate a card.
 * Calls go out through three PayWaits and are answered by PayManager's signals; the handlers check
 * the call ID, hand the cards to m_cards and redraw through showCards. News of a changed card
 * leads to a fresh read, which a hidden tab puts off until it shows again. onWait keeps the
 * spinner and the input in step with the waits. The view and the waits have to exist before
 * followNews(true), because the handlers use them.
 */
#include "screens/payments/PaymentsCardsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/renderMainButton.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListPayCardAdvanced.h"
#include "gui/list/renderers/ListPayMyCardAdvanced.h"
#include "gui/list/renderers/PayRow.h"
#include "gui/tabs/FilterTabs.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Nodes.h"
#include "platform/TextField.h"
#include "screens/payments/PaymentsPage.h"
#include "screens/payments/card/renderCardButton.h"
#include "sys/payments/CardStatic.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/payments/SentPayments.h"
#include "sys/signals/follow.h"
#include "utils/Convert.h"
#include "vo/screen/CardScreenData.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
constexpr double widestList = 6; // fingers
constexpr double emptyTextSize = 0.34;
constexpr double paleButton = 0.5;
constexpr double activateShowTime = 0.3;

// What one section needs on screen. The id names its tab, and also goes out with a request for
// activation and to the order form as the tab to open. The end tells the tab bar which tab closes
// the row at the left or right, and is empty for those between.
struct SectionEntry {
    const char* id;
    LangText label;
    LangText emptyText;
    const char* end;
};

// By CardSections::Section
const SectionEntry sectionEntries[] = {
    {"virtual", Lang::TEXT_VIRTUAL, Lang::noCardsVirtual, FilterTabs::LEFT},
    {"plastic", Lang::TEXT_PLASTIC, Lang::noCardsPlastic, ""},
    {"mycard", Lang::TEXT_MY_CARDS, Lang::noCardsMYcard, ""},
    {"deactivated", Lang::TEXT_DEACTIVATED, Lang::noCardsDeactivated, FilterTabs::RIGHT},
};
// The order of the tabs. createView and drawViewLang both walk through it, which keeps labels and
// tabs in step.
constexpr CardSections::Section allSections[]
    = {CardSections::Virtual, CardSections::Plastic, CardSections::Own, CardSections::Deactivated};

// The button has no picture yet: drawButtons renders one whenever the width or the language
// changes.
std::shared_ptr<BitmapButton> makeWideButton(const Callback<QString>& onTap)
{
    const auto button = make<BitmapButton>();
    button->setStandartButtonParams();
    button->tapCallback = onTap;
    return button;
}
}

void PaymentsCardsScreen::createView()
{
    PaymentsTab::createView();
    const auto& account = PayManager::accountInfo();
    // Read once, when the view is made. The tab of own cards, its label and its calls all go by
    // this answer, so they cannot disagree later. Without account info the section is left out.
    m_hasOwnCards = account && account->yourcard_withdrawal;

    m_list = make<List>("PaymentsCardsScreen");
    m_list->setMask();
    m_list->setStartVerticalSpace(Config::MARGIN());
    m_list->S_ITEM_TAP.add(bind<&PaymentsCardsScreen::openCard>(this));
    m_tabs = make<FilterTabs>();
    m_tabs->setBackgroundColor(PayRow::GROUND);
    for (const auto section : allSections) {
        const SectionEntry& entry = sectionEntries[section];
        if (section != CardSections::Own || m_hasOwnCards)
            m_tabs->add(LangManager::eachFirstCharToUpperCase(entry.label), entry.id, section == m_section, entry.end);
    }
    m_tabs->S_ITEM_SELECTED.add(bind<&PaymentsCardsScreen::onTab>(this));
    m_emptyText = UIFactory::createLabel(emptyTextSize, AppTheme::GREY_MEDIUM);
    m_mainButton = makeWideButton(bind<&PaymentsCardsScreen::onMainButton>(this));
    m_activateButton = makeWideButton(bind<&PaymentsCardsScreen::askActivationPage>(this));
    m_activateButton->hide();
    m_spinner = make<Preloader>();
    m_page = make<PaymentsPage>(bind<&PaymentsCardsScreen::onPageClosed>(this));
    // The page comes last, so that it lies over the list and the buttons when it opens.
    for (const auto& node :
        Nodes {m_list->view(), m_tabs->view(), m_emptyText, m_mainButton, m_activateButton, m_spinner, m_page})
        _view->addChild(node);

    for (auto* wait : {&m_cardsWait, &m_ownCardsWait, &m_activationWait})
        *wait = make<PayWait>(bind<&PaymentsCardsScreen::onWait>(this));
    followNews(true);
}

// One list serves both directions: dispose passes false, so a signal added here is also let go of
// there.
void PaymentsCardsScreen::followNews(bool on)
{
    follow(PayManager::S_PPCARDS_RECEIVE, bind<&PaymentsCardsScreen::onCards>(this), on);
    follow(PayManager::S_MONEY_CARDS_RECEIVE, bind<&PaymentsCardsScreen::onOwnCards>(this), on);
    follow(PayManager::S_PPCARDS_ACTIVATE_RECEIVE, bind<&PaymentsCardsScreen::onActivationPage>(this), on);
    for (auto* changed : {&PayManager::S_PPCARD_ISSUE_RECEIVE, &PayManager::S_PPCARD_ACTIVATED,
             &PayManager::S_PPCARD_BLOCKED, &PayManager::S_PPCARD_UNBLOCKED, &PayManager::S_MYCARD_VERIFIED})
        follow(*changed, bind<&PaymentsCardsScreen::onChanged>(this), on);
    follow(PayManager::S_MONEY_CARDS_DELETE_RECEIVE, bind<&PaymentsCardsScreen::onChanged>(this), on);
    follow(SentPayments::S_FOUND, bind<&PaymentsCardsScreen::onChanged>(this), on);
    follow(PayManager::S_LOGGED_IN, bind<&PaymentsCardsScreen::loadCards>(this), on);
    follow(PayManager::S_PASS_AUTHORIZE_SUCESS, bind<&PaymentsCardsScreen::onPassword>(this), on);
    // Whether the main button is pale depends on these options, which may come after the first
    // drawing.
    follow(PayManager::S_SYSTEM_OPTIONS_READY, bind<&PaymentsCardsScreen::drawButtons>(this), on);
}

void PaymentsCardsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsTab::initScreen(data);
    load();
}

// --- Loading ---

// What is known shows at once, and is asked for anew.
void PaymentsCardsScreen::load()
{
    // Cards taken from the cache count as known, so onWait shows no spinner over them while the
    // call runs.
    if (const auto& cards = PayManager::cachedCardsData())
        m_cards.takeCards(*cards);
    const auto& ownCards = PayManager::cachedCardsDataMyCard();
    if (m_hasOwnCards && ownCards)
        m_cards.takeOwnCards(*ownCards);
    // The own cards are not asked for here: onCards does that once this call is answered.
    loadCards();
    showCards();
}

void PaymentsCardsScreen::loadCards()
{
    m_cardsWait->start([](const QString& callID) { return PayManager::callGetCards(callID, true); });
}

void PaymentsCardsScreen::loadOwnCards()
{
    m_ownCardsWait->start([](const QString& callID) { return PayManager::callGetMoneyCards(callID); });
}

void PaymentsCardsScreen::onCards(const QString& callID, const std::shared_ptr<PayCards>& cards)
{
    if (_isDisposed || !m_cardsWait->isFor(callID))
        return;
    // Goes out even if the answer brought no cards, and before showCards, so that onWait already
    // finds the second call running and can keep the spinner for a section of own cards not read
    // yet.
    if (m_hasOwnCards)
        loadOwnCards();
    // Without cards in the answer, those taken earlier stay.
    if (cards)
        m_cards.takeCards(*cards);
    showCards();
}

// An answer without cards falls back to the cache. If that has none either, the section stays
// unknown: the list is empty, but drawView does not write that there are no cards.
void PaymentsCardsScreen::onOwnCards(const QString& callID, const std::shared_ptr<PayCards>& cards)
{
    if (_isDisposed || !m_ownCardsWait->isFor(callID))
        return;
    // Nobody is told that he has none because they could not be read.
    if (const auto& known = cards ? cards : PayManager::cachedCardsDataMyCard())
        m_cards.takeOwnCards(*known);
    showCards();
}

// Who dismissed the question for it gets his cards after all. What still waits goes out again by itself.
void PaymentsCardsScreen::onPassword()
{
    if (!m_cardsWait->isRunning())
        loadCards();
}

// Who did not wait for it sees the cards as they were. A hidden tab reads them when it shows again.
void PaymentsCardsScreen::onChanged()
{
    if (!m_wasHidden)
        loadCards();
}

bool PaymentsCardsScreen::imidiateSync()
{
    if (m_hasOwnCards)
        loadOwnCards();
    else
        loadCards();
    return true;
}

void PaymentsCardsScreen::onWait()
{
    // The waits are forgotten during disposal, and a report from one of them must not touch parts
    // that are going away.
    if (_isDisposing)
        return;
    const bool isLoading = m_cardsWait->isRunning() || m_ownCardsWait->isRunning();
    // A null section has not been read yet, while an empty list is a known answer. So a refresh of
    // cards on show, or of a section known to be empty, runs without the spinner.
    if (isLoading && !m_cards.in(m_section))
        m_spinner->show(false);
    else
        m_spinner->hide();
    // The activation wait reports here too, and it locks the whole tab.
    updateInput();
}

// --- Sections ---

void PaymentsCardsScreen::onTab(const QString& id)
{
    for (const auto section : allSections)
        if (id == sectionEntries[section].id)
            m_section = section;
    // Emptied before showCards fills it, because the next section may need another renderer.
    m_list->clear();
    showCards();
}

// To be called after any change of m_cards or m_section. It fills the list, then brings the
// spinner and the input up to date, then the layout, whose height for the buttons depends on the
// section.
void PaymentsCardsScreen::showCards()
{
    const PayRecords* cards = m_cards.in(m_section);
    RendererClass face = rendererOf<ListPayCardAdvanced>;
    if (m_section == CardSections::Own)
        face = rendererOf<ListPayMyCardAdvanced>;
    m_list->updateData(cards ? *cards : PayRecords(), face);
    onWait();
    drawView();
}

void PaymentsCardsScreen::openCard(const std::shared_ptr<Object>& row)
{
    const auto card = std::dynamic_pointer_cast<PayRecord>(row);
    // The list hears touches through a page that lies over it.
    if (!card || !_isActivated || m_page->isOpen() || card->text("status") == CardStatic::STATUS_ORDERED)
        return;
    // Own cards have a details screen to themselves; the other sections share one. Both get the
    // card as CardScreenData.
    MobileGui::changeMainScreen(m_section == CardSections::Own ? Screens::PaymentsMyCardDetailsScreenNew
                                                               : Screens::PaymentsCardDetailsScreenNew,
        make<CardScreenData>(card));
}

// --- Buttons ---

void PaymentsCardsScreen::onMainButton()
{
    // The option that switches prepaid cards off stops ordering only. Own cards can still be
    // added, which is why drawButtons leaves the button pale just outside that section.
    if (m_section == CardSections::Own)
        m_page->openAddCard();
    else if (!PayManager::OPTION_PREPAID_CARDS_ACTION_DISABLED())
        orderCard();
}

void PaymentsCardsScreen::orderCard()
{
    const auto data = make<PaymentsScreenData>();
    data->backScreen = &Screens::PaymentsScreen;
    // The order form opens on the kind of card that was being looked at. It has no tab for
    // deactivated cards, so from there it keeps its default. Own cards do not get this far, as
    // onMainButton opens the page for them.
    if (m_section != CardSections::Deactivated) {
        data->autofillData = make<PaymentsAutofill>();
        data->autofillData->tabID = sectionEntries[m_section].id;
    }
    MobileGui::changeMainScreen(Screens::PaymentsCreateCardScreen, data);
}

// Layout, drawing and input all ask here, so the room kept for the second button, its look and its
// taps agree.
bool PaymentsCardsScreen::offersActivation() const
{
    return m_cards.showActivate() && (m_section == CardSections::Virtual || m_section == CardSections::Plastic);
}

void PaymentsCardsScreen::askActivationPage()
{
    // The section is read when the call goes out. updateInput switches the tabs off while this
    // waits, so the user cannot change it meanwhile.
    m_activationWait->start([this](const QString& callID) {
        return PayManager::callGetCardsActivate(sectionEntries[m_section].id, callID);
    });
}

void PaymentsCardsScreen::onActivationPage(const QString& callID, const QJsonValue& page)
{
    // An answer without an address opens nothing. Neither does one that comes after the tab was
    // hidden, because onHide forgets the wait.
    const QString url = Convert::toText(page["url"]);
    if (!_isDisposed && m_activationWait->isFor(callID) && !url.isEmpty())
        m_page->open({.url = url});
}

void PaymentsCardsScreen::onPageClosed(const QString& address)
{
    // Closing without an address has no outcome to show and no reason to read the cards again.
    if (_isDisposed || address.isEmpty())
        return;
    PaymentsPage::showCardOutcome(address);
    loadCards(); // one was added or activated there
}

// --- Looks ---

void PaymentsCardsScreen::drawView()
{
    if (_isDisposing)
        return;
    PaymentsTab::drawView();
    const int side = Config::FINGER_SIZE();
    // The strip at the bottom that belongs to the buttons. The list ends above it and starts one
    // finger down, below the tabs.
    const int bottom = buttonsHeight() + Config::APPLE_BOTTOM_OFFSET();
    _view->graphics().fillRect(0, _height - bottom + Config::MARGIN(), _width, bottom, AppTheme::WHITE);

    m_tabs->setWidthAndHeight(_width - Config::MARGIN() / 2, Config::fingers(0.85));
    m_tabs->view()->setX(Config::MARGIN() / 4);
    // A wide screen gets a centred list of limited width: with a finger of 50 and a width of 800
    // it is 300 wide and starts at 250.
    const int listWidth = std::min(_width, Config::fingers(widestList));
    // A very low view would otherwise give a height of zero or less.
    m_list->setWidthAndHeight(listWidth, std::max(1, _height - bottom - side));
    m_list->view()->setPosition((_width - listWidth) / 2, side);

    const PayRecords* cards = m_cards.in(m_section);
    m_emptyText->setText(cards && cards->empty() ? QString(sectionEntries[m_section].emptyText) : QString(""));
    // Halfway between the tabs and the buttons. With a height of 800, a bottom of 100 and tabs 40
    // high that is (700 + 40) / 2 = 370.
    const int middle = (_height - bottom + m_tabs->height()) / 2;
    m_emptyText->setPosition(int((_width - m_emptyText->width()) / 2), int(middle - m_emptyText->height() / 2));
    m_spinner->setPosition(_width / 2, middle);
    drawButtons();
    m_page->setSize(_width, _height);
}

// A phone that lies has no room for one above the other.
int PaymentsCardsScreen::buttonsHeight() const
{
    // With a finger of 50 and a gap of 20 a lying phone keeps 70, an upright one 90 for one button
    // and 160 for two.
    const int side = Config::FINGER_SIZE();
    const int gap = Config::DOUBLE_MARGIN();
    if (isLying())
        return side + gap;
    return offersActivation() ? 2 * side + 3 * gap : side + 2 * gap;
}

void PaymentsCardsScreen::drawButtons()
{
    const int gap = Config::DOUBLE_MARGIN();
    const bool areSideBySide = isLying() && offersActivation();
    // At a width of 640 and a gap of 20 two buttons get 290 each, activation at 20 and the main
    // one at 330. Otherwise a button is 600 wide.
    const int width = areSideBySide ? (_width - 3 * gap) / 2 : _width - 2 * gap;
    const int y = _height - Config::APPLE_BOTTOM_OFFSET() - (isLying() ? gap / 2 : gap) - Config::FINGER_SIZE();
    const bool isOwn = m_section == CardSections::Own;
    const QString text = isOwn ? Lang::BTN_ADD_NEW_CARD : Lang::TEXT_ISSUE_NEW_CARD;
    m_mainButton->setBitmapData(renderCardButton(text.toUpper(), width), true);
    m_mainButton->setAlpha(isOwn || !PayManager::OPTION_PREPAID_CARDS_ACTION_DISABLED() ? 1 : paleButton);
    m_mainButton->setPosition(areSideBySide ? 2 * gap + width : gap, y);

    m_activateButton->setBitmapData(renderMainButton(Lang::textActivate.text().toUpper(), width), true);
    // Upright, it stands one finger and a margin above the main button.
    m_activateButton->setPosition(gap, areSideBySide ? y : y - Config::FINGER_SIZE() - Config::MARGIN());
    // Stops here if nothing changed, since drawButtons runs with each layout and would start the
    // appearance over. After a change updateInput has to follow, because a button that has just
    // appeared is not active yet.
    if (offersActivation() == m_activateButton->getIsShown())
        return;
    if (offersActivation())
        m_activateButton->show(activateShowTime);
    else
        m_activateButton->hide();
    updateInput();
}

void PaymentsCardsScreen::drawViewLang()
{
    QStringList labels;
    // The same order and condition as in createView: the labels go over without ids, so one too
    // many or too few would shift the names of the tabs.
    for (const auto section : allSections)
        if (section != CardSections::Own || m_hasOwnCards)
            labels.push_back(LangManager::eachFirstCharToUpperCase(sectionEntries[section].label));
    m_tabs->updateLabels(labels);
    m_list->refresh();
    drawView();
}

// --- Life ---

void PaymentsCardsScreen::updateInput()
{
    // All goes off first and then back on as allowed, so this may be called after any change.
    // While the activation page is awaited everything stays off and the button carries the
    // spinner.
    const bool isWaiting = m_activationWait->isRunning();
    m_activateSpinner.showIn(isWaiting ? m_activateButton : nullptr);
    m_list->deactivate();
    m_tabs->deactivate();
    m_mainButton->deactivate();
    m_activateButton->deactivate();
    if (!_isActivated || isWaiting)
        return;
    m_list->activate();
    m_tabs->activate();
    m_mainButton->activate();
    if (offersActivation())
        m_activateButton->activate();
}

void PaymentsCardsScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsTab::activateScreen();
    // Follows the base call, because it reads _isActivated.
    updateInput();
    // A card may have been blocked, ordered or deleted meanwhile.
    if (std::exchange(m_wasHidden, false))
        load();
}

void PaymentsCardsScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsTab::deactivateScreen();
    updateInput();
}

// Only the activation is given up, since its answer would open a page over a tab that is not on
// show. Calls for cards go on, and their answers still fill m_cards.
void PaymentsCardsScreen::onHide()
{
    m_wasHidden = true;
    m_activationWait->forget();
    m_page->close();
}

void PaymentsCardsScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsTab::dispose();
    // The signals belong to PayManager and SentPayments, not to this screen, so they would go on
    // calling its handlers.
    followNews(false);
    for (const auto& wait : {m_cardsWait, m_ownCardsWait, m_activationWait})
        wait->forget();
    // The spinner leaves the button before the button itself is disposed.
    m_activateSpinner.showIn(nullptr);
    m_page->dispose();
    m_list->dispose();
    m_tabs->dispose();
    m_mainButton->dispose();
    m_activateButton->dispose();
    m_spinner->dispose();
}
