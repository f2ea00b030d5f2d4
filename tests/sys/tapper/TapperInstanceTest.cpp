/*
 * Drives a TapperInstance with simulated fingers and a mouse wheel, and checks both where the
 * column ends up and what its owner is told. The owner writes each callback as a word into a list,
 * which the tests take and empty between steps. Coasting after a release runs over frames, so
 * positions are read either right after the release or after some seconds.
 */
#include "sys/tapper/TapperInstance.h"
#include "Config.h"
#include "support/StageTest.h"

// A column that can be dragged up and down within a box of 300 x 600.
class TapperInstanceTest : public StageTest {
protected:
    class Owner : public Object {
    public:
        void onMove(bool stopped) { calls += stopped ? "stopped" : "moved"; }
        void onTap() { calls += "tap"; }
        void onHold() { calls += "hold"; }
        void onSwipe(double speed) { calls += speed > 0 ? "swipe left" : "swipe right"; }
        void onUp() { calls += "up"; }
        void onOpposite(double way, bool stopped)
        {
            calls += stopped ? "opposite stopped" : "opposite";
            oppositeWay = way;
        }
        QStringList calls {};
        double oppositeWay = 0;
    };

    void SetUp() override
    {
        stage().addChild(box);
        box->addChild(column);
        make({300, 600});
    }

    void make(QSize size, bool fading = true)
    {
        // The former tapper has to go first, or two of them would drag the same column.
        if (tapper)
            tapper->dispose();
        // The global make needs its colons here, as the method of the same name hides it.
        tapper = ::make<TapperInstance>(
            &stage(), column, bind<&Owner::onMove>(owner.get()), size, QStringLiteral("Y"), fading);
        tapper->setTapCallback(bind<&Owner::onTap>(owner.get()));
        tapper->setSwipeCallBack(bind<&Owner::onSwipe>(owner.get()));
        tapper->setUpCallback(bind<&Owner::onUp>(owner.get()));
        tapper->S_MOVING_OPPOSITE.add(bind<&Owner::onOpposite>(owner.get()));
        tapper->activate();
    }

    QStringList taken()
    {
        QStringList calls = std::exchange(owner->calls, {});
        // How many moves are reported depends on the frames that pass, so repeated words are
        // dropped; what remains is the order in which they first came.
        calls.removeDuplicates();
        return calls;
    }

    const double finger = Config::FINGER_SIZE();
    const std::shared_ptr<Sprite> box = ::make<Sprite>();
    const std::shared_ptr<Sprite> column = ::make<Sprite>();
    const std::shared_ptr<Owner> owner = ::make<Owner>();
    std::shared_ptr<TapperInstance> tapper {};
};

TEST_F(TapperInstanceTest, onlyPressesWithinTheBoundsCount)
{
    // The far edges lie outside: 299 and 599 are the last points that count in a box of 300 x 600.
    for (auto [x, y, taps] : {std::tuple {0, 0, 1}, {299, 599, 1}, {300, 10, 0}, {10, 600, 0}}) {
        tap(x, y);
        EXPECT_EQ(taken().count("tap"), taps) << x << ' ' << y;
    }
    // An empty size takes no press at all until setBounds gives it one.
    make({0, 0});
    tap(10, 10);
    EXPECT_EQ(taken(), QStringList());
    tapper->setBounds({300, 600});
    tap(10, 10);
    EXPECT_EQ(taken(), (QStringList {"up", "tap"}));
}

TEST_F(TapperInstanceTest, aMovedViewIsDraggedWhereItStandsNow)
{
    // The box now begins at y 400, so a tap at 399 misses it by one.
    box->setPosition(0, 400);
    tap(10, 399);
    EXPECT_EQ(taken(), QStringList());
    drag({10, 990}, {10, 500});
    EXPECT_LT(column->y(), -300);
    // The column may still coast after the drag, and its calls must not mix with the next check.
    seconds(2);
    taken();
    // Off the stage, the column no longer takes a tap where it stood.
    box->removeFromParent();
    tap(10, 500);
    EXPECT_EQ(taken(), QStringList());
}

TEST_F(TapperInstanceTest, aSlowDragFollowsTheFingerFromWhereItBegan)
{
    press(100, 100);
    move(100, 100 + finger * 0.8);
    EXPECT_EQ(column->y(), 0);
    // This move is long enough to begin the drag, and the column is measured from here: 260 - 200
    // gives 60, not the 160 since the press.
    move(100, 200);
    EXPECT_EQ(column->y(), 0);
    move(100, 260);
    EXPECT_EQ(column->y(), 60);
    // The rest before the release takes the speed away, so the column stops at 60 instead of
    // coasting.
    seconds(0.4);
    release(100, 260);
    EXPECT_EQ(taken(), (QStringList {"moved", "up", "stopped"}));
    frames(5);
    EXPECT_EQ(column->y(), 60);
}

TEST_F(TapperInstanceTest, aFlickCoastsUntilItRestsOrIsPressed)
{
    drag({100, 500}, {100, 200}, 150);
    const double released = column->y();
    EXPECT_TRUE(tapper->isFrame);
    taken();
    seconds(2);
    EXPECT_LT(column->y(), released - 50);
    EXPECT_FALSE(tapper->isFrame);
    // Counted in the raw list, because taken() would hide a second "stopped".
    EXPECT_EQ(owner->calls.count("stopped"), 1);
    EXPECT_EQ(owner->calls.last(), "stopped");

    drag({100, 500}, {100, 200}, 150);
    taken();
    press(100, 300);
    const double caught = column->y();
    frames(10);
    EXPECT_EQ(column->y(), caught);
    // Catching a coasting column is not reported, not even as a stop.
    EXPECT_EQ(taken(), QStringList());
    release(100, 300);

    // Without fading the same flick ends with the release.
    make({300, 600}, false);
    drag({100, 500}, {100, 200}, 150);
    EXPECT_FALSE(tapper->isFrame);
}

