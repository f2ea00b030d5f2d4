/*
 * Holds the one set of facts about the device and makes the app's folders below its storage
 * folder. That root is read at every call, so a later change sends files elsewhere.
 */
#include "platform/Device.h"

#include <QDir>
#include <QStandardPaths>

namespace {
QString folder(const char* name)
{
    QString root = Device::facts().storageFolder;
    if (root.isEmpty())
        root = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation);
    const QString path = root + QLatin1Char('/') + QLatin1String(name);
    if (!QDir(path).exists()) {
        QDir().mkpath(path);
        // For the owner alone; a folder needs the execute right to be entered.
        QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }
    return path;
}
}

Device::Facts& Device::facts()
{
    static auto* facts = new Facts;
    return *facts;
}

QString Device::appFolder() { return folder("app"); }

QString Device::keysFolder() { return folder("keys"); }

QString Device::cacheFolder() { return folder("cache"); }

QString Device::documentsFolder() { return folder("documents"); }

QString Device::galleryFolder() { return folder("gallery"); }
