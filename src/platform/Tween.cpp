/*
 * Runs animations of node properties and plain numbers from one shared list. to() and number()
 * fill a Running, which run() either carries out at once or puts on the list for tick() to
 * advance. advance() waits for the delay, has start() read the start values and show() write the
 * eased ones, then reports the end. Stopping only marks a tween as ended; tick() clears the marked
 * ones out.
 */
#include "platform/Tween.h"

#include "platform/Application.h"
#include "platform/Clock.h"
#include "platform/Node.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace {
// Ties a goal in Motion to a getter and a setter, so start() and show() handle these properties in
// one loop.
struct Property {
    std::optional<double> Motion::*goal;
    double (*read)(const Node&);
    void (*write)(Node&, double);
};

// Scale and size go through the virtual accessors: shapes redraw instead of stretching.
constexpr Property properties[] = {
    {&Motion::x, [](const Node& n) { return n.x(); }, [](Node& n, double v) { n.setX(v); }},
    {&Motion::y, [](const Node& n) { return n.y(); }, [](Node& n, double v) { n.setY(v); }},
    {&Motion::width, [](const Node& n) { return n.width(); }, [](Node& n, double v) { n.setWidth(v); }},
    {&Motion::height, [](const Node& n) { return n.height(); }, [](Node& n, double v) { n.setHeight(v); }},
    {&Motion::scale, [](const Node& n) { return n.scaleX(); }, [](Node& n, double v) { n.setScale(v); }},
    {&Motion::rotation, [](const Node& n) { return n.rotation(); }, [](Node& n, double v) { n.setRotation(v); }},
    {&Motion::alpha, [](const Node& n) { return n.alpha(); }, [](Node& n, double v) { n.setAlpha(v); }},
    {&Motion::saturation, [](const Node& n) { return n.saturation(); }, [](Node& n, double v) { n.setSaturation(v); }},
};

ColourTransform between(const ColourTransform& from, const ColourTransform& to, double part)
{
    const auto mix = [part](double a, double b) { return a + (b - a) * part; };
    return {mix(from.red, to.red), mix(from.green, to.green), mix(from.blue, to.blue), mix(from.alpha, to.alpha),
        mix(from.redOffset, to.redOffset), mix(from.greenOffset, to.greenOffset), mix(from.blueOffset, to.blueOffset),
        mix(from.alphaOffset, to.alphaOffset)};
}

struct Running {
    std::weak_ptr<Object> owner {};
    // Only compared, never followed, so it may outlive the object.
    const Object* ownerAddress = nullptr;
    // Empty for a number tween, which makes start() and show() skip the node.
    std::weak_ptr<Node> node {};
    Motion motion {};
    Callback<double> step {};
    double from = 0;
    double to = 0;
    std::vector<std::pair<const Property*, double>> starts {};
    ColourTransform startColour {};
    qint64 madeAt = 0;
    quint64 madeInTick = 0;
    bool started = false;
    bool ended = false;

    // Seconds or frames since run(), the delay included: 1500 ms give 1.5.
    double passed() const
    {
        return motion.inFrames ? double(Clock::tick() - madeInTick) : double(Clock::now() - madeAt) / 1000;
    }
    void start();
    void show(double part);
    void advance();
};

std::vector<std::shared_ptr<Running>>& all()
{
    static auto* list = new std::vector<std::shared_ptr<Running>>;
    return *list;
}

void Running::start()
{
    // Set before the node is looked at, so a node that is gone does not cause another try at each
    // tick.
    started = true;
    const auto target = node.lock();
    if (!target)
        return;
    for (const Property& property : properties)
        if (motion.*property.goal)
            starts.emplace_back(&property, property.read(*target));
    startColour = target->colour();
    // Any goal above 0 shows the node, whatever its alpha is now, and before the first value is
    // written.
    if (motion.alpha && *motion.alpha > 0)
        target->setVisible(true);
}

void Running::show(double part)
{
    // Exactly 1 at the end, so the goal is met. ExpoOut alone would stop at 1 - 1/1024, about
    // 0.999.
    const double eased = part >= 1 ? 1 : Tween::eased(motion.ease, part);
    if (const auto target = node.lock()) {
        for (const auto& [property, start] : starts)
            property->write(*target, start + (*(motion.*property->goal) - start) * eased);
        if (motion.tint)
            target->setColour(between(startColour, ColourTransform::tint(motion.tintColour, *motion.tint), eased));
        if (part >= 1 && motion.alpha && *motion.alpha <= 0)
            target->setVisible(false);
    }
    if (step)
        step(from + (to - from) * eased);
    // A setter or the step callback may have called Tween::stop(); onStep is then left out.
    if (!ended)
        motion.onStep();
}

