#pragma once

// What can lie above the main screen besides dialogs and service screens. Each announces itself here; the shell
// closes them by the back key, in this order, and switches the viewer's input.
class Overlays {
public:
    enum Kind {
        Invoice, // being paid
        Puzzle,
        ImageViewer,
        ImageCropper,
    };

    struct Overlay {
        bool (*isOpen)() = nullptr;
        void (*close)() = nullptr;
        void (*activate)() = nullptr;
        void (*deactivate)() = nullptr;
    };

    static void set(Kind kind, const Overlay& overlay);
    static bool isOpen(Kind kind);
    static void activate(Kind kind);
    static void deactivate(Kind kind);
    // False when there is nothing to close.
    static bool close(Kind kind);
    static bool closeTopmost();
    static void closeAll();
};
