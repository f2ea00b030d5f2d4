/*
 * Sends and receives one live stream over a shared RtmpLink. Microphone sound is cut into speech
 * packets; pictures are encoded on the picture thread and handed to the sound thread, where the
 * link is used. Both carry the time of m_clock, which publish starts. Incoming messages go to the
 * speaker, the picture receiver or the events. open comes first, and a publish or play that
 * precedes the stream's id waits in m_wish.
 */
#include "platform/media/rtmp/RtmpStream.h"

#include "platform/LiveStream.h"
#include "platform/media/MediaThread.h"
#include "platform/media/rtmp/Amf.h"

#include <QJsonObject>
#include <QtEndian>

namespace {
constexpr char speechMark = char(0xB6); // speech, with what its other bits always say
constexpr char speechKind = 11;
constexpr char pictureKind = 7;
constexpr char keyPicture = 0x10;
constexpr char otherPicture = 0x20;
constexpr int pictureHeadSize = 5; // kind, part, three bytes of delay
constexpr int framesInPacket = 2;
constexpr double liveOnly = -1000;

// The first byte joins frequency and kind: a key picture's head starts 17 00, its units 17 01, and
// another picture's units 27 01, each with three zero bytes after.
QByteArray pictureHead(bool isKey, bool isStart)
{
    return {QByteArray(1, char((isKey ? keyPicture : otherPicture) | pictureKind)) + QByteArray(1, isStart ? 0 : 1)
        + QByteArray(3, 0)};
}
}

RtmpStream::RtmpStream(std::shared_ptr<RtmpLink> link, std::shared_ptr<PictureFeed> pictures)
    : m_link(std::move(link))
    , m_receiver(MediaThread::pictures().make<PictureReceiver>(std::move(pictures)))
{
}

void RtmpStream::open(const Events& events)
{
    m_events = events;
    m_link->openStream(this);
}

void RtmpStream::close()
{
    // What could still send is detached before the stream leaves the link, and m_id is zeroed last
    // because closeStream needs it.
    attachMicrophone(nullptr);
    attachCamera(nullptr, {});
    m_speaker.reset();
    m_receiver.reset();
    m_link->closeStream(this, m_id);
    m_id = 0;
}

void RtmpStream::onOpened(quint32 id)
{
    m_id = id;
    if (!m_wish.isEmpty())
        ask(std::exchange(m_wish, {}));
}

// Only one command waits: a second one before the id comes replaces the first.
void RtmpStream::ask(const QJsonArray& command)
{
    if (m_id == 0)
        m_wish = command;
    else
        m_link->command(m_id, command);
}

void RtmpStream::publish(const QString& name)
{
    // Starts even while the command waits for the id. Without a running clock sendMedia drops
    // everything.
    m_clock.start();
    ask({"publish", 0, QJsonValue(), name, "live"});
}

void RtmpStream::play(const QString& name)
{
    // Holds a copy of the handler instead of this, so the call does not depend on the stream's
    // life.
    m_receiver->onSize = [onStatus = m_events.onStatus] { onStatus(LiveStream::SIZE_CHANGED); };
    m_speaker = std::make_unique<LiveSpeaker>();
    ask({"play", 0, QJsonValue(), name, liveOnly});
}

void RtmpStream::attachMicrophone(const std::shared_ptr<MicrophoneFeed>& microphone)
{
    if (m_microphone)
        m_microphone->detach(this);
    m_microphone = microphone;
    // Samples left from the old microphone must not be joined to those of the new one.
    m_samples.clear();
    MediaLibrary* const library = microphone ? MediaLibrary::load() : nullptr;
    if (!library)
        return;
    if (!m_speech)
        m_speech = library->speech();
    microphone->attach(this, [this](const QByteArray& samples) { sendSound(samples); });
}

