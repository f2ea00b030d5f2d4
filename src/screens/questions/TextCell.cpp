/*
 * Draws a label and a value as text fields and arranges the two around y = 0. The value is rebuilt
 * from its parts whenever its text or size changes, while a new label text goes straight into its
 * field. The place methods compute positions from the current widths, so a caller changes texts,
 * breaks and sizes first, measures, and places last. The ascent kept while the value is drawn
 * later puts the label on the same base line.
 */
#include "screens/questions/TextCell.h"

#include "Config.h"
#include "platform/TextField.h"
#include "utils/Convert.h"

namespace {
constexpr Rgb labelColour = 0x9BA8B3;
constexpr double currencyAlpha = 0.7;
constexpr double currencyScale = 0.7;

double labelSize() { return Config::fingers(0.23); }
}

void TextCell::construct()
{
    Sprite::construct();
    m_label = make<TextField>();
    m_label->setMultiline(true);
    m_label->setAutoSize(AutoSize::Left);
    m_label->setFormat(
        {.font = Config::defaultFontName, .size = labelSize(), .colour = labelColour, .align = Align::Right});
    m_label->setText(m_look.label);
    m_value = make<Sprite>();
    addChild(m_label);
    addChild(m_value);
    drawValue();
}

void TextCell::cellTuning(const QString& value, const QString& label)
{
    // Null means no change, but an empty text that is not null does replace the old one and leaves
    // the value without parts.
    if (!value.isNull() && value != m_look.value) {
        m_look.value = value;
        drawValue();
    }
    if (!label.isNull() && label != m_look.label) {
        m_look.label = label;
        m_label->setText(label);
    }
}

double TextCell::labelWidth() const { return m_label->width(); }

double TextCell::valueWidth() const { return m_value->width(); }

double TextCell::valueHeight() const { return m_value->height(); }

// --- The value ---

std::shared_ptr<TextField> TextCell::addPart(const QString& text, double size)
{
    const auto part = make<TextField>();
    part->setAutoSize(AutoSize::Left);
    part->setFormat({.font = Config::defaultFontName, .size = size, .colour = m_look.valueColour});
    part->setText(text);
    if (m_look.valueRoom > 0 && part->width() > m_look.valueRoom) {
        part->setMultiline(true);
        part->setWordWrap(true);
        part->setWidth(m_look.valueRoom);
    }
    part->setX(m_value->childCount() > 0 ? int(m_value->width()) - 4 : 0); // the gutters of both
    m_value->addChild(part);
    return part;
}

void TextCell::drawValue()
{
    m_value->removeChildren();
    if (m_look.value.isEmpty())
        return;
    const double size = m_look.valueSize;
    // Always two decimals, so the text can be split at the dot: "12.5" becomes "12.50" and is
    // drawn as "12", ".50" and " CHF", while "12.00" loses its decimals.
    const QString amount = QString::number(Convert::parseNumber(m_look.value), 'f', 2);
    const auto whole = addPart(m_look.isAmount ? amount.section('.', 0, 0) : m_look.value, size);
    m_ascent = whole->line(0).ascent;
    if (!m_look.isAmount)
        return;
    if (const QString decimals = amount.section('.', 1); decimals != QLatin1String("00")) {
        const auto small = addPart('.' + decimals, int(size / 2));
        small->setY(whole->line(0).descent - small->line(0).descent);
    }
    const auto currency = addPart(QStringLiteral(" CHF"), Convert::roundHalfUp(currencyScale * size));
    currency->setY(m_ascent - currency->line(0).ascent);
    currency->setAlpha(currencyAlpha);
}

void TextCell::setSmallSizeForValue(double size)
{
    m_look.valueSize = size;
    drawValue();
}

// --- The label ---

QString TextCell::broken(const QString& label)
{
    const auto middle = label.size() / 2;
    // A start of -1 would make lastIndexOf search from the last character, hence the test for
    // middle > 0.
    const auto before = middle > 0 ? label.lastIndexOf(' ', middle - 1) : -1;
    const auto after = label.indexOf(' ', middle);
    if (label.contains('\n') || (before < 0 && after < 0))
        return label;
    // The blank nearer the middle wins, and a tie goes to the later one. In "a bb cccc" the middle
    // is 4 and the blanks are at 1 and 4, so the second becomes the line break.
    const bool isEarlier = after < 0 || (before >= 0 && std::abs(middle - before - 1) < std::abs(middle - after));
    QString lines = label;
    lines[isEarlier ? before : after] = '\n';
    return lines;
}

void TextCell::setMultilineForLabel() { m_label->setText(broken(m_look.label)); }

// --- Layout ---

void TextCell::placeInTable(double gap)
{
    m_label->setPosition(0, int(-m_label->height() / 2));
    // The gap runs from the label's end to the value's right edge, so it has to include the
    // value's width: label 80, gap 50 and value 30 put the value at 100 and its end at 130.
    m_value->setPosition(int(labelWidth() + gap - valueWidth()), int(-m_value->height() / 2));
}

bool TextCell::placeInLine(double gap, double room)
{
    if (labelWidth() + gap + valueWidth() > room) {
        m_label->setPosition(0, int(-m_label->height()));
        m_value->setPosition(int((labelWidth() - valueWidth()) / 2), 0);
        return false;
    }
    m_value->setPosition(int(labelWidth() + gap), int(-m_value->height() / 2));
    m_label->setPosition(0, int(m_value->y() + m_ascent - m_label->line(0).ascent));
    return true;
}

void TextCell::placeInColumn()
{
    m_label->setPosition(0, int(-m_label->height()));
    m_value->setPosition(0, 0);
}
