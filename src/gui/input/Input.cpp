/*
 * Runs a one-line text field with a label that stands in for a missing text. The mode decides
 * where input comes from: the device's keyboard, the app's keypad, or mere taps on the view.
 * activate() connects the listeners for the mode and deactivate() takes them off. Edits go through
 * onEdit() to S_CHANGED, while leaving goes through focusOut() to forceFocusOut(), which brings
 * the label back and sends S_FOCUS_OUT. Changes of size, label or colour end in fitLabel().
 */
#include "gui/input/Input.h"

#include "Config.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "sys/pointerManager/PointerManager.h"
#include "utils/Convert.h"

namespace {
constexpr Rgb incorrectColour = 0xFF0000;
constexpr double gutters = 4; // around a text in its field
constexpr double smallestLabel = 10;
}

void Input::construct()
{
    m_field = make<TextField>();
    m_frame = make<InputFrame>(m_field);
    _view = m_frame;
    m_label = make<TextField>();
    // The label lies over the same place as the field, so taps must pass through it.
    m_label->setTakesPointer(false);
    m_keypad = make<KeypadSession>(m_field,
        KeypadSession::Events {
            .edited = bind<&Input::onEdit>(this),
            .left = bind<&Input::focusOut>(this),
            .closed = bind<&Input::onKeypadClosed>(this),
        });
    _view->addChild(m_label);
    _view->addChild(m_field);
    // With a finger of 100 the input is 80 high, and a margin of 10 makes the text 56 - 20 = 36.
    updateTextFormat({.size = 0.7 * inputHeight() - 2 * Config::MARGIN()});
    applyMode();
    drawView();
}

int Input::padding() { return Config::fingers(0.2); }

int Input::inputHeight() { return Config::fingers(0.8); }

bool Input::isKeypadMode() const
{
    return m_mode == QLatin1String(MODE_DIGIT) || m_mode == QLatin1String(MODE_DIGIT_DECIMAL)
        || m_mode == QLatin1String(MODE_PHONE);
}

// --- Text and label ---

void Input::setMode(const QString& mode)
{
    // A password is ordinary typed input with hidden characters, so it is kept as a flag beside
    // the mode.
    m_isPassword = mode == QLatin1String(MODE_PASSWORD);
    m_mode = m_isPassword ? QString::fromLatin1(MODE_INPUT) : mode;
    applyMode();
    if (value().isEmpty())
        focusOut();
    // Off and on again, because each mode listens to different events.
    if (m_isActive) {
        deactivate();
        activate();
    }
}

void Input::applyMode()
{
    TextField::Editing editing = m_field->editing();
    // A keypad field is selectable but not editable: it can show a caret, yet the device's
    // keyboard stays away.
    editing.editable = m_isActive && isTyped();
    editing.selectable = m_isActive && (isTyped() || isKeypadMode());
    editing.systemKeyboard = isTyped();
    editing.password = m_isPassword;
    m_field->setEditing(editing);
    m_field->setTakesPointer(editing.selectable);
}

void Input::setParams(const QString& label, const QString& mode)
{
    setMode(mode);
    m_labelText = label;
    setLabelShown(m_field->text().isEmpty());
}

QString Input::value() const
{
    // A text equal to the label counts as nothing: under the label "Name", the text "Name" gives
    // an empty value.
    const QString& text = m_field->text();
    return text == m_labelText ? QStringLiteral("") : text;
}

void Input::setValue(const QString& value)
{
    m_field->setText(value);
    // The caret goes behind the last character.
    m_field->select(int(value.size()), int(value.size()));
    // An empty value is not marked as incorrect, whatever the limits are.
    if (m_hasLimits)
        setIncorrect(!value.isEmpty() && !SoftKeyboard::isWithinLimits(value, *this));
    setLabelShown(false);
}

void Input::resetValue()
{
    // setValue() hides the label even for an empty text; the second call brings it back, and also
    // sends S_FOCUS_OUT.
    setValue({});
    forceFocusOut();
}

void Input::setLabelText(const QString& label, std::optional<Rgb> colour)
{
    m_labelText = label;
    if (colour)
        m_labelColor = colour;
    applyColours();
    // A label already on show is renewed. Otherwise it appears only in an empty field that nobody
    // is typing into.
    setLabelShown(m_labelShown || (m_field->text().isEmpty() && !isTypedInto()));
}

void Input::updateLabelVulue(const QString& label)
{
    // Asked before the label changes, since value() compares the text with the old one.
    const bool isEmpty = value().isEmpty();
    m_labelText = label;
    // The caret stands in the label's place.
    if (isEmpty && !isTypedInto())
        forceFocusOut();
    drawView();
}

void Input::setLabelShown(bool shown)
{
    m_labelShown = shown;
    showLabel();
}

void Input::showLabel()
{
    m_label->setText(m_labelShown ? m_labelText : QString());
    fitLabel();
}

