/*
 * Drives a BitmapButton with simulated presses, moves and releases, and checks which of them count
 * as taps and how the face looks meanwhile. The fixture puts one active button on the stage and
 * collects taps as strings in a shared list. Tests that need two buttons add a second at the same
 * place, where it lies on top and takes the press first. Animations advance only through frames()
 * and seconds(), so a look at the face follows one of these.
 */
#include "gui/button/BitmapButton.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "platform/Picture.h"
#include "support/StageTest.h"
#include "sys/imageManager/ImageBitmapData.h"

#include <QImage>

class BitmapButtonTest : public StageTest {
protected:
    void SetUp() override
    {
        // Opaque green, 50 by 20; with the button at (100, 100) it covers x 100 to 149 and y 100
        // to 119.
        face = make<ImageBitmapData>("face", 50, 20, false, 0xFF00FF00);
        button = makeButton();
    }

    // The extension is a global pointer, so one set by a test would otherwise reach the next.
    void TearDown() override { MobileGui::mte = nullptr; }

    std::shared_ptr<BitmapButton> makeButton(const QString& title = {})
    {
        const auto made = make<BitmapButton>(title);
        made->setStandartButtonParams();
        made->setBitmapData(face);
        // The callback's parameter becomes part of the entry: "high" is logged as "taphigh", an
        // empty one as "tap".
        made->tapCallback = bound(made.get(), [this](const QString& param) { taps += "tap" + param; });
        made->setPosition(100, 100);
        made->activate();
        stage().addChild(made);
        return made;
    }

    // The first child carries the scale, offset and saturation of the face, not the button itself.
    Node& holder() { return *button->childAt(0); }
    Rgb pixel(int x, int y) { return stage().image().pixel(x, y) & 0xFFFFFF; }

    std::shared_ptr<ImageBitmapData> face;
    std::shared_ptr<BitmapButton> button;
    QStringList taps;
};

TEST_F(BitmapButtonTest, aReleaseCountsInTheZoneOfTheFaceAndItsMargins)
{
    struct Case {
        QPointF release;
        int margin;
        double turned;
        bool isTap;
    };
    // Right and bottom edges are exclusive: 149 is in, 150 is out. A margin of 10 widens the zone
    // to x 90 to 159 and y 90 to 129. A quarter turn about (100, 100) lays the face over x 80 to
    // 100 and y 100 to 150, which takes in (90, 110).
    for (const Case& one : {
             Case {{100, 100}, 0, 0, true},
             Case {{149, 119}, 0, 0, true},
             Case {{150, 110}, 0, 0, false},
             Case {{120, 120}, 0, 0, false},
             Case {{95, 129}, 10, 0, true},
             Case {{160, 110}, 10, 0, false},
             Case {{90, 110}, 0, 90, true},
         }) {
        taps.clear();
        button->setOverflow(one.margin, one.margin, one.margin, one.margin);
        button->rotationAdded = one.turned;
        press(120, 110);
        // Going far outside first shows that leaving does not end the press; the place of the
        // release decides.
        move(300, 300);
        frames(5);
        release(one.release.x(), one.release.y());
        EXPECT_EQ(!taps.isEmpty(), one.isTap) << one.release.x() << ' ' << one.release.y() << ' ' << one.margin;
    }
}

TEST_F(BitmapButtonTest, inAScrollingViewADragEndsThePressAtOnce)
{
    button->cancelOnVerticalMovement = true;
    press(120, 110);
    seconds(0.2);
    EXPECT_LT(holder().scaleX(), 1);
    // A move of 0.6 finger sizes ends the press, so the scale returns to 1 and even a release at
    // the starting point is no tap.
    move(120, 110 + 0.6 * Config::FINGER_SIZE());
    seconds(0.2);
    EXPECT_EQ(holder().scaleX(), 1);
    release(120, 110);
    EXPECT_TRUE(taps.isEmpty());
}

TEST_F(BitmapButtonTest, thePressedFaceDarkensAndComesBack)
{
    press(120, 110);
    seconds(0.2);
    // Green falls to four fifths: 0xFF is 255, and 0.8 of it is 204, or 0xCC.
    EXPECT_EQ(pixel(120, 110), 0x00CC00u);
    release(300, 300);
    seconds(0.2);
    EXPECT_EQ(pixel(120, 110), 0x00FF00u);

    // With a picture of its own for the press, the face is swapped and not darkened: the blue
    // appears unchanged.
    button->setUpState(make<ImageBitmapData>("pressed", 50, 20, false, 0xFF0000FF));
    press(120, 110);
    frames();
    EXPECT_EQ(pixel(120, 110), 0x0000FFu);
    release(300, 300);
    frames();
    EXPECT_EQ(pixel(120, 110), 0x00FF00u);
}

