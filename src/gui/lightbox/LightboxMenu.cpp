/*
 * Shows one or two buttons along the bottom of the view and runs the callback of the one tapped.
 * The buttons are mere bitmaps; the menu takes the tap itself and finds the button by its
 * position. setSize() and setCallbacks() can come before show(), because nothing is rendered while
 * the menu is hidden.
 */
#include "gui/lightbox/LightboxMenu.h"

#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/pointerManager/PointerManager.h"

namespace {
constexpr int buttonsVericalSizeCoef = 10;

void draw(Picture& face, const QString& text, int x, int width, int height)
{
    face.setX(x);
    face.setBitmap(UI::renderButtonOld({.text = text.toUpper(), .width = double(width), .height = double(height)}));
}
}

void LightboxMenu::construct()
{
    m_holder = make<Sprite>();
    m_buttonCancel = make<Picture>();
    m_buttonOk = make<Picture>();
    m_holder->addChild(m_buttonCancel);
    m_holder->addChild(m_buttonOk);
    addChild(m_holder);
    // The tap must land on the menu itself, where onTap() is registered.
    setChildrenTakePointer(false);
    setVisible(false);
    PointerManager::addTap(this, bind<&LightboxMenu::onTap>(this));
}

int LightboxMenu::buttonVerticalSize() const { return m_viewHeight / buttonsVericalSizeCoef; }

void LightboxMenu::setSize(int width, int height)
{
    if (width == m_viewWidth && height == m_viewHeight)
        return;
    m_viewWidth = width;
    m_viewHeight = height;
    layOut();
}

void LightboxMenu::setCallbacks(const Callback<>& cancelCallback, const Callback<>& okCallback)
{
    m_cancelCallback = cancelCallback;
    m_okCallback = okCallback;
    layOut();
}

void LightboxMenu::show()
{
    // Set before layOut(), which returns at once while this is false.
    m_isShown = true;
    setVisible(true);
    layOut();
}

void LightboxMenu::hide()
{
    m_isShown = false;
    setVisible(false);
}

void LightboxMenu::setHideOffset(int offset)
{
    if (offset == m_hideOffset)
        return;
    m_hideOffset = offset;
    // Only the holder moves, so the bitmaps need no new rendering while the offset changes.
    place();
}

void LightboxMenu::layOut()
{
    if (!m_isShown)
        return;
    place();
    // Both are freed first, so a button whose callback has been taken away disappears.
    UI::replaceBitmap(*m_buttonCancel, nullptr);
    UI::replaceBitmap(*m_buttonOk, nullptr);
    const bool both = m_cancelCallback && m_okCallback;
    // In a view 400 wide, two buttons get 200 each and OK begins at 200; one alone gets all 400.
    const int width = both ? m_viewWidth / 2 : m_viewWidth;
    if (m_okCallback)
        draw(*m_buttonOk, Lang::textOk, both ? width : 0, width, buttonVerticalSize());
    // One pixel more, so that the halves leave no gap.
    if (m_cancelCallback)
        draw(*m_buttonCancel, Lang::textCancel, 0, width + 1, buttonVerticalSize());
}

// In a view 800 high the buttons are 80 high and lie at 720; an offset of 80 moves them to 800,
// just out of view.
void LightboxMenu::place() { m_holder->setY(m_viewHeight - buttonVerticalSize() + m_hideOffset); }

void LightboxMenu::onTap(PointerEvent& event)
{
    const QPointF at = fromStage(event.stage);
    if (!m_isShown || at.y() < m_viewHeight - buttonVerticalSize())
        return;
    // A lone button answers over the whole width. With both, the left half cancels, matching where
    // layOut() puts them.
    const bool cancels = m_cancelCallback && (!m_okCallback || at.x() < m_viewWidth / 2);
    (cancels ? m_cancelCallback : m_okCallback)();
}

void LightboxMenu::dispose()
{
    UI::replaceBitmap(*m_buttonCancel, nullptr);
    UI::replaceBitmap(*m_buttonOk, nullptr);
    m_cancelCallback = nullptr;
    m_okCallback = nullptr;
}
