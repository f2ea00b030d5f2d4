/*
 * Lets one side of a loudspeaker call speak at a time. Each side sends its microphone level to the
 * other; the loop weighs the level last heard and moves the call's phase, which mutes or opens the
 * microphone here. The phase lives in the call, while the levels and the frame counter live in one
 * shared state.
 */
#include "sys/callManager/EchoSuspension.h"

#include "platform/AudioRoute.h"
#include "platform/LiveStream.h"
#include "platform/Microphone.h"
#include "sys/callManager/CallManager.h"
#include "utils/Loop.h"
#include "vo/CallVO.h"

#include <algorithm>

namespace {
// The comparison is strict: 2 is still silence, 3 is speech.
constexpr int speechLevel = 2; // what is louder is speech
constexpr int silenceFrames = 60; // of the far side, until this one may speak
constexpr int talkFrames = 60; // for which this side keeps the line
// Lies just below the real levels, and the clamp in onFarMessage() lets it through.
constexpr int fullDuplex = -1; // a level that asks for both microphones

constexpr const char* levelMessage = "ml";
constexpr const char* listenMessage = "stop";

// The first two are orders, carried out in the next step and left at once; the others are states
// that last.
enum Phase {
    StartTalking = -1,
    StartListening = 0,
    MayTalk = 1,
    FarSpeaks = 2,
    FarIsQuiet = 3,
    FarHasEnded = 4,
    KeepsLine = 5,
};

struct EchoState {
    int farSpeaker = 0;
    int lastSent = 0;
    int frames = 0; // in the phase
};

EchoState& suspension()
{
    static auto* one = new EchoState;
    return *one;
}

void sendLevel(int level)
{
    if (const auto& stream = CallManager::getOutgoungStream())
        stream->send(levelMessage, {level});
}

void mute()
{
    AudioRoute::setPlaybackMode(AudioRoute::MEDIA);
    if (const auto& stream = CallManager::getOutgoungStream())
        stream->attachMicrophone(nullptr);
    CallManager::setMicrophoneMuted(true);
    // A muted side sends no more levels by itself, so without this zero the other one would go on
    // taking the last level for speech.
    sendLevel(0);
}

void unmute()
{
    if (const auto& stream = CallManager::getOutgoungStream()) {
        stream->attachMicrophone(CallManager::getMicrophone());
        CallManager::setMicrophoneMuted(false);
    }
}

void talk()
{
    unmute();
    AudioRoute::setPlaybackMode(AudioRoute::VOICE);
}

// A phase that one step sets is met by the later ones.
void stepPhase(int& phase)
{
    int& frames = suspension().frames;
    // Read once, so that all transitions of one step judge by the same level.
    const bool farSpeaks = suspension().farSpeaker > speechLevel;
    const auto enter = [&](int next) {
        phase = next;
        frames = 0;
    };
    // One step goes from here through FarSpeaks to FarIsQuiet, which starts the count afresh and
    // leaves it at 1.
    if (phase == StartListening) {
        mute();
        phase = FarSpeaks;
    }
    if (phase == StartTalking) {
        talk();
        phase = KeepsLine;
    }
    if (phase == MayTalk && farSpeaks) {
        mute();
        enter(FarSpeaks);
    }
    if (phase == FarSpeaks)
        enter(FarIsQuiet);
    // Speech sends the phase back to FarSpeaks and the count to 0, and it is tested before the
    // limit, so it wins in the last frame too. With 60 as the limit, the line is free in the 61st
    // quiet frame in a row.
    if (phase == FarIsQuiet) {
        ++frames;
        if (farSpeaks)
            enter(FarSpeaks);
        if (frames > silenceFrames)
            enter(FarHasEnded);
    }
    if (phase == FarHasEnded) {
        talk();
        enter(KeepsLine);
    }
    // What the far side says is not weighed here, so a short sound from it can't cut off who has
    // just begun.
    if (phase == KeepsLine && ++frames > talkFrames)
        enter(MayTalk);
}

void sendMyMicLevel()
{
    const auto& microphone = CallManager::getMicrophone();
    // Only changes are sent, and nothing while muted, as mute() has already sent 0.
    if (!microphone || CallManager::isMicrophoneMuted() || microphone->level() == suspension().lastSent)
        return;
    suspension().lastSent = microphone->level();
    sendLevel(suspension().lastSent);
}

void onTalkLoop()
{
    const auto& call = CallManager::getCallVO();
    if (!call || !CallManager::getOutgoungStream())
        return;
    // Comes before the phases: both microphones stay open, and the phase rests until another level
    // arrives.
    if (suspension().farSpeaker == fullDuplex) {
        AudioRoute::setPlaybackMode(AudioRoute::MEDIA);
        if (CallManager::isMicrophoneMuted())
            unmute();
        return;
    }
    const bool wasMuted = CallManager::isMicrophoneMuted();
    // Without the loudspeaker the phases stand still, but the level is still sent, for the other
    // side may need it.
    if (call->loudspeaker)
        stepPhase(call->phase);
    sendMyMicLevel();
    if (wasMuted != CallManager::isMicrophoneMuted())
        CallManager::S_CALLVO_CHANGED.invoke();
}

void onFarMessage(const QString& name, const QJsonArray& values)
{
    const auto& call = CallManager::getCallVO();
    // The level is held within -1 and 100: 250 becomes 100, and an empty list reads as 0, silence.
    if (name == QLatin1String(levelMessage))
        suspension().farSpeaker = std::clamp(values.at(0).toInt(), fullDuplex, 100);
    else if (name == QLatin1String(listenMessage) && call)
        call->phase = StartListening;
}
}

void EchoSuspension::start()
{
    const auto& call = CallManager::getCallVO();
    // Set before the return below, so messages are taken in even if the loop does not run. The
    // call and the incoming stream must exist by now.
    CallManager::getIncomeStream()->onMessage = &onFarMessage;
    if (call->videoRecognition || (call->farEncMic && call->nearEncMic))
        return;
    Loop::add(&onTalkLoop);
}

void EchoSuspension::stop() { Loop::remove(&onTalkLoop); }
