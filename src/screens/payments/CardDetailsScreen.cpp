/*
 * Lays out a card's face, its details and the buttons for what its status allows, and lets one
 * request run at a time. Subclasses supply the actions and the face. createView() makes a button
 * for each action once, and layOut() picks the ones to show whenever it runs, so a new status
 * changes the choice. A tap goes through onTap() to the action, which may call send() or
 * sendIfSure(); PayWait then reports back to onWait(), which marks the tapped button as busy.
 */
#include "screens/payments/CardDetailsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/renderMainButton.h"
#include "gui/list/renderers/IListPayCardAdvanced.h"
#include "langs/Lang.h"
#include "screens/payments/FormPicture.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/leaveWhenChanged.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
constexpr double infoSize = 0.38;
constexpr double growTime = 0.3;
constexpr double firstGrowth = 0.7; // seconds after the screen
constexpr double nextGrowth = 0.2; // after the one before

QString infoAbout(const PayRecord& card)
{
    const QString programme = card.text("programme");
    // Without a programme there is nothing to tell, and layOut() leaves the label out.
    if (programme.isEmpty())
        return {};
    const QString currency = ' ' + PayCards::currencyOf(card);
    QStringList lines {
        Lang::textBalance + ": " + card.text("balance") + currency,
        Lang::textAvailable + ": " + card.text("available") + currency,
        Lang::textValid + ": " + card.text("valid"),
    };
    if (programme == "virtual")
        lines.push_back(Lang::TEXT_SECURITY_CODE + ": " + card.text("code"));
    return lines.join('\n');
}
}

void CardDetailsScreen::createView()
{
    PaymentsTitledFormScreen::createView();
    m_wait = make<PayWait>(bind<&CardDetailsScreen::onWait>(this));
    m_face = make<FormPicture>();
    addField(m_face);
    m_info = addLabel();
    m_info->setFormat({.size = infoSize * Config::FINGER_SIZE(), .colour = AppTheme::GREY_DARK});
    for (const Action& action : actions()) {
        const auto button = make<BitmapButton>();
        button->setStandartButtonParams();
        button->scrollAlong();
        // The button's own index in m_offers, taken before it is pushed: "0" for the first.
        // onTap() finds the action by it, so the order must not change afterwards.
        button->callbackParam = QString::number(m_offers.size());
        button->tapCallback = bind<&CardDetailsScreen::onTap>(this);
        addField(button);
        m_offers.push_back({action, button});
    }
}

void CardDetailsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsTitledFormScreen::initScreen(data);
    // Never null after this, since card() reads through it unchecked.
    m_opened = dataAs<CardScreenData>() ? dataAs<CardScreenData>() : make<CardScreenData>();
}

QString CardDetailsScreen::title() const { return Lang::BTN_CARD_DETAILS; }

void CardDetailsScreen::showDetails(const std::shared_ptr<PayRecord>& details)
{
    m_details = details;
    // Draws again, because the details may bring another status and with it other buttons.
    drawView();
}

// --- Looks ---

bool CardDetailsScreen::isOffered(const Action& action) const
{
    const auto& options = PayManager::systemOptions();
    // As long as the options haven't come, no action counts as withdrawn.
    const bool isOff = action.canBeOff && options && options->pp_cards_actions_disabled;
    // The details' status goes before the one from the list. The comparison is exact, upper and
    // lower case included.
    return !isOff && action.statuses.contains((m_details ? m_details : card())->text("status"));
}

void CardDetailsScreen::layOut()
{
    const PayRecord& shown = m_details ? *m_details : *card();
    const int width = wholeRow().width;
    const int gap = 2 * Config::MARGIN();
    m_face->show(UI::getSnapshot(makeFace()->fillWithData(shown, width)));
    int y = put(m_face, wholeRow(), Config::DOUBLE_MARGIN()) + gap;
    if (const QString info = infoAbout(shown); !info.isEmpty()) {
        m_info->setText(info);
        y = put(m_info, wholeRow(), y) + gap;
    }
    double growth = firstGrowth;
    for (Offer& offer : m_offers) {
        // Remembers the last layout, so that a redraw lets just the newly offered buttons grow in
        // and leaves the others still.
        const bool wasOnShow = std::exchange(offer.isOnShow, isOffered(offer.action));
        if (!offer.isOnShow)
            continue;
        offer.button->setBitmapData(renderMainButton(offer.action.text, width), true);
        if (!wasOnShow) {
            offer.button->hide();
            offer.button->show(growTime, growth);
        }
        // Counted for buttons already on show as well. Of three offered, the delays are 0.7, 0.9
        // and 1.1 seconds; if just the third is new, it still waits 1.1.
        growth += nextGrowth;
        y = put(offer.button, wholeRow(), y) + Config::MARGIN();
    }
}

// --- Actions ---

void CardDetailsScreen::onTap(const QString& index)
{
    // Set before the action runs, as a request it sends makes busyButton() ask for this one.
    m_tapped = std::size_t(index.toInt());
    m_offers[m_tapped].action.onTap();
}

std::shared_ptr<BitmapButton> CardDetailsScreen::busyButton() const { return m_offers[m_tapped].button; }

// Scrolling must not leave it by chance; the arrow still does.
void CardDetailsScreen::onWait()
{
    setBusy(m_wait->isRunning());
    allowSwipe(!m_wait->isRunning());
}

void CardDetailsScreen::send(const Request& request)
{
    // The dialog of sendIfSure() keeps the screen alive and may be answered after it was disposed.
    // A request made while another runs is dropped, not queued.
    if (!_isDisposed && !m_wait->isRunning())
        m_wait->start(request);
}

void CardDetailsScreen::sendIfSure(const QString& question, const QString& button, const Request& request)
{
    DialogManager::alert({
        .title = Lang::ALERT_ARE_YOU_SURE,
        .text = question,
        .buttons = {button, Lang::textCancel},
        .callback = ifAgreed([keep = shared(this), request] { keep->send(request); }),
    });
}

void CardDetailsScreen::topUp()
{
    const auto data = make<PaymentsScreenData>();
    data->autofillData = make<PaymentsAutofill>();
    // The card that the screen was opened with goes along, so the user needn't choose it again.
    data->autofillData->card = card();
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_WITHDRAWAL, data);
}

void CardDetailsScreen::onBack() { leaveWhenChanged(bind<&CardDetailsScreen::leave>(this)); }

void CardDetailsScreen::leave() { MobileGui::changeMainScreen(Screens::PaymentsScreen, nullptr, 1); }
