/*
 * Renders a single underlined line as the button's face, cut to the given width. construct() sets
 * only the touch behaviour, so the owner calls draw() to give it a face.
 */
#include "gui/button/LinkButton.h"

#include "Config.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb linkColour = 0x0000EE;
}

void LinkButton::construct()
{
    BitmapButton::construct();
    setStandartButtonParams(Press::Darkens);
    cancelOnVerticalMovement = true;
    // The margin widens the touch area on all four sides: 20 around a text of 200 by 30 gives 240
    // by 70.
    setOverflow(m_touchMargin, m_touchMargin, m_touchMargin, m_touchMargin);
}

void LinkButton::draw(const QString& text, int maxWidth)
{
    setBitmapData(TextUtils::createTextFieldData({
                      .text = text,
                      .width = double(maxWidth),
                      .multiline = false,
                      .align = Align::Left,
                      .fontSize = double(Config::fingers(0.3)),
                      .textColor = linkColour,
                      .isTransparent = true,
                      .isUnderlined = true,
                      .truncate = true,
                  }),
        true);
}
