#include "screens/payments/settings/FieldInfoComponent.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double valueSize = 0.36;
constexpr double captionSize = 0.21;

std::shared_ptr<ImageBitmapData> render(const QString& text, double size, int width, bool wraps, Rgb colour)
{
    return UI::renderText({
        .text = text,
        .width = double(std::max(1, width)),
        .multiline = wraps,
        .align = Align::Left,
        .fontSize = size * Config::FINGER_SIZE(),
        .wordWrap = wraps,
        .textColor = colour,
        .isTransparent = true,
    });
}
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
    UI::replaceBitmap(*m_valuePicture, render(m_value, valueSize, room, true, AppTheme::GREY_DARK));
    UI::replaceBitmap(*m_labelPicture, render(m_label + ":", captionSize, room, false, AppTheme::GREY_MEDIUM));
    m_valuePicture->setPosition(Config::DOUBLE_MARGIN(), Config::MARGIN());
    m_labelPicture->setPosition(Config::DOUBLE_MARGIN(), m_valuePicture->y() + m_valuePicture->height());
}

void FieldInfoComponent::dispose()
{
    UI::destroy(m_valuePicture);
    UI::destroy(m_labelPicture);
}
