/*
 * Draws the message bar at the foot of the stage and keeps it above the phone's keyboard or its
 * own media panel, whichever is up. Typing, keyboard changes and panel changes lead to layOut(),
 * which measures the text, places the parts and announces a new height if the bar has moved. Text
 * and stickers leave through m_onSend. Keyboard signals are heard from construct() to dispose(),
 * but keys, emoji, stickers and the finger only between activate() and deactivate(). Shown and
 * active are separate states: a visible bar is inactive while a dialog lies above it.
 */
#include "screens/chatInput/ChatInputAndroid.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "gui/megaText/RichTextSmilesCodes.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/HeldKeys.h"
#include "platform/Nodes.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "screens/chatInput/MediaKeyboard.h"
#include "screens/keyboardScreens/StickersScreen.h"
#include "screens/keyboardScreens/attachScreen/AttachScreen.h"
#include "sys/signals/follow.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/stickerManager/StickerManager.h"
#include "sys/theme/AppTheme.h"
#include "type/Screens.h"
#include "utils/joinedLines.h"
#include "vo/screen/AttachScreenData.h"

namespace {
constexpr Rgb textColour = 0x444444;
constexpr Rgb labelColour = 0xA0A0A0;
constexpr Rgb greyIcon = 0xC5D2DB;
constexpr Rgb pressedColour = 0x6F92B0;
constexpr double iconPart = 0.5; // of the bar
constexpr double secondsOfTyping = 2;
// What the field needs in width and height beyond the text in it.
constexpr int gutters = 4;

int unit() { return Config::fingers(0.85); } // the bar's height with one line
int tapTolerance() { return Config::fingers(0.8); }
TextFormat format(Rgb colour) { return {.size = Config::FINGER_SIZE() * 0.35, .colour = colour}; }

// The phone does it; a desktop has nobody who could.
bool canRecord() { return MobileGui::androidExtension != nullptr; }

// Cuts to whole pixels.
void centre(Node& node, double x, double y) { node.setPosition(int(x - node.width() / 2), int(y - node.height() / 2)); }
}

// --- Life ---

void ChatInputAndroid::construct()
{
    m_media = make<MediaKeyboard>();
    m_field = make<TextField>();
    m_field->setFormat(format(textColour));
    m_field->setMultiline(true);
    m_field->setWordWrap(true);
    m_field->setEditing({.editable = true, .selectable = true, .autoCorrect = true, .capitalSentences = true});
    m_field->onShownText().add(bind<&ChatInputAndroid::onType>(this));
    m_field->onFocusOut().add(bind<&ChatInputAndroid::onFocusLost>(this));
    m_label = make<TextField>();
    m_label->setAutoSize(AutoSize::Left);
    m_label->setFormat(format(labelColour));
    m_label->setText(Lang::typeMessage);
    // The label lies over the field, so a tap on it has to reach the field below.
    m_label->setTakesPointer(false);
    for (const auto& part : Nodes {m_media, m_field, m_label})
        addChild(part);

    m_choiceButton = addButton(IconId::StickerIcon, greyIcon, bind<&ChatInputAndroid::onChoiceTap>(this));
    m_attach = addButton(IconId::AttachIcon, greyIcon, bind<&ChatInputAndroid::onAttachTap>(this));
    m_voice = addButton(IconId::MicUp, greyIcon, bind<&ChatInputAndroid::onVoiceTap>(this));
    m_send = addButton(IconId::IconSend, AppTheme::RED_MEDIUM, bind<&ChatInputAndroid::onSend>(this));

    RichTextSmilesCodes::loadRecentFromStore();
    StickerManager::loadRecentFromStore();
    // These stay on while the bar is inactive, so that it still comes down when the keyboard
    // closes then.
    Keyboard::S_HEIGHT.add(bind<&ChatInputAndroid::layOut>(this));
    Keyboard::S_SOFTKEYBOARD.add(bind<&ChatInputAndroid::onKeyboard>(this));
    S_CLOSE_MEDIA_KEYBOARD.add(bind<&ChatInputAndroid::closeMediaKeyboard>(this));
    // Needs all four buttons, so it comes after the last of them is made.
    updateButtons();
    setVisible(false);
}

