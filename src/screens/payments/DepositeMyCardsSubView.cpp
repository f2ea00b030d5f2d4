/*
 * Lets the user choose one of his own cards in a currency, or offers to add one if he has none
 * there. show() takes the cards from the cache or asks for them, and onCards() receives the
 * answer. offersNewCard() then decides between the two looks, and draw(), height() and
 * updateInput() all go by it, so they agree. The owner is told through m_onChange when the cards
 * come or one is chosen, as both can change the look and the height.
 */
#include "screens/payments/DepositeMyCardsSubView.h"

#include "Config.h"
#include "gui/button/DDCardButton.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/TextField.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/card/renderCardButton.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr const char* verified = "VERIFIED";
int selectorHeight() { return Config::fingers(0.8); }
}

DepositeMyCardsSubView::DepositeMyCardsSubView(const Callback<QString>& onAddNewCard, const Callback<>& onChange)
    : m_onAddNewCard(onAddNewCard)
    , m_onChange(onChange)
{
}

void DepositeMyCardsSubView::construct()
{
    Sprite::construct();
    m_caption = UIFactory::createLabel(0.21, AppTheme::GREY_MEDIUM);
    m_selector = make<DDCardButton>(bind<&DepositeMyCardsSubView::pickCard>(this));
    m_addNewCard = make<BitmapButton>();
    m_addNewCard->setStandartButtonParams();
    m_addNewCard->scrollAlong();
    m_addNewCard->tapCallback = m_onAddNewCard;
    m_wait = make<PayWait>();
    PayManager::S_MONEY_CARDS_RECEIVE.add(bind<&DepositeMyCardsSubView::onCards>(this));
}

// --- Cards ---

void DepositeMyCardsSubView::show(const QString& currency)
{
    m_isShown = true;
    // A card chosen for one currency doesn't fit another. Showing the same currency again keeps
    // the choice.
    if (currency != m_currency)
        forgetCard();
    m_currency = currency;
    m_cards = PayManager::cachedCardsDataMyCard();
    // Asks just when the cache is empty and no earlier request is on its way, so showing the view
    // repeatedly doesn't pile up calls.
    if (!m_cards && !m_wait->isRunning())
        m_wait->start([](const QString& callID) { return PayManager::callGetMoneyCards(callID); });
    draw();
}

void DepositeMyCardsSubView::hide()
{
    m_isShown = false;
    m_cards = nullptr;
    m_currency = QStringLiteral("");
    forgetCard();
    updateInput();
}

void DepositeMyCardsSubView::forgetCard()
{
    m_card = nullptr;
    m_selector->setValue();
}

void DepositeMyCardsSubView::onCards(const QString& callID, const std::shared_ptr<PayCards>& cards)
{
    // The signal is shared, so answers to other calls arrive here too, as do late ones after
    // hide().
    if (m_isDisposed || !m_isShown || !m_wait->isFor(callID))
        return;
    // An answer without cards becomes an empty set. Null is kept for "not known yet", on which
    // pickCard() asks again.
    m_cards = cards ? cards : make<PayCards>();
    draw();
    m_onChange();
}

bool DepositeMyCardsSubView::offersNewCard() const
{
    // Cards of whatever status count here, while pickCard() passes on the verified ones alone.
    // With a single unverified card the selector therefore stays, and the picker gets an empty
    // list.
    return m_cards && !m_currency.isEmpty() && !m_card && m_cards->in(m_currency).empty();
}

void DepositeMyCardsSubView::pickCard()
{
    if (!m_cards) {
        show(m_currency); // the password was not given, or there was no connection
        return;
    }
    PayRecords cards = m_cards->in(m_currency);
    // Works on a list of its own, so m_cards keeps the other cards. The status is compared in
    // capitals: "verified" passes as well.
    std::erase_if(cards, [](const auto& card) { return card->text("status").toUpper() != QLatin1String(verified); });
    PayPicker::ownCard(cards, answerTo<&DepositeMyCardsSubView::onCard>(this));
}

void DepositeMyCardsSubView::onCard(const std::shared_ptr<PayRecord>& card)
{
    // The picker may answer after the view was hidden or disposed.
    if (m_isDisposed || !m_isShown)
        return;
    // The picker's entry for a new card comes back as a record, too, told apart by its type. It
    // must not become the chosen card.
    if (card->text("type") == QLatin1String(PayPicker::ADD_NEW_CARD)) {
        m_onAddNewCard({});
        return;
    }
    m_card = card;
    m_selector->setValue(card->fields);
    m_onChange();
}

// --- Looks ---

void DepositeMyCardsSubView::drawView(int width)
{
    if (width == m_width || width < 1)
        return;
    m_width = width;
    draw();
}

void DepositeMyCardsSubView::drawViewLang()
{
    m_selector->updateDefaultLabel();
    draw();
}

double DepositeMyCardsSubView::height() const
{
    // With a caption of 30, a margin of 10 and a selector of 80, this is 120. The caption gets its
    // text in draw(), so its height counts after that.
    return offersNewCard() ? Config::FINGER_SIZE() : m_caption->height() + Config::MARGIN() + selectorHeight();
}

void DepositeMyCardsSubView::draw()
{
    if (m_isDisposed || m_width < 1)
        return;
    // The two looks share the same place, so the old one goes before the new one is added.
    removeChildren();
    if (offersNewCard()) {
        m_addNewCard->setBitmapData(renderCardButton(Lang::BTN_ADD_NEW_CARD, m_width), true);
        addChild(m_addNewCard);
    } else {
        m_caption->setText(Lang::TEXT_MY_CARDS);
        m_selector->setSize(m_width, selectorHeight());
        m_selector->setY(int(m_caption->height()) + Config::MARGIN());
        addChild(m_caption);
        addChild(m_selector);
    }
    updateInput();
}

// --- Life ---

void DepositeMyCardsSubView::updateInput()
{
    // At most one of the two takes taps. Without a currency neither does, as offersNewCard()
    // demands one as well.
    setActive(m_isActive && m_isShown && offersNewCard(), m_addNewCard);
    setActive(m_isActive && m_isShown && !offersNewCard() && !m_currency.isEmpty(), m_selector);
}

void DepositeMyCardsSubView::activate()
{
    m_isActive = true;
    updateInput();
}

void DepositeMyCardsSubView::deactivate()
{
    m_isActive = false;
    updateInput();
}

void DepositeMyCardsSubView::dispose()
{
    m_isDisposed = true;
    PayManager::S_MONEY_CARDS_RECEIVE.remove(bind<&DepositeMyCardsSubView::onCards>(this));
    m_wait->forget();
    // Both are disposed of by hand, since draw() has no more than one of them as a child at a
    // time.
    m_selector->dispose();
    m_addNewCard->dispose();
}
