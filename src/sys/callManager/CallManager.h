#pragma once

#include "sys/signals/Signal.h"
#include "type/ScreenClass.h"

class CallVO;
class Camera;
class LiveConnection;
class LiveStream;
class Microphone;
class ScreenData;

// Calls between users, and identification calls of the bank's staff. CallControl.cpp knows the one call, CallRelay.cpp
// hears the other party.
class CallManager {
public:
    static constexpr const char* TYPE_INCOMING = "typeIncoming";
    static constexpr const char* TYPE_OUTGOING = "typeOutgoing";
    static constexpr const char* MODE_AUDIO = "modeAudio";
    static constexpr const char* MODE_VIDEO = "modeVideo";

    // What S_CALL_STATUS_CHANGED says.
    static constexpr const char* STATUS_START = "start"; // an outgoing call was placed
    static constexpr const char* STATUS_PLACED = "placed"; // an incoming one rings
    static constexpr const char* STATUS_ACCEPTED = "accepted";
    static constexpr const char* STATUS_REJECTED = "rejected";
    static constexpr const char* STATUS_CANCELED = "canceled"; // by the other party
    static constexpr const char* STATUS_BUSY = "busy";
    static constexpr const char* STATUS_CANCELED_BY_SELF = "statusCanceledBySelf";

    static void init();
    static const std::shared_ptr<CallVO>& getCallVO(); // null before the first call
    static bool isActive(); // one of the call screens is on show
    static bool isInPhoneViews(); // the current call lies in the phone's own views, above the app
    // While a call needs the main layer, a screen that would take its place is shown after it: true.
    static bool postpone(const ScreenClass& screen, const std::shared_ptr<ScreenData>& data);

    struct Callee {
        QString userUID {};
        const ScreenClass* backScreen = nullptr;
        std::shared_ptr<ScreenData> backScreenData {};
        QString userName {};
        QString userAvatar {};
        bool videoRecognition = false; // this side is the staff that identifies him
    };
    static void place(const Callee& callee);

    // Without a call in progress these do nothing.
    static void accept(const QString& mode);
    static void reject();
    static void cancel(bool doSendCancel = true);
    static void finish(); // the phone's own view of the talk has ended
    static void changeCallMode(const QString& mode); // of an outgoing call that still rings

    // The user lets the bank's staff identify him: they lead him through the steps, with a code at the end.
    static void startRecognition();
    static constexpr int getTotalVideoRecognitionStates() { return 3; }
    static constexpr const char* DOCUMENT_TYPE_PASSPORT = "docpass";
    static constexpr const char* DOCUMENT_TYPE_ID = "docid";
    static inline constinit Signal<QString> S_SECURITY_CODE {"CallManager.S_SECURITY_CODE"};

    // Sound and picture, where they go over the media server: CallMedia.cpp. Without a call in progress these do
    // nothing either.
    static constexpr const char* QUALITY_LOW = "low";
    static constexpr const char* QUALITY_MEDIUM = "medium";
    static constexpr const char* QUALITY_HIGH = "high";
    static constexpr const char* QUALITY_FPS = "slideshow";
    static void changeQuality(const QString& quality); // only while a talk is on show
    static QString currentCameraQuality();
    static void changeCamera(int index = -1); // -1 = the other one
    static void changeLoudspeaker(int value = -1); // -1 = the other way, 0 = the earpiece
    static void muteMicrophone(); // or lets it hear again
    static void changeLocalCallMode(const QString& mode = {}); // null = the other one

    // Null while there is none. What a LiveVideo shows: getIncomeStream()->pictures(), camera()->pictures().
    static const std::shared_ptr<LiveConnection>& getNC();
    static const std::shared_ptr<LiveStream>& getOutgoungStream();
    static const std::shared_ptr<LiveStream>& getIncomeStream();
    static const std::shared_ptr<Microphone>& getMicrophone();
    static const std::shared_ptr<Camera>& camera();
    // Taken off the own stream against the echo; the user's own silence is the call's `mute`.
    static bool isMicrophoneMuted();
    static void setMicrophoneMuted(bool muted);

    static inline constinit Signal<QString> S_CALL_STATUS_CHANGED {"CallManager.S_CALL_STATUS_CHANGED"};
    static inline constinit Signal<> S_CALLVO_CHANGED {"CallManager.S_CALLVO_CHANGED"};
    static inline constinit Signal<> S_STREAM_READY {"CallManager.S_STREAM_READY"};
    static inline constinit Signal<> S_VIDEO_SIZE_CHANGED {"CallManager.S_VIDEO_SIZE_CHANGED"}; // of the far picture
};
