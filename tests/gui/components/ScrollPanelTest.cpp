/*
 * Scrolls a panel of 300 by 400 filled with rows 100 high and checks its position, which rows are
 * visible, and how it deals with drags, fields in use and the keyboard. Most drags go through
 * pullBy, which leaves the pointer down so that a test can look at the position before letGo ends
 * the gesture. Positions count from the top of the content, so a negative one means it is pulled
 * down past its beginning.
 */
#include "gui/components/ScrollPanel.h"

#include "Config.h"
#include "gui/input/Input.h"
#include "support/StageTest.h"

class ScrollPanelTest : public StageTest {
protected:
    static constexpr int rowHeight = 100;

    void SetUp() override
    {
        panel->setWidthAndHeight(300, 400);
        stage().addChild(panel->view());
        panel->enable();
    }

    void addRows(int count)
    {
        for (int i = 0; i < count; ++i) {
            const auto row = make<Sprite>();
            row->graphics().beginFill(0x808080);
            row->graphics().drawRect(0, 0, 200, rowHeight);
            row->setY(i * rowHeight);
            rows.push_back(row);
            panel->addObject(row);
        }
    }

    QString visibleRows() const
    {
        QString visible;
        for (const auto& row : rows)
            visible += row->visible() ? 'x' : '.';
        return visible;
    }

    // Slow enough not to coast; the way that makes it a drag does not count.
    void pullBy(double pixels)
    {
        // One pixel more than the way that starts a drag. The first move uses it up, so that the
        // second scrolls by just the pixels asked for.
        const double start = 0.8 * Config::FINGER_SIZE() + 1;
        const double sign = pixels < 0 ? -1 : 1;
        press(50, 200);
        move(50, 200 + sign * start);
        move(50, 200 + sign * start + pixels);
        // Lets the speed die away before the release; the pointer stays down until letGo.
        seconds(0.7);
    }
    void letGo() { release(stage().pointer().x(), stage().pointer().y()); }

    const std::shared_ptr<ScrollPanel> panel = make<ScrollPanel>();
    std::vector<std::shared_ptr<Sprite>> rows {};
};

TEST_F(ScrollPanelTest, rowsOutOfSightAreHidden)
{
    addRows(8);
    EXPECT_EQ(visibleRows(), "xxxx....");
    panel->scrollToPosition(150);
    // The view covers 150 to 550, which cuts the second and the sixth row, and a row seen in part
    // stays visible.
    EXPECT_EQ(visibleRows(), ".xxxxx..");
    // Beyond the end, so it is held at 800 - 400 = 400.
    panel->scrollToPosition(5000);
    EXPECT_EQ(visibleRows(), "....xxxx");
    EXPECT_EQ(panel->getPositionY(), 400);
    EXPECT_TRUE(panel->isItemVisible(*rows[4]));
    // This row ends at 400, just where the view begins, and touching the edge is not being
    // visible.
    EXPECT_FALSE(panel->isItemVisible(*rows[3]));
    panel->removeObject(rows[7]);
    panel->removeObject(rows[6]);
    frames(15);
    EXPECT_EQ(rows[7]->parent(), nullptr);
}

TEST_F(ScrollPanelTest, contentThatBeginsBelowTheTopIsSeenToItsEnd)
{
    addRows(4);
    EXPECT_TRUE(panel->fitInScrollArea());
    for (const auto& row : rows)
        row->setY(row->y() + 50);
    panel->update();
    // The lower edge of the last row, 350 + 100, and not the sum of the heights. The way to scroll
    // is thus 450 - 400 = 50, and 80 with the room of 30 below.
    EXPECT_EQ(panel->itemsHeight(), 450);
    pullBy(-200);
    letGo();
    seconds(1);
    EXPECT_EQ(panel->getPositionY(), 50);
    EXPECT_TRUE(panel->isItemVisible(*rows[3]));
    panel->setRoomBelow(30);
    panel->scrollToBottom();
    EXPECT_EQ(panel->getPositionY(), 80);
}

TEST_F(ScrollPanelTest, whatIsDrawnFarBelowItsPlaceStays)
{
    const auto lines = make<Sprite>();
    // The sprite itself stands at 0 but its line is drawn at 700, so its visibility must go by
    // what is drawn.
    lines->graphics().fillRect(0, 700, 300, 2, 0);
    panel->addObject(lines);
    EXPECT_FALSE(lines->visible());
    panel->scrollToBottom();
    EXPECT_TRUE(lines->visible());
}

TEST_F(ScrollPanelTest, pulledPastAnEndItFollowsReluctantlyAndComesBack)
{
    addRows(8);
    pullBy(100);
    // Past an end the content follows by 60 percent of the pull: 100 pixels give 60, here above
    // the top and below at the other end 400 + 60.
    EXPECT_EQ(panel->getPositionY(), -60);
    letGo();
    frames(40);
    EXPECT_EQ(panel->getPositionY(), 0);

    panel->scrollToBottom();
    pullBy(-100);
    EXPECT_EQ(panel->getPositionY(), 460);
    letGo();
    frames(40);
    EXPECT_EQ(panel->getPositionY(), 400);
}

TEST_F(ScrollPanelTest, fastDragCoasts)
{
    addRows(30);
    drag({50, 350}, {50, 150}, 100);
    const int atRelease = panel->getPositionY();
    seconds(2);
    EXPECT_GT(panel->getPositionY(), atRelease + 20);
    // From here on even a fast drag must leave the position alone.
    panel->disable();
    const int now = panel->getPositionY();
    drag({50, 350}, {50, 150}, 100);
    seconds(1);
    EXPECT_EQ(panel->getPositionY(), now);
}

