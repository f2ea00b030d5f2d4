#include "platform/Delayed.h"
#include "support/StageTest.h"

// What every other test relies on.
class StageTestTest : public StageTest {};

TEST_F(StageTestTest, aPressReachesWhatIsDrawnThereAndTimePassesOnlyInFrames)
{
    const auto button = make<Sprite>();
    button->graphics().beginFill(0xFF0000);
    button->graphics().drawRect(0, 0, 100, 50);
    button->setPosition(20, 30);
    stage().addChild(button);

    int presses = 0;
    int calls = 0;
    button->addPointer(PointerKind::Down, bound(button.get(), [&presses] { ++presses; }));
    tap(30, 40);
    tap(10, 10);
    EXPECT_EQ(presses, 1);

    Delayed::seconds(0.5, bound(button.get(), [&calls] { ++calls; }));
    seconds(0.4);
    EXPECT_EQ(calls, 0);
    seconds(0.2);
    EXPECT_EQ(calls, 1);
}
