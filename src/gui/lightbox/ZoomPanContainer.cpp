/*
 * Shows one picture in a view port and moves it by animations: fitting, double tap zoom, sliding
 * in, flying out and turning with the device. New pictures and new view port sizes mostly lead to
 * checkBounds(), which chooses a scale and a resting place and starts the way there.
 * stopAnimations() comes before a new movement and brings an unfinished turn to its upright end. A
 * turn asked for during another waits in m_nextTurn until the bounds check after the first is
 * complete. Hiding first flies the picture out, then tells the driver and only then frees it.
 */
#include "gui/lightbox/ZoomPanContainer.h"

#include "gui/lightbox/UI.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "utils/GeometryUtils.h"

#include <numbers>

namespace {
constexpr double forcedTime = 1;
constexpr double zoomTime = 0.3;
constexpr double turnTime = 0.3;
constexpr double hideTime = 0.3;
constexpr int belowTheView = 30;
constexpr double tiny = 0.0000001; // any fit scale is larger
constexpr double largestArea = 16'000'000; // to which two fingers may enlarge a picture
}

ZoomPanContainer::ZoomPanContainer(Stage* stage, double maxScale, double minScale)
    : m_stage(shared(stage))
    , m_maxScale(maxScale)
    , m_minScale(minScale)
{
}

void ZoomPanContainer::construct()
{
    // Touches reach what lies beneath, which tells taps on the background from others.
    setTakesPointer(false);
    // The other methods use m_picture without asking whether it is there, so this must run before
    // them.
    m_picture = make<Picture>(nullptr, true);
    addChild(m_picture);
}

std::shared_ptr<ImageBitmapData> ZoomPanContainer::getBitmapData() const
{
    // replace() accepts only ImageBitmapData, which makes the static cast valid. A bitmap that has
    // been disposed meanwhile counts as no picture.
    const auto bitmap = std::static_pointer_cast<ImageBitmapData>(m_picture->bitmap());
    return bitmap && !bitmap->isDisposed() ? bitmap : nullptr;
}

QSizeF ZoomPanContainer::imageSize() const
{
    const auto bitmap = getBitmapData();
    return bitmap ? QSizeF(bitmap->width(), bitmap->height()) : QSizeF(0, 0);
}

void ZoomPanContainer::replace(const std::shared_ptr<ImageBitmapData>& bitmap, bool disposeOld)
{
    // A fly-out still under way would otherwise end in onHidden() and free the new picture.
    if (m_isHidden)
        stopAnimations();
    // A finger that is still down held the old picture, at another scale.
    resetTouchPoints();
    const auto old = m_picture->bitmap();
    m_picture->setBitmap(bitmap);
    // The new picture is in place before the old one is freed, and setting the same one again must
    // not free it.
    if (disposeOld && old && old != bitmap)
        old->dispose();
    // Replaces the limit given to the constructor. A picture of 2000 x 2000 gets the square root
    // of 16,000,000 / 4,000,000, which is 2, and so may grow to 4000 x 4000.
    m_maxScale = bitmap ? std::sqrt(largestArea / (double(bitmap->width()) * bitmap->height())) : 0;
}

void ZoomPanContainer::setBitmapData(
    const std::shared_ptr<ImageBitmapData>& bitmap, bool disposePrevBitmapData, bool fitInBox)
{
    replace(bitmap, disposePrevBitmapData);
    if (!bitmap)
        return setScale(1);
    // Without fitInBox the new picture takes over scale and position of the last one and is only
    // brought back inside the bounds.
    if (fitInBox)
        return fitToViewPort();
    checkBounds(0);
}

void ZoomPanContainer::setBitmapDataWithTransition(const std::shared_ptr<ImageBitmapData>& bitmap, int showDirection)
{
    replace(bitmap, true);
    if (!bitmap)
        return;
    const QSizeF size = imageSize();
    const double scale = UI::getMinScale(size.width(), size.height(), viewWidth(), viewHeight());
    // The picture starts just outside the view port, centred vertically, and the bounds check
    // slides it in. With 600 pixels at scale 0.5, a view 300 wide and no offset, x starts at -300
    // or at 300.
    setScale(scale);
    setPosition((showDirection == -1 ? -size.width() * scale : viewWidth()) + leftOffset,
        (viewHeight() - size.height() * scale) / 2 + topOffset);
    checkBounds();
}

