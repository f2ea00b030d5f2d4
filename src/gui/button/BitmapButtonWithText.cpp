/*
 * Draws a coloured box with a label and an optional icon into one bitmap and hands it to
 * BitmapButton as the face. The look given to the constructor is kept, and redraw() lays
 * everything out from it anew. That happens on construction, on each setIcon(), and in draw() if
 * the width has changed.
 */
#include "gui/button/BitmapButtonWithText.h"

#include "Config.h"
#include "gui/lightbox/UILayout.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
std::shared_ptr<Node> cross(Rgb colour)
{
    const int side = Config::fingers(0.3);
    const auto icon = make<Sprite>();
    Graphics& lines = icon->graphics();
    lines.lineStyle(3, colour);
    lines.moveTo(0, 0);
    lines.lineTo(side, side);
    lines.moveTo(side, 0);
    lines.lineTo(0, side);
    return icon;
}
}

std::shared_ptr<Node> BitmapButtonWithText::closeButtonIcon() { return cross(AppTheme::GREY_LIGHT); }

void BitmapButtonWithText::construct()
{
    BitmapButton::construct();
    setDownScale(1.01);
    redraw();
}

void BitmapButtonWithText::setIcon(const std::shared_ptr<Node>& icon)
{
    m_look.icon = icon;
    redraw();
}

void BitmapButtonWithText::draw(int width)
{
    // Stores the new width and compares the old one with it, so an unchanged width costs no new
    // bitmap.
    if (std::exchange(m_look.width, width) != width)
        redraw();
}

void BitmapButtonWithText::redraw()
{
    const TextField& field = TextUtils::layOut({
        .text = m_look.label,
        .multiline = false,
        .fontSize = m_look.height * m_look.textSizeModifyer,
        .textColor = AppTheme::GREY_LIGHT,
    });

    // Whole-number division: a width of 205 gives an offset of 20.
    const auto offset = [this](int given) { return given == -1 ? m_look.width / 10 : given; };
    const double left = offset(m_look.leftLabelOffset);
    const double right = m_look.width - offset(m_look.rightLabelOffset);
    const double iconWidth = m_look.icon ? m_look.icon->width() : 0;
    double iconX = (m_look.width - iconWidth) / 2;
    double textX = (m_look.width - field.width()) / 2;
    if (m_look.align == Align::Left) {
        iconX = left;
        // The left offset also serves as the gap between icon and label: with an offset of 20 and
        // an icon 30 wide, the label starts at 70.
        textX = m_look.icon ? 2 * left + iconWidth : left;
    } else if (m_look.align == Align::Right) {
        iconX = right - iconWidth;
        textX = (m_look.icon ? iconX - Config::fingers(0.2) : right) - field.width();
    }

    const auto face = make<ImageBitmapData>(
        QStringLiteral("BitmapButtonWithText.actualBitmap"), m_look.width, m_look.height, true, m_look.colour);
    if (m_look.icon)
        UILayout::drawAround(*face, *m_look.icon, iconX, m_look.height / 2.0);
    // Drawn after the icon, so the label lies on top where the two overlap.
    UILayout::drawAround(*face, field, textX, m_look.height / 2.0);
    setBitmapData(face, true);
}
