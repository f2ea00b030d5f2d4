/*
 * Runs an endless pulse from two tweens that start each other: rise() goes up to 0.8 and fall()
 * back to 0, each handing over when it ends. Both report through show(), which remembers the
 * amount, so a restart goes on from the present tint without a jump.
 */
#include "utils/Animator.h"

#include "platform/Tween.h"

namespace {
constexpr Rgb tint = 0xFFFFFF;
constexpr double most = 0.8;
constexpr double riseTime = 1;
constexpr double fallTime = 0.7;
}

void Animator::start()
{
    // Ends a pulse that is already running, so that two do not work on the same tint.
    Tween::stop(this);
    if (m_target)
        rise();
}

void Animator::rise()
{
    Tween::number(
        this, m_amount, most, {.time = riseTime, .onEnd = bind<&Animator::fall>(this)}, bind<&Animator::show>(this));
}

void Animator::fall()
{
    Tween::number(
        this, m_amount, 0, {.time = fallTime, .onEnd = bind<&Animator::rise>(this)}, bind<&Animator::show>(this));
}

void Animator::show(double amount)
{
    if (!m_target)
        return;
    m_amount = amount;
    m_target->setColour(ColourTransform::tint(tint, amount));
}

void Animator::dispose()
{
    Tween::stop(this);
    m_target.reset();
}
