// What the fingers do to a ZoomPanContainer.

#include "gui/lightbox/ZoomPanContainer.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "shapes/Box.h"
#include "utils/FastUtils.h"
#include "utils/GeometryUtils.h"

namespace {
constexpr qint64 TAP_ACCEPT_TIME = 500;
constexpr qint64 DOUBLE_TAP_TIME = 500;
constexpr double LONG_PRESS_TIME = 0.8; // seconds
constexpr double activityTime = 1;
constexpr int clickThreshold = 9;
constexpr int DIRECTION_DETECT_OFFSET = 15;
constexpr int opacityStart = 100;
constexpr double opacitySpan = 200;
constexpr double MIN_OPACITY = 0.1;
constexpr double pagingTolerance = 5; // a picture this much wider than the view counts as fitting

int paginationThreshold() { return Config::FINGER_SIZE(); }
int hideThreshold() { return 2 * Config::FINGER_SIZE(); }

// Along the longer side, so that the angle between the fingers plays no part.
int spread(QPointF a, QPointF b) { return std::max(FastUtils::abs(a.x() - b.x()), FastUtils::abs(a.y() - b.y())); }
}

void ZoomPanContainer::listen(bool on)
{
    const auto stage = m_stage.lock();
    if (!stage)
        return;
    const auto set = [&stage, on](PointerKind kind, const PointerHandler& handler) {
        on ? stage->addPointer(kind, handler) : stage->removePointer(kind, handler);
    };
    set(PointerKind::TouchBegin, bind<&ZoomPanContainer::onTouchBegin>(this));
    set(PointerKind::TouchMove, bind<&ZoomPanContainer::onTouchMove>(this));
    set(PointerKind::TouchEnd, bind<&ZoomPanContainer::onTouchEnd>(this));
    set(PointerKind::Wheel, bind<&ZoomPanContainer::onWheel>(this));
    if (on)
        stage->onKeyDown().add(bind<&ZoomPanContainer::onKey>(this));
    else
        stage->onKeyDown().remove(bind<&ZoomPanContainer::onKey>(this));
}

// The parent is turned with the device, the stage is not.
QPointF ZoomPanContainer::position(const PointerEvent& event) const
{
    // On a stage 400 wide a touch at (100, 50) becomes (50, 300) here.
    if (m_followsOrientation && m_orientation == QLatin1String("rotatedLeft"))
        return {event.stage.y(), m_stage.lock()->width() - event.stage.x()};
    if (m_followsOrientation && m_orientation == QLatin1String("rotatedRight"))
        return {m_stage.lock()->height() - event.stage.y(), event.stage.x()};
    return event.stage;
}

ZoomPanContainer::Finger* ZoomPanContainer::finger(int id)
{
    const auto at
        = std::find_if(m_fingers.begin(), m_fingers.end(), [id](const Finger& finger) { return finger.id == id; });
    return at == m_fingers.end() ? nullptr : &*at;
}

void ZoomPanContainer::resetTouchPoints()
{
    m_fingers.clear();
    Delayed::cancel(bind<&ZoomPanContainer::onLongPress>(this));
}

// Every change of the fingers makes a new beginning, so that the picture never jumps.
void ZoomPanContainer::startFromHere()
{
    m_startMatrix = matrix();
    for (Finger& finger : m_fingers)
        finger.start = finger.now;
}

void ZoomPanContainer::onTouchBegin(PointerEvent& event)
{
    if (!m_enabled || !getBitmapData())
        return;
    noteActivity();
    const bool fits = m_scaleMode == ScaleMode::FIT;
    // A touch is refused when it lies above or left of a fitted picture's view port, when its
    // finger is already known, or when two fingers are down.
    if (m_isHidden || m_isZooming || event.stage.y() <= (fits ? topOffset : 0)
        || event.stage.x() <= (fits ? leftOffset : 0) || finger(event.touchId) || m_fingers.size() == 2)
        return;
    stopAnimations();
    const QPointF at = position(event);
    m_fingers.push_back({event.touchId, at, at});
    Delayed::cancel(bind<&ZoomPanContainer::onLongPress>(this));
    if (m_fingers.size() == 1) {
        Delayed::seconds(LONG_PRESS_TIME, bind<&ZoomPanContainer::onLongPress>(this));
        // Set by the first finger alone: countTap and judgeRelease measure from here, even if a
        // second finger has come and gone.
        m_startPosition = {x(), y()};
        m_downAt = Clock::now();
        // A picture that is no higher than the view waits for detectDirection; a higher one
        // follows the finger at once.
        m_drag = imageSize().height() * scaleX() <= viewHeight() + slack ? Drag::Undecided : Drag::Free;
        m_allowed = permissions();
    } else {
        m_drag = Drag::Free;
        // With a second finger the gesture can no longer turn the page or close. Permissions come
        // back only with a new first finger.
        m_allowed = {};
        // The distance that the fingers would have at scale 1. Side by side, 200 apart at scale 2,
        // they give 100, so with m_maxScale 3 a spread above 300 is refused.
        m_startSpread = GeometryUtils::distance(m_fingers[0].now, m_fingers[1].now) / scaleX();
    }
    startFromHere();
}

