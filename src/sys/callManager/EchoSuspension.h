#pragma once

// Keeps the other side of a call from hearing itself where a device does not cancel the echo of its loudspeaker: while
// one side speaks, the other's microphone is off.
class EchoSuspension {
public:
    // With the streams of a call, before the far one plays.
    static void start();
    static void stop();
};
