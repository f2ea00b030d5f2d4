// What a frame costs: a whole repaint beside copies of the same pixels, and a frame in which nothing changed. What a
// signal costs beside plain calls.

#include "platform/Stage.h"
#include "Measure.h"
#include "platform/Picture.h"
#include "platform/Pixels.h"
#include "sys/signals/Signal.h"

#include <QGuiApplication>
#include <QImage>

#include <cstring>

namespace {
constexpr QSize screen {1080, 2340};
// 2340 / 13 is 180 without a rest, so the rows cover the whole screen.
constexpr int rows = 13;
constexpr int rounds = 51;
constexpr int idleFrames = 1000;
constexpr int calls = 100000;
constexpr int subscribers = 10;
constexpr double mostCopies = 3;
constexpr double mostMicroseconds = 50;
constexpr double mostTimes = 2;

class Listener : public Object {
public:
    void hear(int value) { sum += value; }
    long sum = 0;
};
}

int main(int argc, char** argv)
{
    // Must come before the QGuiApplication, which chooses its platform when it is made.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(argc, argv);

    const auto stage = make<Stage>(screen);
    for (int i = 0; i < rows; ++i) {
        // Each row takes another 0x101010 off the colour, from 0x80FFFFFF down to 0x803F3F3F in
        // the last; nothing is borrowed from the top byte, which stays 0x80.
        const auto row = make<Pixels>(screen.width(), screen.height() / rows, true, 0x80FFFFFF - i * 0x101010);
        const auto picture = make<Picture>(row);
        picture->setY(i * row->height());
        stage->addChild(picture);
    }
    const double painted = middleMilliseconds(rounds, [&](int) {
        // Asks for the whole picture again in each round, since a tick alone is the idle frame
        // measured below.
        stage->repaintAll();
        stage->tick();
    });
    // A deep copy, so that memcpy() writes to memory of its own and moves the bytes of one full
    // picture.
    QImage copy = stage->image().copy();
    const double copied = middleMilliseconds(
        rounds, [&](int) { std::memcpy(copy.bits(), stage->image().constBits(), std::size_t(copy.sizeInBytes())); });
    const double idle = middleMilliseconds(rounds, [&](int) {
        for (int i = 0; i < idleFrames; ++i)
            stage->tick();
    });

    std::vector<std::shared_ptr<Listener>> listeners;
    std::vector<std::function<void(int)>> functions;
    Signal<int> signal;
    for (int i = 0; i < subscribers; ++i) {
        listeners.push_back(make<Listener>());
        // The functions hold this plain pointer; the vector above owns the listeners and keeps
        // them alive while they are called.
        Listener* listener = listeners.back().get();
        signal.add(bind<&Listener::hear>(listener));
        functions.emplace_back([listener](int value) { listener->hear(value); });
    }
    const double invoked = middleMilliseconds(rounds, [&](int) {
        for (int i = 0; i < calls; ++i)
            signal.invoke(i);
    });
    const double called = middleMilliseconds(rounds, [&](int) {
        // Either side ends in 1,000,000 calls of hear(): 100,000 values for 10 listeners.
        for (int i = 0; i < calls; ++i)
            for (const auto& function : functions)
                function(i);
    });

    bool isGood = check("a whole repaint beside a copy", painted, copied, mostCopies);
    // The time is in milliseconds for 1,000 frames, so 20 ms would be 20 microseconds a frame. &=
    // does not cut short, so every check runs.
    isGood &= check("a frame without a change", idle * 1000 / idleFrames, mostMicroseconds, "microseconds");
    isGood &= check("a signal's calls beside plain ones", invoked, called, mostTimes);
    return isGood ? 0 : 1;
}
