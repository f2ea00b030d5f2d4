/*
 * Passes commands to an RtmpStream on the sound thread. Each posted closure holds its own pointer
 * to the stream, so even the closing that the destructor posts finds it alive. Events come back
 * through MediaThread::tell to the take methods, which call the callbacks.
 */
#include "platform/LiveStream.h"

#include "platform/Camera.h"
#include "platform/LiveConnection.h"
#include "platform/Microphone.h"
#include "platform/media/MediaThread.h"
#include "platform/media/PictureFeed.h"
#include "platform/media/rtmp/RtmpStream.h"

// The feed has to be declared before the stream, since members are made in that order and the
// stream is given the feed.
LiveStream::LiveStream(const std::shared_ptr<LiveConnection>& connection)
    : m_pictures(MediaThread::pictures().make<PictureFeed>())
    , m_stream(MediaThread::sound().make<RtmpStream>(connection->link(), m_pictures))
{
}

LiveStream::~LiveStream()
{
    MediaThread::sound().run([stream = m_stream] { stream->close(); });
}

void LiveStream::construct()
{
    const RtmpStream::Events events {.onStatus = MediaThread::tell<&LiveStream::takeStatus>(this),
        .onMessage = MediaThread::tell<&LiveStream::takeMessage>(this)};
    MediaThread::sound().run([stream = m_stream, events] { stream->open(events); });
}

void LiveStream::publish(const QString& name)
{
    MediaThread::sound().run([stream = m_stream, name] { stream->publish(name); });
}

void LiveStream::play(const QString& name)
{
    MediaThread::sound().run([stream = m_stream, name] { stream->play(name); });
}

void LiveStream::attachMicrophone(const std::shared_ptr<Microphone>& microphone)
{
    // Held here so that the microphone lives while it is attached; only its feed goes to the other
    // thread.
    m_microphone = microphone;
    MediaThread::sound().run(
        [stream = m_stream, feed = microphone ? microphone->feed() : nullptr] { stream->attachMicrophone(feed); });
}

void LiveStream::attachCamera(const std::shared_ptr<Camera>& camera)
{
    m_camera = camera;
    // The camera's settings are copied here, so that the sound thread never touches the camera
    // itself. Without a camera the order keeps its defaults.
    PictureEncoder::Order order;
    if (camera)
        order = {camera->size(), camera->setting().framesPerSecond, camera->setting().quality,
            camera->setting().keyPictureEvery};
    MediaThread::sound().run([stream = m_stream, pictures = camera ? camera->pictures() : nullptr, order] {
        stream->attachCamera(pictures, order);
    });
}

void LiveStream::send(const QString& name, const QJsonArray& values)
{
    MediaThread::sound().run([stream = m_stream, name, values] { stream->send(name, values); });
}
