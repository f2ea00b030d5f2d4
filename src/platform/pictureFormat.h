#pragma once

#include <QIODevice>

// "jpeg", "png" or "gif", told by the content; empty for everything else, which the app reads from nobody. Qt would
// load all of its decoders to ask them.
inline QByteArray pictureFormat(QIODevice& device)
{
    const QByteArray start = device.peek(8);
    if (start.startsWith("\xFF\xD8"))
        return "jpeg";
    if (start == "\x89PNG\r\n\x1A\n")
        return "png";
    return start.startsWith("GIF87a") || start.startsWith("GIF89a") ? "gif" : QByteArray();
}
