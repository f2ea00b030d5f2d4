#pragma once

#include "platform/media/MediaDevices.h"

// For machines without them: a loudspeaker that nobody hears, a microphone that hears a pulsing tone, two cameras that
// see a moving picture and say which they are.
class PlayedDevices : public MediaDevices {
public:
    static void provide(bool onlyThese);

    std::unique_ptr<Output> output(const SoundFormat& format, QIODevice* source) override;
    std::unique_ptr<Input> microphone(const SoundFormat& format, const OnSamples& onSamples) override;
    int cameras() override;
    std::unique_ptr<Input> camera(const CameraOrder& order, const OnPicture& onPicture) override;
};
