/*
 * Counts the holders of a bitmap and frees its pixels when the last one lets go. Holders pair
 * incUseCount() with dispose(); if the disk writer still has the bitmap, freeing waits in
 * m_freePending until S_IMAGE_SAVED or setSaving(false) leads to dispose() again. The debugging
 * figures come from a registry that is filled only while isDebug is set.
 */
#include "sys/imageManager/ImageBitmapData.h"

#include "sys/crypter/Crypter.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/ImageSaves.h"
#include "utils/Urls.h"

#include <algorithm>
#include <numeric>

bool ImageBitmapData::isDebug = false;

namespace {
constexpr QLatin1String largePhoto("6/image.jpg");

int assetCount = 0;

std::vector<ImageBitmapData*>& registry()
{
    // Never deleted, so a bitmap destroyed while the program exits can still take itself out.
    static auto* live = new std::vector<ImageBitmapData*>;
    return *live;
}
}

ImageBitmapData::ImageBitmapData(
    const QString& name, int width, int height, bool transparent, Argb fill, bool asset, bool generic)
    : Pixels(width, height, transparent, fill)
    , m_name(name)
    , m_asset(asset)
    , m_decrypted(asset)
    , m_generic(generic)
{
    assetCount += asset;
    if (isDebug)
        registry().push_back(this);
}

ImageBitmapData::ImageBitmapData(const QString& name, const std::shared_ptr<Pixels>& source, bool generic)
    : ImageBitmapData(name, 1, 1, true, 0, false, generic)
{
    adopt(*source);
}

ImageBitmapData::~ImageBitmapData() { forget(); }

void ImageBitmapData::forget() { std::erase(registry(), this); }

void ImageBitmapData::incUseCount(const QString&)
{
    ++m_useCount;
    // A new holder calls off a free that was waiting for the disk writer.
    m_freePending = false;
}

void ImageBitmapData::dispose()
{
    if (m_asset || isFree())
        return;
    // With two holders the first call leaves 1 and returns, the second frees. A bitmap nobody
    // counted stays at 0 and is freed by the first call.
    m_useCount = std::max(0, m_useCount - 1);
    if (m_useCount > 0)
        return;
    m_freePending = true;
    if (m_saving && ImageSaves::isInSaveProcess(m_name)) {
        ImageSaves::S_IMAGE_SAVED.add(bind<&ImageBitmapData::onImageSaved>(this));
        return;
    }
    m_saving = false;
    ImageSaves::S_IMAGE_SAVED.remove(bind<&ImageBitmapData::onImageSaved>(this));
    free();
    m_decrypted = false;
    forget();
}

void ImageBitmapData::disposeNow()
{
    // One dispose() then brings the count to 0. An asset, or a bitmap being saved, is still kept.
    m_useCount = 1;
    dispose();
}

void ImageBitmapData::onImageSaved(const QString& url)
{
    // The signal can tell of other pictures, and the name of one read back from the disk carries a
    // mark that the url may lack.
    if (ImageSaves::withoutReadBack(url) != ImageSaves::withoutReadBack(m_name))
        return;
    m_saving = false;
    ImageSaves::S_IMAGE_SAVED.remove(bind<&ImageBitmapData::onImageSaved>(this));
    if (m_freePending)
        dispose();
}

void ImageBitmapData::setSaving(bool saving)
{
    if (saving == m_saving)
        return;
    m_saving = saving;
    // m_saving is already false here, so dispose() goes through to free().
    if (!saving && m_freePending && m_useCount < 1)
        dispose();
}

void ImageBitmapData::copyBitmapData(const std::shared_ptr<Pixels>& source)
{
    if (!source || source->isFree() || source.get() == this)
        return;
    copyPixels(*source, source->rect(), {0, 0});
    source->dispose();
    m_decrypted = false;
}

void ImageBitmapData::decrypt(const std::vector<int>& tiles)
{
    if (m_decrypted || isFree())
        return;
    copyBitmapData(Crypter::decryptImage(*this, tiles));
    // Set last, since copyBitmapData() clears it.
    m_decrypted = true;
}

void ImageBitmapData::traceBitmaps()
{
    int index = 0;
    for (const ImageBitmapData* bitmap : registry())
        echo("ImageBitmapData", "traceBitmaps",
            QStringLiteral("[%1] ImageBitmapData: %2 %3x%4 %5 %6 bytes, used %7, disposed %8")
                .arg(index++)
                .arg(Urls::forLog(bitmap->m_name))
                .arg(bitmap->width())
                .arg(bitmap->height())
                .arg(QLatin1String(bitmap->isDisposed() ? "disposed" : "active"))
                .arg(bitmap->byteSize())
                .arg(bitmap->m_useCount)
                .arg(QLatin1String(bitmap->isDisposed() ? "true" : "false")));
}

qint64 ImageBitmapData::totalBitmapsSize()
{
    // -1 means not measured, as bitmaps made without isDebug are not in the registry.
    return isDebug ? std::accumulate(registry().begin(), registry().end(), qint64(0),
               [](qint64 sum, const ImageBitmapData* bitmap) { return sum + bitmap->byteSize(); })
                   : -1;
}

int ImageBitmapData::getLoadedBitmaps()
{
    return isDebug ? int(std::count_if(
               registry().begin(), registry().end(), [](const ImageBitmapData* bitmap) { return !bitmap->m_generic; }))
                   : -1;
}

void ImageBitmapData::checkImages()
{
    const auto unused = std::find_if(registry().begin(), registry().end(),
        [](const ImageBitmapData* bitmap) { return bitmap->m_useCount < 1 && bitmap->m_name.contains(largePhoto); });
    // One bitmap for each call: dispose() takes it out of the registry, which would upset a loop
    // over it.
    if (unused != registry().end())
        (*unused)->dispose();
}

int ImageBitmapData::assets() { return assetCount; }

int ImageBitmapData::activeBitmaps() { return int(registry().size()); }
