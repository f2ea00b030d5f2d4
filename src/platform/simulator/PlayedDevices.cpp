/*
 * Makes sound and pictures without hardware, at the pace of real time. Each device owns a Beat,
 * whose timer reports the milliseconds that have really passed; the device then reads, or makes,
 * as much as belongs to that time. Late timers therefore change the size of a portion, not the
 * speed as a whole. The timers need a running event loop.
 */
#include "platform/simulator/PlayedDevices.h"

#include <QElapsedTimer>
#include <QIODevice>
#include <QImage>
#include <QPainter>
#include <QTimer>

#include <cmath>
#include <numbers>

namespace {
constexpr int beat = 20; // milliseconds
constexpr double toneHertz = 440;
constexpr double toneVolume = 0.3;
constexpr int cameras = 2;
constexpr uchar cameraGround = 60;
// First index the camera, second the colour plane: planes 1 and 2 of the picture are filled with
// these.
constexpr uchar tints[cameras][2] = {{140, 90}, {100, 160}}; // of the back, of the front

// Calls in real time, and says how much of it has passed.
class Beat {
public:
    // The callback holds this object's address, so a Beat has to stay where it was made.
    Beat(int milliseconds, const std::function<void(qint64 passed)>& work)
    {
        m_timer.setTimerType(Qt::PreciseTimer);
        QObject::connect(&m_timer, &QTimer::timeout, &m_timer, [this, work] {
            const qint64 now = m_clock.elapsed();
            // Ticks at 20 and 43 milliseconds report 20 and 23, so a delay is made up for and
            // nothing is counted twice.
            work(now - std::exchange(m_told, now));
        });
        m_timer.start(milliseconds);
        m_clock.start();
    }
    void setPaused(bool paused)
    {
        paused ? m_timer.stop() : m_timer.start();
        // Both go back to zero, so that the time spent paused is not reported as passed.
        m_clock.restart();
        m_told = 0;
    }

private:
    QTimer m_timer {};
    QElapsedTimer m_clock {};
    qint64 m_told = 0;
};

class SilentOutput : public MediaDevices::Output {
public:
    // Reads from the source and throws the bytes away, so that whoever fills it sees it emptied as
    // by a real loudspeaker. Samples have 2 bytes: 20 milliseconds at a rate of 48000 with 2
    // channels are 960 * 2 * 2 = 3840 bytes.
    SilentOutput(const SoundFormat& format, QIODevice* source)
        : m_beat(
            beat, [format, source](qint64 passed) { source->read(passed * format.rate / 1000 * format.channels * 2); })
    {
    }
    void setVolume(double) override {}
    void setPaused(bool paused) override { m_beat.setPaused(paused); }
    int delay() const override { return 0; }

private:
    Beat m_beat;
};

class TonePlayer : public MediaDevices::Input {
public:
    TonePlayer(const SoundFormat& format, const MediaDevices::OnSamples& onSamples)
        : m_beat(beat, [this, format, onSamples](qint64 passed) { onSamples(tone(format, passed)); })
    {
    }

private:
    QByteArray tone(const SoundFormat& format, qint64 milliseconds)
    {
        // 20 milliseconds at a rate of 44100 make 882 samples for each channel.
        const qint64 count = milliseconds * format.rate / 1000;
        QByteArray bytes(count * format.channels * 2, Qt::Uninitialized);
        auto* sample = reinterpret_cast<qint16*>(bytes.data());
        // m_sample runs on from one portion to the next; starting from 0 each time would break the
        // wave at every beat.
        for (qint64 i = 0; i < count; ++i, ++m_sample) {
            const double seconds = double(m_sample) / format.rate;
            // Half a second of tone, then half a second of silence. The peak is 0.3 * 32767, about
            // 9830, well within 16 bits.
            const double pulse = std::fmod(seconds, 1) < 0.5 ? toneVolume * 32767 : 0;
            const double height = pulse * std::sin(2 * std::numbers::pi * toneHertz * seconds);
            for (int channel = 0; channel < format.channels; ++channel)
                *sample++ = qint16(height);
        }
        return bytes;
    }