TEST_F(TapperInstanceTest, dragsAcrossTheAxisGoToWhoListensForThem)
{
    drag({50, 100}, {50 + finger * 3, 110}, 200);
    // While nobody listens for the other axis, a drag along it still ends as a tap.
    EXPECT_EQ(taken(), (QStringList {"up", "tap"}));

    tapper->listenOppositeMoving(true);
    drag({50, 100}, {50 + finger * 3, 110}, 200);
    EXPECT_EQ(taken(), (QStringList {"opposite", "up", "opposite stopped", "swipe right"}));
    // The way is negative for a finger that goes to the right, and the last report keeps it after
    // a normal release.
    EXPECT_LT(owner->oppositeWay, -finger);
    EXPECT_EQ(column->y(), 0);
    EXPECT_FALSE(tapper->isFrame);
}

TEST_F(TapperInstanceTest, aLockedObjectStaysWhereItIs)
{
    tapper->setLockMove(true);
    drag({100, 500}, {100, 200}, 150);
    frames(5);
    // The owner still hears of the moves, but the locked column neither shifts nor gathers speed,
    // and no stop follows.
    EXPECT_EQ(taken(), (QStringList {"moved", "up"}));
    EXPECT_EQ(column->y(), 0);
    EXPECT_EQ(tapper->primarySpeed(), 0);

    // Let go during a press, it follows the finger but does not coast.
    press(100, 500);
    tapper->setLockMove(false);
    move(100, 400);
    move(100, 200);
    release(100, 200);
    EXPECT_FALSE(tapper->isFrame);
    EXPECT_LT(column->y(), -100);
}

TEST_F(TapperInstanceTest, aHoldComesWhileTheFingerIsStillDown)
{
    press(100, 100);
    seconds(1.1);
    release(100, 100);
    // Without a hold callback a long press remains a tap, told at the release.
    EXPECT_EQ(taken(), (QStringList {"up", "tap"}));

    tapper->setHoldCallback(bind<&Owner::onHold>(owner.get()));
    press(100, 100);
    seconds(1.1);
    // With one, "up" and "hold" come while the finger is down, and the release afterwards has
    // nothing left to tell.
    EXPECT_EQ(taken(), (QStringList {"up", "hold"}));
    release(100, 100);
    EXPECT_EQ(taken(), QStringList());
}

TEST_F(TapperInstanceTest, aStoppedPressMovesAndReportsNothing)
{
    press(100, 100);
    move(100, 200);
    move(100, 210);
    taken();
    tapper->stop();
    move(100, 230);
    release(100, 230);
    // The drag began at 200 and reached 210, which makes 10; the move to 230 came after the stop
    // and is ignored.
    EXPECT_EQ(column->y(), 10);
    EXPECT_EQ(taken(), QStringList());
    drag({100, 200}, {100, 400}, 1000);
    EXPECT_GT(column->y(), 100) << "the next press drags again";
}

TEST_F(TapperInstanceTest, aFingerThatTheSystemTakesLeavesTheObjectAtRest)
{
    tapper->setHoldCallback(bind<&Owner::onHold>(owner.get()));
    press(100, 100);
    takeFingers();
    seconds(1.2);
    // Neither a hold nor a tap may follow once the system has taken the finger, even after the
    // time for a hold has passed.
    EXPECT_EQ(taken(), (QStringList {"up", "stopped"}));

    press(100, 500);
    move(100, 400);
    frames();
    move(100, 200);
    takeFingers();
    EXPECT_EQ(taken(), (QStringList {"moved", "up", "stopped"}));
    // Released by the finger, a move this fast would coast.
    EXPECT_FALSE(tapper->isFrame);

    tapper->listenOppositeMoving(true);
    press(50, 100);
    move(50 + finger, 100);
    frames();
    move(50 + finger * 3, 100);
    takeFingers();
    EXPECT_EQ(taken(), (QStringList {"opposite", "up", "opposite stopped"}));
    // The last way told is 0, unlike after a normal release, so a listener that shifts its view by
    // it puts the view back.
    EXPECT_EQ(owner->oppositeWay, 0);
}

TEST_F(TapperInstanceTest, itsOwnerMayDisposeItInAnyCallback)
{
    // "up" comes before "tap", so the tapper is disposed halfway through the release and must not
    // go on to the tap callback. The empty list at the end covers both taps.
    tapper->setUpCallback(bind<&TapperInstance::dispose>(tapper.get()));
    tap(100, 100);
    EXPECT_TRUE(tapper->isDisposed());
    tapper->setTapCallback(bind<&Owner::onTap>(owner.get()));
    tapper->dispose();
    tap(100, 100);
    EXPECT_EQ(taken(), QStringList());
}

TEST_F(TapperInstanceTest, theWheelScrollsWhatLiesBelowADesktopsMouse)
{
    stage().wheel({100, 650}, 3);
    frames(3);
    EXPECT_EQ(column->y(), 0);
    // A stop ends the current movement but must not keep the wheel from scrolling afterwards.
    tapper->stop(); // as a form does that brings a field into sight
    stage().wheel({100, 100}, 3);
    frames(3);
    EXPECT_GT(column->y(), 50);
}
