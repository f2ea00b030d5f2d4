/*
 * Keeps one write going at a time and a queue behind it, from which the newest entry is taken
 * first. save() starts an entry or queues it; start() turns it into bytes, write() hands them to
 * the store, and onSaved() announces the end and, a frame later, lets saveNext() take the next.
 * The entry being written lives in current, not in the queue, so stopSave() and stopSaveAll()
 * leave it alone. Bitmaps are marked as saving when they are accepted, and unmarked after the
 * write or when they are stopped.
 */
#include "sys/imageManager/ImageSaver.h"

#include "platform/Delayed.h"
#include "platform/PictureDecoder.h"
#include "sys/auth/Auth.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/ImageSaves.h"
#include "sys/imageManager/PixelRecords.h"
#include "sys/store/Store.h"

#include <algorithm>
#include <numeric>
#include <vector>

namespace {
constexpr qint64 mostWaiting = 64 * 1024 * 1024; // bytes of memory

struct Entry {
    QString fileName {};
    ImageSaver::Item item {};
    QString imageUrl {};
};

struct State {
    bool busy = false; // also for a frame after each write
    std::optional<Entry> current {};
    bool isLate = false; // the folder was emptied before the current entry got there
    std::vector<Entry> queue {};
};

State& state()
{
    static auto* state = new State;
    return *state;
}

auto waiting(const QString& fileName)
{
    auto& queue = state().queue;
    return std::find_if(queue.begin(), queue.end(), [&](const Entry& entry) { return entry.fileName == fileName; });
}

bool isTooLarge(const Pixels& bitmap)
{
    return std::max(bitmap.width(), bitmap.height()) > ImageSaver::longestStoredSide;
}

// Four bytes for each pixel. A disposed bitmap counts as nothing, since its entry has no imageData
// either.
qint64 sizeOf(const Entry& entry)
{
    const auto& bitmap = entry.item.bitmap;
    return bitmap && !bitmap->isDisposed() ? qint64(bitmap->width()) * bitmap->height() * 4
                                           : entry.item.imageData.size();
}

// The disk may be slower than the network. What has waited longest is fetched again when it is wanted.
void dropOldest()
{
    const auto& queue = state().queue;
    const auto size = [&] {
        return std::accumulate(
            queue.begin(), queue.end(), qint64(), [](qint64 sum, const Entry& entry) { return sum + sizeOf(entry); });
    };
    // The newest stays even if it is over the limit alone. Five bitmaps of 2000 x 2000 come to 5 x
    // 16,000,000 = 80,000,000 bytes, more than the 67,108,864 allowed, so the first goes and
    // 64,000,000 remain.
    while (queue.size() > 1 && size() > mostWaiting)
        ImageSaver::stopSave(queue.front().fileName);
}

bool isCurrent(const QString& fileName) { return state().current && state().current->fileName == fileName; }

void save(const char* method, const Entry& entry);

void saveNext()
{
    if (state().busy || state().queue.empty())
        return;
    // Taken out of the queue before save() looks, which would otherwise find it waiting and skip
    // it.
    const Entry last = std::move(state().queue.back());
    state().queue.pop_back();
    save("saveNext", last);
}

void onSaved()
{
    // Needs a current entry. It is taken out before the signal, so listeners no longer find it in
    // isInSaveProcess(); busy still holds, so a save they ask for is queued and not started.
    const Entry saved = *std::exchange(state().current, {});
    if (saved.item.bitmap)
        saved.item.bitmap->setSaving(false);
    ImageSaves::S_IMAGE_SAVED.invoke(saved.imageUrl);
    Delayed::answer(1, [] {
        state().busy = false;
        saveNext();
    });
}

// Takes the file name from current, so it must run before onSaved() empties that. A late entry
// ends as if it were written: done still runs, and the queue moves on.
void write(const char* prefix, const QByteArray& bytes, const Answer<>& done)
{
    // A store that is being emptied never answers.
    if (state().isLate)
        done();
    else
        Store::saveFile(Store::storeDirectory() + '/' + prefix + state().current->fileName, bytes, done);
}

void writePixels(const char* prefix, const QByteArray& record)
{
    write(prefix, record, [size = record.size()] {
        PixelRecords::onWritten(size);
        onSaved();
    });
}

void start(const Entry& entry)
{
    state().busy = true;
    // Asked afresh for each entry, which also undoes what onClearing() set while nothing was being
    // written.
    state().isLate = Store::isClearing();
    // Set before the bytes are made, because write() reads the name from it.
    state().current = entry;
    if (const auto& bitmap = entry.item.bitmap) {
        const char* prefix = bitmap->decrypted() ? ImageSaver::PREFIX : "";
        PictureDecoder::toRecord(*bitmap, [prefix](const QByteArray& record) { writePixels(prefix, record); });
    } else {
        // The bytes are captured by value: entry may be the local of saveNext(), which is gone by
        // the next frame.
        Delayed::answer(1, [bytes = entry.item.imageData] { write(ImageSaver::JPEG_PRREFIX, bytes, &onSaved); });
    }
}

void onClearing()
{
    ImageSaver::stopSaveAll();
    state().isLate = true;
}

void save(const char* method, const Entry& entry)
{
    // Hooked up at the first save. Until then the default in ImageSaves says that nothing is being
    // saved, which is true.
    static const bool once = [] {
        ImageSaves::isInSaveProcess = &ImageSaver::isInSaveProcess;
        Auth::S_NEED_AUTHORIZATION.add(&ImageSaver::stopSaveAll); // what came while the folder was being emptied
        Store::S_CLEARING.add(&onClearing);
        return true;
    }();
    Q_UNUSED(once);

    const auto& bitmap = entry.item.bitmap;
    const bool isWaiting = waiting(entry.fileName) != state().queue.end();
    if (isWaiting)
        echo("ImageSaver", method, "IMAGE ALREADY SAVING: " + entry.fileName);
    // An entry is judged again when it leaves the queue, since its bitmap may have been disposed
    // while it waited. That is tested before the size is read.
    if (isWaiting || isCurrent(entry.fileName)
        || (bitmap && (bitmap->isDisposed() || bitmap->isAsset() || isTooLarge(*bitmap)))) {
        // If saveNext() brought the skipped entry, this goes on to the one before it; otherwise
        // the queue would stand still until another save. While a write is under way it does
        // nothing.
        saveNext();
        return;
    }
    if (bitmap)
        bitmap->setSaving(true);
    echo("ImageSaver", method, "SAVE IMAGE TO DISK! " + entry.fileName);
    if (!state().busy)
        return start(entry);
    state().queue.push_back(entry);
    dropOldest();
}
}

