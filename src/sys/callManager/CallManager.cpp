/*
 * Turns the user's actions into steps of the one call that CallControl holds, and into messages
 * that CallRelay sends to the other party. Accepting, rejecting and cancelling announce their
 * status first, while the record is still whole, and go no further if there is no call or a
 * listener has ended it. Only then does the other party hear of it and the call move on or end.
 * init() ties all this to the relay, the media, the chat and the signals of session and
 * connection.
 */
#include "sys/callManager/CallManager.h"

#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallControl.h"
#include "sys/callManager/CallMedia.h"
#include "sys/callManager/CallRelay.h"
#include "sys/callManager/KeptTalk.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/ws/WS.h"
#include "utils/Digest.h"
#include "vo/CallVO.h"

#include <QRandomGenerator>

namespace {
QString newCallID()
{
    // Two phones may call in the same millisecond, so a random number from 0 to 9999 makes equal
    // ids less likely.
    return Digest::md5(QString::number(Clock::unixMilliseconds()))
        + Digest::md5(QString::number(QRandomGenerator::global()->bounded(10000)));
}

void warn(const QString& text) { DialogManager::alert({.title = Lang::textAttention, .text = text}); }

void onMediaFailure()
{
    // Goes out before endFor(), which clears the record.
    CallRelay::sendReject();
    CallControl::endFor(Lang::connectionError);
}

// The other one would go on ringing, or sit in silence. A call that nobody has answered may ring elsewhere, too.
void onExiting()
{
    if (!Device::facts().isPhone && !CallControl::isRinging(CallManager::TYPE_INCOMING))
        CallManager::cancel();
}

void placeForChat(const ChatNeighbours::Call& call)
{
    CallManager::place({.userUID = call.userUID,
        .backScreen = call.backScreen,
        .backScreenData = call.backScreenData,
        .userName = call.name,
        .userAvatar = call.avatar});
}

// The notice comes last: whatever lies above a call is closed when it rings.
void showCallInProgress(const QString& wantedUID)
{
    // Compared before showAgain(), whose listeners may end the call and leave current() null.
    const bool isWanted = CallControl::current()->uid == wantedUID;
    CallControl::showAgain();
    if (!isWanted)
        warn(Lang::youAlreadyHaveActiveCall);
}
}

void CallManager::init()
{
    CallRelay::init();
    CallMedia::control = {.sendBroadcastMode = &CallRelay::sendBroadcastMode, .onFailure = &onMediaFailure};
    ChatNeighbours::placeCall = &placeForChat;
    ChatNeighbours::isCallActive = &isActive;
    Auth::S_NEED_AUTHORIZATION.add(&CallControl::onSessionEnd);
    WS::S_CONNECTED.add(&CallControl::onReconnected);
    WS::S_CONNECTED.add(&KeptTalk::endLast);
    Application::onExiting().add(&onExiting);
}

void CallManager::place(const Callee& callee)
{
    if (!WS::connected()) {
        warn(Lang::checkNetworkStatus);
        return;
    }
    if (CallControl::current()) {
        showCallInProgress(callee.userUID);
        return;
    }
    if (callee.userUID.isEmpty())
        return;
    // The ring timers start here: the offer is repeated every 3 seconds until the other phone
    // rings, and after 45 without an answer the call is given up.
    CallVO& call = CallControl::begin(newCallID(), callee.userUID, TYPE_OUTGOING);
    call.name = callee.userName;
    call.avatar = callee.userAvatar;
    // Must be set before ring(), which chooses the speakers by it.
    call.mode = MODE_AUDIO;
    call.nearStreamID = CallMedia::generateStreamID();
    call.supporter = callee.videoRecognition;
    CallControl::ring();
    CallRelay::sendPlaceCall();
    CallControl::announce(STATUS_START);
}

void CallManager::accept(const QString& mode)
{
    if (!CallControl::isRinging(TYPE_INCOMING)) {
        // An answered call whose camera or microphone was refused gets the question again.
        CallControl::askAgain();
        return;
    }
    CallVO& call = *CallControl::current();
    // Set before the announcement, so that a listener who asks no longer finds the call ringing.
    call.isAnswered = true;
    if (!CallControl::announce(STATUS_ACCEPTED))
        return;
    CallRelay::sendAccept(mode);
    // talk() needs the mode: the loudspeaker starts switched on for video alone.
    call.mode = mode;
    CallControl::talk();
}

void CallManager::reject()
{
    if (!CallControl::announce(STATUS_REJECTED))
        return;
    CallRelay::sendReject();
    CallControl::end();
}

void CallManager::cancel(bool doSendCancel)
{
    if (!CallControl::announce(STATUS_CANCELED_BY_SELF))
        return;
    // Without the message the call ends on this side alone.
    if (doSendCancel)
        CallRelay::sendCancel();
    CallControl::end();
}

void CallManager::finish()
{
    // Unlike cancel(), this announces no status to the listeners.
    CallRelay::sendCancel();
    CallControl::end();
}

void CallManager::changeCallMode(const QString& mode)
{
    const bool video = mode == QLatin1String(MODE_VIDEO);
    // Once the call is answered, or with a mode that is neither audio nor video, nothing changes
    // and nothing is sent.
    if (!CallControl::isRinging(TYPE_OUTGOING) || (!video && mode != QLatin1String(MODE_AUDIO)))
        return;
    CallVO& call = *CallControl::current();
    call.mode = mode;
    call.loudspeaker = video;
    CallMedia::switchSpeakers(video);
    S_CALLVO_CHANGED.invoke();
    CallRelay::sendChangeMode(mode);
}

void CallManager::startRecognition()
{
    const CallVO* const call = CallControl::current();
    // Identification belongs to a talk under way, so a call that still rings is left alone.
    if (call && call->videoRecognition && call->isAnswered)
        CallControl::identify();
}