TEST_F(BitmapButtonTest, aTitledButtonTellsTheStatisticsFirst)
{
    const auto titled = makeButton("send");
    titled->callbackParam = "high";
    const auto note = bound(titled.get(), [this](const QString& title) { taps += title; });
    // S_CLICK is shared by the buttons and passes the title, so "send" is logged before the
    // button's own "taphigh". After the disposal the tap lands on the untitled button beneath and
    // adds "tap".
    BitmapButton::S_CLICK.add(note);
    tap(120, 110);
    titled->dispose();
    tap(120, 110);
    EXPECT_EQ(taps, (QStringList {"send", "taphigh", "tap"}));
}

TEST_F(BitmapButtonTest, aPressStopsAtTheButtonUnlessToldOtherwise)
{
    int heard = 0;
    stage().addPointer(PointerKind::Down, bound(button.get(), [&heard] { ++heard; }));
    tap(120, 110);
    EXPECT_EQ(heard, 0);
    button->usePreventOnDown = false;
    tap(120, 110);
    EXPECT_EQ(heard, 1);
}

TEST_F(BitmapButtonTest, aDeactivatedButtonLetsPressesThrough)
{
    const auto above = makeButton();
    press(120, 110);
    above->deactivate();
    release(120, 110);
    EXPECT_TRUE(taps.isEmpty());
    // Without its callback the upper button can add nothing, so the one entry must come from the
    // button beneath.
    above->tapCallback = nullptr;
    tap(120, 110);
    EXPECT_EQ(taps.size(), 1);
}

TEST_F(BitmapButtonTest, hidingGoesOnWhenTheFingerLeaves)
{
    button->setIsBlinking(true);
    press(120, 110);
    button->hide(0.3);
    // The state changes at once, while the node stays visible until the 0.3 seconds of hiding are
    // over.
    EXPECT_FALSE(button->getIsShown());
    EXPECT_TRUE(button->visible());
    release(300, 300);
    seconds(0.4);
    EXPECT_FALSE(button->visible());

    button->show(0.3);
    EXPECT_TRUE(button->visible());
    EXPECT_EQ(holder().scaleX(), 0);
    // 25 is half the width of 50: at scale 0 the face starts from its middle.
    EXPECT_EQ(holder().x(), 25);
    seconds(0.8);
    EXPECT_GT(holder().scaleX(), 1) << "it blinks again";
}

TEST_F(BitmapButtonTest, greyStaysThroughAPress)
{
    button->setDesatureted(true);
    EXPECT_EQ(holder().saturation(), 0);
    tap(120, 110);
    seconds(0.3);
    EXPECT_EQ(holder().saturation(), 0);
    button->setDesatureted(false);
    EXPECT_EQ(holder().saturation(), 1);
}

TEST_F(BitmapButtonTest, aTapMayDisposeItsButton)
{
    const auto shared = makeButton();
    // Both buttons use the same face. This one must leave it intact, since the other still draws
    // it and disposes it later in the test.
    shared->disposeBitmapOnDestroy = false;
    shared->tapCallback = bound(shared.get(), [&] { shared->dispose(); });
    tap(120, 110);
    EXPECT_FALSE(shared->parent());
    EXPECT_FALSE(face->isDisposed());

    button->tapCallback = bound(button.get(), [&] { button->dispose(); });
    tap(120, 110);
    button->dispose();
    EXPECT_TRUE(face->isDisposed());
    EXPECT_FALSE(button->currentBitmapData());
}

TEST_F(BitmapButtonTest, tapsOnANativeViewAreSwallowedByTheFirstButtonThatListens)
{
    MobileGui::mte = make<MorvaneExtension>();
    button->listenNativeClickEvents(true);
    button->deactivate();
    button->activate();
    const auto send = [](const QString& code, const QString& level) {
        StatusEvent event {.code = code, .level = level};
        // Listeners are called until one stops the event; the result tells whether any did.
        MobileGui::mte->onStatus().callWhile([&event] { return !event.stopped; }, event);
        return event.stopped;
    };
    EXPECT_FALSE(send("other", "{\"x\": 120, \"y\": 110}"));
    // x = 20 lies beside the face and the next text cannot be parsed, yet both events are stopped
    // without a tap. Only the code "other" passes through.
    EXPECT_TRUE(send("didTapOnView", "{\"x\": 20, \"y\": 110}"));
    EXPECT_TRUE(send("didTapOnView", "no JSON"));
    EXPECT_TRUE(taps.isEmpty());
    EXPECT_TRUE(send("didTapOnView", "{\"x\": 120, \"y\": 110}"));
    EXPECT_EQ(taps.size(), 1);
}
