/*
 * Plays calls in the whole app: how they cover what is open, what comes back after them, and
 * whether the buttons fit into a low window. The local server rings and hangs up by commands,
 * while the tests accept, reject or place calls through CallManager. Calls arrive some time after
 * the command, so each test waits for the words of the incoming call before it goes on. The layout
 * checks walk the tree of the current screen and compare boxes in stage coordinates.
 */
#include "Config.h"
#include "MobileGui.h"
#include "data/screenAction/customActions/AddInvoiceAction.h"
#include "gui/button/BitmapButton.h"
#include "platform/ScreenTurn.h"
#include "screens/base/ScreenManager.h"
#include "screens/call/OwnCameraBox.h"
#include "support/AppTest.h"
#include "sys/callManager/CallManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/promocodes/ReferralProgram.h"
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
        // Lets the call's screen come to rest before the answer, and the next screen after it.
        seconds(1);
        CallManager::accept(mode);
        seconds(1);
    }

    // Of the visible buttons, and of what the own camera sees.
    static void collect(const Node& node, std::vector<QRectF>& boxes)
    {
        if (const auto* button = dynamic_cast<const BitmapButton*>(&node); button && button->visible())
            boxes.push_back(button->stageMatrix().map(QRectF(0, 0, button->width(), button->height())));
        if (const auto* camera = dynamic_cast<const OwnCameraBox*>(&node); camera && camera->visible())
            boxes.push_back(camera->stageMatrix().map(camera->contentBox()));
        // Visibility is asked of the button and the camera box themselves, not of the sprites
        // around them.
        if (const auto* sprite = dynamic_cast<const Sprite*>(&node))
            for (const auto& child : sprite->children())
                collect(*child, boxes);
    }

    // However low the window is made.
    void expectRoomFor(int buttons, const QStringList& words)
    {
        seconds(2); // some buttons come late
        for (const QSize size : {QSize(1000, 300), QSize(400, 300), QSize(1000, 260)}) {
            stage().resize(size);
            seconds(0.2);
            for (const QString& text : words)
                EXPECT_TRUE(sees(text)) << text.toStdString() << " at " << size.height();
            std::vector<QRectF> boxes;
            collect(*MobileGui::centerScreen->currentScreen()->view(), boxes);
            EXPECT_EQ(int(boxes.size()), buttons);
            for (auto box = boxes.begin(); box != boxes.end(); ++box) {
                EXPECT_TRUE(QRectF({}, QSizeF(size)).contains(*box)) << size.height();
                // Each box is compared only with those before it, so each pair is tested once: 7
                // boxes make 21 pairs.
                EXPECT_TRUE(
                    std::none_of(boxes.begin(), box, [&](const QRectF& other) { return other.intersects(*box); }))
                    << size.width() << " x " << size.height();
            }
        }
    }
};
}

TEST_F(CallScreensTest, aCallLiesOverWhateverIsOpen)
{
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::SelectAdresseeScreen);
    seconds(1);
    // Shows that something really lies over the main layer, where the call is going to appear. The
    // call has to clear it away.
    EXPECT_TRUE(MobileGui::isMainLayerCovered());
    server.tell("call u2000 video");
    EXPECT_TRUE(until("Incoming Call..."));
    seconds(1);
    EXPECT_FALSE(MobileGui::isMainLayerCovered()) << "it can't be answered";

    answer(CallManager::MODE_VIDEO);
    EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::TalkScreen);
    // The back key must not leave a call that is going on.
    pressKey("back");
    seconds(1);
    EXPECT_EQ(MobileGui::mainScreenClass(), &Screens::TalkScreen);
    // The middle of a button in the upper right corner: a double margin and half a finger from
    // either edge.
    const double nearEdge = Config::DOUBLE_MARGIN() + Config::FINGER_SIZE() / 2.0;
    tap(stage().width() - nearEdge, nearEdge + Config::APPLE_TOP_OFFSET());
    EXPECT_TRUE(until("Slideshow"));
    server.tell("hangup");
    EXPECT_TRUE(until("Help")) << "the chats";
    EXPECT_FALSE(sees("Slideshow")) << "of a camera that is off";
}

TEST_F(CallScreensTest, aLowWindowSaysWhoCallsAndHasRoomForEachButton)
{
    server.tell("call u2000 video");
    EXPECT_TRUE(until("Incoming Call..."));
    expectRoomFor(3, {"Partner", "Incoming Call..."});
    // Ends this call first, so that the support chat opens with no call in its way.
    CallManager::reject();
    seconds(1);
    MobileGui::showChatScreen(ChatScreenData::ofSupport(Config::EP_VI_DEF));
    EXPECT_TRUE(until("Morvane"));
    seconds(1);
    expectRoomFor(2, {"Morvane", "Video Identification"});
    answer(CallManager::MODE_AUDIO);
    expectRoomFor(4, {"By pressing the start button"});
}

// Has no constructor of its own, because its user signs in with another number than the one
// CallScreensTest uses.
class NewcomersCallTest : public AppTest {};

