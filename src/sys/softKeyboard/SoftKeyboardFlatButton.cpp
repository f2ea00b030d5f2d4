/*
 * Paints keypad keys one at a time straight into a bitmap: the ground first, then the backspace
 * icon or the texts, and the border lines last. Text and label each have a field that is made once
 * and used again for each key, so its format and content have to be written before it is measured
 * or drawn. All sizes follow from the height of the key's box.
 */
#include "sys/softKeyboard/SoftKeyboardFlatButton.h"

#include "platform/Pixels.h"
#include "platform/TextField.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"

#include <cmath>

namespace {
constexpr Argb white = 0xFFFFFFFF;
constexpr Argb grey = 0xFFE6E6E6;
constexpr Argb lines = 0xFFCCCCCC;
constexpr double paleness = 0.7;
constexpr int gap = 4;

std::shared_ptr<TextField> makeField()
{
    const auto field = make<TextField>();
    field->setAutoSize(AutoSize::Left);
    return field;
}

void write(TextField& field, const QString& text, double size)
{
    field.setFormat({.font = QStringLiteral("Helvetica-2-UltraLight"), .size = size});
    field.setText(text);
}

// Ascenders and descenders, so that all keys have their lines at one height.
double lineHeight(TextField& field, double size)
{
    // This overwrites what the field holds, so heights are measured before the key's own text is
    // written.
    write(field, QStringLiteral("`Pp_"), size);
    return field.textHeight();
}
}

SoftKeyboardFlatButton::SoftKeyboardFlatButton()
    : m_text(makeField())
    , m_label(makeField())
{
}

void SoftKeyboardFlatButton::draw(Pixels& keys, const QRect& box, const Face& face)
{
    keys.fill(box, white);
    // The grey leaves out the top row and the right column, which get their lines further down. A
    // white system key skips the grey but still gets the line at its bottom.
    if (face.isSystem && !face.isWhite)
        keys.fill(box.adjusted(0, 1, -1, 0), grey);
    if (face.isSystem)
        keys.fill({box.x(), box.bottom(), box.width(), 1}, lines);
    if (face.isBackspace)
        drawBackspace(keys, box);
    else
        drawTexts(keys, box, face);
    keys.fill({box.x(), box.y(), box.width(), 1}, lines);
    // QRect::right() is x + width - 1, so the line stays inside the box: column 99 for x = 0 and
    // width 100. It begins one pixel lower because the top line has filled the corner.
    keys.fill({box.right(), box.y() + 1, 1, box.height() - 1}, lines);
}

void SoftKeyboardFlatButton::drawTexts(Pixels& keys, const QRect& box, const Face& face)
{
    const double textSize = box.height() * 0.4;
    const double labelSize = box.height() * 0.2;
    const double textHeight = lineHeight(*m_text, textSize);
    const double labelHeight = lineHeight(*m_label, labelSize);
    const double both = textHeight + gap + labelHeight + gap;
    // Rounded to a whole pixel. In a box 100 high, with a text of 48 and a label of 24, both come
    // to 80 and the text starts at 10; on a system key only 52 count, and it starts at 24.
    const double top = std::floor((box.height() - (face.isSystem ? textHeight + gap : both)) / 2 + 0.5);

    const auto put = [&](const TextField& field, double y, double alpha) {
        const double x = box.x() + std::floor((box.width() - field.width()) / 2);
        keys.draw(field,
            {.matrix = Matrix::translation(x, box.y() + y), .colour = {.alpha = alpha}, .quality = Quality::High});
    };
    write(*m_text, face.text.isEmpty() ? QStringLiteral("---") : face.text, textSize);
    put(*m_text, top, 1);
    // The text stays where a labelled key has it, since top has counted the label's height for all
    // but system keys.
    if (face.label.isEmpty())
        return;
    write(*m_label, face.label, labelSize);
    put(*m_label, top + textHeight + gap, paleness);
}

void SoftKeyboardFlatButton::drawBackspace(Pixels& keys, const QRect& box)
{
    const auto icon = makeIcon(IconId::ASSET_ICON_BACKSPACE, box.width(), int(box.height() * 0.8));
    const double x = box.x() + std::floor((box.width() - icon->width()) / 2.0 + 0.5);
    const double y = box.y() + std::floor((box.height() - icon->height()) / 2.0 + 0.5);
    keys.draw(*icon, {.matrix = Matrix::translation(x, y), .colour = {.alpha = paleness}});
}
