/*
 * Checks what changes over time: tweens of a sprite's properties, delayed calls and timers. The
 * fixture's seconds and frames move the clock, and the tests compare values between such steps.
 * Handlers are bound to a sprite on the stage.
 */
#include "support/StageTest.h"

#include "platform/Delayed.h"
#include "platform/Timer.h"
#include "platform/Tween.h"

class TweenTest : public StageTest {
protected:
    std::shared_ptr<Sprite> box()
    {
        const auto sprite = make<Sprite>();
        stage().addChild(sprite);
        return sprite;
    }
};

TEST_F(TweenTest, movesOverSecondsAndFrames)
{
    const auto a = box();
    const auto b = box();
    bool ended = false;
    Tween::to(a, {.time = 1, .ease = Ease::Linear, .x = 100});
    // The delay is in frames too, so it ends after 5 + 10 = 15 of them, within the half second
    // below.
    Tween::to(
        b, {.time = 10, .delay = 5, .inFrames = true, .ease = Ease::Linear, .x = 100, .onEnd = bound(b.get(), [&] {
                ended = true;
            })});
    seconds(0.5);
    // The exact value depends on where the frames fall, hence the tolerance.
    EXPECT_NEAR(a->x(), 50, 3);
    EXPECT_TRUE(ended);
    EXPECT_EQ(b->x(), 100);
    Tween::stop(a.get());
    const double stopped = a->x();
    seconds(1);
    EXPECT_EQ(a->x(), stopped);
}

TEST_F(TweenTest, fadingHidesAndShows)
{
    const auto a = box();
    Tween::to(a, {.alpha = 0});
    EXPECT_FALSE(a->visible()) << "no time: within the call";
    Tween::to(a, {.time = 0.2, .alpha = 1});
    frames(2);
    // Shown as soon as it starts to fade in, well before the 0.2 seconds are over.
    EXPECT_TRUE(a->visible());
}

TEST_F(TweenTest, aDelayedOneStartsFromWhatItFinds)
{
    const auto a = box();
    a->setAlpha(0);
    Tween::to(a, {.time = 0.5, .alpha = 1});
    // Must read its start value when the delay is over, where it finds 1. Taken now it would be 0,
    // with nothing to fade. It ends at 3.5 + 0.5 = 4 seconds, before the 4.2 reached below.
    Tween::to(a, {.time = 0.5, .delay = 3.5, .alpha = 0});
    seconds(1);
    EXPECT_EQ(a->alpha(), 1);
    seconds(3.2);
    EXPECT_FALSE(a->visible());
}

TEST_F(TweenTest, delayedCalls)
{
    QString calls;
    const auto owner = box();
    const Callback<> cancelled = bound(owner.get(), [&] { calls += 'x'; });
    Delayed::frames(2, bound(owner.get(), [&] { calls += '2'; }));
    // Zero frames still means the next frame and not at once.
    Delayed::frames(0, bound(owner.get(), [&] {
        calls += '0';
        Delayed::frames(1, bound(owner.get(), [&] { calls += '1'; }));
    }));
    Delayed::seconds(0.1, cancelled);
    EXPECT_EQ(calls, "");
    frames(1);
    EXPECT_EQ(calls, "0");
    frames(1);
    // The second frame runs "2", asked for first, and then "1", asked for during the frame before.
    EXPECT_EQ(calls, "021");
    Delayed::cancel(cancelled);
    seconds(1);
    EXPECT_EQ(calls, "021");
}

TEST_F(TweenTest, timersRestartAndRepeat)
{
    int fired = 0;
    const auto owner = box();
    Timer once(300);
    once.setCallback(bound(owner.get(), [&] { ++fired; }));
    once.start();
    seconds(0.2);
    // Starting again begins the 300 milliseconds anew. Otherwise it would have fired at 0.3
    // seconds, before the check at 0.4.
    once.start();
    seconds(0.2);
    EXPECT_EQ(fired, 0);
    seconds(1);
    // Given a time alone, a timer fires once and then rests.
    EXPECT_EQ(fired, 1);
}
