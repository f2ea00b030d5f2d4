/*
 * Shows three kinds of payment rows: a filter line with an optional icon, a wallet line to choose
 * from, and a large wallet tile. In each, layOut adds the texts and returns a height that does not
 * depend on the data, even when the item holds no fitting record. paint then draws the ground and
 * the icon or flag into the room that layOut left for them. The two methods share the small size
 * functions placed above them, so a change there moves texts and pictures together.
 */
#include "data/SelectorItemData.h"
#include "gui/lightbox/UI.h"
#include "gui/list/ListItem.h"
#include "gui/list/renderers/ListPayFilter.h"
#include "gui/list/renderers/ListPayWalletItem.h"
#include "gui/list/renderers/ListPayWalletItemAdvanced.h"
#include "langs/Lang.h"
#include "sys/payments/PayNumbers.h"
#include "sys/payments/vo/PayRecord.h"

// --- A line with a picture ---

namespace {
int filterIconColumn() { return Config::fingers(0.4); }
int filterIconSide() { return Config::fingers(0.3); }
}

int ListPayFilter::layOut(ListItem& item)
{
    const auto filter = item.dataAs<SelectorItemData>();
    if (!filter)
        return Config::FINGER_SIZE();
    const bool hasIcon = filter->icon != IconId::None;
    // The icon's column has two margins on either side, hence four before the text. A line without
    // an icon starts at 0.3 of a finger instead.
    const auto label = addText({
        .text = filter->label,
        .x = double(hasIcon ? 4 * Config::MARGIN() + filterIconColumn() : Config::fingers(0.3)),
        .colour = isPressed() ? AppTheme::WHITE : AppTheme::GREY_DARK,
    });
    centre(*label, Config::FINGER_SIZE() / 2.0);
    return Config::FINGER_SIZE();
}

void ListPayFilter::paint(const ListItem& item)
{
    if (isPressed())
        fillRow(AppTheme::GREY_MEDIUM);
    addBottomLine();
    // Centres the smaller icon in its column: with a finger of 100, a side of 30 in a column of 40
    // is shifted by 5.
    if (const auto filter = item.dataAs<SelectorItemData>())
        addIcon(filter->icon, 2 * Config::MARGIN() + (filterIconColumn() - filterIconSide()) / 2, filterIconSide());
}

// --- A wallet to choose ---

namespace {
int walletHeight() { return Config::fingers(1.5); }
int walletPadding() { return Config::fingers(0.3); }
int walletFlagSide() { return Config::fingers(0.6); }

QString shortNumber(const PayRecord& wallet)
{
    const QString iban = wallet.text("IBAN");
    // Leaves out the first eight characters: "123456789012" becomes "**** 9012".
    if (iban.isEmpty())
        return QStringLiteral("**** ") + wallet.text("ACCOUNT_NUMBER").mid(8);
    return PayNumbers::shortIban(iban);
}
}

int ListPayWalletItem::layOut(ListItem& item)
{
    const auto wallet = item.dataAs<PayRecord>();
    if (!wallet)
        return walletHeight();
    // The balance comes first, because its left edge decides whether the number can be shown.
    const AmountTexts balance
        = addAmount(Amount::of(wallet->text("BALANCE"), wallet->text("CURRENCY"), AppTheme::GREEN_MEDIUM));
    balance.centreAt(walletHeight() / 2.0);
    const auto number = addText({
        .text = shortNumber(*wallet),
        .x = double(walletFlagSide() + 2 * walletPadding()),
        .size = 0.23,
        .colour = isPressed() ? AppTheme::WHITE : AppTheme::GREY_MEDIUM,
    });
    centre(*number, walletHeight() / 2.0);
    // A number that would run into the balance is hidden as a whole, not cut, as part of a number
    // could mislead.
    number->setVisible(number->x() + number->width() <= balance.whole->x());
    return walletHeight();
}

void ListPayWalletItem::paint(const ListItem& item)
{
    if (isPressed())
        fillRow(AppTheme::GREY_SEMI_LIGHT);
    addBottomLine();
    if (const auto wallet = item.dataAs<PayRecord>())
        addIcon(UI::getFlagByCurrency(wallet->text("CURRENCY")), walletPadding(), walletFlagSide());
}

// --- A wallet's tile ---

