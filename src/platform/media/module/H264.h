/*
 * Declares the two directions of H.264 for live pictures. Each class owns an OpenH264 object that
 * is made in its constructor and destroyed in its destructor, hence no copies.
 */
#pragma once

#include "platform/media/MediaLibrary.h"

class ISVCDecoder;
class ISVCEncoder;

class H264Encoder : public PictureEncoder {
public:
    explicit H264Encoder(const Order& order);
    ~H264Encoder() override;
    H264Encoder(const H264Encoder&) = delete;
    H264Encoder& operator=(const H264Encoder&) = delete;

    // True only if the codec was created and accepted the order; check it before encode().
    bool isGood() const { return m_good; }
    Packet encode(const LivePicture& picture) override;

private:
    const Order m_order;
    ISVCEncoder* m_encoder = nullptr;
    bool m_good = false;
    // Pictures handed to encode() so far, from which their time stamps follow.
    qint64 m_count = 0;
};

// Anybody may have sent what it gets.
class H264Decoder : public LivePictureDecoder {
public:
    H264Decoder();
    ~H264Decoder() override;
    H264Decoder(const H264Decoder&) = delete;
    H264Decoder& operator=(const H264Decoder&) = delete;

    void setHead(const QByteArray& head) override;
    std::optional<LivePicture> decode(const QByteArray& units) override;

private:
    ISVCDecoder* m_decoder = nullptr;
    // Bytes in the length before each unit, 1 to 4. Stays at four until a head says otherwise.
    int m_lengthSize = 4;
    QByteArray m_parameters {}; // go before the next picture
};
