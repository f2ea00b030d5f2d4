/*
 * Checks the helpers that drive the other tests: passing time, finding text, tapping, typing and
 * catching errors. The fixture puts fields and black covers on the stage, where later children lie
 * over earlier ones. Time moves when a test asks for frames or seconds, so delayed calls can be
 * counted exactly.
 */
#include "support/StageTest.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Pixels.h"
#include "platform/TextField.h"

// What every other test relies on.
class StageTestTest : public StageTest {
protected:
    std::shared_ptr<TextField> write(const QString& text, double x, double y)
    {
        const auto field = make<TextField>();
        field->setAutoSize(AutoSize::Left);
        field->setFormat({.size = 30});
        field->setText(text);
        field->setPosition(x, y);
        stage().addChild(field);
        return field;
    }

    // The place is within the drawing and the alpha belongs to the fill, so the box itself stays
    // at (0, 0) with its own alpha free for the test to change.
    std::shared_ptr<Sprite> cover(double x, double y, double width, double height, double alpha)
    {
        const auto box = make<Sprite>();
        box->graphics().beginFill(0, alpha);
        box->graphics().drawRect(x, y, width, height);
        stage().addChild(box);
        return box;
    }
};

TEST_F(StageTestTest, timePassesOnlyInFrames)
{
    int calls = 0;
    Delayed::seconds(0.5, bound(&stage(), [&calls] { ++calls; }));
    seconds(0.4);
    EXPECT_EQ(calls, 0);
    seconds(0.2);
    EXPECT_EQ(calls, 1);
}

TEST_F(StageTestTest, seesOnlyWhatAUserCanRead)
{
    const auto hello = write("Hello,  world", 20, 20);
    EXPECT_TRUE(sees("hello"));
    EXPECT_TRUE(sees("Hello, world"));
    // Case and the number of spaces do not matter, but a part of a word is no match.
    EXPECT_FALSE(sees("hell"));

    const auto dimmer = cover(0, 0, 480, 854, 0.5);
    EXPECT_TRUE(sees("Hello"));
    // The cover reaches down to 100 and the text starts near 20, so a solid one hides it; the
    // half-clear one before did not.
    const auto dialog = cover(0, 0, 480, 100, 1);
    EXPECT_FALSE(sees("Hello"));
    dialog->setAlpha(0);
    EXPECT_TRUE(sees("Hello"));

    hello->setY(-30);
    EXPECT_FALSE(sees("Hello"));
    hello->setY(20);
    // A strip 10 high is too little of a line of size 30 to be read.
    hello->setClip(QRectF(0, 0, 400, 10));
    EXPECT_FALSE(sees("Hello"));
    hello->setClip({});
    hello->setVisible(false);
    EXPECT_FALSE(sees("Hello"));
}

TEST_F(StageTestTest, tapsOnTextsWithinBitmaps)
{
    const auto field = write("Request code", 0, 0);
    const auto label = make<Pixels>(300, 50);
    label->draw(*field);
    // From here on the words exist just in the bitmap, which remembers the texts drawn into it.
    field->removeFromParent();

    const auto button = make<Sprite>();
    button->addChild(make<Picture>(label));
    button->setPosition(100, 400);
    stage().addChild(button);
    write("Request code again", 100, 600);

    QPointF pressed;
    button->addPointer(
        PointerKind::Down, bound(button.get(), [&pressed](PointerEvent& event) { pressed = event.stage; }));
    // Both texts contain these words, and the one that matches in full must win. If the other were
    // tapped, the button would hear nothing and pressed would stay at (0, 0).
    tap("REQUEST CODE");
    EXPECT_GT(pressed.y(), 400);
}

TEST_F(StageTestTest, typesIntoTheFocusedField)
{
    const auto field = write("", 20, 20);
    // An empty fitted field would leave hardly anything to tap. This one covers 20 to 320 across
    // and 20 to 70 down, so (50, 40) hits it.
    field->setAutoSize(AutoSize::None);
    field->setWidth(300);
    field->setHeight(50);
    field->setEditing({.editable = true, .selectable = true});
    tap(50, 40);
    type("Grüße 🙂x");
    pressKey("backspace");
    EXPECT_EQ(field->text(), "Grüße 🙂");
}

TEST_F(StageTestTest, anErrorInAFocusHandlerEndsNothing)
{
    errorsExpected = true;
    const auto field = write("Name", 20, 20);
    field->setEditing({.editable = true, .selectable = true});
    field->onFocusIn().add(bound(&stage(), [] { throw std::runtime_error("in focus"); }));
    bool pressed = false;
    stage().addPointer(PointerKind::Down, bound(&stage(), [&pressed](PointerEvent&) { pressed = true; }));
    // One press both moves the focus, whose handler throws, and goes to the stage's listeners. The
    // second must happen in spite of the first.
    stage().press({30, 30});
    EXPECT_TRUE(pressed);
}

TEST_F(StageTestTest, anErrorIsReportedAndTheAppRunsOn)
{
    errorsExpected = true;
    QStringList messages;
    Application::onUncaughtError().add(bound(&stage(), [&messages](UncaughtError& error) {
        messages += error.message;
        error.preventDefault();
        throw std::runtime_error("while reporting");
    }));
    Delayed::frames(1, bound(&stage(), [] { throw std::runtime_error("first"); }));
    Delayed::frames(2, bound(&stage(), [] { throw std::runtime_error("second"); }));
    frames(3);
    // Exactly two: the second call still runs after the first has failed, and what the handler
    // itself throws is not handed back to it, or the list would also hold "while reporting".
    EXPECT_EQ(messages, (QStringList {"first", "second"}));
}
