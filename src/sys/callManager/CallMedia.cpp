/*
 * Runs the sound and picture of the current call over the media server, with the connection, both
 * streams, the camera and the microphone held in one shared state. prepareMediaNetwork opens a
 * connection; when that reports CONNECTED, this side's stream is published, the other side's is
 * played, and a frame later the devices are attached. A closed or failed connection is replaced
 * after a pause while the call lasts. The CallManager methods that change the call write to its
 * CallVO first, then rebuild the device that depends on it, then tell the screens.
 */
#include "sys/callManager/CallMedia.h"

#include "Config.h"
#include "MobileGui.h"
#include "platform/AudioRoute.h"
#include "platform/Camera.h"
#include "platform/Delayed.h"
#include "platform/LiveConnection.h"
#include "platform/LiveStream.h"
#include "platform/MediaAccess.h"
#include "platform/Microphone.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallManager.h"
#include "sys/callManager/EchoSuspension.h"
#include "sys/crypter/Crypter.h"
#include "sys/echo/echo.h"
#include "type/Screens.h"
#include "utils/Digest.h"
#include "vo/CallVO.h"
#include "vo/CamSettingVO.h"

#include <algorithm>
#include <cstring>

namespace {
constexpr int usualGain = 60;
constexpr double secondsUntilNextTry = 2;

// The first serves for names that are not here.
constexpr CamSettingVO camSettings[] = {
    {CallManager::QUALITY_LOW, 362, 204, 15, 0, 90, 75},
    {CallManager::QUALITY_HIGH, 640, 360, 15, 0, 95, 60},
    {CallManager::QUALITY_FPS, 1920, 1080, 10, 0, 95, 10},
    {CallManager::QUALITY_MEDIUM, 480, 270, 15, 0, 95, 75},
};

struct CallMediaState {
    std::shared_ptr<LiveConnection> connection {};
    std::shared_ptr<LiveStream> outgoing {};
    std::shared_ptr<LiveStream> income {};
    std::shared_ptr<Camera> camera {};
    std::shared_ptr<Microphone> microphone {};
    bool microphoneMuted = false;
    // Row 3 is QUALITY_MEDIUM, 480 by 270, while an unknown name falls back to row 0, QUALITY_LOW.
    // Reordering the table would change both. closeMediaNetwork leaves this choice as it is.
    const CamSettingVO* quality = &camSettings[3];
};

CallMediaState& media()
{
    static auto* one = new CallMediaState;
    return *one;
}

// Null while no call is in progress.
CallVO* currentCall()
{
    // A CallVO with an empty uid counts as no call. The pointer is borrowed, so code that runs
    // later has to ask again instead of keeping it, as askAccess does.
    const auto& call = CallManager::getCallVO();
    return call && !call->uid.isEmpty() ? call.get() : nullptr;
}

bool sendsVideo(const CallVO& call) { return call.mode == QLatin1String(CallManager::MODE_VIDEO); }

bool isTalkOnShow() { return CallManager::isActive() && MobileGui::mainScreenClass() != &Screens::CallScreen; }

void logMedia(const QString& code) { echo("CallManager", "onMediaStatus", code); }

// A number that nobody can guess: who knows the name can listen.
QString randomNumeral()
{
    quint64 number = 0;
    const QByteArray bytes = Digest::randomBytes(sizeof number);
    std::memcpy(&number, bytes.constData(), sizeof number);
    // The shift leaves 64 - 11 = 53 bits, as many as a double holds exactly, so the conversion
    // loses nothing of the random number.
    return Crypter::getBaseNumber(double(number >> 11));
}

void onCameraSize()
{
    CallManager::S_CALLVO_CHANGED.invoke();
    CallMedia::control.sendBroadcastMode();
}

bool isAllowed(MediaAccess::Device device) { return MediaAccess::state(device) == MediaAccess::Granted; }

void dropCamera()
{
    if (media().outgoing)
        media().outgoing->attachCamera(nullptr);
    media().camera.reset();
}

void createCamera()
{
    // The old camera goes first, also when no new one may follow: without a call or the permission
    // none is left. Index and quality are read once, below, so a change of either needs a new
    // camera.
    dropCamera();
    const CallVO* const call = currentCall();
    if (!call || !isAllowed(MediaAccess::Camera))
        return;
    const CamSettingVO& setting = *media().quality;
    media().camera = make<Camera>(Camera::Setting {.index = call->cameraIndex,
        .size = {setting.cameraWidth, setting.cameraHeight},
        .framesPerSecond = setting.cameraFps,
        .quality = setting.cameraQuality,
        .keyPictureEvery = setting.cameraKeyframeInterval});
    media().camera->onSize = &onCameraSize;
    if (media().outgoing)
        media().outgoing->attachCamera(media().camera);
}

void attachMedia()
{
    const CallVO* const call = currentCall();
    if (!call)
        return;
    if (sendsVideo(*call) && !call->supporter)
        createCamera();
    else
        dropCamera();
    // A microphone that exists is kept on a change of mode. After a new connection there is none,
    // since closeMediaNetwork has dropped it, and switchSpeakers makes one that fits the
    // loudspeaker.
    if (media().microphone && media().outgoing)
        media().outgoing->attachMicrophone(media().microphone);
    else
        CallMedia::switchSpeakers(call->loudspeaker);
    CallMedia::control.sendBroadcastMode();
}

void onPublished()
{
    attachMedia();
    // The screens may stand already: the camera is a new one.
    CallManager::S_CALLVO_CHANGED.invoke();
}

void onStreamStatus(const QString& code)
{
    logMedia(code);
    if (code == QLatin1String(LiveStream::SIZE_CHANGED))
        CallManager::S_VIDEO_SIZE_CHANGED.invoke();
}

std::shared_ptr<LiveStream> makeStream()
{
    const auto stream = make<LiveStream>(media().connection);
    stream->onStatus = &onStreamStatus;
    return stream;
}

void startPublishing()
{
    const CallVO* const call = currentCall();
    if (!call)
        return;
    media().outgoing = makeStream();
    media().outgoing->publish(call->nearStreamID);
    // By the next frame the income stream exists too and S_STREAM_READY has gone out.
    // closeMediaNetwork cancels this by the same function pointer, so a lambda here would escape
    // it.
    Delayed::frames(1, &onPublished);
    media().income = makeStream();
    EchoSuspension::start();
    media().income->play(call->farStreamID);
    CallManager::S_STREAM_READY.invoke();
}

void connectAgain()
{
    if (!media().connection)
        CallMedia::prepareMediaNetwork();
}

void onConnectionStatus(const QString& code)
{
    logMedia(code);
    if (code == QLatin1String(LiveConnection::CONNECTED)) {
        startPublishing();
    } else if (code == QLatin1String(LiveConnection::CLOSED) || code == QLatin1String(LiveConnection::FAILED)) {
        // The empty pointer is what lets connectAgain go on. Both streams stay until
        // prepareMediaNetwork clears them, and a failed try leads here again, so the tries go on
        // every two seconds or so until the call is closed.
        media().connection.reset();
        Delayed::seconds(secondsUntilNextTry, &connectAgain);
    }
}

void onConnectionError(const QString& text)
{
    echo("CallManager", "onMediaError", text, true);
    CallMedia::control.onFailure();
}

// With the permission already granted the answer comes at once, inside this call; otherwise it
// comes after the user's decision. It doesn't say what he decided, so the receiver has to read the
// state again.
void askFor(MediaAccess::Device device, const Answer<>& answer)
{
    if (MediaAccess::state(device) == MediaAccess::Granted)
        answer();
    else
        MediaAccess::ask(device, [answer] { answer(); });
}
}

