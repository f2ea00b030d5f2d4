/*
 * Fills an area with a plain ground, a centred text and, if room remains, an illustration below
 * it. construct() makes the nodes; setSize() lays them out and can be called repeatedly.
 */
#include "screens/innerScreens/EmptyClip.h"

#include "Config.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb textColour = 0x666666;
constexpr Rgb ground = AppTheme::WHITE;
}

void EmptyClip::construct()
{
    m_label = make<TextField>();
    m_label->setFormat({.size = double(Config::FINGER_SIZE_DOT_35()), .colour = textColour, .align = Align::Center});
    m_label->setMultiline(true);
    m_label->setWordWrap(true);
    m_label->setAutoSize(AutoSize::Left);
    m_label->setY(Config::FINGER_SIZE());
    m_picture = make<Picture>();
    addChild(m_label);
    addChild(m_picture);
}

void EmptyClip::setSize(int width, int height)
{
    // The text is compared too, so a changed wording is laid out again at the same size.
    if (QSize(width, height) == m_size && m_label->text() == m_text.text())
        return;
    m_size = {width, height};
    graphics().clear();
    graphics().fillRect(0, 0, width, height, ground);
    m_label->setText(m_text);
    m_label->setWidth(width);
    const int finger = Config::FINGER_SIZE();
    const int top = int(2 * finger + m_label->height());
    // With a finger of 100, a height of 800 and a label of 60, the picture starts at 260 and gets
    // 440, leaving a finger below.
    const int free = height - finger - top;
    m_picture->setVisible(free > 0 && width > finger);
    if (!m_picture->visible())
        return;
    m_picture->setBitmap(drawIcon(m_illustration, width - finger, free));
    m_picture->setPosition(int((width - m_picture->width()) / 2), top);
}

void EmptyClip::hide()
{
    removeFromParent();
    m_picture->setBitmap(nullptr);
    // Forgetting the size makes the next setSize() draw the picture again.
    m_size = {};
}
