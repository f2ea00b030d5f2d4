#pragma once

#include "platform/Object.h"

#include <QByteArray>

class MicrophoneFeed;

// Listens from its making to its end. Who wants what it hears is on other threads: a live stream, or a recorder.
class Microphone : public Object {
public:
    enum Kind { Usual, EchoCancelling };
    explicit Microphone(Kind kind = Usual);

    int gain() const; // 0 to 100; 0 hears nothing
    void setGain(int gain);
    int level() const; // of what it hears now, 0 to 100

    const std::shared_ptr<MicrophoneFeed>& feed() const { return m_feed; }

private:
    std::shared_ptr<MicrophoneFeed> m_feed;
};
