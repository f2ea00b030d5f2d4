#include "MobileGui.h"
#include "screens/base/ScreenManager.h"
#include "support/EngineTest.h"
#include "type/Screens.h"
#include "vo/screen/ScreenData.h"

namespace {
class ChannelScreensTest : public EngineTest {
protected:
    ChannelScreensTest()
    {
        pose("android", 320, {720, 1280});
        MobileGui::centerScreen->setSize(720, 1280);
        signIn();
    }
};
}

TEST_F(ChannelScreensTest, twoTapsMakeOneChannel)
{
    MobileGui::changeMainScreen(Screens::ChannelCreateSettingsScreen, make<ScreenData>());
    seconds(1);
    tap("Deutsch");
    tap("Proceed");
    tap("Proceed");
    EXPECT_TRUE(untilTrue([&] { return screens.shown().startsWith("ChatScreen"); }));
    EXPECT_EQ(callsOf("irc.start"), 1);
}
