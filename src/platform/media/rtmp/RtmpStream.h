/*
 * Declares one stream that can publish or play over a shared RTMP link. The link reaches it
 * through the private overrides, and what concerns the owner leaves through the callbacks in
 * Events. A command can wait in m_wish for the stream's id, and the state for publishing is kept
 * apart from the state for playing.
 */
#pragma once

#include "platform/media/LiveSpeaker.h"
#include "platform/media/MicrophoneFeed.h"
#include "platform/media/PictureReceiver.h"
#include "platform/media/PictureSender.h"
#include "platform/media/rtmp/RtmpLink.h"

#include <QElapsedTimer>

// One live stream on a connection. But for its making it lives on the sound thread.
class RtmpStream : public RtmpLink::Stream, public std::enable_shared_from_this<RtmpStream> {
public:
    // The stream has to be owned by a shared_ptr before shared_from_this() is called, which throws
    // otherwise. So nothing in the constructor itself may call it.
    RtmpStream(std::shared_ptr<RtmpLink> link, std::shared_ptr<PictureFeed> pictures);

    struct Events {
        // Both handlers start empty, and calling an empty std::function throws
        // std::bad_function_call.
        std::function<void(const QString& code)> onStatus {};
        std::function<void(const QString& name, const QJsonArray& values)> onMessage {};
    };
    void open(const Events& events);
    void close();

    void publish(const QString& name);
    void play(const QString& name);
    void attachMicrophone(const std::shared_ptr<MicrophoneFeed>& microphone);
    void attachCamera(const std::shared_ptr<PictureFeed>& camera, const PictureEncoder::Order& order);
    void send(const QString& name, const QJsonArray& values);

private:
    void onOpened(quint32 id) override;
    void onMessage(const RtmpMessage& message) override;
    void takeData(const QJsonArray& values);

    void ask(const QJsonArray& command);
    void sendSound(const QByteArray& samples);
    void sendPicture(const PictureEncoder::Packet& packet);
    void sendMedia(RtmpMessage::Type type, const QByteArray& body);
    void lookForRoom();

    std::shared_ptr<RtmpLink> m_link;
    Events m_events {};
    quint32 m_id = 0;
    QJsonArray m_wish {}; // the command that waits for the id

    // Of who publishes
    QElapsedTimer m_clock {};
    std::shared_ptr<MicrophoneFeed> m_microphone {};
    std::unique_ptr<SpeechCodec> m_speech {};
    QByteArray m_samples {};
    std::shared_ptr<PictureSender> m_sender {};

    // Of who plays
    std::unique_ptr<LiveSpeaker> m_speaker {};
    std::shared_ptr<PictureReceiver> m_receiver;
};
