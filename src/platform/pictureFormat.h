#pragma once

#include <QImageReader>

// "jpeg", "png" or "gif", told by the content; empty for everything else, which the app reads from nobody.
inline QByteArray pictureFormat(QIODevice& device)
{
    const QByteArray format = QImageReader::imageFormat(&device);
    return format == "jpeg" || format == "png" || format == "gif" ? format : QByteArray();
}
