#pragma once

#include "platform/media/MediaDevices.h"

// Plain samples in a file, which need no decoder.
struct WaveFile {
    SoundFormat format {};
    QByteArray samples {}; // empty when the file is of another kind

    static WaveFile read(const QByteArray& file);
    QByteArray toFile() const;
};
