#pragma once

#include "platform/Object.h"

class Sticker : public Object {
public:
    Sticker(int id, int version)
        : id(id)
        , version(version)
    {
    }

    const int id;
    const int version; // goes with the id in messages
    int uses = 0; // 0 until sent
    bool wasDown = false; // has just been sent, and waits a moment before the next time
};
