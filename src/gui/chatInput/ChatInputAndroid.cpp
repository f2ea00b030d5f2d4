/*
 * Builds a bar with a multi-line field, a label and a send button, and keeps it at the bottom of
 * the stage, above the soft keyboard. Typing, setValue, a new width and a change of the keyboard's
 * height all end in layOut, which sizes the field, places the parts, moves the bar and tells
 * listeners. A tap on the button hands the trimmed text to the callback given by the owner.
 */
#include "gui/chatInput/ChatInputAndroid.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb textColour = 0x444444;
constexpr Rgb labelColour = 0xA0A0A0;

int unit() { return Config::fingers(0.85); }
TextFormat format(Rgb colour) { return {.size = Config::FINGER_SIZE() * 0.35, .colour = colour}; }
}

void ChatInputAndroid::construct()
{
    m_label = make<TextField>();
    m_label->setAutoSize(AutoSize::Left);
    m_label->setFormat(format(labelColour));
    m_label->setText(Lang::typeMessage);
    // The label is added after the field and lies over it, so it must let taps through.
    m_label->setTakesPointer(false);
    m_field = make<TextField>();
    m_field->setFormat(format(textColour));
    m_field->setMultiline(true);
    m_field->setWordWrap(true);
    m_field->setEditing({.editable = true, .selectable = true, .autoCorrect = true, .capitalSentences = true});
    m_field->onChange().add(bind<&ChatInputAndroid::onType>(this));
    m_send = make<IconButton>(IconId::IconSend, Config::fingers(0.4), AppTheme::RED_MEDIUM);
    m_send->tapCallback = bind<&ChatInputAndroid::onSend>(this);
    addChild(m_field);
    addChild(m_label);
    addChild(m_send);
    Keyboard::S_HEIGHT.add(bind<&ChatInputAndroid::layOut>(this));
    setVisible(false);
}

// The keyboard's height counts as part of the bar. With a unit of 68, a field 90 high and a
// keyboard of 300 this gives 390.
int ChatInputAndroid::barHeight() const { return std::max(unit(), int(m_field->height())) + Keyboard::height(); }

void ChatInputAndroid::setBarWidth(int width)
{
    m_width = width;
    layOut();
}

void ChatInputAndroid::layOut()
{
    const int margin = Config::DOUBLE_MARGIN();
    m_field->setWidth(m_width - unit() - margin);
    // The width has to be set before this, because the wrapping decides how high the text is.
    m_field->setHeight(m_field->textHeight() + 4);
    const int height = std::max(unit(), int(m_field->height()));
    m_field->setPosition(margin, int((height - m_field->height()) / 2));
    m_label->setPosition(margin, int((height - m_label->height()) / 2));
    m_label->setVisible(m_field->text().isEmpty());
    // The button is centred in a unit-sized square at the bottom right, so it stays beside the
    // last line when the field grows.
    m_send->setPosition(m_width - unit() + int((unit() - m_send->width()) / 2),
        height - unit() + int((unit() - m_send->height()) / 2));
    graphics().clear();
    // Filled to the full height of the stage, which also covers the area behind the keyboard.
    graphics().fillRect(0, 0, m_width, Stage::current()->height(), AppTheme::WHITE);
    moveTo(int(Stage::current()->height()) - barHeight());
    S_HEIGHT_CHANGED.invoke();
}

void ChatInputAndroid::activate() { m_send->activate(); }

void ChatInputAndroid::deactivate() { m_send->deactivate(); }

void ChatInputAndroid::dispose()
{
    deactivate();
    m_onSend = nullptr;
    m_send->dispose();
    UI::destroy(m_field);
    UI::destroy(m_label);
    Keyboard::S_HEIGHT.remove(bind<&ChatInputAndroid::layOut>(this));
    removeFromParent();
}

void ChatInputAndroid::show(const QString&)
{
    m_isShown = true;
    setVisible(true);
}

void ChatInputAndroid::hide()
{
    m_isShown = false;
    setVisible(false);
}

QString ChatInputAndroid::value() const { return m_field->text(); }

void ChatInputAndroid::setValue(const QString& text)
{
    m_field->setText(text);
    layOut();
}

void ChatInputAndroid::onType() { layOut(); }

void ChatInputAndroid::onSend()
{
    const QString text = m_field->text().trimmed();
    // Text of nothing but spaces is not sent. If the callback returns false, the text stays in the
    // field; otherwise setValue empties it and the bar shrinks back.
    if (!text.isEmpty() && m_onSend && m_onSend({.text = text}))
        setValue({});
}
