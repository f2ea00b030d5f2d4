/*
 * Measures the app thread's processor time around the run and the painting of a frame, and counts
 * what passed since the last tick as events. Work inside a Pause is subtracted, and report()
 * prints the totals and begins a new count.
 */
#include "platform/simulator/FrameTimes.h"

#include "platform/Stage.h"

#include <algorithm>
#include <ctime>

namespace {
constexpr double longFrame = 16; // milliseconds
constexpr std::size_t mostShown = 5;

double paused = 0;

// Processor time of the calling thread alone: waiting and sleeping don't add to it.
double threadMilliseconds()
{
    timespec time {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

double appMilliseconds() { return threadMilliseconds() - paused; }
}

FrameTimes::Pause::Pause()
    : m_start(threadMilliseconds())
{
}

FrameTimes::Pause::~Pause() { paused += threadMilliseconds() - m_start; }

void FrameTimes::tick(Stage& stage)
{
    const double start = appMilliseconds();
    stage.runFrame();
    const double ran = appMilliseconds();
    stage.paintFrame();
    const double end = appMilliseconds();
    // For the first frame m_lastEnd is 0, so its events hold all the thread's time until then,
    // less the pauses.
    const Frame frame {.number = m_frames++,
        .events = start - m_lastEnd,
        .run = ran - start,
        .painting = end - ran,
        .painted = stage.painted().boundingRect()};
    m_lastEnd = end;
    m_painted += !frame.painted.isEmpty();
    m_long += frame.sum() > longFrame;
    // The largest sum stays in front: a new 20 goes into 30, 20, 10 behind the older 20, and a
    // sixth entry drops off the end.
    m_worst.insert(std::ranges::upper_bound(m_worst, frame.sum(), std::greater(), &Frame::sum), frame);
    if (m_worst.size() > mostShown)
        m_worst.pop_back();
}

QString FrameTimes::report()
{
    QString text
        = QString::asprintf("%d frames, %d painted, %d longer than %.0f ms\n", m_frames, m_painted, m_long, longFrame);
    for (const Frame& frame : m_worst)
        text += QString::asprintf("  frame %d: %.1f ms (events %.1f, run %.1f, painting %.1f), "
                                  "painted %dx%d at %d,%d\n",
            frame.number, frame.sum(), frame.events, frame.run, frame.painting, frame.painted.width(),
            frame.painted.height(), frame.painted.x(), frame.painted.y());
    // m_lastEnd stays as it is, so the next frame's events still begin where the last tick ended.
    m_frames = m_painted = m_long = 0;
    m_worst.clear();
    return text;
}