void ZoomPanContainer::clear() { setBitmapData(nullptr, true); }

void ZoomPanContainer::setViewportSize(double width, double height)
{
    m_view = {width, height};
    // A waiting turn carries an older size, which would overwrite this one when it starts.
    m_nextTurn = {};
    // A turn ends with a check of its own.
    if (!m_turn)
        checkBounds(TWEEN_TIME, Change::OfViewport);
}

void ZoomPanContainer::forceCheckBounds() { checkBounds(forcedTime); }

void ZoomPanContainer::fitToViewPort()
{
    // At this scale checkBounds() takes the picture for smaller than its fit scale, and so fits it
    // whatever its scale was before.
    setScale(tiny);
    checkBounds(0);
}

Matrix& ZoomPanContainer::fitIntoRect(
    Matrix& matrix, double width, double height, double fitWidth, double fitHeight, bool fillRect) const
{
    // An object of 200 x 100 in a square of 100 gets scale 0.5 and the offset (0, 25) when it lies
    // inside, and scale 1 with (-50, 0) when it covers. The result is appended to the given
    // matrix, which is changed in place.
    const double scale = fillRect ? GeometryUtils::covering({width, height}, {fitWidth, fitHeight}).a
                                  : UI::getMinScale(width, height, fitWidth, fitHeight);
    matrix = matrix.then({scale, 0, 0, scale, (fitWidth - width * scale) / 2, (fitHeight - height * scale) / 2});
    return matrix;
}

double ZoomPanContainer::fitScale() const
{
    const QSizeF size = imageSize();
    return m_scaleMode == ScaleMode::FIT
        ? UI::getMinScale(size.width(), size.height(), viewWidth(), viewHeight())
        : UI::getMaxScale(int(size.width()), int(size.height()), viewWidth(), viewHeight());
}

// Where the picture may stay at that scale: in the middle when it is smaller than the view port (or where it is), else
// with no gap at the edges.
QPointF ZoomPanContainer::placeInside(double scale) const
{
    // Works on one axis. With a view of 300, a size of 500 and no offset, the position may lie
    // between -200 and 0: 40 becomes 0 and -250 becomes -200. The slack lets a size of 299.9995
    // count as filling the view.
    const auto inside = [this](double at, double size, double view, double offset) {
        if (size < view - slack)
            return m_scaleMode == ScaleMode::FIT ? (view - size) / 2 + offset : at;
        return std::max(std::min(at, offset), view - size + offset);
    };
    const QSizeF size = imageSize() * scale;
    return {inside(x(), size.width(), viewWidth(), leftOffset), inside(y(), size.height(), viewHeight(), topOffset)};
}

void ZoomPanContainer::checkBounds(double time, Change change)
{
    // Without a picture there is nothing to move, but a waiting turn must still get its start.
    if (!getBitmapData())
        return boundsCheckComplete();
    m_fitScale = fitScale();
    Motion motion {.time = time, .ease = Ease::ExpoOut, .onEnd = bind<&ZoomPanContainer::boundsCheckComplete>(this)};
    // Must come before position and scale are read, since ending a turn moves the picture.
    stopAnimations();
    QPointF place;
    // After a finger only the scale decides. Otherwise a fitted picture stays fitted: if a new
    // view port lowers the fit scale from 0.5 to 0.4, the picture at 0.5 shrinks along instead of
    // counting as zoomed in.
    m_isFitted = (m_isFitted && change != Change::ByFinger) || scaleX() <= m_fitScale * (1 + slack);
    if (m_isFitted) {
        m_isZoomed = false;
        motion.scale = m_fitScale;
        motion.alpha = 1;
        place = placeInside(m_fitScale);
    } else {
        place = placeInside(scaleX());
        const QSizeF size = imageSize() * scaleX();
        // With a view 400 wide and a picture 800 wide at x = 50, placeInside() would only close
        // the gap and give 0; after a new view port the picture goes to the middle, at -200.
        const bool isMoved = change == Change::OfViewport;
        if (isMoved && size.width() >= viewWidth() && x() > leftOffset)
            place.setX((viewWidth() - size.width()) / 2 + leftOffset);
        if (isMoved && size.height() >= viewHeight() && y() > topOffset)
            place.setY((viewHeight() - size.height()) / 2 + topOffset);
    }
    motion.x = place.x();
    motion.y = place.y();
    // Both animations start after stopAnimations(), which would end them too.
    becomeOpaque(time);
    Tween::to(shared(this), motion);
}

