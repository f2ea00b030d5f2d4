/*
 * Prepares a button for scrolling content and turns a drawing into its bitmap. Subclasses build a
 * node and pass it to setFace(), which draws it once into an image of the given size.
 */
#include "gui/button/DrawnButton.h"

#include "sys/imageManager/ImageBitmapData.h"

void DrawnButton::construct()
{
    BitmapButton::construct();
    setStandartButtonParams();
    scrollAlong();
}

void DrawnButton::setFace(const char* name, const Node& drawing, int width, int height)
{
    if (isDisposed())
        return;
    const auto face = make<ImageBitmapData>(QString::fromLatin1(name), width, height);
    face->draw(drawing, {.quality = Quality::Best});
    setBitmapData(face, true);
}
