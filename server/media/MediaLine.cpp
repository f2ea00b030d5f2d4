/*
 * Speaks RTMP with one app over a socket, by means of librtmp. The notifier wakes read, which does
 * the handshake the first time and later takes one chunk per call. Complete packets go through
 * take and reach the owner as media or commands by way of Events. Answers are put together with
 * Answer and leave through send, which may block the thread. After a good read the line rests as
 * long as Speed demands, then goOn picks between bytes already buffered and the socket.
 */
#include "media/MediaLine.h"

#include "Speed.h"

#include <librtmp/log.h>
#include <librtmp/rtmp.h>

#include <QTimer>

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <sys/time.h>

#include <algorithm>
#include <cstring>

namespace {
// Used twice in answerConnect, told to the app and set for our own sending; the two must agree or
// the app cuts the stream in the wrong places.
constexpr int chunkSize = 4096;
// Bytes for one whole answer. Single bytes are written without a look at the end, so an answer
// must stay below this.
constexpr int mostAnswer = 1024;
constexpr int window = 2'500'000;
constexpr int smallBuffer = 4096; // else the system holds seconds of a slow line

// RTMP_Close closes the socket as well, so the line owns the socket it was given.
void endLine(RTMP* rtmp)
{
    RTMP_Close(rtmp);
    RTMP_Free(rtmp);
}

template <class Value> void set(int socket, int level, int option, const Value& value)
{
    setsockopt(socket, level, option, &value, sizeof value);
}

// Each of these kinds has a chunk stream of its own. 2 is the one that RTMP keeps for control
// messages such as the chunk size.
int channelFor(int type)
{
    return type == RTMP_PACKET_TYPE_AUDIO ? 4
        : type == RTMP_PACKET_TYPE_VIDEO  ? 6
        : type == RTMP_PACKET_TYPE_INFO   ? 5
        : type == RTMP_PACKET_TYPE_INVOKE ? 3
                                          : 2;
}

// The library's writer, with room for all that is written here.
class Answer {
public:
    Answer& text(const char* text)
    {
        const AVal value = valueOf(text);
        m_at = AMF_EncodeString(m_at, m_end, &value);
        return *this;
    }
    Answer& number(double number)
    {
        m_at = AMF_EncodeNumber(m_at, m_end, number);
        return *this;
    }
    Answer& none()
    {
        *m_at++ = AMF_NULL;
        return *this;
    }
    // Writes an object with two entries, level and code. Level is the same for all answers, so
    // just the code tells the app what happened.
    Answer& status(const char* code)
    {
        *m_at++ = AMF_OBJECT;
        for (const auto& [name, text] : {std::pair("level", "status"), std::pair("code", code)}) {
            const AVal key = valueOf(name);
            const AVal value = valueOf(text);
            m_at = AMF_EncodeNamedString(m_at, m_end, &key, &value);
        }
        // An AMF object ends with an empty name, whose length takes two zero bytes, and the end
        // mark.
        for (const char byte : {0, 0, int(AMF_OBJECT_END)})
            *m_at++ = byte;
        return *this;
    }
    // Copies the bytes, so the result outlives the temporary Answer it comes from.
    QByteArray bytes() const { return {m_buffer, m_at - m_buffer}; }

private:
    static AVal valueOf(const char* text) { return {const_cast<char*>(text), int(std::strlen(text))}; }

    char m_buffer[mostAnswer] {};
    char* m_at = m_buffer;
    char* m_end = m_buffer + sizeof m_buffer;
};

// Highest byte first, as RTMP wants it: 4096 gives 0, 0, 16, 0.
QByteArray bigEndian(quint32 number)
{
    QByteArray bytes;
    for (int shift = 24; shift >= 0; shift -= 8)
        bytes += char(number >> shift);
    return bytes;
}
}

bool MediaPacket::isPicture() const { return type == RTMP_PACKET_TYPE_VIDEO; }

