/*
 * Treats one folder of the device as the phone's gallery: files are listed and told apart by their
 * endings, and new ones are linked into it under a name that pathOf() reduces to a plain file
 * name.
 */
#include "platform/simulator/Gallery.h"

#include "platform/Clock.h"
#include "platform/Device.h"

#include <QDir>

namespace {
const QStringList pictures {"*.png", "*.jpg", "*.jpeg"};
const QStringList videos {"*.mp4", "*.mov"};
}

QStringList Gallery::files(bool includeVideo)
{
    const QDir folder(Device::galleryFolder());
    QStringList paths;
    for (const QString& name : folder.entryList(includeVideo ? pictures + videos : pictures, QDir::Files, QDir::Name))
        paths += folder.filePath(name);
    return paths;
}

bool Gallery::isVideo(const QString& path) { return QDir::match(videos, QFileInfo(path).fileName()); }

QString Gallery::videoPreview()
{
    // The first picture by name, or the built-in one where the gallery has none.
    const QString picture = files(false).value(0, QStringLiteral(":/assets/pictures/backgrounds/thumb-10.jpg"));
    const QString copy = Device::cacheFolder() + QStringLiteral("/preview%1").arg(Clock::unixMilliseconds());
    QFile::copy(picture, copy);
    return copy;
}

void Gallery::add(const QString& path) { QFile::link(path, pathOf(path)); }

// "../a/.b.png" becomes "b.png" in the gallery's folder; ".." or a name that ends in a slash
// leaves nothing and becomes "unnamed".
QString Gallery::pathOf(const QString& name)
{
    // Names may come from other people's messages.
    QString file = name.section(QLatin1Char('/'), -1);
    while (file.startsWith(QLatin1Char('.')))
        file.remove(0, 1);
    return Device::galleryFolder() + QLatin1Char('/') + (file.isEmpty() ? QStringLiteral("unnamed") : file);
}
