/*
 * Gathers the microphone's samples on the sound thread and writes them as a wave file when the
 * recorder ends.
 */
#include "platform/simulator/SoundRecorder.h"

#include "platform/Files.h"
#include "platform/Microphone.h"
#include "platform/media/MediaThread.h"
#include "platform/media/MicrophoneFeed.h"
#include "platform/media/WaveFile.h"

SoundRecorder::SoundRecorder(QString path)
    : m_path(std::move(path))
    , m_microphone(make<Microphone>())
{
}

void SoundRecorder::construct()
{
    MediaThread::sound().run([feed = m_microphone->feed(), record = m_samples] {
        feed->attach(record.get(), [record](const QByteArray& samples) { *record += samples; });
    });
}

SoundRecorder::~SoundRecorder()
{
    // Samples and path are captured by value, so the task uses no member of the recorder that is
    // ending.
    MediaThread::sound().run([feed = m_microphone->feed(), record = m_samples, path = m_path] {
        feed->detach(record.get());
        Files::write(path, WaveFile {MicrophoneFeed::format, *record}.toFile());
    });
}
