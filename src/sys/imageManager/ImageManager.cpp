/*
 * Shares loaded pictures by address and lets several callers wait for the same load. A request is
 * answered from the cache, joins a wait that is still open, or opens a new ImageWait, whose
 * picture goes into the cache through onLoaded(). The cache holds its bitmaps strongly but the
 * waits only weakly, so a wait must be kept alive elsewhere. Stickers lie in the same cache under
 * their own names.
 */
#include "sys/imageManager/ImageManager.h"

#include "platform/Application.h"
#include "sys/auth/Auth.h"
#include "sys/imageManager/ImageWait.h"

#include <algorithm>
#include <vector>

namespace {
struct Cached {
    QString key {}; // an address without its picture key, or a sticker's name
    std::shared_ptr<ImageBitmapData> bitmap {};
};

struct State {
    std::vector<Cached> cache {};
    std::vector<std::weak_ptr<ImageWait>> waits {};
    QStringList stickers {};
};

State& state()
{
    // Never deleted, so it stays usable while other statics are destroyed at exit.
    static auto* state = new State;
    return *state;
}

// A disposed entry counts as absent even while it is still in the list; keep() sweeps it out
// later. The iterator is good only until the cache next changes.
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

template <class Condition> std::shared_ptr<ImageWait> findWait(const QString& plainUrl, Condition condition)
{
    auto& waits = state().waits;
    // Clearing out the expired first is what lets the loop use each lock() without a null check.
    std::erase_if(waits, [](const auto& wait) { return wait.expired(); });
    for (const auto& weak : waits) {
        const auto wait = weak.lock();
        if (wait->url() == plainUrl && condition(*wait))
            return wait;
    }
    return nullptr;
}

std::shared_ptr<ImageWait> waitOf(const QString& url, const ImageManager::Loaded& callback)
{
    return findWait(ImageLoader::plainUrl(url), [&callback](const ImageWait& wait) { return wait.has(callback); });
}

std::shared_ptr<ImageWait> openWait(const QString& plainUrl)
{
    return findWait(plainUrl, [](const ImageWait& wait) { return !wait.isOver(); });
}

void onLoaded(ImageWait& wait, const std::shared_ptr<ImageBitmapData>& bitmap)
{
    // Of two loads of one picture the first stays; who waits for the second gets its own.
    if (cached(wait.url()) == state().cache.end())
        keep(wait.url(), bitmap);
}

enum class Refusal { EndsIt, IsIgnored };

bool load(const ImageLoader::Wanted& wanted, const ImageManager::Loaded& callback, Refusal refusal)
{
    if (wanted.url.isEmpty()) {
        ImageUse none;
        callback(wanted.url, none, false);
        return false;
    }
    if (const auto entry = cached(ImageLoader::plainUrl(wanted.url)); entry != state().cache.end()) {
        ImageUse use(entry->bitmap);
        callback(wanted.url, use, true);
        return true;
    }
    // A keyed address joins nobody: a load without the key would end without a picture.
    const auto running = openWait(wanted.url);
    const auto wait = running ? running : make<ImageWait>(wanted, &onLoaded);
    // Holds for the whole wait, hence also for those who joined it with EndsIt; nothing here turns
    // it back.
    if (refusal == Refusal::IsIgnored)
        wait->ignoreRefusals();
    // Who joins takes the running wait as it is: the new request's saveToDisk, isLocalOnly and
    // size go unused. So a local-only request that joins may be answered from the network.
    if (running) {
        running->join(callback);
        return false;
    }
    // Listed before the start, because start() may answer at once and the callback may then ask
    // isWaiting() or cancel.
    state().waits.push_back(wait);
    return wait->start(callback);
}
}

void ImageManager::init()
{
    Auth::S_NEED_AUTHORIZATION.add(&ImageManager::disposeNowAllImages); // also those still in use
    Application::onMemoryWarning().add(&dropUnused);
}

bool ImageManager::loadImage(const QString& url, const Loaded& callback, bool saveToDisk, bool fromLocalStoreOnly)
{
    return load({.url = url, .saveToDisk = saveToDisk, .isLocalOnly = fromLocalStoreOnly}, callback, Refusal::EndsIt);
}

void ImageManager::awaitImage(const QString& url, QSize size, const Loaded& callback)
{
    load({.url = url, .isWhole = true, .size = size}, callback, Refusal::IsIgnored);
}

void ImageManager::cancelLoad(const QString& url, const Loaded& callback)
{
    // One callback can be in two waits, as when a plain address is loaded first and then the same
    // one with its key. The loop ends only because leave() takes the callback out, so that has()
    // no longer finds it.
    while (const auto wait = waitOf(url, callback))
        wait->leave(callback);
}

bool ImageManager::isWaiting(const QString& url, const Loaded& callback) { return waitOf(url, callback) != nullptr; }

std::shared_ptr<ImageBitmapData> ImageManager::getImageFromCache(const QString& url)
{
    const auto entry = cached(ImageLoader::plainUrl(url));
    return entry == state().cache.end() ? nullptr : entry->bitmap;
}

void ImageManager::unloadImage(const QString& url)
{
    // The name may carry the read-back mark in front of the address; cache and waits are searched
    // by the plain address.
    const QString plainUrl = ImageLoader::plainUrl(ImageSaves::withoutReadBack(url));
    if (const auto wait = openWait(plainUrl))
        wait->stop();
    const auto entry = cached(plainUrl);
    if (entry == state().cache.end())
        return;
    const auto bitmap = entry->bitmap;
    // Gives back one use. A count of 3 falls to 2 and the entry stays; a count of 1 falls to 0 and
    // the entry goes now instead of at the next keep().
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
    // The list is emptied first, then each name gives back one use; a sticker still in use
    // elsewhere stays in the cache.
    for (const QString& sticker : std::exchange(state().stickers, {}))
        unloadImage(sticker);
}

void ImageManager::disposeNowAllImages()
{
    // Waits are left alone: what they still load goes into the new, empty cache.
    for (const Cached& entry : std::exchange(state().cache, {}))
        entry.bitmap->disposeNow();
}

int ImageManager::imageLoadersCount()
{
    // Expired waits may still be in the list here, since only findWait() sweeps them out; hence
    // the null check.
    return int(std::ranges::count_if(state().waits, [](const auto& weak) {
        const auto wait = weak.lock();
        return wait && wait->isLoading();
    }));
}
