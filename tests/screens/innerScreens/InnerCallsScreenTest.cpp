#include "Config.h"
#include "MobileGui.h"
#include "screens/base/ScreenManager.h"
#include "support/EngineTest.h"
#include "sys/callManager/CallManager.h"
#include "sys/callManager/CallsHistoryManager.h"
#include "type/Screens.h"
#include "vo/CallVO.h"
#include "vo/CallsHistoryItemVO.h"

class InnerCallsScreenTest : public EngineTest {};

TEST_F(InnerCallsScreenTest, theButtonOfARowCallsBack)
{
    pose("android", 320, {720, 1280});
    MobileGui::centerScreen->setSize(720, 1280);
    CallManager::init();
    CallsHistoryManager::init();
    signIn();
    screens.show(Screens::InnerCallsScreen);
    ASSERT_TRUE(untilTrue([] { return !CallsHistoryManager::getAllCalls().empty(); }));
    const auto newest = CallsHistoryManager::getAllCalls().front();
    ASSERT_TRUE(until(newest->title()));
    seconds(1);
    tap(stage().width() - Config::FINGER_SIZE() / 2.0, centre(newest->title()).y());
    seconds(1);
    ASSERT_TRUE(CallManager::getCallVO());
    EXPECT_EQ(CallManager::getCallVO()->uid, newest->userUID());
}
