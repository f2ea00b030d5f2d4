/*
 * Drives the zooming picture viewer with simulated fingers, taps and the wheel, and checks where
 * its picture ends up. The fixture hangs the view on a background of 1000 by 1000 and lets the
 * gesture callbacks append a word to heard, so a test reads gestures as a list. A test typically
 * shows a picture with display(), makes a gesture, lets seconds() pass until the movement is over
 * and compares box() with numbers worked out by hand.
 */
#include "gui/lightbox/ZoomPanContainerExtended.h"

#include "Config.h"
#include "shapes/Box.h"
#include "support/StageTest.h"

namespace {
constexpr int first = 7;
constexpr int second = 9;
constexpr int third = 11;

// A viewer 1000 pixels wide and high; what it hears is written down.
class ZoomPanContainerTest : public StageTest {
protected:
    ZoomPanContainerTest()
    {
        pose("android", 420, {1000, 1000});
        background = make<Box>(0x000000, 1000, 1000);
        stage().addChild(background);
        view = make<ZoomPanContainerExtended>(&stage());
        background->addChild(view);
        view->setViewportSize(1000, 1000);
        view->setUsePagination(true);
        const auto note = [this](const char* what) { return bound(view.get(), [this, what] { heard += what; }); };
        view->tapCallback = note("tap");
        view->longPressCallback = note("long press");
        view->closeCallback = note("closed");
        view->showNextFunction = note("next");
        view->showPrevFunction = note("previous");
        view->dragOpacityCallback = bound(view.get(), [this](double value) { opacity = value; });
    }

    // Hands the picture back as well, so a test can ask isDisposed() after the view has let go of
    // it.
    std::shared_ptr<ImageBitmapData> display(int width, int height)
    {
        const auto picture = make<ImageBitmapData>("picture", width, height, false, 0xFF336699);
        view->show();
        view->setBitmapData(picture);
        view->activate();
        return picture;
    }
    void down(int finger, double x, double y) { stage().touch(PointerKind::TouchBegin, finger, {x, y}); }
    void go(int finger, double x, double y) { stage().touch(PointerKind::TouchMove, finger, {x, y}); }
    void up(int finger, double x, double y) { stage().touch(PointerKind::TouchEnd, finger, {x, y}); }
    void swipe(double dx, double dy)
    {
        // The first move, of 20, shows the view the direction; dx and dy come on top, so
        // swipe(-400, 0) goes from 500 over 480 to 80. An axis with 0 must stay still, hence the
        // choice of 0, as copysign(20, 0) is 20.
        const QPointF found(500 + std::copysign(dx ? 20 : 0, dx), 500 + std::copysign(dy ? 20 : 0, dy));
        down(first, 500, 500);
        go(first, found.x(), found.y());
        go(first, found.x() + dx, found.y() + dy);
        up(first, found.x() + dx, found.y() + dy);
    }
    // Two fingers around the middle, from one distance to another.
    void pinch(double from, double to)
    {
        // Scales by to / from around (500, 500): pinch(200, 600) makes a picture of 1000 pixels
        // 3000 wide.
        down(first, 500 - from / 2, 500);
        down(second, 500 + from / 2, 500);
        go(first, 500 - to / 2, 500);
        go(second, 500 + to / 2, 500);
        up(second, 500 + to / 2, 500);
        up(first, 500 - to / 2, 500);
    }
    QRectF box() const { return view->measure(); }
    void expectBox(const QRectF& wanted)
    {
        const QRectF found = box();
        EXPECT_NEAR(found.x(), wanted.x(), 0.01);
        EXPECT_NEAR(found.y(), wanted.y(), 0.01);
        EXPECT_NEAR(found.width(), wanted.width(), 0.01);
        EXPECT_NEAR(found.height(), wanted.height(), 0.01);
    }

    std::shared_ptr<Box> background {};
    std::shared_ptr<ZoomPanContainerExtended> view {};
    QStringList heard {};
    double opacity = -1;
};
}

