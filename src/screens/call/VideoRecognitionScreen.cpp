/*
 * Fills the screen with the own camera's picture, laid out for a phone held sideways. The picture,
 * help, controls and code lie in m_turned, whose width is the screen's height. A change of the
 * call redraws, and showState brings a help picture and the controls when the step or the document
 * differs. The controls have timers of their own: a press slides them in, and after four seconds
 * without another they slide out. A code opens a popup above the rest, which stays until it is
 * closed.
 */
#include "screens/call/VideoRecognitionScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/BitmapButton.h"
#include "gui/progress/ProgressNavigator.h"
#include "platform/Camera.h"
#include "platform/Delayed.h"
#include "platform/LiveVideo.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "screens/call/VideoRecognitionCodePopup.h"
#include "screens/call/callFaces.h"
#include "sys/assets/makeIcon.h"
#include "sys/callManager/CallManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/pointerManager/PointerManager.h"
#include "vo/CallVO.h"

namespace {
constexpr double quarterTurn = 90;
constexpr double moveTime = 0.3; // seconds
constexpr double controlsTime = 4;
constexpr double firstShown = 1.2;
constexpr double helpFadeTime = 1;
constexpr double helpTime = 5;
constexpr double barDarkness = 0.6;

int finger() { return Config::FINGER_SIZE(); }

// State 3 has one picture whatever the document. States 1 and 2 need a passport, with the same
// picture for both, or a card, with one for each; all other cases give None and so no help.
IconId helpPicture(int state, const QString& document)
{
    const bool isPassport = document == QLatin1String(CallManager::DOCUMENT_TYPE_PASSPORT);
    const bool isCard = document == QLatin1String(CallManager::DOCUMENT_TYPE_ID);
    if (state == 3)
        return IconId::RecognitionStep4;
    if ((state != 1 && state != 2) || (!isPassport && !isCard))
        return IconId::None;
    if (isPassport)
        return IconId::RecognitionPassState2;
    return state == 1 ? IconId::RecognitionStep2 : IconId::RecognitionStep3;
}
}

void VideoRecognitionScreen::createView()
{
    BaseScreen::createView();
    m_turned = make<Sprite>();
    // Once layOut has set its x, a point (x, y) in m_turned lands at (_width - y, x): on a screen
    // of 400 by 800, (0, 0) is the upper right corner and (800, 400) the lower left.
    m_turned->setRotation(quarterTurn);
    _view->addChild(m_turned);
    m_camera = make<LiveVideo>();
    m_help = make<Sprite>();
    m_bar = make<Sprite>();
    m_progress = make<ProgressNavigator>();
    m_progress->setStepsCount(CallManager::getTotalVideoRecognitionStates());
    m_bar->addChild(m_progress);
    m_turned->addChild(m_camera);
    m_turned->addChild(m_bar);
    m_helpButton = addTurnedButton(bind<&VideoRecognitionScreen::onHelp>(this));
    m_hangUp = addTurnedButton(bind<&VideoRecognitionScreen::onHangUp>(this));
    m_otherCamera = addTurnedButton(bind<&VideoRecognitionScreen::onOtherCamera>(this));
}

std::shared_ptr<BitmapButton> VideoRecognitionScreen::addTurnedButton(const Callback<QString>& onTap)
{
    // addButton hangs it on _view and puts it into the base's list; m_turned then takes it over,
    // while the list still serves to activate and dispose it.
    const auto button = addButton(onTap);
    button->rotationAdded = quarterTurn;
    m_turned->addChild(button);
    return button;
}

void VideoRecognitionScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = "Video recognition screen";
    const int helpSide = Config::FINGER_SIZE_DOT_75();
    // Set before the first drawView, since placeBar reads this button's width and height.
    m_helpButton->setBitmapData(makeIcon(IconId::IconHelp, helpSide, helpSide));
    m_helpButton->disposeBitmapOnDestroy = false;
    m_helpButton->show();
    drawView(); // buttons grow from their middle
    m_hangUp->show(moveTime, firstShown);
    showState();
}

