/*
 * Checks the lightbox header through simulated taps: its title, the buttons of its actions and its
 * back signal. The fixture puts a header of 1000 by 100 on the test stage, and actions that count
 * their runs tell which button a tap has hit.
 */
#include "gui/lightbox/LightboxHeader.h"

#include "data/screenAction/ScreenAction.h"
#include "support/StageTest.h"
#include "sys/photoGaleryManager/FilesSaveUtility.h"

namespace {
class Noted : public ScreenAction {
public:
    explicit Noted(int& count)
        : m_count(count)
    {
        setIconClass(IconId::DeleteIcon);
    }
    bool isPossible() const override { return possible; }
    // A run after disposal adds 100 instead of 1, so an action freed too early shows as a wrong
    // count.
    void execute() override { m_count += disposed ? 100 : 1; }

    bool possible = true;

private:
    int& m_count;
};

class LightboxHeaderTest : public StageTest {
protected:
    LightboxHeaderTest()
    {
        pose("ios", 320, {1000, 1600});
        header = make<LightboxHeader>(1000, 100);
        stage().addChild(header);
    }

    std::shared_ptr<LightboxHeader> header {};
    int first = 0;
    int second = 0;
};
}

TEST_F(LightboxHeaderTest, runsItsActionsFromTheRightEndOn)
{
    const auto one = make<Noted>(first);
    const auto two = make<Noted>(second);
    header->setData("Lake", {one, two});
    tap(950, 50);
    EXPECT_EQ(first, 1);
    // Buttons are as wide as the header is high: the first spans x 900 to 1000, the second 800 to
    // 900, so 805 hits it and 795 hits nothing.
    tap(805, 95);
    EXPECT_EQ(second, 1);
    tap(795, 50);
    EXPECT_EQ(first + second, 2);

    // Drawn anew they still work.
    FilesSaveUtility::signalOnImageSaved.invoke();
    header->setSize(900, 100);
    tap(850, 50);
    EXPECT_EQ(first, 2);

    header->deactivate();
    tap(850, 50);
    EXPECT_EQ(first, 2);
    header->activate();

    // A null title keeps the old one, while the list of actions is replaced.
    header->setData({}, {two});
    EXPECT_TRUE(sees("Lake"));
    tap(850, 50);
    EXPECT_EQ(second, 2);
    header->clear();
    EXPECT_FALSE(sees("Lake"));
    tap(850, 50);
    EXPECT_EQ(second, 2);
}

TEST_F(LightboxHeaderTest, anActionWaitsUntilItIsPossible)
{
    const auto action = make<Noted>(first);
    action->possible = false;
    header->setData("Lake", {action});
    header->activate();
    tap(950, 50);
    EXPECT_EQ(first, 0);
    action->possible = true;
    header->updateButtons();
    tap(950, 50);
    EXPECT_EQ(first, 1);
}

TEST_F(LightboxHeaderTest, worksInATurnedView)
{
    header->setData("Lake", {make<Noted>(first)});
    header->setSize(1600, 100, ViewTurn::of("rotatedLeft"));
    header->setRotation(90);
    header->setX(1000);
    // Turned by 90 degrees and moved by 1000, local (x, y) lies at (1000 - y, x) on the stage, so
    // this tap is local (1550, 50), in the last 100 of 1600.
    tap(950, 1550);
    EXPECT_EQ(first, 1);
    int backs = 0;
    header->S_ON_BACK.add(bound(header.get(), [&] { ++backs; }));
    tap(950, 50 + ViewTurn::of("rotatedLeft").leftGap);
    EXPECT_EQ(backs, 1);
}
