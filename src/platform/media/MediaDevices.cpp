#include "platform/media/MediaDevices.h"

#include "platform/media/MediaLibrary.h"

namespace {
MediaDevices* standIn = nullptr;
bool onlyStandIn = false;

template <class Open> auto openAny(Open open) -> decltype(open(*standIn))
{
    if (MediaLibrary* const library = onlyStandIn ? nullptr : MediaLibrary::load())
        if (auto device = open(library->devices()))
            return device;
    return standIn ? open(*standIn) : decltype(open(*standIn)) {};
}

class AllDevices : public MediaDevices {
public:
    std::unique_ptr<Output> output(const SoundFormat& format, QIODevice* source) override
    {
        return openAny([&](MediaDevices& devices) { return devices.output(format, source); });
    }
    std::unique_ptr<Input> microphone(const SoundFormat& format, const OnSamples& onSamples) override
    {
        return openAny([&](MediaDevices& devices) { return devices.microphone(format, onSamples); });
    }
    int cameras() override
    {
        return openAny([](MediaDevices& devices) { return devices.cameras(); });
    }
    std::unique_ptr<Input> camera(const CameraOrder& order, const OnPicture& onPicture) override
    {
        return openAny([&](MediaDevices& devices) { return devices.camera(order, onPicture); });
    }
};
}

MediaDevices& MediaDevices::all()
{
    static auto* devices = new AllDevices;
    return *devices;
}

void MediaDevices::provide(MediaDevices* devices, bool onlyThese)
{
    // Only the pointer is kept, so the caller's object must outlive its use here.
    standIn = devices;
    onlyStandIn = onlyThese;
}
