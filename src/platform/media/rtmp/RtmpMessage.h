/*
 * Defines the message that RtmpChunks cuts and rebuilds and RtmpLink sorts; the numbers in Type
 * are those on the wire.
 */
#pragma once

#include <QByteArray>

struct RtmpMessage {
    enum Type : quint8 {
        ChunkSize = 1,
        Abort = 2,
        Acknowledgement = 3,
        Event = 4,
        WindowSize = 5,
        PeerBandwidth = 6,
        Sound = 8,
        Picture = 9,
        NewerData = 15, // a byte before the rest
        NewerCommand = 17,
        Data = 18,
        Command = 20,
    };

    // A plain number, so a kind that Type does not name can still be held.
    quint8 type = Command;
    quint32 stream = 0;
    quint32 time = 0; // milliseconds
    QByteArray body {};
};
