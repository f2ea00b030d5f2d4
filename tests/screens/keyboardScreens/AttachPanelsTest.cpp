#include "support/EngineTest.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/ScreenTurn.h"
#include "screens/base/ScreenManager.h"
#include "screens/chatInput/IChatInput.h"
#include "screens/keyboardScreens/attachScreen/AttachScreen.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/ws/WS.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/screen/AttachScreenData.h"

namespace {
// Its recorder leaves a file as soon as it is stopped.
class RecordingPhone : public NativeBridge {
public:
    NativeValue call(const QString& name, const NativeArguments&) override
    {
        if (name == "startSoundRecord" || name == "stopSoundRecord")
            calls += name.left(name.indexOf("Sound"));
        if (name == "stopSoundRecord" && hasRoom)
            Files::write(Device::cacheFolder() + "/recorded.mp4", "sound");
        if (name == "getSoundPerm") {
            StatusEvent event {"soundPermissionResult", mayRecord ? "true" : "saveError"};
            onStatus(event);
        }
        return {};
    }
    static inline QStringList calls {};
    static inline bool mayRecord = true;
    static inline bool hasRoom = true; // on its disk
};

int dialogs = 0;
void onDialog() { ++dialogs; }

class AttachPanelsTest : public EngineTest {
protected:
    ~AttachPanelsTest() override
    {
        keyboard->dispose();
        MobileGui::androidExtension = nullptr;
        RecordingPhone::mayRecord = RecordingPhone::hasRoom = true;
    }

    void takeRecordingPhone()
    {
        NativeBridge::provide(MorvaneExtensionAndroid::EXTENSION_ID, [] { return make<RecordingPhone>(); });
        NativeExtensionController::init();
    }

    void show(const ScreenClass& panel, const std::shared_ptr<ScreenData>& data = nullptr)
    {
        stage().addChild(keyboard->view());
        keyboard->view()->setY(top);
        keyboard->setSize(int(stage().width()), height);
        keyboard->show(&panel, data);
        seconds(1.5);
    }
    QString buttons()
    {
        QStringList seen;
        for (const char* label : {"Camera", "Photo Gallery", "Puzzle", "Send Money", "Send Invoice", "Send gift"})
            if (sees(label))
                seen += QString(label).split(' ').last();
        return seen.join(' ');
    }
    // Seconds on the button, then in the panel's corner.
    void record(double held, double beside = 0)
    {
        press(stage().width() / 2, top + height / 2);
        seconds(held);
        if (beside > 0) {
            move(5, top + 5);
            seconds(beside);
        }
        beside > 0 ? release(5, top + 5) : release(stage().width() / 2, top + height / 2);
    }
    QString recorder() { return std::exchange(RecordingPhone::calls, {}).join(' '); }

    const int height = 400;
    const int top = int(stage().height()) - height;
    std::shared_ptr<ScreenManager> keyboard = make<ScreenManager>("MediaKeyboard");
};
}

TEST_F(AttachPanelsTest, whatCanBeAttachedDependsOnTheChat)
{
    signIn();
    show(Screens::AttachScreen);
    EXPECT_EQ(buttons(), "Camera Gallery Money Invoice gift") << "without a chat there is nobody to buy a puzzle";
    open();
    const auto data = make<AttachScreenData>();
    data->showPayButtons = false;
    show(Screens::AttachScreen, data);
    EXPECT_EQ(buttons(), "Camera Gallery Puzzle");
    std::dynamic_pointer_cast<AttachScreen>(keyboard->currentScreen())->initButtons(true);
    seconds(1);
    EXPECT_EQ(buttons(), "Camera Gallery Puzzle Money Invoice gift");
    loadList();
    for (const auto& chat : ChatManager::allChats())
        if (chat->type() == "group") {
            ChatManager::openChatByVO(chat);
            break;
        }
    show(Screens::AttachScreen, data);
    EXPECT_EQ(buttons(), "Camera Gallery");
}

