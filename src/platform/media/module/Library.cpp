/*
 * Gathers the devices, codecs and scaler of this module behind the MediaLibrary interface and
 * exports one function that hands out the single instance. Files and encoders are tested right
 * after their making, so callers get null instead of an object that failed to open.
 */
#include "platform/media/MediaLibrary.h"
#include "platform/media/module/Echo.h"
#include "platform/media/module/FileDecoder.h"
#include "platform/media/module/H264.h"
#include "platform/media/module/PictureScaler.h"
#include "platform/media/module/QtDevices.h"
#include "platform/media/module/Speech.h"

extern "C" {
#include <libavutil/mem.h>
}

namespace {
// A small file may claim millions of pieces.
constexpr std::size_t largestBlock = 64 * 1024 * 1024;

class Library : public MediaLibrary {
public:
    // Limits each single block that FFmpeg allocates, for the whole process, so it is set before
    // the first decoder exists.
    Library() { av_max_alloc(largestBlock); }

    MediaDevices& devices() override { return m_devices; }

    std::unique_ptr<SoundFile> open(const QByteArray& file, const SoundFormat& format) override
    {
        auto decoder = std::make_unique<FileDecoder>(file, format);
        return decoder->isGood() ? std::move(decoder) : nullptr;
    }

    std::unique_ptr<SpeechCodec> speech() override { return std::make_unique<Speech>(); }
    std::unique_ptr<EchoCanceller> echoCanceller() override { return std::make_unique<Echo>(); }
    std::unique_ptr<PictureEncoder> encoder(const PictureEncoder::Order& order) override
    {
        auto encoder = std::make_unique<H264Encoder>(order);
        return encoder->isGood() ? std::move(encoder) : nullptr;
    }
    std::unique_ptr<LivePictureDecoder> decoder() override { return std::make_unique<H264Decoder>(); }

    void paint(const LivePicture& picture, QSize size, uchar* to, int bytesPerLine) override
    {
        // The scaler keeps a context that changes with each pair of sizes, so each thread has its
        // own and reuses it between calls.
        thread_local PictureScaler scaler;
        scaler.paint(PictureScaler::sourceOf(picture), size, to, bytesPerLine);
    }

private:
    QtDevices m_devices {};
};
}

// C linkage keeps the exported name plain, so that it can be looked up by name at run time.
extern "C" Q_DECL_EXPORT MediaLibrary* mediaLibrary()
{
    // Made on the first call and not deleted, so the pointer stays valid until the process ends.
    static auto* library = new Library;
    return library;
}
