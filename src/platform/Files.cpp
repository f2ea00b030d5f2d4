#include "platform/Files.h"

#include <QDir>
#include <QSaveFile>

std::optional<QByteArray> Files::read(const QString& path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const QByteArray bytes = file.readAll();
    if (file.error() != QFile::NoError)
        return {};
    return bytes;
}

bool Files::write(const QString& path, const QByteArray& bytes)
{
    QDir().mkpath(QFileInfo(path).path());
    QSaveFile file(path);
    // commit() does not tell when the disk is too full for what Qt still holds in memory.
    return file.open(QIODevice::WriteOnly) && file.setPermissions(QFile::ReadOwner | QFile::WriteOwner)
        && file.write(bytes) == bytes.size() && file.flush() && file.commit();
}

bool Files::remove(const QString& path)
{
    const QFileInfo info(path);
    if (info.isDir() && !info.isSymLink())
        return QDir(path).removeRecursively();
    // Somebody else may have been faster.
    return QFile::remove(path) || !QFileInfo::exists(path);
}