// The upper four bits of the first byte tell the kind of picture, and 1 is a key picture: 0x17 is
// one, 0x27 is not.
bool MediaPacket::isKeyPicture() const { return isPicture() && !body.isEmpty() && uchar(body[0]) >> 4 == 1; }

bool MediaPacket::isPictureHead() const
{
    // The lower four bits name the codec, 7 being H.264, and a second byte of 0 marks its
    // configuration. So 0x17 0x00 is a head, while 0x17 0x01 is a key picture with real content.
    return isKeyPicture() && body.size() > 1 && (body[0] & 0xF) == 7 && body[1] == 0;
}

MediaLine::MediaLine(int socket, const Events& events)
    : m_rtmp(RTMP_Alloc(), &endLine)
    , m_events(events)
    , m_notifier(socket, QSocketNotifier::Read)
{
    // The library expects reads and writes that wait. The two seconds below bound such a wait, so
    // a silent app cannot hold the thread for good.
    fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) & ~O_NONBLOCK);
    const timeval patience {2, 0};
    set(socket, SOL_SOCKET, SO_RCVTIMEO, patience);
    set(socket, SOL_SOCKET, SO_SNDTIMEO, patience);
    set(socket, IPPROTO_TCP, TCP_NODELAY, 1); // sound would leave in lumps
    if (Speed::get() > 0)
        set(socket, SOL_SOCKET, SO_RCVBUF, smallBuffer);
    RTMP_LogSetLevel(RTMP_LOGCRIT); // apps go without a word
    RTMP_Init(m_rtmp.get());
    // RTMP_Init resets the whole structure, so the socket must be put in after it.
    m_rtmp->m_sb.sb_socket = socket;
    QObject::connect(&m_notifier, &QSocketNotifier::activated, [this] { read(); });
}

MediaLine::~MediaLine() = default;

// One chunk at a time, or whoever always has more would silence all others.
void MediaLine::read()
{
    const int before = m_rtmp->m_nBytesIn;
    // The exchange gives false just once, so the first call does the handshake and all later ones
    // read packets.
    const bool isGood = std::exchange(m_greeted, true) ? readPacket() : RTMP_Serve(m_rtmp.get()) != 0;
    // Off during the pause, or bytes that wait in the socket would fire it again and again. After
    // a failure it stays off.
    m_notifier.setEnabled(false);
    if (!isGood)
        return m_events.onEnd();
    // Most of it goes on to who plays it, and takes its part of both ways.
    const int size = m_rtmp->m_nBytesIn - before;
    // Both ways are charged, and the slower one sets the pause: 30 and 50 milliseconds give 50.
    const int pause = std::max(Speed::pass(Speed::ToBank, size), Speed::pass(Speed::ToPhones, size));
    // With the notifier as context, the timer is dropped if the line is destroyed during the
    // pause.
    QTimer::singleShot(pause, &m_notifier, [this] { goOn(); });
}

// The library reads ahead, and nobody tells of what it has already.
void MediaLine::goOn()
{
    if (m_rtmp->m_sb.sb_size > 0)
        read();
    else
        m_notifier.setEnabled(true);
}

// One call reads one chunk. With chunks of 4096 bytes a picture of 10000 needs three calls, and
// just the last finds it ready. Until then the library keeps the parts itself, so freeing this
// packet loses nothing. False means that the line is closed, broken or timed out.
bool MediaLine::readPacket()
{
    RTMPPacket packet {};
    if (!RTMP_ReadPacket(m_rtmp.get(), &packet))
        return false;
    if (RTMPPacket_IsReady(&packet) && packet.m_nBodySize > 0)
        take(packet);
    RTMPPacket_Free(&packet);
    return true;
}

