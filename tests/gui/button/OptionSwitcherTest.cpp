/*
 * Drives a labelled switch row with taps and drags, alone and as part of a group list, and checks
 * both its state and what its owner is told. The callbacks write into one shared log, so the order
 * of its entries is the order of the calls. The row from SetUp is already on the stage when a test
 * adds a list of its own.
 */
#include "gui/button/OptionSwitcher.h"

#include "Config.h"
#include "gui/button/BitmapToggleSwitch.h"
#include "gui/components/groupList/GroupListComponent.h"
#include "platform/simulator/TextFinder.h"
#include "support/StageTest.h"

class OptionSwitcherTest : public StageTest {
protected:
    void SetUp() override
    {
        row = make<OptionSwitcher>();
        row->create({.width = 400, .label = "Sounds"});
        row->onSwitchCallback = bound(row.get(), [this](bool selected) {
            log += selected ? "on" : "off";
            // Read while the callback runs, so that a test can see which state the row holds at
            // that moment.
            wasSelected = row->isSelected();
            if (veto)
                row->toggler->setIsSelected(false);
        });
        row->activate();
        stage().addChild(row);
    }

    QPoint middle() const
    {
        // Asked anew on each use, since it follows the switch wherever the row has put it; the
        // result is rounded to whole pixels.
        return row->toggler->toStage({row->toggler->width() / 2, row->toggler->height() / 2}).toPoint();
    }

    std::shared_ptr<OptionSwitcher> row;
    QStringList log;
    bool wasSelected = false;
    bool veto = false;
};

TEST_F(OptionSwitcherTest, tapsAndDragsSetTheSwitch)
{
    // The way at which a tap becomes a drag: half a pixel less still turns the switch on like a
    // tap, the full way sets it by the side it is pulled to.
    const double quarter = Config::FINGER_SIZE_DOT_25();
    struct Case {
        const char* name;
        std::vector<QPointF> ways;
        bool isOn;
        bool isReported;
    };
    for (const Case& one : {
             Case {"tap", {{0, 0}}, true, true},
             Case {"nearly a drag", {{quarter - 0.5, 0}}, true, true},
             Case {"released below", {{0, 300}}, false, false},
             Case {"to the right and out", {{quarter, 0}, {quarter, 300}}, true, true},
             Case {"to the right and back", {{quarter, 0}, {-quarter, 0}}, false, true},
             Case {"to the left, where it is", {{-quarter, 0}}, false, true},
         }) {
        // Goes before the clearing of the log, so that nothing this call might report is taken for
        // an answer to the press.
        row->setIsSelected(false);
        log.clear();
        press(middle().x(), middle().y());
        for (const QPointF way : one.ways) {
            move(middle().x() + way.x(), middle().y() + way.y());
            frames(2);
        }
        // Each way is counted from the middle, not from the point before it, so the last one alone
        // gives the place of release.
        const QPointF end = middle() + one.ways.back();
        release(end.x(), end.y());
        EXPECT_EQ(row->toggler->isSelected(), one.isOn) << one.name;
        EXPECT_EQ(log, one.isReported ? QStringList {one.isOn ? "on" : "off"} : QStringList()) << one.name;
    }
}

TEST_F(OptionSwitcherTest, theOwnerMayPutTheSwitchBack)
{
    const auto note = bound(row.get(), [this](const QString& label) { log += label; });
    OptionSwitcher::S_CLICK.add(note);
    veto = true;
    tap(middle().x(), middle().y());
    // The click signal passes the label first, then the callback passes the new state; the veto
    // inside it leaves both row and switch off.
    EXPECT_EQ(log, (QStringList {"Sounds", "on"}));
    EXPECT_FALSE(row->isSelected());
    EXPECT_FALSE(row->toggler->isSelected());

    veto = false;
    tap(middle().x(), middle().y());
    EXPECT_FALSE(wasSelected) << "the old state during the call";
    EXPECT_TRUE(row->isSelected());
}

