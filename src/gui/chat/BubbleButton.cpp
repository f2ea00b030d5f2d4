#include "gui/chat/BubbleButton.h"

#include "Config.h"
#include "gui/lightbox/UI.h"

namespace {
constexpr double fontSize = 0.28; // in fingers
}

void BubbleButton::setText(const QString& text, int width)
{
    const TextLook look {
        .text = text,
        .width = double(width),
        .align = m_look.textAlign,
        .fontSize = Config::FINGER_SIZE() * fontSize,
        .wordWrap = true,
        .textColor = m_look.textColor,
        .backgroundColor = m_look.bgColor,
        .isHtml = true,
    };
    setBitmapData(UI::renderTextPlane(look,
                      {
                          .borderColor = m_look.borderColor,
                          .borderRadius = double(Config::FINGER_SIZE_DOT_25()),
                          .borderThickness = m_look.borderThickness,
                          .paddingH = double(Config::DOUBLE_MARGIN()),
                          .paddingV = double(Config::MARGIN()),
                      }),
        true);
}
