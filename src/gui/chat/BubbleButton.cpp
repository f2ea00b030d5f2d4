/*
 * Renders a text with its bubble into the button's bitmap. setText() and setLine() store the text
 * and which kind it is, then share fitTo(), which can therefore render the same content again at
 * another width.
 */
#include "gui/chat/BubbleButton.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "utils/fittingSize.h"

namespace {
double textSize() { return 0.28 * Config::FINGER_SIZE(); }
int padding() { return Config::DOUBLE_MARGIN(); }
}

void BubbleButton::setText(const QString& text, int width)
{
    m_text = text;
    m_isLine = false;
    fitTo(width);
}

void BubbleButton::setLine(const QString& text, int width)
{
    m_text = text;
    m_isLine = true;
    fitTo(width);
}

void BubbleButton::fitTo(int width)
{
    const TextLook look {
        .text = m_text,
        .width = double(width),
        .align = m_look.textAlign,
        .fontSize = m_isLine ? fittingSize(m_text, textSize(), width - 2 * padding()) : textSize(),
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
