/*
 * Lists one card's operations for a chosen type and month. The choice, the rows that came and the
 * list's offset live in one CardStatement, which travels as the back data when a row opens an
 * operation, so the way back finds the list as it was left. A new filter empties the rows and asks
 * anew, while activation shows kept rows or asks once if there are none. An answer counts if its
 * call ID belongs to m_wait. initScreen has to come before activation, since it sets m_statement.
 */
#include "screens/payments/PaymentsCardTransactionsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/DDButton.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/ExpandedList.h"
#include "gui/list/renderers/ListPayPPCardDetail.h"
#include "langs/Lang.h"
#include "platform/Settings.h"
#include "platform/TextField.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsNumberBar.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayNumbers.h"
#include "sys/payments/PayWait.h"
#include "type/TransferType.h"

namespace {
constexpr const char* holds = "holds";
constexpr double labelSize = 0.27;
// For the month button while holds are listed, when it cannot be tapped.
constexpr double unusedAlpha = 0.1;
constexpr int uidLength = 8; // of the operation that a credit came from, at the comment's end

int filterHeight() { return Config::fingers(0.75); }
int padding() { return Config::fingers(0.1); }
// Two rows of filters with a padding above, between and below them, hence three.
int filtersHeight() { return 2 * filterHeight() + 3 * padding(); }

PayPicker::Filters transactionTypes()
{
    // The first entry is the default of a new statement. The second value of each is sent as the
    // type, and isAboutHolds compares it with the constant to tell pending operations from the
    // rest.
    return {
        make<SelectorItemData>("All Transactions", "All"),
        make<SelectorItemData>("Debit Transaction", "debit"),
        make<SelectorItemData>("Credit Transaction", "credit"),
        make<SelectorItemData>("Pending Transactions", holds),
    };
}
}

void PaymentsCardTransactionsScreen::createView()
{
    PaymentsRowsScreen::createView();
    m_filters = make<Sprite>();
    _view->addChild(m_filters);
    m_type = make<DDButton>(bind<&PaymentsCardTransactionsScreen::pickType>(this));
    m_month = make<DDButton>(bind<&PaymentsCardTransactionsScreen::pickMonth>(this));
    const auto addLabel = [this](const QString& text) {
        const auto label = UIFactory::createLabel(labelSize, AppTheme::GREY_MEDIUM, text);
        m_filters->addChild(label);
        return label;
    };
    m_typeLabel = addLabel("Type:");
    m_monthLabel = addLabel("Date:");
    m_filters->addChild(m_type);
    m_filters->addChild(m_month);
    hear<PayManager::S_PPCARD_DETAILS_RECEIVE>(bind<&PaymentsCardTransactionsScreen::onTransactions>(this));
}

std::shared_ptr<PaymentsTitleBar> PaymentsCardTransactionsScreen::makeBar() const { return make<PaymentsNumberBar>(); }

// The same two heights as in drawView, which puts the filters right under the number bar; the list
// would slide under them if the two differed.
int PaymentsCardTransactionsScreen::listTop() const { return PaymentsNumberBar::fullHeight() + filtersHeight(); }

void PaymentsCardTransactionsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsRowsScreen::initScreen(data);
    // On the way back from an operation the data is the statement that onRowTap sent along, and it
    // is used as it is. Otherwise a new one is made for the opened card, with the way back copied
    // into it.
    m_statement = dataAs<CardStatement>();
    if (!m_statement) {
        const auto opened = dataAs<CardScreenData>();
        m_statement = opened ? make<CardStatement>(opened->card) : make<CardStatement>();
        m_statement->backScreen = data ? data->backScreen : nullptr;
        m_statement->backScreenData = data ? data->backScreenData : nullptr;
        // Both choices need a value from the start, because updateFilters and load read them
        // without asking whether they are set.
        m_statement->type = transactionTypes().front();
        m_statement->month = PayPicker::months().front();
    }
    m_bar->setData(Lang::TEXT_CARD_TRANSACTIONS, true,
        {{.id = "sync",
            .img = IconId::PaymentsRefreshIcon,
            .callback = bind<&PaymentsCardTransactionsScreen::load>(this)}});
    // The cast holds because makeBar makes a PaymentsNumberBar, so the two have to change
    // together.
    std::static_pointer_cast<PaymentsNumberBar>(m_bar)->setNumber(
        PayNumbers::grouped(m_statement->card->text("masked")));
    updateFilters();
}

// --- Filters ---

bool PaymentsCardTransactionsScreen::isAboutHolds() const { return m_statement->type->data.toString() == holds; }

void PaymentsCardTransactionsScreen::updateFilters()
{
    m_type->setText(m_statement->type->label);
    m_month->setText(m_statement->month->label);
    m_month->setAlpha(isAboutHolds() ? unusedAlpha : 1);
    // Both go off first and come back as allowed, so one method serves activation, deactivation
    // and a new type. After a change from holds to debit, for example, the month can be tapped
    // again.
    m_type->deactivate();
    m_month->deactivate();
    if (!_isActivated)
        return;
    m_type->activate();
    if (!isAboutHolds())
        m_month->activate();
}

void PaymentsCardTransactionsScreen::pickType()
{
    PayPicker::filter(
        "Select transactions type", transactionTypes(), answerTo<&PaymentsCardTransactionsScreen::onType>(this));
}

void PaymentsCardTransactionsScreen::onType(const std::shared_ptr<SelectorItemData>& type)
{
    m_statement->type = type;
    loadAnew();
}

