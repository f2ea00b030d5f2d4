/*
 * Checks a button that parks half outside the right edge of the stage, slides in to its anchor
 * when tapped or dragged, and goes back after a tap or a while. The tests follow the button's
 * first child, which does the sliding, while the button itself stays at the anchor.
 */
#include "gui/button/HidableButton.h"

#include "Config.h"
#include "support/StageTest.h"

class HidableButtonTest : public StageTest {
protected:
    void SetUp() override
    {
        button = make<HidableButton>();
        button->tapCallback = bound(button.get(), [this] { ++taps; });
        button->activate();
        stage().addChild(button);
        standAt(700);
    }

    void standAt(int y)
    {
        // 480 is the stage's width; the anchor leaves a finger size and a double margin to the
        // right edge.
        anchor = QPoint(480 - Config::FINGER_SIZE() - Config::DOUBLE_MARGIN(), y);
        button->setPosition(anchor.x(), anchor.y());
    }
    QPointF place() const { return button->childAt(0)->toStage({0, 0}); }
    // Parked means that half a finger size is still on the stage.
    bool isParked() const { return place().x() == 480 - Config::FINGER_SIZE() / 2; }
    // Aims from the sliding child's current place, so it hits the button parked or slid in.
    void tapIt() { tap(place().x() + 20, place().y() + 30); }

    std::shared_ptr<HidableButton> button;
    QPoint anchor;
    int taps = 0;
};

TEST_F(HidableButtonTest, theFirstTapSlidesItInAndTheSecondActs)
{
    for (const int y : {700, 100}) {
        standAt(y);
        taps = 0;
        ASSERT_TRUE(isParked());
        tapIt();
        seconds(0.8);
        EXPECT_EQ(place(), QPointF(anchor));
        EXPECT_EQ(taps, 0);
        tapIt();
        EXPECT_EQ(taps, 1) << "at " << y;
        seconds(0.8);
        EXPECT_TRUE(isParked());
    }
}

TEST_F(HidableButtonTest, itParksByItself)
{
    tapIt();
    // Still out after 2.8 seconds and parked by 4, without a tap being counted.
    seconds(2.8);
    EXPECT_FALSE(isParked());
    seconds(1.2);
    EXPECT_TRUE(isParked());
    EXPECT_EQ(taps, 0);
}

TEST_F(HidableButtonTest, aDragToTheLeftBringsItInAndOneToTheRightSendsItAway)
{
    drag(place() + QPointF(20, 30), place() + QPointF(-200, -100));
    EXPECT_LT(place().x(), 330);
    seconds(1);
    EXPECT_EQ(place(), QPointF(anchor));
    drag(place() + QPointF(20, 30), place() + QPointF(60, 400));
    seconds(1);
    EXPECT_TRUE(isParked());
    // The drag also went 370 down, but the height is restored.
    EXPECT_EQ(place().y(), anchor.y());
    EXPECT_EQ(taps, 0);
}

TEST_F(HidableButtonTest, whileItWigglesATapActsAtOnce)
{
    button->startWiggle();
    seconds(0.3);
    // The wiggle comes in to a full finger size, then returns to the parking place, where one tap
    // is enough to act.
    EXPECT_NEAR(place().x(), 480 - Config::FINGER_SIZE(), 1);
    seconds(1);
    EXPECT_NEAR(place().x(), 480 - Config::FINGER_SIZE() / 2, 1);
    tapIt();
    EXPECT_EQ(taps, 1);
}
