#include "screens/chatInput/IChatInput.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "data/LocalSoundFileData.h"
#include "gui/megaText/RichTextSmilesCodes.h"
#include "platform/TextField.h"
#include "screens/base/ScreenFactory.h"
#include "screens/chatInput/ChatInputAndroid.h"
#include "support/EmptyScreen.h"
#include "support/StageTest.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/softKeyboard/Keyboard.h"
#include "type/Screens.h"

#include <QInputMethodEvent>

namespace {
constexpr int keyboardHeight = 500;

class ChatInputTest : public StageTest {
protected:
    ChatInputTest()
    {
        for (const ScreenClass* panel : {&Screens::StickersScreen, &Screens::SmilesScreen})
            ScreenFactory::add(*panel, &ScreenFactory::makerOf<EmptyScreen>);
    }
    ~ChatInputTest() override
    {
        if (input)
            input->dispose();
        MobileGui::mte = nullptr;
    }

    void start(const QString& platform)
    {
        pose(platform);
        if (input)
            input->dispose();
        MobileGui::mte = nullptr;
        Keyboard::init();
        NativeExtensionController::init();
        const auto messages = make<Sprite>();
        messages->graphics().fillRect(0, 0, stage().width(), stage().height(), 0);
        stage().addChild(messages);
        input = IChatInput::ofThisPhone();
        stage().addChild(input);
        input->setBarWidth(int(stage().width()));
        input->setCallBack([this](const IChatInput::Message& message) {
            sent += message.voice ? message.voice->path : message.text;
            return accepts;
        });
        input->show();
        input->activate();
        frames(3);
    }

    void write(const QString& text)
    {
        tap("Type a message...");
        type(text);
    }
    void tapSend()
    {
        if (MobileGui::mte)
            tap("Send");
        else
            tap(stage().width() - Config::fingers(0.4), input->y() + Config::fingers(0.4));
        frames(5);
    }
    void tapChoice() { tap(Config::fingers(0.4), input->y() + Config::fingers(0.4)); }
    // What lies above the bar.
    int room()
    {
        frames();
        return int(input->y());
    }

    std::shared_ptr<IChatInput> input {};
    QStringList sent {};
    bool accepts = true;
};
}

TEST_F(ChatInputTest, aRefusedTextStays)
{
    for (const char* platform : {"android", "ios"}) {
        start(platform);
        accepts = false;
        write("  Good evening ");
        tapSend();
        EXPECT_EQ(input->value().trimmed(), "Good evening") << platform;
        accepts = true;
        tapSend();
        EXPECT_EQ(input->value(), "") << platform;
        tap(stage().width() - 20, input->y() + 20);
        EXPECT_EQ(std::exchange(sent, {}), (QStringList {"Good evening", "Good evening"})) << platform;
    }
}

TEST_F(ChatInputTest, aDesktopNeedsNoMouseToWrite)
{
    start("desktop");
    type("Good");
    pressKey("enter");
    type("evening");
    pressKey("ctrl+enter");
    stage().focus()->compose(QInputMethodEvent("Anna", {})); // as a Chinese keyboard holds a word back
    pressKey("ctrl+enter");
    EXPECT_EQ(sent, (QStringList {"Good\nevening", "Anna"}));
    EXPECT_EQ(input->value(), "");
}

TEST_F(ChatInputTest, aNarrowWindowShowsAllOfThePrompt)
{
    start("desktop");
    const double middle = centre("Type a message...").x();
    const int bar = int(4.5 * Config::FINGER_SIZE());
    input->setBarWidth(bar);
    frames();
    const double start = 1.75 * Config::fingers(0.85); // behind the buttons
    const double end = 2 * centre("Type a message...").x() - start;
    EXPECT_LT(end, bar - Config::fingers(0.85)) << "it lies below the send button";
    input->setBarWidth(int(stage().width()));
    frames();
    EXPECT_NEAR(centre("Type a message...").x(), middle, 1);
}

TEST_F(ChatInputTest, textsThatComeBackAtOnceAreAllKept)
{
    for (const char* platform : {"android", "ios"}) {
        start(platform);
        input->setValue("One");
        input->setValue(input->value() + " two");
        frames(5);
        EXPECT_EQ(input->value(), "One two") << platform;
    }
}

TEST_F(ChatInputTest, emojiAreCharactersOfTheText)
{
    start("android");
    const auto smile = std::make_shared<Smile>(Smile {.code = 0x1F600, .text = QString::fromUcs4(U"\U0001F600", 1)});
    ChatInputAndroid::S_SMILE_SELECTED.invoke(nullptr);
    write(QString::fromUtf8("A \u2014 "));
    stage().focus()->select(0, 4); // to copy it
    ChatInputAndroid::S_SMILE_SELECTED.invoke(smile);
    ChatInputAndroid::S_SMILE_SELECTED.invoke(smile);
    EXPECT_EQ(input->value(), QString::fromUtf8("A \u2014 \U0001F600\U0001F600"));
    ChatInputAndroid::S_SMILE_SELECTED.invoke(nullptr);
    tapSend();
    EXPECT_EQ(sent, QStringList(QString::fromUtf8("A \u2014 \U0001F600")));
}