namespace {
int tileHeight() { return Config::fingers(4); }
int tileMarginH() { return Config::fingers(0.4); }
int tileMarginV() { return Config::fingers(0.2); }
int tilePadding() { return Config::fingers(0.4); }
int tileFlagSide() { return int(0.85 * Config::FINGER_SIZE() + 8); }
int tileCorner() { return Config::fingers(0.3); }
constexpr int besideFlag = 10;

QString groupedNumber(const PayRecord& wallet)
{
    const QString iban = wallet.text("IBAN");
    const QString number = wallet.text("ACCOUNT_NUMBER");
    // The IBAN goes first. Without one, an account number of at least eight characters is grouped,
    // and a shorter one leaves the line empty.
    if (!iban.isEmpty() || number.size() < 8)
        return iban;
    return PayNumbers::grouped(number, 3);
}

double endOfWholeLines(const TextField& text, double room)
{
    double end = 0;
    // Stops at the first line that does not fit entirely: three lines of 20 in a room of 50 give
    // 40. If even the first is too high, the result is 0.
    for (int i = 0; i < text.lineCount() && text.line(i).y + text.line(i).height <= room; ++i)
        end = text.line(i).y + text.line(i).height;
    return end;
}
}

int ListPayWalletItemAdvanced::layOut(ListItem& item)
{
    const auto wallet = item.dataAs<PayRecord>();
    if (!wallet)
        return tileHeight();
    // The same distance is kept on the right: with a finger of 100 it is 80, so a row of 640
    // leaves a room of 480.
    const double left = tileMarginH() + tilePadding();
    const double room = width() - 2 * left;
    const double last = tileHeight() - tileMarginV() - tilePadding();

    // The wrapping width spares the flag in the upper right corner and a gap beside it. The size
    // is divided by the finger because addText multiplies by it.
    const auto description = addText({
        .text = wallet->text("DESCRIPTION"),
        .x = left,
        .y = double(tileMarginV() + tilePadding()),
        .room = std::max(1.0, room - tileFlagSide() - besideFlag),
        .size = double(Config::FINGER_SIZE_DOT_35()) / Config::FINGER_SIZE(),
    });
    description->setAutoSize(AutoSize::None);
    // The description has to end 0.3 of a finger above the tile's middle, where the number stands.
    // With a finger of 100 it starts at 60 and may take 200 - 60 - 30 = 110; lines beyond that are
    // cut off whole. Auto-size is switched off before, so that the field keeps this height.
    description->setHeight(endOfWholeLines(*description, tileHeight() / 2.0 - description->y() - Config::fingers(0.3)));

    const auto number = addText({
        .text = groupedNumber(*wallet),
        .x = left,
        .room = std::max(1.0, room),
        .size = 0.3,
        .colour = AppTheme::GREY_MEDIUM,
    });
    centre(*number, tileHeight() / 2.0);

    const auto caption
        = addText({.text = Lang::textBalance + ":", .x = left, .size = 0.3, .colour = AppTheme::GREY_MEDIUM});
    // Caption and balance both end at `last`, so their lower edges agree although their sizes
    // differ.
    caption->setY(last - caption->height());
    const auto balance = addText({
        .text = wallet->text("BALANCE") + ' ' + wallet->text("CURRENCY"),
        .size = double(Config::FINGER_SIZE_DOT_5()) / Config::FINGER_SIZE(),
        .colour = AppTheme::GREEN_MEDIUM,
    });
    // A large sum keeps all its digits.
    if (const double needed = balance->width(); needed > room) {
        // Shrinks the font in proportion: 600 needed in a room of 480 gives 0.8 of the size.
        TextFormat format = balance->format();
        format.size *= room / needed;
        balance->setFormat(format);
    }
    // Placed only now, since shrinking changes both width and height.
    balance->setPosition(width() - left - balance->width(), last - balance->height());
    // When a long balance reaches the caption, the caption gives way.
    caption->setVisible(caption->x() + caption->width() <= balance->x());
    return tileHeight();
}

void ListPayWalletItemAdvanced::paint(const ListItem& item)
{
    Graphics& tile = graphics();
    tile.lineStyle(1, AppTheme::GREY_SEMI_LIGHT);
    tile.beginFill(AppTheme::WHITE);
    tile.drawRoundRect(
        tileMarginH(), tileMarginV(), width() - 2 * tileMarginH(), height() - 2 * tileMarginV(), tileCorner());
    tile.endFill();
    // Ends the outline, so that shapes drawn later on this sprite do not get one.
    tile.noLine();
    const auto wallet = item.dataAs<PayRecord>();
    const QString currency = wallet ? wallet->text("CURRENCY") : QString();
    // The flag is given its own y, which puts it level with the top of the description; without it
    // addIcon would centre it in the row.
    if (!currency.isEmpty())
        addIcon(UI::getFlagByCurrency(currency), width() - tileMarginH() - tilePadding() - tileFlagSide(),
            tileFlagSide(), {}, tileMarginV() + tilePadding());
}
