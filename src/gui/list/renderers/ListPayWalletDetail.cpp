/*
 * Shows one wallet as rows for its balance, description, titles and statement lines. layOut picks
 * the layout by the item's kind and gives the height, 0 for an unknown kind; paint then adds the
 * pencil, the separator or the parts of a movement.
 */
#include "gui/list/renderers/ListPayWalletDetail.h"

#include "gui/list/ListItem.h"
#include "langs/Lang.h"
#include "sys/payments/vo/PayRecord.h"

int ListPayWalletDetail::layOut(ListItem& item)
{
    const auto record = item.dataAs<PayRecord>();
    const QString kind = kindOf(item);
    if (kind == "wallet")
        return layOutBalance(*record);
    if (kind == "description")
        return layOutDescription(*record);
    if (kind == "title")
        return layOutTitle(record->text("data"));
    return kind == "transaction" ? layOutMovement(movementOf(*record, AppTheme::RED_MEDIUM)) : 0;
}

int ListPayWalletDetail::layOutBalance(const PayRecord& wallet)
{
    layOutTitle(Lang::textBalance + ":");
    // Centred on half a finger because the row is one finger high.
    addAmount(Amount::of(wallet.text("balance"), wallet.text("currency"), AppTheme::GREY_DARK))
        .centreAt(Config::FINGER_SIZE() / 2.0);
    return Config::FINGER_SIZE();
}

int ListPayWalletDetail::layOutDescription(const PayRecord& wallet)
{
    const QString description = wallet.text("description");
    // Leaves out the pencil, which paint puts at the right inset with the same iconSide. With a
    // width of 300, an inset of 20 and an icon of 30 the text has 230; the 1 keeps the room
    // positive in a very narrow row.
    const auto text = addText({
        .text = Lang::textDescription + ": " + (description.isEmpty() ? QString(Lang::textEmpty) : description),
        .x = double(inset()),
        .room = double(std::max(1, width() - 2 * inset() - iconSide())),
    });
    return int(std::ceil(text->height())) + Config::MARGIN() + separator();
}

void ListPayWalletDetail::paint(const ListItem& item)
{
    const QString kind = kindOf(item);
    if (kind == "transaction") {
        paintMovement(item.dataAs<PayRecord>()->text("TYPE"));
        addBottomLine();
    } else if (kind == "description") {
        addIcon(IconId::StripEdit, width() - inset() - iconSide(), iconSide(), {}, 0);
        addSeparator();
    }
}