TEST_F(ScrollPanelTest, caughtBeyondItsEndItComesBack)
{
    addRows(8);
    // The tap goes first, because after disable() the panel would no longer follow the drag of a
    // second round.
    for (const bool byTap : {true, false}) {
        drag({50, 150}, {50, 350}, 60);
        frames(2);
        EXPECT_LT(panel->getPositionY(), 0);
        byTap ? tap(50, 200) : panel->disable();
        seconds(0.5);
        EXPECT_EQ(panel->getPositionY(), 0) << byTap;
    }
}

TEST_F(ScrollPanelTest, whatFitsStaysWhereItIs)
{
    addRows(4);
    EXPECT_TRUE(panel->fitInScrollArea());
    pullBy(100);
    // Checked with the pointer still down: content of just the height of the view does not give
    // way even during the pull.
    EXPECT_EQ(panel->getPositionY(), 0);
    letGo();
}

TEST_F(ScrollPanelTest, fieldInUseStaysAboveTheKeyboard)
{
    pose("ios");
    Keyboard::init();
    addRows(6);
    const auto input = make<Input>();
    input->setParams("Surname");
    input->view()->setY(320);
    input->activate();
    panel->addObject(input);
    tap("Surname");
    // Shrinks the view as a keyboard would. The lower edge of the field plus a margin then has to
    // lie at the bottom of the 200 pixels.
    panel->setWidthAndHeight(300, 200);
    EXPECT_EQ(panel->getPositionY(), int(320 + input->height() + Config::DOUBLE_MARGIN() - 200));
    stage().setFocus(nullptr);
    frames(3);
    panel->setWidthAndHeight(300, 400);
    frames(15);
    // Six rows are 600 high, so a view of 400 can go no further than 200.
    EXPECT_EQ(panel->getPositionY(), 200) << "no gap at the end";
}

TEST_F(ScrollPanelTest, theEndOfAFormIsSeenWithTheFieldInUseWhereThereIsRoom)
{
    pose("ios");
    Keyboard::init();
    addRows(5);
    std::vector<std::shared_ptr<Input>> inputs;
    for (const char* label : {"Old", "New"}) {
        inputs.push_back(make<Input>());
        inputs.back()->setParams(label);
        // The field is already in the vector, so the two stand at 100 and 200.
        inputs.back()->view()->setY(inputs.size() * rowHeight);
        inputs.back()->activate();
        panel->addObject(inputs.back());
    }
    tap("Old");
    stage().setKeyboardHeight(300);
    frames(3);
    panel->setWidthAndHeight(300, 320);
    EXPECT_EQ(panel->getPositionY(), 0);
    tap("New");
    frames(3);
    // The end of the form, 500 - 320. The field at 200 is still in view there, whereas the one at
    // 100 would be cut off at the top, which is why the position stayed 0 for it.
    EXPECT_EQ(panel->getPositionY(), 180);
}

TEST_F(ScrollPanelTest, aDragThatBeginsOnAFieldOpensNoKeyboard)
{
    pose("android");
    addRows(8);
    for (const char* mode : {Input::MODE_INPUT, Input::MODE_DIGIT}) {
        panel->scrollToPosition(0);
        const auto input = make<Input>();
        input->setParams("Surname", mode);
        // Places the field under the point where pullBy presses.
        input->view()->setY(160);
        input->activate();
        panel->addObject(input);
        pullBy(-100);
        letGo();
        EXPECT_EQ(panel->getPositionY(), 100) << mode;
        EXPECT_FALSE(stage().focus()) << mode;
        EXPECT_FALSE(SoftKeyboard::getInstance()) << mode;
        seconds(1);
        tap("Surname");
        EXPECT_TRUE(stage().focus()) << mode;
        // Leaves a single "Surname" on the stage for the next round.
        input->dispose();
    }
}

TEST_F(ScrollPanelTest, aBarOfButtonsGivesWayToTheFieldInUse)
{
    const auto input = make<Input>();
    input->setParams("Surname");
    input->activate();
    panel->addObject(input);
    const auto bar = make<Sprite>();
    // Room for the bar and only half of the field. Without focus the bar stays even so; with it
    // the bar is hidden and the panel takes the whole height.
    const int low = 60 + input->height() / 2;
    panel->setSizeAbove(*bar, 60, 300, low);
    EXPECT_TRUE(bar->visible());
    stage().setFocus(input->getTextField());
    panel->setSizeAbove(*bar, 60, 300, low);
    EXPECT_FALSE(bar->visible());
    EXPECT_EQ(panel->height(), low);
    panel->setSizeAbove(*bar, 60, 300, 400);
    EXPECT_TRUE(bar->visible());
    EXPECT_EQ(panel->height(), 340);
}

TEST_F(ScrollPanelTest, disposedPanelLetsItsRowsGo)
{
    addRows(2);
    // Added a second time, the row must still leave with the others.
    panel->addObject(rows[0]);
    // Not released, so that the panel is disposed in the middle of a drag. The calls after that
    // must neither fail nor take in a row again.
    pullBy(10);
    panel->dispose();
    panel->dispose();
    letGo();
    panel->update();
    panel->addObject(rows[1]);
    EXPECT_EQ(rows[0]->parent(), nullptr);
    EXPECT_EQ(panel->itemsHeight(), 0);
}
