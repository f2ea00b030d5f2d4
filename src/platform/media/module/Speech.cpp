/*
 * Turns wideband sound into Speex packets and back. One bit buffer serves both directions and is
 * cleared or loaded afresh by each call, so encode and decode on the same object must not overlap.
 */
#include "platform/media/module/Speech.h"

namespace {
constexpr int encodeQuality = 5;
constexpr int mostFrames = 10; // in a packet
}

Speech::Speech()
    : m_encoder(speex_encoder_init(&speex_wb_mode))
    , m_decoder(speex_decoder_init(&speex_wb_mode))
{
    speex_bits_init(&m_bits);
    int quality = encodeQuality;
    speex_encoder_ctl(m_encoder, SPEEX_SET_QUALITY, &quality);
}

Speech::~Speech()
{
    speex_encoder_destroy(m_encoder);
    speex_decoder_destroy(m_decoder);
    speex_bits_destroy(&m_bits);
}

QByteArray Speech::encode(const QByteArray& frames)
{
    speex_bits_reset(&m_bits);
    // Steps are in bytes; a last piece shorter than a frame is left out.
    for (qsizetype at = 0; at + frameSize <= frames.size(); at += frameSize) {
        QByteArray frame = frames.mid(at, frameSize);
        speex_encode_int(m_encoder, reinterpret_cast<spx_int16_t*>(frame.data()), &m_bits);
    }
    QByteArray packet(speex_bits_nbytes(&m_bits) + 1, Qt::Uninitialized);
    packet.truncate(speex_bits_write(&m_bits, packet.data(), int(packet.size())));
    return packet;
}

QByteArray Speech::decode(const QByteArray& packet)
{
    QByteArray samples;
    QByteArray frame(frameSize, Qt::Uninitialized);
    speex_bits_read_from(&m_bits, packet.constData(), int(packet.size()));
    // The packet does not tell its number of frames, so decoding goes on until the decoder reports
    // an end or the bits run out.
    for (int i = 0; i < mostFrames; ++i) {
        if (speex_decode_int(m_decoder, &m_bits, reinterpret_cast<spx_int16_t*>(frame.data())) != 0
            || speex_bits_remaining(&m_bits) < 0)
            break;
        samples += frame;
    }
    return samples;
}
