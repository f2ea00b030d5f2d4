#pragma once

// What only channels have.
class ChannelData {
public:
    bool subscribed = false; // the signed-in user reads it
};
