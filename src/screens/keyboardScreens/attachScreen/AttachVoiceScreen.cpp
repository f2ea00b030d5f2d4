/*
 * Runs a hold-to-talk recorder as a small state machine. A press on the button starts the
 * recorder, the timer and the stage listeners; moves switch between Record and RecordDiscard; the
 * release ends it all and, from Record, sends the file after a short wait. showState() is the one
 * place that changes the state, and it sets what is visible to match. The button hears presses
 * once the screen is active and the permission is there, whichever comes last. Leaving the screen
 * in mid-record ends the recording without sending it.
 */
#include "screens/keyboardScreens/attachScreen/AttachVoiceScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/chatManager/Attachments.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/theme/AppTheme.h"
#include "vo/ChatVO.h"

#include <cmath>

namespace {
constexpr int maxSeconds = 60;
constexpr int framesBeforeSending = 60; // the recorder finishes its file
constexpr double discPart = 0.25; // radius, of the panel's height
constexpr double wideScale = 4; // or more, to fill the panel
constexpr double spreadSeconds = 0.5;
constexpr double forbiddenAlpha = 0.3;

constexpr Rgb groundColour = 0xF7F8F9;
constexpr Rgb buttonColour = 0xE3E7EA;
constexpr Rgb hintColour = AppTheme::GREY_MEDIUM;
constexpr Rgb recordColour = AppTheme::RED_MEDIUM;

// Set on release and cleared when the sending begins. Until then onPress() refuses, since a new
// record would delete the file that is still waiting.
bool isSending = false; // there is one file for all panels

QString recording() { return Device::cacheFolder() + "/recorded.mp4"; }

std::shared_ptr<ImageBitmapData> drawText(const QString& text, Rgb colour, int width)
{
    return UI::renderText({
        .text = text,
        .width = double(width),
        .fontSize = Config::FINGER_SIZE() * 0.3,
        .wordWrap = true,
        .textColor = colour,
        .isTransparent = true,
    });
}

void drawDisc(Sprite& disc, double radius, Rgb colour)
{
    disc.graphics().clear();
    disc.graphics().beginFill(colour);
    disc.graphics().drawCircle(0, 0, radius);
    disc.graphics().endFill();
}
}

AttachVoiceScreen::AttachVoiceScreen()
    : m_timer(1000, true)
{
}

void AttachVoiceScreen::createView()
{
    BaseScreen::createView();
    m_timer.setCallback(bind<&AttachVoiceScreen::onSecond>(this));
    // The order is the stacking: red covers the button, white lies on red, and the pictures added
    // below come on top.
    for (auto* disc : {&m_button, &m_redDisc, &m_whiteDisc}) {
        *disc = make<Sprite>();
        _view->addChild(*disc);
    }
    // Both discs lie over the button and would otherwise catch the presses meant for it.
    m_redDisc->setTakesPointer(false);
    m_whiteDisc->setTakesPointer(false);
    for (auto* picture : {&m_micUp, &m_micDown, &m_hint, &m_discardPrompt, &m_time}) {
        *picture = make<Picture>(nullptr, true);
        (*picture)->setTakesPointer(false);
        _view->addChild(*picture);
    }
}

void AttachVoiceScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    // Elsewhere than on Android nothing is asked, and the button works from the first activation.
    m_isAllowed = !Config::PLATFORM_ANDROID();
    Application::onDeactivate().add(bind<&AttachVoiceScreen::onAppLeft>(this));
    Application::onActivate().add(bind<&AttachVoiceScreen::onAppBack>(this));
}

// --- The permission ---

// Each time anew: who has refused it may have allowed it meanwhile.
void AttachVoiceScreen::askPermission()
{
    if (m_isAllowed)
        return;
    m_isAsking = true;
    // Added before the request, so that even an immediate answer is heard.
    NativeExtensionController::S_PERMISSION.add(bind<&AttachVoiceScreen::onPermission>(this));
    NativeExtensionController::requestSoundPermission();
}

