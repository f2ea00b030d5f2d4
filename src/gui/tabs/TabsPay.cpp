/*
 * Lays a strip of tabs out over a full width and, when they do not fit, lets two arrows page
 * through them. updateView() measures the tabs first, decides whether they fit, and then either
 * widens them within the margins or gives the strip the whole width. checkArrows() runs again
 * after a layout, a finished move, a selection and a change of activity, since each can change
 * what is hidden at the ends.
 */
#include "gui/tabs/TabsPay.h"

#include "gui/button/BitmapButton.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"

namespace {
constexpr double pagingTime = 0.2;

void show(const std::shared_ptr<BitmapButton>& arrow, bool shown)
{
    arrow->setVisible(shown);
    setActive(shown, arrow);
}
}

void TabsPay::setWidthAndHeight(int width, int height)
{
    const bool isTurned = std::exchange(m_fullWidth, width) != width;
    Tabs::setWidthAndHeight(width - 2 * look().marginSides, height);
    if (isTurned)
        showCurrent();
}

void TabsPay::updateView()
{
    if (isDisposed())
        return;
    drawArrows();
    // Takes back the share of the last layout; otherwise it would count as the tabs' own width
    // when the strip is measured.
    share(0);
    m_allFit = m_fullWidth > stripWidth() + 2;
    // Rounded down, so that the shares do not exceed the row: 320 wide with margins of 10 and 4
    // tabs of 240 in all leaves 60, or 15 for each.
    if (m_allFit && !stock().empty())
        share(int((m_fullWidth - 2 * look().marginSides - stripWidth()) / double(stock().size())));
    _view->setX(m_allFit ? look().marginSides : 0);
    useWidth(m_allFit ? m_fullWidth - 2 * look().marginSides : m_fullWidth);
    _view->setClip(QRectF(0, 0, width(), height()));
    Tabs::updateView();
    checkArrows();
}

void TabsPay::share(int freeWidth)
{
    // The share is below 0 when the tabs fit the full width but not the width within the margins:
    // 320 - 20 - 310 = -10.
    for (const auto& item : stock())
        item->cutByLeft(std::max(0, freeWidth));
    stack();
}

// --- Arrows ---

std::shared_ptr<BitmapButton> TabsPay::makeArrow(bool left)
{
    const double width = int(0.6 * height());
    const auto face = make<Sprite>();
    face->graphics().beginLinearFill({left ? 0.0 : width, 0}, {left ? width : 0.0, 0},
        {{look().arrowGround, 1, 0}, {look().arrowGround, 1, 0.75}, {look().arrowGround, 0.1, 1}});
    face->graphics().drawRect(0, 0, width, height());
    face->graphics().endFill();
    const int size = int(0.3 * height());
    const auto icon = make<Picture>(makeIcon(IconId::IconArrowWhiteRight, size, size, look().arrowColour));
    // Mirroring turns the left icon over its own x, so it is placed one icon width further right.
    // At height 100 the ground is 60 wide and the icon 30: the left one at 45 and the right one at
    // 15 both cover 15 to 45.
    icon->setPosition((width + (left ? size : -size)) / 2, int(0.35 * height()));
    if (left)
        icon->setScaleX(-1);
    face->addChild(icon);

    const auto arrow = make<BitmapButton>();
    arrow->setStandartButtonParams(BitmapButton::Press::Darkens);
    arrow->cancelOnVerticalMovement = true;
    arrow->setBitmapData(UI::getSnapshot(face, "TabsPay.tabButton"), true);
    arrow->setVisible(false);
    _view->addChild(arrow);
    return arrow;
}

void TabsPay::drawArrows()
{
    // The arrows' bitmaps depend on the height alone; a new width just moves the right one.
    if (m_arrowHeight != height()) {
        for (const auto& arrow : {m_left, m_right})
            if (arrow)
                arrow->dispose();
        m_arrowHeight = height();
        m_left = makeArrow(true);
        m_left->tapCallback = bind<&TabsPay::onLeft>(this);
        m_right = makeArrow(false);
        m_right->tapCallback = bind<&TabsPay::onRight>(this);
    }
    m_right->setX(m_fullWidth - m_right->width());
}

void TabsPay::checkArrows()
{
    // A selection or activation can come before the first layout has made the arrows.
    if (!m_left)
        return;
    const bool needed = isActive() && !m_allFit;
    const double hidden = 1; // pixels of a tab that need no arrow
    show(m_left, needed && box()->x() < -hidden);
    show(m_right, needed && box()->x() + stripWidth() > Tabs::width() + hidden);
}

void TabsPay::onLeft()
{
    if (isSelecting())
        return;
    if (currentID().isEmpty()) {
        moveTo(box()->x() + width(), pagingTime);
        return;
    }
    // Ends as the last tab that begins more than a pixel before the visible edge. With the strip
    // at -150 and tabs at 0, 100 and 200, that is 100.
    double target = 0;
    for (const auto& item : stock())
        if (item->x() < -box()->x() - 1)
            target = item->x();
    moveTo(-target, pagingTime);
}

void TabsPay::onRight()
{
    if (isSelecting())
        return;
    if (currentID().isEmpty()) {
        moveTo(box()->x() - width(), pagingTime);
        return;
    }
    for (const auto& item : stock())
        if (item->x() > -box()->x() + 1) {
            moveTo(-item->x(), pagingTime);
            return;
        }
}

void TabsPay::onMove(bool stopped)
{
    Tabs::onMove(stopped);
    if (stopped)
        checkArrows();
}

void TabsPay::select(const QString& id, bool animate, bool ignoreSide)
{
    Tabs::select(id, animate, ignoreSide);
    checkArrows();
}

// --- Life ---

void TabsPay::activate()
{
    Tabs::activate();
    checkArrows();
}

void TabsPay::deactivate()
{
    Tabs::deactivate();
    checkArrows();
}

void TabsPay::dispose()
{
    if (isDisposed())
        return;
    for (const auto& arrow : {m_left, m_right})
        if (arrow)
            arrow->dispose();
    Tabs::dispose();
}
