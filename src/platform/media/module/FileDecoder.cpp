/*
 * Decodes the sound track of a file in memory into 16 bit samples of the wanted rate and channels,
 * using FFmpeg. The constructor opens the container through callbacks that read m_file, then picks
 * a track and its codec. Each next() pulls packets until a frame comes out, converts it and
 * returns the samples; an empty result means the end.
 */
#include "platform/media/module/FileDecoder.h"

#include <algorithm>
#include <cstring>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
}

namespace {
constexpr int bufferSize = 16 * 1024;
constexpr const char* containers = "mov,mp4,m4a,3gp,3g2,mj2,mp3,aac,wav";
constexpr int mostTracks = 8; // a film has a handful
constexpr int lowestRate = 4000; // each sample of a lower one would become hundreds
}

FileDecoder::FileDecoder(const QByteArray& file, const SoundFormat& format)
    : m_file(file)
    , m_format(format)
    , m_resampler(swr_alloc())
    , m_packet(av_packet_alloc())
    , m_frame(av_frame_alloc())
    , m_converted(av_frame_alloc())
{
    // This level holds for the whole process, not just for this decoder.
    av_log_set_level(AV_LOG_QUIET);
    m_good = open() && openTrack();
}

FileDecoder::~FileDecoder()
{
    av_frame_free(&m_converted);
    av_frame_free(&m_frame);
    av_packet_free(&m_packet);
    swr_free(&m_resampler);
    avcodec_free_context(&m_codec);
    // A container that failed to open has already been freed and set to null, which this accepts.
    // It leaves m_io alone because the context was supplied from here.
    avformat_close_input(&m_container);
    // The buffer is freed through the context, as FFmpeg may have replaced the one first given,
    // and avio_context_free() does not free it.
    if (m_io)
        av_freep(&m_io->buffer);
    avio_context_free(&m_io);
}

bool FileDecoder::open()
{
    const auto read = [](void* self, uint8_t* to, int most) {
        auto& decoder = *static_cast<FileDecoder*>(self);
        const int count = int(std::min<qint64>(most, decoder.m_file.size() - decoder.m_position));
        if (count <= 0)
            return AVERROR_EOF;
        std::memcpy(to, decoder.m_file.constData() + decoder.m_position, std::size_t(count));
        decoder.m_position += count;
        return count;
    };
    const auto seek = [](void* self, int64_t offset, int from) -> int64_t {
        auto& decoder = *static_cast<FileDecoder*>(self);
        const qint64 size = decoder.m_file.size();
        // This asks only for the size and must not move the position.
        if (from & AVSEEK_SIZE)
            return size;
        const qint64 start = from == SEEK_CUR ? decoder.m_position : from == SEEK_END ? size : 0;
        // Compared without adding first, so no offset can overflow. With a size of 100 and a start
        // of 10, offsets from -10 to 90 pass, which keeps m_position within the file.
        if (offset < -start || offset > size - start)
            return AVERROR(EINVAL);
        return decoder.m_position = start + offset;
    };
    m_io = avio_alloc_context(static_cast<uint8_t*>(av_malloc(bufferSize)), bufferSize, 0, this, read, nullptr, seek);
    m_container = avformat_alloc_context();
    m_container->pb = m_io;
    m_container->max_streams = mostTracks;
    // A file may name others, which must not be opened.
    av_opt_set(m_container, "format_whitelist", containers, 0);
    av_opt_set(m_container, "protocol_whitelist", "none", 0);
    return avformat_open_input(&m_container, nullptr, nullptr, nullptr) == 0
        && avformat_find_stream_info(m_container, nullptr) >= 0;
}

bool FileDecoder::openTrack()
{
    const AVCodec* codec = nullptr;
    m_track = av_find_best_stream(m_container, AVMEDIA_TYPE_AUDIO, -1, -1, &codec, 0);
    if (m_track < 0 || !codec)
        return false;
    m_codec = avcodec_alloc_context3(codec);
    return avcodec_parameters_to_context(m_codec, m_container->streams[m_track]->codecpar) >= 0
        && avcodec_open2(m_codec, codec, nullptr) == 0;
}

bool FileDecoder::readFrame()
{
    for (;;) {
        const int result = avcodec_receive_frame(m_codec, m_frame);
        if (result == 0)
            return true;
        // EAGAIN means that the decoder wants another packet. Any other failure, or EAGAIN after
        // the whole file was fed, ends the sound.
        if (result != AVERROR(EAGAIN) || m_fed)
            return false;
        m_fed = av_read_frame(m_container, m_packet) < 0;
        // The null packet at the end makes the decoder hand out the frames it still holds. Packets
        // of other tracks are skipped.
        if (m_fed || m_packet->stream_index == m_track)
            avcodec_send_packet(m_codec, m_fed ? nullptr : m_packet); // a damaged piece is left out
        av_packet_unref(m_packet);
    }
}

QByteArray FileDecoder::next()
{
    while (readFrame()) {
        const QByteArray piece = samples(m_frame);
        av_frame_unref(m_frame);
        // A frame that gave nothing is passed over, since the caller would take an empty piece for
        // the end.
        if (!piece.isEmpty())
            return piece;
    }
    return {};
}

// A file may change its rate and its channels on the way.
QByteArray FileDecoder::samples(const AVFrame* frame)
{
    if (frame->sample_rate < lowestRate)
        return {};
    // This also resets the fields, so format, rate and channels are set again for each frame.
    av_frame_unref(m_converted);
    m_converted->format = AV_SAMPLE_FMT_S16;
    m_converted->sample_rate = m_format.rate;
    av_channel_layout_default(&m_converted->ch_layout, m_format.channels);
    int result = swr_convert_frame(m_resampler, m_converted, frame);
    if (result != 0) {
        // The resampler refuses a frame that differs from the one it was set up for. Once closed,
        // it sets itself up from the new frame on the second try.
        swr_close(m_resampler);
        result = swr_convert_frame(m_resampler, m_converted, frame);
    }
    if (result != 0)
        return {};
    // S16 is interleaved, so all channels lie in data[0]: 1024 samples in stereo make 4096 bytes.
    return {reinterpret_cast<const char*>(m_converted->data[0]),
        m_converted->nb_samples * m_format.channels * qsizetype(sizeof(qint16))};
}
