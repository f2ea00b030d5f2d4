/*
 * Checks when a ListUpdater has its list filled or single rows drawn anew. The screen counts its
 * fillings and the renderer notes the uid of each row it draws, so both kinds of work can be told
 * apart. News comes through refill() or the online signal, and is held back until the updater is
 * active and the list stands still.
 */
#include "gui/list/ListUpdater.h"

#include "support/StageTest.h"
#include "sys/usersManager/OnlineStatus.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/users/ContactVO.h"

namespace {
// Outside the renderer, since the list is given only its type.
QStringList drawn;

class PersonRow : public IListRenderer {
public:
    int getHeight(ListItem&, int) override { return 60; }
    std::shared_ptr<Node> getView(ListItem& item, int, int, bool) override
    {
        drawn += item.dataAs<ContactVO>()->uid();
        return make<Sprite>();
    }
    bool isTransparent() const override { return true; }
};
}

class ListUpdaterTest : public StageTest {
protected:
    class Screen : public Object {
    public:
        void fill()
        {
            ++fills;
            list->updateData(rows, rendererOf<PersonRow>);
        }
        std::shared_ptr<List> list = make<List>("test");
        List::Rows rows {};
        int fills = 0;
    };

    ListUpdaterTest()
    {
        stage().addChild(screen->list->view());
        screen->list->setWidthAndHeight(300, 600);
        screen->list->activate();
        for (int i = 0; i < 100; ++i)
            screen->rows.push_back(make<ContactVO>(QJsonObject {{"uid", QString::number(i)}}));
        screen->fill();
    }

    // Lets two frames pass, as refilling is not done at once, then gives the count and starts
    // again from zero.
    int filled()
    {
        frames(2);
        return std::exchange(screen->fills, 0);
    }
    static void comes(const QString& uid) { UsersManager::S_ONLINE_CHANGED.invoke(make<OnlineStatus>(uid), "any"); }

    const std::shared_ptr<Screen> screen = make<Screen>();
    const std::shared_ptr<ListUpdater> updater = make<ListUpdater>(screen->list, bind<&Screen::fill>(screen.get()));
};

TEST_F(ListUpdaterTest, newsOfOneFrameFillTheListOnce)
{
    // Clears the filling done by the constructor.
    filled();
    updater->refill();
    EXPECT_EQ(filled(), 0); // nobody looks
    // The refill asked for earlier was kept, and is made up for now.
    updater->activate();
    EXPECT_EQ(filled(), 1);
    for (int i = 0; i < 1000; ++i)
        updater->refill();
    EXPECT_EQ(filled(), 1);

    drag({100, 500}, {100, 100}, 100);
    EXPECT_TRUE(screen->list->getScrolling());
    // During a scroll the refill waits. It is done once after the stop.
    updater->refill();
    EXPECT_EQ(filled(), 0);
    seconds(3);
    EXPECT_EQ(filled(), 1);
}

TEST_F(ListUpdaterTest, onlyTheRowOfWhoComesIsDrawn)
{
    comes("2"); // before the screen stands
    drawn.clear();
    updater->activate();
    // Drawn within activate(), before any frame.
    EXPECT_EQ(drawn, QStringList {"2"});
    drawn.clear();
    for (const char* uid : {"1", "3", "1", "70"})
        comes(uid);
    frames(2);
    // "1" came twice and is drawn once. Row 70 lies below the ten in sight and is left alone.
    EXPECT_EQ(drawn, (QStringList {"1", "3"}));
}

TEST_F(ListUpdaterTest, timesOnShowFollowTheClock)
{
    updater->activate();
    frames(2);
    drawn.clear();
    seconds(50);
    EXPECT_TRUE(drawn.isEmpty());
    seconds(11);
    // 61 seconds have passed, so a minute is over: each of the ten rows in sight is drawn once.
    EXPECT_EQ(drawn.size(), 10);
    updater->deactivate();
    drawn.clear();
    seconds(70);
    EXPECT_TRUE(drawn.isEmpty());
}