void AttachVoiceScreen::onPermission(const QString& name, bool granted)
{
    // Answers about other permissions come over the same signal. They leave the question open and
    // the listener in place.
    if (name != QLatin1String(NativeExtensionController::RECORD_SOUND_PERMISSIONS))
        return;
    NativeExtensionController::S_PERMISSION.remove(bind<&AttachVoiceScreen::onPermission>(this));
    m_isAsking = false;
    m_isAllowed = granted;
    m_isRefused = !granted;
    m_micUp->setAlpha(granted ? 1 : forbiddenAlpha);
    drawTexts();
    // The answer may come after the screen was left; the check for _isActivated in there then
    // keeps the button deaf until the next activation.
    listenToPresses();
}

// The phone's own question may cover the app, too. Asking after that one would never end.
void AttachVoiceScreen::onAppLeft() { m_mayHaveChanged = !m_isAsking; }

void AttachVoiceScreen::onAppBack()
{
    if (_isActivated && m_mayHaveChanged)
        askPermission();
}

// --- Look ---

void AttachVoiceScreen::drawView()
{
    // Comes first, as the drawing and the placing below work with the radius. A panel 400 high
    // gives 100.
    m_radius = int(_height * discPart);
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, _width, _height, groundColour);
    // The red disc grows beyond the panel when it spreads; the clip keeps it off what lies around.
    _view->setClip(QRectF(0, 0, _width, _height));
    drawDiscs();
    drawIcons();
    drawTexts();
    // A redraw keeps the current state, so a record that is running goes on showing its time.
    showState(m_state);
}

void AttachVoiceScreen::drawDiscs()
{
    drawDisc(*m_button, m_radius, buttonColour);
    drawDisc(*m_redDisc, m_radius, recordColour);
    drawDisc(*m_whiteDisc, m_radius, AppTheme::WHITE);
}

void AttachVoiceScreen::drawIcons()
{
    m_micUp->setBitmap(makeIcon(IconId::MicUp, m_radius, m_radius));
    m_micDown->setBitmap(makeIcon(IconId::MicDown, m_radius, m_radius));
    m_micUp->setAlpha(m_isAllowed ? 1 : forbiddenAlpha);
}

void AttachVoiceScreen::drawTexts()
{
    const int margin = Config::DOUBLE_MARGIN();
    UI::replaceBitmap(*m_hint,
        drawText(m_isRefused ? Lang::voicePermissionDenied : Lang::holdToRecord, hintColour, _width - 2 * margin));
    UI::replaceBitmap(*m_discardPrompt, drawText(Lang::releaseToCancel, AppTheme::WHITE, _width));
    // Needs the new hint, whose height it reads, and has to come before promptY, which is taken
    // from the button's new place.
    placeButton();
    const double promptY = (m_button->y() - m_radius) / 2;
    placeText(*m_hint, promptY);
    placeText(*m_discardPrompt, promptY);
}

// In the middle, unless the lines that say why it does nothing need more room.
void AttachVoiceScreen::placeButton()
{
    // Three equal gaps: above the hint, between hint and button, and below the button. With a
    // height of 400, a hint of 80 and a radius of 100, the gap is 40 and a refused button has its
    // centre at 260. drawTexts() then centres the hint at (260 - 100) / 2 = 80, so it reaches from
    // 40 to 120 and the button starts at 160.
    const int gap = int(_height - m_hint->height() - 2 * m_radius) / 3;
    const int y = m_isRefused ? _height - gap - m_radius : _height / 2;
    for (const auto& disc : {m_button, m_redDisc, m_whiteDisc})
        disc->setPosition(_width / 2, y);
    // Icons are placed by their top left corner, discs by their centre, hence the half sizes.
    for (const auto& icon : {m_micUp, m_micDown})
        icon->setPosition(int(m_button->x() - icon->width() / 2), int(y - icon->height() / 2));
}

void AttachVoiceScreen::placeText(Picture& text, double middle) const
{
    text.setPosition(int(m_button->x() - text.width() / 2), int(middle - text.height() / 2));
}