void MediaLine::take(const RTMPPacket& packet)
{
    const char* const body = packet.m_body;
    const int size = int(packet.m_nBodySize);
    switch (packet.m_packetType) {
    // The app's next chunks have this length, so it must be set before the next read.
    case RTMP_PACKET_TYPE_CHUNK_SIZE:
        if (size >= 4)
            m_rtmp->m_inChunkSize = int(AMF_DecodeInt32(body));
        return;
    case RTMP_PACKET_TYPE_AUDIO:
    case RTMP_PACKET_TYPE_VIDEO:
    case RTMP_PACKET_TYPE_INFO:
        // The body is copied, since readPacket frees the packet right after.
        return m_events.onMedia({.type = packet.m_packetType,
            .stream = packet.m_nInfoField2,
            .time = packet.m_nTimeStamp,
            .body = {body, size}});
    case RTMP_PACKET_TYPE_INVOKE:
        break;
    default:
        return;
    }
    AMFObject values;
    // A command that cannot be decoded is dropped, and the line goes on.
    if (AMF_Decode(&values, body, size, false) < 0)
        return;
    MediaCommand command {.stream = packet.m_nInfoField2};
    // The place decides: 0 is the name, 1 the number of the call. For "publish", 5, null, "room",
    // "live" the name is publish, the call 5 and the text room; "live" finds the text already
    // filled.
    for (int i = 0; i < values.o_num; ++i) {
        AMFObjectProperty* const value = AMF_GetProp(&values, nullptr, i);
        if (AMFProp_GetType(value) == AMF_STRING) {
            AVal text;
            AMFProp_GetString(value, &text);
            QString& target = i == 0 ? command.name : command.text;
            if (target.isEmpty())
                target = QString::fromUtf8(text.av_val, text.av_len);
        } else if (AMFProp_GetType(value) == AMF_NUMBER) {
            (i == 1 ? command.call : command.number) = AMFProp_GetNumber(value);
        }
    }
    AMF_Reset(&values);
    m_events.onCommand(command);
}

void MediaLine::send(const MediaPacket& packet)
{
    // The library writes heads into the bytes around what it sends.
    QByteArray buffer = QByteArray(RTMP_MAX_HEADER_SIZE, 0) + packet.body;
    RTMPPacket out {};
    // A full head each time, so no packet leans on the one before it in its channel.
    out.m_headerType = RTMP_PACKET_SIZE_LARGE;
    out.m_packetType = uint8_t(packet.type);
    out.m_hasAbsTimestamp = 1;
    out.m_nChannel = channelFor(packet.type);
    out.m_nTimeStamp = packet.time;
    out.m_nInfoField2 = packet.stream;
    out.m_nBodySize = uint32_t(packet.body.size());
    out.m_body = buffer.data() + RTMP_MAX_HEADER_SIZE;
    RTMP_SendPacket(m_rtmp.get(), &out, false);
}

void MediaLine::answerConnect(const MediaCommand& command)
{
    send({.type = RTMP_PACKET_TYPE_SERVER_BW, .body = bigEndian(window)});
    send({.type = RTMP_PACKET_TYPE_CLIENT_BW, .body = bigEndian(window) + char(2)});
    send({.type = RTMP_PACKET_TYPE_CHUNK_SIZE, .body = bigEndian(chunkSize)});
    // Only after the announcement has left, since that one still goes out in the old chunk size.
    m_rtmp->m_outChunkSize = chunkSize;
    send({.type = RTMP_PACKET_TYPE_INVOKE,
        .body = Answer().text("_result").number(command.call).none().status("NetConnection.Connect.Success").bytes()});
}

// Streams count from 1. 0 belongs to the connection itself, and MediaRelay::leave reads it as all
// streams.
void MediaLine::answerStream(const MediaCommand& command)
{
    send({.type = RTMP_PACKET_TYPE_INVOKE,
        .body = Answer().text("_result").number(command.call).none().number(++m_lastStream).bytes()});
}

// Carries call number 0, as it answers no call of the app.
void MediaLine::tell(int stream, const char* code)
{
    send({.type = RTMP_PACKET_TYPE_INVOKE,
        .stream = stream,
        .body = Answer().text("onStatus").number(0).none().status(code).bytes()});
}
