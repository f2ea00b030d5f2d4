#pragma once

#include "data/RemoteFileData.h"

// A voice record that lies on the server, or will.
class RemoteSoundFileData : public RemoteFileData {
public:
    explicit RemoteSoundFileData(int duration)
        : duration(duration)
    {
    }

    const int duration; // seconds
};
