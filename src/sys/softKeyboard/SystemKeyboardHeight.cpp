/*
 * Finds the height of the system keyboard on Android: a loop callback asks the stage until the
 * answer exceeds a threshold, then removes itself, keeps the number and tells the listeners. On
 * other platforms nothing is polled and the estimate is a constant.
 */
#include "Config.h"
#include "platform/Stage.h"
#include "sys/softKeyboard/SoftKeyboard.h"
#include "utils/Loop.h"

#include <cmath>

constinit Signal<> SoftKeyboard::S_REAL_HEIGHT_DETECTED {"SoftKeyboard.S_REAL_HEIGHT_DETECTED"};

namespace {
constexpr int leastSystemHeight = 200; // less is no keyboard
constexpr double usualSystemPart = 0.387; // of the longer side
constexpr int usualSystemHeight = 550;

int detectedHeight = -1;

void pollSystemHeight()
{
    const int now = SoftKeyboard::getRealKeyboardHeight();
    if (now <= leastSystemHeight)
        return;
    // The height is stored before the signal goes out, so a listener that calls
    // detectedKeyboardHeight() gets the new one.
    SoftKeyboard::stopDetectHeight();
    detectedHeight = now;
    SoftKeyboard::S_REAL_HEIGHT_DETECTED.invoke();
}
}

void SoftKeyboard::startDetectHeight()
{
    if (Config::PLATFORM_ANDROID())
        Loop::add(&pollSystemHeight);
}

void SoftKeyboard::stopDetectHeight()
{
    if (Config::PLATFORM_ANDROID())
        Loop::remove(&pollSystemHeight);
}

int SoftKeyboard::detectedKeyboardHeight() { return detectedHeight; }

int SoftKeyboard::getRealKeyboardHeight()
{
    const Stage* stage = Stage::current();
    return stage && Config::PLATFORM_ANDROID() ? stage->keyboardHeight() : -1;
}

int SoftKeyboard::getPrecalculatedKeyboardHeight()
{
    const Stage* stage = Stage::current();
    if (!stage || !Config::PLATFORM_ANDROID())
        return usualSystemHeight;
    // The longer side makes this independent of orientation: 1080 by 1920 gives 1920 * 0.387 =
    // 743.04, so 743.
    return int(std::lround(std::max(stage->width(), stage->height()) * usualSystemPart));
}
