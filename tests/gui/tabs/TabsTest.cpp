/*
 * Puts tab strips and bars on a test stage, works them with simulated presses, drags and passing
 * time, and checks which choices they report. Selection signals are bound to one listener that
 * gathers what it is told; reading it empties it, so a check covers just what happened since the
 * previous reading. A strip gets its size before fingers touch it, and tests that resize it later
 * look for the chosen tab afterwards. Where movement is involved the tests let seconds or frames
 * pass first, since positions are only right once it has ended.
 */
#include "support/StageTest.h"

#include "Config.h"
#include "gui/tabs/FilterTabs.h"
#include "gui/tabs/NewTabs.h"
#include "gui/tabs/TabBar.h"
#include "gui/tabs/TabsPay.h"

#include <QImage>

namespace {
constexpr int width = 400;
constexpr int height = 80;

class Listener : public Object {
public:
    void onId(const QString& id) { told += id; }
    // A null side is left out, so a first choice reads "w", while a later one reads "c right".
    void onTab(const QString& id, const QString& side) { told += side.isNull() ? id : id + ' ' + side; }
    // Hands over the record and leaves an empty one, so an expected empty list proves silence
    // since the last call.
    QStringList heard() { return std::exchange(told, {}); }
    QStringList told {};
};

class TabsTest : public StageTest {
protected:
    std::shared_ptr<Listener> listener = make<Listener>();
    int row = int(stage().width());

    // Works for each strip type that has view() and activate(); the view is on the stage before
    // the strip is activated.
    template <class Strip> void show(const std::shared_ptr<Strip>& strip)
    {
        stage().addChild(strip->view());
        strip->activate();
    }
};
}

TEST_F(TabsTest, aPressChoosesAFilter)
{
    const auto filters = make<FilterTabs>();
    filters->add("All", "all", true, FilterTabs::LEFT);
    filters->add("Phone", "phone");
    filters->add("Help", "help", false, FilterTabs::RIGHT);
    filters->setWidthAndHeight(width, height);
    filters->S_ITEM_SELECTED.add(bind<&Listener::onId>(listener.get()));
    show(filters);

    // The check comes before the release: this strip chooses as soon as the finger goes down.
    press(200, 40);
    EXPECT_EQ(listener->heard(), QStringList("phone"));
    release(200, 40);
    tap("Phone");
    EXPECT_EQ(listener->heard(), QStringList()) << "it is chosen already";
    tap(width - 1, 40);
    EXPECT_EQ(listener->heard(), QStringList("help")) << "the margin belongs to the last one";
    // A selection made by code is not reported, and an unknown id leaves "all" chosen.
    filters->setSelection("all");
    filters->setSelection("unknown");
    EXPECT_EQ(filters->getCurrentItem()->id(), "all");
    EXPECT_EQ(listener->heard(), QStringList());
    // Labels go by position. Two labels for three filters rename the first two, and the third
    // keeps "Help".
    filters->updateLabels({"Alle", "Telefon"});
    EXPECT_TRUE(sees("Telefon") && sees("Help"));
    filters->updateLabels({"Alle", "Telefonnummern"});
    EXPECT_TRUE(sees("Telefonnummern")) << "a long name is written smaller, not cut";
}

TEST_F(TabsTest, whoScrollsAFormByItsFiltersChoosesNone)
{
    const auto filters = make<FilterTabs>();
    // With this set, a press alone no longer chooses. Neither a vertical drag that starts on a
    // filter nor a press whose fingers are taken away is reported; a completed tap is.
    filters->scrollAlong();
    filters->add("Phone", "phone", true, FilterTabs::LEFT);
    filters->add("Wallet", "wallet", false, FilterTabs::RIGHT);
    filters->setWidthAndHeight(width, height);
    filters->S_ITEM_SELECTED.add(bind<&Listener::onId>(listener.get()));
    show(filters);

    const QPointF wallet = centre("Wallet");
    drag(wallet, wallet + QPointF(0, 0.7 * Config::FINGER_SIZE()));
    press(wallet.x(), wallet.y());
    takeFingers();
    EXPECT_EQ(listener->heard(), QStringList());
    tap("Wallet");
    EXPECT_EQ(listener->heard(), QStringList("wallet"));
}

