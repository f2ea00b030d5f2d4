#include "platform/media/MediaLibrary.h"
#include "platform/media/module/FileDecoder.h"
#include "platform/media/module/QtDevices.h"

namespace {
class Library : public MediaLibrary {
public:
    MediaDevices& devices() override { return m_devices; }

    std::unique_ptr<SoundFile> open(const QByteArray& file, const SoundFormat& format) override
    {
        auto decoder = std::make_unique<FileDecoder>(file, format);
        return decoder->isGood() ? std::move(decoder) : nullptr;
    }

private:
    QtDevices m_devices {};
};
}

extern "C" Q_DECL_EXPORT MediaLibrary* mediaLibrary()
{
    static auto* library = new Library;
    return library;
}
