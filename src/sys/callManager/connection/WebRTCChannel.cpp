/*
 * Ties one call to the phone's own call views, through androidExtension or mte, whichever is
 * there. construct() subscribes to their events and endCall() unsubscribes, so the two belong
 * together. What the user does in a view is looked up in a table and becomes a call to
 * CallManager. On Android the view also hands over messages for the other phone: they leave
 * numbered through CallWords, and those that arrive go back to the view through onSignaling().
 */
#include "sys/callManager/connection/WebRTCChannel.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallManager.h"
#include "sys/callManager/CallWords.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WSClient.h"
#include "type/WSMethodType.h"
#include "utils/Json.h"
#include "vo/CallVO.h"
#include "vo/users/AvatarUrls.h"

namespace {
constexpr const char* METHOD_BLACK_HOLE = WSMethodType::CALL_SIGNALING;

// One deed of the user under the two names by which the platforms report it.
struct PhoneDeed {
    const char* android;
    const char* apple;
    void (*act)();
};

constexpr PhoneDeed phoneDeeds[] = {
    {"cancelCall", "didCancelOutgoingDialing", [] { CallManager::cancel(); }},
    {"rejectCall", "didCancelIncomingDialing", [] { CallManager::reject(); }},
    {"acceptCall", "didAcceptCall", [] { CallManager::accept(CallManager::MODE_AUDIO); }},
    {"callEnded", "didFinishCall", [] { CallManager::finish(); }},
};

// The member pointer picks the column: "rejectCall" with &PhoneDeed::android leads to reject(). A
// name that is not in the table does nothing.
void act(const QString& level, const char* PhoneDeed::*name)
{
    for (const PhoneDeed& deed : phoneDeeds)
        if (level == QLatin1String(deed.*name))
            return deed.act();
}
}

// What is needed of the call is copied, so the channel does not depend on the call's lifetime.
// m_callee is the other side, also when that side is the one who calls.
WebRTCChannel::WebRTCChannel(const CallVO& call)
    : m_call(call.id)
    , m_initiator(call.type == QLatin1String(CallManager::TYPE_OUTGOING))
    , m_callee(call.uid)
    , m_userName(call.name)
    , m_userAvatar(
          AvatarUrls::viaBank(UsersManager::getAvatarImageById(call.uid, call.avatar, 3 * Config::FINGER_SIZE())))
{
}

void WebRTCChannel::construct()
{
    if (MobileGui::androidExtension) {
        MobileGui::androidExtension->onStatus().add(bind<&WebRTCChannel::onAndroidEvent>(this));
        WSClient::S_SIGNALING.add(bind<&WebRTCChannel::onSignaling>(this));
    }
    if (MobileGui::mte)
        MobileGui::mte->onStatus().add(bind<&WebRTCChannel::onAppleEvent>(this));
}

void WebRTCChannel::showDialingView()
{
    // placeCall() sets the same flag, so after an answer the dialing view can't come up over the
    // call view.
    if (std::exchange(m_inCall, true))
        return;
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->startCall(m_initiator, m_userName, m_userAvatar, Auth::uid());
    if (!MobileGui::mte)
        return;
    const IosChatUser user {.id = m_callee, .avatar = m_userAvatar, .name = m_userName};
    if (m_initiator)
        MobileGui::mte->showCallerDialingView(user, Auth::uid());
    else
        MobileGui::mte->showCalleeDialingView(user, Auth::uid());
}

void WebRTCChannel::placeCall()
{
    m_inCall = true;
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->onCallStarted(m_initiator);
    if (MobileGui::mte && m_initiator)
        MobileGui::mte->showCallerCallView();
    else if (MobileGui::mte)
        MobileGui::mte->showCalleeCallView();
}

// On Android a message from the other phone must have come first; elsewhere it is enough that this
// side's words have reached the server.
bool WebRTCChannel::mayTalk() const { return MobileGui::androidExtension ? m_hearsOther : CallWords::haveArrived(); }

void WebRTCChannel::endCall()
{
    m_inCall = false;
    if (MobileGui::androidExtension) {
        // Unsubscribed before the view is closed, so that an event raised by the closing can't
        // come back as the user's own wish to finish.
        MobileGui::androidExtension->onStatus().remove(bind<&WebRTCChannel::onAndroidEvent>(this));
        WSClient::S_SIGNALING.remove(bind<&WebRTCChannel::onSignaling>(this));
        MobileGui::androidExtension->closeCall();
    }
    if (MobileGui::mte) {
        MobileGui::mte->onStatus().remove(bind<&WebRTCChannel::onAppleEvent>(this));
        MobileGui::mte->hideCallView();
    }
}

void WebRTCChannel::onAndroidEvent(StatusEvent& event)
{
    if (event.code == "Call.call")
        return act(event.level, &PhoneDeed::android);
    if (event.code != "Call.sendMessage" && event.code != "Call.sendBlock")
        return;
    event.stop();
    // Only a JSON object is passed on; for anything else no number is used up.
    const QJsonValue message = Json::parse(event.level);
    if (message.isObject())
        CallWords::say({.call = m_call,
            .users = {m_callee},
            .method = METHOD_BLACK_HOLE,
            .data = {{"message", message}, {"num", ++m_said}}});
}

void WebRTCChannel::onAppleEvent(StatusEvent& event)
{
    if (event.code == "call")
        act(event.level, &PhoneDeed::apple);
}

void WebRTCChannel::onSignaling(const QJsonObject& payload, const QString& sender)
{
    // The sender counts from 1, so 0 stands for a message without a number.
    const int num = payload["num"].toInt();
    // Numbers 1, 2, 2 reach the view as 1, 2: the repeated one is dropped here.
    if (sender != m_callee || !MobileGui::androidExtension || m_heard.contains(num))
        return;
    // 0 is not remembered, or the second message without a number would be taken for a repetition.
    if (num != 0)
        m_heard += num;
    m_hearsOther = true;
    MobileGui::androidExtension->onCallMessage(Json::write(payload["message"].toObject()));
}
