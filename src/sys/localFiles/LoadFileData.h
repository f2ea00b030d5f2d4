#pragma once

#include <QByteArray>
#include <QString>

// One report of a download.
struct LoadFileData {
    QString fileId {};
    QString status {}; // see FileLoader and LocalFilesManager
    QByteArray data {}; // the file, once it has come
    int progress = 0; // the size in bytes, or a percentage
};