std::shared_ptr<IconButton> ChatInputAndroid::addButton(IconId icon, Rgb colour, const Callback<QString>& onTap)
{
    const auto button = make<IconButton>(icon, int(unit() * iconPart), colour);
    // Makes up the difference between the icon and the bar: with unit() 80 and a button 40 high
    // the overflow is (80 - 40) / 2 = 20 on each side.
    const int margin = int((unit() - button->height()) / 2);
    button->setOverflow(margin, margin, margin, margin);
    button->setDownScale(1);
    button->setDownColor(pressedColour);
    button->setDownAlpha(1);
    button->tapCallback = onTap;
    addChild(button);
    m_buttons.push_back(button);
    return button;
}

void ChatInputAndroid::activate()
{
    if (m_isActive)
        return;
    m_isActive = true;
    for (const auto& button : m_buttons)
        button->activate();
    m_media->activate();
    followSignals(true);
    followFinger(true);
    // Focus that was asked for while the bar was inactive is given now, and the wish is cleared so
    // that it counts once.
    if (std::exchange(m_wantsFocus, false))
        Stage::current()->setFocus(m_field);
    tellTyping();
    // While the bar was inactive it took no notice of a keyboard that grew; now the true height
    // counts again.
    layOut();
}

void ChatInputAndroid::deactivate()
{
    if (!m_isActive)
        return;
    m_isActive = false;
    for (const auto& button : m_buttons)
        button->deactivate();
    m_media->deactivate();
    followSignals(false);
    followFinger(false);
    Delayed::cancel(bind<&ChatInputAndroid::tellTyping>(this));
    // A desktop's keys would write below whatever lies above now; on phones the keyboard goes.
    if (!Device::facts().isPhone && m_field->hasFocus()) {
        letFocusGo();
        // activate() gives the focus back. It is set after letFocusGo(), as a wish for later and
        // not as the present state.
        m_wantsFocus = true;
    }
}

// One list serves both directions, so a signal added here is let go as well.
void ChatInputAndroid::followSignals(bool on)
{
    follow(S_SMILE_SELECTED, bind<&ChatInputAndroid::onSmile>(this), on);
    follow(S_ATTACH, bind<&ChatInputAndroid::onAttach>(this), on);
    follow(StickersScreen::S_STICKER_PRESSED, bind<&ChatInputAndroid::onSticker>(this), on);
    follow(Stage::current()->onKeyDown(), bind<&ChatInputAndroid::onKey>(this), on);
}

void ChatInputAndroid::followFinger(bool on)
{
    // A press that began before the switch must not be completed as a tap after it.
    m_press.reset();
    const auto each = [&](PointerKind kind, const PointerHandler& handler) {
        // Before whoever keeps the event to himself.
        on ? Stage::current()->addPointer(kind, handler, true) : Stage::current()->removePointer(kind, handler, true);
    };
    each(PointerKind::Down, bind<&ChatInputAndroid::onPress>(this));
    each(PointerKind::Move, bind<&ChatInputAndroid::onMove>(this));
    each(PointerKind::Up, bind<&ChatInputAndroid::onRelease>(this));
}

void ChatInputAndroid::dispose()
{
    if (m_isDisposed)
        return;
    // Comes first, while the field, the buttons and the panels still exist to be switched off.
    deactivate();
    letFocusGo();
    // From here on layOut() and closeMediaKeyboard() return at once, so a signal that arrives
    // during the clearing touches none of the parts.
    m_isDisposed = true;
    // Frees whatever the callback holds on to.
    m_onSend = nullptr;
    Keyboard::S_HEIGHT.remove(bind<&ChatInputAndroid::layOut>(this));
    Keyboard::S_SOFTKEYBOARD.remove(bind<&ChatInputAndroid::onKeyboard>(this));
    S_CLOSE_MEDIA_KEYBOARD.remove(bind<&ChatInputAndroid::closeMediaKeyboard>(this));
    for (const auto& button : m_buttons)
        button->dispose();
    m_media->dispose();
    UI::destroy(m_field);
    UI::destroy(m_label);
    MobileGui::setSoftKeyboardY(0);
    removeFromParent();
}

