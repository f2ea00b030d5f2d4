#pragma once

#include "platform/Callback.h"

// Whether the user lets the app use his camera and his microphone.
class MediaAccess {
public:
    enum Device { Camera, Microphone };
    enum State { Unknown, Refused, Granted }; // unknown = not asked yet

    static State state(Device device);
    // Always ends in an answer: a question that can't be asked counts as refused. Who was asked before is not asked
    // again.
    static void ask(Device device, const Answer<State>& answer);

    // For the phone, or who plays it; without one all is granted.
    struct Phone {
        std::function<State(Device)> state {};
        std::function<void(Device, const Answer<State>&)> ask {};
    };
    static void provide(const Phone& phone);
};
