#pragma once

#include "sys/signals/Signal.h"

// What can lie above the main screen besides dialogs and service screens. Each announces itself here; the shell
// closes them by the back key, in this order, and switches the input of what lies below.
class Overlays {
public:
    enum Kind {
        Composer, // the back key takes it before any dialog
        Invoice, // being paid
        Puzzle,
        ImageViewer,
        ImageCropper,
    };

    struct Control {
        bool (*isOpen)() = nullptr;
        void (*close)() = nullptr;
        void (*leave)() = nullptr; // closes because another screen comes; null = close
        void (*activate)() = nullptr;
        void (*deactivate)() = nullptr;
    };

    static void set(Kind kind, const Control& control);
    static bool isOpen(Kind kind);
    static void activate(Kind kind);
    static void deactivate(Kind kind);
    // False when there is nothing to close.
    static bool close(Kind kind);
    static bool closeTopmost(); // below the dialogs
    static void closeAll();

    // Composer and cropper lie above everything: dialogs wait for their end, and nothing below takes input.
    static bool coverAll();
    static void uncoverAll();
    static inline constinit Signal<> S_COVER {"Overlays.S_COVER"}; // one of them has come or gone
};
