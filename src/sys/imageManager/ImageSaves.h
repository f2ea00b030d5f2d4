#pragma once

#include "sys/signals/Signal.h"

// What bitmaps must know of the disk writer, which lies on a higher floor and fills this in.
class ImageSaves {
public:
    // Whether a picture of this name is queued or being written.
    static bool (*isInSaveProcess)(const QString& name);
    // The picture's address, once it is written.
    static Signal<QString> S_IMAGE_SAVED;
};
