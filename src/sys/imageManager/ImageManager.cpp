#include "sys/imageManager/ImageManager.h"

#include "platform/Application.h"
#include "sys/auth/Auth.h"
#include "sys/imageManager/ImageLoader.h"

#include <algorithm>
#include <vector>

namespace {
struct Cached {
    QString key {}; // an address without its picture key, or a sticker's name
    std::shared_ptr<ImageBitmapData> bitmap {};
};

struct State {
    std::vector<Cached> cache {};
    std::vector<std::weak_ptr<ImageLoader>> loaders {}; // those that still have to answer
    QStringList stickers {};
};

State& state()
{
    static auto* state = new State;
    return *state;
}

auto cached(const QString& key)
{
    auto& cache = state().cache;
    return std::find_if(cache.begin(), cache.end(),
        [&key](const Cached& entry) { return entry.key == key && !entry.bitmap->isDisposed(); });
}

void keep(const QString& key, const std::shared_ptr<ImageBitmapData>& bitmap)
{
    // Whoever gave back the last use freed the pixels; here the rest goes.
    std::erase_if(state().cache, [](const Cached& entry) { return entry.bitmap->isDisposed(); });
    state().cache.push_back({key, bitmap});
}

// Stickers for instance are kept before anybody shows them.
void dropUnused()
{
    std::erase_if(state().cache, [](const Cached& entry) { return entry.bitmap->useCount() == 0; });
}

template <class Condition> std::shared_ptr<ImageLoader> findLoader(const QString& plainUrl, Condition condition)
{
    auto& loaders = state().loaders;
    std::erase_if(loaders, [](const auto& loader) { return loader.expired(); });
    for (const auto& weak : loaders) {
        const auto loader = weak.lock();
        if (loader->url() == plainUrl && condition(*loader))
            return loader;
    }
    return nullptr;
}

std::shared_ptr<ImageLoader> runningLoader(const QString& plainUrl)
{
    return findLoader(plainUrl, [](const ImageLoader& loader) { return loader.isRunning(); });
}

void onLoaded(ImageLoader& loader, const std::shared_ptr<ImageBitmapData>& bitmap)
{
    // Of two loads of one picture the first stays; who waits for the second gets its own.
    if (bitmap && cached(loader.url()) == state().cache.end())
        keep(loader.url(), bitmap);
}
}

void ImageManager::init()
{
    Auth::S_NEED_AUTHORIZATION.add(&ImageManager::disposeNowAllImages); // also those still in use
    Application::onMemoryWarning().add(&dropUnused);
}

bool ImageManager::loadImage(const QString& url, const Loaded& callback, bool saveToDisk, bool fromLocalStoreOnly)
{
    if (url.isEmpty()) {
        ImageUse none;
        callback(url, none, false);
        return false;
    }
    if (const auto entry = cached(ImageLoader::plainUrl(url)); entry != state().cache.end()) {
        ImageUse use(entry->bitmap);
        callback(url, use, true);
        return true;
    }
    // A keyed address joins nobody: a load without the key would end without a picture.
    if (const auto loader = runningLoader(url)) {
        loader->addCallback(callback);
        return false;
    }
    const auto loader = make<ImageLoader>(&onLoaded, saveToDisk);
    state().loaders.push_back(loader);
    return loader->load(url, callback, fromLocalStoreOnly);
}

void ImageManager::cancelLoad(const QString& url, const Loaded& callback)
{
    const auto loader = findLoader(
        ImageLoader::plainUrl(url), [&callback](const ImageLoader& one) { return one.hasCallback(callback); });
    if (!loader)
        return;
    loader->cancelLoad(callback);
    if (loader->isRunning() && !loader->existCallbacks())
        loader->stopLoading();
}

std::shared_ptr<ImageBitmapData> ImageManager::getImageFromCache(const QString& url)
{
    const auto entry = cached(ImageLoader::plainUrl(url));
    return entry == state().cache.end() ? nullptr : entry->bitmap;
}

void ImageManager::unloadImage(const QString& url)
{
    const QString plainUrl = ImageLoader::plainUrl(ImageSaves::withoutReadBack(url));
    if (const auto loader = runningLoader(plainUrl))
        loader->stopLoading();
    const auto entry = cached(plainUrl);
    if (entry == state().cache.end())
        return;
    const auto bitmap = entry->bitmap;
    bitmap->dispose();
    if (bitmap->useCount() == 0)
        state().cache.erase(entry);
}

void ImageManager::cacheSticker(const QString& stickerId, const std::shared_ptr<ImageBitmapData>& sticker)
{
    keep(stickerId, sticker);
    state().stickers += stickerId;
}

void ImageManager::disposeCurrentStickers()
{
    for (const QString& sticker : std::exchange(state().stickers, {}))
        unloadImage(sticker);
}

void ImageManager::disposeNowAllImages()
{
    for (const Cached& entry : std::exchange(state().cache, {}))
        entry.bitmap->disposeNow();
}

int ImageManager::imageLoadersCount()
{
    const auto& loaders = state().loaders;
    return int(std::count_if(loaders.begin(), loaders.end(), [](const auto& weak) {
        const auto loader = weak.lock();
        return loader && loader->isRunning();
    }));
}
