/*
 * Remembers where, when and on which button a tap fell, and judges the next press on the stage
 * against it. began() stores the tap and starts listening; the first press after it ends the
 * listening, whatever the verdict.
 */
#include "gui/button/DoubleTap.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Stage.h"
#include "sys/pointerManager/PointerManager.h"

namespace {
constexpr qint64 longestPause = 300;

struct FirstTap {
    // Weak, so the record does not keep a closed dialog's button alive; a failed lock() then tells
    // that it has gone.
    std::weak_ptr<Node> button {};
    QPointF point {};
    qint64 time = 0;
};

FirstTap& first()
{
    static auto* tap = new FirstTap;
    return *tap;
}

bool isWithin(std::shared_ptr<Node> node, const std::shared_ptr<Node>& button)
{
    while (node && node != button)
        node = node->parent();
    return node != nullptr;
}

void onPress(PointerEvent& event)
{
    DoubleTap::forget();
    const QPointF way = event.stage - first().point;
    // The way is the sum of both axes, so 3 across and 4 down count as 7. A pause of exactly 300
    // is already too long.
    const bool isSecond
        = Clock::now() - first().time < longestPause && way.manhattanLength() < Config::FINGER_SIZE() / 2;
    const auto button = first().button.lock();
    if (isSecond && !(button && isWithin(event.target, button)))
        event.stop();
}
}

void DoubleTap::began(const std::shared_ptr<Node>& button)
{
    first() = {.button = button, .point = Stage::current()->pointer(), .time = Clock::now()};
    PointerManager::addDown(Stage::current(), &onPress, true);
}

void DoubleTap::forget() { PointerManager::removeDown(Stage::current(), &onPress, true); }