void AttachVoiceScreen::showState(State state)
{
    // Set before updateTime(), which chooses the wording and the place of the time by it.
    m_state = state;
    m_hint->setVisible(state == State::Idle);
    m_time->setVisible(state != State::Idle);
    m_discardPrompt->setVisible(state == State::RecordDiscard);
    m_micUp->setVisible(state == State::Idle);
    m_micDown->setVisible(state == State::Record);
    if (state != State::Idle) {
        updateTime();
        return;
    }
    // Stopped before the resets below, or a running tween would go on changing the scale and alpha
    // just restored. The recording states return above, so that the tweens of pulse() and spread()
    // go on.
    Tween::stop(m_redDisc.get());
    Tween::stop(m_whiteDisc.get());
    m_redDisc->setVisible(false);
    m_redDisc->setScale(1);
    m_whiteDisc->setVisible(false);
    m_whiteDisc->setAlpha(0);
}

void AttachVoiceScreen::pulse()
{
    m_redDisc->setVisible(true);
    // Three steps joined by their delays: up until 0.15 s, down until 0.27 s, and back to normal
    // size at 0.3 s.
    Tween::to(m_redDisc, {.time = 0.15, .ease = Ease::QuadIn, .scale = 1.4});
    Tween::to(m_redDisc, {.time = 0.12, .delay = 0.15, .scale = 0.9});
    Tween::to(m_redDisc, {.time = 0.03, .delay = 0.27, .scale = 1});
}

// Red fills the panel around a white disc, or goes back into the button.
void AttachVoiceScreen::spread(bool wide)
{
    Tween::stop(m_redDisc.get());
    Tween::stop(m_whiteDisc.get());
    // Half the panel's diagonal, measured in radii: the scale at which the disc reaches the
    // corners. A panel of 600 x 400 with radius 100 gives about 3.6, so wideScale wins; 1200 x 400
    // gives about 6.3, which is taken instead.
    const double toCorner = std::hypot(_width, _height) / 2 / m_radius;
    Tween::to(m_redDisc, {.time = spreadSeconds, .scale = wide ? std::max(wideScale, toCorner) : 1});
    Tween::to(m_whiteDisc, {.time = spreadSeconds, .alpha = wide ? 1 : 0});
}

void AttachVoiceScreen::updateTime()
{
    UI::replaceBitmap(*m_time, drawText(timeText(), recordColour, _width));
    // While discarding, the time stands in the middle of the white disc, because the prompt has
    // taken the place above the button.
    placeText(*m_time, m_state == State::RecordDiscard ? m_button->y() : (m_button->y() - m_radius) / 2);
}

QString AttachVoiceScreen::timeText() const
{
    // At the limit the words replace the time, as the finger is still down and the recorder has
    // stopped. Off the button it stays 1:00, since letting go there sends nothing.
    if (m_seconds >= maxSeconds && m_state == State::Record)
        return Lang::releaseToSend;
    // 7 seconds become 0:07, and the limit of 60 becomes 1:00.
    return QStringLiteral("%1:%2").arg(m_seconds / 60).arg(m_seconds % 60, 2, 10, QLatin1Char('0'));
}

// --- The finger ---

void AttachVoiceScreen::listenToPresses()
{
    if (_isActivated && m_isAllowed)
        m_button->addPointer(PointerKind::Down, bind<&AttachVoiceScreen::onPress>(this));
}

// Wherever it goes: on its way to whoever lies there.
void AttachVoiceScreen::followFinger(bool on)
{
    Stage& stage = *Stage::current();
    if (on) {
        stage.addPointer(PointerKind::Move, bind<&AttachVoiceScreen::onMove>(this), true);
        stage.addPointer(PointerKind::Up, bind<&AttachVoiceScreen::onRelease>(this), true);
    } else {
        stage.removePointer(PointerKind::Move, bind<&AttachVoiceScreen::onMove>(this), true);
        stage.removePointer(PointerKind::Up, bind<&AttachVoiceScreen::onRelease>(this), true);
    }
}

