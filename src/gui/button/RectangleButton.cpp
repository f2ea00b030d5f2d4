/*
 * Draws the bar as one bitmap and draws it again when its width, its text or the room for the home
 * mark changes.
 */
#include "gui/button/RectangleButton.h"

#include "Config.h"
#include "gui/homeMarkRoom.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "sys/theme/AppTheme.h"

void RectangleButton::setWidth(double width)
{
    if (int(width) == m_width && homeMarkRoom() == m_roomBelow)
        return;
    m_width = int(width);
    draw();
}

void RectangleButton::setValue(const QString& text)
{
    // Only a null text is replaced; an empty one stays empty.
    const QString value = text.isNull() ? Lang::textOk.text().toUpper() : text;
    if (value == m_text)
        return;
    m_text = value;
    draw();
}

void RectangleButton::draw()
{
    m_roomBelow = homeMarkRoom();
    const auto field = UIFactory::createTextField(Config::fingers(0.37), true, false, AppTheme::WHITE);
    TextFormat format = field->format();
    format.align = Align::Center;
    field->setFormat(format);
    field->setWidth(m_width - 2 * Config::MARGIN());
    field->setText(m_text);
    field->setHeight(field->textHeight() + 4);
    field->setPosition(Config::MARGIN(), int(1.3 * Config::MARGIN()));

    // With a margin of 10, a field 40 high and 20 for the home mark: 26 + 40 + 20 = 86. The field
    // stands at 13, so its middle is 33, as middleOfText() gives.
    const int height = int(2.6 * Config::MARGIN() + field->height()) + m_roomBelow;
    const auto bar = make<Sprite>();
    bar->graphics().fillRect(0, 0, m_width, height, m_colour);
    bar->addChild(field);
    setFace("RectangleButton.generatedBitmap", *bar, m_width, height);
}
