/*
 * Drives the app's own keypad through touches, typed keys and the clipboard, and checks the text
 * that ends up in the field. The nested Input supplies the mode and the limits and takes the
 * verdict through setIncorrect(), while Listener records what the static signals send. open() sets
 * text and caret, opens the keypad and waits until it is shown. Closing takes some frames too, so
 * close() and TearDown() let them pass before anything else opens.
 */
#include "sys/softKeyboard/SoftKeyboard.h"
#include "Config.h"
#include "platform/Application.h"
#include "platform/TextField.h"
#include "support/StageTest.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"

#include <cmath>

class SoftKeyboardTest : public StageTest {
protected:
    class Input : public Object, public SoftKeyboardInput {
    public:
        QString getMode() const override { return mode; }
        std::shared_ptr<TextField> getTextField() const override { return field; }
        int getDecimals() const override { return decimals; }
        double getMaxValue() const override { return most; }
        double getMinValue() const override { return least; }
        void setIncorrect(bool now) override { incorrect = now; }

        QString mode = "digit";
        std::shared_ptr<TextField> field = make<TextField>();
        int decimals = -1;
        double most = NAN;
        double least = NAN;
        bool incorrect = false;
    };

    class Listener : public Object {
    public:
        void onKey(const SoftKeyboard::Key& key)
        {
            // Keys with a code are noted as a bare number and keys with text in quotes, so a text
            // key can't be mistaken for a code.
            keys += key.code ? QString::number(key.code) : '"' + key.text + '"';
        }
        void onHeight(int now) { heights += now; }
        void onClosed() { ++closed; }
        QStringList keys {};
        QList<int> heights {};
        int closed = 0;
    };

    void SetUp() override
    {
        input->field->setWidth(300);
        input->field->setHeight(40);
        stage().addChild(input->field);
        SoftKeyboard::S_KEY.add(bind<&Listener::onKey>(listener.get()));
        SoftKeyboard::S_OPENING.add(bind<&Listener::onHeight>(listener.get()));
        SoftKeyboard::S_CLOSING.add(bind<&Listener::onHeight>(listener.get()));
        SoftKeyboard::S_CLOSED.add(bind<&Listener::onClosed>(listener.get()));
    }

    void TearDown() override
    {
        SoftKeyboard::closeKeyboard();
        // The keypad is reached through a static instance, so it must have slid out before the
        // next test begins.
        frames(14);
    }

    void open(const QString& mode, const QString& text = {}, int caret = -1)
    {
        input->mode = mode;
        input->field->setEditing({.selectable = true});
        input->field->setText(text);
        // A negative caret means the end of the text. Selecting from index to index selects
        // nothing and just places the caret, which must happen after setText().
        const int index = caret < 0 ? int(text.size()) : caret;
        input->field->select(index, index);
        SoftKeyboard::openKeyboard(input);
        seconds(0.3);
        ASSERT_TRUE(SoftKeyboard::getInstance() && SoftKeyboard::getInstance()->isShowed());
    }

    void close()
    {
        SoftKeyboard::closeKeyboard();
        frames(14);
        ASSERT_EQ(SoftKeyboard::getInstance(), nullptr);
    }

    // Column and row from 0.
    QPointF keyAt(int column, int row, int rows)
    {
        // Gives the middle of a key, counted from the keypad's top left corner. Column 0 is at a
        // sixth of the width, and row 3 of 4 at seven eighths of the content height. The decimal
        // keypad has 5 rows, the others 4.
        return {stage().width() * (column + 0.5) / 3,
            stage().height() - SoftKeyboard::height() + SoftKeyboard::contentHeight() * (row + 0.5) / rows};
    }

    void pressFor(QPointF key, double time)
    {
        press(key.x(), key.y());
        seconds(time);
        release(key.x(), key.y());
    }

    QString text() const { return input->field->text(); }

    const std::shared_ptr<Input> input = make<Input>();
    const std::shared_ptr<Listener> listener = make<Listener>();
};

TEST_F(SoftKeyboardTest, slidesInTakesKeysAndSlidesOut)
{
    open("phone");
    EXPECT_EQ(listener->heights.first(), 0);
    EXPECT_EQ(listener->heights.last(), SoftKeyboard::height());
    // The heights must only grow while it slides in, without overshooting or falling back.
    EXPECT_TRUE(std::is_sorted(listener->heights.begin(), listener->heights.end()));
    tap("2");
    tap("WXYZ");
    tap("DONE");
    EXPECT_EQ(text(), "29");
    EXPECT_EQ(listener->keys, (QStringList {"\"2\"", "\"9\"", "1001"}));

    SoftKeyboard::closeKeyboard();
    frames(3);
    // Opening again during the slide out doesn't bring it back, and a key tapped on the way adds
    // nothing. It still closes, and reports that once.
    SoftKeyboard::openKeyboard(input);
    tap(keyAt(0, 0, 4).x(), keyAt(0, 0, 4).y());
    frames(14);
    EXPECT_EQ(SoftKeyboard::getInstance(), nullptr);
    EXPECT_EQ(listener->closed, 1);
    EXPECT_EQ(text(), "29");
}

