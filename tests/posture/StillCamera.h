#pragma once

#include "platform/media/MediaDevices.h"

// The only devices of a phone that is to come to rest: two cameras that see one thing, always.
class StillCamera : public MediaDevices {
public:
    std::unique_ptr<Output> output(const SoundFormat&, QIODevice*) override { return nullptr; }
    std::unique_ptr<Input> microphone(const SoundFormat&, const OnSamples&) override { return nullptr; }
    int cameras() override { return 2; }
    std::unique_ptr<Input> camera(const CameraOrder& order, const OnPicture& onPicture) override;
};