void ZoomPanContainer::becomeOpaque(double time)
{
    // Runs through setDistanceOpacity(), so the driver hears the steps and can fade along.
    if (m_distanceOpacity != 1)
        Tween::number(this, m_distanceOpacity, 1, {.time = time, .ease = Ease::ExpoOut},
            bind<&ZoomPanContainer::setDistanceOpacity>(this));
}

void ZoomPanContainer::boundsCheckComplete()
{
    if (const auto next = std::exchange(m_nextTurn, {}))
        animateImageRotation(next->width, next->height, next->from, next->to);
}

void ZoomPanContainer::stopAnimations()
{
    Tween::stop(this);
    m_isZooming = false;
    // An unfinished turn jumps to its upright place, and touches are heard again if the container
    // is active. A waiting turn is left alone; skipTurns() drops that one.
    if (const auto turn = std::exchange(m_turn, {})) {
        place(turn->upright);
        listen(m_active);
    }
}

void ZoomPanContainer::setDistanceOpacity(double opacity)
{
    if (opacity == m_distanceOpacity)
        return;
    m_distanceOpacity = opacity;
    dragOpacityCallback(opacity);
}

// --- Double taps ---

void ZoomPanContainer::toggleZoom()
{
    m_isZoomed = !m_isZoomed;
    // Zooming in never shrinks a picture whose natural size is smaller than the view port.
    const double scale = m_isZoomed ? std::max(1.0, m_fitScale) : m_fitScale;
    // With a fit scale of 0.4 the zoom goes to 1. With 1.6 both states have the same scale and the
    // picture stays fitted. m_fitScale is that of the last bounds check.
    m_isFitted = scale == m_fitScale;
    const QSizeF size = imageSize() * scale;
    stopAnimations();
    becomeOpaque(zoomTime);
    // Set after stopAnimations(), which clears it.
    m_isZooming = true;
    Tween::to(shared(this),
        {
            .time = zoomTime,
            .x = (viewWidth() - size.width()) / 2 + leftOffset,
            .y = (viewHeight() - size.height()) / 2 + topOffset,
            .scale = scale,
            .onStep = bind<&ZoomPanContainer::clampNow>(this),
            .onEnd = bind<&ZoomPanContainer::onZoomed>(this),
        });
}

void ZoomPanContainer::clampNow()
{
    // The straight way to the middle could open a gap at an edge while the scale changes, so each
    // step is put back inside the bounds for its own scale.
    const QPointF place = placeInside(scaleX());
    setPosition(place.x(), place.y());
}

void ZoomPanContainer::onZoomed() { m_isZooming = false; }

// --- Turning with the device ---

void ZoomPanContainer::place(const Matrix& matrix)
{
    // Takes a matrix apart that turns, scales evenly and moves; skew or mirroring would be lost.
    // With a = 0 and b = 2 it gives 90 degrees and scale 2.
    setRotation(std::atan2(matrix.b, matrix.a) * 180 / std::numbers::pi);
    setScale(std::hypot(matrix.a, matrix.b));
    setPosition(matrix.tx, matrix.ty);
}

