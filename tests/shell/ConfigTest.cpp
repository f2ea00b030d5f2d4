/*
 * Poses as various devices and checks the sizes, offsets and platform flags that Config derives
 * from them, and who counts as an administrator. A pose sets the device's facts first and resets
 * Config after that.
 */
#include "Config.h"

#include "platform/Device.h"
#include "platform/Settings.h"

#include <gtest/gtest.h>

namespace {
void pose(const char* manufacturer, double density, int width = 1080)
{
    Device::facts().manufacturer = QString::fromLatin1(manufacturer);
    Device::facts().density = density;
    Device::facts().screenWidth = width;
    Config::reset();
}
}

TEST(ConfigTest, sizesFollowTheDensity)
{
    struct Case {
        double density;
        int fingerSize;
        int margin;
        int third;
    };
    // The finger size does not simply grow with the density: it jumps from 60 to 80 at 200, and is
    // smaller at 450 than at 420.
    for (const Case& c : {Case {139, 70, 10, 25}, {199.9, 60, 9, 21}, {200, 80, 12, 28}, {299, 95, 14, 33},
             {420, 170, 25, 59}, {450, 160, 24, 56}, {700, 245, 36, 86}}) {
        pose("Android", c.density);
        EXPECT_EQ(Config::FINGER_SIZE(), c.fingerSize) << c.density;
        EXPECT_EQ(Config::MARGIN(), c.margin) << c.density;
        EXPECT_EQ(Config::FINGER_SIZE_DOT_35(), c.third) << c.density;
    }
}

TEST(ConfigTest, offsetsBelongToIphones)
{
    pose("Phone iOS", 401, 1125);
    EXPECT_TRUE(Config::PLATFORM_APPLE());
    EXPECT_EQ(Config::APPLE_TOP_OFFSET(), 132);
    EXPECT_EQ(Config::APPLE_BOTTOM_OFFSET(), 102);
    // The density is the same as before, so the drop from 132 to 76 comes from the width, now
    // 1080.
    pose("ios", 401);
    EXPECT_EQ(Config::APPLE_TOP_OFFSET(), 76);
    pose("ios", 326);
    EXPECT_EQ(Config::APPLE_TOP_OFFSET(), 45);
    pose("ANDROID Linux", 401, 1125);
    EXPECT_TRUE(Config::PLATFORM_ANDROID());
    EXPECT_EQ(Config::APPLE_TOP_OFFSET() + Config::APPLE_BOTTOM_OFFSET(), 0);
    pose("Linux", 96);
    EXPECT_TRUE(Config::PLATFORM_WINDOWS());
}

TEST(ConfigTest, administrators)
{
    Settings::set("ADMIN_UIDS", "u17,u18,u19");
    EXPECT_TRUE(Config::isAdmin("u18"));
    // "u1" is the beginning of all three entries, so a plain search in the stored text would find
    // it.
    EXPECT_FALSE(Config::isAdmin("u1"));
    EXPECT_FALSE(Config::isAdmin(""));
}
