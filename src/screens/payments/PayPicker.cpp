/*
 * Turns each choice the payments offer into a picker dialog: the public methods gather the rows,
 * name a title and a renderer, and hand all of it to pick(), which opens the dialog. What the user
 * picks comes back through the callback given by the caller, so nothing is returned and no state
 * is kept here. months() opens nothing; it builds rows that suit filter().
 */
#include "screens/payments/PayPicker.h"

#include "data/Value.h"
#include "gui/list/renderers/ListPayCard.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "gui/list/renderers/ListPayFilter.h"
#include "gui/list/renderers/ListPayMyCard.h"
#include "gui/list/renderers/ListPayWalletItem.h"
#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayReadiness.h"

#include <QDate>

namespace {
constexpr int monthsShown = 12;

template <class Row, class Chosen>
void pick(const ScreenClass& dialog, const QString& title, const std::vector<std::shared_ptr<Row>>& rows,
    RendererClass renderer, Chosen chosen)
{
    // An empty row means that nothing was chosen; it is dropped here, so no caller has to test for
    // null.
    const auto callback = [chosen](const std::shared_ptr<Row>& row) {
        if (row)
            chosen(row);
    };
    DialogManager::showDialog(
        dialog, pickerData<Row>({.title = title, .rows = rows, .renderer = renderer, .callback = callback}));
}
}

void PayPicker::wallet(OnRecord chosen)
{
    // Three cases: without account data nothing happens, an account without wallets gets an alert
    // in place of an empty dialog, and otherwise the wallets are offered.
    const auto& account = PayManager::accountInfo();
    if (account && account->accounts.empty())
        DialogManager::alert({.title = "No wallets", .text = "You have no created wallets in your account"});
    else if (account)
        pick(Screens::ScreenPayDialog, Lang::TEXT_SELECT_ACCOUNT, account->accounts, rendererOf<ListPayWalletItem>,
            chosen);
}

void PayPicker::currency(Answer<QString> chosen, const std::optional<QStringList>& currencies)
{
    // The server's options are needed only when the caller brings no list of its own.
    if (!currencies && !PayReadiness::checkOptions())
        return;
    std::vector<std::shared_ptr<TextValue>> rows;
    for (const QString& currency : currencies ? *currencies : PayManager::systemOptions()->currencyList)
        rows.push_back(make<TextValue>(currency));
    // A list from the caller opens the dialog even when it is empty, one from the server only when
    // it has rows.
    if (currencies || !rows.empty())
        pick(Screens::ScreenPayDialog, Lang::selectCurrency, rows, rendererOf<ListPayCurrency>,
            [chosen](const std::shared_ptr<TextValue>& currency) { chosen(currency->text); });
}

void PayPicker::card(const PayRecords& cards, OnRecord chosen)
{
    pick(Screens::ScreenPayDialog, Lang::TEXT_SELECT_ACCOUNT, cards, rendererOf<ListPayCard>, chosen);
}

void PayPicker::ownCard(const PayRecords& cards, OnRecord chosen)
{
    pick(Screens::ScreenPayMyCardDialog, Lang::TEXT_SELECT_ACCOUNT, cards, rendererOf<ListPayMyCard>, chosen);
}

void PayPicker::filter(const QString& title, const Filters& filters, Answer<std::shared_ptr<SelectorItemData>> chosen)
{
    pick(Screens::ScreenPayDialog, title, filters, rendererOf<ListPayFilter>, chosen);
}

PayPicker::Filters PayPicker::months()
{
    const QDate today = QDate::currentDate();
    // Counting from the first of the month keeps addMonths() from shortening a day such as the
    // 31st, and makes each result a "first_day" as it stands.
    const QDate first(today.year(), today.month(), 1);
    Filters months;
    for (int i = 0; i < monthsShown; ++i) {
        // On 15 March 2025 the step i = 3 gives 2024-12-01 to 2024-12-31, titled with the year
        // 2024.
        const QDate month = first.addMonths(-i);
        const QDate last(month.year(), month.month(), month.daysInMonth());
        const QJsonObject days {{"first_day", month.toString(Qt::ISODate)}, {"last_day", last.toString(Qt::ISODate)}};
        months.push_back(make<SelectorItemData>(
            Lang::getMonthTitleByIndex(month.month() - 1) + ' ' + QString::number(month.year()), days));
    }
    return months;
}