void AttachVoiceScreen::onPress()
{
    const auto chat = ChatManager::getCurrentChat();
    // Refuses a second press during a record, a press while the last file waits to be sent, and
    // one without a chat to send to.
    if (m_state != State::Idle || isSending || !chat)
        return;
    // Kept from here on, because another chat may be the current one by the time the record is
    // sent.
    m_chat = chat;
    m_seconds = 0;
    m_startTime = Clock::now();
    startRecorder();
    m_timer.start();
    followFinger(true);
    showState(State::Record);
    pulse();
}

void AttachVoiceScreen::onMove(PointerEvent& event)
{
    // The discs are drawn around their own origin, so the length of this vector is the distance
    // from the button's centre. With radius 100, a finger at (60, 70) is about 92 away and
    // records; at (80, 80) it is about 113 away and discards.
    const QPointF way = m_button->fromStage(event.stage);
    const State state = std::hypot(way.x(), way.y()) < m_radius ? State::Record : State::RecordDiscard;
    // Without this, each small move would start the half second of spreading over again.
    if (state == m_state)
        return;
    spread(state == State::RecordDiscard);
    showState(state);
}

void AttachVoiceScreen::onRelease(PointerEvent& event)
{
    // Has to be read before endRecording(), which sets the state back to Idle.
    isSending = m_state == State::Record && !event.isTaken;
    endRecording();
    if (!isSending)
        return;
    // Also when the panel or the chat is left meanwhile.
    Delayed::answer(framesBeforeSending, [send = keepRecord()] {
        // The length and the chat were settled on release, when keepRecord() made this answer; the
        // sending alone has waited.
        isSending = false;
        send();
    });
}

void AttachVoiceScreen::onSecond()
{
    ++m_seconds;
    updateTime();
    if (m_seconds < maxSeconds)
        return;
    // Ends the recorder but not the state: the finger still decides whether the record is sent or
    // thrown away.
    m_timer.stop();
    stopRecorder();
}

// --- The record ---

void AttachVoiceScreen::startRecorder()
{
    m_isRecording = true;
    // The display would turn the button away from the finger.
    if (Stage::current()->height() > Stage::current()->width())
        m_upright.emplace();
    // If the phone can't record this one, the last one must not go in its place.
    Files::remove(recording());
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->startRecord(Device::cacheFolder());
}

void AttachVoiceScreen::stopRecorder()
{
    // Reached twice when the limit comes before the release; the exchange lets the recorder be
    // stopped once per record.
    if (std::exchange(m_isRecording, false) && MobileGui::androidExtension)
        MobileGui::androidExtension->stopRecord();
}

// Shared by the release and by leaving the screen. It sends nothing itself; that is up to
// onRelease().
void AttachVoiceScreen::endRecording()
{
    m_timer.stop();
    followFinger(false);
    stopRecorder();
    m_upright.reset();
    showState(State::Idle);
}

Answer<> AttachVoiceScreen::keepRecord() const
{
    // The clock counts milliseconds: 3400 gives 3, and with the one added 4 seconds.
    const int seconds = int((Clock::now() - m_startTime) / 1000) + 1; // the recorder's last one counts
    return Attachments::keepVoice(recording(), seconds, m_chat);
}

// --- Life ---

void AttachVoiceScreen::activateScreen()
{
    // Goes first, as listenToPresses() looks at _isActivated.
    BaseScreen::activateScreen();
    askPermission();
    listenToPresses();
}

void AttachVoiceScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    m_button->removePointer(PointerKind::Down, bind<&AttachVoiceScreen::onPress>(this));
    if (m_state != State::Idle)
        endRecording();
}

void AttachVoiceScreen::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose(); // stops a running record
    // These signals outlive the screen, and a question to the phone may still be open, so its
    // listener is removed here too.
    NativeExtensionController::S_PERMISSION.remove(bind<&AttachVoiceScreen::onPermission>(this));
    Application::onDeactivate().remove(bind<&AttachVoiceScreen::onAppLeft>(this));
    Application::onActivate().remove(bind<&AttachVoiceScreen::onAppBack>(this));
    for (const auto& text : {m_hint, m_discardPrompt, m_time})
        UI::destroy(text);
}
