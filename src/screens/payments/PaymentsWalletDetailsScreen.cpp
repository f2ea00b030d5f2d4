#include "screens/payments/PaymentsWalletDetailsScreen.h"

#include "MobileGui.h"
#include "gui/input/TextComposer.h"
#include "gui/list/ExpandedList.h"
#include "gui/list/renderers/ListPayWalletDetail.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "screens/payments/PaymentsNumberBar.h"
#include "screens/payments/appendPage.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayNumbers.h"
#include "sys/payments/PayWait.h"
#include "utils/Convert.h"

namespace {
constexpr const char* syncAction = "sync";
constexpr double longestSync = 30; // seconds
constexpr int longestDescription = 256;

QString numberOf(const PayRecord& wallet)
{
    return wallet.has("IBAN") ? wallet.text("IBAN") : PayNumbers::grouped(wallet.text("ACCOUNT_NUMBER"));
}
}

void PaymentsWalletDetailsScreen::createView()
{
    PaymentsRowsScreen::createView();
    m_list->S_ASK_REFRESH.add(bind<&PaymentsWalletDetailsScreen::loadNextPage>(this));
    hear<PayManager::S_WALLET_DETAILS>(bind<&PaymentsWalletDetailsScreen::onStatement>(this));
}

std::shared_ptr<PaymentsTitleBar> PaymentsWalletDetailsScreen::makeBar() const { return make<PaymentsNumberBar>(); }

int PaymentsWalletDetailsScreen::listTop() const { return PaymentsNumberBar::fullHeight(); }

void PaymentsWalletDetailsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsRowsScreen::initScreen(data);
    m_statement = dataAs<WalletStatement>();
    if (!m_statement) {
        m_statement = make<WalletStatement>();
        m_statement->wallet = dataAs<PayRecord>() ? dataAs<PayRecord>() : make<PayRecord>();
    }
    m_bar->setData(Lang::TEXT_WALLET_DETAILS, true,
        {{.id = syncAction,
            .img = IconId::PaymentsRefreshIcon,
            .callback = bind<&PaymentsWalletDetailsScreen::onSync>(this)}});
    std::static_pointer_cast<PaymentsNumberBar>(m_bar)->setNumber(numberOf(*m_statement->wallet));
    m_askedPage = m_statement->page;
}

void PaymentsWalletDetailsScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsRowsScreen::activateScreen();
    if (m_askedPage == 0) {
        load(1);
    } else if (m_list->data().empty() && !m_statement->rows.empty()) {
        showRows();
        m_list->setBoxY(m_statement->offset);
    }
}

// --- Pages ---

void PaymentsWalletDetailsScreen::onSync()
{
    m_statement->rows.clear();
    m_list->reset();
    m_list->clear();
    load(1);
}

void PaymentsWalletDetailsScreen::loadNextPage()
{
    if (!m_wait->isRunning() && m_statement->page < m_statement->pageCount)
        load(m_statement->page + 1);
}

void PaymentsWalletDetailsScreen::load(int page)
{
    m_askedPage = page;
    if (page == 1) {
        m_statement->page = 0;
        m_bar->showAnimationOverButton(syncAction, longestSync);
    }
    const bool isSent = m_wait->start([this, page](const QString& callID) {
        return PayManager::getWaletDetails(m_statement->wallet->text("ACCOUNT_NUMBER"), page, callID);
    });
    if (isSent)
        return;
    m_wait->forget(); // a late reply would be taken for this page
    endFailed();
}

void PaymentsWalletDetailsScreen::onWait()
{
    PaymentsRowsScreen::onWait();
    // The reply follows at once, if there is one.
    if (!_isDisposing && !m_wait->isRunning())
        Delayed::frames(1, bind<&PaymentsWalletDetailsScreen::endFailed>(this));
}

