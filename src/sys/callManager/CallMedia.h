#pragma once

#include "platform/Callback.h"

#include <QString>

class LiveConnection;
class LiveStream;

// Sound and picture of a call that goes over the media server, as the call's control sees them; what screens want of
// them is in CallManager.
class CallMedia {
public:
    // The control fills it when it starts.
    struct Control {
        void (*sendBroadcastMode)() = [] {};
        void (*onFailure)() = [] {}; // the call can't go on
    };
    static Control control;

    // The name of this side's stream in the next call. The bank numbers its identification calls.
    static QString generateStreamID();
    static QString generateStreamID(int callCount);

    // Asks for the camera and the microphone where the user has not answered yet. The answer is false when he wants to
    // give neither, and never comes when another call or none is in progress by then.
    static void askAccess(const Answer<bool>& answer);

    static void prepareMediaNetwork();
    static void closeMediaNetwork();
    // Without a stream only the way of the sound changes.
    static void switchSpeakers(bool loudspeaker);
    static void setCameraQuality(const QString& quality);
};
