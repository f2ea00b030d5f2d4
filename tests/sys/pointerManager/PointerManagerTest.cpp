/*
 * Moves a simulated finger over a square of 100 x 100 at (100, 100) and counts which tap callbacks
 * are told. SetUp() registers onTap() for the square, and the tests add or remove further
 * callbacks and then press, move and release.
 */
#include "sys/pointerManager/PointerManager.h"
#include "Config.h"
#include "support/StageTest.h"

class PointerManagerTest : public StageTest {
protected:
    class Listener : public Object {
    public:
        void onTap() { ++taps; }
        void onOtherTap() { ++otherTaps; }
        int taps = 0;
        int otherTaps = 0;
    };

    void SetUp() override
    {
        view->graphics().beginFill(0x00AA00);
        view->graphics().drawRect(0, 0, 100, 100);
        view->setPosition(100, 100);
        stage().addChild(view);
        PointerManager::addTap(view.get(), bind<&Listener::onTap>(listener.get()));
    }

    const double finger = Config::FINGER_SIZE();
    const std::shared_ptr<Sprite> view = make<Sprite>();
    const std::shared_ptr<Listener> listener = make<Listener>();
};

TEST_F(PointerManagerTest, aTapMayWanderByLessThanAFinger)
{
    struct Case {
        const char* what;
        std::vector<QPointF> moves; // in fingers, from the press
        QPointF release;
        int taps;
    };
    // The press at x = 190 is 10 short of the right edge, so a small way already leaves the view.
    // What counts is the straight line: 0.75 both ways is about 1.06 fingers and too far, though
    // neither way alone is. Having once been too far spoils the tap for good, but a release
    // without any move is not measured.
    const Case cases[] = {
        {"released outside the view", {{0.9, 0}}, {0.9, 0}, 1},
        {"went too far and came back", {{1.5, 0}, {0, 0}}, {0, 0}, 0},
        {"too far in a straight line", {{0.75, 0.75}}, {0.75, 0.75}, 0},
        {"no move was ever reported", {}, {3, 0}, 1},
    };
    for (const Case& row : cases) {
        listener->taps = 0;
        press(190, 150);
        for (const QPointF& way : row.moves)
            move(190 + way.x() * finger, 150 + way.y() * finger);
        release(190 + row.release.x() * finger, 150 + row.release.y() * finger);
        EXPECT_EQ(listener->taps, row.taps) << row.what;
    }
}

TEST_F(PointerManagerTest, eachCallbackIsToldOnceUntilItIsRemoved)
{
    // SetUp() has added this one already, and an equal binding must not count twice.
    PointerManager::addTap(view.get(), bind<&Listener::onTap>(listener.get()));
    PointerManager::addTap(view.get(), bind<&Listener::onOtherTap>(listener.get()));
    tap(150, 150);
    EXPECT_EQ(listener->taps, 1);
    EXPECT_EQ(listener->otherTaps, 1);

    press(150, 150);
    // Removed between press and release, so it must miss the tap that is under way.
    PointerManager::removeTap(view.get(), bind<&Listener::onTap>(listener.get()));
    release(150, 150);
    EXPECT_EQ(listener->taps, 1);
    EXPECT_EQ(listener->otherTaps, 2);
}

TEST_F(PointerManagerTest, aTapMayEndItsOwnListener)
{
    const auto once = bound(listener.get(), [this] {
        PointerManager::removeTap(view.get(), bind<&Listener::onTap>(listener.get()));
        view->removeFromParent();
    });
    PointerManager::addTap(view.get(), once);
    tap(150, 150);
    // The first tap reached onTap() before both it and the view were taken away, so this one finds
    // nobody.
    tap(150, 150);
    EXPECT_EQ(listener->taps, 1);
}
