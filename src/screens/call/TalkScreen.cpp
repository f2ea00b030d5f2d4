/*
 * Lays out and drives a talk of two: the far picture beneath everything, a face in its stead while
 * none is sent, the own camera's box and the controls. Changes of the call, of video sizes and of
 * the stream's picture end in drawView, which makes the button faces and the avatar anew just when
 * the window's size differs. Its order matters, since the camera box and the far picture are
 * placed by the positions of the buttons and the face. The base hides and shows the controls
 * through showControls.
 */
#include "screens/call/TalkScreen.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "platform/LiveStream.h"
#include "platform/LiveVideo.h"
#include "screens/call/CallFace.h"
#include "screens/call/OwnCameraBox.h"
#include "screens/call/callFaces.h"
#include "screens/call/layTurned.h"
#include "sys/callManager/CallManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Loop.h"
#include "vo/CallVO.h"

namespace {
constexpr double showTime = 0.3;
constexpr double firstShown = 1.2; // seconds; each later one follows
// The five places in the row come at 1.2, 1.3, 1.4, 1.5 and 1.6 seconds.
constexpr double nextShown = 0.1;

int buttonSide() { return Config::FINGER_SIZE(); }
int faceTop() { return buttonSide() + 2 * Config::DOUBLE_MARGIN() + Config::APPLE_TOP_OFFSET(); }
}

void TalkScreen::createView()
{
    BaseScreen::createView();
    m_farVideo = make<LiveVideo>();
    _view->addChild(m_farVideo);
    m_hangUp = addButton(bind<&TalkScreen::onHangUp>(this));
    m_switch = addButton(bind<&TalkScreen::onSwitch>(this));
    addSoundButtons();
    m_settings = addButton(bind<&TalkScreen::onSettings>(this));
    m_otherCamera = addButton(bind<&TalkScreen::onOtherCamera>(this));
    m_farFace = make<CallFace>();
    m_ownCamera = make<OwnCameraBox>();
    _view->addChild(m_farFace);
    _view->addChild(m_ownCamera);
}

void TalkScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = "Talk screen";
    onStreamReady();
    drawView(); // buttons grow from their middle
    m_settings->hide(); // it was offered at once
    double delay = firstShown;
    for (const auto& button : {m_hangUp, m_switch, m_mute, m_loudspeaker, m_settings}) {
        // The settings button comes last and is shown here just when own video is sent; the button
        // for the other camera is left to offer in drawView.
        if (button != m_settings || sendsVideo())
            button->show(showTime, delay);
        delay += nextShown;
    }
}

// Needs placeButtons first, because the hang-up button's y limits the face. With a width of 400,
// that button at 500, a double margin of 20 and a top of 140, the diameter is the lesser of 200
// and 340, thus 200.
void TalkScreen::drawFace()
{
    // A low window leaves it less between the buttons.
    const int diameter = std::min(_width / 2, int(m_hangUp->y()) - Config::DOUBLE_MARGIN() - faceTop());
    m_farFace->showIcon(IconId::EmptyAvatar, diameter);
    m_farFace->load(UsersManager::getAvatarImageById(call().uid, call().avatar, diameter), diameter);
}

void TalkScreen::placeButtons()
{
    const QSize wide(_width / 2 - Config::DOUBLE_MARGIN(), int(1.2 * buttonSide()));
    m_hangUp->setBitmapData(drawHangUpFace(wide));
    m_ownVideoOn = drawWideFace({IconId::CallVideoIcon, wide, CallColour::answer, CallColour::answerEdge});
    m_ownVideoOff = drawWideFace({IconId::CallVideoIcon, wide, CallColour::other, CallColour::otherEdge});
    setRoundFace(*m_otherCamera, IconId::IconPhoto);
    setRoundFace(*m_settings, IconId::IconSettingsS);
    const int margin = Config::DOUBLE_MARGIN();
    const int top = margin + Config::APPLE_TOP_OFFSET();
    int left = margin;
    for (const auto& button : {m_loudspeaker, m_mute, m_otherCamera}) {
        button->setPosition(left, top);
        left += buttonSide() + margin;
    }
    m_settings->setPosition(_width - margin - buttonSide(), top);
    const double bottom = _height - margin - wide.height();
    // Each of the two stands in the middle of its half: at a width of 400 and a double margin of
    // 20 they are 180 wide, at x 10 and 210.
    m_hangUp->setPosition((_width / 2.0 - wide.width()) / 2, bottom);
    m_switch->setPosition(m_hangUp->x() + _width / 2.0, bottom);
}

void TalkScreen::refreshButtons()
{
    setRoundFace(*m_loudspeaker, call().loudspeaker ? IconId::SoundSwitchIcon1 : IconId::SoundSwitchIcon2);
    setRoundFace(*m_mute, call().mute ? IconId::MicOff : IconId::MicDown);
    m_switch->setBitmapData(sendsVideo() ? m_ownVideoOn : m_ownVideoOff);
}

