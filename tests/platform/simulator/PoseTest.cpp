/*
 * Checks how a Pose fills in what it was not given, and what it then does with the screen around
 * it. The first and last tests call take() before they read anything, since it sets the shared
 * Device::facts() and settles the pose's own size; zoomWithin() works from a size given directly.
 */
#include "platform/simulator/Pose.h"

#include "platform/Device.h"
#include "support/StageTest.h"

class PoseTest : public StageTest {};

TEST_F(PoseTest, aDesktopIsAsLargeAsItsOtherPrograms)
{
    // The width follows the scale, as in 480 * 1.25 = 600, but the density does not grow in
    // proportion.
    for (const auto& [scale, density, width] : {
             std::tuple {1.0, 96, 480},
             {1.25, 225, 600},
             {1.5, 320, 720},
             {1.75, 360, 840},
             {2.0, 360, 960},
             {2.5, 420, 1200},
             {3.0, 560, 1440},
         }) {
        Pose pose {.scale = scale};
        pose.take();
        EXPECT_EQ(Device::facts().density, density) << scale;
        EXPECT_EQ(pose.size.width(), width) << scale;
    }
    // A given density wins over the one that the scale would bring: 96 stays, not 360.
    for (Pose given : {
             Pose {.density = 96, .scale = 2},
             Pose {.size = {480, 854}, .scale = 2},
             Pose {.platform = "android", .density = 96, .size = {480, 854}, .scale = 2},
         }) {
        given.take();
        EXPECT_EQ(Device::facts().density, 96);
        EXPECT_EQ(given.size, QSize(480, 854));
    }
}

TEST_F(PoseTest, aPhoneIsShownWholeHoweverItIsHeld)
{
    // A phone 2440 long gets 0.5 upright and lying, as half of it is 1220, within 1260.
    for (const auto& [size, screen, zoom] : {
             std::tuple {QSize(720, 1280), QSize(2560, 1440), 1.0},
             {{1125, 2440}, {1920, 1260}, 0.5},
             {{2440, 1125}, {1920, 1260}, 0.5},
             {{720, 1280}, {640, 1920}, 0.5},
         }) {
        EXPECT_DOUBLE_EQ(Pose {.size = size}.zoomWithin(screen), zoom) << size.width();
    }
}

TEST_F(PoseTest, aDesktopsWindowEndsAboveTheEndOfItsScreen)
{
    // 40 lines per scale stay free: 768 - 40 = 728 and 1536 - 80 = 1456.
    for (const auto& [scale, lines, height] : {
             std::tuple {1.0, 1080, 854},
             {1.0, 768, 728},
             {2.0, 1536, 1456},
         }) {
        Pose pose {.scale = scale};
        pose.take();
        EXPECT_EQ(pose.heightWithin(lines), height) << scale;
    }
}
