/*
 * Shows the own camera's picture in a rounded box and lets a finger drag it about. setRoom gives
 * the box its size and first place on a screen, and show fills it from CallManager's camera. A
 * press on the box starts listening to the stage, so that moves and the release count even when
 * the finger has left the box; both go through follow, which tweens the box after the finger.
 * Presses are heard between activate and deactivate.
 */
#include "screens/call/OwnCameraBox.h"

#include "Config.h"
#include "MobileGui.h"
#include "platform/Camera.h"
#include "platform/LiveVideo.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "screens/call/layTurned.h"
#include "sys/callManager/CallManager.h"
#include "sys/pointerManager/PointerManager.h"

#include <algorithm>

namespace {
constexpr QSize usualPicture {362, 204};

constexpr double gapBelow = 0.56; // fingers, where there is room

double unit() { return 1.2 * Config::FINGER_SIZE(); } // half the box's width
// The origin lies below the upper edge: with a finger of 100 the unit is 120 and the box spans y
// from -24 to 264, its middle at 120.
QRectF box() { return {0, -0.2 * unit(), 2 * unit(), 2.4 * unit()}; }
}

void OwnCameraBox::construct()
{
    Sprite::construct();
    graphics().beginFill(0x000000);
    graphics().drawRoundRect(box().x(), box().y(), box().width(), box().height(), Config::FINGER_SIZE());
    m_video = make<LiveVideo>();
    const auto holder = make<Sprite>();
    holder->setClip(box());
    holder->addChild(m_video);
    addChild(holder);
    setChildrenTakePointer(false);
}

QSizeF OwnCameraBox::usualSize() { return box().size(); }

void OwnCameraBox::setRoom(QSize screen, const QRectF& room)
{
    // A new room on the same screen size is ignored, so a redraw does not take the box from where
    // the finger left it.
    if (m_screen == screen)
        return;
    m_screen = screen;
    const double height = std::min(box().height(), room.height() - Config::MARGIN());
    setScale(height / box().height());
    const double y = std::max(room.top(), room.bottom() - gapBelow * Config::FINGER_SIZE() - height);
    // box().y() is negative; taking it off, scaled, puts the box's upper edge at y.
    setPosition(room.center().x() - box().width() * scaleX() / 2, y - box().y() * scaleX());
}

void OwnCameraBox::show(bool visible)
{
    const auto& camera = CallManager::camera();
    setVisible(visible && camera);
    m_video->show(visible && camera ? camera->pictures() : nullptr);
    if (!visible || !camera)
        return;
    const QSize size = m_video->pictureSize().isEmpty() ? usualPicture : m_video->pictureSize();
    const double height = layTurned(*m_video, size, camera->turn(), 2 * unit());
    // Brings the picture's middle to the box's middle, which is at one unit.
    m_video->setY(m_video->y() + unit() - height / 2);
}

void OwnCameraBox::hidePicture() { m_video->show(nullptr); }

void OwnCameraBox::activate() { PointerManager::addDown(this, bind<&OwnCameraBox::onPress>(this)); }

void OwnCameraBox::deactivate()
{
    PointerManager::removeDown(this, bind<&OwnCameraBox::onPress>(this));
    endDrag();
}

void OwnCameraBox::onPress(PointerEvent& event)
{
    m_start = QPointF(x(), y()) - event.stage;
    // A second press during a drag sets a new start but adds no second pair of listeners.
    if (std::exchange(m_isDragged, true))
        return;
    PointerManager::addMove(MobileGui::stage, bind<&OwnCameraBox::onMove>(this));
    PointerManager::addUp(MobileGui::stage, bind<&OwnCameraBox::onRelease>(this));
}

void OwnCameraBox::follow(QPointF finger, const Motion& motion)
{
    const QPointF place = m_start + finger;
    Motion way = motion;
    // On a screen too small for it the far edges count.
    way.x = std::min(std::max(place.x(), 0.0), m_screen.width() - box().right() * scaleX());
    way.y = std::min(std::max(place.y(), -box().y() * scaleX()), m_screen.height() - box().bottom() * scaleX());
    Tween::stop(this);
    Tween::to(shared<Node>(this), way);
}

void OwnCameraBox::onMove(PointerEvent& event) { follow(event.stage, {.time = 0.3}); }

void OwnCameraBox::onRelease(PointerEvent& event)
{
    endDrag();
    follow(event.stage, {.time = 0.4, .ease = Ease::BackOut});
}

void OwnCameraBox::endDrag()
{
    if (!std::exchange(m_isDragged, false))
        return;
    PointerManager::removeMove(MobileGui::stage, bind<&OwnCameraBox::onMove>(this));
    PointerManager::removeUp(MobileGui::stage, bind<&OwnCameraBox::onRelease>(this));
}
