#pragma once

#include "platform/Callback.h"

#include <QJsonObject>
#include <QSet>

class CallVO;
struct StatusEvent;

// A call in the phone's own views: it shows them, hears what the user does there, and on Android carries what the two
// phones have to say to each other.
class WebRTCChannel : public Object {
public:
    explicit WebRTCChannel(const CallVO& call);

    void showDialingView(); // again, it does nothing
    void placeCall(); // the call was answered
    void endCall();
    bool isInCall() const { return m_inCall; } // the phone's own view is up
    bool mayTalk() const; // the other phone has been heard of, or finds this one by itself

protected:
    void construct() override;

private:
    void onAndroidEvent(StatusEvent& event);
    void onAppleEvent(StatusEvent& event);
    void onSignaling(const QJsonObject& payload, const QString& sender);

    const QString m_call;
    const bool m_initiator;
    const QString m_callee;
    const QString m_userName;
    const QString m_userAvatar;
    bool m_inCall = false;
    bool m_hearsOther = false;
    int m_said = 0;
    QSet<int> m_heard {}; // what is repeated after a lost connection may have come before
};