TEST_F(OptionSwitcherTest, theSwitchEndsTheRowOrFollowsTheLabel)
{
    EXPECT_EQ(row->trueWidth(), 400);
    row->create({.width = 400, .label = "", .expand = false});
    EXPECT_LT(row->trueWidth(), 300);
    EXPECT_TRUE(sees("no label"));
}

TEST_F(OptionSwitcherTest, aGroupListReportsItsRows)
{
    const auto callback
        = bound(row.get(), [this](const VOItemGL& item) { log += item.id + (item.switchSelected ? " on" : ""); });
    const auto item = [&callback](const char* label, const char* id, const char* type) {
        return make<ItemGroupList>(
            ItemGroupList::Content {.label = label, .id = id, .callback = callback, .type = type});
    };
    const auto list = make<GroupListComponent>();
    // Shares its id with the row above it, to show that a tap on one does not switch the other.
    const auto twin = item("Twin", "pin", ItemGroupList::TYPE_SWITCH);
    list->add("SECURITY",
        {
            item("Password", "password", ItemGroupList::TYPE_ARRAW),
            item("Pin", "pin", ItemGroupList::TYPE_SWITCH),
            twin,
        });
    list->setWidthAndHeight(480);
    list->setY(200);
    stage().addChild(list);
    const int finger = Config::FINGER_SIZE();
    // The upper edge of the first row, measured from the bottom of the list because the caption
    // above the three rows has a height of its own.
    const double top = list->y() + list->height() - 3 * finger;

    // Two taps near opposite corners of the row, so its whole area has to answer.
    tap(1, top + 5);
    tap(478, top + finger - 5);
    drag({100, top + 5}, {100, top + finger - 5});
    EXPECT_EQ(log, (QStringList {"password", "password"})) << "a drag scrolls";

    log.clear();
    const QPointF pin(480 - finger, top + 1.5 * finger);
    tap(pin.x(), pin.y());
    EXPECT_EQ(log, QStringList {"pin on"});
    // Puts the switch back without a report. Had it stayed on, the next tap would turn it off and
    // log a plain "pin".
    list->changeState(ItemGroupList::TYPE_SWITCH, "pin", false);
    tap(pin.x(), pin.y());
    EXPECT_EQ(log, (QStringList {"pin on", "pin on"}));
    EXPECT_FALSE(twin->optionRow()->isSelected());
}

TEST_F(OptionSwitcherTest, aLongLabelEndsBeforeWhatStandsBesideIt)
{
    const QString label = "Settings of the channel and its members";
    const auto list = make<GroupListComponent>();
    const auto arrow = make<ItemGroupList>(ItemGroupList::Content {.label = label});
    const auto pin = make<ItemGroupList>(ItemGroupList::Content {.label = label, .type = ItemGroupList::TYPE_SWITCH});
    list->add("", {arrow, pin});
    list->setWidthAndHeight(400);
    list->setY(200);
    stage().addChild(list);
    row->create({.width = 400, .label = label});
    frames();

    // The right limit of each label, in the order in which the finder yields them: the single row,
    // the row with the arrow, the row with the switch.
    const double ends[] = {row->toggler->x(), 400.0 - Config::DOUBLE_MARGIN() - Config::MARGIN(),
        pin->optionRow()->toggler->toStage({0, 0}).x()};
    auto labels = TextFinder(stage()).texts();
    std::erase_if(labels, [](const auto& one) { return one.text.isEmpty(); }); // of the switch within its row
    // Has to stop the test when it fails, as the loop takes the limits by the index of the label
    // and would read past their end.
    ASSERT_EQ(labels.size(), std::size(ends));
    for (std::size_t i = 0; i < labels.size(); ++i) {
        EXPECT_TRUE(labels[i].text.endsWith("...")) << i;
        EXPECT_LE(labels[i].box.right(), ends[i]) << i;
    }
}
