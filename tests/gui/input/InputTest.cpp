/*
 * Drives text inputs by taps, typing and drags and checks their value, their label and the order
 * of their signals. A Log turns the signals of an input and of the keyboard into words, and a test
 * compares the words gathered since its last take(). Two kinds of keyboard are involved: the
 * phone's own for text modes, and the SoftKeyboard keypad for digits and phone numbers. Both open
 * and close over several frames, so the tests let frames or seconds pass before they look.
 */
#include "gui/input/Input.h"

#include "Config.h"
#include "gui/input/InputWithPrompt.h"
#include "support/StageTest.h"
#include "sys/pool/Pool.h"

#include <QInputMethodEvent>

class InputTest : public StageTest {
protected:
    class Log : public Object {
    public:
        void onChanged() { said += "changed"; }
        void onFocusIn() { said += "in"; }
        void onFocusOut() { said += "out"; }
        void onTapped() { said += "tapped"; }
        void onInfoBox() { said += "box"; }
        void onKeyboard(Keyboard::Step step)
        {
            // The steps between Opening and Closed are left out, so one opening and one closing
            // give one word each.
            if (step == Keyboard::Step::Opening || step == Keyboard::Step::Closed)
                said += step == Keyboard::Step::Closed ? "no keyboard" : "keyboard";
        }
        // Empties the log as it reads it, so the next expectation sees only what came afterwards.
        QStringList take() { return std::exchange(said, {}); }
        QStringList said {};
    };

    void SetUp() override
    {
        Keyboard::init();
        Keyboard::S_SOFTKEYBOARD.add(bind<&Log::onKeyboard>(log.get()));
    }

    void TearDown() override
    {
        // The keypad is reached through static calls and would outlast the fixture; the frames let
        // its closing run to the end.
        SoftKeyboard::closeKeyboard();
        frames(15);
    }

    template <class T = Input> std::shared_ptr<T> add(const QString& label, const QString& mode, double y = 0)
    {
        auto input = make<T>();
        input->setParams(label, mode);
        input->view()->setY(y);
        stage().addChild(input->view());
        input->S_CHANGED.add(bind<&Log::onChanged>(log.get()));
        input->S_FOCUS_IN.add(bind<&Log::onFocusIn>(log.get()));
        input->S_FOCUS_OUT.add(bind<&Log::onFocusOut>(log.get()));
        input->S_TAPPED.add(bind<&Log::onTapped>(log.get()));
        input->S_INFOBOX_TAPPED.add(bind<&Log::onInfoBox>(log.get()));
        input->activate();
        return input;
    }

    // Waits until the keypad has slid in, as taps made earlier would not count, and drops the
    // words of the opening. The assertion ends only this helper, not the test that calls it.
    void openKeypad(const QString& label)
    {
        tap(label);
        seconds(0.3);
        ASSERT_TRUE(SoftKeyboard::getInstance() && SoftKeyboard::getInstance()->isShowed());
        log->take();
    }

    static bool isKeypadOpen() { return SoftKeyboard::getInstance() != nullptr; }
    void tapBeside() { tap(stage().width() - 5, stage().height() / 2); }

    const std::shared_ptr<Log> log = make<Log>();
};

TEST_F(InputTest, labelMakesRoomForTheText)
{
    const auto name = add("First name", Input::MODE_INPUT);
    EXPECT_EQ(name->value(), "");
    tap("First name");
    EXPECT_FALSE(sees("First name"));
    type("Ann");
    tapBeside();
    EXPECT_EQ(name->value(), "Ann");
    // One "changed" for each typed letter, between gaining and losing the focus.
    EXPECT_EQ(log->take(), (QStringList {"in", "changed", "changed", "changed", "out"}));

    // Nothing and a single space count as empty when the field is left, so the label returns. Two
    // spaces count as text and keep it away.
    for (const auto& [left, isEmpty] : {std::pair {"", true}, {" ", true}, {"  ", false}}) {
        name->setValue(left);
        name->forceFocusOut();
        EXPECT_EQ(sees("First name"), isEmpty) << '"' << left << '"';
    }
    // Clearing the value alone does not bring the label back; here the new label text does.
    name->setValue({});
    EXPECT_FALSE(sees("First name"));
    name->updateLabelVulue("Vorname");
    EXPECT_TRUE(sees("Vorname"));
}

