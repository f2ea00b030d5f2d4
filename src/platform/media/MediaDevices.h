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

// A picture as cameras and codecs pass it on: a brightness for each pixel, then two colours for each 2 x 2.
struct LivePicture {
    QSize size {}; // even numbers
    QByteArray planes {};

    int pixels() const { return size.width() * size.height(); }
    const uchar* plane(int index) const
    {
        const int start[] = {0, pixels(), pixels() + pixels() / 4};
        return reinterpret_cast<const uchar*>(planes.constData()) + start[index];
    }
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

    struct CameraOrder {
        int index = 0;
        QSize size {}; // what the camera gives is as large as that, or smaller
        int framesPerSecond = 15;
        int turn = 0; // what the receivers will do to make the pictures stand upright
    };
    using OnPicture = std::function<void(const LivePicture&)>;
    virtual std::unique_ptr<Input> camera(const CameraOrder& order, const OnPicture& onPicture) = 0;
};