TEST_F(ChatInputTest, aWordThatTheKeyboardHoldsBackIsPartOfTheMessage)
{
    for (const char* platform : {"android", "ios"}) {
        start(platform);
        tap("Type a message...");
        const auto field = stage().focus();
        ASSERT_TRUE(field);
        field->compose(QInputMethodEvent("Hello", {}));
        frames(3);
        EXPECT_FALSE(sees("Type a message...")) << platform;
        tapSend();
        EXPECT_EQ(std::exchange(sent, {}), QStringList("Hello")) << platform;
        EXPECT_TRUE(sees("Type a message...")) << platform;
        field->compose(QInputMethodEvent("Later", {}));
        EXPECT_EQ(input->value(), "Later") << platform;
    }
}

TEST_F(ChatInputTest, aPanelTakesTheKeyboardsPlace)
{
    start("android");
    const int whole = room();
    EXPECT_EQ(MobileGui::softKeyboardYPosition, whole) << "notices stand above the bar";
    tap("Type a message...");
    stage().setKeyboardHeight(keyboardHeight);
    seconds(0.5);
    EXPECT_EQ(room(), whole - keyboardHeight);
    EXPECT_TRUE(input->softKeyboardActivated());

    tapChoice();
    for (int i = 0; i < 30; ++i) {
        stage().setKeyboardHeight(i < 5 ? keyboardHeight : 0);
        EXPECT_EQ(room(), whole - keyboardHeight) << "in frame " << i;
    }
    EXPECT_FALSE(input->softKeyboardActivated());
    EXPECT_TRUE(input->mediaScreenActivated());

    drag({300, 600}, {300, 200});
    EXPECT_EQ(room(), whole - keyboardHeight) << "who scrolls the messages wants to go on writing";
    tap(300, 100);
    EXPECT_EQ(room(), whole);
    EXPECT_TRUE(input->mediaScreenActivated()) << "the tap has done its work";
    tap(300, 100);
    EXPECT_FALSE(input->mediaScreenActivated());
}

TEST_F(ChatInputTest, whoPressesBesideTheFieldGoesOnWriting)
{
    start("android");
    write("One");
    press(300, 300);
    EXPECT_TRUE(stage().focus());
    move(300, 600);
    release(300, 600);
    type(" two");
    EXPECT_EQ(input->value(), "One two");
    // A dialog has come up, and its field takes the focus.
    input->deactivate();
    press(300, 300);
    EXPECT_FALSE(stage().focus());
}

TEST_F(ChatInputTest, aDesktopsKeysDontWriteBelowAnAlert)
{
    start("desktop");
    write("One");
    input->deactivate();
    type("\n");
    EXPECT_EQ(input->value(), "One");
    input->activate();
    type(" two");
    EXPECT_EQ(input->value(), "One two");
    // Who was not writing does not begin to.
    tap(300, 100);
    stage().setFocus(nullptr);
    input->deactivate();
    input->activate();
    EXPECT_FALSE(stage().focus());
}

TEST_F(ChatInputTest, theBarGoesDownWithAKeyboardThatMakesWayForADialog)
{
    start("android");
    const int whole = room();
    tap("Type a message...");
    stage().setKeyboardHeight(keyboardHeight);
    seconds(0.5);
    input->deactivate();
    Keyboard::closeAtOnce();
    EXPECT_EQ(room(), whole);
    // That of the dialog's own field moves nothing below the dialog.
    const auto field = make<TextField>();
    field->setEditing({.editable = true});
    stage().addChild(field);
    stage().setFocus(field);
    seconds(0.5);
    EXPECT_EQ(room(), whole);
}

TEST_F(ChatInputTest, anIphonesTextOutlivesItsView)
{
    start("ios");
    write("Not yet sent");
    input->hide();
    EXPECT_EQ(input->value(), "Not yet sent");
    input->show();
    input->hide();
    frames(3);
    EXPECT_FALSE(input->isShown());
    input->show();
    frames(3);
    EXPECT_EQ(input->value(), "Not yet sent");
}

TEST_F(ChatInputTest, anIphoneTellsWhatItsUserSends)
{
    start("ios");
    const auto tell = [](const char* code, const char* level) {
        StatusEvent event {code, level};
        MobileGui::mte->onStatus().call(event);
        return true;
    };
    tell("inputViewSticker", "id_7id_8");
    tell("didRecordVoice", R"({"url":"a.wav"})");
    tell("inputViewSend", R"({"message":"  "})");
    tell("inputViewSend", "nonsense");
    EXPECT_TRUE(sent.isEmpty());
    tell("didRecordVoice", R"({"url":"a.wav","duration":3})");
    tell("inputViewSticker", "id_7");
    input->blockStickers();
    tell("inputViewSticker", "id_8");
    input->hide();
    tell("inputViewSend", R"({"message":"Sent when an alert came"})");
    ASSERT_EQ(sent.size(), 3);
    EXPECT_EQ(sent[0], "a.wav");
    EXPECT_TRUE(sent[1].contains(R"("7,1")"));
    EXPECT_EQ(sent[2], "Sent when an alert came");
}
