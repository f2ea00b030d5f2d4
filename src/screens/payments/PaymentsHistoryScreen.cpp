/*
 * Shows the account's operations ten at a time, narrowed by three selectors and a typed
 * destination. A changed filter leads to callHistory(1), a pull at the list to loadNextPage();
 * m_wait tracks the request, onHistory() takes the reply and showRows() hands the rows to the
 * list. callHistory() sets m_page one below m_askedPage, and the two are equal again once the page
 * has come. If it does not come, endFailed() shows what is there. The filter panel lies over the
 * list and follows its scrolling.
 */
#include "screens/payments/PaymentsHistoryScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/DDButton.h"
#include "gui/components/Preloader.h"
#include "gui/input/InputWithPrompt.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/ExpandedList.h"
#include "gui/list/renderers/ListPayHistory.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/TextField.h"
#include "screens/payments/appendPage.h"
#include "sys/auth/Auth.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/payments/SentPayments.h"
#include "sys/ws/WS.h"
#include "type/TransferType.h"
#include "utils/Convert.h"
#include "utils/PhoneNumbers.h"

namespace {
constexpr int pageSize = 10;
constexpr double beforeDestination = 1; // seconds without a key
int selectorHeight() { return Config::fingers(0.75); }
int pitch() { return Config::fingers(0.85); }
int spacing() { return Config::fingers(0.1); }
// Four rows, three selectors and the destination, with a space above, between and below them. In
// fingers this is 4 * 0.85 + 5 * 0.1 = 3.9; the last row begins at 3 * 0.85 + 4 * 0.1 = 2.95.
int panelHeight() { return 4 * pitch() + 5 * spacing(); }
int rowTop(int row) { return row * pitch() + (row + 1) * spacing(); }

// createView() chooses the first entry of each list to begin with, so the one for all types has to
// stay in front. The same holds for statuses() and dates().
PayPicker::Filters types()
{
    const auto type = [](LangText label, const char* id, IconId icon) {
        return make<SelectorItemData>(label, QString::fromLatin1(id), icon);
    };
    return {
        type(Lang::TEXT_ALL_TYPES, "", IconId::HistoryAll),
        type(Lang::TEXT_DEPOSIT, TransferType::DEPOSIT, IconId::HistoryDeposit),
        type(Lang::TEXT_INTERNAL_TRANSFER, TransferType::INTERNAL_TRANSFER, IconId::HistoryInternal),
        type(Lang::TEXT_WITHDRAWAL, TransferType::WITHDRAWAL, IconId::HistoryWithdrawal),
        type(Lang::TEXT_OUTGOING_TRANSFER, TransferType::OUTGOING_TRANSFER, IconId::HistoryOutgoing),
        type(Lang::TEXT_INCOMING_TRANSFER, TransferType::INCOMING_TRANSFER, IconId::HistoryIncoming),
        type(Lang::TEXT_PREPAID_CARD_ORDER, TransferType::ORDER_OF_PREPAID_CARD, IconId::HistoryCard),
    };
}

PayPicker::Filters statuses()
{
    return {
        make<SelectorItemData>(Lang::TEXT_ALL_STATUSES, ""),
        make<SelectorItemData>(Lang::TEXT_PENDING, "PENDING"),
        make<SelectorItemData>(Lang::TEXT_COMPLETED, "COMPLETED"),
        make<SelectorItemData>(Lang::TEXT_CANCELLED, "CANCELLED"),
    };
}

// The entry for all dates holds an empty object in place of a month, so filter() finds no
// first_day or last_day in it and leaves both dates empty.
PayPicker::Filters dates()
{
    PayPicker::Filters months = PayPicker::months();
    months.insert(months.begin(), make<SelectorItemData>(Lang::TEXT_FOR_ALL_DATES, QJsonObject()));
    return months;
}
}

// The entries are a function and not a list, so that each use builds them anew, with the months of
// that moment.
struct PaymentsHistoryScreen::Selector {
    LangText label;
    LangText title;
    PayPicker::Filters (*entries)();
};

// The order is that of m_choices, and filter() reads the choices by index: 0 is the type, 1 the
// status, 2 the month. Change them together.
const PaymentsHistoryScreen::Selector PaymentsHistoryScreen::selectors[3] = {
    {Lang::textType, Lang::TEXT_SELECT_TYPE, &types},
    {Lang::textStatus, Lang::TEXT_SELECT_STATUS, &statuses},
    {Lang::textDate, Lang::textDate, &dates},
};

