#pragma once

#include "gui/lightbox/UI.h"
#include "platform/Picture.h"

// A ready picture among the fields of a form. It owns its bitmap.
class FormPicture : public Picture {
public:
    void show(const std::shared_ptr<Pixels>& bitmap) { UI::replaceBitmap(*this, bitmap); }

    void activate() {}
    void deactivate() {}
    void dispose() { UI::destroy(shared(this)); }
};