TEST_F(ZoomPanContainerTest, picturesFitOrFillTheViewPort)
{
    struct Case {
        QSize picture;
        ScaleMode mode;
        QRectF box;
    };
    // 2000 x 1000 fits at half its size, which leaves (1000 - 500) / 2 = 250 above; small pictures
    // are enlarged as well. FILL takes the larger factor, 1, and starts at the left edge instead
    // of being centred.
    for (const Case& one : {
             Case {{2000, 1000}, ScaleMode::FIT, {0, 250, 1000, 500}},
             Case {{500, 250}, ScaleMode::FIT, {0, 250, 1000, 500}},
             Case {{300, 600}, ScaleMode::FIT, {250, 0, 500, 1000}},
             Case {{2000, 1000}, ScaleMode::FILL, {0, 0, 2000, 1000}},
         }) {
        SCOPED_TRACE(testing::Message() << one.picture.width() << " x " << one.picture.height());
        view->setScaleMode(one.mode);
        display(one.picture.width(), one.picture.height());
        expectBox(one.box);
    }
}

TEST_F(ZoomPanContainerTest, whatFittedTheOldViewPortFitsTheNewOne)
{
    display(2000, 1000);
    const auto resize = [this](int width, int height) {
        view->setViewportSize(width, height);
        seconds(0.5);
    };
    resize(1600, 1000);
    expectBox({0, 100, 1600, 800});
    resize(1000, 1000);
    expectBox({0, 250, 1000, 500});
    // What the user has enlarged stays so.
    pinch(200, 400);
    seconds(0.5);
    resize(1600, 1000);
    resize(1000, 1000);
    EXPECT_NEAR(box().width(), 2000, 1);
}

TEST_F(ZoomPanContainerTest, aMatrixCentresTheObjectOnTheRectangle)
{
    // Fitting 400 x 200 takes 0.25 and leaves 25 above; filling takes 0.5 and hangs over by 50 on
    // either side. The matrix passed in is changed and is itself what comes back.
    for (const auto& [fills, box] : {std::pair {false, QRectF(0, 25, 100, 50)}, {true, QRectF(-50, 0, 200, 100)}}) {
        Matrix matrix;
        EXPECT_EQ(&view->fitIntoRect(matrix, 400, 200, 100, 100, fills), &matrix);
        EXPECT_EQ(matrix.map(QRectF(0, 0, 400, 200)), box);
    }
}

TEST_F(ZoomPanContainerTest, theSecondTapZoomsToTheNaturalSizeAndTheNextTwoBack)
{
    display(3000, 2000);
    tap(500, 500);
    EXPECT_EQ(heard, QStringList {"tap"});
    tap(500, 500);
    seconds(0.4);
    // Natural size about the middle: 500 - 3000 / 2 = -1000 and 500 - 2000 / 2 = -500.
    expectBox({-1000, -500, 3000, 2000});
    seconds(0.5);
    tap(500, 500);
    tap(500, 500);
    seconds(0.4);
    expectBox({0, 500 - 1000 / 3.0, 1000, 2000 / 3.0});
    // The first tap of a pair is reported at once, the second only zooms.
    EXPECT_EQ(heard, (QStringList {"tap", "tap"}));

    // Slow taps stay single ones.
    seconds(0.6);
    tap(500, 500);
    seconds(0.6);
    tap(500, 500);
    EXPECT_EQ(heard.size(), 4);

    // Smaller by nature than it lies there already.
    seconds(0.6);
    display(200, 100);
    tap(500, 500);
    tap(500, 500);
    seconds(0.4);
    expectBox({0, 250, 1000, 500});
}

TEST_F(ZoomPanContainerTest, aTapOnAControlIsNoTapOnTheBackground)
{
    display(1000, 1000);
    const auto button = make<Sprite>();
    button->graphics().beginFill(0);
    button->graphics().drawRect(0, 0, 200, 200);
    stage().addChild(button);
    tap(100, 100);
    EXPECT_TRUE(heard.isEmpty());
}