void PaymentsHistoryScreen::createView()
{
    PaymentsTab::createView();
    m_list = make<ExpandedList>("PaymentsHistoryScreen");
    m_list->setMask();
    m_list->setStartVerticalSpace(panelHeight());
    m_panel = make<Sprite>();
    _view->addChild(m_list->view());
    _view->addChild(m_panel);
    for (std::size_t i = 0; i < m_choices.size(); ++i) {
        Choice& choice = m_choices[i];
        choice.label = UIFactory::createLabel(0.27, AppTheme::GREY_MEDIUM);
        choice.button = make<DDButton>(bind<&PaymentsHistoryScreen::choose>(this));
        // choose() gets this text back and turns it into the index for both selectors and
        // m_choices.
        choice.button->callbackParam = QString::number(i);
        choice.chosen = selectors[i].entries().front();
        m_panel->addChild(choice.label);
        m_panel->addChild(choice.button);
    }
    m_destination = make<InputWithPrompt>();
    m_destination->setMode(Input::MODE_DIGIT);
    m_destination->setLabelText(Lang::TEXT_PHONE_OR_WALLET);
    m_destination->S_CHANGED.add(bind<&PaymentsHistoryScreen::onDestination>(this));
    m_panel->addChild(m_destination->view());
    m_nothing = UIFactory::createLabel(0.27, AppTheme::GREY_MEDIUM);
    m_nothing->setVisible(false);
    m_panel->addChild(m_nothing);
    m_spinner = make<Preloader>();
    _view->addChild(m_spinner);

    m_wait = make<PayWait>(bind<&PaymentsHistoryScreen::onWait>(this));
    hear<PayManager::S_HISTORY>(bind<&PaymentsHistoryScreen::onHistory>(this));
    hear<PayManager::S_TRANSACTION_DETAILS>(bind<&PaymentsHistoryScreen::onDetails>(this));
    hear<WS::S_CONNECTED>(bind<&PaymentsHistoryScreen::onConnected>(this));
    hear<SentPayments::S_FOUND>(bind<&PaymentsHistoryScreen::onPaymentFound>(this));
    drawSelectors();
}

// --- Filters ---

void PaymentsHistoryScreen::drawSelectors()
{
    for (std::size_t i = 0; i < m_choices.size(); ++i) {
        auto& chosen = m_choices[i].chosen;
        // The language may be another one; a month may have left the list.
        const PayPicker::Filters entries = selectors[i].entries();
        // Compared by data, since each call of entries() makes new objects. Without a match the
        // old entry stays chosen and goes on filtering.
        const auto present = std::ranges::find(entries, chosen->data, &SelectorItemData::data);
        if (present != entries.end())
            chosen = *present;
        m_choices[i].label->setText(selectors[i].label + ":");
        m_choices[i].button->setText(chosen->label);
    }
}

void PaymentsHistoryScreen::choose(const QString& selector)
{
    const auto index = std::size_t(selector.toInt());
    // The callback keeps the screen in memory while the picker is open. It may be disposed of by
    // then, which onChosen() checks.
    PayPicker::filter(selectors[index].title, selectors[index].entries(),
        [keep = shared(this), index](const std::shared_ptr<SelectorItemData>& entry) { keep->onChosen(index, entry); });
}

void PaymentsHistoryScreen::onChosen(std::size_t selector, const std::shared_ptr<SelectorItemData>& entry)
{
    if (_isDisposed)
        return;
    m_choices[selector].chosen = entry;
    drawSelectors();
    loadAnew();
}

// What is typed is asked for once the user pauses; the rows stay until then.
void PaymentsHistoryScreen::onDestination()
{
    // Each change cancels the pending load, so a number typed without a pause of one second leads
    // to a single request.
    Delayed::cancel(bind<&PaymentsHistoryScreen::loadFirstPage>(this));
    Delayed::seconds(beforeDestination, bind<&PaymentsHistoryScreen::loadFirstPage>(this));
}

// Parts of a number and wallets are searched for as they stand; a whole number may begin with what is only dialled.
QString PaymentsHistoryScreen::destination() const
{
    const QString typed = m_destination->value();
    const QString phone = PhoneNumbers::valid(typed, QString::number(Auth::countryCode()));
    // If valid() gives 4917012345 for a typed 017012345, the end differs and the full number is
    // sent. For a typed 17012345 the end matches, so it is sent as typed, and so is what gives no
    // valid number.
    return phone.endsWith(typed) || phone.isNull() ? typed : phone;
}

PayHistoryFilter PaymentsHistoryScreen::filter() const
{
    const QJsonValue& month = m_choices[2].chosen->data;
    return {
        .status = m_choices[1].chosen->data.toString(),
        .type = m_choices[0].chosen->data.toString(),
        .dateFrom = month["first_day"].toString(),
        .dateTo = month["last_day"].toString(),
        .destination = destination(),
    };
}

