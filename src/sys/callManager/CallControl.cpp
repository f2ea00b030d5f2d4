#include "sys/callManager/CallControl.h"

#include "Config.h"
#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Attention.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/ScreenSleep.h"
#include "platform/ScreenTurn.h"
#include "platform/Timer.h"
#include "sys/callManager/CallManager.h"
#include "sys/callManager/CallMedia.h"
#include "sys/callManager/CallRelay.h"
#include "sys/callManager/CallWords.h"
#include "sys/callManager/KeptTalk.h"
#include "sys/callManager/connection/WebRTCChannel.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/notificationManager/PushNotificationsNative.h"
#include "sys/overlays/Overlays.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/settings/DeviceManager.h"
#include "sys/settings/IdleManager.h"
#include "sys/sound/SoundController.h"
#include "sys/ws/WS.h"
#include "type/Screens.h"
#include "vo/CallVO.h"

namespace {
constexpr double noAnswerTime = 45; // seconds
constexpr double repeatTime = 3;
constexpr double longestRing = 60; // of a caller whose network is gone
constexpr qint64 pingPeriod = 10'000; // milliseconds
constexpr qint64 longestSilence = 14'000;

// One call is shown once, however often it asks.
class CallScreenData : public ScreenData {
public:
    explicit CallScreenData(const QString& call)
        : m_call(call)
    {
    }
    QString identity() const override { return m_call; }

private:
    const QString m_call;
};

struct CallState {
    std::shared_ptr<CallVO> record {};
    std::shared_ptr<WebRTCChannel> channel {};
    std::shared_ptr<ScreenData> back {}; // the screen before the call; null = none
    Answer<> composition {}; // what was composed above it
    bool ringsThere = false;
    bool isAskingAccess = false;
    bool isTalkShown = false;
    std::optional<ScreenTurn::Upright> upright {}; // while somebody is identified
    QString endedID {};
    qint64 lastPing = 0;
    Timer ping {pingPeriod, true};
};

CallState& state()
{
    static auto* now = new CallState;
    return *now;
}

bool usesNativeViews(const CallVO& call)
{
    return Config::webRTCAvaliable && (Config::PLATFORM_ANDROID() || Config::PLATFORM_APPLE())
        && !call.videoRecognition;
}

void keepAwake(bool on)
{
    if (Config::PLATFORM_ANDROID())
        ScreenSleep::prevent(on);
    else
        IdleManager::keepAwake(on);
}

// --- Time ---

void giveUp(const QString& reason)
{
    CallRelay::sendCancel();
    CallControl::endFor(WS::connected() ? reason : Lang::checkNetworkStatus.text());
}

void onNoAnswer() { giveUp(Lang::pleaseTryLater); }

// It was answered, but the two phones have not found each other.
void onNotConnected()
{
    if (state().channel && !state().channel->mayTalk())
        giveUp(Lang::connectionError);
}

void repeatOffer()
{
    CallRelay::sendPlaceCall(false);
    Delayed::seconds(repeatTime, &repeatOffer);
}

void onCallerLost()
{
    if (CallControl::isRinging(CallManager::TYPE_INCOMING) && CallControl::announce(CallManager::STATUS_CANCELED))
        CallControl::end();
}

void startRingTimers()
{
    if (CallControl::isRinging(CallManager::TYPE_OUTGOING)) {
        Delayed::seconds(noAnswerTime, &onNoAnswer);
        Delayed::seconds(repeatTime, &repeatOffer);
    } else {
        Delayed::seconds(longestRing, &onCallerLost);
    }
}

void stopRingTimers()
{
    for (void (*step)() : {&onNoAnswer, &repeatOffer, &onCallerLost, &onNotConnected})
        Delayed::cancel(step);
}

void watchPings()
{
    if (Clock::now() - state().lastPing <= longestSilence) {
        CallRelay::sendPing();
        return;
    }
    giveUp(Lang::connectionError); // the other party may still wait for this one, as phones do that call a desktop
}

void startPings()
{
    state().lastPing = Clock::now();
    state().ping.setCallback(&watchPings);
    state().ping.start();
}

// --- Screens ---

bool isOfCalls(const ScreenClass* screen)
{
    return screen == &Screens::CallScreen || screen == &Screens::TalkScreen || screen == &Screens::TalkScreenRecognition
        || screen == &Screens::VideoRecognitionScreen;
}

void show(const ScreenClass& screen)
{
    MobileGui::changeMainScreen(screen, make<CallScreenData>(state().record->id));
    if (MobileGui::mainScreenClass() == &screen)
        CallManager::S_CALLVO_CHANGED.invoke();
}

void uncover(bool needsStage)
{
    Overlays::close(Overlays::ImageViewer);
    // Below these the app's own screens could not be touched. The phone's views leave them, and what was typed there.
    if (!needsStage)
        return;
    Overlays::uncoverAll(); // first: what was written there belongs to what lies below
    if (MobileGui::dialogShowed) {
        if (const auto composition = DialogManager::openComposition())
            state().composition = composition;
        DialogManager::closeDialog();
    }
    if (ServiceScreenManager::hasOpenedDialog) {
        if (const auto composition = ServiceScreenManager::openComposition())
            state().composition = composition;
        ServiceScreenManager::closeView();
    }
    Overlays::close(Overlays::Puzzle);
}

void rememberScreen()
{
    const ScreenClass* const shown = MobileGui::mainScreenClass();
    if (!shown || CallManager::isActive() || shown == &Screens::AuthScreen)
        return;
    state().back = make<ScreenData>();
    MobileGui::setBackToMainScreen(*state().back);
}

// Above the screen it was meant for.
void showComposition()
{
    if (CallControl::current())
        return;
    const auto composition = std::exchange(state().composition, {});
    const auto shown = make<ScreenData>();
    MobileGui::setBackToMainScreen(*shown);
    if (composition && state().back && shown->backScreenData == state().back->backScreenData)
        showWhenFree(composition);
}

// The way stays known: the next call may ring while this one's screen is still on show.
void goBack()
{
    if (const auto back = state().back)
        MobileGui::changeMainScreen(*back->backScreen, back->backScreenData);
    else
        MobileGui::changeMainScreen(Screens::RootScreen);
    MobileGui::whenMainScreenStands(&showComposition); // a chat that is covered before would stay empty
}

void showPhoneView(const CallVO& call)
{
    if (!state().channel)
        state().channel = make<WebRTCChannel>(call);
    state().channel->showDialingView();
}

void enterTalk()
{
    CallVO& call = *state().record;
    if (usesNativeViews(call)) {
        CallMedia::switchSpeakers(true);
        if (state().channel)
            state().channel->placeCall();
        Delayed::seconds(longestRing, &onNotConnected);
        return;
    }
    if (call.videoRecognition)
        CallMedia::setCameraQuality(CallManager::QUALITY_MEDIUM);
    call.loudspeaker = call.mode == QLatin1String(CallManager::MODE_VIDEO);
    CallMedia::prepareMediaNetwork();
    state().isTalkShown = true;
    show(call.videoRecognition ? Screens::TalkScreenRecognition : Screens::TalkScreen);
}

void askAccess()
{
    if (std::exchange(state().isAskingAccess, true))
        return;
    CallMedia::askAccess([](bool granted) {
        state().isAskingAccess = false;
        if (granted)
            enterTalk();
        else
            DialogManager::alert({.title = Lang::information, .text = Lang::providePermission});
    });
}

// Everything that lives beside the record.
void stop()
{
    keepAwake(false);
    state().upright.reset();
    state().ping.stop();
    SoundController::stopAllSounds();
    stopRingTimers();
    if (const auto channel = std::exchange(state().channel, nullptr))
        channel->endCall();
    state().isAskingAccess = false;
    state().isTalkShown = false;
    state().endedID = state().record->id;
    KeptTalk::forget(*state().record);
    state().record->clear();
    CallWords::endCall();
    CallMedia::closeMediaNetwork();
}
}

