/*
 * Wraps an Input with an underline and two buttons that share one place. Focus starts an edit and
 * remembers the value before it; the tick, the loss of focus or finishEditing() ends it in save()
 * or discard(). Leaving is not final at once: onFocusOut() starts a wait that startEditing() and
 * save() cancel. draw() gives the parts their places, and activate() makes them take input.
 */
#include "gui/components/textEditors/TitleTextEditor.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/pointerManager/waitForFinger.h"

namespace {
constexpr int framesUntilLeft = 30; // a tap on the tick comes first
constexpr double underlineThickness = 2;

int iconSize() { return Config::FINGER_SIZE_DOT_35(); }

std::shared_ptr<BitmapButton> makeButton(IconId icon)
{
    auto button = make<BitmapButton>();
    button->setStandartButtonParams(BitmapButton::Press::Lightens);
    button->setBitmapData(makeIcon(icon, iconSize(), iconSize()));
    // The touch area grows to a finger around the small icon: with a finger of 100 and a button 35
    // wide, each side gets int(32.5) = 32. A button larger than a finger gets 0.
    const int aside = std::max(0, int((Config::FINGER_SIZE() - button->width()) / 2));
    const int above = std::max(0, int((Config::FINGER_SIZE() - button->height()) / 2));
    button->setOverflow(above, aside, aside, above);
    return button;
}
}

TitleTextEditor::TitleTextEditor(bool showButtons)
    : m_showButtons(showButtons)
{
}

void TitleTextEditor::construct()
{
    Sprite::construct();
    m_input = make<Input>();
    m_input->setMode(Input::MODE_INPUT);
    m_input->setBorderVisibility(false);
    m_input->setTextColor(AppTheme::GREY_DARK);
    m_input->setInUse(true);
    m_input->S_FOCUS_IN.add(bind<&TitleTextEditor::startEditing>(this));
    m_input->S_FOCUS_OUT.add(bind<&TitleTextEditor::onFocusOut>(this));
    addChild(m_input->view());
    m_underline = make<Picture>(UI::getHorizontalLine(underlineThickness));
    addChild(m_underline);
    if (!m_showButtons)
        return;
    m_edit = makeButton(IconId::EditIcon);
    m_edit->tapCallback = bind<&TitleTextEditor::onEditTap>(this);
    m_accept = makeButton(IconId::acceptButtonIcon);
    m_accept->tapCallback = bind<&TitleTextEditor::save>(this);
    m_accept->hide();
    addChild(m_edit);
    addChild(m_accept);
}

QString TitleTextEditor::value() const { return m_input->value(); }

void TitleTextEditor::setValue(const QString& value)
{
    if (value.isEmpty())
        m_input->resetValue(); // the prompt comes back
    else
        m_input->setValue(value);
}

void TitleTextEditor::updateValue(const QString& value)
{
    // During an edit only the fallback moves. save() then compares with the newer value, and
    // discard() returns to it.
    m_valueBefore = value;
    if (!m_isEditing)
        setValue(value);
}

QString TitleTextEditor::prompt() const { return m_input->getDefValue(); }

void TitleTextEditor::setPrompt(const QString& prompt) { m_input->setLabelText(prompt); }

void TitleTextEditor::draw(double componentWidth)
{
    double textWidth = componentWidth;
    if (m_showButtons) {
        textWidth -= m_edit->width() + Config::MARGIN();
        // Both buttons get the same place, as one of them is hidden at any time.
        for (const auto& button : {m_edit, m_accept})
            button->setPosition(int(textWidth + Config::MARGIN()), int((m_input->height() - button->height()) / 2));
    }
    m_input->setWidth(int(textWidth));
    m_underline->setWidth(textWidth);
    m_underline->setY(m_input->height() - 0.5 * Config::MARGIN());
}

// --- Editing ---

void TitleTextEditor::onEditTap() { m_input->setFocus(); }

void TitleTextEditor::startEditing()
{
    // Who comes back soon enough goes on with the same edit.
    Delayed::cancel(bind<&TitleTextEditor::onLeft>(this));
    // On coming back within the wait the edit is still on, and the value from its beginning must
    // not be overwritten by the half-typed text.
    if (!m_isEditing)
        m_valueBefore = value();
    m_isEditing = true;
    showAccept(true);
    // The tap that brought the focus still sets the caret.
    Delayed::frames(1, bind<&TitleTextEditor::selectAll>(this));
}

void TitleTextEditor::selectAll() { m_input->getTextField()->select(0, int(m_input->getTextField()->text().size())); }

void TitleTextEditor::onFocusOut()
{
    // Input can report the same leaving twice, at once and when the keyboard has closed.
    // Cancelling first starts the wait anew instead of leaving two calls pending.
    Delayed::cancel(bind<&TitleTextEditor::onLeft>(this));
    if (m_isEditing)
        Delayed::frames(framesUntilLeft, bind<&TitleTextEditor::onLeft>(this));
}

// Whoever presses the tick for long has not left yet.
void TitleTextEditor::onLeft()
{
    if (!waitForFinger(bind<&TitleTextEditor::onLeft>(this)))
        finish();
}

void TitleTextEditor::finishEditing()
{
    // The pending call has to go, or it would run finish() a second time.
    Delayed::cancel(bind<&TitleTextEditor::onLeft>(this));
    if (m_isEditing)
        finish();
}

void TitleTextEditor::finish() { savesWhenLeft ? save() : discard(); }

void TitleTextEditor::discard()
{
    m_isEditing = false;
    showAccept(false);
    setValue(m_valueBefore);
}

void TitleTextEditor::save()
{
    Delayed::cancel(bind<&TitleTextEditor::onLeft>(this));
    // The edit is over before S_CHANGED is sent, so a listener that calls updateValue() sets the
    // text at once.
    m_isEditing = false;
    showAccept(false);
    // An emptied title is put back before the comparison, which then finds no change and sends
    // nothing.
    if (value().isEmpty() && !mayBeEmpty)
        setValue(m_valueBefore);
    if (value() != m_valueBefore)
        S_CHANGED.invoke();
}

void TitleTextEditor::showAccept(bool accept)
{
    if (!m_showButtons || m_isDisposed)
        return;
    const auto& now = accept ? m_accept : m_edit;
    const auto& before = accept ? m_edit : m_accept;
    before->hide();
    before->deactivate();
    // Whichever button is shown takes taps only while the whole editor is active; activate()
    // catches up on this later.
    now->show();
    if (m_isActive)
        now->activate();
}

void TitleTextEditor::activate()
{
    m_isActive = true;
    m_input->activate();
    if (m_showButtons)
        (m_accept->getIsShown() ? m_accept : m_edit)->activate();
}

void TitleTextEditor::deactivate()
{
    // An edit under way is not ended here: it gets the usual wait and ends after it, unless the
    // line is entered again or saved before.
    m_isActive = false;
    m_input->deactivate();
    // It gives up the focus without a word.
    onFocusOut();
    if (m_showButtons) {
        m_edit->deactivate();
        m_accept->deactivate();
    }
}

void TitleTextEditor::dispose()
{
    if (m_isDisposed)
        return;
    // Set before the parts go, so that showAccept() leaves the buttons alone from here on.
    m_isDisposed = true;
    Delayed::cancel(bind<&TitleTextEditor::onLeft>(this));
    S_CHANGED.dispose();
    m_input->dispose();
    if (m_showButtons) {
        m_edit->dispose();
        m_accept->dispose();
    }
    UI::destroy(m_underline);
}
