/*
 * Lays out the history of a prepaid card, where an item is either a title or a movement of money.
 * A record without a type is a hold and is treated as a transaction with two amounts. layOut() and
 * paint() both choose by kindOf(), and typeOf() gives both the same type for colour and painting.
 */
#include "gui/list/renderers/ListPayPPCardDetail.h"

#include "gui/list/ListItem.h"
#include "sys/payments/vo/PayRecord.h"
#include "type/TransferType.h"

namespace {
bool isHold(const PayRecord& record) { return record.value("type").isUndefined(); }

QString typeOf(const PayRecord& record)
{
    // Upper case makes the type comparable with the TransferType constants, whatever case the
    // record uses.
    return isHold(record) ? QString(TransferType::TRANSACTION) : record.text("type").toUpper();
}
}

int ListPayPPCardDetail::layOut(ListItem& item)
{
    const auto record = item.dataAs<PayRecord>();
    const QString kind = kindOf(item);
    if (kind == "title")
        return layOutTitle(record->text("data"));
    // An item of any other kind gets no height.
    if (kind != "transaction")
        return 0;

    const auto amount = [&record](const char* value, const char* currency) {
        // Only a debit is red, so both amounts of a hold are green.
        const Rgb colour = typeOf(*record) == TransferType::DEBIT ? AppTheme::RED_MEDIUM : AppTheme::GREEN_MEDIUM;
        return Amount::of(record->text(value), record->text(currency), colour);
    };
    Movement movement {
        .label = isHold(*record) ? QStringLiteral("transaction") : record->text("type"),
        .time = record->number("timestamp"),
        .note = record->text("comment"),
        .isNoteMeasured = true,
    };
    if (isHold(*record)) {
        // A hold shows its original amount first and the transaction amount second, each in its
        // own currency.
        movement.amount = amount("original_amount", "original_currency");
        movement.second = amount("transaction_amount", "transaction_currency");
    } else {
        movement.amount = amount("amount", "currency");
    }
    return layOutMovement(movement);
}

void ListPayPPCardDetail::paint(const ListItem& item)
{
    // Titles need no painting here; the check also keeps items of other kinds from being read as a
    // record.
    if (kindOf(item) == "transaction")
        paintMovement(typeOf(*item.dataAs<PayRecord>()));
}
