#pragma once

// The phone's own far side: made once, for the platform that the app runs on.
class NativeExtensionController {
public:
    static void init();
};
