/*
 * Measures and draws money rows through one reused sprite. Both getHeight and getView empty the
 * sprite and run the subclass's layOut; getView then stores the final height and calls paint for
 * what depends on it. The helpers add texts, amounts split into three fields, and icons to that
 * same sprite. A view that was handed out therefore holds its content only until the renderer is
 * next asked for a height or a view.
 */
#include "gui/list/renderers/PayRow.h"

#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"

#include <QDateTime>

#include <cmath>

namespace {
constexpr double largeSize = 0.4;
constexpr double smallSize = 0.28;
constexpr int overlap = 2; // of the large part and the small one behind it
}

void PayRow::begin(int width, bool isPressed)
{
    m_width = width;
    m_isPressed = isPressed;
    m_view->removeChildren();
    m_view->graphics().clear();
}

int PayRow::getHeight(ListItem& item, int width)
{
    // Measuring always counts as not pressed, so layOut may let the pressed state change colours
    // but not the height.
    begin(width, false);
    return layOut(item);
}

std::shared_ptr<Node> PayRow::getView(ListItem& item, int height, int width, bool highlight)
{
    begin(width, highlight);
    layOut(item);
    // Set only after layOut, which would still read the height of an earlier row.
    m_height = height;
    paint(item);
    return m_view;
}

QString PayRow::createDateString(double secondsSince1970)
{
    return QDateTime::fromSecsSinceEpoch(qint64(secondsSince1970)).toString(QStringLiteral("dd/MM/yyyy HH:mm:ss"));
}

std::shared_ptr<TextField> PayRow::addText(const Label& label)
{
    const auto field = make<TextField>();
    field->setFormat({.font = Config::defaultFontName,
        .size = label.size * Config::FINGER_SIZE(),
        .colour = label.colour,
        .bold = label.isBold,
        .italic = label.isItalic});
    field->setAutoSize(AutoSize::Left);
    if (label.room > 0) {
        field->setMultiline(true);
        field->setWordWrap(true);
        field->setWidth(label.room);
    }
    field->setText(label.text);
    field->setPosition(label.x, label.y);
    add(field);
    return field;
}

PayRow::Amount PayRow::Amount::of(const QString& amount, const QString& currency, Rgb colour)
{
    if (amount.isEmpty())
        return {.currency = currency, .colour = colour};
    const QString whole = amount.section('.', 0, 0);
    return {
        .whole = whole.isEmpty() ? QStringLiteral("0") : whole,
        .fraction = '.' + amount.section('.', 1).leftJustified(2, '0'),
        .currency = currency,
        .colour = colour,
    };
}

PayRow::AmountTexts PayRow::addAmount(const Amount& amount)
{
    // Works from right to left: a field's width is known only once its text is set, and each part
    // ends where the one to its right begins. The currency is not made bold even in a bold amount.
    const auto part = [this, &amount](const QString& text, double size, double right) {
        const auto field = addText(
            {.text = text, .size = size, .colour = amount.colour, .isBold = amount.isBold && text != amount.currency});
        field->setX(right - field->width());
        return field;
    };
    AmountTexts texts;
    texts.currency = part(amount.currency, smallSize, m_width - Config::DOUBLE_MARGIN());
    texts.fraction = part(amount.fraction, smallSize, texts.currency->x() - Config::MARGIN());
    texts.whole = part(amount.whole, largeSize, texts.fraction->x() + overlap);
    return texts;
}

void PayRow::AmountTexts::centreAt(double y) const
{
    for (const auto& text : {whole, fraction, currency})
        centre(*text, y);
}

void PayRow::AmountTexts::placeAt(double top) const
{
    centreAt(top + whole->height() / 2);
    whole->setY(std::round(top));
}

void PayRow::addIcon(IconId icon, double x, int side, std::optional<Rgb> colour, std::optional<double> y)
{
    if (icon == IconId::None)
        return;
    const auto picture = make<Picture>(makeIcon(icon, side, side, colour));
    // With y given, the icon is centred in the square that starts there. Without it the row's
    // height is needed, so such calls belong in paint().
    const double middle = y ? *y + side / 2.0 : m_height / 2.0;
    picture->setPosition(x + int((side - picture->width()) / 2), int(middle - picture->height() / 2));
    add(picture);
}