TEST_F(NewcomersCallTest, thePromptForAnInvitationWaitsForItsEnd)
{
    start();
    signIn("795550201"); // who has no account
    server.tell("call u2000");
    EXPECT_TRUE(until("Incoming Call..."));
    ReferralProgram::promptEnterCode();
    // Sent by hand while the phone rings, so that the call is what holds the prompt back.
    PayAPIManager::S_SWISS_API_CHECKED.invoke();
    seconds(3);
    EXPECT_FALSE(sees("Please input invite code"));
    CallManager::reject();
    EXPECT_TRUE(until("Please input invite code"));
}

TEST_F(CallScreensTest, theOwnPictureCoversNoButtonOfALowWindow)
{
    server.tell("online u2001 on");
    server.tell("call u2001 video");
    EXPECT_TRUE(until("Incoming Call..."));
    answer(CallManager::MODE_VIDEO);
    // The box of the own picture is counted along with the buttons, so the camera has to be there
    // before the check.
    EXPECT_TRUE(untilTrue([] { return CallManager::camera() != nullptr; }));
    expectRoomFor(7, {});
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
    // A second call while one is ringing brings only the notice, and the first call stays.
    CallManager::place({.userUID = "u2000"});
    EXPECT_TRUE(until("You already have active call"));
    tap("Ok");
    server.tell("hangup");
    // The text was never sent. It has to be back in the field once the call's screen has gone.
    EXPECT_TRUE(until("Half a sentence"));
}

TEST_F(CallScreensTest, anInvoiceWaitsForTheEndOfTheCall)
{
    EXPECT_TRUE(until("Partner"));
    tap("Partner");
    EXPECT_TRUE(until("Type a message..."));
    // Fills in an invoice and lets a call interrupt it, which must hide the form. A failed ASSERT
    // leaves only this lambda, and the test goes on after it.
    const auto compose = [this] {
        make<AddInvoiceAction>()->execute();
        ASSERT_TRUE(until("EUR"));
        seconds(1);
        tap("Amount");
        type("7.25");
        tap("Add your description...");
        seconds(2);
        type("Lunch");
        server.tell("call u2006");
        ASSERT_TRUE(until("Incoming Call..."));
        EXPECT_FALSE(sees("7.25") || sees("Lunch"));
    };
    compose();
    server.tell("hangup");
    EXPECT_TRUE(until("7.25") && sees("Partner") && sees("Lunch"));
    EXPECT_TRUE(until("TODAY")) << "the chat below is as it was";
    // Opens the choice of currencies, so the next call interrupts a list that lies over the form.
    // Both must return, and the choice must still reach the form with its 7.25.
    tap("EUR");
    ASSERT_TRUE(until("CHF"));
    server.tell("call u2006");
    ASSERT_TRUE(until("Incoming Call..."));
    server.tell("hangup");
    ASSERT_TRUE(until("CHF"));
    seconds(1);
    tap("CHF");
    EXPECT_TRUE(until("7.25") && sees("CHF"));
    DialogManager::closeDialog();

    // It was for the partner alone.
    compose();
    // The chat is left while the call still covers it, so the invoice must not come back over
    // another screen.
    MobileGui::changeMainScreen(Screens::RootScreen);
    server.tell("hangup");
    EXPECT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::RootScreen; }));
    seconds(1);
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
}

TEST_F(CallScreensTest, theStaffIdentifyWhoHasAskedForIt)
{
    EXPECT_TRUE(until("Anna Keller"));
    // Must bring nothing, as the user hasn't asked yet. The ordinary call behind it shows that the
    // app has gone past this one.
    server.tell("identify 133");
    server.tell("call u2000"); // comes after it
    EXPECT_TRUE(until("Incoming Call...")) << "the staff ring a user who has not asked";
    CallManager::reject();
    seconds(1);

    // Opening this chat counts as asking, so from here the identification may begin.
    MobileGui::showChatScreen(ChatScreenData::ofSupport(Config::EP_VI_DEF));
    EXPECT_TRUE(until("Video Identification") && until("Morvane"));
    answer(CallManager::MODE_AUDIO);
    EXPECT_TRUE(sees("By pressing the start button"));
    EXPECT_TRUE(ScreenTurn::isKeptUpright());
    // Comes before the step that allows the recognition, so it must not appear later beside the
    // valid one.
    server.tell("code early");
    server.tell("step 2");
    EXPECT_TRUE(untilTrue([] { return CallManager::getCallVO()->recognitionState == 2; }));
    CallManager::startRecognition();
    seconds(1);
    // The call was answered with sound only, and starting the recognition has turned it into a
    // video call.
    EXPECT_EQ(CallManager::getCallVO()->mode, CallManager::MODE_VIDEO);
    server.tell("code 4711");
    EXPECT_TRUE(until("4711"));
    EXPECT_FALSE(sees("early"));
    server.tell("hangup");
    EXPECT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::ChatScreen; }));
    // The screen may turn again once the call is over; otherwise the whole app would stay upright.
    EXPECT_FALSE(ScreenTurn::isKeptUpright());
}
