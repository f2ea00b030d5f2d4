#include "sys/imageManager/PixelRecords.h"

#include "platform/Background.h"
#include "sys/imageManager/ImageSaver.h"
#include "sys/store/Store.h"

#include <QDateTime>
#include <QDir>

namespace {
constexpr qint64 megabyte = 1024 * 1024;
constexpr qint64 mostBytes = 300 * megabyte;
constexpr qint64 bytesLeft = 250 * megabyte; // after some had to go

struct State {
    qint64 room = 0; // until somebody has to look at the disk, as after the first write of a run
    bool isLooking = false;
};

State& state()
{
    static auto* state = new State;
    return *state;
}

// Gives what is left.
qint64 removeOldest(const QString& folder)
{
    QFileInfoList records = QDir(folder).entryInfoList({"*.bmd"}, QDir::Files, QDir::Time | QDir::Reversed);
    qint64 size = 0;
    records.removeIf([](const QFileInfo& file) { return file.fileName().startsWith(ImageSaver::JPEG_PRREFIX); });
    for (const QFileInfo& record : records)
        size += record.size();
    if (size <= mostBytes)
        return size;
    for (const QFileInfo& record : records)
        if (size > bytesLeft && QFile::remove(record.filePath()))
            size -= record.size();
    return size;
}
}

void PixelRecords::onWritten(qint64 bytes)
{
    state().room -= bytes;
    if (state().room >= 0 || state().isLooking)
        return;
    state().isLooking = true;
    state().room = 0;
    Background::run(
        {}, [folder = Store::storeDirectory()] { return removeOldest(folder); },
        [](qint64 size) {
            state().isLooking = false;
            state().room += mostBytes - size;
        });
}

// Phones don't note when a file was read. The day is enough: lists read hundreds at a time.
void PixelRecords::onRead(const QString& path)
{
    Background::run(path, [path] {
        const QDateTime now = QDateTime::currentDateTime();
        QFile file(path);
        return file.fileTime(QFileDevice::FileModificationTime).daysTo(now) > 0
            && file.open(QIODevice::ReadWrite | QIODevice::ExistingOnly)
            && file.setFileTime(now, QFileDevice::FileModificationTime);
    });
}
