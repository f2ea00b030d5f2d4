#pragma once

#include <QByteArray>
#include <QSize>

#include <functional>
#include <memory>

class QIODevice;

// 16-bit samples, as sound devices take and give them.
struct SoundFormat {
    int rate = 16000;
    int channels = 1;

    int bytesPerSecond() const { return rate * channels * int(sizeof(qint16)); }
};

// A picture as cameras and codecs pass it on: a brightness for each pixel, then two colours for each 2 x 2. What works
// on it may read and write a little past the end of a line.
class LivePicture {
public:
    LivePicture() = default;
    explicit LivePicture(QSize size) // the numbers are made even
        : m_size(size.width() & ~1, size.height() & ~1)
        , m_bytes(start(3) + spare, Qt::Uninitialized)
    {
    }

    const QSize& size() const { return m_size; }
    const uchar* plane(int index) const { return reinterpret_cast<const uchar*>(m_bytes.constData()) + start(index); }
    uchar* plane(int index) { return reinterpret_cast<uchar*>(m_bytes.data()) + start(index); }
    int bytesPerLine(int index) const { return index == 0 ? lightLine() : lightLine() / 2; }
    int lines(int index) const { return index == 0 ? m_size.height() : m_size.height() / 2; }

private:
    static constexpr int spare = 64;

    int lightLine() const { return (m_size.width() + spare - 1) / spare * spare; }
    qsizetype start(int index) const
    {
        const qsizetype light = qsizetype(lightLine()) * m_size.height();
        return index == 0 ? 0 : light + (index - 1) * light / 4;
    }

    QSize m_size {};
    QByteArray m_bytes {};
};

// The loudspeaker, microphone and cameras of the device. Each is made, used and freed on one thread with an event loop,
// which is not the app's, and is null where the device has no such thing.
class MediaDevices {
public:
    // The device's own; what it lacks is played by the stand-in.
    static MediaDevices& all();
    // Before anything is opened. `onlyThese` leaves the device's own alone, for tests and where nobody listens.
    static void provide(MediaDevices* standIn, bool onlyThese);

    virtual ~MediaDevices() = default;

    class Output {
    public:
        virtual ~Output() = default;
        virtual void setVolume(double volume) = 0; // 0 to 1
        virtual void setPaused(bool paused) = 0;
        virtual int delay() const = 0; // milliseconds from reading to hearing
    };
    // Reads from the source what it plays.
    virtual std::unique_ptr<Output> output(const SoundFormat& format, QIODevice* source) = 0;

    class Input {
    public:
        virtual ~Input() = default;
    };
    using OnSamples = std::function<void(const QByteArray&)>;
    virtual std::unique_ptr<Input> microphone(const SoundFormat& format, const OnSamples& onSamples) = 0;

    virtual int cameras() { return 0; } // how many there are
    struct CameraOrder {
        int index = 0;
        QSize size {}; // what the camera gives is as large as that, or smaller
        int framesPerSecond = 15;
        int turn = 0; // what the receivers will do to make the pictures stand upright
    };
    using OnPicture = std::function<void(const LivePicture&)>;
    virtual std::unique_ptr<Input> camera(const CameraOrder& order, const OnPicture& onPicture) = 0;
};