TEST_F(ZoomPanContainerTest, aRestingFingerIsALongPressAndNothingElse)
{
    display(1000, 1000);
    down(first, 500, 500);
    seconds(0.9);
    up(first, 500, 500);
    EXPECT_EQ(heard, QStringList {"long press"});

    down(first, 500, 500);
    go(first, 501, 500);
    seconds(0.9);
    up(first, 501, 500);
    EXPECT_EQ(heard.size(), 1);
}

TEST_F(ZoomPanContainerTest, pulledUpOrDownItFadesAndCloses)
{
    const auto picture = display(1000, 500);
    // Closing takes about two finger sizes: far lies 20 beyond that, far - 40 lies 20 short of it.
    const double far = 2 * Config::FINGER_SIZE() + 20;
    down(first, 500, 500);
    go(first, 505, 516);
    // The move that settles the direction does not shift the picture; later ones count from y 516,
    // and their x is ignored.
    expectBox({0, 250, 1000, 500});
    // Opacity falls from 1 at 100 to 0.1 at 280 and stays there: 190 is halfway, 1 - 0.9 * 90 /
    // 180 = 0.55.
    for (auto [way, wanted] : {std::pair {100.0, 1.0}, {190.0, 0.55}, {280.0, 0.1}, {400.0, 0.1}}) {
        go(first, 560, 516 + way);
        EXPECT_NEAR(opacity, wanted, 1e-9) << way;
        expectBox({0, 250 + way, 1000, 500});
    }

    // Not far enough: back to its place and to full opacity.
    go(first, 500, 516 + far - 40);
    up(first, 500, 516 + far - 40);
    seconds(0.45);
    expectBox({0, 250, 1000, 500});
    EXPECT_EQ(opacity, 1);
    EXPECT_TRUE(heard.isEmpty());

    // Nor does a double tap on the way back leave it see-through.
    down(first, 500, 500);
    go(first, 500, 516);
    go(first, 500, 706);
    up(first, 500, 706);
    EXPECT_LT(opacity, 1);
    tap(500, 500);
    tap(500, 500);
    seconds(0.45);
    EXPECT_EQ(opacity, 1);
    heard.clear();

    swipe(0, far);
    // The callback does not come when the finger is lifted but a moment later, when the view has
    // finished closing.
    EXPECT_TRUE(heard.isEmpty());
    seconds(0.35);
    EXPECT_EQ(heard, QStringList {"closed"});
    EXPECT_TRUE(picture->isDisposed());
    EXPECT_FALSE(view->getBitmapData());
}

TEST_F(ZoomPanContainerTest, aDriverTakesItsPictureBackWhenItCloses)
{
    const auto picture = display(1000, 500);
    // Left alone, the view disposes of its picture on closing; a callback that takes it out with
    // null keeps it alive for its owner.
    view->closeCallback = bound(view.get(), [this] { view->setBitmapData(nullptr); });
    pressKey("escape");
    seconds(0.35);
    EXPECT_FALSE(picture->isDisposed());
}

TEST_F(ZoomPanContainerTest, thrownAcrossItTurnsThePage)
{
    // One finger size is the limit: far is 20 over it, far - 40 is 20 under it. Leftwards asks for
    // the next picture, rightwards for the previous one.
    const double far = Config::FINGER_SIZE() + 20;
    display(1000, 500);
    swipe(-far, 0);
    swipe(-(far - 40), 0);
    seconds(0.45);
    expectBox({0, 250, 1000, 500});
    swipe(far, far); // both ways at once count as across
    EXPECT_EQ(heard, (QStringList {"next", "previous"}));

    stage().wheel({500, 500}, -1);
    stage().wheel({500, 500}, 1);
    EXPECT_EQ(heard, (QStringList {"next", "previous", "previous", "next"}));
}

TEST_F(ZoomPanContainerTest, aFingerThatTheSystemTakesTurnsNoPage)
{
    display(1000, 500);
    press(500, 500);
    for (const double x : {450, 400, 200})
        move(x, 500);
    takeFingers();
    seconds(0.45);
    expectBox({0, 250, 1000, 500});
    EXPECT_EQ(heard, QStringList());
}

