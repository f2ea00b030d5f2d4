/*
 * Listens for stage resizes only while attached, and lays out at once on attaching.
 */
#include "gui/components/Overlay.h"

#include "platform/Stage.h"
#include "sys/signals/follow.h"

void Overlay::stageChanged(bool attached)
{
    Sprite::stageChanged(attached);
    follow(Stage::current()->onResize(), bind<&Overlay::onResize>(this), attached);
    if (attached)
        onResize();
}

void Overlay::onResize() { layOut(Stage::current()->size()); }
