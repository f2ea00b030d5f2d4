/*
 * Lays out and paints the shared parts of rows about one money operation: a label with its date
 * and amount, an optional second amount, a small note and rate below, a title and a separator.
 * movementOf turns a record into a Movement, layOutMovement places its texts and returns the row's
 * height, and paintMovement adds the pressed ground and the picture once that height is set.
 * Positions build on each other: the amount and the date come first, the label is fitted beside
 * them, and the note and rate follow under the label.
 */
#include "gui/list/renderers/PayDetailRow.h"

#include "gui/lightbox/UI.h"
#include "gui/list/ListItem.h"
#include "sys/payments/vo/PayRecord.h"

namespace {
constexpr Rgb noteColour = 0x999999;
constexpr double noteSize = 0.2;
constexpr Rgb separatorColour = 0xEF4231;
int textColumn() { return Config::fingers(0.4) + 2 * Config::DOUBLE_MARGIN(); }

double baseline(const TextField& field)
{
    const TextField::Line line = field.line(0);
    return line.y + line.ascent;
}

// "-10.00 EUR → -9.20 CHF"
QString conversionOf(const PayRecord& record)
{
    const QString original = record.text("ORIG_AMOUNT");
    if (original.isEmpty())
        return {};
    const QString amount = record.text("AMOUNT");
    // An original amount without a minus borrows it from AMOUNT: "10.00" beside "-9.20" is shown
    // as -10.00.
    const QString sign = amount.startsWith('-') && !original.startsWith('-') ? QStringLiteral("-") : QString();
    return sign + original + ' ' + record.text("ORIG_CURRENCY") + QStringLiteral(" → ") + amount + ' '
        + record.text("CURRENCY");
}
}

QString PayDetailRow::kindOf(const ListItem& item)
{
    const auto record = item.dataAs<PayRecord>();
    return record ? record->text("itype") : QString();
}

PayDetailRow::Movement PayDetailRow::movementOf(const PayRecord& record, Rgb red)
{
    const QString amount = record.text("AMOUNT");
    return {
        .type = record.text("TYPE"),
        .label = record.text("TYPE"),
        .amount = Amount::of(amount, record.text("CURRENCY"), amount.startsWith('-') ? red : AppTheme::GREEN_MEDIUM),
        .time = record.number("TS"),
        .note = conversionOf(record),
        .rate = record.text("RATE_DETAILS"),
    };
}

int PayDetailRow::layOutMovement(const Movement& movement)
{
    const int left = textColumn();
    const AmountTexts amount = addAmount(movement.amount);
    amount.centreAt(Config::FINGER_SIZE() / 2.0);
    const auto date = addText({.text = createDateString(movement.time), .size = noteSize, .colour = noteColour});
    date->setPosition(width() - Config::DOUBLE_MARGIN() - date->width(), 0.2 * Config::MARGIN());

    // The label must end before whichever starts further left, the date or the large part of the
    // amount. At least 1 is passed on, because addText takes a room of 0 as one line without
    // wrapping.
    const double room = std::min(date->x(), amount.whole->x()) - left - inset();
    const auto label = addText({.text = movement.label, .x = double(left), .room = std::max(1.0, room)});
    // Both texts stand on one baseline although their sizes differ; centring them would not give
    // that.
    label->setY(std::round(amount.whole->y() + baseline(*amount.whole) - baseline(*label)));

    double noteRoom = width() - left - inset();
    int more = 0;
    if (movement.second) {
        const AmountTexts second = addAmount(*movement.second);
        second.placeAt(bottom(*amount.whole));
        noteRoom = second.whole->x() - left - inset();
        more = Config::fingers(0.5);
    }

    double last = bottom(*label);
    const auto addNote = [&](const QString& text, double y, double wraps) {
        const auto note
            = addText({.text = text, .x = double(left), .y = y, .room = wraps, .size = noteSize, .colour = noteColour});
        last = bottom(*note);
    };
    const double noteTop = int(last + 0.05 * Config::FINGER_SIZE());
    if (!movement.note.isEmpty())
        addNote(movement.note, noteTop, std::max(1.0, noteRoom));
    if (!movement.rate.isEmpty())
        addNote(movement.rate, movement.note.isEmpty() ? noteTop : last, std::max(1.0, noteRoom));

    const bool isMeasured = !movement.rate.isEmpty() || (movement.isNoteMeasured && !movement.note.isEmpty());
    // A measured row ends a margin below its last text. Otherwise the space above the label is
    // repeated below it, so a label at 30 with a height of 40 gives 100, whatever the note takes.
    // A second amount adds half a finger in both cases.
    return int(std::ceil(isMeasured ? last + Config::MARGIN() : 2 * label->y() + label->height())) + more;
}

void PayDetailRow::paintMovement(const QString& type)
{
    if (isPressed())
        fillRow(AppTheme::GREY_SEMI_LIGHT);
    addIcon(UI::getIconByType(type), inset(), iconSide());
}

int PayDetailRow::layOutTitle(const QString& text)
{
    centre(*addText({.text = text, .x = double(inset())}), Config::FINGER_SIZE() / 2.0);
    return Config::FINGER_SIZE();
}

void PayDetailRow::addSeparator()
{
    // Reads height(), so it belongs in paint() and not in layOut().
    graphics().fillRect(0, height() - separator(), width(), separator(), separatorColour);
}