void ChatInputAndroid::show(const QString&)
{
    // True only for the step from hidden to shown. A repeated show() does not take the focus
    // again.
    const bool appears = !std::exchange(m_isShown, true);
    setVisible(true);
    layOut();
    // layOut() moves the bar only if its y has changed, so a bar that was laid out while hidden
    // would otherwise not be reported.
    moveTo(int(y())); // notices keep above it from now on
    if (appears && !Device::facts().isPhone)
        takeFocus();
}

void ChatInputAndroid::hide()
{
    // Cleared first: closing the panel below lays the bar out again, and moveTo() must not report
    // the place of a bar that is going away.
    m_isShown = false;
    m_wantsFocus = false;
    setVisible(false);
    letFocusGo();
    closeMediaKeyboard();
    MobileGui::setSoftKeyboardY(0);
}

// --- Look ---

void ChatInputAndroid::setBarWidth(int width)
{
    m_width = width;
    layOut();
}

void ChatInputAndroid::setMaxTopY(int y)
{
    if (std::exchange(m_highestY, y) != y)
        layOut();
}

void ChatInputAndroid::moveTo(int y)
{
    // A hidden bar still moves but does not claim the place.
    if (m_isShown)
        MobileGui::setSoftKeyboardY(y);
    setY(y);
}

// The phone's keyboard and a panel take turns in the same place.
int ChatInputAndroid::barHeight() const
{
    // The higher of the two counts, not their sum. With a bar of 80, a keyboard of 500 and a panel
    // of 450 the result is 580 while both are there, and 530 once the keyboard has gone, so the
    // bar does not drop to the bottom in between.
    return m_barHeight + std::max(m_keyboardHeight, m_media->panel() ? MediaKeyboard::usualHeight() : 0);
}

void ChatInputAndroid::layOut()
{
    if (m_isDisposed)
        return;
    // One that opens for a dialog's field leaves the bar where it is.
    m_keyboardHeight = m_isActive ? Keyboard::height() : std::min(m_keyboardHeight, Keyboard::height());
    const int stageHeight = int(Stage::current()->height());
    // The difference in brackets is the share of keyboard or panel alone. With a stage of 1000, a
    // keyboard of 400 and m_highestY 100 there is room for 1000 - 400 - 100 = 500.
    const int room = stageHeight - (barHeight() - m_barHeight) - m_highestY;
    // However little room there is, one line stays visible.
    const int highest = std::max(int(m_label->textHeight()), room);

    const int fieldX = int(m_hasAttachments ? 1.75 * unit() : unit());
    // On the right one unit and a margin stay free for send or voice. With m_width 800, unit() 80
    // and a margin of 10 the field begins at 140 and is 570 wide; without attachments it begins at
    // 80 and is 630 wide.
    const int fieldWidth = m_width - unit() - fieldX - Config::MARGIN();
    // Compares with the width from the last pass, so it has to come before setWidth(). The label
    // is measured anew only when the width changes.
    if (int(m_field->width()) != fieldWidth)
        fitLabel(fieldWidth - gutters);
    // The width goes first, because the lines wrap by it and the text height below depends on
    // that.
    m_field->setWidth(fieldWidth);
    m_field->setHeight(std::min(int(std::max(m_field->textHeight(), m_label->textHeight())), highest) + gutters);
    m_barHeight = std::max(unit(), int(m_field->height()));
    const int top = int((m_barHeight - m_field->height()) / 2);
    m_field->setPosition(fieldX, top);
    m_label->setPosition(fieldX, top + int((m_field->height() - m_label->height()) / 2));
    layOutButtons(m_barHeight);
    m_media->setY(m_barHeight);
    m_media->setSize(m_width, MediaKeyboard::usualHeight());
    paintGround();

    // Uses the m_barHeight just set. If the bar stays where it is, nobody is told.
    const int y = stageHeight - barHeight();
    if (y == int(this->y()))
        return;
    moveTo(y);
    // Comes after the move: a listener that causes another layOut() finds y unchanged, and the
    // round ends there.
    S_HEIGHT_CHANGED.invoke();
}