CallMedia::Control CallMedia::control {};

QString CallMedia::generateStreamID() { return randomNumeral() + Digest::md5(Auth::uid()); }

QString CallMedia::generateStreamID(int callCount)
{
    // Two digits are the least, not the most: call 7 ends in "_07", call 123 in "_123".
    return QStringLiteral("c_%1_%2").arg(generateStreamID()).arg(callCount, 2, 10, QLatin1Char('0'));
}

void CallMedia::askAccess(const Answer<bool>& answer)
{
    const CallVO* const call = currentCall();
    if (!call)
        return;
    // The id is copied because the user may take his time, and the call may be gone or replaced by
    // then. The microphone is asked for after the camera is settled, whatever the answer was.
    askFor(MediaAccess::Camera, [answer, id = call->id] {
        askFor(MediaAccess::Microphone, [answer, id] {
            const CallVO* const now = currentCall();
            if (!now || now->id != id)
                return;
            // Whom nobody sees nobody can identify.
            const bool maySpeakAlone
                = !now->videoRecognition && MediaAccess::state(MediaAccess::Microphone) == MediaAccess::Granted;
            // The camera alone is enough for either kind of call. The microphone alone gives true
            // in an ordinary call and false in an identification.
            answer(maySpeakAlone || MediaAccess::state(MediaAccess::Camera) == MediaAccess::Granted);
        });
    });
}

void CallMedia::prepareMediaNetwork()
{
    // This also cancels a try that is still pending, so calling this twice doesn't leave two
    // connections.
    closeMediaNetwork();
    const CallVO* const call = currentCall();
    if (!call)
        return;
    media().connection = make<LiveConnection>(call->videoRecognition ? Config::URL_MEDIA_VI() : Config::URL_MEDIA());
    media().connection->onStatus = &onConnectionStatus;
    media().connection->onError = &onConnectionError;
}

void CallMedia::closeMediaNetwork()
{
    EchoSuspension::stop();
    Delayed::cancel(&onPublished);
    Delayed::cancel(&connectAgain);
    dropCamera();
    media().outgoing.reset();
    media().income.reset();
    media().connection.reset();
    media().microphoneMuted = false;
    // The outgoing stream must be gone by now: switchSpeakers then releases the microphone and
    // sets the route back to media without making a new microphone.
    switchSpeakers(true);
}

