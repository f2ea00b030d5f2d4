#include "gui/chat/BubbleButton.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "utils/fittingSize.h"

namespace {
double textSize() { return 0.28 * Config::FINGER_SIZE(); }
int padding() { return Config::DOUBLE_MARGIN(); }
}

void BubbleButton::setText(const QString& text, int width) { draw(text, width, textSize()); }

void BubbleButton::setLine(const QString& text, int width)
{
    draw(text, width, fittingSize(text, textSize(), width - 2 * padding()));
}

void BubbleButton::draw(const QString& text, int width, double fontSize)
{
    const TextLook look {
        .text = text,
        .width = double(width),
        .align = m_look.textAlign,
        .fontSize = fontSize,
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
                          .paddingH = double(padding()),
                          .paddingV = double(Config::MARGIN()),
                      }),
        true);
}
