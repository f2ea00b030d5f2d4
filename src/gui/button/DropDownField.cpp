/*
 * Composes the whole field off stage, as box, arrow and texts, and hands it to setFace() as one
 * picture. Each accepted size and each new value runs redraw(), which asks the subclass for box,
 * content and amount colour. The constructor only stores the value, so these virtual calls come
 * after the subclass is built.
 */
#include "gui/button/DropDownField.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/lightbox/UILayout.h"
#include "langs/Lang.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

#include <cmath>

namespace {
std::shared_ptr<TextField> amountField(const QString& amount, const QString& currency, Rgb colour)
{
    const auto field = UIFactory::createTextField(-1, false, true, colour);
    field->setText(amount + QStringLiteral("  ") + currency);

    const int point = amount.indexOf(QLatin1Char('.'));
    // For "1234.56" the first four characters are bold in the field's own size and ".56" is bold
    // in the other size. Without a point the second range is empty. The currency lies outside both
    // ranges and keeps the plain format.
    const int whole = point < 0 ? amount.size() : point;
    TextFormat format = field->format();
    format.bold = true;
    field->setFormat(format, 0, whole);
    format.size = Config::fingers(0.25);
    field->setFormat(format, whole, amount.size());
    return field;
}

double baseline(const TextField& field)
{
    const TextField::Line line = field.line(0);
    return line.y + line.ascent;
}
}

DropDownField::DropDownField(const Callback<QString>& callback, const QJsonValue& value)
    : m_value(value)
{
    tapCallback = callback;
}

QString DropDownField::placeholder() { return Lang::textChoose + QStringLiteral("..."); }

void DropDownField::setSize(int width, int height)
{
    if (width < 1 || height < 1)
        return;
    m_width = width;
    m_height = height;
    redraw();
}

void DropDownField::setValue(const QJsonValue& value)
{
    m_value = value;
    redraw();
}

Rgb DropDownField::amountColour() const { return AppTheme::BLACK; }

void DropDownField::drawBox(Graphics& box, int width, int height) const
{
    // The white area, one pixel smaller on each side, must come second: what it leaves of the grey
    // is the frame.
    box.fillRect(0, 0, width, height, AppTheme::GREY_SEMI_LIGHT);
    box.fillRect(1, 1, width - 2, height - 2, AppTheme::WHITE);
}

void DropDownField::redraw()
{
    // The width alone tells whether a size has come, as setSize() stores both sides or neither.
    if (m_width < 1)
        return;
    const auto box = make<Sprite>();
    Graphics& graphics = box->graphics();
    drawBox(graphics, m_width, m_height);

    const double right = m_width - Config::DOUBLE_MARGIN();
    UILayout::drawDropDownArrow(graphics, right, m_height, AppTheme::GREY_MEDIUM);

    addTexts(*box, right - 0.3 * m_height);
    setFace("DropDownField", *box, m_width, m_height);
}

void DropDownField::addTexts(Sprite& box, double right) const
{
    Content content;
    if (m_value.isObject())
        content = contentOf(m_value.toObject());
    else if (m_value.isString())
        content.text = m_value.toString();
    else
        content = {.text = placeholder(), .shortText = Lang::textChoose};

    const int gap = Config::DOUBLE_MARGIN();
    const auto field = UIFactory::createTextField();
    field->setPosition(gap, int((m_height - field->height()) / 2));
    field->setText(content.text);
    box.addChild(field);
    double fieldRight = right - gap;
    if (!content.amount.isEmpty() || !content.currency.isEmpty()) {
        const auto amount = amountField(content.amount, content.currency, amountColour());
        // Different font sizes need a shared baseline, not a shared top. With the text at y 10 and
        // baselines 20 and 26 inside the two fields, the amount goes to 4, and both lines stand on
        // 30.
        amount->setPosition(
            int(m_width - amount->width() - 2 * gap), field->y() + std::round(baseline(*field) - baseline(*amount)));
        box.addChild(amount);
        fieldRight = std::min(fieldRight, amount->x());
    }
    // The text ends at the arrow or at the amount, whichever comes first. With width 600, gap 20,
    // right 556 and an amount 150 wide, the amount starts at 410 and the text gets 390.
    field->setWidth(fieldRight - gap);
    // The test needs the final width, so it follows the amount. In a field of 390 a text of 387
    // already gives way to the short one; whichever stays is cut if still too long.
    if (!content.shortText.isEmpty() && field->textWidth() + 4 > field->width())
        field->setText(content.shortText);
    TextUtils::truncate(*field);
}