void VideoRecognitionScreen::layOut()
{
    m_turned->setX(_width);
    // The buttons are drawn first: their size decides buttonsTop and the places set below, the
    // help picture's included.
    drawButtons();
    placeBar();
    placeButtons();
    if (m_help->parent())
        drawHelp();
    placePopup();
}

// An iPhone's home mark lies beyond.
int VideoRecognitionScreen::longEnd() const { return _height - Config::APPLE_BOTTOM_OFFSET(); }

double VideoRecognitionScreen::buttonsTop() const { return _width - 2 * Config::MARGIN() - m_hangUp->height(); }

void VideoRecognitionScreen::drawButtons()
{
    // On a screen of 400 by 800 the inner product is cut to 133 and the side to 79.
    const int side = int(0.6 * int(0.333 * std::min(_width, _height)));
    m_hangUp->setBitmapData(drawWideFace({.icon = IconId::IconEndCall,
                                .size = {side, side},
                                .colour = CallColour::hangUp,
                                .edge = CallColour::hangUpEdge}),
        true);
    m_otherCamera->setBitmapData(drawRoundFace(IconId::IconPhoto, side), true);
}

void VideoRecognitionScreen::placeBar()
{
    const int left = Config::APPLE_TOP_OFFSET();
    const int length = longEnd() - left;
    m_bar->graphics().clear();
    m_bar->graphics().fillRect(0, 0, _height, finger(), 0x000000, barDarkness);
    // A quarter of the length, or less where two fingers at either end need the space: with a
    // finger of 50, a length of 800 gives 200, but one of 240 gives 40 and not 60.
    const int width = std::min(length / 4, length - 4 * finger());
    m_progress->setSize(width, finger());
    m_progress->setX(left + (length - width) / 2);
    const double gap = (finger() - m_helpButton->height()) / 2;
    m_helpButton->setPosition(longEnd() - m_helpButton->width() - gap, gap);
}

// Where both sides cancel the echo, the two buttons stand around the middle.
void VideoRecognitionScreen::placeButtons()
{
    const double middle = (longEnd() + Config::APPLE_TOP_OFFSET()) / 2.0;
    const double width = m_hangUp->width();
    // Either way half a finger lies between the two buttons; in the second case the hang-up button
    // itself holds the middle.
    if (call().farEncMic && call().nearEncMic) {
        m_hangUp->setX(middle - Config::FINGER_SIZE_DOT_25() - width);
        m_otherCamera->setX(middle + Config::FINGER_SIZE_DOT_25());
    } else {
        m_hangUp->setX(middle - width / 2);
        m_otherCamera->setX(middle + finger() / 2.0 + width / 2);
    }
}

// --- The own picture ---

void VideoRecognitionScreen::drawView()
{
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, _width, _height, CallColour::ground);
    // The camera's picture may be larger than the screen, and the controls slide past its edges;
    // the clip cuts both.
    _view->setClip(QRectF(0, 0, _width, _height));
    const QSize size(_width, _height);
    if (const QSize former = std::exchange(m_drawnFor, size); former != size) {
        layOut();
        if (former.isValid()) // a desktop's window was changed
            slideIn();
    }
    showCamera();
    if (_isActivated)
        followTouches(getsVideo());
}

void VideoRecognitionScreen::showCamera()
{
    const auto& camera = CallManager::camera();
    m_camera->show(sendsVideo() && camera ? camera->pictures() : nullptr);
    if (!camera || camera->size().isEmpty())
        return;
    // Covers the turned screen and keeps the proportions: 640 by 480 on a screen of 400 by 800
    // becomes 800 by 600. Extra width is cut evenly at both ends, extra height at the top alone,
    // as y is then 400 - 600 = -200.
    const QSizeF box = QSizeF(camera->size()).scaled(_height, _width, Qt::KeepAspectRatioByExpanding);
    const double left = (_height - box.width()) / 2;
    m_camera->setBox(box);
    // Some front cameras lie the other way round than the others.
    if (camera->turn() == -quarterTurn) {
        // After half a turn the picture spreads left and up from its origin, so the origin goes to
        // the opposite corner and the same area is covered as below.
        m_camera->setRotation(2 * quarterTurn);
        m_camera->setPosition(left + box.width(), _width);
    } else {
        m_camera->setRotation(0);
        m_camera->setPosition(left, _width - box.height());
    }
}

