/*
 * Scrolls objects vertically by moving m_box inside the clipped _view. The y of m_box is the
 * position: 0 at the top and m_height minus the content, a negative number, at the end. Drags, new
 * sizes and changed objects lead to moved(), which keeps the box within its ends, places the bar
 * and hides what is out of view. The content is measured once for each pass and handed down as a
 * parameter.
 */
#include "gui/components/ScrollPanel.h"

#include "Config.h"
#include "gui/components/setActive.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/Tween.h"
#include "sys/echo/echo.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/tapper/TapperInstance.h"

namespace {
constexpr int settleFrames = 10;
constexpr double pull = 0.4; // back from beyond an end, at each step
constexpr double barAlpha = 0.4;

double roomOfField() { return Config::fingers(1.2); } // within an object that is higher
int shortestBar() { return Config::FINGER_SIZE_DOT_5(); }
}

void ScrollPanel::construct()
{
    _view = make<Sprite>();
    m_box = make<Sprite>();
    m_scrollBar = make<Sprite>();
    m_scrollBar->setAlpha(0);
    m_scrollBar->setTakesPointer(false);
    _view->addChild(m_box);
    // Added after the box, so it lies over the content, and outside it, so it does not scroll
    // along.
    _view->addChild(m_scrollBar);
    drawBackground();
    // Another field in focus may be out of view, which update() puts right.
    Keyboard::S_NEXT_FIELD.add(bind<&ScrollPanel::update>(this));
}

// --- Objects ---

void ScrollPanel::addObject(const std::shared_ptr<Node>& object)
{
    if (_isDisposed || !object || std::find(m_items.begin(), m_items.end(), object) != m_items.end())
        return;
    // The panel never places the object itself. Whoever moves or resizes one later has to call
    // updateObjects().
    m_box->addChild(object);
    m_items.push_back(object);
    updateObjects();
}

void ScrollPanel::addObject(const std::shared_ptr<MobileClip>& clip)
{
    if (clip)
        addObject(std::shared_ptr<Node>(clip->view()));
}

void ScrollPanel::removeObject(const std::shared_ptr<Node>& object)
{
    if (_isDisposed)
        return;
    if (object && std::erase(m_items, object) > 0)
        m_box->removeChild(object);
    updateObjects();
}

void ScrollPanel::removeObject(const std::shared_ptr<MobileClip>& clip)
{
    removeObject(std::shared_ptr<Node>(clip ? clip->view() : nullptr));
}

void ScrollPanel::removeAllObjects()
{
    if (_isDisposed)
        return;
    // Position, bar and dragging stay as they were until the next updateObjects(), which
    // addObject() calls by itself.
    for (const auto& item : std::exchange(m_items, {}))
        m_box->removeChild(item);
}

void ScrollPanel::updateObjects()
{
    if (_isDisposed)
        return;
    const double content = contentHeight();
    updateDragging(content);
    // Has to come before moved(), which places the bar by its height.
    setScrollBarSize(content);
    moved(false, content);
}

// --- Size and looks ---

void ScrollPanel::setWidthAndHeight(int width, int height, bool needUpdate)
{
    if (_isDisposed)
        return;
    const bool isNew = width != m_width || height != m_height;
    m_width = width;
    m_height = height;
    if (isNew || needUpdate)
        update();
}

void ScrollPanel::setSizeAbove(Node& bar, int barHeight, int width, int height)
{
    // The bar gives way when too little height is left for the object in focus. With 120 as the
    // room of a field and an object of 500, a bar of 100 stays at a height of 300, which leaves
    // 200, but goes at 200, which leaves 100. With nothing in focus it stays as long as it fits.
    const bool hasBar = height - barHeight >= std::min(heightInFocus(), roomOfField());
    bar.setVisible(hasBar);
    setWidthAndHeight(width, hasBar ? height - barHeight : height);
}

void ScrollPanel::update()
{
    if (_isDisposed)
        return;
    if (m_tapper)
        m_tapper->setBounds({m_width, m_height});
    const double content = contentHeight();
    updateDragging(content);
    setScrollBarSize(content);
    drawBackground();
    checkForItemInFocus(content);
    moved(false, content);
}

void ScrollPanel::drawBackground()
{
    Graphics& graphics = _view->graphics();
    graphics.clear();
    // An invisible one still takes presses.
    graphics.fillRect(
        0, 0, m_width, m_height, m_background ? m_backgroundColor : 0, m_background ? m_backgroundAlpha : 0);
    _view->setClip(m_clips ? std::optional(QRectF(0, 0, m_width, m_height)) : std::nullopt);
}

void ScrollPanel::setBackground(bool shown)
{
    if (_isDisposed)
        return;
    m_background = shown;
    drawBackground();
}

void ScrollPanel::setBackgroundColor(Rgb colour)
{
    if (_isDisposed)
        return;
    m_backgroundColor = colour;
    drawBackground();
}

void ScrollPanel::setBackgroundAlpha(double alpha)
{
    if (_isDisposed)
        return;
    m_backgroundAlpha = alpha;
    drawBackground();
}

