#pragma once

#include "platform/Callback.h"
#include "platform/Colour.h"

#include <optional>

class Node;

enum class Ease {
    Linear,
    QuadIn,
    QuadOut, // the default everywhere
    SineOut,
    QuartInOut,
    QuintOut,
    QuintInOut,
    ExpoIn,
    ExpoOut,
    BackOut,
    BackInOut,
    ElasticOut,
    BounceOut,
};

// How long, and what happens on the way. Times are seconds, or frames where `inFrames` is set.
struct Motion {
    double time = 0;
    double delay = 0;
    bool inFrames = false;
    Ease ease = Ease::QuadOut;

    std::optional<double> x {};
    std::optional<double> y {};
    std::optional<double> width {};
    std::optional<double> height {};
    std::optional<double> scale {};
    std::optional<double> rotation {};
    std::optional<double> alpha {}; // a tween to 0 hides the object at its end, one from 0 shows it
    std::optional<double> saturation {};
    std::optional<double> tint {}; // amount, towards `tintColour`
    Rgb tintColour = 0xFFFFFF;

    Callback<> onStep {};
    Callback<> onEnd {};
};

// Moves properties over time. Start values are read when a tween starts, after its delay; time and delay 0 apply
// at once, within the call. A tween ends with its target.
class Tween {
public:
    static void to(const std::shared_ptr<Node>& target, const Motion& motion);
    // A plain number: `step` gets each value.
    static void number(Object* owner, double from, double to, const Motion& motion, const Callback<double>& step);
    // Ends every tween of the object, delayed ones included, where it stands.
    static void stop(const Object* target);
    static bool isMoving(const Object* target);

    static double eased(Ease ease, double part);
    // The stage calls it, before the frame event.
    static void tick();
};