void VideoRecognitionScreen::onCallVOChanged()
{
    TalkScreenBase::onCallVOChanged();
    offer(*m_otherCamera, sendsVideo() && Camera::count() > 1);
    showState();
    // The echo flags can change while the window does not, and then layOut does not run.
    placeButtons();
}

void VideoRecognitionScreen::startRenderingBitmap() { m_camera->show(nullptr); }

void VideoRecognitionScreen::stopRenderingBitmap() { showCamera(); }

// --- Steps ---

void VideoRecognitionScreen::showState()
{
    const int state = call().recognitionState;
    // A state of -1 leaves the screen as it is. The same state with the same document is passed
    // over too, or each change of the call would bring the help back.
    if (state == -1 || (state == m_shownState && call().documentType == m_shownDocument))
        return;
    m_shownState = state;
    m_shownDocument = call().documentType;
    // State 3 selects 2; states 0 and 1 give -1 and 0.
    m_progress->selectStep(std::max(state, 0) - 1);
    // Ends the fade or the timer of the former step, which could otherwise hide the new help too
    // early.
    hideHelp();
    showHelp();
    slideIn();
}

bool VideoRecognitionScreen::drawHelp()
{
    const IconId icon = helpPicture(m_shownState, m_shownDocument);
    if (icon == IconId::None)
        return false;
    // Between the bar and the buttons, which would hide what it shows.
    const double bottom = buttonsTop();
    // With a finger of 50 and buttonsTop at 301, a screen of 400 by 800 asks for an icon of 700 by
    // 251.
    const auto picture = make<Picture>(drawIcon(icon, _height - 2 * finger(), int(bottom) - finger()));
    picture->setPosition((_height - picture->width()) / 2, bottom - picture->height());
    m_help->removeChildren();
    m_help->addChild(picture);
    m_help->graphics().clear();
    m_help->graphics().fillRect(0, 0, _height, _width, CallColour::ground);
    return true;
}

void VideoRecognitionScreen::showHelp()
{
    if (!drawHelp())
        return;
    m_help->setAlpha(0);
    // Index 1 is above the camera and below the bar, so the bar and the buttons are not covered.
    m_turned->addChildAt(m_help, 1);
    Tween::to(m_help, {.time = helpFadeTime, .alpha = 1, .onEnd = bind<&VideoRecognitionScreen::onHelpShown>(this)});
}

void VideoRecognitionScreen::onHelpShown()
{
    Delayed::seconds(helpTime, bind<&VideoRecognitionScreen::hideHelp>(this));
}

// Ends the help in either phase, the fade or the five seconds after it; the user's next tap on the
// help button may then start it afresh.
void VideoRecognitionScreen::hideHelp()
{
    Tween::stop(m_help.get());
    Delayed::cancel(bind<&VideoRecognitionScreen::hideHelp>(this));
    m_help->removeFromParent();
}

void VideoRecognitionScreen::onHelp()
{
    if (!m_help->parent())
        showHelp();
}

// --- Controls: they go when nobody touches the screen ---

void VideoRecognitionScreen::slideIn()
{
    // Must come first, as slide cancels both timers that the next lines set.
    slide(true);
    // slideOut has made the hang-up button deaf. It wakes when the slide is over, so that a quick
    // tap to bring the controls back does not end the call.
    Delayed::seconds(moveTime, bind<&VideoRecognitionScreen::enableHangUp>(this));
    Delayed::seconds(controlsTime, bind<&VideoRecognitionScreen::slideOut>(this));
}