void ZoomPanContainer::animateImageRotation(int width, int height, double currentRotation, double newRotation)
{
    if (m_turn) {
        // Only the latest request waits; an earlier one is overwritten.
        m_nextTurn = {width, height, currentRotation, newRotation};
        return;
    }
    m_nextTurn = {};
    stopAnimations();
    // Touches stay unheard during the turn; stopAnimations() turns them on again at its end.
    listen(false);
    resetTouchPoints();
    m_view = QSizeF(width, height);

    const QPointF centre = m_stage.lock()->contentBox().center();
    // What was in the middle of the old view port comes to the middle of the new one.
    if (std::abs(std::abs(currentRotation) - std::abs(newRotation)) == 90) {
        // Exchanging x and y gives the centre of the other orientation. With the centre at (150,
        // 250) the picture moves by (-100, 100) towards rotation 0 and by (100, -100) otherwise.
        // From 90 to -90 the sizes are equal and nothing is shifted.
        const QPointF across(centre.y(), centre.x());
        const QPointF way = newRotation == 0 ? centre - across : across - centre;
        setPosition(x() + way.x(), y() + way.y());
    }
    setRotation(0);
    // Taken after the shift and with rotation 0, because this is the state in which the turn ends.
    m_turn = Turn {matrix(), matrix().map(fromStage(centre))};
    // Sets the picture back to how it looked before its parent turned: from 0 to 90 it starts at
    // -90 and runs to 0. Reading rotation() afterwards gives the angle from atan2, so -270 becomes
    // 90 and the turn takes the short way.
    onTurnStep(currentRotation - newRotation);
    Tween::number(this, rotation(), 0, {.time = turnTime, .onEnd = bind<&ZoomPanContainer::onTurned>(this)},
        bind<&ZoomPanContainer::onTurnStep>(this));
}

void ZoomPanContainer::onTurnStep(double degrees)
{
    // Each step starts from the upright matrix and not from the last step, so rounding errors do
    // not add up and the pivot stays still.
    const QPointF pivot = m_turn->pivot;
    place(m_turn->upright.then(Matrix::translation(-pivot.x(), -pivot.y()))
              .then(Matrix::rotation(degrees * std::numbers::pi / 180))
              .then(Matrix::translation(pivot.x(), pivot.y())));
}

// Of a turn that never runs only the size of its view port counts.
void ZoomPanContainer::skipTurns()
{
    if (const auto next = std::exchange(m_nextTurn, {}))
        m_view = QSizeF(next->width, next->height);
    stopAnimations();
}

void ZoomPanContainer::onTurned()
{
    // Clears m_turn and puts the picture exactly upright before the bounds are checked; the end of
    // that check starts a waiting turn.
    stopAnimations();
    checkBounds(TWEEN_TIME, Change::Turned);
}

// --- Life ---

void ZoomPanContainer::show(bool listenForScreenRotation)
{
    m_followsOrientation = listenForScreenRotation;
    // Comes before place(), since ending a turn would put the picture at the upright place of that
    // turn.
    skipTurns();
    place({});
    m_isHidden = false;
    m_picture->setVisible(true);
    m_distanceOpacity = 1;
    // Called directly, so the driver hears 1 even if the opacity has not changed.
    dragOpacityCallback(1);
    noteActivity();
}

void ZoomPanContainer::hide(bool hideDown)
{
    // A second call during the flight changes nothing, neither the direction nor the number of
    // closing calls.
    if (m_isHidden)
        return;
    skipTurns();
    deactivate();
    m_isHidden = true;
    // With a view 500 high and a top offset of 20 the way down ends at 550. Upwards, a picture 400
    // high at scale 0.5 ends at -220.
    Tween::to(shared(this),
        {
            .time = hideTime,
            .ease = Ease::ExpoOut,
            .y = hideDown ? viewHeight() + topOffset + belowTheView : -imageSize().height() * scaleX() - topOffset,
            .onEnd = bind<&ZoomPanContainer::onHidden>(this),
        });
}

void ZoomPanContainer::onHidden()
{
    closeCallback();
    // The driver may have opened it anew.
    if (!m_isHidden)
        return;
    m_picture->setVisible(false);
    clear();
}

void ZoomPanContainer::activate()
{
    m_active = true;
    // During a turn only the wish is noted, and stopAnimations() acts on it when the turn ends.
    listen(!m_turn);
}

void ZoomPanContainer::deactivate()
{
    m_active = false;
    listen(false);
    resetTouchPoints();
}

void ZoomPanContainer::disable()
{
    // Unlike deactivate() this leaves m_active and the listening as they are, and enable() alone
    // takes it back.
    m_enabled = false;
    resetTouchPoints();
}

void ZoomPanContainer::destroy()
{
    stopTrackActivity();
    // Comes before stopAnimations(), which would listen again after an unfinished turn if the
    // container were still active.
    deactivate();
    stopAnimations();
    clear();
    m_picture->removeFromParent();
}
