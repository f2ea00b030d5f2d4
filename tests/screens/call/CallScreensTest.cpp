#include "Config.h"
#include "MobileGui.h"
#include "platform/ScreenTurn.h"
#include "support/AppTest.h"
#include "sys/callManager/CallManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "type/Screens.h"
#include "vo/CallVO.h"

namespace {
class CallScreensTest : public AppTest {
protected:
    CallScreensTest()
    {
        start();
        signIn();
    }

    // Answers as the screen's button does.
    void answer(const char* mode)
    {
        seconds(1);
        CallManager::accept(mode);
        seconds(1);
    }
};
}

TEST_F(CallScreensTest, aCallLiesOverWhateverIsOpen)
{
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::SelectAdresseeScreen);
    seconds(1);
    EXPECT_TRUE(MobileGui::isMainLayerCovered());
    server.tell("call u2000 video");
    EXPECT_TRUE(until("Incoming Call..."));
    seconds(1);
    EXPECT_FALSE(MobileGui::isMainLayerCovered()) << "it can't be answered";

    answer(CallManager::MODE_VIDEO);
    EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::TalkScreen);
    pressKey("back");
    seconds(1);
    EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::TalkScreen);
    const double nearEdge = Config::DOUBLE_MARGIN() + Config::FINGER_SIZE() / 2.0;
    tap(stage().width() - nearEdge, nearEdge + Config::APPLE_TOP_OFFSET());
    EXPECT_TRUE(until("Slideshow"));
    server.tell("hangup");
    EXPECT_TRUE(until("Help")) << "the chats";
    EXPECT_FALSE(sees("Slideshow")) << "of a camera that is off";
}

TEST_F(CallScreensTest, aCallTakesNoWordsAway)
{
    EXPECT_TRUE(until("Partner"));
    tap("Partner");
    EXPECT_TRUE(until("Type a message..."));
    seconds(1);
    tap("Type a message...");
    type("Half a sentence");
    server.tell("call u2006");
    EXPECT_TRUE(until("Incoming Call..."));
    CallManager::place({.userUID = "u2000"});
    EXPECT_TRUE(until("You already have active call"));
    tap("Ok");
    server.tell("hangup");
    EXPECT_TRUE(until("Half a sentence"));
}

TEST_F(CallScreensTest, theStaffIdentifyWhoHasAskedForIt)
{
    EXPECT_TRUE(until("Anna Keller"));
    server.tell("identify 133");
    server.tell("call u2000"); // comes after it
    EXPECT_TRUE(until("Incoming Call...")) << "the staff ring a user who has not asked";
    CallManager::reject();
    seconds(1);

    MobileGui::showChatScreen(ChatScreenData::ofSupport(Config::EP_VI_DEF));
    EXPECT_TRUE(until("Video Identification") && until("Morvane"));
    answer(CallManager::MODE_AUDIO);
    EXPECT_TRUE(sees("By pressing the start button"));
    EXPECT_TRUE(ScreenTurn::isKeptUpright());
    server.tell("code early");
    server.tell("step 2");
    EXPECT_TRUE(untilTrue([] { return CallManager::getCallVO()->recognitionState == 2; }));
    CallManager::startRecognition();
    seconds(1);
    EXPECT_EQ(CallManager::getCallVO()->mode, CallManager::MODE_VIDEO);
    server.tell("code 4711");
    EXPECT_TRUE(until("4711"));
    EXPECT_FALSE(sees("early"));
    server.tell("hangup");
    EXPECT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::ChatScreen; }));
    EXPECT_FALSE(ScreenTurn::isKeptUpright());
}
