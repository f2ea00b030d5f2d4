/*
 * Connects the program to the default loudspeaker, the default microphone and the cameras through
 * Qt Multimedia. The sound devices start in their constructors, and openIfGood() then keeps or
 * discards them by their error state. The output pulls from the QIODevice it is given, while the
 * microphone pushes samples to a callback as they arrive.
 */
#include "platform/media/module/QtDevices.h"

#include "platform/media/module/QtCamera.h"

#include <QAudioDevice>
#include <QAudioSink>
#include <QAudioSource>
#include <QMediaDevices>

namespace {
constexpr int outputBufferMilliseconds = 100;

QAudioFormat formatOf(const SoundFormat& format)
{
    QAudioFormat result;
    result.setSampleRate(format.rate);
    result.setChannelCount(format.channels);
    result.setSampleFormat(QAudioFormat::Int16);
    return result;
}

class QtOutput : public MediaDevices::Output {
public:
    QtOutput(const QAudioDevice& device, const SoundFormat& format, QIODevice* source)
        : m_sink(device, formatOf(format))
    {
        // Must come before start() to take effect. 88200 bytes a second give a buffer of 8820
        // bytes.
        m_sink.setBufferSize(format.bytesPerSecond() * outputBufferMilliseconds / 1000);
        m_sink.start(source);
    }

    bool isGood() const { return m_sink.error() == QAudio::NoError; }
    void setVolume(double volume) override { m_sink.setVolume(volume); }
    void setPaused(bool paused) override { paused ? m_sink.suspend() : m_sink.resume(); }
    // The time a full buffer takes to play, so the most that can wait in it. Qt counts in
    // microseconds: 100000 become 100 milliseconds.
    int delay() const override { return int(m_sink.format().durationForBytes(int(m_sink.bufferSize())) / 1000); }

private:
    QAudioSink m_sink;
};

class QtMicrophone : public MediaDevices::Input {
public:
    QtMicrophone(const QAudioDevice& device, const SoundFormat& format, const MediaDevices::OnSamples& onSamples)
        : m_source(device, formatOf(format))
    {
        // The returned device belongs to m_source and is null if the start failed.
        QIODevice* const samples = m_source.start();
        if (samples)
            QObject::connect(
                samples, &QIODevice::readyRead, &m_source, [samples, onSamples] { onSamples(samples->readAll()); });
    }

    bool isGood() const { return m_source.error() == QAudio::NoError; }

private:
    QAudioSource m_source;
};

// Device must start in its constructor, because isGood() is asked straight after it. A device that
// failed is destroyed here and the caller gets null.
template <class Base, class Device, class... Args> std::unique_ptr<Base> openIfGood(const Args&... args)
{
    auto device = std::make_unique<Device>(args...);
    return device->isGood() ? std::move(device) : nullptr;
}
}

std::unique_ptr<MediaDevices::Output> QtDevices::output(const SoundFormat& format, QIODevice* source)
{
    // Looked up at each call, so a changed default counts from the next output on; one already
    // open stays with its device.
    const QAudioDevice device = QMediaDevices::defaultAudioOutput();
    return device.isNull() ? nullptr : openIfGood<Output, QtOutput>(device, format, source);
}

std::unique_ptr<MediaDevices::Input> QtDevices::microphone(const SoundFormat& format, const OnSamples& onSamples)
{
    const QAudioDevice device = QMediaDevices::defaultAudioInput();
    return device.isNull() ? nullptr : openIfGood<Input, QtMicrophone>(device, format, onSamples);
}

int QtDevices::cameras() { return int(QMediaDevices::videoInputs().size()); }

std::unique_ptr<MediaDevices::Input> QtDevices::camera(const CameraOrder& order, const OnPicture& onPicture)
{
    return QtCamera::open(order, onPicture);
}