void ScrollPanel::setMask(bool clips)
{
    if (_isDisposed)
        return;
    m_clips = clips;
    drawBackground();
}

// --- Where the content is ---

double ScrollPanel::contentHeight() const
{
    const double end = m_box ? m_box->contentBox().bottom() : 0;
    // Measured from the panel's top, so space above the first object counts. An empty panel has no
    // room below either.
    return end > 0 ? end + m_roomBelow : 0;
}

void ScrollPanel::setRoomBelow(int pixels)
{
    m_roomBelow = pixels;
    updateObjects();
}

int ScrollPanel::itemsHeight() const { return int(contentHeight()); }

bool ScrollPanel::fitInScrollArea() const { return !_isDisposed && contentHeight() <= m_height; }

int ScrollPanel::getPositionY() const { return m_box ? int(-m_box->y()) : 0; }

bool ScrollPanel::isItemVisible(const Node& item) const
{
    if (_isDisposed)
        return false;
    const double top = item.y() + m_box->y();
    // An object cut off at either edge does not count as visible.
    return top >= 0 && top + item.height() <= m_height;
}

void ScrollPanel::scrollToPosition(int position)
{
    if (_isDisposed)
        return;
    // Stops at the end of the content. With a height of 300 and content of 1000, position 200
    // gives y = -200, but 900 gives -700.
    m_box->setY(std::max<double>(-position, std::min(0.0, m_height - contentHeight())));
    onMoved(false);
}

void ScrollPanel::scrollToBottom()
{
    if (_isDisposed || fitInScrollArea())
        return;
    m_box->setY(m_height - contentHeight());
    onMoved(true);
}

// --- Movement ---

void ScrollPanel::enable()
{
    if (_isDisposed)
        return;
    m_isEnabled = true;
    m_scrollBar->setVisible(true);
    updateDragging(contentHeight());
}

void ScrollPanel::disable()
{
    if (_isDisposed)
        return;
    m_isEnabled = false;
    m_scrollBar->setVisible(false);
    updateDragging(contentHeight());
}

void ScrollPanel::updateDragging(double content)
{
    const bool takesDrags = m_isEnabled && content > m_height;
    if (takesDrags == m_takesDrags)
        return;
    m_takesDrags = takesDrags;
    if (!m_tapper) {
        m_tapper = make<TapperInstance>(
            Stage::current(), m_box, bind<&ScrollPanel::onDragged>(this), QSize(m_width, m_height));
        m_tapper->setTapCallback(bind<&ScrollPanel::endMovement>(this));
    }
    setActive(takesDrags, m_tapper);
    // Content that shrinks during a drag, or disable(), would otherwise leave the panel marked as
    // moving.
    if (!takesDrags)
        endMovement();
}

void ScrollPanel::onDragged(bool stopped)
{
    m_isMoving = !stopped;
    onMoved(stopped);
}

// A press ends the coasting without a report, perhaps beyond an end.
void ScrollPanel::endMovement()
{
    if (m_isMoving)
        onDragged(true);
}

void ScrollPanel::onMoved(bool stopped)
{
    if (!_isDisposed)
        moved(stopped, contentHeight());
}

void ScrollPanel::moved(bool stopped, double content)
{
    if (!stopped) {
        // A fade still running would dim the bar again.
        Tween::stop(m_scrollBar.get());
        setBarAlpha(1);
    }
    // Goes before cull(), which relies on the corrected position.
    checkBoxBounds(stopped, content);
    cull();
}

void ScrollPanel::checkBoxBounds(bool stopped, double content)
{
    // Besides resetting the position, this return keeps an end of 0 from the division below.
    if (content <= m_height) {
        m_box->setY(0);
        hideScrollBar();
        return;
    }
    const double end = m_height - content;
    const double y = m_box->y();
    if (stopped) {
        if (y < end)
            settle(int(end));
        else if (y > 0)
            settle(0, bind<&ScrollPanel::onTweenMovingComplete>(this));
        fadeScrollBar();
    } else if (y > 0) {
        // Takes back part of the way with each report: 50 becomes 30, then 18. The last pixels,
        // where the cut step is 0, are left to settle().
        m_box->setY(y - int(y * pull));
    } else if (y < end) {
        m_box->setY(y + int((end - y) * pull));
    }
    // The quotient runs from 0 at the top to 1 at the end. With a height of 300, content of 1000
    // and a bar of 90, y = -350 puts the bar at 105, half of its way.
    m_scrollBar->setY((m_height - m_scrollBar->height()) * m_box->y() / end);
}

void ScrollPanel::settle(double y, const Callback<>& onEnd)
{
    Tween::stop(m_box.get());
    Tween::to(m_box,
        {.time = settleFrames,
            .inFrames = true,
            .y = y,
            .onStep = bind<&ScrollPanel::onSettling>(this),
            .onEnd = onEnd});
}

