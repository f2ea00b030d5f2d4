/*
 * Paints one tab into a new bitmap at each rebuild: the ground first, then an icon or picture in
 * the middle. The picture is shared with the caller, who may dispose of it, so that is checked
 * before each use.
 */
#include "gui/tabs/TabsItemSmileSticker.h"

#include "gui/lightbox/UI.h"
#include "sys/assets/makeIcon.h"

namespace {
constexpr double iconPart = 0.5; // of the height
constexpr double picturePart = 0.7;
constexpr Argb opaqueWhite = 0xFFFFFFFF;
}

std::shared_ptr<ImageBitmapData> TabsItemSmileSticker::face(int height) const
{
    if (m_icon != IconId::None)
        return makeIcon(m_icon, int(height * iconPart), int(height * iconPart));
    return m_picture && !m_picture->isDisposed() ? m_picture : nullptr;
}

void TabsItemSmileSticker::rebuild(int width, int height)
{
    height = std::max(1, height);
    const auto bitmap = make<ImageBitmapData>(QStringLiteral("TabsItemSmileSticker"), width, height);
    // White tiles on the strip's grey ground, and white lines between the others.
    bitmap->fill(selection ? bitmap->rect() : QRect(width - 1, 0, 1, height), opaqueWhite);
    if (const auto icon = face(height)) {
        // An icon is already made at half the height; a picture is scaled to 0.7 of it. At height
        // 100, a picture 140 high gets 70 / 140 = 0.5.
        const double scale
            = m_icon != IconId::None ? 1 : int(height * picturePart) / double(std::max(1, icon->height()));
        const QPoint place(int((width - icon->width() * scale) / 2), int((height - icon->height() * scale) / 2));
        bitmap->draw(
            *icon, {.matrix = Matrix {.a = scale, .d = scale, .tx = double(place.x()), .ty = double(place.y())}});
    }
    UI::replaceBitmap(*this, bitmap);
}
