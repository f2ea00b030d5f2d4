#pragma once

#include "platform/Callback.h"

#include <QJsonArray>
#include <QString>

class Camera;
class LiveConnection;
class Microphone;
class PictureFeed;
class RtmpStream;

// One stream of a connection: it either sends what a microphone and a camera give, or plays what somebody else sends.
class LiveStream : public Object {
public:
    static constexpr const char* SIZE_CHANGED = "NetStream.Video.DimensionChange";

    explicit LiveStream(const std::shared_ptr<LiveConnection>& connection);
    ~LiveStream() override; // ends it

    void publish(const QString& name);
    void play(const QString& name);

    // For who publishes; null takes the old one off.
    void attachMicrophone(const std::shared_ptr<Microphone>& microphone);
    void attachCamera(const std::shared_ptr<Camera>& camera);
    // A message to all who play the stream.
    void send(const QString& name, const QJsonArray& values);

    // For who plays:
    Callback<QString, QJsonArray> onMessage {};
    const std::shared_ptr<PictureFeed>& pictures() const { return m_pictures; }

    Callback<QString> onStatus {}; // codes of the server, and the one above

protected:
    void construct() override;

private:
    void takeStatus(const QString& code) { onStatus(code); }
    void takeMessage(const QString& name, const QJsonArray& values) { onMessage(name, values); }

    std::shared_ptr<PictureFeed> m_pictures;
    std::shared_ptr<RtmpStream> m_stream;
    std::shared_ptr<Microphone> m_microphone {};
    std::shared_ptr<Camera> m_camera {};
};