const std::shared_ptr<CallVO>& CallManager::getCallVO() { return state().record; }

bool CallManager::isActive() { return isOfCalls(MobileGui::mainScreenClass()); }

bool CallManager::isInPhoneViews() { return CallControl::current() && usesNativeViews(*CallControl::current()); }

bool CallManager::postpone(const ScreenClass& screen, const std::shared_ptr<ScreenData>& data)
{
    if (!CallControl::current() || isInPhoneViews() || isOfCalls(&screen) || screen == Screens::AuthScreen)
        return false;
    state().composition = {}; // it was meant for the screen before
    const auto before = std::exchange(state().back, make<ScreenData>());
    state().back->backScreen = &screen;
    state().back->backScreenData = data;
    // It was asked for above the call: its way back leads past that.
    if (data && isOfCalls(data->backScreen)) {
        data->backScreen = before ? before->backScreen : nullptr;
        data->backScreenData = before ? before->backScreenData : nullptr;
    }
    return true;
}

CallVO* CallControl::current()
{
    const auto& record = state().record;
    return record && !record->uid.isEmpty() ? record.get() : nullptr;
}

bool CallControl::isRinging(const char* type)
{
    const CallVO* const call = current();
    return call && !call->isAnswered && call->type == QLatin1String(type);
}