TEST_F(AttachPanelsTest, aPanelThatWasOpenedBeforeItsChatLearnsOfIt)
{
    signIn();
    const auto input = IChatInput::ofThisPhone();
    stage().addChild(input);
    input->setBarWidth(int(stage().width()));
    input->initButtons(false);
    input->show();
    input->activate();
    frames(3);
    tap(Config::fingers(1.2), input->y() + Config::fingers(0.4));
    seconds(1.5);
    EXPECT_EQ(buttons(), "Camera Gallery");
    open();
    input->initButtons(false);
    seconds(1);
    EXPECT_EQ(buttons(), "Camera Gallery Puzzle");
    input->dispose();
}

TEST_F(AttachPanelsTest, thePanelWorksAgainOnceTheServerIsBack)
{
    signIn();
    open();
    server.tell("away 1");
    ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
    show(Screens::AttachScreen);
    keyboard->activate();
    seconds(60);
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }, 30));
    seconds(1);
    DialogManager::S_SHOW.add(&onDialog);
    tap("Send Invoice");
    seconds(1);
    EXPECT_EQ(dialogs, 1);
}

TEST_F(AttachPanelsTest, aVoiceMessageIsHeldAndLetGoOnTheButton)
{
    signIn();
    const auto chat = open();
    takeRecordingPhone();
    show(Screens::AttachVoiceScreen);
    EXPECT_TRUE(sees("Hold to record"));
    record(1.5, 1);
    seconds(2);
    EXPECT_EQ(callsOf("files.addDoc"), 0) << "thrown away";
    EXPECT_EQ(recorder(), "start stop");
    press(stage().width() / 2, top + height / 2);
    seconds(2);
    takeFingers();
    seconds(2);
    EXPECT_EQ(callsOf("files.addDoc"), 0) << "nobody has let go of it";
    EXPECT_EQ(recorder(), "start stop");

    record(5.4);
    record(0.5);
    EXPECT_EQ(recorder(), "start stop") << "the record is still being sent";
    seconds(1);
    EXPECT_TRUE(untilTrue([&] { return textsAtServer(chat->uid(), 1)[0].contains("\"duration\":6"); }));

    record(62);
    EXPECT_EQ(recorder(), "start stop");
    keyboard->show(&Screens::AttachCameraScreen);
    seconds(2);
    EXPECT_TRUE(untilTrue([&] { return callsOf("files.addDoc") == 2; })) << "the panel was left before it went out";

    show(Screens::AttachVoiceScreen);
    press(stage().width() / 2, top + height / 2);
    seconds(1);
    keyboard->deactivate();
    EXPECT_EQ(recorder(), "start stop");
}

TEST_F(AttachPanelsTest, aVoiceThatWasThrownAwayDoesNotGoInPlaceOfTheNext)
{
    signIn();
    open();
    takeRecordingPhone();
    show(Screens::AttachVoiceScreen);
    record(1.5, 1);
    RecordingPhone::hasRoom = false;
    record(1.5);
    seconds(3);
    EXPECT_EQ(recorder(), "start stop start stop");
    EXPECT_EQ(callsOf("files.addDoc"), 0);
}

TEST_F(AttachPanelsTest, whoHasRefusedTheMicrophoneReadsWhatToDo)
{
    pose("android", 0, {int(stage().width()), int(stage().height())});
    signIn();
    open();
    takeRecordingPhone();
    RecordingPhone::mayRecord = false;
    show(Screens::AttachVoiceScreen);
    const QString refused = "The app has no access to the microphone.";
    EXPECT_TRUE(sees(refused));
    EXPECT_FALSE(sees("Hold to record"));
    record(1);
    EXPECT_EQ(recorder(), "");

    // He allows it in the phone's settings.
    Application::onDeactivate().call();
    RecordingPhone::mayRecord = true;
    Application::onActivate().call();
    frames(3);
    EXPECT_TRUE(sees("Hold to record"));
    EXPECT_FALSE(sees(refused));
    record(1);
    EXPECT_EQ(recorder(), "start stop");
}

TEST_F(AttachPanelsTest, whoTurnsThePhoneWhileHeSpeaksGoesOn)
{
    signIn();
    open();
    takeRecordingPhone();
    show(Screens::AttachVoiceScreen);
    EXPECT_FALSE(ScreenTurn::isKeptUpright());
    press(stage().width() / 2, top + height / 2);
    EXPECT_TRUE(ScreenTurn::isKeptUpright());
    release(stage().width() / 2, top + height / 2);
    EXPECT_FALSE(ScreenTurn::isKeptUpright());
}
