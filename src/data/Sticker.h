#pragma once

#include "platform/Object.h"

#include <QString>

class Sticker : public Object {
public:
    explicit Sticker(QString id)
        : id(std::move(id))
    {
    }

    const QString id;
    bool wasDown = false; // has just been sent, and waits a moment before the next time
};