CallVO& CallControl::begin(const QString& id, const QString& uid, const char* type)
{
    if (!state().record)
        state().record = make<CallVO>();
    CallVO& call = *state().record;
    call.id = id;
    call.uid = uid;
    call.type = QLatin1String(type);
    call.nearEncMic = DeviceManager::supportsEnhancedMicrophone();
    call.ver = 1;
    state().ringsThere = false;
    startRingTimers();
    return call;
}

bool CallControl::announce(const char* status)
{
    const CallVO* const call = current();
    if (!call)
        return false;
    const QString id = call->id;
    CallManager::S_CALL_STATUS_CHANGED.invoke(status);
    return current() && current()->id == id;
}

void CallControl::ring()
{
    const CallVO& call = *state().record;
    const bool isIncoming = call.type == QLatin1String(CallManager::TYPE_INCOMING);
    uncover(!usesNativeViews(call));
    // Under the phone's own views the chat goes on, and its voice would speak into the call.
    SoundController::stopAllChatSounds();
    if (isIncoming) {
        SoundController::startIncommingCall();
        Attention::ask();
    } else {
        SoundController::startOutgoingCall();
    }
    keepAwake(true);
    if (usesNativeViews(call)) {
        if (!isIncoming)
            KeptTalk::keep(call); // whoever answers would wait for this phone
        showPhoneView(call);
        CallManager::S_CALLVO_CHANGED.invoke(); // an iPhone's composer would lie above them
        return;
    }
    CallMedia::switchSpeakers(isIncoming || call.mode == QLatin1String(CallManager::MODE_VIDEO));
    rememberScreen();
    show(Screens::CallScreen);
}

void CallControl::stopRepeating()
{
    state().ringsThere = true;
    Delayed::cancel(&repeatOffer);
}

void CallControl::talk()
{
    // Now: the questions for camera and microphone may take the user longer than a ring lasts.
    SoundController::stopAllSounds();
    stopRingTimers();
    if (usesNativeViews(*state().record))
        KeptTalk::keep(*state().record);
    else
        startPings();
    // Its screens lie on their side themselves, for a phone held sideways.
    if (state().record->videoRecognition)
        state().upright.emplace();
    askAccess();
}

void CallControl::askAgain()
{
    if (current() && current()->isAnswered && !state().isTalkShown && !usesNativeViews(*current()))
        askAccess();
}

void CallControl::showAgain()
{
    if (!state().record->isAnswered)
        ring();
    else if (state().isTalkShown)
        enterTalk();
}

void CallControl::identify()
{
    CallVO& call = *state().record;
    stopRingTimers();
    state().isTalkShown = true;
    CallMedia::setCameraQuality(CallManager::QUALITY_MEDIUM);
    CallManager::changeLocalCallMode(CallManager::MODE_VIDEO);
    if (current() == &call)
        show(Screens::VideoRecognitionScreen);
}

void CallControl::onPing() { state().lastPing = Clock::now(); }

void CallControl::onReconnected()
{
    CallRelay::askForMissed();
    // A phone that sleeps is woken by the first offer alone, which may be lost.
    if (isRinging(CallManager::TYPE_OUTGOING) && !state().ringsThere)
        CallRelay::sendPlaceCall();
    // The other party's pings are lost, which says nothing about him.
    if (state().ping.isRunning())
        onPing();
}

void CallControl::end()
{
    if (!current())
        return;
    const bool wasInPhoneViews = CallManager::isInPhoneViews();
    stop();
    if (wasInPhoneViews)
        CallManager::S_CALLVO_CHANGED.invoke(); // what waited below them comes back
    else
        goBack();
    // A notification that was touched meanwhile has waited for the end.
    PushNotificationsNative::handleRemoteNotification();
}

void CallControl::endFor(const QString& reason)
{
    if (!current())
        return;
    const QString name = current()->name;
    end();
    tell(reason, name);
}

void CallControl::tell(const QString& words, const QString& title)
{
    MobileGui::whenMainScreenStands([words, title] { // a chat that is covered before would stay empty
        alertWhenFree({.title = title.isEmpty() ? Lang::information.text() : title, .text = words});
    });
}

bool CallControl::hasJustEnded(const QString& id) { return !id.isEmpty() && id == state().endedID; }

void CallControl::onSessionEnd()
{
    state().back = nullptr;
    state().composition = {};
    if (current())
        stop();
}