void ScrollPanel::onSettling()
{
    if (_isDisposed)
        return;
    // Does not go through moved(), which would stop the fading of the bar and show it in full at
    // every step.
    checkBoxBounds(false, contentHeight());
    cull();
}

void ScrollPanel::onTweenMovingComplete()
{
    echo(QStringLiteral("ScrollPanel"), QStringLiteral("onTweenMovingComplete"));
    onMoved(true);
}

void ScrollPanel::cull()
{
    // Disposed objects leave their parent by themselves.
    std::erase_if(m_items, [this](const std::shared_ptr<Node>& item) { return item->parent() != m_box; });
    for (const auto& item : m_items) {
        // Brought from the box into the panel: an object from 400 to 460 with the box at -450 lies
        // from -50 to 10 and still shows.
        const QRectF box = item->measure().translated(0, m_box->y());
        const bool isInView = box.bottom() > 0 && box.top() < m_height;
        // Visibility belongs to the panel: an object hidden by its owner shows again at the next
        // pass if it is in view.
        if (item->visible() != isInView)
            item->setVisible(isInView);
    }
}

// --- Scroll bar ---

int ScrollPanel::getScrollBarWidth() { return Config::fingers(0.1); }

void ScrollPanel::setScrollBarSize(double content)
{
    Graphics& graphics = m_scrollBar->graphics();
    graphics.clear();
    if (content > m_height)
        graphics.fillRect(
            0, 0, getScrollBarWidth(), std::max<double>(m_height * m_height / content, shortestBar()), 0, barAlpha);
    m_scrollBar->setX(m_width - getScrollBarWidth());
}

void ScrollPanel::fadeScrollBar()
{
    Tween::stop(m_scrollBar.get());
    Tween::number(m_scrollBar.get(), m_scrollBar->alpha(), 0, {.time = settleFrames, .inFrames = true},
        bind<&ScrollPanel::setBarAlpha>(this));
}

void ScrollPanel::setBarAlpha(double alpha)
{
    if (m_scrollBar)
        m_scrollBar->setAlpha(alpha);
}

void ScrollPanel::hideScrollBar()
{
    Tween::stop(m_scrollBar.get());
    setBarAlpha(0);
}

// --- Typing ---

std::shared_ptr<Node> ScrollPanel::itemInFocus() const
{
    std::shared_ptr<Node> node = Stage::current() ? Stage::current()->focus() : nullptr;
    // Climbs from the field to the object that lies directly in the box. Focus outside this panel
    // ends in null.
    while (node && node->parent() != m_box)
        node = node->parent();
    return node;
}

double ScrollPanel::heightInFocus() const
{
    const auto item = _isDisposed ? nullptr : itemInFocus();
    return item ? item->measure().height() : 0;
}

// In the content. An object that is too high as a whole gives way to its field.
std::optional<QRectF> ScrollPanel::placeInFocus() const
{
    const auto item = itemInFocus();
    if (!item)
        return {};
    const QRectF whole = item->measure();
    return whole.height() <= m_height ? whole : Stage::current()->focus()->measure(m_box.get());
}

void ScrollPanel::checkForItemInFocus(double content)
{
    const double end = std::min(0.0, m_height - content);
    if (Keyboard::step() == Keyboard::Step::Closed) {
        // A panel that has grown may show space below its content. With 1000 of content and a
        // height now 500, y goes from -700 to -500; a position before the end stays.
        m_box->setY(std::max(m_box->y(), end));
        return;
    }
    const auto place = placeInFocus();
    if (!place)
        return;
    // A form ends with its button, which is seen, too, where there is room for both.
    const bool hasRoomForEnd = content - place->top() <= m_height;
    // With a height of 300, content of 1000 and a margin of 20, a field from 750 to 800 has the
    // end in reach, and the box goes to -700. One from 400 to 450 has not: its bottom counts as
    // 470 and the box goes to -170.
    const double bottom = hasRoomForEnd ? content : std::min(place->bottom() + Config::DOUBLE_MARGIN(), content);
    // What is in view already stays where it is, with less than a pixel of leeway at the top.
    if (place->top() + m_box->y() > -1 && bottom + m_box->y() <= m_height)
        return;
    if (m_tapper)
        m_tapper->stop();
    m_isMoving = false;
    Tween::stop(m_box.get());
    // Its top, where there is no room for both ends.
    m_box->setY(int(std::min(0.0, std::max(m_height - bottom, -place->top()))));
    moved(true, content);
}

void ScrollPanel::dispose()
{
    if (_isDisposed)
        return;
    MobileClip::dispose();
    Keyboard::S_NEXT_FIELD.remove(bind<&ScrollPanel::update>(this));
    if (m_tapper)
        m_tapper->dispose();
    m_tapper = nullptr;
    // Tweens are found by their target, so they are stopped while the pointers are still held.
    Tween::stop(m_box.get());
    Tween::stop(m_scrollBar.get());
    m_items.clear();
    m_box->removeChildren();
    // From here on getPositionY() and contentHeight() answer 0.
    m_box = nullptr;
    m_scrollBar = nullptr;
}
