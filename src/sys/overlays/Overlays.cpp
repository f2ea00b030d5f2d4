/*
 * Keeps one set of callbacks per kind of overlay and forwards requests to them; a kind that was
 * never set counts as closed, and a missing callback is skipped.
 */
#include "sys/overlays/Overlays.h"

#include <array>

namespace {
std::array<Overlays::Control, 5> overlays {};

void call(void (*function)())
{
    if (function)
        function();
}
}

void Overlays::set(Kind kind, const Control& control) { overlays[kind] = control; }

bool Overlays::isOpen(Kind kind) { return overlays[kind].isOpen && overlays[kind].isOpen(); }

void Overlays::activate(Kind kind) { call(overlays[kind].activate); }

void Overlays::deactivate(Kind kind) { call(overlays[kind].deactivate); }

bool Overlays::close(Kind kind)
{
    if (!isOpen(kind))
        return false;
    call(overlays[kind].close);
    return true;
}

// The chain stops at the first overlay that was open, so one call closes at most one. Composer is
// not tried here.
bool Overlays::closeTopmost() { return close(Invoice) || close(Puzzle) || close(ImageViewer) || close(ImageCropper); }

void Overlays::closeAll()
{
    for (const Kind kind : {Composer, Invoice, Puzzle, ImageViewer, ImageCropper})
        close(kind);
}

bool Overlays::coverAll() { return isOpen(Composer) || isOpen(ImageCropper); }

void Overlays::uncoverAll()
{
    // Without `leave`, `close` is called instead.
    for (const Kind kind : {Composer, ImageCropper})
        if (isOpen(kind))
            call(overlays[kind].leave ? overlays[kind].leave : overlays[kind].close);
}