// A zoomed picture turns the page or closes only from an edge that it has reached.
ZoomPanContainer::Permissions ZoomPanContainer::permissions() const
{
    Permissions allowed;
    const QSizeF size = imageSize() * scaleX();
    if (m_usePagination) {
        const bool fits = size.width() <= viewWidth() + pagingTolerance;
        // previous is settled first, because next depends on it: a zoomed picture gets only one of
        // the two. With a view 400 wide and a picture 1000 wide, x = 0 allows previous and x =
        // -600 allows next.
        allowed.previous = fits || x() >= -slack;
        allowed.next = fits || (!allowed.previous && x() <= viewWidth() - size.width() + slack);
    }
    if (allowThrowHide()) {
        const bool fits = size.height() <= viewHeight() + slack;
        allowed.closeDown = fits || y() >= topOffset - slack;
        allowed.closeUp = fits || (!allowed.closeDown && y() <= viewHeight() - size.height() + topOffset + 1);
    }
    return allowed;
}

void ZoomPanContainer::onTouchMove(PointerEvent& event)
{
    if (!m_enabled || !getBitmapData())
        return;
    noteActivity();
    Finger* moved = finger(event.touchId);
    if (m_isHidden || m_isZooming || !moved)
        return;
    Delayed::cancel(bind<&ZoomPanContainer::onLongPress>(this));
    moved->now = position(event);
    // detectDirection began anew at m_dragStart, so holding this coordinate there makes the change
    // along the locked axis zero.
    if (m_drag == Drag::UpDown)
        moved->now.setX(m_dragStart.x());
    if (m_drag == Drag::Across)
        moved->now.setY(m_dragStart.y());
    if (m_drag == Drag::Undecided)
        return detectDirection();
    // The change covers the whole way since startFromHere, so it is applied to the matrix kept
    // there; applied to the current matrix it would add up with each move. Without a change the
    // picture stays where it was last placed.
    if (const auto change = deltaMatrixArray())
        place(m_startMatrix.then(*change));
    if (m_drag != Drag::UpDown)
        return;
    // Up to 100 pixels the opacity is 1, at 200 it is 1 - 100 / 200 = 0.5, and from 280 on it
    // stays at 0.1.
    const int way = FastUtils::abs(moved->now.y() - m_dragStart.y());
    setDistanceOpacity(way > opacityStart ? std::max(MIN_OPACITY, 1 - (way - opacityStart) / opacitySpan) : 1);
}

// A picture that fits moves along one axis alone: across to turn the page, up and down to close.
void ZoomPanContainer::detectDirection()
{
    // Undecided is only set with one finger down, so the first one is the one that moved. If both
    // axes pass the offset in the same move, across wins.
    const QPointF way = m_fingers[0].now - m_fingers[0].start;
    const bool across = FastUtils::abs(way.x()) > DIRECTION_DETECT_OFFSET;
    if (!across && FastUtils::abs(way.y()) <= DIRECTION_DETECT_OFFSET)
        return;
    m_drag = across ? Drag::Across : Drag::UpDown;
    m_dragStart = m_fingers[0].now;
    // The way used up for the decision is dropped, so the picture does not jump by it. It does not
    // count in judgeRelease either, which looks at the picture's position and not at the finger's.
    startFromHere();
}

// What the fingers have changed since the last beginning; nothing when they are beyond the limits.
std::optional<Matrix> ZoomPanContainer::deltaMatrixArray() const
{
    const Finger& first = m_fingers[0];
    // The start of the first finger goes to the origin, is scaled there and then goes to where the
    // finger is now, so the point under it stays under it. With fingers going from (100, 100) and
    // (200, 100) to (120, 100) and (320, 100), the scale is 2 and the point (150, 100) lands on
    // (220, 100).
    Matrix change = Matrix::translation(-first.start.x(), -first.start.y());
    if (m_fingers.size() == 2) {
        const Finger& second = m_fingers[1];
        const int before = spread(first.start, second.start);
        const int now = spread(first.now, second.now);
        // A m_maxScale of 0 or less switches the upper limit off, a m_minScale of 1 or more the
        // lower one.
        const bool tooLarge = m_maxScale > 0 && now > m_startSpread * m_maxScale;
        const bool tooSmall = m_minScale < 1 && now < m_startSpread * m_minScale;
        // A spread of 0 before would divide by zero, and a spread of 0 now would shrink the
        // picture to nothing.
        if (before == 0 || now == 0 || tooLarge || tooSmall)
            return {};
        const double scale = double(now) / before;
        change = change.then(Matrix::scale(scale, scale));
    }
    return change.then(Matrix::translation(first.now.x(), first.now.y()));
}