// --- Pages ---

void PaymentsHistoryScreen::loadAnew()
{
    // The rows go before the reply comes, so none of the old filter stay on show, even if the
    // request fails.
    m_rows.clear();
    m_list->clear();
    movePanel();
    callHistory(1);
}

bool PaymentsHistoryScreen::imidiateSync()
{
    loadAnew();
    return true;
}

void PaymentsHistoryScreen::callHistory(int page)
{
    if (_isDisposed)
        return;
    // For page 3, m_page becomes 2, so after a failure loadNextPage() asks for 3 again. For page 1
    // it becomes 0, by which showRows() tells a failed load from an empty history.
    m_askedPage = page;
    m_page = page - 1;
    m_isCutOff = false;
    if (page == 1)
        m_list->reset();
    m_nothing->setVisible(false);
    const bool isSent = m_wait->start(
        [this, page](const QString& callID) { return PayManager::callHistory(callID, page, pageSize, filter()); });
    if (isSent)
        return;
    // Without a request there is no page to wait for, so the failure is settled here. The flag
    // lets onConnected() try again.
    m_isCutOff = true;
    endFailed();
}

// Who paid without an answer waits for it.
void PaymentsHistoryScreen::onConnected()
{
    // Only a first page is repeated by itself. A later one waits for the next pull, and the rows
    // before it stay.
    if (!_isDisposed && m_isCutOff && m_askedPage == 1)
        callHistory(1);
}

// The bank has made it after these operations were read.
void PaymentsHistoryScreen::onPaymentFound()
{
    // With further pages loaded, a new start at page 1 would drop the rows the user has paged
    // through. Before the first request m_askedPage is 0, and activateScreen() will ask anyway.
    if (!_isDisposed && m_askedPage == 1)
        callHistory(1);
}

void PaymentsHistoryScreen::loadNextPage()
{
    // m_pageCount starts at 1, so a first page that failed can be asked for again, as 0 < 1. Of
    // three pages the third is the last, as 3 < 3 is false.
    if (m_page < m_pageCount)
        callHistory(m_page + 1);
}

// endFailed() is put off by a frame so that onHistory() can first bring m_page up to m_askedPage.
// Called at once, it would take a page that is just arriving for a failed one.
void PaymentsHistoryScreen::onWait()
{
    if (m_wait->isRunning()) {
        m_spinner->show(false);
        return;
    }
    m_spinner->hide();
    // The reply follows at once, if there is one.
    Delayed::frames(1, bind<&PaymentsHistoryScreen::endFailed>(this));
}

void PaymentsHistoryScreen::onHistory(const QString& callID, const QJsonValue& data)
{
    // Stands before the check below, so that a reply without a call ID marks the page as cut off
    // even when it is then dropped.
    m_isCutOff |= callID.isEmpty();
    // The last condition drops a second reply to the same request, whose operations would
    // otherwise go to appendPage() again.
    if (_isDisposed || !m_wait->isFor(callID) || m_page == m_askedPage)
        return;
    const PayRecords operations = PayRecord::list(data["data"]);
    // Rows that are still on show are replaced only now that the new first page is here. The page
    // count is taken from this page alone.
    if (m_askedPage == 1) {
        m_rows.clear();
        m_pageCount = Convert::toInt32(data["page_count"]);
    }
    appendPage(m_rows, operations);
    m_page = m_askedPage;
    showRows();
}

// The next pull asks for the same page again.
void PaymentsHistoryScreen::endFailed()
{
    // By the time this runs the page may have come or a newer request may be running; then there
    // is nothing to settle.
    if (!_isDisposed && !m_wait->isRunning() && m_page != m_askedPage)
        showRows();
}

void PaymentsHistoryScreen::showRows()
{
    // No rows count as an empty history only after a page has come. The list then begins below the
    // message, otherwise right below the panel.
    const bool hasNothing = m_rows.empty() && m_page > 0;
    m_nothing->setVisible(hasNothing);
    m_list->setStartVerticalSpace(hasNothing ? int(m_nothing->y() + m_nothing->height()) : panelHeight());
    m_list->page = m_page;
    m_list->totalPages = m_pageCount;
    m_list->appendData(m_rows, rendererOf<ListPayHistory>);
    movePanel();
}

// A protected transfer is accepted by its code, perhaps after the user has left its details, or without an answer.
void PaymentsHistoryScreen::onDetails(const QString& uid, const QJsonValue& details)
{
    // The answer may be a bare 1 in place of an object, which counts as completed. One without a
    // status leaves the rows alone.
    const QString status = Convert::looseEquals1(details) ? "COMPLETED" : details["data"]["STATUS"].toString();
    if (_isDisposed || status.isEmpty())
        return;
    for (const auto& row : m_rows)
        if (row->text("UID") == uid && row->text("STATUS") != status) {
            row->set("STATUS", status);
            m_list->updateItem(row);
        }
}

