#include "gui/list/renderers/ListPayWalletDetail.h"

#include "gui/list/ListItem.h"
#include "langs/Lang.h"
#include "sys/payments/vo/PayRecord.h"

namespace {
// "12.5" is written as 12 and .50
QString fractionOf(const QString& balance)
{
    const auto point = balance.indexOf('.');
    const QString digits = point < 0 ? QString() : balance.mid(point + 1);
    return '.' + digits.leftJustified(2, '0');
}
}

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
    const QString balance = wallet.text("balance");
    const QString whole = balance.section('.', 0, 0);
    addAmount({
        .whole = whole.isEmpty() ? QStringLiteral("0") : whole,
        .fraction = fractionOf(balance),
        .currency = wallet.text("currency"),
    })
        .centreAt(Config::FINGER_SIZE() / 2.0);
    return Config::FINGER_SIZE();
}

int ListPayWalletDetail::layOutDescription(const PayRecord& wallet)
{
    const QString description = wallet.text("description");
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
