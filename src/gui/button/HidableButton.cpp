/*
 * Moves an inner button between an anchor and a parked place to its right. Presses arrive through
 * the Pressable overrides: a short one becomes tap(), a longer way becomes a drag, and both settle
 * through place(), which reads the collapsed flag and the anchor. A delayed park() brings the
 * button back, and the end of each place() offers wiggle() a chance to start.
 */
#include "gui/button/HidableButton.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"

namespace {
constexpr double slideTime = 0.7;
constexpr double springTime = 0.8;
constexpr double secondsUntilParked = 3;
int sensitivity() { return Config::fingers(0.3); }

// In the upper part of the stage the button follows half as fast.
double damped(double y)
{
    // On a stage 1000 high the line is at 700, and a finger at 600 counts as 650. Both branches
    // meet at the line, so the button does not jump there.
    const int line = int(0.7 * Stage::current()->height());
    return y < line ? line + (y - line) * 0.5 : y;
}
}

void HidableButton::construct()
{
    Pressable::construct();
    m_button = make<BitmapButton>();
    m_button->setStandartButtonParams(BitmapButton::Press::Darkens);
    m_button->usePreventOnDown = false;
    m_button->setOverflow(10, 10, 10, 10);
    addChild(m_button);
    // The design comes before place(), because the parked place depends on the width of the face.
    setDesign(IconId::NumericKeyboardIcon);
    place(0);
}

void HidableButton::setDesign(IconId icon, int size)
{
    if (icon == IconId::None)
        return;
    if (size < 0)
        size = Config::FINGER_SIZE();
    setDesign(makeIcon(icon, size, size));
}

void HidableButton::setDesign(const std::shared_ptr<ImageBitmapData>& face)
{
    // A face 100 wide with a double margin of 20 gives 70, so an anchor at 500 parks the button at
    // 570. A new face alone does not move the button; the next place() uses the new distance.
    m_hideDistance = int(face->width() * 0.5 + Config::DOUBLE_MARGIN());
    m_button->setBitmapData(face, true);
}

void HidableButton::setPosition(int x, int y)
{
    m_anchor = {x, y};
    if (!isPressed())
        place(0);
}

void HidableButton::activate()
{
    Pressable::activate();
    m_button->activate();
}

void HidableButton::deactivate()
{
    Pressable::deactivate();
    m_button->deactivate();
}

void HidableButton::dispose()
{
    Pressable::dispose();
    // The flag falls first, so no finished movement can start another wiggle.
    m_isWiggling = false;
    Delayed::cancel(bind<&HidableButton::park>(this));
    Tween::stop(m_button.get());
    m_button->dispose();
}

void HidableButton::pressed()
{
    m_isDragging = false;
    // Taken from the button and not from the anchor, since the press may catch it in the middle of
    // a slide.
    m_startPlace = {int(m_button->x()), int(m_button->y())};
    Delayed::cancel(bind<&HidableButton::park>(this));
}

void HidableButton::held(QPointF finger)
{
    const double startY = pressPoint().y();
    // Damping both ends keeps the way at zero when the finger has not moved, wherever the press
    // began.
    const QPoint way(int(finger.x()), int(damped(startY + finger.y()) - damped(startY)));
    if (!m_isDragging) {
        if (abs(way.x()) <= sensitivity() && abs(way.y()) <= sensitivity())
            return;
        m_isDragging = true;
        // The way spent on reaching the threshold is taken off again, so the drag begins without a
        // jump: if it starts at 12, a finger at 20 moves the button by 8.
        m_startWay = way;
    }
    const QPoint place = m_startPlace + way - m_startWay;
    const double lowest = Stage::current()->height() - m_bottomOffset - m_button->height();
    // A slide still running would fight with the finger over the position.
    Tween::stop(m_button.get());
    m_button->setX(std::max(0, place.x()));
    m_button->setY(std::min<double>(place.y(), lowest));
}

void HidableButton::released(bool)
{
    // Set before the branches, so a button that was slid in or dragged to the left parks later. A
    // drag to the right parks at once and takes the timer back.
    Delayed::seconds(secondsUntilParked, bind<&HidableButton::park>(this));
    if (!m_isDragging) {
        tap();
        return;
    }
    m_isCollapsed = Stage::current()->pointer().x() > pressPoint().x();
    if (m_isCollapsed)
        Delayed::cancel(bind<&HidableButton::park>(this));
    place(springTime);
}

void HidableButton::cancelled()
{
    Delayed::seconds(secondsUntilParked, bind<&HidableButton::park>(this));
    place(springTime);
}

void HidableButton::tap()
{
    // A parked button only slides in, except while it wiggles: then the first tap acts.
    if (!m_isCollapsed || m_isWiggling) {
        act();
        return;
    }
    m_isCollapsed = false;
    place(slideTime);
}

void HidableButton::act()
{
    if (!tapCallback)
        return;
    // Parking comes before the callback, and nothing of the button is touched after it, so the
    // callback is free to change or dispose the button.
    park();
    tapCallback();
}

void HidableButton::park()
{
    m_isCollapsed = true;
    place(slideTime);
}

void HidableButton::place(double time)
{
    Tween::stop(m_button.get());
    Tween::to(m_button,
        {
            .time = time,
            .ease = Ease::ElasticOut,
            .x = m_isCollapsed ? parkedX() : m_anchor.x(),
            .y = m_anchor.y(),
            .onEnd = bind<&HidableButton::wiggle>(this),
        });
}

void HidableButton::startWiggle()
{
    if (m_isWiggling)
        return;
    m_isWiggling = true;
    // A way back to its place leads to the wiggle by itself.
    if (!Tween::isMoving(m_button.get()))
        wiggle();
}

void HidableButton::stopWiggle()
{
    // The flag falls before place(), whose start stops the running wiggle and whose end would
    // otherwise begin the next.
    m_isWiggling = false;
    place(springTime);
}

void HidableButton::wiggle()
{
    if (!m_isWiggling || !m_isCollapsed || isPressed())
        return;
    Tween::stop(m_button.get());
    // The second movement waits 0.3 seconds for the first to end, then takes one second back and
    // calls this method again, so a round lasts 1.3 seconds. A press, a slid-in button or a
    // cleared flag ends the chain.
    Tween::to(m_button, {.time = 0.3, .x = parkedX() - Config::FINGER_SIZE_DOT_5()});
    Tween::to(m_button,
        {
            .time = 1,
            .delay = 0.3,
            .ease = Ease::BounceOut,
            .x = parkedX(),
            .onEnd = bind<&HidableButton::wiggle>(this),
        });
}