void PaymentsHistoryScreen::openOperation(const std::shared_ptr<Object>& row)
{
    const auto operation = std::dynamic_pointer_cast<PayRecord>(row);
    if (!operation)
        return;
    operation->backScreen = &Screens::PaymentsScreen;
    MobileGui::changeMainScreen(Screens::PaymentsTransactionDetailsScreen, operation);
}

// --- Looks ---

void PaymentsHistoryScreen::movePanel() { m_panel->setY(std::min(0.0, m_list->getBoxY())); }

void PaymentsHistoryScreen::drawView()
{
    if (_isDisposing)
        return;
    PaymentsTab::drawView();
    m_list->setWidthAndHeight(_width, _height);
    m_panel->graphics().clear();
    m_panel->graphics().fillRect(0, 0, _width, panelHeight(), AppTheme::GREY_LIGHT);
    // With a width of 400 and a margin of 20, the selectors begin at 100, are 280 wide and end at
    // 380. The input below them begins at 22 and is 358 wide, so it ends at 380 too.
    const int left = _width / 4;
    for (int row = 0; row < int(m_choices.size()); ++row) {
        const Choice& choice = m_choices[std::size_t(row)];
        choice.button->setSize(_width - Config::DOUBLE_MARGIN() - left, selectorHeight());
        choice.button->setPosition(left, rowTop(row));
        choice.label->setPosition(
            Config::DOUBLE_MARGIN(), int(rowTop(row) + (selectorHeight() - choice.label->height()) / 2));
    }
    m_destination->setWidth(_width - 2 * Config::DOUBLE_MARGIN() - 2);
    m_destination->view()->setPosition(Config::DOUBLE_MARGIN() + 2, rowTop(int(m_choices.size())));
    m_nothing->setText(Lang::TEXT_NO_TRANSACTIONS);
    // The text has to be set before this, as centring needs its width in the current language.
    m_nothing->setPosition(int((_width - m_nothing->width()) / 2), panelHeight() + Config::DOUBLE_MARGIN());
    m_spinner->setPosition(_width / 2, _height / 2);
    // This may scroll the list, so movePanel() comes after it and takes the panel along. The panel
    // never goes below 0, so pulling the list down leaves it at the top.
    keepDestinationInSight();
    movePanel();
}

// Above a keyboard there may be room for nothing else.
void PaymentsHistoryScreen::keepDestinationInSight()
{
    // The bottom is measured within the panel; the position of the list's box shifts it into the
    // view. With a bottom of 340, a height of 300 and the box at 0, the box moves to -40, and the
    // field ends one spacing above the edge.
    const double bottom = m_destination->view()->y() + m_destination->height() + spacing();
    if (m_destination->getTextField()->hasFocus() && bottom + m_list->getBoxY() > _height)
        m_list->setBoxY(_height - bottom);
}

void PaymentsHistoryScreen::drawViewLang()
{
    // Comes before drawView(), which centres the labels by their height.
    drawSelectors();
    m_destination->setLabelText(Lang::TEXT_PHONE_OR_WALLET);
    m_list->refresh();
    drawView();
}

// --- Life ---

void PaymentsHistoryScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsTab::activateScreen();
    m_list->S_ITEM_TAP.add(bind<&PaymentsHistoryScreen::openOperation>(this));
    m_list->S_MOVING.add(bind<&PaymentsHistoryScreen::movePanel>(this));
    m_list->S_ASK_REFRESH.add(bind<&PaymentsHistoryScreen::loadNextPage>(this));
    m_list->activate();
    for (const Choice& choice : m_choices)
        choice.button->activate();
    m_destination->activate();
    // Once: the alert that tells of no connection leads here again.
    if (m_askedPage == 0)
        callHistory(1);
}

void PaymentsHistoryScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsTab::deactivateScreen();
    // Only input stops here. A running request and a load that waits for a pause in typing go on
    // until dispose().
    m_list->deactivate();
    for (const Choice& choice : m_choices)
        choice.button->deactivate();
    m_destination->deactivate();
}

void PaymentsHistoryScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsTab::dispose();
    // Ends what could still call back: the load that waits for a pause in typing, and the request
    // that m_wait tracks.
    Delayed::cancel(bind<&PaymentsHistoryScreen::loadFirstPage>(this));
    m_wait->forget();
    m_list->dispose();
    for (const Choice& choice : m_choices)
        choice.button->dispose();
    m_destination->dispose();
    m_spinner->dispose();
}
