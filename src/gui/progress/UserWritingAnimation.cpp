/*
 * Runs an endless number tween from 0 to 1 and turns its value into the height of three dots, one
 * starting a little after the other. construct makes and draws the dots; after that run restarts
 * itself at the end of a round, and show moves the dots without redrawing them.
 */
#include "gui/progress/UserWritingAnimation.h"

#include "platform/Tween.h"

#include <cmath>
#include <numbers>

namespace {
constexpr int dotCount = 3;
constexpr double roundTime = 1.2; // seconds from one rise of a dot to its next
constexpr double delayOfNext = 0.16; // as parts of the round
constexpr double riseTime = 0.4;
constexpr double radius = 0.09; // this and the following as parts of the side
constexpr double step = 0.28;
constexpr double rise = 0.2;
}

void UserWritingAnimation::construct()
{
    for (int i = 0; i < dotCount; ++i) {
        m_dots.push_back(make<Sprite>());
        m_dots.back()->setX(m_side * (0.5 + (i - (dotCount - 1) / 2.0) * step));
        addChild(m_dots.back());
    }
    drawDots();
    run();
}

void UserWritingAnimation::drawDots()
{
    for (const auto& dot : m_dots) {
        dot->graphics().clear();
        dot->graphics().beginFill(m_colour);
        dot->graphics().drawCircle(0, 0, m_side * radius);
        dot->graphics().endFill();
    }
}

void UserWritingAnimation::setColour(Rgb colour)
{
    if (m_colour == colour)
        return;
    m_colour = colour;
    drawDots();
}

void UserWritingAnimation::run()
{
    Tween::number(this, 0, 1,
        {.time = roundTime, .ease = Ease::Linear, .onEnd = bind<&UserWritingAnimation::run>(this)},
        bind<&UserWritingAnimation::show>(this));
}

void UserWritingAnimation::show(double time)
{
    for (int i = 0; i < dotCount; ++i) {
        // On a side of 100 at time 0.2, dot 0 is at its top (y = 40), dot 1 has part 0.1 (about
        // 54) and dot 2 rests at 60. The last one is down again at 0.72, before the round
        // restarts.
        const double part = (time - i * delayOfNext) / riseTime;
        const double lift = part > 0 && part < 1 ? std::sin(part * std::numbers::pi) : 0;
        m_dots[std::size_t(i)]->setY(m_side * (0.5 + rise / 2 - rise * lift));
    }
}
