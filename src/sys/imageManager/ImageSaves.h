#pragma once

#include "sys/signals/Signal.h"

// What bitmaps must know of the disk writer, which lies on a higher floor and fills this in.
class ImageSaves {
public:
    // Begins the name of a bitmap that was read back from the disk; its picture's address follows.
    static constexpr QLatin1String READ_BACK {"fromStore."};
    static QString withoutReadBack(const QString& name);

    // Whether a picture of this name is queued or being written.
    static bool (*isInSaveProcess)(const QString& name);
    // The picture's address, once it is written.
    static Signal<QString> S_IMAGE_SAVED;
};