TEST_F(InputTest, aNewLabelWaitsUntilTheFieldIsLeft)
{
    const auto name = add("First name", Input::MODE_INPUT);
    tap("First name");
    log->take();
    // While the field has the focus, the new label is only remembered, and no "changed" is told
    // for it.
    name->updateLabelVulue("Vorname");
    EXPECT_FALSE(sees("Vorname"));
    EXPECT_EQ(log->take(), QStringList());
    tapBeside();
    EXPECT_TRUE(sees("Vorname"));
}

TEST_F(InputTest, theWholeBoxTakesTheFinger)
{
    for (const char* mode : {Input::MODE_INPUT, Input::MODE_DIGIT}) {
        const auto input = add("Amount", mode);
        input->setWidth(200);
        // Three units inside the upper and the lower edge, well away from the text itself.
        for (const int y : {3, Input::inputHeight() - 3}) {
            tap(100, y);
            // value(0) gives an empty string when nothing was logged, so a missed tap fails the
            // check instead of reading past the end.
            EXPECT_EQ(log->take().value(0), "in") << mode << ' ' << y;
            seconds(0.5);
            tapBeside();
            seconds(0.5);
            log->take();
        }
        input->dispose();
    }
}

TEST_F(InputTest, valueHoldsOnlyWhatWasTyped)
{
    const auto name = add("First name", Input::MODE_INPUT);
    tap("First name");
    type("An");
    // The label returns although the field keeps the focus. It must not become part of the value:
    // typing goes on with "Bob" alone.
    name->resetValue();
    EXPECT_TRUE(sees("First name"));
    type("Bob");
    EXPECT_EQ(name->value(), "Bob");
}

TEST_F(InputTest, passwordIsMaskedAndItsLabelIsNot)
{
    const auto password = add("Password", Input::MODE_PASSWORD);
    EXPECT_TRUE(sees("Password"));
    tap("Password");
    type("ab");
    EXPECT_FALSE(sees("ab"));
    password->setValue("cde");
    EXPECT_FALSE(sees("cde"));
    EXPECT_EQ(password->value(), "cde");
    password->setMode(Input::MODE_INPUT);
    EXPECT_TRUE(sees("cde"));
}

TEST_F(InputTest, inactiveInputTakesNothing)
{
    const auto name = add("First name", Input::MODE_INPUT);
    tap("First name");
    // Takes the focus as well, so the first "x" goes nowhere; the tap that follows is ignored, and
    // so is the second "x".
    name->deactivate();
    frames(2);
    type("x");
    tap("First name");
    type("x");
    EXPECT_EQ(name->value(), "");
    name->activate();
    type("x");
    EXPECT_EQ(name->value(), "") << "the focus went with the activity";
}

TEST_F(InputTest, phoneKeyboardComesAndGoes)
{
    pose("android");
    const auto name = add("First name", Input::MODE_INPUT);
    const auto surname = add("Surname", Input::MODE_INPUT, 300);
    tap("First name");
    frames();
    // The field has the focus before the keyboard starts to open.
    EXPECT_EQ(log->take(), (QStringList {"in", "keyboard"}));
    // It stays while the user goes on to the next field.
    tap("Surname");
    frames(15);
    EXPECT_EQ(log->take(), (QStringList {"out", "in"}));
    EXPECT_TRUE(Keyboard::isOpen());
    tapBeside();
    EXPECT_EQ(log->take(), QStringList {"out"});
    frames(15);
    // The end of the keyboard brings a second "out" after the one told by the tap, and only then
    // "no keyboard".
    EXPECT_EQ(log->take(), (QStringList {"out", "no keyboard"}));
    EXPECT_FALSE(Keyboard::isOpen());
}

