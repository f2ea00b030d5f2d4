/*
 * Plays a phone and its user on a stage without a display, under a clock that is moved by hand.
 * Once set up, the class moves time in frame() alone, which advances the clock, lets Qt's events
 * in and ticks the stage. frames() and seconds() call it at the frame rate without really waiting,
 * while untilTrue() hands it the wall time that has passed, so that servers and files can answer.
 * press(), move() and release() run no frame themselves; tap(), drag() and type() do.
 */
#include "support/StageTest.h"

#include "Config.h"
#include "gui/button/DoubleTap.h"
#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/simulator/Finger.h"
#include "platform/simulator/Keys.h"
#include "platform/simulator/Pose.h"
#include "platform/simulator/TextFinder.h"
#include "support/awaitEvents.h"
#include "utils/Loop.h"
#include "utils/RenderUtils.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QImage>

#include <cmath>

namespace {
constexpr qint64 startOfTime = 1700000000000;
// Under sanitizers everything takes its time.
#ifdef __SANITIZE_ADDRESS__
constexpr double patience = 4;
#else
constexpr double patience = 1;
#endif
// A frame that takes longer was kept waiting by a busy machine, and so was the server: the app must not lose patience.
constexpr qint64 longestFrame = 50;

class Owner : public Object {};
}

StageTest::StageTest()
{
    // The order counts: the stage takes its size from the pose, and Loop and RenderUtils need the
    // stage.
    Clock::setManual(startOfTime);
    Pose usual;
    usual.take();
    Config::reset();
    m_stage = make<Stage>(usual.size);
    Loop::init(m_stage.get());
    RenderUtils::stageRef = m_stage.get();
    m_errors = make<Owner>();
    Application::onUncaughtError().add(
        bound(m_errors.get(), [this](UncaughtError& error) { onError(error.message, error.id); }));
}

StageTest::~StageTest()
{
    // The listener's owner goes first, as the listener uses this object; RenderUtils lets go of
    // the stage before it is released.
    m_errors.reset();
    RenderUtils::stageRef = nullptr;
    m_stage.reset();
    Object::freeEnded();
}

void StageTest::onError(const QString& message, int id)
{
    // Those with an id are the network's.
    if (!errorsExpected && id == 0)
        ADD_FAILURE() << "uncaught: " << message.toStdString();
}

void StageTest::pose(const QString& platform, double dotsPerInch, QSize size)
{
    Pose pose {.platform = platform, .density = dotsPerInch, .size = size};
    pose.take();
    Config::reset();
    m_stage->resize(pose.size);
}

void StageTest::frame(qint64 milliseconds)
{
    // The clock moves first, so that events and the tick see the new time.
    Clock::advance(milliseconds);
    QCoreApplication::processEvents();
    m_stage->tick();
}

void StageTest::frames(int count)
{
    for (int i = 0; i < count; ++i) {
        // The clock takes whole milliseconds, but at 60 frames a second one lasts 16.67. The sum
        // keeps the fraction and the difference of the floors is handed on: 16 for the first
        // frame, 17 for the second. Rounding each frame down alone would let the clock fall
        // behind.
        const double before = std::floor(m_time);
        m_time += 1000 / m_stage->frameRate();
        frame(qint64(std::floor(m_time) - before));
    }
}

void StageTest::seconds(double seconds)
{
    // Whole frames are run, so the end can be passed by a part of one.
    const qint64 end = Clock::now() + std::llround(seconds * 1000);
    while (Clock::now() < end)
        frames();
}

void StageTest::tap(const QString& text)
{
    const auto found = TextFinder(*m_stage).find(text);
    if (!found) {
        ADD_FAILURE() << "no \"" << text.toStdString() << "\" to tap on; seen: " << texts().join(" | ").toStdString();
        return;
    }
    tap(found->box.center().x(), found->box.center().y());
}

void StageTest::tap(double x, double y)
{
    // Keeps this tap from forming a double tap with the one before.
    DoubleTap::forget();
    press(x, y);
    frames(3);
    release(x, y);
    frames();
}

void StageTest::press(double x, double y, int finger) { Finger::press(*m_stage, {x, y}, finger); }

void StageTest::move(double x, double y, int finger) { Finger::move(*m_stage, {x, y}, finger); }

void StageTest::release(double x, double y, int finger) { Finger::release(*m_stage, {x, y}, finger); }

void StageTest::takeFingers() { Finger::take(*m_stage); }

void StageTest::drag(QPointF from, QPointF to, int milliseconds)
{
    // 200 ms at 60 frames a second are 12 steps, and the last lands exactly on the end point. A
    // drag shorter than a frame still gets one step.
    const int steps = std::max(1, int(milliseconds * m_stage->frameRate() / 1000));
    Finger::press(*m_stage, from);
    for (int i = 1; i <= steps; ++i) {
        frames();
        Finger::move(*m_stage, from + (to - from) * i / steps);
    }
    Finger::release(*m_stage, to);
    frames();
}

void StageTest::type(const QString& text)
{
    Keys::type(*m_stage, text);
    frames();
}

void StageTest::pressKey(const QString& name)
{
    EXPECT_TRUE(Keys::press(*m_stage, name)) << name.toStdString();
    frames();
}

bool StageTest::sees(const QString& text) { return TextFinder(*m_stage).find(text).has_value(); }

QPointF StageTest::centre(const QString& text)
{
    const auto found = TextFinder(*m_stage).find(text);
    return found ? found->box.center() : QPointF();
}

QStringList StageTest::texts()
{
    QStringList all;
    for (const TextFinder::Found& seen : TextFinder(*m_stage).texts())
        all += seen.text;
    return all;
}

void StageTest::shot(const QString& file)
{
    frames();
    EXPECT_TRUE(m_stage->image().save(file)) << file.toStdString();
}

bool StageTest::until(const QString& text, double seconds)
{
    return untilTrue([this, &text] { return sees(text); }, seconds);
}

bool StageTest::untilTrue(const std::function<bool()>& condition, double seconds)
{
    QElapsedTimer timer;
    timer.start();
    qint64 before = 0;
    qint64 waited = 0;
    // The condition comes first, so one that already holds costs no frame, and it is asked once
    // more after the last frame before the wait is given up.
    while (!condition()) {
        if (double(waited) > seconds * 1000 * patience)
            return false;
        awaitEvents(16);
        const qint64 now = timer.elapsed();
        // exchange() gives the previous reading and stores the new one. After a stall of 400 ms
        // only 50 count, for the app's clock and for the limit alike, so the real wait can be
        // longer than asked for.
        const qint64 passed = std::min(now - std::exchange(before, now), longestFrame);
        frame(passed);
        waited += passed;
    }
    return true;
}
