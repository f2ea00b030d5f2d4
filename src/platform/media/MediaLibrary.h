#pragma once

#include "platform/media/MediaDevices.h"

#include <optional>

// A sound file that is read piece by piece.
class SoundFile {
public:
    virtual ~SoundFile() = default;
    virtual QByteArray next() = 0; // empty at the end
};

// Speech at 16 kHz, in frames of 20 ms. One object speaks or hears one stream.
class SpeechCodec {
public:
    static constexpr SoundFormat format {.rate = 16'000};
    static constexpr int frameSize = 640; // bytes

    virtual ~SpeechCodec() = default;
    virtual QByteArray encode(const QByteArray& frames) = 0;
    virtual QByteArray decode(const QByteArray& packet) = 0; // empty when it is damaged
};

// Takes out of what a microphone hears what the loudspeaker plays; both come in frames of speech.
class EchoCanceller {
public:
    virtual ~EchoCanceller() = default;
    virtual QByteArray clean(const QByteArray& heard, const QByteArray& played) = 0;
};

// Pictures of one size, as they travel: a head that whoever joins must have, then units with their lengths.
class PictureEncoder {
public:
    struct Order {
        QSize size {};
        int framesPerSecond = 15;
        int quality = 95; // 0 to 100
        int keyPictureEvery = 75;
    };
    struct Packet {
        QByteArray head {}; // with key pictures only
        QByteArray units {};
    };

    virtual ~PictureEncoder() = default;
    virtual Packet encode(const LivePicture& picture) = 0;
};

class LivePictureDecoder {
public:
    virtual ~LivePictureDecoder() = default;
    virtual void setHead(const QByteArray& head) = 0;
    virtual std::optional<LivePicture> decode(const QByteArray& units) = 0;
};

// What needs libraries of some size. They lie in a module of their own, which is loaded with the first sound, picture
// or call; the module shares no code with the app but these interfaces.
class MediaLibrary {
public:
    // Null when the module is missing. Not for the app's thread: it takes a while.
    static MediaLibrary* load();

    virtual ~MediaLibrary() = default;
    virtual MediaDevices& devices() = 0;
    // MP3, AAC or WAV; null when there is no sound in it.
    virtual std::unique_ptr<SoundFile> open(const QByteArray& file, const SoundFormat& format) = 0;

    // Null when that is not possible.
    virtual std::unique_ptr<SpeechCodec> speech() = 0;
    virtual std::unique_ptr<EchoCanceller> echoCanceller() = 0;
    virtual std::unique_ptr<PictureEncoder> encoder(const PictureEncoder::Order& order) = 0;
    virtual std::unique_ptr<LivePictureDecoder> decoder() = 0;
    // In the wanted size, 32 bits a pixel without alpha. Up to 64 bytes after the last line are written as well.
    virtual void paint(const LivePicture& picture, QSize size, uchar* to, int bytesPerLine) = 0;
};
