#include "support/StageTest.h"

#include "utils/Loop.h"
#include "utils/RenderUtils.h"

namespace {
QString calls;
void f() { calls += 'f'; }
void g() { calls += 'g'; }
void h()
{
    calls += 'h';
    Loop::remove(&h);
}
}

class LoopTest : public StageTest {};

TEST_F(LoopTest, callsEachFrameWhileRegistered)
{
    Loop::add(&f);
    Loop::add(&f);
    Loop::add(&h);
    frames(3);
    EXPECT_EQ(calls, "hfff");
    Loop::remove(&f);
    frames(2);
    EXPECT_EQ(calls, "hfff");
    EXPECT_TRUE(stage().onFrame().isEmpty()) << "an idle app pays nothing for a frame";
}

TEST_F(LoopTest, aRedrawRunsOnceHoweverOftenItIsAskedFor)
{
    calls.clear();
    for (const auto function : {&f, &g, &f})
        RenderUtils::addFunction(function);
    frames(2);
    EXPECT_EQ(calls, "gf");
}