TEST_F(TabsTest, theBarTellsOfTapsUnlessItIsBusy)
{
    const auto bar = make<TabBar>();
    // The id "chats" comes twice but gets one place. Two tabs share the 400 pixels as 200 each,
    // with centres at 100 and 300; with three equal ones, x = 300 would lie in the third and
    // report "chats" instead of "contacts".
    for (const char* id : {"chats", "contacts", "chats"})
        bar->add({.id = id, .name = id, .icon = IconId::MainMenuIconChatsSelected, .iconSize = 20});
    bar->setWidthAndHeight(width, height);
    bar->S_ITEM_SELECTED.add(bind<&Listener::onId>(listener.get()));
    show(bar);

    tap(300, 40);
    tap(100, 40);
    EXPECT_EQ(listener->heard(), (QStringList {"contacts", "chats"}));
    // Pressing one tab and releasing on another chooses neither. The empty list below covers this
    // as well as the tap on the busy bar.
    press(100, 40);
    release(300, 40);
    bar->busy = true;
    tap(300, 40);
    EXPECT_EQ(listener->heard(), QStringList());
    bar->displayNewItemsInTab("chats", 3);
    EXPECT_TRUE(sees("3"));
    // A count of zero takes the number away instead of writing "0".
    bar->displayNewItemsInTab("chats", 0);
    EXPECT_FALSE(sees("0"));
}

TEST_F(TabsTest, aCollapsedBarComesUpBeforeItIsTapped)
{
    const auto bar = make<TabBar>(TabBarLook {.collapsable = true});
    bar->add({.id = "one"});
    bar->setWidthAndHeight(width, height);
    bar->S_ITEM_SELECTED.add(bind<&Listener::onId>(listener.get()));
    show(bar);
    EXPECT_EQ(bar->getCurrentOffset(), Config::FINGER_SIZE_DOT_5());

    // The first tap only raises the bar and is not reported. Once the offset has reached 0 the
    // same tap chooses, and after four seconds without a touch the bar is down again.
    tap(200, 70);
    EXPECT_EQ(listener->heard(), QStringList());
    seconds(0.5);
    EXPECT_EQ(bar->getCurrentOffset(), 0);
    tap(200, 70);
    EXPECT_EQ(listener->heard(), QStringList("one"));
    seconds(4);
    EXPECT_EQ(bar->getCurrentOffset(), Config::FINGER_SIZE_DOT_5());
}

TEST_F(TabsTest, aStripTellsOnWhichSideTheNewTabLies)
{
    const auto strip = make<TabsPay>();
    strip->S_ITEM_SELECTED.add(bind<&Listener::onTab>(listener.get()));
    strip->adds({{.name = "Wallets", .id = "w"}, {.name = "Cards", .id = "c"},
        {.name = "More", .id = "m", .doSelection = false}});
    strip->setWidthAndHeight(row, height);
    show(strip);

    // The first choice has no side, as nothing was chosen before it. The second selectPrev() finds
    // no tab before "w" and reports nothing, hence three entries for four steps.
    strip->selectFirst(true);
    tap("Cards");
    strip->selectPrev();
    strip->selectPrev();
    EXPECT_EQ(listener->heard(), (QStringList {"w", "c right", "w left"}));
    EXPECT_EQ(strip->indexSelected(), 0);
    // An item with doSelection off is still reported, with its side, but leaves no tab selected:
    // the index becomes -1.
    tap("More");
    EXPECT_EQ(listener->heard(), QStringList("m right"));
    EXPECT_EQ(strip->indexSelected(), -1);

    const QPointF wallets = centre("Wallets");
    drag(wallets, wallets + QPointF(0, 2 * height));
    EXPECT_EQ(listener->heard(), QStringList()) << "the form around it is scrolled";
}

TEST_F(TabsTest, theBarFollowsTheChosenTabThroughAChangeOfNames)
{
    const std::vector<TabsItemVO> renamed {{.name = "Brieftaschen", .id = "w"}, {.name = "Kreditkarten", .id = "c"}};
    // Draws a strip that ends up with the new names and returns its picture. Started with the old
    // names or with the new ones, it must look the same to the pixel, so the mark under "c" has to
    // follow the changed widths.
    const auto picture = [&](const std::vector<TabsItemVO>& first) {
        const auto strip = make<Tabs>();
        strip->adds(first);
        strip->setWidthAndHeight(row, height);
        show(strip);
        strip->select("c", false);
        strip->adds(renamed);
        frames(2);
        // A copy of its own, because the stage goes on drawing after this.
        const QImage image = stage().image().copy();
        // Removing the chosen tab leaves "w" for selectCurrent() to fall back on.
        EXPECT_TRUE(strip->remove("c"));
        strip->selectCurrent();
        EXPECT_EQ(strip->currentID(), "w");
        strip->dispose();
        return image;
    };
    EXPECT_EQ(picture({{.name = "Wallets", .id = "w"}, {.name = "Cards", .id = "c"}}), picture(renamed));
}

