#pragma once

#include "sys/signals/Signal.h"

// The phone's own far side: made once, for the platform that the app runs on.
class NativeExtensionController {
public:
    static void init();

    // The phone was turned.
    static inline constinit Signal<> S_ORIENTATION_CHANGE {"NativeExtensionController.S_ORIENTATION_CHANGE"};
    // The iOS views of the far side show texts of the app: they take the new wording.
    static void updateLanguageData();
};