// Some languages need more words than a narrow window has room for.
void ChatInputAndroid::fitLabel(double width)
{
    TextFormat look = format(labelColour);
    // Back to full size before measuring, so that a label once shrunk can grow again in a wider
    // window.
    m_label->setFormat(look);
    if (m_label->textWidth() <= width)
        return;
    // Scales in proportion: size 14 and a text 200 wide in a width of 150 give 14 * 150 / 200 =
    // 10.5. The lower bound keeps a negative width from making a negative size.
    look.size *= std::max(0.0, width) / m_label->textWidth();
    m_label->setFormat(look);
}

void ChatInputAndroid::layOutButtons(int height)
{
    // Half a unit above the lower edge, so the buttons stay beside the last line as the field
    // grows: with unit() 80 the row is at 40 in a bar of 80 and at 160 in a bar of 200.
    const double row = height - unit() / 2.0;
    centre(*m_choiceButton, 0.5 * unit(), row);
    centre(*m_attach, 1.3 * unit(), row);
    // Send and voice share one place; updateButtons() shows one of them at a time.
    centre(*m_send, m_width - unit() / 2.0, row);
    centre(*m_voice, m_width - unit() / 2.0, row);
}

// Down to the end of the stage: neither keyboard shows the chat behind it.
void ChatInputAndroid::paintGround()
{
    const QSize size(m_width, int(Stage::current()->height()));
    // layOut() runs with the typing, but the ground is painted again only for a new size.
    if (size == m_painted)
        return;
    m_painted = size;
    graphics().clear();
    graphics().fillRect(0, 0, size.width(), size.height(), AppTheme::WHITE);
}

// The button shows the panel that it opens, in colour while its sister is up.
void ChatInputAndroid::updateChoice()
{
    const bool isUp = m_media->panel() == &Screens::StickersScreen || m_media->panel() == &Screens::SmilesScreen;
    // While a panel is up the button offers the other one, otherwise the one shown last. With
    // m_choice Stickers and its panel up this is false != true, so smiles are offered; with the
    // panel down it is false != false, so stickers are.
    const bool offersSmiles = (m_choice == Choice::Smiles) != isUp;
    const IconId icon = offersSmiles ? isUp ? IconId::SmileIconColoured : IconId::SmileIcon
        : isUp                       ? IconId::StickerIconColoured
                                     : IconId::StickerIcon;
    m_choiceButton->setIcon(icon, isUp ? std::nullopt : std::optional<Rgb>(greyIcon));
}

void ChatInputAndroid::updateButtons()
{
    const bool isEmpty = m_field->isBlank();
    m_label->setVisible(isEmpty);
    // Voice takes the place of send only for an empty field, and only where attachments are
    // allowed and recording is possible. Otherwise send stays, and onSend() ignores empty text.
    const bool offersVoice = isEmpty && m_hasAttachments && canRecord();
    m_voice->setVisible(offersVoice);
    m_send->setVisible(!offersVoice);
    m_attach->setVisible(m_hasAttachments);
}

// --- Text ---

QString ChatInputAndroid::value() const
{
    m_field->settle();
    return m_field->text();
}

void ChatInputAndroid::setValue(const QString& text)
{
    m_field->setText(text);
    // Puts the caret at the end, with nothing selected.
    m_field->select(int(text.size()), int(text.size()));
}