void PaymentsCardTransactionsScreen::pickMonth()
{
    PayPicker::filter("Select date", PayPicker::months(), answerTo<&PaymentsCardTransactionsScreen::onMonth>(this));
}

void PaymentsCardTransactionsScreen::onMonth(const std::shared_ptr<SelectorItemData>& month)
{
    m_statement->month = month;
    loadAnew();
}

// --- Transactions ---

void PaymentsCardTransactionsScreen::loadAnew()
{
    if (_isDisposed)
        return;
    // The old rows belong to the old filter. Left in the statement, they would be listed by
    // activateScreen although the labels already name the new choice.
    m_statement->rows.clear();
    m_list->clear();
    updateFilters();
    load();
}

void PaymentsCardTransactionsScreen::load()
{
    // For debits this sends the type "debit" and loads "history"; for pending ones both the type
    // and what to load are "holds". The days of the chosen month go along in either case.
    const QJsonObject filter {
        {"type", m_statement->type->data},
        {"from", m_statement->month->data["first_day"]},
        {"to", m_statement->month->data["last_day"]},
        {"load", isAboutHolds() ? holds : "history"},
    };
    m_wait->start([this, &filter](const QString& callID) {
        return PayManager::callGetCardInfo(m_statement->card->text("id"), filter, callID);
    });
}

void PaymentsCardTransactionsScreen::onTransactions(const QJsonValue& transactions, const QString& callID)
{
    // An answer to another call, or one without data, changes nothing, so the rows listed before a
    // refresh stay.
    if (_isDisposed || !m_wait->isFor(callID) || transactions.isNull())
        return;
    PayRecords rows = PayRecord::list(transactions);
    for (const auto& row : rows)
        row->set("itype", "transaction");
    // An empty answer becomes a single title row. It is kept in the statement like real rows, so
    // coming back to it shows the message without another call.
    if (rows.empty())
        rows = {make<PayRecord>(QJsonObject {{"itype", "title"}, {"data", "No transactions"}})};
    m_statement->rows = rows;
    m_list->setData(rows, rendererOf<ListPayPPCardDetail>);
}

// A credit may tell which operation of a wallet it came from.
void PaymentsCardTransactionsScreen::onRowTap(const std::shared_ptr<PayRecord>& row, int)
{
    // An empty mark switches the link to operations off; otherwise the comment of a credit has to
    // contain it.
    const QString mark = Settings::text("CARD_CREDIT_MARK", "Payment operation");
    const QString comment = row->text("comment");
    if (row->text("type").toUpper() != TransferType::CREDIT || mark.isEmpty() || !comment.contains(mark))
        return;
    // Noted before leaving, because the statement goes along as back data and activateScreen
    // scrolls to this offset.
    m_statement->offset = m_list->getBoxY();
    // The operation is known by the last eight characters of the comment: "Payment operation
    // 12AB34CD" gives the UID "12AB34CD".
    const auto operation = make<PayRecord>(QJsonObject {{"UID", comment.right(uidLength)}});
    operation->backScreen = &Screens::PaymentsCardTransactionsScreen;
    operation->backScreenData = m_statement;
    MobileGui::changeMainScreen(Screens::PaymentsTransactionDetailsScreen, operation);
}

// --- Looks ---

void PaymentsCardTransactionsScreen::drawView()
{
    if (_isDisposing)
        return;
    PaymentsRowsScreen::drawView();
    m_filters->setY(PaymentsNumberBar::fullHeight());
    m_filters->graphics().clear();
    m_filters->graphics().fillRect(0, 0, _width, filtersHeight(), AppTheme::GREY_LIGHT);
    const auto place = [this](TextField& label, DDButton& button, int y) {
        // The button starts at a quarter of the width and ends two paddings before the edge. With
        // a width of 400 and a padding of 6 it runs from 100 to 388.
        button.setSize(_width * 3 / 4 - 2 * padding(), filterHeight());
        button.setPosition(_width / 4, y);
        label.setPosition(Config::DOUBLE_MARGIN(), int(y + (filterHeight() - label.height()) / 2));
    };
    place(*m_typeLabel, *m_type, padding());
    place(*m_monthLabel, *m_month, filterHeight() + 2 * padding());
}

void PaymentsCardTransactionsScreen::drawViewLang()
{
    m_bar->updateTitle(Lang::TEXT_CARD_TRANSACTIONS);
    PaymentsRowsScreen::drawViewLang();
}

// --- Life ---

void PaymentsCardTransactionsScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsRowsScreen::activateScreen();
    // Has to follow the base call, because it reads _isActivated to decide what may be tapped.
    updateFilters();
    // A filled list stays as it is. Rows that came with the statement are listed at their old
    // offset. Otherwise the transactions are asked for, but only the first time: m_isNew keeps a
    // later activation from repeating a call that brought nothing, which is left to the refresh
    // button.
    if (!m_list->data().empty())
        return;
    if (!m_statement->rows.empty()) {
        m_list->setData(m_statement->rows, rendererOf<ListPayPPCardDetail>);
        m_list->setBoxY(m_statement->offset);
    } else if (std::exchange(m_isNew, false)) {
        load();
    }
}

void PaymentsCardTransactionsScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsRowsScreen::deactivateScreen();
    updateFilters();
}

void PaymentsCardTransactionsScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsRowsScreen::dispose();
    m_type->dispose();
    m_month->dispose();
}
