/*
 * Checks the top bar of plain screens and of a profile: which buttons take taps, how much room the
 * title gets, and how the online status is followed. Buttons add their id to a shared list, so its
 * order and length show which taps got through. The bar must be active to take them.
 */
#include "Config.h"
#include "gui/topBar/TopBarProfile.h"
#include "support/StageTest.h"
#include "sys/usersManager/UsersManager.h"

class TopBarScreenTest : public StageTest {
protected:
    // Returns the bar in its own type, so that a caller can go on with activate(). The width of
    // 720 matches the stage set here.
    template <class Bar> std::shared_ptr<Bar> show(const std::shared_ptr<Bar>& bar)
    {
        pose("android", 320, {720, 1280});
        bar->drawView(720);
        stage().addChild(bar);
        return bar;
    }
    TopBarAction action(const QString& id)
    {
        // The id is captured by value, because the callback runs long after the parameter is gone.
        return {.id = id, .img = IconId::TrashIcon, .callback = bound(&stage(), [this, id] { taps += id; })};
    }
    // Of the right edge's cells, from the right.
    void tapCell(int index) { tap(720 - (index + 0.5) * Config::FINGER_SIZE(), Config::TOP_BAR_HEIGHT() / 2); }
    QStringList taps {};
};

TEST_F(TopBarScreenTest, buttonsComeAndGo)
{
    const auto bar = make<TopBarScreen>();
    bar->setData("Settings", true, {action("a"), action("b")});
    show(bar)->activate();
    seconds(1);
    // Cells count from the right and actions are laid out from the left, so of two, cell 1 is "a"
    // and cell 0 is "b".
    tapCell(1);
    tapCell(0);
    EXPECT_EQ(taps, (QStringList {"a", "b"}));

    bar->deactivate();
    bar->setActions({action("c"), action("d"), action("e")});
    // Must go unheard while the bar is inactive; otherwise "e" would turn up in the final list.
    tapCell(0);
    bar->activate();
    seconds(1);
    tapCell(2);
    // Without an action the button goes, and "f" takes the place of "d". Cells 1 and 0 are then
    // "f" and "e", and cell 2 is empty.
    bar->updateAction("c", std::nullopt);
    bar->updateAction("d", action("f"));
    tapCell(2);
    tapCell(1);
    EXPECT_EQ(taps.mid(2), (QStringList {"c", "f"}));
}

TEST_F(TopBarScreenTest, buttonsThatComeLaterCoverNoTitle)
{
    const auto bar = make<TopBarScreen>();
    bar->setData("The programme for all friends of the house");
    show(bar);
    // A text from left edge L with its centre at c ends at 2c - L; the title's left edge is taken
    // to be one finger size.
    const auto titleEnd = [&] { return 2 * centre(texts().value(0)).x() - Config::FINGER_SIZE(); };
    EXPECT_GT(titleEnd(), 720 - Config::FINGER_SIZE());
    bar->setActions({action("a")});
    EXPECT_LE(titleEnd(), 720 - Config::FINGER_SIZE());
}

TEST_F(TopBarScreenTest, aButtonWaitsForItsDataASecondAtMost)
{
    const auto bar = make<TopBarScreen>();
    bar->setData("Cards", true, {action("refresh")});
    show(bar)->activate();
    seconds(1);
    bar->showAnimationOverButton("refresh");
    seconds(0.5);
    tapCell(0);
    EXPECT_TRUE(taps.isEmpty());
    // Nobody stops the animation, so the button has to come back by itself. The size of 1 below
    // also shows that the earlier tap was dropped, not kept for later.
    seconds(2);
    tapCell(0);
    EXPECT_EQ(taps.size(), 1);
}

TEST_F(TopBarScreenTest, saysWhetherTheUserIsOnline)
{
    const auto bar = make<TopBarProfile>();
    bar->setStatusUserUID("u1");
    bar->setData("Ann");
    show(bar)->activate();
    seconds(2);
    EXPECT_TRUE(sees("Offline"));

    const auto report = [](const char* uid) {
        const auto status = make<OnlineStatus>(uid);
        status->online = true;
        UsersManager::S_ONLINE_CHANGED.invoke(status, "methodOnlineStatus");
    };
    // A report about another user must not change this bar.
    report("u2");
    EXPECT_TRUE(sees("Offline"));
    report("u1");
    EXPECT_TRUE(sees("Online"));
}