TEST_F(SoftKeyboardTest, nothingIsMadeForAnInputThatIsNotShown)
{
    // Without a parent the field is not on the stage, so no keypad is made, and closing then
    // reports nothing.
    input->field->removeFromParent();
    SoftKeyboard::openKeyboard(input);
    EXPECT_EQ(SoftKeyboard::getInstance(), nullptr);
    SoftKeyboard::closeKeyboard();
    frames(20);
    EXPECT_EQ(listener->closed, 0);
}

TEST_F(SoftKeyboardTest, decimalNumbersAreCheckedAgainstTheirLimits)
{
    input->decimals = 2;
    input->least = 0.01;
    input->most = 500;
    open("digitdecimal");
    // Wrong text is still accepted and only marked. "0.0" may yet become 0.01 or more, but "0.00"
    // has used both decimals and stays below the minimum. "05" fails for its leading zero, "501"
    // for the maximum.
    const struct {
        const char* text;
        bool incorrect;
    } cases[]
        = {{"1.23", false}, {"1.234", true}, {"0.0", false}, {"0.00", true}, {"05", true}, {"0", false}, {"501", true}};
    for (const auto& row : cases) {
        while (!text().isEmpty())
            pressKey("backspace");
        type(row.text);
        EXPECT_EQ(text(), row.text);
        EXPECT_EQ(input->incorrect, row.incorrect) << row.text;
    }

    // A comma counts as a point, and a second one is dropped: 7, point, 5, nothing, 0. The other
    // string is 7.50 with Arabic digits and the Arabic decimal separator.
    for (const char* typed : {"7,5,0", "\u0667\u066B\u0665\u0660"}) {
        while (!text().isEmpty())
            pressKey("backspace");
        type(typed);
        EXPECT_EQ(text(), "7.50") << typed;
    }

    close();
    open("digitdecimal", "12.5");
    listener->keys.clear();
    const QPointF point = keyAt(0, 4, 5);
    const QPointF blank = keyAt(0, 0, 5);
    // Both keys are reported to listeners even though neither changes the text: a second point is
    // refused, and the blank key carries an empty text.
    tap(point.x(), point.y());
    tap(blank.x(), blank.y());
    EXPECT_EQ(text(), "12.5");
    EXPECT_EQ(listener->keys, (QStringList {"\".\"", "\"\""}));
}

TEST_F(SoftKeyboardTest, aNumberIsPastedAsIfItWereTyped)
{
    // A paste is taken as a whole or not at all. Spaces, brackets and hyphens are dropped and a
    // comma becomes a point, but "1,250" is refused, since it may mean 1250 or 1.25. A line break
    // is accepted at the end, not between digits.
    const struct {
        const char* mode;
        const char* clipboard;
        const char* typed;
    } cases[] = {
        {"digitdecimal", " 1 250,50\n", "1250.50"},
        {"digitdecimal", "1,250.00", ""},
        {"digitdecimal", "1,250", ""},
        {"digitdecimal", ".", ""},
        {"digitdecimal", "12 EUR", ""},
        {"phone", "+41 (0)79 000-20-00", "00410790002000"},
        {"digit", "1234\n5678", ""},
    };
    for (const auto& row : cases) {
        Application::copyToClipboard(row.clipboard);
        open(row.mode);
        stage().type(Qt::Key_V, Qt::ControlModifier, "\x16");
        frames();
        EXPECT_EQ(text(), row.typed) << row.clipboard;
        close();
    }
}

TEST_F(SoftKeyboardTest, aPlusBeginsANumberThatNamesItsCountry)
{
    // A plus at the start becomes 00 and a later one is dropped. Decimal numbers ignore both.
    for (const auto& [mode, expected] :
        {std::pair {"phone", "004179"}, {"digit", "004179"}, {"digitdecimal", "4179"}}) {
        open(mode);
        type("+41+79");
        EXPECT_EQ(text(), expected) << mode;
        close();
    }

    open("digit", "791234567");
    // With all 9 digits selected, the plus lands at the start of the text, so it counts as a
    // leading one.
    input->field->select(0, 9);
    type("+41");
    EXPECT_EQ(text(), "0041") << "in place of what was selected";
    close();

    input->mode = "phone";
    input->field->setText({});
    // open() is not used here because it waits for the slide in, and keys must count before that
    // ends.
    SoftKeyboard::openKeyboard(input);
    type("+4");
    EXPECT_EQ(text(), "004") << "the keypad was still on its way";
}

