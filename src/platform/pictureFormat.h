#pragma once

#include <QIODevice>

// "jpeg", "png" or "gif", told by the content; empty for everything else, which the app reads from nobody. Qt would
// load all of its decoders to ask them.
inline QByteArray pictureFormat(const QByteArray& start)
{
    if (start.startsWith("\xFF\xD8"))
        return "jpeg";
    if (start.startsWith("\x89PNG\r\n\x1A\n"))
        return "png";
    return start.startsWith("GIF87a") || start.startsWith("GIF89a") ? "gif" : QByteArray();
}

inline QByteArray pictureFormat(QIODevice& device) { return pictureFormat(device.peek(8)); }