    qint64 m_sample = 0;
    // Declared last, so it is destroyed first and its callback can't meet members that are already
    // gone. The same holds for MovingPicture below.
    Beat m_beat;
};

class MovingPicture : public MediaDevices::Input {
public:
    MovingPicture(const MediaDevices::CameraOrder& order, const MediaDevices::OnPicture& onPicture)
        : m_order(order)
        , m_beat(1000 / std::max(1, order.framesPerSecond), [this, onPicture](qint64 passed) {
            // Moves on by the time passed, not by the picture, so the circle keeps its speed at
            // any rate.
            m_time += double(passed) / 1000;
            onPicture(paint());
        })
    {
    }

private:
    LivePicture paint() const
    {
        LivePicture picture(m_order.size);
        const QSize size = picture.size();
        // Further indexes start over: 2 is the back camera again.
        const int camera = m_order.index % cameras;
        for (const auto& [plane, value] : {std::pair(0, cameraGround), {1, tints[camera][0]}, {2, tints[camera][1]}})
            std::fill_n(picture.plane(plane), picture.bytesPerLine(plane) * picture.lines(plane), value);
        // Wraps the memory of plane 0 without a copy, so what is painted lands in the picture
        // itself. The line length is passed along because lines may be wider than the picture.
        QImage light(picture.plane(0), size.width(), size.height(), picture.bytesPerLine(0), QImage::Format_Grayscale8);
        QPainter painter(&light);
        // Such a camera lies on its side in the phone.
        QSize upright = size;
        if (m_order.turn != 0) {
            // With a turn of 90, a picture of 640 x 480 is painted as 480 x 640. The origin goes
            // to the middle, is rotated there, and then moves back by half of the upright size; in
            // another order the drawing would miss the picture.
            upright.transpose();
            painter.translate(size.width() / 2.0, size.height() / 2.0);
            painter.rotate(-m_order.turn);
            painter.translate(-upright.width() / 2.0, -upright.height() / 2.0);
        }
        paintUpright(painter, upright);
        return picture;
    }

    void paintUpright(QPainter& painter, QSize size) const
    {
        const double radius = std::min(size.width(), size.height()) / 6.0;
        // The middle stays between 0.2 and 0.8 of each side and the radius is a sixth of the
        // shorter one, so the circle never leaves the picture. At 480 x 640 the radius is 80 and
        // the middle lies between 96 and 384 across.
        const QPointF middle(
            size.width() * (0.5 + 0.3 * std::cos(m_time * 2)), size.height() * (0.5 + 0.3 * std::sin(m_time * 3)));
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setBrush(QColor(130, 130, 130));
        painter.setPen(Qt::NoPen);
        painter.drawEllipse(middle, radius, radius);
        QFont font = painter.font();
        // A width of 480 gives letters of 40 pixels; the lower limit keeps the size valid for tiny
        // pictures.
        font.setPixelSize(std::max(8, size.width() / 12));
        painter.setFont(font);
        painter.setPen(Qt::white);
        painter.drawText(
            QRect({}, size), Qt::AlignCenter, m_order.index % cameras == 0 ? "Back camera" : "Front camera");
    }

    MediaDevices::CameraOrder m_order;
    double m_time = 0;
    Beat m_beat;
};
}

void PlayedDevices::provide(bool onlyThese)
{
    // Made once and never deleted, so that MediaDevices can go on using it until the program ends.
    static auto* devices = new PlayedDevices;
    MediaDevices::provide(devices, onlyThese);
}

std::unique_ptr<MediaDevices::Output> PlayedDevices::output(const SoundFormat& format, QIODevice* source)
{
    return std::make_unique<SilentOutput>(format, source);
}

std::unique_ptr<MediaDevices::Input> PlayedDevices::microphone(const SoundFormat& format, const OnSamples& onSamples)
{
    return std::make_unique<TonePlayer>(format, onSamples);
}

// The colons are needed: inside the class the bare name means this method, not the constant.
int PlayedDevices::cameras() { return ::cameras; }

std::unique_ptr<MediaDevices::Input> PlayedDevices::camera(const CameraOrder& order, const OnPicture& onPicture)
{
    return std::make_unique<MovingPicture>(order, onPicture);
}