void ImageSaver::saveImage(
    const QString& cachedFileName, const std::shared_ptr<ImageBitmapData>& bitmap, const QString& imageUrl)
{
    if (bitmap)
        save("saveImage", {cachedFileName, {.bitmap = bitmap}, imageUrl});
}

void ImageSaver::saveJPEGImageData(const QString& cachedFileName, const QByteArray& imageData, const QString& imageUrl)
{
    save("saveJPEGImageData", {cachedFileName, {.imageData = imageData}, imageUrl});
}

ImageSaver::Item ImageSaver::getItemInSaveProcess(const QString& cachedFileName)
{
    if (isCurrent(cachedFileName))
        return state().current->item;
    const auto entry = waiting(cachedFileName);
    return entry == state().queue.end() ? Item {} : entry->item;
}

// Compares addresses, while the queue and stopSave() go by file name.
bool ImageSaver::isInSaveProcess(const QString& imageUrl)
{
    const auto isIt = [&imageUrl](const Entry& entry) { return entry.imageUrl == imageUrl; };
    const auto& queue = state().queue;
    return (state().current && isIt(*state().current)) || std::any_of(queue.begin(), queue.end(), isIt);
}

void ImageSaver::stopSave(const QString& cachedFileName)
{
    const auto entry = waiting(cachedFileName);
    if (entry == state().queue.end())
        return;
    // cachedFileName may refer into this very entry, as when dropOldest() calls, so it must not be
    // read after the erase.
    const Item stopped = std::move(entry->item);
    state().queue.erase(entry);
    if (stopped.bitmap)
        stopped.bitmap->setSaving(false);
}

void ImageSaver::stopSaveAll()
{
    for (const Entry& entry : std::exchange(state().queue, {}))
        if (entry.item.bitmap)
            entry.item.bitmap->setSaving(false);
}