TEST_F(SoftKeyboardTest, theCaretDecidesWhereDigitsGo)
{
    // Nothing may go in front of a plus, so the 5 is refused at 0, while at 1 below it is
    // accepted.
    open("phone", "+41", 0);
    type("5");
    EXPECT_EQ(text(), "+41");
    close();

    open("phone", "+41", 1);
    type("5");
    EXPECT_EQ(text(), "+541");
    pressKey("backspace");
    pressKey("backspace");
    EXPECT_EQ(text(), "41");
    close();

    open("digit", "12345");
    input->field->select(1, 3);
    type("9");
    // The 9 has replaced "23", which leaves "1945" with the caret after the 9. The 0 goes in
    // there, while the point and the x are ignored in this mode.
    type("0.x");
    EXPECT_EQ(text(), "19045");

    // The program may shorten the text at any time.
    input->field->setText("7");
    // The caret stood at 3 and the text is now one character long, so backspace must cope with an
    // index past the end.
    pressKey("backspace");
    EXPECT_EQ(text(), "");
}

TEST_F(SoftKeyboardTest, aHeldBackspaceRepeats)
{
    open("digit", "123456789");
    // The bottom left key is the backspace. Held for 1.05 seconds it deletes two digits, and held
    // for 1.2 seconds four: repeating starts late and then goes fast.
    pressFor(keyAt(0, 3, 4), 1.05);
    EXPECT_EQ(text(), "1234567");
    pressFor(keyAt(0, 3, 4), 1.2);
    EXPECT_EQ(text(), "123");
    seconds(1);
    EXPECT_EQ(text(), "123");
}

TEST_F(SoftKeyboardTest, quickThumbsOverlap)
{
    open("phone");
    const QPointF keys[] = {keyAt(0, 0, 4), keyAt(1, 0, 4), keyAt(2, 0, 4), keyAt(0, 1, 4)}; // 1, 2, 3, 4
    press(keys[0].x(), keys[0].y(), 1);
    // Two fingers take turns: each key goes down while the one before is still held, and that one
    // is released two frames later. Every press must count once, in order.
    for (int i = 1; i < 4; ++i) {
        frames(2);
        press(keys[i].x(), keys[i].y(), 1 + i % 2);
        frames(2);
        release(keys[i - 1].x(), keys[i - 1].y(), 1 + (i - 1) % 2);
    }
    release(keys[3].x(), keys[3].y(), 2);
    EXPECT_EQ(text(), "1234");

    // Only the thumb on the backspace ends it.
    press(5, 5, 1);
    press(keyAt(0, 3, 4).x(), keyAt(0, 3, 4).y(), 2);
    // Finger 1 was not on the backspace, so lifting it must leave the repeat of finger 2 running:
    // "1234" loses two digits in 1.05 seconds.
    release(5, 5, 1);
    seconds(1.05);
    EXPECT_EQ(text(), "12");
    takeFingers();
    seconds(2);
    EXPECT_EQ(text(), "12");
}

TEST_F(SoftKeyboardTest, turningThePhoneEndsItAtOnce)
{
    // An iPhone only says so.
    for (const bool isApple : {true, false}) {
        open("digit", "123456789");
        // The backspace is never released. Its repeat has to end with the keypad, or keys would
        // still arrive in the 1.5 seconds below.
        press(keyAt(0, 3, 4).x(), keyAt(0, 3, 4).y());
        isApple ? NativeExtensionController::S_ORIENTATION_CHANGE.invoke()
                : stage().resize(stage().size().transposed());
        EXPECT_EQ(SoftKeyboard::getInstance(), nullptr);
        EXPECT_EQ(std::exchange(listener->closed, 0), 1);
        listener->keys.clear();
        seconds(1.5);
        EXPECT_EQ(listener->keys, QStringList());
    }
}

TEST_F(SoftKeyboardTest, aListenerMayCloseItWithinAKey)
{
    open("digit", "1");
    SoftKeyboard::S_KEY.add(&SoftKeyboard::closeKeyboard);
    // The first deletion closes the keypad from within its own signal. The key is held beyond the
    // start of repeating to show that nothing more follows and that closing is reported once.
    pressFor(keyAt(0, 3, 4), 1.5);
    EXPECT_EQ(text(), "");
    EXPECT_EQ(listener->closed, 1);
    // The signal is static and this callback has no owner that ends with the test, so it has to be
    // taken off by hand.
    SoftKeyboard::S_KEY.remove(&SoftKeyboard::closeKeyboard);
}