// One that is too long for its field is drawn smaller.
void Input::fitLabel()
{
    // Starts from the field's full size each time, so a shorter label grows back after a long one.
    TextFormat format = m_field->format();
    format.colour = m_labelColor.value_or(m_textColor);
    m_label->setFormat(format);
    // A label 200 wide has room for 196. The size drops by one per round and stops once it is no
    // longer above the smallest, even if the text still does not fit.
    const double room = m_label->width() - gutters;
    while (m_label->textWidth() > room && format.size > smallestLabel) {
        --format.size;
        m_label->setFormat(format);
    }
    m_label->setY(Convert::roundHalfUp((inputHeight() - m_label->textHeight() - gutters) / 2));
}

void Input::onEdit()
{
    // Also when a program has put the label back while the user was typing.
    setLabelShown(false);
    S_CHANGED.invoke();
}

// --- Drawing ---

void Input::setWidth(int width)
{
    m_width = width;
    drawView();
}

void Input::setRoundBG(bool round)
{
    m_frame->isRound = round;
    drawView();
}

void Input::setTextColor(Rgb colour)
{
    m_textColor = colour;
    applyColours();
}

void Input::setIncorrect(bool incorrect)
{
    m_incorrect = incorrect;
    applyColours();
}

void Input::applyColours()
{
    TextFormat format = m_field->format();
    // The mark for a wrong value shows only on a field with limits; m_incorrect alone changes
    // nothing.
    format.colour = m_hasLimits && m_incorrect ? incorrectColour : m_textColor;
    m_field->setFormat(format);
    fitLabel();
}

void Input::updateTextFormat(const TextFormat& format)
{
    m_textColor = format.colour;
    m_field->setFormat(format);
    m_label->setFormat(format);
    // A sample with a tall letter and a descender gives a line height that does not depend on the
    // present text. showLabel() below puts the real label back.
    m_label->setText(QStringLiteral("Qp`"));
    m_lineHeight = int(m_label->textHeight() + gutters);
    m_field->setHeight(m_lineHeight);
    m_label->setHeight(m_lineHeight);
    applyColours();
    showLabel();
}

void Input::drawView()
{
    if (_isDisposed)
        return;
    // The frame answers how far the text must move aside. With a width of 320, a padding of 20 and
    // a shift of 40, the text starts at 60 and is 240 wide.
    const double shift = m_frame->draw(m_width);
    for (const auto& text : {m_label, m_field}) {
        text->setPosition(padding() + shift, Convert::roundHalfUp((inputHeight() - m_lineHeight) / 2.0));
        text->setWidth(m_width - 2 * padding() - shift);
    }
    fitLabel();
}

void Input::setInfoBox(const InfoBox& box)
{
    if (_isDisposed)
        return;
    m_frame->setTag(box);
    // Going off and on connects the tap of the new tag. It also leaves the input active, whatever
    // it was before.
    deactivate();
    activate();
    drawView();
}

void Input::removeInfoBox(bool redraw)
{
    if (redraw)
        deactivate();
    // The tap has to be taken off while the tag can still be reached.
    if (m_frame->tag())
        PointerManager::removeTap(m_frame->tag().get(), bind<&Input::onInfoBoxTap>(this));
    m_frame->removeTag();
    if (redraw) {
        activate();
        drawView();
    }
}

// --- Life ---

void Input::activate()
{
    if (_isDisposed)
        return;
    m_isActive = true;
    // The editing flags depend on m_isActive, so it is set first here and in deactivate().
    applyMode();
    if (isTyped()) {
        m_field->onFocusIn().add(bind<&Input::focusIn>(this));
        m_field->onChange().add(bind<&Input::onEdit>(this));
    }
    if (isKeypadMode())
        PointerManager::addTap(m_field.get(), bind<&Input::onFieldTap>(this));
    // Both kinds of text entry need to know when the focus goes. In the remaining modes the whole
    // view acts as a button.
    if (isTyped() || isKeypadMode())
        m_field->onFocusOut().add(bind<&Input::onFieldFocusOut>(this));
    else
        PointerManager::addTap(_view.get(), bind<&Input::onViewTap>(this));
    if (m_frame->tag())
        PointerManager::addTap(m_frame->tag().get(), bind<&Input::onInfoBoxTap>(this));
}