TEST_F(ZoomPanContainerTest, zoomedItTurnsThePageFromItsEdgeAlone)
{
    display(1000, 1000);
    pinch(200, 600);
    seconds(0.45);
    expectBox({-1000, -1000, 3000, 3000});
    swipe(-400, 0);
    seconds(0.45);
    // A zoomed picture also follows the 20 that start the swipe: -1000 - 420 = -1420.
    expectBox({-1420, -1000, 3000, 3000});
    EXPECT_TRUE(heard.isEmpty());

    swipe(-900, 0); // over the edge, and back to it
    seconds(0.45);
    // The right edge is reached at 1000 - 3000 = -2000, while the swipe of 920 led on to -2340.
    // Crossing the edge turns no page; the next swipe, which starts there, does.
    expectBox({-2000, -1000, 3000, 3000});
    EXPECT_TRUE(heard.isEmpty());
    swipe(-400, 0);
    EXPECT_EQ(heard, QStringList {"next"});
}

TEST_F(ZoomPanContainerTest, twoFingersZoomWithinLimits)
{
    display(1000, 1000); // at most four times its size
    down(first, 400, 500);
    down(second, 600, 500);
    down(third, 900, 900);
    go(third, 100, 100);
    go(second, 800, 500);
    // The distance has grown from 200 to 400, so the size doubles, and around the first finger the
    // left edge comes to 400 - 400 * 2 = -400. The third finger changes nothing.
    expectBox({-400, -500, 2000, 2000}); // the point under the first finger stays there
    go(second, 950, 500);
    go(second, 1250, 500);
    // 550 / 200 = 2.75 was taken; 850 / 200 = 4.25 is over the limit and is refused whole instead
    // of being cut to 4. It leaves no trace either: back at a distance of 200 the factor is 1
    // again.
    expectBox({-700, -875, 2750, 2750});
    go(second, 600, 500);
    expectBox({0, 0, 1000, 1000});

    go(second, 500, 500);
    up(second, 500, 500);
    up(first, 400, 500);
    EXPECT_LT(box().width(), 600);
    seconds(0.45);
    expectBox({0, 0, 1000, 1000});
}

TEST_F(ZoomPanContainerTest, fingersOnOneSpotLeaveThePictureAlone)
{
    display(1000, 1000);
    down(first, 500, 500);
    down(second, 500.4, 500.4);
    // The fingers start only 0.57 apart, so this move would mean a factor of 500.
    go(second, 700, 700);
    expectBox({0, 0, 1000, 1000});
}

TEST_F(ZoomPanContainerTest, aFingerLetsGoOfAPictureThatIsReplaced)
{
    display(100, 100);
    down(first, 500, 500);
    display(1000, 1000);
    go(first, 500, 600);
    expectBox({0, 0, 1000, 1000});
}

TEST_F(ZoomPanContainerTest, aPictureStoppedOnItsWayGoesOnAfterALongPress)
{
    display(1000, 1000);
    view->setBitmapDataWithTransition(make<ImageBitmapData>("next", 1000, 1000), 1);
    seconds(0.05);
    down(first, 500, 500);
    // The touch has stopped the slide on its way. With the finger still down, it must go on to its
    // end once the long press is over.
    EXPECT_GT(box().x(), 100);
    seconds(1.3);
    expectBox({0, 0, 1000, 1000});
}

TEST_F(ZoomPanContainerTest, aNewPictureSlidesInAndFreesTheOldOne)
{
    const auto old = display(1000, 500);
    view->setBitmapDataWithTransition(make<ImageBitmapData>("next", 500, 500), 1);
    EXPECT_TRUE(old->isDisposed());
    expectBox({1000, 0, 1000, 1000});
    seconds(0.45);
    expectBox({0, 0, 1000, 1000});
}

