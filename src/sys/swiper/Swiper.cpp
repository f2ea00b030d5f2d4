/*
 * Turns a press and its release on one stage, shared by all detectors, into a signal that names
 * one of four directions. init() has to come before activate(), which only logs when the stage is
 * missing or gone. A press within the bounds stores its place and time and only then listens for
 * the release; the release stops that listening and decides whether the way was quick and long
 * enough.
 */
#include "sys/swiper/Swiper.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Stage.h"
#include "sys/echo/echo.h"
#include "sys/pointerManager/PointerManager.h"

#include <cmath>

namespace {
constexpr qint64 longest = 1000;

std::weak_ptr<Stage>& stageRef()
{
    // Never deleted, so it stays valid even while other statics are destroyed at exit.
    static auto* stage = new std::weak_ptr<Stage>;
    return *stage;
}

void log(const char* method, const QString& data) { echo("Swiper", QString::fromLatin1(method), data); }
}

void Swiper::init(Stage* stage) { stageRef() = Object::shared(stage); }

Swiper::Swiper(const QString& name)
    : swapTreshold(Config::FINGER_SIZE())
    , m_name(name)
{
}

void Swiper::construct() { log("Swiper", QStringLiteral("Swap treshold: %1").arg(swapTreshold)); }

void Swiper::activate()
{
    const auto stage = stageRef().lock();
    if (!stage)
        log("activate", QStringLiteral("Stage reference is null, can not activate"));
    else if (!m_isDisposed)
        PointerManager::addDown(stage.get(), bind<&Swiper::onDown>(this));
}

void Swiper::deactivate()
{
    const auto stage = stageRef().lock();
    if (!stage) {
        log("deactivate", QStringLiteral("Stage reference is null, can not deactivate"));
        return;
    }
    PointerManager::removeDown(stage.get(), bind<&Swiper::onDown>(this));
    // A press may be under way; its release would otherwise still be reported after the
    // deactivation.
    PointerManager::removeUp(stage.get(), bind<&Swiper::onUp>(this));
}

void Swiper::dispose()
{
    if (m_isDisposed)
        return;
    // From here on activate() does nothing, so a disposed detector can't listen again.
    m_isDisposed = true;
    deactivate();
    S_ON_SWIPE.dispose();
}

void Swiper::setBounds(double width, double height, const Node* hitTarget, double xOffset, double yOffset)
{
    m_target = shared(hitTarget);
    m_bounds = QRectF(xOffset, yOffset, width, height);
}

bool Swiper::isInside(QPointF point) const
{
    if (!m_bounds)
        return true;
    const auto target = m_target.lock();
    const auto parent = target ? target->parent() : nullptr;
    // With the parent at (100, 50) on the stage, a press at (130, 70) becomes (30, 20). Without a
    // living target or its parent the box is taken in stage coordinates.
    const QPointF own = parent ? point - parent->toStage({}) : point;
    // The right and the bottom edge are outside.
    return own.x() >= m_bounds->left() && own.x() < m_bounds->right() && own.y() >= m_bounds->top()
        && own.y() < m_bounds->bottom();
}

void Swiper::onDown(PointerEvent& event)
{
    if (!isInside(event.stage))
        return;
    m_start = event.stage;
    m_startTime = Clock::now();
    PointerManager::addUp(stageRef().lock().get(), bind<&Swiper::onUp>(this));
}

void Swiper::onUp(PointerEvent& event)
{
    // Removed before any test, so that a taken, slow or short gesture leaves no listener behind
    // for the next press.
    PointerManager::removeUp(stageRef().lock().get(), bind<&Swiper::onUp>(this));
    if (event.isTaken || Clock::now() - m_startTime > longest)
        return;
    const QPointF way = event.stage - m_start;
    const int across = std::abs(int(way.x()));
    const int along = std::abs(int(way.y()));
    if (across < swapTreshold && along < swapTreshold)
        return;
    // A tie counts as vertical: a way of (60, -60) with a treshold of 40 gives "swipe_up".
    const char* direction = across > along ? (way.x() > 0 ? DIRECTION_RIGHT : DIRECTION_LEFT)
                                           : (way.y() > 0 ? DIRECTION_DOWN : DIRECTION_UP);
    S_ON_SWIPE.invoke(QString::fromLatin1(direction));
}
