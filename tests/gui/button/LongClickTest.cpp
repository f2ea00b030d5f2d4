/*
 * Holds simulated presses on a square of 100 by 100 and counts how often the long click is
 * reported. SetUp builds the square and its detector anew for each test, and both tests judge by
 * the shared counter.
 */
#include "gui/button/LongClick.h"

#include "support/StageTest.h"

class LongClickTest : public StageTest {
protected:
    void SetUp() override
    {
        view = make<Sprite>();
        view->graphics().beginFill(0);
        view->graphics().drawRect(0, 0, 100, 100);
        stage().addChild(view);
        detector = make<LongClick>(view, bound(view.get(), [this] { ++calls; }));
    }

    std::shared_ptr<Sprite> view;
    std::shared_ptr<LongClick> detector;
    int calls = 0;
};

TEST_F(LongClickTest, onlyAPressHeldOnTheViewCounts)
{
    struct Case {
        QPointF from;
        QPointF to;
        double held;
        int calls;
    };
    for (const Case& one : {
             Case {{50, 50}, {50, 50}, 1.1, 1},
             Case {{50, 50}, {50, 50}, 0.9, 0},
             Case {{50, 50}, {150, 50}, 1.1, 0},
             Case {{150, 50}, {50, 50}, 1.1, 0},
         }) {
        // The same detector serves all four cases, so the count has to start from zero before each
        // press.
        calls = 0;
        press(one.from.x(), one.from.y());
        move(one.to.x(), one.to.y());
        seconds(one.held);
        release(one.to.x(), one.to.y());
        // A call that came late, after the release, would still be counted here.
        seconds(1);
        EXPECT_EQ(calls, one.calls) << one.from.x() << ' ' << one.to.x() << ' ' << one.held;
    }
}

TEST_F(LongClickTest, nothingComesForAHiddenViewOrAfterTheEnd)
{
    press(50, 50);
    view->setVisible(false);
    seconds(1.1);
    view->setVisible(true);
    release(50, 50);
    press(50, 50);
    detector->dispose();
    seconds(1.1);
    EXPECT_EQ(calls, 0);
}