void Running::advance()
{
    const double now = passed() - motion.delay;
    // Half a millisecond of grace: frames and milliseconds do not meet exactly.
    if (now < -0.0005)
        return;
    if (!started)
        start();
    // Time 0 goes straight to the end and avoids a division by zero. With time 0.5 and now 0.25
    // the part is 0.2505 / 0.5 = 0.501.
    const double part = motion.time <= 0 ? 1 : std::min(1.0, (now + 0.0005) / motion.time);
    show(part);
    // If a callback within show() stopped the tween, onEnd is not called.
    if (part < 1 || ended)
        return;
    // Marked before the callback, so this tween no longer counts as moving when onEnd asks
    // isMoving() or starts the next one.
    ended = true;
    motion.onEnd();
}

// Time and delay both count from here. A tween that has neither is shown within the caller's own
// call and never enters the list.
void run(const std::shared_ptr<Running>& tween)
{
    tween->madeAt = Clock::now();
    tween->madeInTick = Clock::tick();
    if (tween->motion.time <= 0 && tween->motion.delay <= 0)
        tween->advance();
    else
        all().push_back(tween);
}

// Four arcs of the same steepness. As 2.75 squared is 7.5625, neighbours meet at 1: at t = 1 /
// 2.75 the first gives 1 and the second 0.25 + 0.75.
double bounce(double t)
{
    constexpr double n = 7.5625;
    constexpr double d = 2.75;
    if (t < 1 / d)
        return n * t * t;
    if (t < 2 / d)
        return n * (t - 1.5 / d) * (t - 1.5 / d) + 0.75;
    if (t < 2.5 / d)
        return n * (t - 2.25 / d) * (t - 2.25 / d) + 0.9375;
    return n * (t - 2.625 / d) * (t - 2.625 / d) + 0.984375;
}

// Two mirrored halves that meet at 0.5. With power 4, t = 0.25 gives 0.03125 and t = 0.75 gives
// 0.96875.
double inOut(double t, int power) { return t < 0.5 ? std::pow(2 * t, power) / 2 : 1 - std::pow(2 - 2 * t, power) / 2; }
}

double Tween::eased(Ease ease, double t)
{
    constexpr double overshoot = 1.70158;
    switch (ease) {
    case Ease::Linear:
        return t;
    case Ease::QuadIn:
        return t * t;
    case Ease::QuadOut:
        return 1 - (1 - t) * (1 - t);
    case Ease::SineOut:
        return std::sin(t * std::numbers::pi / 2);
    case Ease::QuartInOut:
        return inOut(t, 4);
    case Ease::QuintOut:
        return 1 - std::pow(1 - t, 5);
    case Ease::QuintInOut:
        return inOut(t, 5);
    case Ease::ExpoIn:
        // The formula gives about 0.001 at 0, so the start is pinned to 0.
        return t <= 0 ? 0 : std::pow(2, 10 * (t - 1));
    case Ease::ExpoOut:
        return 1 - std::pow(2, -10 * t);
    case Ease::BackOut:
        return 1 + (t - 1) * (t - 1) * ((overshoot + 1) * (t - 1) + overshoot);
    case Ease::BackInOut: {
        // The curve first dips below 0 and later passes 1 before it settles, so values outside the
        // range from start to goal are normal here.
        constexpr double s = overshoot * 1.525;
        const double u = 2 * t;
        return u < 1 ? u * u * ((s + 1) * u - s) / 2 : ((u - 2) * (u - 2) * ((s + 1) * (u - 2) + s) + 2) / 2;
    }
    case Ease::ElasticOut:
        return t <= 0 ? 0 : std::pow(2, -10 * t) * std::sin((t - 0.075) * 2 * std::numbers::pi / 0.3) + 1;
    case Ease::BounceOut:
        return bounce(t);
    }
    return t;
}

void Tween::to(const std::shared_ptr<Node>& target, const Motion& motion)
{
    if (!target)
        return;
    const auto tween = std::make_shared<Running>();
    tween->owner = target;
    tween->ownerAddress = target.get();
    tween->node = target;
    tween->motion = motion;
    run(tween);
}

// The owner must not be null. It bounds the life of the tween: tick() drops the tween once the
// owner is gone.
void Tween::number(Object* owner, double from, double to, const Motion& motion, const Callback<double>& step)
{
    const auto tween = std::make_shared<Running>();
    tween->owner = owner->weak_from_this();
    tween->ownerAddress = owner;
    tween->motion = motion;
    tween->from = from;
    tween->to = to;
    tween->step = step;
    run(tween);
}

// Nothing is erased here, because a callback may call this while tick() is at work. The marked
// tweens are skipped and go at the end of the tick.
void Tween::stop(const Object* target)
{
    for (const auto& tween : all())
        if (tween->ownerAddress == target)
            tween->ended = true;
}

bool Tween::isMoving(const Object* target)
{
    return std::any_of(all().begin(), all().end(),
        [target](const auto& tween) { return tween->ownerAddress == target && !tween->ended; });
}

void Tween::tick()
{
    // The copy keeps each tween alive and lets callbacks add new ones to the list; those are first
    // advanced in the next tick.
    const auto now = all();
    for (const auto& tween : now) {
        if (tween->owner.expired())
            tween->ended = true;
        if (!tween->ended)
            Application::guarded([&] { tween->advance(); });
    }
    std::erase_if(all(), [](const auto& tween) { return tween->ended; });
}
