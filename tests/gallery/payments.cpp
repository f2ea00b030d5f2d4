/*
 * Shows the list renderers of the payment screens on four gallery pages: wallets, cards, history
 * and details. The rows are PayRecord objects around JSON objects with the field names that the
 * renderers read. A page describes one typical record and derives its variants by with(), which
 * replaces or adds single fields, so a variant states just what makes it different. show() then
 * puts the rows on the board under a caption, on the ground colour of payment rows.
 */
#include "Config.h"
#include "Gallery.h"
#include "data/SelectorItemData.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListPayCardAdvanced.h"
#include "gui/list/renderers/ListPayFilter.h"
#include "gui/list/renderers/ListPayHistory.h"
#include "gui/list/renderers/ListPayMyCard.h"
#include "gui/list/renderers/ListPayMyCardAdvanced.h"
#include "gui/list/renderers/ListPayPPCardDetail.h"
#include "gui/list/renderers/ListPayTransactionDetail.h"
#include "gui/list/renderers/ListPayWalletDetail.h"
#include "gui/list/renderers/ListPayWalletItem.h"
#include "gui/list/renderers/ListPayWalletItemAdvanced.h"
#include "langs/Lang.h"
#include "showRows.h"
#include "sys/payments/vo/PayRecord.h"

#include <QJsonArray>

