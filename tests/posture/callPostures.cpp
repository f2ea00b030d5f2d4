#include "Posture.h"

#include "Config.h"
#include "MobileGui.h"
#include "sys/callManager/CallManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "type/Screens.h"
#include "vo/CallVO.h"
#include "vo/ChatVO.h"

namespace {
constexpr bool onDesktop = true; // phones ring and talk in views of their own

void untilScreen(Phone& phone, const ScreenClass& screen)
{
    EXPECT_TRUE(phone.untilTrue([&screen] { return MobileGui::mainScreenClass() == &screen; }));
}

// Of the camera, beside the own one: the ground is darker.
void untilPicture(Phone& phone)
{
    EXPECT_TRUE(phone.untilTrue([&stage = phone.stage()] {
        return qGray(stage.image().pixel(int(0.25 * stage.width()), int(0.3 * stage.height()))) > 80;
    }));
}

// The phone asks for camera and microphone, once.
void allow(Phone& phone)
{
    for (phone.rest(); phone.sees("Allow"); phone.rest())
        phone.tap("Allow");
}

// --- Identification ---

// The staff call who has opened their chat; once it is there, they may call again.
void ring(Phone& phone)
{
    const auto chats = ChatManager::allChats();
    if (std::any_of(chats.begin(), chats.end(), [](const auto& chat) { return chat->pid() == Config::EP_VI_DEF; }))
        phone.tell("identify 133");
    else
        MobileGui::showChatScreen(ChatScreenData::ofSupport(Config::EP_VI_DEF));
    EXPECT_TRUE(phone.until("Morvane"));
}

void agree(Phone& phone)
{
    ring(phone);
    phone.rest();
    CallManager::accept(CallManager::MODE_AUDIO);
    allow(phone);
    phone.tell("step 1"); // and no further meanwhile
}

// Once the help has gone.
void identify(Phone& phone)
{
    agree(phone);
    CallManager::startRecognition();
    untilScreen(phone, Screens::VideoRecognitionScreen);
    phone.seconds(7);
    untilPicture(phone);
}

// The controls go when nobody touches the screen.
void touch(Phone& phone)
{
    identify(phone);
    phone.tap(phone.stage().width() / 2, phone.stage().height() / 2);
}

void askForHelp(Phone& phone)
{
    touch(phone);
    phone.seconds(0.5);
    const double corner = Config::FINGER_SIZE() / 2.0;
    phone.tap(phone.stage().width() - corner, phone.stage().height() - Config::APPLE_BOTTOM_OFFSET() - corner);
}

void readCode(Phone& phone)
{
    identify(phone);
    phone.tell("code 4711");
    EXPECT_TRUE(phone.until("4711"));
}

// --- Talks ---

void beCalled(Phone& phone)
{
    phone.tell("online u2001 on"); // or she hears nothing
    phone.tell("call u2001 video");
    untilScreen(phone, Screens::CallScreen);
}

void talk(Phone& phone)
{
    beCalled(phone);
    phone.rest();
    CallManager::accept(CallManager::MODE_AUDIO);
    untilScreen(phone, Screens::TalkScreen);
    phone.seconds(3); // the buttons come late
}

void untilShown(Phone& phone, const char* mode)
{
    EXPECT_TRUE(phone.untilTrue([mode] { return CallManager::getCallVO()->broadcastMode == mode; }));
}

// The other side shows what it gets.
void show(Phone& phone)
{
    talk(phone);
    CallManager::changeLocalCallMode();
    untilShown(phone, CallManager::MODE_VIDEO);
    phone.rest(); // the face has gone
    untilPicture(phone);
}

void showOnly(Phone& phone)
{
    show(phone);
    phone.tell("video off");
    untilShown(phone, CallManager::MODE_AUDIO);
}

void chooseQuality(Phone& phone)
{
    showOnly(phone);
    phone.rest();
    DialogManager::showVideoSettings();
}

const Posture rows[] = {
    {"identificationRings", &ring},
    {"agreement", &agree},
    {"identification", &touch},
    {"identificationHelp", &askForHelp},
    {"identificationCode", &readCode, {{"does not reach it", "the code lies above all others"}}},

    {"incomingCall", &beCalled,
        {{"does not come to rest", "its button beckons"}, {"the picture differs", "its button beckons"}}, onDesktop},
    {"talk", &talk, {}, onDesktop},
    {"talkWithVideo", &show, {}, onDesktop},
    {"talkShown", &showOnly, {}, onDesktop},
    {"videoSettings", &chooseQuality, {}, onDesktop},
};
}

INSTANTIATE_TEST_SUITE_P(call, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
