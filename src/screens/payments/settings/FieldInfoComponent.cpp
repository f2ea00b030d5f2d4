/*
 * Shows a value with its caption below, both as pictures of rendered text. construct() only adds
 * the empty pictures, so nothing can be read until draw() has rendered them for a width.
 */
#include "screens/payments/settings/FieldInfoComponent.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "screens/payments/settings/SettingText.h"

namespace {
constexpr double valueSize = 0.36;
}

void FieldInfoComponent::construct()
{
    Sprite::construct();
    m_valuePicture = make<Picture>();
    m_labelPicture = make<Picture>();
    addChild(m_valuePicture);
    addChild(m_labelPicture);
}

void FieldInfoComponent::draw(int width)
{
    const int room = width - 2 * Config::DOUBLE_MARGIN();
    UI::replaceBitmap(*m_valuePicture,
        SettingText {.text = m_value, .size = valueSize, .colour = AppTheme::GREY_DARK, .wraps = true}.render(room));
    UI::replaceBitmap(*m_labelPicture, SettingText {m_label + ":"}.render(room));
    m_valuePicture->setPosition(Config::DOUBLE_MARGIN(), Config::MARGIN());
    // The value may wrap over several lines, so the caption's place is known only after the value
    // has been rendered.
    m_labelPicture->setPosition(Config::DOUBLE_MARGIN(), m_valuePicture->y() + m_valuePicture->height());
}

void FieldInfoComponent::dispose()
{
    UI::destroy(m_valuePicture);
    UI::destroy(m_labelPicture);
}
