#pragma once

#include <QRect>
#include <QString>
#include <vector>

class Stage;

// What each frame costs the app's thread, in processor time: the events before it (input, network, answers), its run
// (timers, tweens, frame events) and its painting.
class FrameTimes {
public:
    // Leaves out what the simulator does for itself.
    class Pause {
    public:
        Pause();
        ~Pause();

    private:
        double m_start;
    };

    void tick(Stage& stage);
    // Of the frames since the last report: how many, how many were painted, and the most costly ones.
    QString report();

private:
    struct Frame {
        int number = 0;
        double events = 0;
        double run = 0;
        double painting = 0;
        QRect painted {};
        double sum() const { return events + run + painting; }
    };

    int m_frames = 0;
    int m_painted = 0;
    int m_long = 0;
    std::vector<Frame> m_worst {}; // the most costly one first
    double m_lastEnd = 0;
};
