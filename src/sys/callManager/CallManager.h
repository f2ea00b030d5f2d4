#pragma once

#include "sys/signals/Signal.h"
#include "type/ScreenClass.h"

class CallVO;
class ScreenData;

// Calls between users, and identification calls of the bank's staff.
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
    static void finish();

    static inline constinit Signal<QString> S_CALL_STATUS_CHANGED {"CallManager.S_CALL_STATUS_CHANGED"};
    static inline constinit Signal<> S_CALLVO_CHANGED {"CallManager.S_CALLVO_CHANGED"};
};