void RtmpStream::attachCamera(const std::shared_ptr<PictureFeed>& camera, const PictureEncoder::Order& order)
{
    // m_sender is empty at once, so packets still on their way fail the check below, while the
    // lambda keeps the sender alive until it has stopped on its own thread.
    if (m_sender)
        MediaThread::pictures().run([sender = std::exchange(m_sender, nullptr)] { sender->stop(); });
    if (!camera)
        return;
    m_sender = MediaThread::pictures().make<PictureSender>(camera, order);
    // From its thread to this one, as long as its camera is the one that is sent.
    const auto tellStream = [weak = weak_from_this(), sender = m_sender.get()](const auto& tell) {
        // The weak pointer lets the stream go while calls wait. The raw sender is only compared,
        // never followed.
        MediaThread::sound().run([weak, sender, tell] {
            const auto self = weak.lock();
            if (self && self->m_sender.get() == sender)
                tell(*self);
        });
    };
    const PictureSender::Events events {
        .onPicture =
            [tellStream](const PictureEncoder::Packet& packet) {
                tellStream([packet](RtmpStream& self) { self.sendPicture(packet); });
            },
        // The microphone may be silent: nothing else would look.
        .onLeftOut = [tellStream] { tellStream([](RtmpStream& self) { self.lookForRoom(); }); },
    };
    MediaThread::pictures().run([sender = m_sender, events] { sender->start(events); });
}

void RtmpStream::sendSound(const QByteArray& samples)
{
    constexpr int packetSize = framesInPacket * SpeechCodec::frameSize;
    m_samples += samples;
    // Whole packets of two frames go out; the remainder waits for the next samples. Two and a half
    // packets send two and keep half.
    for (; m_samples.size() >= packetSize; m_samples.remove(0, packetSize))
        sendMedia(RtmpMessage::Sound, speechMark + m_speech->encode(m_samples.first(packetSize)));
}

void RtmpStream::sendPicture(const PictureEncoder::Packet& packet)
{
    const bool isKey = !packet.head.isEmpty();
    // The decoder's head goes as a message of its own before every key picture, so that a viewer
    // who joins late can begin there.
    if (isKey)
        sendMedia(RtmpMessage::Picture, pictureHead(true, true) + packet.head);
    sendMedia(RtmpMessage::Picture, pictureHead(isKey, false) + packet.units);
}

void RtmpStream::sendMedia(RtmpMessage::Type type, const QByteArray& body)
{
    // Dropped, not kept, while the stream has no id or publish was not called.
    if (m_id == 0 || !m_clock.isValid())
        return;
    m_link->send({.type = type, .stream = m_id, .time = quint32(m_clock.elapsed()), .body = body});
    // Sound and data also give waiting pictures their chance to leave.
    lookForRoom();
}

void RtmpStream::lookForRoom()
{
    // Late means that chunks still wait or the line has no room for more.
    if (m_sender)
        m_sender->isLate = !m_link->sendPictures();
}

void RtmpStream::send(const QString& name, const QJsonArray& values)
{
    QJsonArray all = values;
    // The name goes in front, where takeData looks for it on the other side.
    all.prepend(name);
    sendMedia(RtmpMessage::Data, Amf::write(all));
}

void RtmpStream::onMessage(const RtmpMessage& message)
{
    const QByteArray& body = message.body;
    switch (message.type) {
    case RtmpMessage::Sound:
        // The upper half of the byte is the kind: 0xB6 gives 11. Without uchar the byte could be
        // negative and never match.
        if (m_speaker && !body.isEmpty() && uchar(body[0]) >> 4 == speechKind)
            m_speaker->hear(body.mid(1));
        return;
    case RtmpMessage::Picture:
        // More than the five bytes of head, so the receiver gets at least one byte.
        if (body.size() > pictureHeadSize && (body[0] & 0x0F) == pictureKind)
            m_receiver->take(
                {.isHead = body[1] == 0, .isKey = (body[0] & 0xF0) == keyPicture, .bytes = body.mid(pictureHeadSize)});
        return;
    case RtmpMessage::Data:
        return takeData(Amf::read(body));
    case RtmpMessage::NewerData:
        return takeData(Amf::read(body.mid(1)));
    default:
        break;
    }
    // All other kinds are read as commands, of which only onStatus with a code is passed on.
    const QJsonArray values = Amf::read(message.type == RtmpMessage::NewerCommand ? body.mid(1) : body);
    const QString code = values.at(3).toObject()["code"].toString();
    if (values.at(0).toString() == QLatin1String("onStatus") && !code.isEmpty())
        m_events.onStatus(code);
}

void RtmpStream::takeData(const QJsonArray& values)
{
    QJsonArray rest = values;
    const QString name = rest.isEmpty() ? QString() : rest.takeAt(0).toString();
    // Data without a name, which includes an empty or damaged body, is dropped.
    if (!name.isEmpty())
        m_events.onMessage(name, rest);
}
