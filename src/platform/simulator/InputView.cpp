#include "platform/simulator/InputView.h"

#include "platform/Delayed.h"
#include "platform/Pixels.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/simulator/PhoneLook.h"
#include "utils/Json.h"

#include <QJsonObject>

namespace {
constexpr double secondsOfKeyboard = 0.25;

struct Attachment {
    const char* title;
    const char* level;
};

constexpr Attachment attachments[] = {
    {"Take a photo", "makePhoto"},
    {"Choose a photo", "photoGallery"},
    {"Money", "sendMoney"},
    {"Bill", "invoice"},
    {"Locked photo", "puzzle"},
    {"Gift of 5", "sendGiftWithValue5"},
};

}

int InputView::usualHeight() { return int(44 * PhoneLook::point()); }

void InputView::construct()
{
    m_attach = PhoneLook::makeText("+", PhoneLook::accent);
    m_send = PhoneLook::makeText("Send", PhoneLook::accent);
    m_placeholder = PhoneLook::makeText({}, PhoneLook::edge);
    m_placeholder->setTakesPointer(false);
    m_field = PhoneLook::makeText({}, 0);
    m_field->setAutoSize(AutoSize::None);
    m_field->setEditing({.editable = true, .selectable = true});
    m_field->onChange().add(bind<&InputView::onTyped>(this));
    m_menu = make<Sprite>();
    m_menu->setVisible(false);
    m_veil = make<Sprite>();
    for (const std::shared_ptr<Node>& part :
        std::initializer_list<std::shared_ptr<Node>> {m_attach, m_send, m_placeholder, m_field, m_menu, m_veil})
        addChild(part);
    addPointer(PointerKind::Down, bind<&InputView::onPress>(this));
}

void InputView::layOut()
{
    m_stageSize = Stage::current()->size();
    const int width = m_stageSize.width();
    const double margin = 10 * PhoneLook::point();
    const double textY = (usualHeight() - m_send->height()) / 2;
    setPosition(0, m_stageSize.height() - usualHeight() - m_keyboard);
    PhoneLook::paintGround(*this, width, usualHeight());
    m_attach->setPosition(margin, textY);
    m_send->setPosition(width - m_send->width() - margin, textY);
    m_field->setPosition(m_attach->x() + m_attach->width() + margin, textY);
    m_field->setWidth(m_send->x() - m_field->x() - margin);
    m_field->setHeight(m_send->height());
    m_placeholder->setPosition(m_field->x(), textY);
    m_placeholder->setVisible(m_field->text().isEmpty());
}

void InputView::show(const QString& placeholder)
{
    m_placeholder->setText(placeholder);
    Stage* stage = Stage::current();
    stage->addChild(shared(this));
    stage->onFrame().add(bind<&InputView::follow>(this));
    m_keyboard = stage->keyboardHeight();
    layOut();
    onEvent("inputView", "didShow");
    tell("inputViewHeightChangeEnd", {});
}

void InputView::hide()
{
    Stage::current()->onFrame().remove(bind<&InputView::follow>(this));
    m_menu->setVisible(false);
    removeFromParent();
}

// The keyboard opens, closes or changes its height, or the phone is turned.
void InputView::follow()
{
    const Stage& stage = *Stage::current();
    if (stage.keyboardHeight() == m_keyboard && stage.size() == m_stageSize)
        return;
    m_keyboard = stage.keyboardHeight();
    layOut();
    tell(m_keyboard > 0 ? "inputViewKeyboardShowStart" : "inputViewKeyboardHideStart",
        {{"duration", secondsOfKeyboard}});
    Delayed::cancel(bind<&InputView::settle>(this));
    Delayed::seconds(secondsOfKeyboard, bind<&InputView::settle>(this));
}

void InputView::settle() { tell(m_keyboard > 0 ? "inputViewKeyboardShowEnd" : "inputViewKeyboardHideEnd", {}); }

void InputView::tell(const char* code, const QJsonObject& level)
{
    QJsonObject place = level;
    place["inputViewY"] = y();
    place["inputViewHeight"] = usualHeight();
    onEvent(code, Json::write(place));
}

void InputView::onPress(PointerEvent& event)
{
    // The app's own stage does not hear of it.
    event.stop();
    const auto attachment = std::find_if(std::begin(attachments), std::end(attachments),
        [&event](const Attachment& row) { return event.target->name == row.level; });
    if (event.target == m_send)
        send();
    else if (event.target == m_attach)
        toggleMenu();
    else if (attachment != std::end(attachments)) {
        m_menu->setVisible(false);
        onEvent("inputViewAttach", attachment->level);
    } else if (event.target.get() == this)
        onEvent("didTapOnView", Json::write(QJsonObject {{"x", event.stage.x()}, {"y", event.stage.y()}}));
}

void InputView::toggleMenu()
{
    m_menu->setVisible(!m_menu->visible());
    m_menu->removeChildren();
    const double row = usualHeight();
    const double height = row * std::size(attachments);
    PhoneLook::paintGround(*m_menu, Stage::current()->size().width(), height);
    m_menu->setY(-height);
    for (const Attachment& attachment : attachments) {
        const auto title = PhoneLook::makeText(attachment.title, PhoneLook::accent);
        title->name = attachment.level;
        title->setPosition(m_field->x(), m_menu->childCount() * row + m_field->y());
        m_menu->addChild(title);
    }
}

void InputView::onTyped()
{
    layOut();
    onEvent("inputView", "didChangeText");
}

void InputView::send()
{
    const QString message = text();
    setText({});
    onEvent("inputViewSend", Json::write(QJsonObject {{"message", message}}));
}

QString InputView::text() const { return m_field->text(); }

void InputView::setText(const QString& text)
{
    m_field->setText(text);
    layOut();
}

void InputView::edit(const QString& text)
{
    setText(text);
    Stage::current()->setFocus(m_field);
}

void InputView::setAttachable(bool attachable) { m_attach->setVisible(attachable); }

void InputView::setVeil(Rgb colour, double alpha)
{
    m_veil->graphics().clear();
    if (alpha <= 0)
        return;
    m_veil->graphics().fillRect(0, 0, Stage::current()->size().width(), usualHeight(), colour, alpha);
}

std::shared_ptr<Pixels> InputView::picture()
{
    layOut();
    const auto pixels = make<Pixels>(Stage::current()->size().width(), usualHeight());
    pixels->draw(*this);
    return pixels;
}

std::shared_ptr<Pixels> InputView::pictureWith(const QString& placeholder)
{
    const auto empty = make<InputView>();
    empty->m_placeholder->setText(placeholder);
    return empty->picture();
}