void CallMedia::switchSpeakers(bool loudspeaker)
{
    CallVO* const call = currentCall();
    const auto& stream = media().outgoing;
    media().microphone.reset();
    AudioRoute::setPlaybackMode(loudspeaker ? AudioRoute::MEDIA : AudioRoute::VOICE);
    if (!Config::PLATFORM_APPLE())
        AudioRoute::setSpeakerphoneOn(loudspeaker);
    if (!stream || !call)
        return;
    if (!isAllowed(MediaAccess::Microphone)) {
        call->mute = true; // so that the button says what is heard
        return;
    }
    // Echo cancelling needs the loudspeaker and the flag of both sides. The kind is fixed when the
    // microphone is made, so each change of the loudspeaker makes a new one.
    const bool cancelsEcho = loudspeaker && call->farEncMic && call->nearEncMic;
    media().microphone = make<Microphone>(cancelsEcho ? Microphone::EchoCancelling : Microphone::Usual);
    media().microphone->setGain(call->mute ? 0 : usualGain);
    stream->attachMicrophone(media().microphone);
}

void CallMedia::setCameraQuality(const QString& quality)
{
    const auto found = std::find_if(std::begin(camSettings), std::end(camSettings),
        [&quality](const CamSettingVO& setting) { return quality == QLatin1String(setting.quality); });
    // This only picks the row. A running camera keeps its old setting until createCamera is
    // called.
    media().quality = found == std::end(camSettings) ? camSettings : found;
}

void CallManager::changeQuality(const QString& quality)
{
    const CallVO* const call = currentCall();
    if (!call || !isTalkOnShow())
        return;
    CallMedia::setCameraQuality(quality);
    if (sendsVideo(*call))
        createCamera();
    S_CALLVO_CHANGED.invoke();
    CallMedia::control.sendBroadcastMode();
}

void CallManager::changeCamera(int index)
{
    CallVO* const call = currentCall();
    if (!call || !sendsVideo(*call))
        return;
    // -1 swaps between 0 and 1. Of the other values 1 gives camera 1, and anything else gives
    // camera 0.
    call->cameraIndex = index == -1 ? 1 - call->cameraIndex : int(index == 1);
    createCamera();
    S_CALLVO_CHANGED.invoke();
    CallMedia::control.sendBroadcastMode();
}

void CallManager::changeLoudspeaker(int value)
{
    CallVO* const call = currentCall();
    if (!call)
        return;
    // -1 flips the current state, 0 turns the loudspeaker off, and other values turn it on.
    call->loudspeaker = value == -1 ? !call->loudspeaker : value != 0;
    CallMedia::switchSpeakers(call->loudspeaker);
    S_CALLVO_CHANGED.invoke();
}

void CallManager::muteMicrophone()
{
    CallVO* const call = currentCall();
    if (!call || !isAllowed(MediaAccess::Microphone))
        return;
    // A missing permission has set mute to true in switchSpeakers, so the first press after it is
    // granted unmutes and, with no microphone there yet, makes one. Muting an existing microphone
    // only sets its gain to 0.
    call->mute = !call->mute;
    if (media().microphone)
        media().microphone->setGain(call->mute ? 0 : usualGain);
    else
        CallMedia::switchSpeakers(call->loudspeaker); // it may be allowed only now
    S_CALLVO_CHANGED.invoke();
}

void CallManager::changeLocalCallMode(const QString& mode)
{
    CallVO* const call = currentCall();
    if (!call)
        return;
    // A null mode flips between video and audio; any other text than MODE_VIDEO means audio.
    const bool video = mode.isNull() ? !sendsVideo(*call) : mode == QLatin1String(MODE_VIDEO);
    call->mode = QLatin1String(video ? MODE_VIDEO : MODE_AUDIO);
    attachMedia();
    // The loudspeaker follows the mode: a voice call at the ear that turns to video goes to the
    // loudspeaker, and back to the ear with audio.
    if (call->loudspeaker != video) {
        call->loudspeaker = video;
        CallMedia::switchSpeakers(video);
    }
    S_CALLVO_CHANGED.invoke();
}

// These getters return references to the state's own pointers. They are null while there is
// nothing to show and change when the network is closed or a device is made again, so copy the
// pointer to keep the object.
const std::shared_ptr<LiveConnection>& CallManager::getNC() { return media().connection; }

const std::shared_ptr<LiveStream>& CallManager::getOutgoungStream() { return media().outgoing; }

const std::shared_ptr<LiveStream>& CallManager::getIncomeStream() { return media().income; }

const std::shared_ptr<Microphone>& CallManager::getMicrophone() { return media().microphone; }

const std::shared_ptr<Camera>& CallManager::camera() { return media().camera; }

// This flag is separate from the CallVO's mute and doesn't touch the gain; closeMediaNetwork
// clears it.
bool CallManager::isMicrophoneMuted() { return media().microphoneMuted; }

void CallManager::setMicrophoneMuted(bool muted) { media().microphoneMuted = muted; }

QString CallManager::currentCameraQuality() { return QLatin1String(media().quality->quality); }