void Input::deactivate()
{
    if (_isDisposed)
        return;
    m_isActive = false;
    SoftKeyboard::closeKeyboard();
    Keyboard::S_SOFTKEYBOARD.remove(bind<&Input::onKeyboard>(this));
    // The listeners of all modes are taken off, not just those of the present one, because
    // setMode() has already changed the mode when it calls this.
    m_field->onFocusIn().remove(bind<&Input::focusIn>(this));
    m_field->onChange().remove(bind<&Input::onEdit>(this));
    m_field->onFocusOut().remove(bind<&Input::onFieldFocusOut>(this));
    PointerManager::removeTap(m_field.get(), bind<&Input::onFieldTap>(this));
    PointerManager::removeTap(_view.get(), bind<&Input::onViewTap>(this));
    if (m_frame->tag())
        PointerManager::removeTap(m_frame->tag().get(), bind<&Input::onInfoBoxTap>(this));
    // Asked before the keypad session ends and the field stops being editable, as either may
    // change the answer.
    const bool wasTypedInto = isTypedInto();
    m_keypad->end();
    applyMode();
    // Not at once: to change its mode, an input goes out of use and back again.
    if (wasTypedInto)
        Delayed::frames(1, bind<&Input::onLeft>(this));
}

bool Input::isTypedInto() const { return m_field->hasFocus() || m_keypad->isOn(); }

void Input::onLeft()
{
    // By the next frame the input may be in use again, and then the focus stays.
    if (_isDisposed || (m_isActive && isTypedInto()))
        return;
    // The field's focus listener is off by now, so this sends no S_FOCUS_OUT.
    if (m_field->hasFocus())
        Stage::current()->setFocus(nullptr);
    setLabelShown(m_field->text().isEmpty());
}

void Input::dispose()
{
    if (_isDisposed)
        return;
    // Must run before the base class is disposed of, since deactivate() does nothing once
    // _isDisposed is set.
    deactivate();
    removeInfoBox(false);
    // The delayed onLeft() will find the input disposed of and return, so the focus is given up
    // here.
    if (m_field->hasFocus())
        Stage::current()->setFocus(nullptr);
    for (Signal<>* signal : {&S_CHANGED, &S_FOCUS_IN, &S_FOCUS_OUT, &S_TAPPED, &S_INFOBOX_TAPPED})
        signal->dispose();
    MobileClip::dispose();
}

void Input::setInUse(bool inUse)
{
    // Putting it out of use is final: the input is disposed of, and a later true does not revive
    // it.
    m_inUse = inUse;
    if (!inUse)
        dispose();
}

// --- Focus ---

void Input::setFocus()
{
    Stage* stage = m_field->stage();
    if (!stage)
        return;
    stage->setFocus(m_field);
    // No phone's keyboard follows the focus of a number.
    if (m_isActive && isKeypadMode())
        onFieldTap();
}

void Input::focusIn()
{
    if (!m_isActive)
        return;
    setLabelShown(false);
    if (const auto keypad = SoftKeyboard::getInstance())
        keypad->updateCarretIndex();
    S_FOCUS_IN.invoke();
}

void Input::onFieldFocusOut()
{
    // Opening the keypad can take the focus away. It is given back, and the session goes on as if
    // nothing had been left.
    if (isKeypadMode() && m_keypad->isOpening()) {
        Stage::current()->setFocus(m_field);
        return;
    }
    // It stays for the next field that is typed into.
    const auto next = Stage::current()->focus();
    // If the keyboard is about to close, focusOut() runs now and again when it has gone, so
    // S_FOCUS_OUT may come twice.
    if (isTyped() && Keyboard::isOpen() && !(next && next->takesKeyboard()))
        Keyboard::S_SOFTKEYBOARD.add(bind<&Input::onKeyboard>(this));
    focusOut();
}

void Input::onKeyboard(Keyboard::Step step)
{
    // The closing itself is waited out. Any other step ends the waiting, but only a closed
    // keyboard counts as leaving: if it opens again, nothing is sent.
    if (step == Keyboard::Step::Closing)
        return;
    Keyboard::S_SOFTKEYBOARD.remove(bind<&Input::onKeyboard>(this));
    if (step == Keyboard::Step::Closed)
        focusOut();
}

// A number field is not left before the keypad has gone.
void Input::focusOut()
{
    // While a keypad exists this does nothing for a number field; onKeypadGone() asks again after
    // the keypad has closed.
    if (!isKeypadMode() || !SoftKeyboard::getInstance())
        forceFocusOut();
}

void Input::forceFocusOut()
{
    // A single blank counts as nothing.
    if (m_field->text().isEmpty() || m_field->text() == QLatin1String(" ")) {
        m_field->setText({});
        setLabelShown(true);
    }
    S_FOCUS_OUT.invoke();
}

// --- The app's keypad ---

void Input::onFieldTap()
{
    if (!m_field->stage())
        return;
    m_keypad->begin();
    focusIn();
    // Asked after focusIn(), because a listener of S_FOCUS_IN may have switched the input off.
    if (m_isActive)
        SoftKeyboard::openKeyboard(shared(this));
}

// The wait of one frame puts focusOut() after the closing, when the keypad should no longer hold
// it back.
void Input::onKeypadClosed() { Delayed::frames(1, bind<&Input::onKeypadGone>(this)); }

void Input::onKeypadGone()
{
    // The input may have been disposed of during that frame.
    if (!_isDisposed)
        focusOut();
}
