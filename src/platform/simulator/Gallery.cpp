#include "platform/simulator/Gallery.h"

#include "platform/Device.h"

#include <QDir>

namespace {
const QStringList pictures {"*.png", "*.jpg", "*.jpeg"};
const QStringList videos {"*.mp4", "*.mov"};

QString next(const QStringList& kinds)
{
    static QString last;
    const QDir folder(Device::galleryFolder());
    const QStringList names = folder.entryList(kinds, QDir::Files, QDir::Name);
    if (names.isEmpty())
        return {};
    const auto later = std::upper_bound(names.begin(), names.end(), last);
    last = later == names.end() ? names.first() : *later;
    return folder.filePath(last);
}
}

QString Gallery::nextPicture() { return next(pictures); }

QString Gallery::nextPictureOrVideo() { return next(pictures + videos); }

bool Gallery::isVideo(const QString& path) { return QDir::match(videos, path); }

QString Gallery::pathOf(const QString& name)
{
    // Names may come from other people's messages.
    QString file = name.section(QLatin1Char('/'), -1);
    while (file.startsWith(QLatin1Char('.')))
        file.remove(0, 1);
    return Device::galleryFolder() + QLatin1Char('/') + (file.isEmpty() ? QStringLiteral("unnamed") : file);
}
