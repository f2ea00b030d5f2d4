/*
 * Shows an icon fitted into a box four times as wide as high, so a height of 20 allows a width of
 * 80. setIcon() changes only the face: leaving out the colour does not bring back the
 * constructor's.
 */
#include "gui/button/IconButton.h"

#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"

namespace {
constexpr int widest = 4; // heights
}

void IconButton::construct()
{
    BitmapButton::construct();
    // The face is everybody's.
    disposeBitmapOnDestroy = false;
    setStandartButtonParams(Press::Grows);
    setIcon(m_icon, m_colour);
}

void IconButton::setIcon(IconId icon, std::optional<Rgb> colour)
{
    const int height = std::max(1, m_height);
    setBitmapData(makeIcon(icon, widest * height, height, colour));
}
