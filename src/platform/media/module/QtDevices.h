/*
 * Hands the media code its devices through the MediaDevices interface, each opened one owned by
 * the caller as a unique_ptr.
 */
#pragma once

#include "platform/media/MediaDevices.h"

class QtDevices : public MediaDevices {
public:
    std::unique_ptr<Output> output(const SoundFormat& format, QIODevice* source) override;
    std::unique_ptr<Input> microphone(const SoundFormat& format, const OnSamples& onSamples) override;
    int cameras() override;
    std::unique_ptr<Input> camera(const CameraOrder& order, const OnPicture& onPicture) override;
};
