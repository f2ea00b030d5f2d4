/*
 * Runs functions through the frame loop and the redraw queue, each noting a letter in a shared
 * string, so that order and repetition can be read off. The loop calls the latest added first on
 * every frame; a redraw runs once, in order of asking.
 */
#include "support/StageTest.h"

#include "platform/Application.h"
#include "utils/Loop.h"
#include "utils/RenderUtils.h"

namespace {
QString calls;
void f() { calls += 'f'; }
void g() { calls += 'g'; }
void h()
{
    calls += 'h';
    // Removes itself while the loop is calling it, which must not disturb the others.
    Loop::remove(&h);
}
void fails() { throw std::runtime_error("oops"); }
void note(UncaughtError& error)
{
    calls += '!';
    error.preventDefault();
}
}

class LoopTest : public StageTest {
protected:
    LoopTest() { calls.clear(); }
};

TEST_F(LoopTest, callsEachFrameWhileRegistered)
{
    Loop::add(&f);
    Loop::add(&f);
    Loop::add(&h);
    frames(3);
    // The doubled f runs once a frame, and h only in the first.
    EXPECT_EQ(calls, "hfff");
    Loop::remove(&f);
    frames(2);
    EXPECT_EQ(calls, "hfff");
    EXPECT_TRUE(stage().onFrame().isEmpty()) << "an idle app pays nothing for a frame";
}

TEST_F(LoopTest, aRedrawRunsOnceHoweverOftenItIsAskedFor)
{
    for (const auto function : {&f, &g, &f})
        RenderUtils::addFunction(function);
    frames(2);
    // Asking again moves f behind g.
    EXPECT_EQ(calls, "gf");
}

TEST_F(LoopTest, oneThatFailsIsReportedAndTheRestRuns)
{
    errorsExpected = true;
    Application::onUncaughtError().add(&note);
    for (const auto function : {&f, &fails, &g})
        Loop::add(function);
    frames(2);
    EXPECT_EQ(calls, "g!fg!f");
    for (const auto function : {&f, &fails, &g})
        Loop::remove(function);

    calls.clear();
    for (const auto function : {&f, &fails, &g})
        RenderUtils::addFunction(function);
    frames(2);
    EXPECT_EQ(calls, "f!g");
}
