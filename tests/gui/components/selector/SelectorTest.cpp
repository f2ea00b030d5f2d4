/*
 * Checks how chips are chosen in a Selector, where a tap moves the one choice, and in a
 * MultiSelector, where a tap toggles a chip. The add helper puts a filled, active selector on the
 * stage, so that taps at a text or a point reach it as a finger would. Results are read back from
 * the selector or through an Owner that listens to its signal.
 */
#include "gui/components/selector/Selector.h"
#include "gui/components/selector/MultiSelector.h"
#include "support/StageTest.h"

#include <QJsonObject>

class SelectorTest : public StageTest {
protected:
    class Owner : public Object {
    public:
        void onSelect(const std::shared_ptr<SelectorItemData>& item)
        {
            // A null item is told as "none", which is how a chip taken out of the choice arrives.
            told += item ? item->data.toObject().value("name").toString() : "none";
        }
        QStringList told {};
    };

    template <class T> std::shared_ptr<T> add(const ChipSelector::Items& items)
    {
        auto selector = make<T>();
        selector->setGap(10);
        selector->setDataProvider(items);
        selector->setMaxWidth(stage().width());
        selector->activate();
        stage().addChild(selector);
        return selector;
    }

    static ChipSelector::Items categories()
    {
        ChipSelector::Items items;
        for (const char* name : {"Finance", "Travel", "Law"})
            items.push_back(make<SelectorItemData>("", QJsonObject {{"name", name}, {"total", 1}}));
        return items;
    }
};

TEST_F(SelectorTest, tapMovesTheChoiceAlsoInTheNextRow)
{
    const auto duration = add<Selector>({make<SelectorItemData>("Hour", "h"), make<SelectorItemData>("Day", "d"),
        make<SelectorItemData>("Month", "m")});
    EXPECT_EQ(duration->getSelectedData(), "h");
    const double oneRow = duration->height();
    // Ten less than the single row needs makes the chips wrap, giving two rows and the gap of 10
    // between them.
    duration->setMaxWidth(duration->width() - 10);
    EXPECT_EQ(duration->height(), 2 * oneRow + 10);
    tap("Month");
    tap("Month");
    EXPECT_EQ(duration->getSelectedData(), "m");

    // Half of the gap of 10 beyond the first chip: the tap hits no chip.
    tap(duration->childAt(0)->width() + 5, 5);
    EXPECT_EQ(duration->getSelectedData(), "m") << "that was the gap";
    drag({5, 5}, {5, 300});
    EXPECT_EQ(duration->getSelectedData(), "m") << "that was a drag";
    duration->setDataProvider({});
    EXPECT_TRUE(duration->getSelectedData().isNull());
}

TEST_F(SelectorTest, tapTakesACategoryInAndOut)
{
    const auto selector = add<MultiSelector>(categories());
    const auto owner = make<Owner>();
    selector->S_ON_SELECT.add(bind<&Owner::onSelect>(owner.get()));
    tap("Law");
    tap("Finance");
    tap("Law");
    // The second tap on Law takes it out again, so only index 0, Finance, is left.
    EXPECT_EQ(owner->told, (QStringList {"Law", "Finance", "none"}));
    EXPECT_EQ(selector->selectedIndexes(), std::vector {0});
}

TEST_F(SelectorTest, choicesKeepTheirOrder)
{
    const auto selector = add<MultiSelector>(categories());
    selector->selectItemIndex(2);
    selector->selectItemIndex(0);
    const ChipSelector::Items items = selector->dataProvider();
    // Chosen as 2, 0 but handed out in the order of the provider, while the indexes keep the order
    // of choosing. So deselectLast drops 0, and selectAll appends 0 and 1 behind the 2.
    EXPECT_EQ(selector->getSelectedDataVector(), (ChipSelector::Items {items[0], items[2]}));
    selector->deselectLast();
    EXPECT_EQ(selector->selectedIndexes(), std::vector {2});
    selector->selectAll();
    EXPECT_EQ(selector->selectedIndexes(), (std::vector {2, 0, 1}));
    selector->selectLastOnly();
    EXPECT_EQ(selector->selectedIndexes(), std::vector {1});
    selector->deselectAll();
    selector->deselectLast();
    EXPECT_TRUE(selector->selectedIndexes().empty());
    selector->setDataProvider({});
    EXPECT_TRUE(selector->getSelectedDataVector().empty());
}