TEST_F(TabsTest, theChosenTabStaysInSightThroughAChangeOfNames)
{
    const auto strip = make<TabsPay>();
    strip->setWidthAndHeight(row, height);
    show(strip);
    const auto name = [&](const QString& first, const QString& last) {
        // The ids stay the same from call to call, so the second call renames the tabs and must
        // keep "4" both chosen and scrolled into sight.
        strip->adds({{.name = first, .id = "1"}, {.name = "A very long name in between", .id = "2"},
            {.name = "And another one that is longer", .id = "3"}, {.name = last, .id = "4"}});
    };
    name("First", "Last");
    strip->select("4", false);
    seconds(1);
    name("Erster", "Letzter");
    EXPECT_TRUE(sees("Letzter") && !sees("Erster"));
}

TEST_F(TabsTest, theChosenPictureTabStaysInSightOnATurnedPhone)
{
    const int side = Config::FINGER_SIZE();
    const auto strip = make<NewTabs>();
    strip->S_ITEM_SELECTED.add(bind<&Listener::onId>(listener.get()));
    for (const char* id : {"1", "2", "3", "4", "5", "6", "7", "8"})
        strip->add({.id = id});
    strip->setWidthAndHeight(8 * side, side);
    show(strip);
    // Tabs are one side wide here, so 6.5 sides is the middle of the seventh. At a width of four
    // sides the strip shows "4" to "7", and 3.5 sides hits "7" again, which is chosen already and
    // so not reported.
    tap(6.5 * side, side / 2);
    EXPECT_EQ(listener->heard(), QStringList("7"));
    strip->setWidthAndHeight(4 * side, side);
    tap(3.5 * side, side / 2);
    EXPECT_EQ(listener->heard(), QStringList()) << "it is the last one in sight";
    strip->setWidthAndHeight(8 * side, side);
    // Back at full width the scroll must be undone: with the old offset of three tabs this tap
    // would hit "4".
    tap(side / 2, side / 2);
    EXPECT_EQ(listener->heard(), QStringList("1")) << "the strip fills its row";
    strip->setWidthAndHeight(10 * side, side);
    tap(1.5 * side, side / 2);
    seconds(1);
    tap(0.5 * side, side / 2);
    EXPECT_EQ(listener->heard(), (QStringList {"2", "1"})) << "one that fits stays at its start";
}

TEST_F(TabsTest, tabsFillTheRowOrArePagedByArrows)
{
    const auto strip = make<TabsPay>(TabsLook {.itemMaker = tabsItemOf<TabsItemNew>});
    strip->adds({{.name = "First", .id = "1"}, {.name = "Second", .id = "2"}});
    strip->setWidthAndHeight(row, height);
    show(strip);
    tap(row - 4, 40);
    EXPECT_EQ(strip->currentID(), "2") << "it reaches to the end of the row";

    const auto narrow = make<TabsPay>();
    for (const char* name : {"First", "Second", "Third", "Fourth", "Fifth", "Sixth", "Seventh"})
        narrow->add({.name = name, .id = name});
    narrow->setWidthAndHeight(width, height);
    strip->dispose();
    show(narrow);
    // Turns pages until the last name shows, seven times at most so that a strip that does not
    // move cannot hang the test. The pause lets each page arrive.
    for (int i = 0; i < 7 && !sees("Seventh"); ++i) {
        tap(width - 5, 40);
        seconds(0.3);
    }
    EXPECT_EQ(narrow->currentID(), "") << "the arrow lies over the tabs";
    tap("Seventh");
    EXPECT_EQ(narrow->currentID(), "Seventh");
    narrow->setWidthAndHeight(5 * width, height);
    narrow->setWidthAndHeight(width, height);
    EXPECT_TRUE(sees("Seventh")) << "the chosen tab stays in sight when the phone is turned";
    narrow->select("Fourth");
    frames(3);
    // Three frames after select() the strip is still moving. The new width of 200 must give it a
    // new goal, with "Fourth" centred at 100, give or take 5.
    narrow->setWidthAndHeight(width / 2, height);
    seconds(1);
    EXPECT_NEAR(centre("Fourth").x(), width / 4, 5) << "also when it was on its way there";
}
