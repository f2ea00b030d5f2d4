#pragma once

#include <QString>
#include <QStringList>

// The pictures and videos on the phone: the files of Device::galleryFolder().
class Gallery {
public:
    // Paths, by name.
    static QStringList files(bool includeVideo);
    static bool isVideo(const QString& path);
    // A file that stands for a picture from any video. It is a copy: who has sent it removes it.
    static QString videoPreview();

    // A file that lies elsewhere is seen here too.
    static void add(const QString& path);
    // The path of what is kept under the name, whether it is there or not. Only its last part counts.
    static QString pathOf(const QString& name);
};
