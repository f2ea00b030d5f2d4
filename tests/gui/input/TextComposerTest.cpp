/*
 * Checks the full screen for writing a message: show() opens it with a callback, OK and Cancel
 * answer through that callback, and the owner decides when it goes. The tests tap the buttons by
 * their distance from the edges of the stage, so they also check that the layout follows the
 * keyboard and the turning of the phone. FullscreenTextEditor is checked with the same taps, with
 * an owner that disposes it from inside its answer.
 */
#include "gui/input/TextComposer.h"

#include "platform/TextField.h"
#include "screens/base/FullscreenTextEditor.h"
#include "support/StageTest.h"

#include <QStringList>
#include <QVariant>

class TextComposerTest : public StageTest {
protected:
    class Owner : public Object {
    public:
        // The sign keeps the button and the text in one string: "+Hi" is OK with "Hi", "-" a
        // Cancel without text.
        void onComposed(bool ok, const QString& text) { answers += (ok ? "+" : "-") + text; }
        void onEdited(bool ok, const QString& text)
        {
            onComposed(ok, text);
            // The editor is disposed while its own callback still runs; the pointer held here
            // keeps the object alive until then.
            editor->dispose();
        }
        QStringList answers {};
        std::shared_ptr<FullscreenTextEditor> editor {};
    };

    void show(const QString& text = {})
    {
        composer->show(bind<&Owner::onComposed>(owner.get()), "Compose message", text);
    }

    // OK is the outer one at the bottom.
    void tapOk() { tap(stage().width() - 45, stage().height() - 45); }
    // Cancel lies 60 units to the left of OK, in the same row.
    void tapCancel() { tap(stage().width() - 105, stage().height() - 45); }

    const std::shared_ptr<TextComposer> composer = make<TextComposer>();
    const std::shared_ptr<Owner> owner = make<Owner>();
};

TEST_F(TextComposerTest, textGoesOnWhereItEndedAndComesBack)
{
    show("Hello");
    seconds(2);
    EXPECT_TRUE(sees("Compose message"));
    type(" you");
    tapOk();
    EXPECT_TRUE(sees("Hello you")) << "the owner closes it";
    type("!");
    tapCancel();
    EXPECT_EQ(owner->answers, (QStringList {"+Hello you", "-Hello you!"})) << "the focus outlasts a tap on a button";
    composer->hide(true);
    seconds(1);
    EXPECT_EQ(composer->parent(), nullptr);
    EXPECT_EQ(stage().focus(), nullptr);
}

TEST_F(TextComposerTest, buttonsStandAboveTheKeyboard)
{
    for (const char* platform : {"android", "ios"}) {
        pose(platform);
        const auto onPhone = make<TextComposer>();
        onPhone->show(bind<&Owner::onComposed>(owner.get()));
        stage().setKeyboardHeight(int(stage().height() * 0.4));
        seconds(2);
        // The keyboard covers the lower 40 percent, so its upper edge is at 0.6 of the height and
        // the button just above it.
        tap(stage().width() - 60, stage().height() * 0.6 - 60);
        EXPECT_EQ(std::exchange(owner->answers, {}), QStringList {"+"}) << platform;
        onPhone->dispose();
    }
}

TEST_F(TextComposerTest, itTurnsWithThePhone)
{
    pose("android", 320, {720, 1280});
    show("Hello");
    seconds(2);
    stage().resize({1280, 720});
    stage().setKeyboardHeight(360);
    frames(2);
    type(" you");
    // Beside the text now.
    tap(stage().width() - 60, centre("Hello you").y() + 30);
    EXPECT_EQ(owner->answers, QStringList {"+Hello you"});
}

TEST_F(TextComposerTest, whatIsWrittenStaysAboveTheKeyboardOfALyingPhone)
{
    pose("android", 320, {1280, 720});
    stage().setKeyboardHeight(360);
    show();
    seconds(2);
    for (int line = 1; line <= 9; ++line) {
        type(QString::number(line) + "th");
        pressKey("enter");
    }
    type("end");
    seconds(0.5);
    ASSERT_TRUE(sees("end"));
    // The keyboard takes the lower 360 of 720, so the tenth line is visible only if the text has
    // scrolled.
    EXPECT_LT(centre("end").y(), 360);
}

TEST_F(TextComposerTest, phoneHelpsWithWriting)
{
    pose("android");
    show();
    seconds(1);
    type("hello. how are you?");
    EXPECT_TRUE(sees("Hello. How are you?"));
    // No other hint may be set, as hints such as the one against predictive text would switch off
    // the help of the keyboard.
    EXPECT_EQ(stage().focus()->answer(Qt::ImHints).toInt(), Qt::ImhMultiLine);
}

TEST_F(TextComposerTest, lengthIsLimited)
{
    // 204 letters leave room for one more: "b" is taken, "c" and "d" are not. With 207 as the
    // limit "e" and "f" fit and "g" does not, hence "abef".
    show(QString(204, 'a'));
    seconds(1);
    type("bcd");
    seconds(1);
    composer->setMaxChars(207);
    type("efg");
    tapOk();
    EXPECT_EQ(owner->answers.value(0).right(4), "abef");
}

TEST_F(TextComposerTest, closedWhileOpeningItStaysClosed)
{
    for (const bool disposes : {false, true}) {
        show();
        // Still in the middle of opening: what was to follow, such as taking the focus, must not
        // happen once the composer is closed.
        seconds(0.2);
        disposes ? composer->dispose() : composer->hide();
        seconds(2);
        EXPECT_EQ(stage().focus(), nullptr);
    }
    show();
    seconds(1);
    EXPECT_FALSE(sees("Compose message")) << "it is disposed";
}

TEST_F(TextComposerTest, editorEndsWithItsAnswer)
{
    const int before = stage().childCount();
    for (const bool ok : {true, false}) {
        owner->editor = make<FullscreenTextEditor>();
        owner->editor->editText("Hi", bind<&Owner::onEdited>(owner.get()));
        seconds(2);
        ok ? tapOk() : tapCancel();
        frames(2);
        EXPECT_EQ(stage().childCount(), before);
    }
    // Cancel in the editor answers with an empty text, not with "Hi"; the composer above hands
    // over its text in both cases.
    EXPECT_EQ(owner->answers, (QStringList {"+Hi", "-"}));
}
