/*
 * Outside a debugging build, add() stores errors up to a limit and drops later ones; a debugging
 * build throws instead and stores nothing.
 */
#include "sys/applicationError/ApplicationErrors.h"
#include "platform/Device.h"
#include "sys/applicationError/ApplicationError.h"

#include <gtest/gtest.h>

TEST(ApplicationErrorsTest, theFirstOnesAreKept)
{
    for (int i = 0; i < 60; ++i)
        ApplicationErrors::add(QString::number(i));
    // Numbers 0 to 50 make 51 entries; 51 to 59 are dropped.
    ASSERT_EQ(ApplicationErrors::collected().size(), 51u);
    EXPECT_EQ(ApplicationErrors::collected().back().details, "50");
    EXPECT_FALSE(ApplicationErrors::collected().front().stack.isEmpty());
}

TEST(ApplicationErrorsTest, aDebuggingBuildStopsAtOnce)
{
    Device::facts().debugBuild = true;
    EXPECT_THROW(ApplicationErrors::add("bad server data"), ApplicationError);
    EXPECT_TRUE(ApplicationErrors::collected().empty());
}
