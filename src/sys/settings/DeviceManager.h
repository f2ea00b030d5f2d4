#pragma once

// What the calls need to know of the device.
class DeviceManager {
public:
    // One that cancels the echo.
    static bool supportsEnhancedMicrophone();
};
