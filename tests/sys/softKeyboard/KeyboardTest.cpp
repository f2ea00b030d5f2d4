/*
 * Checks how Keyboard manages two keyboards as one: the app's own SoftKeyboard keypad for number
 * fields and the phone's keyboard for text. The stage plays the phone, and setKeyboardHeight()
 * stands for the height it reports. A test calls start() first, which poses as a platform, sets up
 * Keyboard and puts an Amount and a Message field on the stage. Listener writes down every step
 * together with the kind shown, while the tests read height(), kind() and step() between taps and
 * waits.
 */
#include "sys/softKeyboard/Keyboard.h"

#include "gui/input/Input.h"
#include "support/StageTest.h"

class KeyboardTest : public StageTest {
protected:
    using Kind = Keyboard::Kind;
    using Step = Keyboard::Step;
    static constexpr int phoneHeight = 500;

    class Listener : public Object {
    public:
        void onStep(Step step)
        {
            // Both tables are indexed by enum value, so they must keep the order of Step and Kind.
            // The empty entry is why a finished closing reads just "closed".
            constexpr const char* names[] = {"closed", "opening", "open", "closing"};
            constexpr const char* kinds[] = {"", " keypad", " phone"};
            steps += QLatin1String(names[int(step)]) + QLatin1String(kinds[int(Keyboard::kind())]);
        }
        // Hands over the steps and empties the list, so the next check sees only what came after
        // this one.
        QStringList take() { return std::exchange(steps, {}); }
        QStringList steps {};
    };

    void start(const QString& platform)
    {
        pose(platform);
        Keyboard::init();
        Keyboard::S_SOFTKEYBOARD.add(bind<&Listener::onStep>(listener.get()));
        amount = add("Amount", Input::MODE_DIGIT_DECIMAL, 0);
        message = add("Message", Input::MODE_INPUT, 300);
    }

    std::shared_ptr<Input> add(const QString& label, const char* mode, double y)
    {
        auto input = make<Input>();
        input->setParams(label, mode);
        input->view()->setY(y);
        stage().addChild(input->view());
        input->activate();
        return input;
    }

    // The height is what the phone reports after the tap: 0 when the app's keypad is expected,
    // since the phone then shows nothing.
    void tapAndWait(const QString& label, int heightOnPhone)
    {
        tap(label);
        stage().setKeyboardHeight(heightOnPhone);
        seconds(0.5);
    }

    const std::shared_ptr<Listener> listener = make<Listener>();
    std::shared_ptr<Input> amount {};
    std::shared_ptr<Input> message {};
};

TEST_F(KeyboardTest, numberAndTextFieldsShareTheScreen)
{
    for (const char* platform : {"android", "ios"}) {
        start(platform);
        tapAndWait("Amount", 0);
        EXPECT_EQ(listener->take(), (QStringList {"opening keypad", "open keypad"})) << platform;
        EXPECT_EQ(Keyboard::height(), SoftKeyboard::height()) << platform;

        tapAndWait("Message", phoneHeight);
        // Only the last step is checked, as closing the keypad adds steps of its own before it.
        EXPECT_EQ(listener->take().last(), "open phone") << platform;
        EXPECT_EQ(Keyboard::height(), phoneHeight) << platform;
        EXPECT_TRUE(sees("Amount")) << platform << ": its label is back";

        tapAndWait("Amount", 0);
        EXPECT_EQ(listener->take().last(), "open keypad") << platform;
        EXPECT_EQ(Keyboard::height(), SoftKeyboard::height()) << platform;

        // A drag may begin on a field.
        drag({50, 330}, {50, 130});
        seconds(0.5);
        EXPECT_EQ(Keyboard::kind(), Kind::Keypad) << platform;

        tapAndWait("Message", phoneHeight);
        EXPECT_EQ(SoftKeyboard::getInstance(), nullptr) << platform;
        EXPECT_EQ(Keyboard::height(), phoneHeight) << platform;

        // close() returns true as long as there is something to close, so the second call below
        // returns false.
        EXPECT_TRUE(Keyboard::close()) << platform;
        stage().setKeyboardHeight(0);
        seconds(0.5);
        EXPECT_FALSE(Keyboard::close()) << platform;
        EXPECT_EQ(Keyboard::height(), 0) << platform;
        // The next platform adds fields with the same labels, so these have to go first.
        amount->dispose();
        message->dispose();
        listener->take();
    }
}

