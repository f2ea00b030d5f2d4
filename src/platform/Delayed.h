#pragma once

#include "platform/Callback.h"

// Calls that come later: after seconds, or after display frames. Never within the call itself: 0 and 1 frames
// both mean the next one. The same callback asked for twice comes twice; cancel() takes all of its calls back.
class Delayed {
public:
    static void seconds(double seconds, const Callback<>& callback);
    static void frames(int frames, const Callback<>& callback);
    static void cancel(const Callback<>& callback);

    // Keeps its caller until it comes, and can't be cancelled.
    static void answer(int frames, Answer<> answer);

    // The stage calls it, before the frame event.
    static void tick();
};
