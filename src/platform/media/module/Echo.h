/*
 * Declares an echo canceller that owns two Speex states through bare pointers, so copying is
 * forbidden: a copy would free them twice.
 */
#pragma once

#include "platform/media/MediaLibrary.h"

#include <speex/speex_echo.h>
#include <speex/speex_preprocess.h>

class Echo : public EchoCanceller {
public:
    Echo();
    ~Echo() override;
    Echo(const Echo&) = delete;
    Echo& operator=(const Echo&) = delete;

    QByteArray clean(const QByteArray& heard, const QByteArray& played) override;

private:
    SpeexEchoState* m_echo;
    SpeexPreprocessState* m_rest;
};
