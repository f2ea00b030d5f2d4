/*
 * Lays a track, a fill over it and a row of numbered points on top, and keeps them in step with
 * the chosen index. setStepsCount builds the points, setSize places them anew, and selectStep
 * slides the fill and sets the states. Positions are derived from m_viewWidth and m_steps, so a
 * change of either places the points again.
 */
#include "gui/progress/ProgressNavigator.h"

#include "Config.h"
#include "platform/Tween.h"
#include "shapes/Box.h"
#include "sys/echo/echo.h"

namespace {
constexpr Rgb barColour = 0x171A23;
constexpr double barHeight = 8;
constexpr double slideTime = 0.3;
}

void ProgressNavigator::construct()
{
    Sprite::construct();
    setChildrenTakePointer(false);
    m_track = make<Box>(barColour, 100, 10);
    m_fill = make<Box>(barColour, 100, 10);
    for (const auto& bar : {m_track, m_fill}) {
        bar->setRadius(Config::MARGIN());
        addChild(bar);
    }
}

void ProgressNavigator::setStepsCount(int count)
{
    // fillWidth and placePoints divide by the count less one, so a single step would divide by
    // zero. The old points stay in that case.
    if (count < 2) {
        echo(
            QStringLiteral("ProgressNavigator"), QStringLiteral("setStepsCount"), QStringLiteral("fewer than 2 steps"));
        return;
    }
    for (const auto& point : std::exchange(m_points, {}))
        point->dispose();
    m_steps = count;
    for (int i = 0; i < count; ++i) {
        m_points.push_back(make<CheckPoint>(i));
        addChild(m_points.back());
    }
    placePoints();
    updateStates();
}

void ProgressNavigator::selectStep(int index)
{
    if (index == m_currentStep)
        return;
    m_currentStep = index;
    Tween::stop(m_fill.get());
    Tween::to(m_fill, {.time = slideTime, .ease = Ease::QuintInOut, .width = fillWidth()});
    updateStates();
}

void ProgressNavigator::setSize(int width, int height)
{
    m_viewWidth = width;
    m_viewHeight = height;
    // A slide still running would end at the width worked out for the old size.
    Tween::stop(m_fill.get());
    m_track->setWidth(width);
    m_fill->setWidth(fillWidth());
    for (const auto& bar : {m_track, m_fill}) {
        bar->setHeight(barHeight);
        bar->setY((height - barHeight) / 2);
    }
    placePoints();
}

// With 4 steps on a width of 400, step 2 gives int(2 * 133.33) = 266, the same x at which
// placePoints puts that point.
double ProgressNavigator::fillWidth() const
{
    if (m_currentStep < 0)
        return 0;
    if (m_currentStep >= m_steps)
        return m_viewWidth;
    return int(m_currentStep * (double(m_viewWidth) / (m_steps - 1)));
}

void ProgressNavigator::placePoints()
{
    const int step = m_viewWidth / (m_steps - 1);
    for (std::size_t i = 0; i < m_points.size(); ++i)
        m_points[i]->setPosition(double(i) * step, m_viewHeight / 2.0);
}

// At -1 all points count as still to come; with a step past the end all count as passed.
void ProgressNavigator::updateStates()
{
    for (int i = 0; i < int(m_points.size()); ++i)
        m_points[std::size_t(i)]->setState(i < m_currentStep ? CheckPoint::STATE_UNCHECKED
                : i == m_currentStep                         ? CheckPoint::STATE_CURRENT
                                                             : CheckPoint::STATE_CHECKED);
}

void ProgressNavigator::dispose()
{
    Tween::stop(m_fill.get());
    for (const auto& point : std::exchange(m_points, {}))
        point->dispose();
    removeChildren();
    removeFromParent();
}