TEST_F(InputTest, keyboardGoesWithItsInput)
{
    pose("ios");
    const auto name = add("First name", Input::MODE_INPUT);
    tap("First name");
    frames();
    log->take();
    name->dispose();
    // Disposing twice must do no harm: the keyboard is told to be gone just once.
    name->dispose();
    frames(3);
    EXPECT_EQ(log->take(), QStringList {"no keyboard"});
    EXPECT_EQ(stage().focus(), nullptr);
}

TEST_F(InputTest, keypadWritesAndATapBesideClosesIt)
{
    const auto amount = add("Amount", Input::MODE_DIGIT_DECIMAL);
    openKeypad("Amount");
    tap("7");
    tap("8");
    EXPECT_EQ(log->take(), (QStringList {"changed", "changed"}));
    EXPECT_EQ(amount->value(), "78");
    drag({50, 400}, {50, 200});
    frames(20);
    EXPECT_TRUE(isKeypadOpen()) << "a drag is no tap";
    tapBeside();
    // The tap only starts the closing. The input keeps quiet until the keypad is gone, and here
    // "no keyboard" comes before "out".
    EXPECT_TRUE(log->take().isEmpty());
    frames(20);
    EXPECT_FALSE(isKeypadOpen());
    EXPECT_EQ(log->take(), (QStringList {"no keyboard", "out"}));

    openKeypad("78");
    tap("DONE");
    frames(20);
    EXPECT_FALSE(isKeypadOpen());
}

TEST_F(InputTest, theLabelComesBackUnderADialog)
{
    const auto code = add("Code", Input::MODE_DIGIT);
    // The label must return both when the keypad is already closing and when deactivation alone
    // ends the input.
    for (const bool tapsBeside : {true, false}) {
        openKeypad("Code");
        EXPECT_FALSE(sees("Code"));
        if (tapsBeside)
            tapBeside();
        code->deactivate();
        frames(20);
        EXPECT_TRUE(sees("Code")) << tapsBeside;
        code->activate();
    }
}

TEST_F(InputTest, heldBackspaceIsNoTapBeside)
{
    const auto code = add("Code", Input::MODE_DIGIT);
    code->setValue("123456");
    openKeypad("123456");
    // A sixth of the width is the middle of the first of three columns, and seven eighths of the
    // content height the middle of the last of four rows.
    const double x = stage().width() / 6;
    const double y = stage().height() - SoftKeyboard::height() + SoftKeyboard::contentHeight() * 7 / 8;
    press(x, y);
    seconds(1.3);
    release(x, y);
    frames(20);
    EXPECT_TRUE(isKeypadOpen());
    // Held for 1.3 seconds, the key has to repeat: at least three of the six digits are gone.
    EXPECT_LT(code->value().size(), 4);
    tapBeside();
    frames(20);
    EXPECT_FALSE(isKeypadOpen());
}

TEST_F(InputTest, keypadServesOneInputAtATime)
{
    const auto first = add("First", Input::MODE_DIGIT_DECIMAL);
    // With 3 as the limit, the "5" typed below marks the first input as incorrect and must leave
    // the second alone.
    first->setMaxValue(3);
    const auto second = add("Second", Input::MODE_DIGIT_DECIMAL, 200);
    tap("First");
    frames(3);
    // While the keypad slides in, the focus stays.
    tap("Second");
    EXPECT_TRUE(first->getTextField()->hasFocus());
    seconds(0.3);
    tap("5");
    EXPECT_EQ(first->value(), "5");
    EXPECT_EQ(second->value(), "");
    EXPECT_TRUE(first->getIncorrect() && !second->getIncorrect());

    // A tap on the other input only closes the keypad; it takes another tap to open it for that
    // input.
    tap(20, second->view()->y() + 10 + Input::padding());
    frames(20);
    EXPECT_FALSE(isKeypadOpen());
    openKeypad("Second");
    tap("6");
    EXPECT_EQ(second->value(), "6");
}

