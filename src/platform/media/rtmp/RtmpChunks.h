#pragma once

#include "platform/media/rtmp/RtmpMessage.h"

#include <QByteArrayList>

#include <map>
#include <optional>

// Messages travel in pieces, so that a long one does not hold up the others.
class RtmpChunks {
public:
    static QByteArrayList cut(const RtmpMessage& message);
    static constexpr int sentChunkSize = 1024; // the peer must be told

    void add(const QByteArray& bytes) { m_bytes += bytes; }
    // The next whole message, if it has come.
    std::optional<RtmpMessage> next();
    void setChunkSize(quint32 size) { m_chunkSize = size; }
    void abort(quint32 channel) { m_channels[channel].message.body.clear(); }
    bool isDamaged() const { return m_damaged; }

private:
    struct Channel {
        RtmpMessage message {};
        quint32 size = 0;
        quint32 step = 0; // from the last message's time
        bool longTime = false;

        void takeHead(const uchar* head, int headSize);
    };
    enum Result { Unfinished, Read, Whole };
    Result readChunk(RtmpMessage& whole);

    QByteArray m_bytes {};
    std::map<quint32, Channel> m_channels {};
    quint32 m_chunkSize = 128;
    bool m_damaged = false;
};