void ZoomPanContainer::onTouchEnd(PointerEvent& event)
{
    if (!m_enabled || !getBitmapData() || m_isHidden)
        return;
    noteActivity();
    if (!finger(event.touchId))
        return;
    // Must come before the finger is erased, because only the release of a single finger can be a
    // tap.
    const bool doubleTap = !event.isTaken && m_fingers.size() == 1 && countTap(event);
    std::erase_if(m_fingers, [&event](const Finger& finger) { return finger.id == event.touchId; });
    // The finger that remains goes on from here; the release is judged when the last one leaves.
    if (!m_fingers.empty())
        return startFromHere();
    Delayed::cancel(bind<&ZoomPanContainer::onLongPress>(this));
    touchEndCallback();
    if (event.isTaken)
        checkBounds();
    else if (!doubleTap)
        judgeRelease();
}

// True for the second of two taps.
bool ZoomPanContainer::countTap(const PointerEvent& event)
{
    const qint64 now = Clock::now();
    // The way is that of the picture, not of the finger: while the direction is undecided the
    // picture stands still, and a small tremble remains a tap.
    if (now - m_downAt >= TAP_ACCEPT_TIME || FastUtils::abs(x() - m_startPosition.x()) >= clickThreshold
        || FastUtils::abs(y() - m_startPosition.y()) >= clickThreshold)
        return false;
    // The first tap is forgotten whether or not the second is in time, so a third one begins a new
    // count. Releases at 1000, 1300 and 1600 ms zoom at 1300, and the one at 1600 counts as a
    // first tap again.
    if (const auto first = std::exchange(m_tapAt, {}); first && now - *first < DOUBLE_TAP_TIME) {
        toggleZoom();
        return true;
    }
    m_tapAt = now;
    // Reported at once, without waiting for a second tap, so the first half of a double tap on a
    // Box calls this as well.
    if (std::dynamic_pointer_cast<Box>(event.target))
        tapCallback();
    return false;
}

void ZoomPanContainer::judgeRelease()
{
    // A callback may have closed it meanwhile.
    if (m_isHidden)
        return;
    const QPointF way = QPointF(x(), y()) - m_startPosition;
    const int across = FastUtils::abs(way.x());
    const int upDown = FastUtils::abs(way.y());
    // With a finger size of 50, 60 across and 20 down turn the page, while closing takes more than
    // 100 up or down. If the page may not be turned that way, the picture goes on to checkBounds.
    if (across > upDown && across > paginationThreshold() && (m_allowed.next || m_allowed.previous)) {
        if (way.x() < 0 && m_allowed.next)
            return nextPage();
        if (way.x() > 0 && m_allowed.previous)
            return previousPage();
    } else if (upDown > hideThreshold() && (way.y() < 0 ? m_allowed.closeUp : m_allowed.closeDown)) {
        return hide(way.y() > 0);
    }
    checkBounds();
}

void ZoomPanContainer::onLongPress()
{
    // With the fingers forgotten, the later release finds none and is neither a tap nor a page
    // turn.
    resetTouchPoints();
    // The finger may have stopped the picture on its way.
    checkBounds();
    longPressCallback();
}

void ZoomPanContainer::nextPage()
{
    // Both stay off until a new first finger asks permissions() again.
    m_allowed.next = m_allowed.previous = false;
    showNextFunction();
}

void ZoomPanContainer::previousPage()
{
    m_allowed.next = m_allowed.previous = false;
    showPrevFunction();
}

void ZoomPanContainer::onWheel(PointerEvent& event) { event.delta < 0 ? previousPage() : nextPage(); }

void ZoomPanContainer::onKey(KeyEvent& event)
{
    if (event.code == KeyEvent::escape)
        hide();
}

// --- Activity ---

void ZoomPanContainer::startTrackActivity(const Callback<bool>& observer)
{
    // Cancels the timer of an earlier observer, which would otherwise tell the new one too early
    // that all is quiet.
    stopTrackActivity();
    m_onActivity = observer;
    Delayed::seconds(activityTime, bind<&ZoomPanContainer::onQuiet>(this));
}

void ZoomPanContainer::stopTrackActivity()
{
    m_onActivity = nullptr;
    Delayed::cancel(bind<&ZoomPanContainer::onQuiet>(this));
}

void ZoomPanContainer::noteActivity()
{
    if (!m_onActivity)
        return;
    Delayed::cancel(bind<&ZoomPanContainer::onQuiet>(this));
    Delayed::seconds(activityTime, bind<&ZoomPanContainer::onQuiet>(this));
    // The observer hears true at every event, not only when quiet ends.
    m_onActivity(true);
}

void ZoomPanContainer::onQuiet()
{
    // A finger at rest sends no events, so quiet is put off by another round here. The same goes
    // for a container that is disabled or has no picture.
    if (!m_fingers.empty() || !getBitmapData() || !m_enabled)
        noteActivity();
    else
        m_onActivity(false);
}
