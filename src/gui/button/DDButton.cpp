/*
 * Keeps a label and a size, and renders a new face when either changes. Setters lead to redraw(),
 * which waits until both sides are at least 1, so label and size may come in any order.
 */
#include "gui/button/DDButton.h"

#include "gui/button/DropDownField.h"
#include "gui/lightbox/UI.h"
#include "sys/theme/AppTheme.h"

DDButton::DDButton(const Callback<QString>& callback, const QString& label)
    : m_text(label.isEmpty() ? DropDownField::placeholder() : label)
{
    tapCallback = callback;
}

void DDButton::setText(const QString& text)
{
    if (text == m_text)
        return;
    m_text = text;
    redraw();
}

void DDButton::updateDefaultLabel(const QString& label)
{
    setText(label.isEmpty() ? DropDownField::placeholder() : label);
}

void DDButton::setSize(int width, int height)
{
    if (width >= 1 && height >= 1)
        resize(width, height);
}

// Width and height may arrive one by one: setViewWidth(200) on a new button is only remembered,
// and setViewHeight(40) then draws 200 by 40. An unchanged size costs no rendering.
void DDButton::resize(int width, double height)
{
    if (width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    redraw();
}

void DDButton::redraw()
{
    // A size below 1 leaves the previous face in place.
    if (m_width < 1 || m_height < 1 || isDisposed())
        return;
    setBitmapData(UI::renderDropdownButton({
                      .text = m_text,
                      .width = double(m_width),
                      .height = m_height,
                      .textColor = AppTheme::GREY_DARK,
                      .fillColor = AppTheme::WHITE,
                      .borderColor = AppTheme::GREY_SEMI_LIGHT,
                      .borderRadius = double(AppTheme::BUTTON_CORNER_RADIUS()),
                      .triangleColor = AppTheme::GREY_DARK,
                  }),
        true);
}
