/*
 * Measures a label and an optional icon, derives the box width from them and paints the whole as
 * one bitmap. layOut() holds the arithmetic and changes nothing, so the getters can ask for it
 * before anything is drawn. Changes of text or limits mark the face as stale, and draw() returns
 * at once when it is not.
 */
#include "gui/button/RoundedButton.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
double gap() { return 1.2 * Config::MARGIN(); }
double strip() { return 0.12 * Config::FINGER_SIZE(); }
int inset() { return int(1.8 * Config::MARGIN()); }
}

void RoundedButton::construct()
{
    DrawnButton::construct();
    m_field = UIFactory::createTextField(m_look.fontSize, false, false, AppTheme::WHITE);
    // A negative height stands for the default of five margins.
    if (m_look.boxHeight < 0)
        m_look.boxHeight = 5 * Config::MARGIN();
    m_field->setText(m_look.label);
    if (m_look.icon == IconId::None)
        return;
    const int side = Config::fingers(0.3);
    m_icon = make<Picture>(makeIcon(m_look.icon, 4 * side, side));
}

double RoundedButton::iconWidth() const { return m_icon ? m_icon->width() : 0; }

double RoundedButton::iconGap() const { return m_icon ? gap() : 0; }

RoundedButton::Layout RoundedButton::layOut() const
{
    Layout layout;
    layout.textWidth = m_field->textWidth() + 4;
    // With a margin of 10, no icon and a measured text of 100, textWidth is 104 and the width 174.
    // That leaves a textRoom of 174 - 36 = 138. An upper limit of 120 leaves 84, so the text is
    // cropped.
    layout.width = int(iconWidth() + layout.textWidth + 7 * Config::MARGIN() + iconGap());
    if (m_minimum > 0)
        layout.width = std::max(layout.width, m_minimum);
    // Applied last, so the upper limit beats both the text and the lower limit.
    if (m_maximum > 0)
        layout.width = std::min(layout.width, m_maximum);
    const double besideText = m_icon ? 1.6 * Config::MARGIN() + iconWidth() : 0;
    layout.textRoom = std::max(0, int(layout.width - besideText - 2 * inset()));
    return layout;
}

bool RoundedButton::isTextCropped() const
{
    const Layout layout = layOut();
    return layout.textRoom < layout.textWidth;
}

int RoundedButton::getHeight() const { return int(m_look.boxHeight + strip()); }

void RoundedButton::setSizeLimits(int minimum, int maximum)
{
    minimum = std::min(minimum, maximum);
    if (minimum == m_minimum && maximum == m_maximum)
        return;
    m_minimum = minimum;
    m_maximum = maximum;
    m_isStale = true;
}

void RoundedButton::setValue(const QString& label)
{
    const QString text = label.isNull() ? Lang::textInvite : label;
    if (text != m_field->text()) {
        m_field->setText(text);
        m_isStale = true;
    }
    // Also with an unchanged text, since new limits may still be waiting to be drawn.
    draw();
}

void RoundedButton::draw()
{
    if (!m_isStale)
        return;
    m_isStale = false;

    const Layout layout = layOut();
    const int width = layout.width;
    const int height = m_look.boxHeight;
    const double corner = m_look.cornerRounding.value_or(gap());
    const auto box = make<Sprite>();
    box->graphics().beginFill(m_look.bottomColor);
    // The lower box is painted first and shifted down; what the upper one leaves uncovered is the
    // strip.
    box->graphics().drawRoundRect(0, int(m_look.shadowHeight.value_or(strip())), width, height, corner);
    box->graphics().beginFill(m_look.topColor);
    box->graphics().drawRoundRect(0, 0, width, height, corner);

    // Icon, gap and text stand in the middle together.
    const QString label = m_field->text();
    m_field->setWidth(std::min<double>(layout.textWidth, layout.textRoom));
    if (layout.textRoom < layout.textWidth)
        TextUtils::truncate(*m_field);
    const int left = int((width - m_field->width() - iconWidth() - iconGap()) / 2);
    m_field->setPosition(int(left + iconWidth() + iconGap()), int((height - m_field->height()) / 2));
    box->addChild(m_field);
    if (m_icon) {
        m_icon->setPosition(left, int((height - m_icon->height()) / 2));
        box->addChild(m_icon);
    }
    setFace("RoundedButton.draw", *box, width, getHeight());
    // Puts the whole label back after the cut, because layOut() measures this field and setValue()
    // compares with it. With the cut text left in, a wider limit could not bring the rest back.
    m_field->setText(label);
}
