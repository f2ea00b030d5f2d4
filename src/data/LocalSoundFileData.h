#pragma once

#include "platform/Object.h"

#include <QString>

// A voice record on this device.
class LocalSoundFileData : public Object {
public:
    LocalSoundFileData(QString path, int duration)
        : path(std::move(path))
        , duration(duration)
    {
    }

    const QString path;
    const int duration; // seconds
};
