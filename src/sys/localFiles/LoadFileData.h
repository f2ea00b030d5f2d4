#pragma once

#include "type/LocalFileStatus.h"

#include <QByteArray>
#include <QString>

// One report of a download.
struct LoadFileData {
    QString fileId {};
    QString status {}; // of LocalFileStatus, or FileLoader::COMPLETE
    QByteArray data {}; // the file, once it has come
    int progress = 0; // the size in bytes, or a percentage
};