void PaymentsWalletDetailsScreen::onStatement(const QString& callID, const QJsonValue& data)
{
    if (_isDisposed || !m_wait->isFor(callID) || !data.isObject())
        return;
    PayRecords& rows = m_statement->rows;
    PayRecords entries = PayRecord::list(data["data"]);
    if (m_askedPage == 1) {
        m_list->reset();
        rows = {
            make<PayRecord>(
                QJsonObject {{"itype", "wallet"}, {"balance", data["balance"]}, {"currency", data["currency"]}}),
            make<PayRecord>(QJsonObject {{"itype", "description"}, {"description", data["description"]}}),
        };
        if (!entries.empty())
            rows.push_back(
                make<PayRecord>(QJsonObject {{"itype", "title"}, {"data", QString(Lang::TEXT_TRANSACTIONS)}}));
        m_statement->pageCount = Convert::toInt32(data["page_count"]);
    }
    for (const auto& entry : entries)
        entry->set("itype", "transaction");
    appendPage(rows, entries);
    m_statement->page = m_askedPage;
    m_bar->hideAnimation();
    showRows();
}

// The next pull asks for the same page again.
void PaymentsWalletDetailsScreen::endFailed()
{
    if (_isDisposed || m_wait->isRunning() || m_statement->page == m_askedPage)
        return;
    m_bar->hideAnimation();
    showRows();
}

void PaymentsWalletDetailsScreen::showRows()
{
    m_list->page = m_statement->page;
    m_list->totalPages = m_statement->pageCount;
    m_list->appendData(m_statement->rows, rendererOf<ListPayWalletDetail>);
    editUnfinished();
}

// --- Rows ---

void PaymentsWalletDetailsScreen::onRowTap(const std::shared_ptr<PayRecord>& row, int index)
{
    const QString kind = row->text("itype");
    if (kind == "transaction")
        openOperation(*row);
    else if (kind == "description")
        editDescription(row, index);
}

void PaymentsWalletDetailsScreen::openOperation(const PayRecord& entry)
{
    m_statement->offset = m_list->getBoxY();
    const auto operation
        = make<PayRecord>(QJsonObject {{"TYPE", entry.value("TYPE")}, {"UID", entry.value("PARENT_REF")}});
    operation->backScreen = &Screens::PaymentsWalletDetailsScreen;
    operation->backScreenData = m_statement;
    MobileGui::changeMainScreen(Screens::PaymentsTransactionDetailsScreen, operation);
}

void PaymentsWalletDetailsScreen::editDescription(const std::shared_ptr<PayRecord>& row, int index)
{
    m_editedRow = row;
    m_editedIndex = index;
    if (!m_composer) {
        m_composer = make<TextComposer>();
        m_composer->setMaxChars(longestDescription);
        m_composer->setScreen(_data);
    }
    m_composer->show(
        bind<&PaymentsWalletDetailsScreen::onComposed>(this), Lang::TEXT_EDIT_DESCRIPTION, row->text("description"));
}

void PaymentsWalletDetailsScreen::editUnfinished()
{
    if (!_isActivated || !TextComposer::isUnfinished(_data))
        return;
    const auto& rows = m_statement->rows;
    const auto row
        = std::ranges::find_if(rows, [](const auto& entry) { return entry->text("itype") == "description"; });
    if (row != rows.end())
        editDescription(*row, int(row - rows.begin()));
}

void PaymentsWalletDetailsScreen::onComposed(bool ok, const QString& text)
{
    m_composer->hide(ok);
    const auto row = std::exchange(m_editedRow, nullptr);
    if (ok) {
        const QString description = QString(text).replace('\n', ' ').replace('\r', ' ');
        row->set("description", description);
        m_list->updateItemByIndex(m_editedIndex);
        const QString number = m_statement->wallet->text("ACCOUNT_NUMBER");
        const auto& account = PayManager::accountInfo();
        if (const auto wallet = account ? account->wallet(number) : nullptr)
            wallet->set("DESCRIPTION", description);
        PayManager::callUpdateWalletDetails(number, description);
    }
}

// --- Life ---

// A statement's own way back is that of the operation.
void PaymentsWalletDetailsScreen::onBack() { MobileGui::changeMainScreen(Screens::PaymentsScreen, nullptr, 1); }

void PaymentsWalletDetailsScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsRowsScreen::dispose();
    if (m_composer)
        m_composer->dispose();
}
