#pragma once

#include <QByteArray>
#include <QString>

// The pictures and videos on the phone: the files of Device::galleryFolder().
class Gallery {
public:
    // By name, one after the other, then from the first again; "" when there is none.
    static QString nextPicture();
    static QString nextPictureOrVideo();
    static bool isVideo(const QString& path);

    // The path of what is kept under the name, whether it is there or not. Only its last part counts.
    static QString pathOf(const QString& name);
};