void VideoRecognitionScreen::slideOut()
{
    slide(false);
    m_hangUp->deactivate();
}

void VideoRecognitionScreen::slide(bool in)
{
    Delayed::cancel(bind<&VideoRecognitionScreen::enableHangUp>(this));
    Delayed::cancel(bind<&VideoRecognitionScreen::slideOut>(this));
    const double alpha = in ? 1 : 0;
    for (const auto& button : {m_hangUp, m_otherCamera}) {
        Tween::stop(button.get());
        // Out means a y of _width, just past the lower edge of the turned screen; the bar leaves
        // by one finger over the upper edge.
        Tween::to(button, {.time = moveTime, .y = in ? buttonsTop() : _width, .alpha = alpha});
    }
    Tween::stop(m_bar.get());
    Tween::to(m_bar, {.time = moveTime, .y = in ? 0 : -finger(), .alpha = alpha});
}

void VideoRecognitionScreen::enableHangUp()
{
    // The timer can outlast the screen's activation.
    if (_isActivated)
        m_hangUp->activate();
}

// The base calls this for its own quiet time; it changes visibility and leaves the position and
// alpha of the slide alone.
void VideoRecognitionScreen::showControls(bool shown)
{
    m_hangUp->setVisible(shown);
    m_otherCamera->setVisible(shown);
}

void VideoRecognitionScreen::onOtherCamera()
{
    slideIn();
    CallManager::changeCamera();
}

// --- The code ---

void VideoRecognitionScreen::onCode(const QString& code)
{
    // An open popup is kept and gets the new text. A new one is sized before display, because the
    // text wraps at its width. It is activated without a check, as codes are heard just while the
    // screen is active.
    if (!m_popup) {
        m_popup = make<VideoRecognitionCodePopup>();
        placePopup();
        m_popup->setTurn(quarterTurn);
        m_popup->POPUP_CLOSE.add(bind<&VideoRecognitionScreen::closeCodePopup>(this));
        m_popup->activate();
    }
    m_turned->addChild(m_popup);
    m_popup->display(code);
}

void VideoRecognitionScreen::placePopup()
{
    if (!m_popup)
        return;
    // The screen's long side gives the width, as the popup lies in m_turned.
    m_popup->setSizes(longEnd() - Config::DOUBLE_MARGIN(), _width - Config::DOUBLE_MARGIN());
    m_popup->setPosition(Config::MARGIN(), Config::MARGIN());
}

void VideoRecognitionScreen::closeCodePopup()
{
    // The member is emptied before destroy runs, so the next code builds a new popup.
    if (m_popup)
        std::exchange(m_popup, nullptr)->destroy();
}

// --- Life ---

void VideoRecognitionScreen::activateScreen()
{
    TalkScreenBase::activateScreen();
    CallManager::S_SECURITY_CODE.add(bind<&VideoRecognitionScreen::onCode>(this));
    // Heard on the whole stage, so a press beside the controls brings them too and restarts their
    // four seconds.
    PointerManager::addDown(MobileGui::stage, bind<&VideoRecognitionScreen::slideIn>(this));
    if (m_popup)
        m_popup->activate();
    slideIn();
}

void VideoRecognitionScreen::deactivateScreen()
{
    if (!_isActivated)
        return;
    TalkScreenBase::deactivateScreen();
    CallManager::S_SECURITY_CODE.remove(bind<&VideoRecognitionScreen::onCode>(this));
    PointerManager::removeDown(MobileGui::stage, bind<&VideoRecognitionScreen::slideIn>(this));
    if (m_popup)
        m_popup->deactivate();
}

void VideoRecognitionScreen::dispose()
{
    if (_isDisposed)
        return;
    hideHelp();
    // Comes before the base's dispose, which calls deactivateScreen; that then finds no popup to
    // deactivate.
    closeCodePopup();
    m_camera->show(nullptr);
    TalkScreenBase::dispose();
}
