/*
 * Declares a Speex codec that owns raw encoder and decoder states, freed in its destructor, which
 * is why it cannot be copied.
 */
#pragma once

#include "platform/media/MediaLibrary.h"

#include <speex/speex.h>

class Speech : public SpeechCodec {
public:
    Speech();
    ~Speech() override;
    Speech(const Speech&) = delete;
    Speech& operator=(const Speech&) = delete;

    QByteArray encode(const QByteArray& frames) override;
    QByteArray decode(const QByteArray& packet) override;

private:
    SpeexBits m_bits {};
    void* m_encoder;
    void* m_decoder;
};