TEST_F(InputTest, brokenLimitTurnsTheTextRed)
{
    const auto amount = add("Amount", Input::MODE_DIGIT_DECIMAL);
    const auto isRed = [&] { return amount->getTextField()->format().colour == 0xFF0000; };
    // Without a limit the mark has no effect on the colour. With 50 as the limit, "5" is still
    // within it and "55" is beyond.
    amount->setIncorrect(true);
    EXPECT_FALSE(isRed()) << "there is no limit";
    amount->setMaxValue(50);
    openKeypad("Amount");
    tap("5");
    EXPECT_FALSE(isRed());
    tap("5");
    EXPECT_TRUE(isRed() && amount->getIncorrect());
}

TEST_F(InputTest, taps)
{
    const auto country = add("Country", Input::MODE_BUTTON);
    // A corner of the box is enough for a button, which tells of a tap and of no focus.
    tap(2, 2);
    EXPECT_EQ(log->take(), QStringList {"tapped"});
    country->setMode(Input::MODE_PHONE);
    country->setInfoBox({.text = "+41"});
    log->take();
    tap("+41");
    frames(20);
    EXPECT_EQ(log->take(), QStringList {"box"});
    country->removeInfoBox();
    EXPECT_FALSE(sees("+41"));
    EXPECT_TRUE(sees("Country"));
}

TEST_F(InputTest, poolHandsOutLivingInputs)
{
    const auto first = Pool::getItem<Input>();
    // Giving an input back disposes it, so the pool must not hand it out again in that state.
    first->setInUse(false);
    EXPECT_TRUE(first->isDisposed());
    const auto second = Pool::getItem<Input>();
    EXPECT_FALSE(second->isDisposed());
    second->setInUse(false);
}

TEST_F(InputTest, promptStaysUntilSomethingIsTyped)
{
    const auto wallet = add<InputWithPrompt>("", Input::MODE_PHONE);
    wallet->setLabelText("Phone or wallet");
    log->take();
    openKeypad("Phone or wallet");
    // Unlike the label of a plain Input, the prompt stays through focus and an open keypad, and
    // leaves with the first character.
    EXPECT_TRUE(sees("Phone or wallet"));
    tap("5");
    EXPECT_FALSE(sees("Phone or wallet"));
    EXPECT_EQ(wallet->value(), "5");
    wallet->setValue("");
    EXPECT_TRUE(sees("Phone or wallet"));
    // One for the typed "5" and one for setValue, which is told like typing.
    EXPECT_EQ(log->take().count("changed"), 2);

    const auto name = add<InputWithPrompt>("", Input::MODE_INPUT, 200);
    name->setLabelText("Name");
    tap("Name");
    // The text is still being composed and not yet committed, but the prompt must already make
    // room for it.
    name->getTextField()->compose(QInputMethodEvent("An", {}));
    EXPECT_FALSE(sees("Name")) << "the keyboard holds the word back";
}

TEST_F(InputTest, longPressWaitsForTheKeypadOnAndroid)
{
    for (const char* platform : {"android", "ios"}) {
        pose(platform);
        const auto wallet = add<InputWithPrompt>("", Input::MODE_PHONE);
        wallet->setLabelText("Wallet");
        wallet->S_LONG_TAPPED.add(bind<&Log::onTapped>(log.get()));
        const auto holdFor = [&](double time) {
            press(100, Input::inputHeight() / 2);
            seconds(time);
            release(100, Input::inputHeight() / 2);
            return log->take().contains("tapped");
        };
        // A hold of 0.8 seconds is too short and one of 1.1 is long enough, on both platforms.
        EXPECT_FALSE(holdFor(0.8)) << platform;
        SoftKeyboard::closeKeyboard();
        frames(20);
        EXPECT_TRUE(holdFor(1.1)) << platform;
        frames(20);
        // The keypad was not closed after the last hold. In that state only ios tells of a long
        // press.
        EXPECT_EQ(holdFor(1.1), platform == std::string("ios")) << platform;
        wallet->dispose();
        frames(20);
    }
}