void ChatInputAndroid::restore(const QString& text) { setValue(joinedLines(text, value())); }

void ChatInputAndroid::takeFocus()
{
    // A dialog may still lie above.
    m_wantsFocus = !m_isActive;
    if (m_isActive)
        Stage::current()->setFocus(m_field);
}

void ChatInputAndroid::onType()
{
    updateButtons();
    // An emptied field tells nobody of typing.
    if (m_isActive && !m_field->isBlank())
        tellTyping();
    layOut();
}

void ChatInputAndroid::onSmile(const std::shared_ptr<Smile>& smile)
{
    // Nobody sees what is selected once the panel is up: it must not go with the emoji's coming.
    m_field->select(m_field->caretIndex(), m_field->caretIndex());
    if (smile)
        m_field->insert(smile->text);
    else
        m_field->deleteBack();
}

void ChatInputAndroid::onSend()
{
    const QString text = value().trimmed();
    const OnSend onSend = m_onSend; // an alert about the text takes it away
    // The handler's result decides: refused text stays in the field, and only accepted text is
    // cleared.
    if (text.isEmpty() || !onSend || !onSend({.text = text}))
        return;
    m_field->setText({});
}

// Enter alone begins a line.
void ChatInputAndroid::onKey(KeyEvent& event)
{
    const bool sends = event.code == KeyEvent::enter && HeldKeys::isControl() && !Device::facts().isPhone;
    if (!sends || !m_field->hasFocus())
        return;
    // Keeps the same key press from also putting a line break into the text.
    event.preventDefault();
    onSend();
}

void ChatInputAndroid::onSticker(const QString& message)
{
    // A sticker goes out by itself; the text in the field stays as it is.
    if (m_takesStickers && m_onSend)
        m_onSend({.text = message});
}

// Also while he thinks about the next word.
void ChatInputAndroid::tellTyping()
{
    // Cancelling first keeps a single timer, however often typing calls this. The timer is set
    // again even if nothing is sent, so the check repeats every two seconds until deactivate()
    // cancels it.
    Delayed::cancel(bind<&ChatInputAndroid::tellTyping>(this));
    if (m_isDisposed || !TypingNotice::isPossible())
        return;
    Delayed::seconds(secondsOfTyping, bind<&ChatInputAndroid::tellTyping>(this));
    if (m_field->hasFocus() && !m_field->isBlank())
        m_notice.send();
}

// --- Keyboards ---

void ChatInputAndroid::letFocusGo()
{
    if (!m_field->hasFocus())
        return;
    // Losing the focus calls onFocusLost(), which would take it back if the finger is still down.
    // The flag marks the loss as intended.
    m_givesFocusAway = true;
    Stage::current()->setFocus(nullptr);
    m_givesFocusAway = false;
}

// Who scrolls the messages or presses a button goes on writing.
void ChatInputAndroid::onFocusLost()
{
    const auto& stage = *Stage::current();
    // The focus returns only if the pointer is down and nothing else has received it. Another text
    // field that was tapped keeps it.
    if (m_isActive && !m_givesFocusAway && stage.pointerIsDown() && !stage.focus())
        Stage::current()->setFocus(m_field);
}

void ChatInputAndroid::onKeyboard()
{
    // The phone's keyboard is about to take the panel's place.
    if (Keyboard::kind() == Keyboard::Kind::Phone && Keyboard::step() == Keyboard::Step::Open)
        closeMediaKeyboard();
    // One that makes way for a dialog tells no height.
    layOut();
}

// Still true after the tap that closed the panel, until the next press, so that whoever asks
// during that same tap learns that something was open.
bool ChatInputAndroid::mediaScreenActivated() const { return m_media->panel() || m_tapClosedPanel; }

bool ChatInputAndroid::softKeyboardActivated() const { return Keyboard::isOpen() || m_tapClosedKeyboard; }

