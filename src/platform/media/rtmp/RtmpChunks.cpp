/*
 * Cuts messages into RTMP chunks and rebuilds received ones. next calls readChunk until a message
 * is whole or the bytes run out; a chunk leaves m_bytes only when all of it has come, so a partial
 * one is parsed again from its start. Each channel keeps its last head, from which later chunks
 * take what they leave out. Damage lasts: after it next gives nothing more.
 */
#include "platform/media/rtmp/RtmpChunks.h"

#include <QtEndian>

#include <algorithm>

namespace {
constexpr quint32 longTimeMark = 0xFFFFFF;
constexpr std::size_t mostChannels = 64;
constexpr quint32 longestMessage = 8 * 1024 * 1024;
// Indexed by the top two bits of a chunk. Eleven bytes are time 3, size 3, type 1 and stream 4;
// seven lack the stream, three have the time alone.
constexpr int headSizes[] = {11, 7, 3, 0}; // the less, the more of the last message's head serves again

void append(QByteArray& bytes, quint32 number, int size)
{
    for (int shift = (size - 1) * 8; shift >= 0; shift -= 8)
        bytes += char(number >> shift);
}

quint32 read(const uchar* from, int size)
{
    quint32 number = 0;
    for (int i = 0; i < size; ++i)
        number = number << 8 | from[i];
    return number;
}

// Separate channels let sound pass between the chunks of a picture. The numbers must stay from 2
// to 63 to fit the one-byte form.
int channelFor(quint8 type)
{
    switch (type) {
    case RtmpMessage::Sound:
        return 4;
    case RtmpMessage::Picture:
        return 6;
    case RtmpMessage::Command:
        return 3;
    case RtmpMessage::Data:
        return 5;
    default:
        return 2;
    }
}
}

QByteArrayList RtmpChunks::cut(const RtmpMessage& message)
{
    const int channel = channelFor(message.type);
    const bool longTime = message.time >= longTimeMark;
    QByteArray bytes(1, char(channel));
    append(bytes, std::min(message.time, longTimeMark), 3);
    append(bytes, quint32(message.body.size()), 3);
    bytes += char(message.type);
    // The stream's number is little-endian, unlike the others in the head.
    const quint32 stream = qToLittleEndian(message.stream);
    bytes.append(reinterpret_cast<const char*>(&stream), sizeof stream);
    QByteArrayList chunks;
    // The test for 0 gives an empty body its one chunk. A body of 2500 bytes gives 1024, 1024 and
    // 452, the later two behind a single byte of head, or five when the time is long.
    for (qsizetype at = 0; at == 0 || at < message.body.size(); at += sentChunkSize) {
        if (at > 0)
            bytes = QByteArray(1, char(0xC0 | channel));
        if (longTime)
            append(bytes, message.time, 4);
        chunks += bytes + message.body.mid(at, sentChunkSize);
    }
    return chunks;
}

std::optional<RtmpMessage> RtmpChunks::next()
{
    RtmpMessage whole;
    for (;;) {
        const Result result = m_damaged ? Unfinished : readChunk(whole);
        if (result == Unfinished)
            return std::nullopt;
        if (result == Whole)
            return whole;
    }
}

void RtmpChunks::Channel::takeHead(const uchar* head, int headSize)
{
    if (headSize >= 3) {
        step = read(head, 3);
        longTime = step == longTimeMark;
    }
    if (headSize >= 7) {
        size = read(head + 3, 3);
        message.type = head[6];
    }
    if (headSize == 11)
        message.stream = qFromLittleEndian<quint32>(head + 7);
}

RtmpChunks::Result RtmpChunks::readChunk(RtmpMessage& whole)
{
    const auto* const start = reinterpret_cast<const uchar*>(m_bytes.constData());
    const auto has = [this](qsizetype size) { return m_bytes.size() >= size; };
    if (!has(1))
        return Unfinished;
    const int format = start[0] >> 6;
    quint32 id = start[0] & 0x3F;
    // Low bits of 0 or 1 mean that one or two more bytes hold the number: 01 05 02 is channel 64 +
    // 5 + 512 = 581.
    const int idSize = id < 2 ? 2 + int(id) : 1;
    const int headSize = headSizes[format];
    if (!has(idSize + headSize))
        return Unfinished;
    if (id < 2)
        id = 64 + start[1] + (id == 1 ? start[2] * 256u : 0);

    // A short head needs an earlier one on its channel, and this must be asked before the lookup
    // below creates the channel.
    if ((format != 0 && !m_channels.contains(id)) || m_channels.size() > mostChannels) {
        m_damaged = true;
        return Unfinished;
    }
    // Written into the channel again when the rest of the chunk has come, which changes nothing.
    Channel& channel = m_channels[id];
    channel.takeHead(start + idSize, headSize);
    qsizetype at = idSize + headSize;
    // Remembered from the last head with a time, so chunks without a head carry these four bytes
    // too.
    if (channel.longTime) {
        if (!has(at + 4))
            return Unfinished;
        channel.step = read(start + at, 4);
        at += 4;
    }
    QByteArray& body = channel.message.body;
    // A new head may name a size below what is already collected; the min keeps the subtraction
    // from wrapping.
    const quint32 left = channel.size - std::min(channel.size, quint32(body.size()));
    const quint32 part = std::min(left, m_chunkSize);
    m_damaged = channel.size > longestMessage;
    if (m_damaged || !has(at + part))
        return Unfinished;

    // Only a message's first chunk moves the time, and only once it is all here, or parsing again
    // would add the step twice. A full head at 1000, a step of 20 and then a message without a
    // head give 1000, 1020 and 1040.
    if (body.isEmpty())
        channel.message.time = format == 0 ? channel.step : channel.message.time + channel.step;
    body.append(m_bytes.constData() + at, part);
    m_bytes.remove(0, at + part);
    if (part < left)
        return Read;
    whole = channel.message;
    // Only the body goes; the rest of the head stays for the next message on this channel.
    body.clear();
    return Whole;
}