namespace {
// One fixed time for all operations here, so the data of a page doesn't depend on the day it is
// shown.
constexpr double time = 1488701222;
constexpr const char* longText = "Do you really want to leave the chat? Its messages are lost.";
constexpr const char* cardNumber = "529900******1234";

// Fixes the background for this file and passes the rest on to showRows(). pressedRow is an index
// into rows, counted from 0; the default of -1 matches no row.
std::shared_ptr<List> show(
    GalleryBoard& board, const char* caption, const List::Rows& rows, RendererClass renderer, int pressedRow = -1)
{
    return showRows(board, caption, rows, renderer, pressedRow, PayRow::GROUND);
}

std::shared_ptr<PayRecord> record(const QJsonObject& fields) { return make<PayRecord>(fields); }

// The base comes in by value, so the caller's object stays as it was and can serve for further
// variants. A field in both takes the value from others: the wallet with CURRENCY set to CHF keeps
// its balance of 1234.56. An empty {} as value doesn't remove the field but leaves it there as
// null.
std::shared_ptr<PayRecord> with(QJsonObject fields, const QJsonObject& others)
{
    for (auto field = others.begin(); field != others.end(); ++field)
        fields.insert(field.key(), field.value());
    return record(fields);
}

void wallets(GalleryBoard& board)
{
    const QJsonObject wallet {{"ACCOUNT_NUMBER", "2003004005000018"}, {"BALANCE", "1234.56"}, {"CURRENCY", "EUR"},
        {"DESCRIPTION", say("Every day")}};
    const auto bank = with(wallet, {{"IBAN", "CH5308888000123456789"}, {"CURRENCY", "CHF"}, {"DESCRIPTION", ""}});
    // Twelve digits before the point and a long description compete for the width of one row.
    const auto rich = with(wallet, {{"BALANCE", "123456789012.00"}, {"DESCRIPTION", say(longText)}});
    // Both lists below share these records and differ only in the renderer.
    const List::Rows rows {record(wallet), bank, rich};
    show(board, "Wallets to choose: pressed, with an IBAN, a balance that leaves no room", rows,
        rendererOf<ListPayWalletItem>, 0);
    show(board, "Wallets", rows, rendererOf<ListPayWalletItemAdvanced>);
    // The last two filters are equal, and the one at index 2 is pressed, so both states can be
    // compared.
    show(board, "Filters",
        {make<SelectorItemData>(say("Deposit"), "", IconId::HistoryDeposit), make<SelectorItemData>("2026", ""),
            make<SelectorItemData>("2026", "")},
        rendererOf<ListPayFilter>, 2);
}

void cards(GalleryBoard& board)
{
    const QJsonObject card {{"masked", cardNumber}, {"programme", "virtual"}, {"status", "A"},
        {"status_name", "Active"}, {"valid", "12/28"}, {"available", "80.00"}, {"currency", "EUR"}};
    // The ordered card has null for its validity and its balance and a number of asterisks only,
    // but a date of creation instead.
    show(board, "Prepaid cards: virtual, plastic, ordered",
        {record(card), with(card, {{"programme", "PLASTIC"}}),
            with(card,
                {{"status", "O"}, {"status_name", "Ordered"}, {"masked", "****************"}, {"valid", {}},
                    {"available", {}}, {"created", "2026-01-05"}})},
        rendererOf<ListPayCardAdvanced>);
    // The user's own cards come with other field names than the prepaid ones: "number" and "ccy"
    // in place of "masked" and "currency".
    const QJsonObject own {{"number", "411111******1111"}, {"ccy", "EUR"}, {"status", "VERIFIED"},
        {"status_name", "Verified"}, {"type", "Debit"}, {"valid", "09/29"}};
    show(board, "The user's own", {record(own)}, rendererOf<ListPayMyCardAdvanced>);
    // The first two rows are the same record, with index 1 pressed. The record that has nothing
    // but a number of 0 is the entry for a new card, and the last one brings in the field names of
    // an own card.
    show(board, "Cards to choose: pressed, a new one",
        {record(card), record(card), record({{"number", 0}}), record(own)}, rendererOf<ListPayCard>, 1);
    show(board, "Own cards to choose", {record(own)}, rendererOf<ListPayMyCard>);
}

void history(GalleryBoard& board)
{
    const QJsonObject operation {{"TYPE", "INCOMING TRANSFER"}, {"STATUS", "COMPLETED"}, {"AMOUNT", "25.00"},
        {"CURRENCY", "EUR"}, {"CREATED_TS", time}, {"DESCRIPTION", say("Every day")}};
    // Each row changes the incoming transfer above in the fields that matter for its case. Index 6
    // is the unchanged record, shown pressed; the row after it isn't in the caption and is
    // protected by a code without having a description.
    show(board, "History: protected, out, cancelled, between wallets, no amount, long, pressed",
        {with(operation, {{"STATUS", "PENDING"}, {"CODE_SECURED", true}}),
            with(operation, {{"TYPE", "OUTGOING TRANSFER"}, {"AMOUNT", "-1225.00"}, {"CODE_SECURED", true}}),
            with(operation, {{"TYPE", "WITHDRAWAL"}, {"STATUS", "CANCELLED"}}),
            with(operation, {{"TYPE", "INTERNAL TRANSFER"}, {"DESCRIPTION", {}}}),
            with(operation, {{"TYPE", "WITHDRAWAL FEE"}, {"AMOUNT", "0.00"}, {"DESCRIPTION", {}}}),
            with(operation, {{"DESCRIPTION", say(longText)}}), record(operation),
            with(operation, {{"DESCRIPTION", {}}, {"CODE_SECURED", true}})},
        rendererOf<ListPayHistory>, 6);
}

void details(GalleryBoard& board)
{
    const auto pair = [](const QString& key, const QString& value) {
        return QJsonObject {{"key", key}, {"description", value}};
    };
    // Wraps the pairs as one description block, whose "data" is an array even for a single pair.
    // None of these is marked as the last; the block that is comes as a record of its own, with a
    // button type and no data.
    const auto pairs = [](const QJsonArray& data) {
        return record({{"itype", "description"}, {"data", data}, {"isLast", false}});
    };
    const QJsonObject transaction {
        {"itype", "transaction"}, {"TYPE", "DEPOSIT"}, {"AMOUNT", "12.50"}, {"CURRENCY", "CHF"}, {"TS", time}};
    // The amounts fit the rate: 10.00 EUR at 0.92 make 9.20 CHF, negative because the money goes
    // out. The currency of CHF is taken over from the transaction above.
    const auto converted = with(transaction,
        {{"TYPE", "OUTGOING TRANSFER"}, {"AMOUNT", "-9.20"}, {"ORIG_AMOUNT", "10.00"}, {"ORIG_CURRENCY", "EUR"},
            {"RATE_DETAILS", "EUR/CHF 0.92"}});
    const QString message = Lang::textMessage + ":";
    show(board, "An operation",
        {pairs({pair(say("Status"), "PENDING"), pair("", "")}), pairs({pair(say("Copy"), say(longText))}),
            pairs({pair(message, say("Thank you 😀"))}), pairs({pair(message, "<b>1 EUR</b>")}),
            record({{"itype", "description"}, {"isLast", true}, {"btnType", "Deposit"}}),
            record({{"itype", "title"}, {"data", QString(Lang::TEXT_TRANSACTIONS)}}), record(transaction), converted},
        rendererOf<ListPayTransactionDetail>);
    // Index 3 counts the balance, the description and the title too, so the pressed row is the
    // plain transaction.
    show(board, "A wallet",
        {record({{"itype", "wallet"}, {"balance", "12.5"}, {"currency", "EUR"}}),
            record({{"itype", "description"}, {"description", say(longText)}}),
            record({{"itype", "title"}, {"data", QString(Lang::TEXT_TRANSACTIONS)}}), record(transaction), converted,
            with(transaction, {{"TYPE", "REVERSE PREPAID CARD WITHDRAWAL FEE"}})},
        rendererOf<ListPayWalletDetail>, 3);
    // The rows out and in have a type and one amount. The one on hold has no type and carries two
    // amounts, the original one in USD and the one in EUR.
    show(board, "A card: out, in, on hold",
        {record({{"itype", "transaction"}, {"type", "DEBIT"}, {"amount", "9.90"}, {"currency", "EUR"},
             {"comment", say(longText)}, {"timestamp", time}}),
            record({{"itype", "transaction"}, {"type", "CREDIT"}, {"amount", "9.90"}, {"currency", "EUR"},
                {"timestamp", time}}),
            record({{"itype", "transaction"}, {"original_amount", "10.00"}, {"original_currency", "USD"},
                {"transaction_amount", "9.10"}, {"transaction_currency", "EUR"}, {"comment", say(longText)},
                {"timestamp", time}})},
        rendererOf<ListPayPPCardDetail>);
}

const GalleryPage walletsPage {"paywallets", &wallets};
// The names start with "pay" since messages.cpp has a page "cards" already; pageNamed() takes the
// first match, so of two pages with one name the other could not be opened.
const GalleryPage cardsPage {"paycards", &cards};
const GalleryPage historyPage {"payhistory", &history};
const GalleryPage detailsPage {"paydetails", &details};
}