bool ChatInputAndroid::closeMediaKeyboard()
{
    if (m_isDisposed || !m_media->panel())
        return false;
    m_media->close();
    updateChoice();
    layOut();
    return true;
}

void ChatInputAndroid::openPanel(const ScreenClass& panel)
{
    // The phone's keyboard has to make way even if the panel is still sliding and the call ends
    // below.
    letFocusGo();
    if (m_media->isSliding())
        return;
    std::shared_ptr<AttachScreenData> data;
    // Only the attach panel gets data; for the others it stays null.
    if (panel == Screens::AttachScreen) {
        data = make<AttachScreenData>();
        data->showPayButtons = m_showsPayButtons;
    }
    m_media->open(panel, data);
    updateChoice();
    // barHeight() now counts the panel, so the bar rises above it.
    layOut();
}

void ChatInputAndroid::onChoiceTap()
{
    const bool isUp = m_media->panel() == &Screens::StickersScreen || m_media->panel() == &Screens::SmilesScreen;
    // A tap changes the choice only if its panel is up; from a closed bar or the attach panel it
    // opens the one shown last. During a slide openPanel() would refuse, and a changed choice
    // would no longer match the panel.
    if (isUp && !m_media->isSliding())
        m_choice = m_choice == Choice::Stickers ? Choice::Smiles : Choice::Stickers;
    openPanel(m_choice == Choice::Stickers ? Screens::StickersScreen : Screens::SmilesScreen);
}

void ChatInputAndroid::onAttachTap() { openPanel(Screens::AttachScreen); }

void ChatInputAndroid::onVoiceTap() { openPanel(Screens::AttachVoiceScreen); }

void ChatInputAndroid::onAttach(const QString& panel)
{
    if (!m_hasAttachments)
        return;
    // A name that matches none of these opens nothing.
    if (panel == QLatin1String(ATTACH_VOICE_MESSAGE))
        openPanel(Screens::AttachVoiceScreen);
    else if (panel == QLatin1String(ATTACH_GIFT))
        openPanel(Screens::AttachGiftScreen);
    else if (panel == QLatin1String(ATTACH_CAMERA))
        openPanel(Screens::AttachCameraScreen);
}

void ChatInputAndroid::initButtons(bool showPayButtons)
{
    // Kept for attach panels opened later; one that already exists is told right below.
    m_showsPayButtons = showPayButtons;
    if (const auto panel = std::dynamic_pointer_cast<AttachScreen>(m_media->kept(Screens::AttachScreen)))
        panel->initButtons(showPayButtons);
}

void ChatInputAndroid::blockExtraFunctions()
{
    m_hasAttachments = false;
    updateButtons();
    // The attach button's place is free now, so the field has to widen into it.
    layOut();
}

// --- A tap above the bar closes what is open ---

void ChatInputAndroid::onPress(PointerEvent& event)
{
    // What the previous tap closed is remembered until here.
    m_tapClosedPanel = false;
    m_tapClosedKeyboard = false;
    // Only a press above a visible bar can become a closing tap.
    m_press = m_isShown && event.stage.y() < y() ? std::optional(event.stage) : std::nullopt;
}

void ChatInputAndroid::onMove(PointerEvent& event)
{
    if (!m_press)
        return;
    const QPointF way = event.stage - *m_press;
    // The larger of the two directions counts: with a tolerance of 76 a way of (30, -80) is a
    // scroll. Once dropped, the press does not come back when the finger returns.
    if (std::max(std::abs(way.x()), std::abs(way.y())) > tapTolerance())
        m_press.reset();
}

void ChatInputAndroid::onRelease(PointerEvent& event)
{
    // The press is used up in either case, also when someone else has taken the event.
    if (!std::exchange(m_press, std::nullopt) || event.isTaken)
        return;
    // Has to be asked before the focus goes, because that sends the keyboard away.
    m_tapClosedKeyboard = Keyboard::isOpen();
    letFocusGo();
    m_tapClosedPanel = closeMediaKeyboard();
}
