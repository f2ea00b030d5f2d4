/*
 * Declares the decoder behind MediaLibrary::open(). FFmpeg's types are only named here, so that
 * its headers stay in the .cpp.
 */
#pragma once

#include "platform/media/MediaLibrary.h"

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVIOContext;
struct AVPacket;
struct SwrContext;

// Anybody may have written the file.
class FileDecoder : public SoundFile {
public:
    FileDecoder(const QByteArray& file, const SoundFormat& format);
    ~FileDecoder() override;
    FileDecoder(const FileDecoder&) = delete;
    FileDecoder& operator=(const FileDecoder&) = delete;

    // Check this before next(): after a failed opening there may be no codec to read from.
    bool isGood() const { return m_good; }
    QByteArray next() override;

private:
    bool open();
    bool openTrack();
    bool readFrame();
    QByteArray samples(const AVFrame* frame);

    // Held for the decoder's whole life, because FFmpeg reads from it piece by piece during
    // next().
    const QByteArray m_file;
    const SoundFormat m_format;
    qint64 m_position = 0;
    // Index of the chosen stream in the container; negative when no sound was found.
    int m_track = -1;
    bool m_good = false;
    bool m_fed = false; // the decoder has got the whole file

    AVIOContext* m_io = nullptr;
    AVFormatContext* m_container = nullptr;
    AVCodecContext* m_codec = nullptr;
    SwrContext* m_resampler;
    AVPacket* m_packet;
    AVFrame* m_frame;
    AVFrame* m_converted;
};