TEST_F(KeyboardTest, itsUserMaySendItAway)
{
    for (const char* platform : {"android", "ios"}) {
        start(platform);
        tapAndWait("Message", phoneHeight);
        listener->take();
        // The phone reports 0 without any Keyboard::close(), as when the user dismisses the
        // keyboard. Keyboard must follow, and a new tap must bring it back.
        stage().setKeyboardHeight(0);
        seconds(0.5);
        EXPECT_EQ(listener->take(), (QStringList {"closing phone", "closed"})) << platform;
        EXPECT_EQ(Keyboard::height(), 0) << platform;
        EXPECT_TRUE(sees("Message")) << platform;
        tapAndWait("Message", phoneHeight);
        EXPECT_EQ(Keyboard::height(), phoneHeight) << platform;
        Keyboard::close();
        // Taps again while the closing is still under way, with a phone that shows nothing, and
        // then disposes of the field. The steps this causes are thrown away.
        tapAndWait("Message", 0);
        message->dispose();
        seconds(0.5);
        listener->take();
    }
}

TEST_F(KeyboardTest, nothingMovesUnderTheFinger)
{
    start("ios");
    tapAndWait("Message", phoneHeight);
    press(50, 1000);
    // The phone's keyboard is gone, but the height stays at 500 while the finger is down and drops
    // to 0 only after the release.
    stage().setKeyboardHeight(0);
    seconds(1);
    EXPECT_EQ(Keyboard::height(), phoneHeight);
    release(50, 1000);
    seconds(0.2);
    EXPECT_EQ(Keyboard::height(), 0);
}

TEST_F(KeyboardTest, anyTextFieldBringsIt)
{
    start("android");
    const auto field = make<TextField>();
    // A bare TextField with focus is enough. No Input takes part here.
    field->setEditing({.editable = true, .selectable = true});
    stage().addChild(field);
    stage().setFocus(field);
    stage().setKeyboardHeight(phoneHeight);
    frames(2);
    EXPECT_EQ(Keyboard::kind(), Kind::Phone);
    // What opens above has the whole screen at once.
    Keyboard::closeAtOnce();
    // The height is given up at once although the phone still reports 500. The step stays Closing
    // until the phone reports 0, and phoneHeight() remembers the 500 even then.
    EXPECT_EQ(Keyboard::height(), 0);
    frames(2);
    EXPECT_EQ(Keyboard::height(), 0);
    EXPECT_EQ(Keyboard::step(), Step::Closing);
    EXPECT_EQ(stage().focus(), nullptr);
    stage().setKeyboardHeight(0);
    seconds(0.5);
    EXPECT_EQ(Keyboard::step(), Step::Closed);
    EXPECT_EQ(Keyboard::phoneHeight(), phoneHeight);
}

TEST_F(KeyboardTest, anIPhonesHeightIsKnownFromTheSecondTimeOn)
{
    start("ios");
    tap("Message");
    // Nothing is known yet, so the height stays 0 until the phone reports one.
    EXPECT_EQ(Keyboard::height(), 0);
    stage().setKeyboardHeight(phoneHeight);
    frames(1);
    Keyboard::close();
    stage().setKeyboardHeight(0);
    frames(5);
    tap("Message");
    EXPECT_EQ(Keyboard::step(), Step::Opening);
    // The phone still reports 0 here. The 500 is remembered from the first time, so the layout can
    // move at once.
    EXPECT_EQ(Keyboard::height(), phoneHeight);
    stage().setOrientation("rotatedLeft");
    frames(1);
    // A height learned in one orientation is not used in another. Turning back makes it valid
    // again.
    EXPECT_EQ(Keyboard::height(), 0);
    stage().setOrientation("default");
    frames(1);
    EXPECT_EQ(Keyboard::height(), phoneHeight);
}
