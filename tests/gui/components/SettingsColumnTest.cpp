/*
 * Builds rows of settings inside a scroll panel as large as the stage, taps and drags them, and
 * compares what their callbacks report. The callbacks are methods of a small recording object,
 * whose list the tests read and empty between steps. Rows are laid out after they are added and
 * before they are tapped.
 */
#include "gui/components/SettingsColumn.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "support/StageTest.h"

namespace {
class SettingsColumnTest : public StageTest {
protected:
    class Screen : public Object {
    public:
        void onTap() { heard += "tap"; }
        void onSwitch(bool on) { heard += on ? "on" : "off"; }
        QStringList heard {};
    };

    SettingsColumnTest()
    {
        stage().addChild(panel->view());
        panel->setWidthAndHeight(int(stage().width()), int(stage().height()));
        panel->enable();
        column->activate();
    }

    void layOut()
    {
        end = column->layOut({0, 0}, int(stage().width()));
        frames(2);
    }
    QStringList heardAfter(const QString& text)
    {
        tap(text);
        seconds(0.5);
        // Hands over the record and empties it in one step, so each call returns just what its own
        // tap caused.
        return std::exchange(screen->heard, {});
    }

    const std::shared_ptr<Screen> screen = make<Screen>();
    const std::shared_ptr<ScrollPanel> panel = make<ScrollPanel>();
    const std::shared_ptr<SettingsColumn> column = make<SettingsColumn>(panel);
    int end = 0;
};
}

TEST_F(SettingsColumnTest, rowsAreTappedSwitchedAndPutOutOfUse)
{
    const auto row = column->addRow({.title = "Language", .onTap = bind<&Screen::onTap>(screen.get())});
    const auto sound
        = column->addRow({.title = "Sound", .isOn = true, .onSwitch = bind<&Screen::onSwitch>(screen.get())});
    layOut();
    // Each row is 0.8 of a finger high and there is no gap between them.
    EXPECT_EQ(end, 2 * Config::fingers(0.8));
    EXPECT_EQ(heardAfter("Language"), QStringList {"tap"});
    // Aims at the switch near the right edge instead of the label. The record is read directly
    // here and so has to be cleared by hand.
    tap(stage().width() - Config::fingers(0.4), sound->y() + sound->height() / 2);
    EXPECT_EQ(screen->heard, QStringList {"off"});
    EXPECT_EQ(sound->content().isOn, false);
    screen->heard.clear();

    row->setIsEnabled(false);
    // Being out of use belongs to the row itself and must outlast a round of deactivating and
    // activating the column.
    column->deactivate();
    column->activate();
    EXPECT_EQ(heardAfter("Language"), QStringList());
    row->setIsEnabled(true);
    EXPECT_EQ(heardAfter("Language"), QStringList {"tap"});
}

TEST_F(SettingsColumnTest, aDragOverRowsScrollsAndTapsNothing)
{
    for (int i = 0; i < 40; ++i)
        column->addRow({.title = "Row " + QString::number(i), .onTap = bind<&Screen::onTap>(screen.get())});
    layOut();
    // Begins and ends on rows that could be tapped, yet none of them may take it for a tap.
    drag({100, 500}, {100, 200});
    seconds(1);
    EXPECT_GT(panel->getPositionY(), 0);
    EXPECT_EQ(screen->heard, QStringList());

    // Built anew with what has changed.
    column->clear();
    column->addCaption("People");
    column->addRow({.title = "Anna", .onTap = bind<&Screen::onTap>(screen.get())});
    layOut();
    // The panel was scrolled down a long column and now holds just a caption and one row, so it
    // has to come back for them to be seen.
    panel->update();
    EXPECT_FALSE(sees("Row 5"));
    EXPECT_TRUE(sees("People"));
    EXPECT_EQ(heardAfter("Anna"), QStringList {"tap"});
}