// A phone held upright is turned to the left and back, with a picture that is zoomed and off the middle.
TEST_F(ZoomPanContainerTest, turningTheDeviceKeepsWhatIsInTheMiddle)
{
    stage().resize({1000, 2000});
    view->setViewportSize(1000, 2000);
    display(4000, 4000);
    tap(500, 500);
    tap(500, 500);
    seconds(0.4);
    swipe(200, -300);
    seconds(0.45);
    // The point of the picture, in the view's own coordinates, that lies in the middle of the
    // stage. It stays the same only if the picture turns around that very spot.
    const auto middle = [this] { return view->fromStage({500, 1000}); };
    const QPointF before = middle();

    background->setRotation(90);
    background->setX(1000);
    view->setOrientation("rotatedLeft");
    view->animateImageRotation(2000, 1000, 0, 90);
    // The background has turned at once, so the view starts turned against it and then eases into
    // place. The two cancel out on the stage, where b, the sine part of the matrix, is therefore
    // 0.
    EXPECT_NEAR(view->stageMatrix().b, 0, 1e-9); // nothing has moved on the screen yet
    seconds(0.2);
    EXPECT_NE(view->rotation(), 0);
    EXPECT_NEAR(middle().x(), before.x(), 0.01);
    EXPECT_NEAR(middle().y(), before.y(), 0.01);

    // Back before it has ended: that waits its turn.
    background->setRotation(0);
    background->setX(0);
    view->animateImageRotation(1000, 2000, 90, 0);
    seconds(1.5);
    EXPECT_EQ(view->rotation(), 0);
    EXPECT_EQ(view->viewWidth(), 1000);
    down(first, 500, 500);
    go(first, 510, 500);
    go(first, 530, 500);
    EXPECT_NE(middle(), before) << "hears no touches any more";
    up(first, 530, 500);

    // Left, back and left again: the last one counts, also when the wait for it has just ended.
    view->animateImageRotation(2000, 1000, 0, 90);
    view->animateImageRotation(1000, 2000, 90, 0);
    seconds(0.4);
    view->animateImageRotation(2000, 1000, 0, 90);
    seconds(1.5);
    EXPECT_EQ(view->viewWidth(), 2000);
    view->animateImageRotation(1000, 2000, 90, 0);
    seconds(1.5);

    // A picture that comes meanwhile is shown as the phone is held in the end.
    view->animateImageRotation(2000, 1000, 0, 90);
    view->animateImageRotation(1000, 2000, 90, 0);
    display(500, 500);
    seconds(1.5);
    // The view port ends upright, 1000 x 2000, so the square takes the full width and leaves 500
    // above.
    expectBox({0, 500, 1000, 1000});
}

TEST_F(ZoomPanContainerTest, touchesTurnWithTheDevice)
{
    view->setOrientation("rotatedLeft");
    background->setRotation(90);
    background->setX(1000);
    view->show(true);
    view->setBitmapData(make<ImageBitmapData>("picture", 1000, 500));
    view->activate();
    // Upwards on the turned screen is to the right on the stage.
    down(first, 500, 500);
    go(first, 520, 500);
    go(first, 560, 500);
    // Of the 60, the first 20 settle the direction; the other 40 move the picture up from 250 to
    // 210.
    expectBox({0, 210, 1000, 500});
}

TEST_F(ZoomPanContainerTest, knowsWhichPartOfThePictureIsSeen)
{
    display(1000, 1000);
    view->leftOffset = 40;
    view->topOffset = 100;
    view->setPosition(-60, 20);
    view->setScale(2);
    // View port lengths become picture pixels: (40 + 60) / 2 = 50, (100 - 20) / 2 = 40 and 1000 /
    // 2 = 500.
    EXPECT_EQ(view->getViewportRectForImage(), QRectF(50, 40, 500, 500));
}

TEST_F(ZoomPanContainerTest, tellsWhenNobodyTouchesIt)
{
    display(1000, 1000);
    QStringList activity;
    view->startTrackActivity(bound(view.get(), [&](bool active) { activity += active ? "active" : "quiet"; }));
    seconds(1.1);
    EXPECT_EQ(activity, QStringList {"quiet"});
    down(first, 500, 500);
    go(first, 501, 500);
    seconds(1.1);
    // Touching and moving each report, and so does a second in which the finger only rests:
    // holding still counts as active.
    EXPECT_EQ(activity, (QStringList {"quiet", "active", "active", "active"}));
    up(first, 501, 500);
    seconds(1.1);
    EXPECT_EQ(activity.last(), "quiet");
}
