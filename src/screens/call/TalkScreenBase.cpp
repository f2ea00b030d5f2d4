/*
 * Runs what talk screens share while they are active: listening to CallManager, keeping the device
 * awake, the proximity control, and hiding the controls after a time without touch. A changed call
 * leads to onCallVOChanged, which starts or stops the proximity control and then calls the
 * subclass's drawView. Buttons made by addButton are kept in one list, by which they are
 * activated, deactivated and disposed together. A subclass must have its view before it adds a
 * button.
 */
#include "screens/call/TalkScreenBase.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/BitmapButton.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "screens/call/callFaces.h"
#include "sys/callManager/CallManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/proximity/ProximityController.h"
#include "sys/settings/IdleManager.h"
#include "vo/CallVO.h"

namespace {
constexpr double quietTime = 7; // seconds
constexpr double growTime = 0.3;

bool isVideo(const QString& mode) { return mode == QLatin1String(CallManager::MODE_VIDEO); }
}

// The pointer is not checked, so a call must exist whenever a screen draws or asks for its modes.
const CallVO& TalkScreenBase::call() { return *CallManager::getCallVO(); }

bool TalkScreenBase::sendsVideo() { return isVideo(call().mode); }

bool TalkScreenBase::getsVideo() { return isVideo(call().broadcastMode); }

std::shared_ptr<BitmapButton> TalkScreenBase::addButton(const Callback<QString>& onTap)
{
    const auto button = make<BitmapButton>();
    button->setStandartButtonParams();
    button->tapCallback = onTap;
    button->hide();
    _view->addChild(button);
    m_buttons.push_back(button);
    return button;
}

void TalkScreenBase::addSoundButtons()
{
    m_mute = addButton(bind<&TalkScreenBase::onMute>(this));
    m_loudspeaker = addButton(bind<&TalkScreenBase::onLoudspeaker>(this));
}

void TalkScreenBase::onLoudspeaker() { CallManager::changeLoudspeaker(); }

void TalkScreenBase::onMute() { CallManager::muteMicrophone(); }

void TalkScreenBase::setRoundFace(BitmapButton& button, IconId icon, double darkness)
{
    // Faces are kept by icon alone: the darkness counts when an icon is first drawn and is ignored
    // afterwards.
    auto& face = m_faces[icon];
    if (!face)
        face = drawRoundFace(icon, Config::FINGER_SIZE(), darkness);
    // The map keeps the face for later use, so the button must not dispose of it.
    button.disposeBitmapOnDestroy = false;
    if (button.currentBitmapData() != face)
        button.setBitmapData(face);
}

void TalkScreenBase::offer(BitmapButton& button, bool offered) const
{
    if (offered)
        button.show(growTime);
    else
        button.hide(growTime);
    if (offered && _isActivated)
        button.activate();
    else
        button.deactivate();
}

void TalkScreenBase::activateScreen()
{
    BaseScreen::activateScreen();
    CallManager::S_CALLVO_CHANGED.add(bind<&TalkScreenBase::onCallVOChanged>(this));
    CallManager::S_STREAM_READY.add(bind<&TalkScreenBase::onStreamReady>(this));
    CallManager::S_VIDEO_SIZE_CHANGED.add(bind<&TalkScreenBase::drawView>(this));
    for (const auto& button : m_buttons)
        button->activate();
    IdleManager::keepAwake(true);
    onStreamReady();
    // Comes after the buttons' activation, since drawView may call offer, which deactivates those
    // that do not serve now.
    onCallVOChanged();
}

void TalkScreenBase::deactivateScreen()
{
    if (!_isActivated)
        return;
    BaseScreen::deactivateScreen();
    CallManager::S_CALLVO_CHANGED.remove(bind<&TalkScreenBase::onCallVOChanged>(this));
    CallManager::S_STREAM_READY.remove(bind<&TalkScreenBase::onStreamReady>(this));
    CallManager::S_VIDEO_SIZE_CHANGED.remove(bind<&TalkScreenBase::drawView>(this));
    for (const auto& button : m_buttons)
        button->deactivate();
    ProximityController::stop();
    IdleManager::keepAwake(false);
}

void TalkScreenBase::onCallVOChanged()
{
    if (_isActivated && !sendsVideo())
        ProximityController::start();
    else
        ProximityController::stop();
    drawView();
}

void TalkScreenBase::onHangUp() { CallManager::cancel(); }

void TalkScreenBase::followTouches(bool follow)
{
    // Each call with true restarts the seven seconds, even when touches are followed already; the
    // listener below changes just when the state does.
    Delayed::cancel(bind<&TalkScreenBase::onQuiet>(this));
    if (follow)
        Delayed::seconds(quietTime, bind<&TalkScreenBase::onQuiet>(this));
    if (follow == m_followsTouches)
        return;
    m_followsTouches = follow;
    if (follow) {
        PointerManager::addUp(MobileGui::stage, bind<&TalkScreenBase::onTouch>(this));
    } else {
        PointerManager::removeUp(MobileGui::stage, bind<&TalkScreenBase::onTouch>(this));
        showControls(true);
    }
}

void TalkScreenBase::onTouch()
{
    followTouches(true);
    showControls(true);
}

void TalkScreenBase::onQuiet() { showControls(false); }

void TalkScreenBase::dispose()
{
    if (_isDisposed)
        return;
    // These steps still need the buttons: deactivation goes through the list, and the end of
    // following calls showControls. Hence the buttons are disposed last.
    deactivateScreen();
    followTouches(false);
    BaseScreen::dispose();
    for (const auto& button : m_buttons)
        button->dispose();
}