void TalkScreen::drawView()
{
    if (_isDisposed)
        return;
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, _width, _height, CallColour::ground);
    // The new size is stored at once, so later calls with the same window skip the drawing of
    // faces and the loading of the avatar.
    if (const QSize size(_width, _height); std::exchange(m_drawnFor, size) != size) {
        placeButtons();
        drawFace();
    }
    refreshButtons();
    // While the far picture is watched, each redraw starts the quiet time anew; otherwise
    // following ends and the controls come back.
    followTouches(_isActivated && getsVideo());
    m_farVideo->setVisible(getsVideo());
    m_farFace->setVisible(!getsVideo());
    m_farFace->setPosition((_width - m_farFace->width()) / 2, faceTop());
    placeOwnCamera();
    m_ownCamera->show(sendsVideo());
    offer(*m_otherCamera, sendsVideo());
    offer(*m_settings, sendsVideo());
    placeFarVideo();
}

// Where there is little room below the upper buttons, there may be some between them.
void TalkScreen::placeOwnCamera()
{
    const int margin = Config::DOUBLE_MARGIN();
    const QSizeF usual = OwnCameraBox::usualSize();
    double left = (_width - usual.width()) / 2;
    // The box goes to the middle at first. If, standing on the hang-up button, it would reach
    // above the face's middle, it moves to the right of the face, one margin from the settings
    // button, provided a margin also stays free beside the face.
    const double besideFace = m_settings->x() - margin - usual.width();
    const bool hidesFace = m_hangUp->y() - usual.height() < m_farFace->y() + m_farFace->height() / 2;
    if (hidesFace && besideFace >= m_farFace->x() + m_farFace->width() + margin)
        left = besideFace;
    // Where the camera button ends at least a margin before the box, the room starts in the button
    // row; otherwise it starts at the face's top.
    const bool fitsBetween = m_otherCamera->x() + buttonSide() <= left - margin;
    const double top = fitsBetween ? m_otherCamera->y() : faceTop();
    m_ownCamera->setRoom({_width, _height}, {left, top, usual.width(), m_hangUp->y() - top});
}

void TalkScreen::placeFarVideo()
{
    // Kept for watchFarVideo, which redraws when the stream's size departs from it.
    m_farSize = m_farVideo->pictureSize();
    const QSizeF picture(call().broadcasterCameraW, call().broadcasterCameraH);
    const double height = layTurned(*m_farVideo, picture, call().broadcasterCameraR, _width);
    // One that lies across leaves much room: it stands where the face does.
    const double room = std::max(0.0, _height - height);
    // In a window 800 high, a picture of 700 moves down by 50 into the middle; one of 300 would
    // move by 250, so a face at y 160 sets the limit. A picture taller than the window is not
    // moved.
    m_farVideo->setY(m_farVideo->y() + std::min(room / 2, m_farFace->y()));
}

void TalkScreen::watchFarVideo()
{
    // The redraw reaches placeFarVideo, which takes over the new size, so one change of size leads
    // to one redraw.
    if (getsVideo() && m_farVideo->pictureSize() != m_farSize)
        onCallVOChanged();
}

// Runs from initScreen, on activation and on the stream's signal; without a stream the picture
// gets nothing to show.
void TalkScreen::onStreamReady()
{
    const auto& stream = CallManager::getIncomeStream();
    m_farVideo->show(stream ? stream->pictures() : nullptr);
}

void TalkScreen::showControls(bool shown)
{
    for (const auto& button : {m_hangUp, m_switch, m_loudspeaker, m_mute, m_otherCamera, m_settings})
        button->setVisible(shown);
}

void TalkScreen::activateScreen()
{
    TalkScreenBase::activateScreen();
    m_asksForQuality = false; // nothing lies above
    m_ownCamera->activate();
    Loop::add(bind<&TalkScreen::watchFarVideo>(this));
}

void TalkScreen::deactivateScreen()
{
    TalkScreenBase::deactivateScreen();
    m_ownCamera->deactivate();
    Loop::remove(bind<&TalkScreen::watchFarVideo>(this));
}

// Live pictures do not slide.
void TalkScreen::startRenderingBitmap()
{
    m_farVideo->removeFromParent();
    m_ownCamera->hidePicture();
}

void TalkScreen::stopRenderingBitmap()
{
    // Index 0 puts it back under the buttons, the face and the own box, as createView had it.
    _view->addChildAt(m_farVideo, 0);
    m_ownCamera->show(sendsVideo());
}

void TalkScreen::onSwitch() { CallManager::changeLocalCallMode(); }

void TalkScreen::onOtherCamera() { CallManager::changeCamera(); }

void TalkScreen::onSettings()
{
    m_asksForQuality = true;
    DialogManager::showVideoSettings();
}

void TalkScreen::dispose()
{
    if (_isDisposed)
        return;
    m_farVideo->show(nullptr);
    m_ownCamera->hidePicture();
    m_farFace->dispose();
    TalkScreenBase::dispose();
    // The video settings may still be open when the talk ends. The flag limits the closing to a
    // talk that opened them since it last became active, and the exchange clears it.
    if (std::exchange(m_asksForQuality, false) && DialogManager::hasOpenedDialog)
        DialogManager::closeDialog();
}
