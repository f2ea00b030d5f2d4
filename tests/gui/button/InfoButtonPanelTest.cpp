/*
 * Shows a message panel with a cross, waits until both have appeared, then taps the message and
 * the cross and compares the answers handed to the callback.
 */
#include "gui/button/InfoButtonPanel.h"

#include "gui/button/BitmapButton.h"
#include "support/StageTest.h"

#include <QList>

class InfoButtonPanelTest : public StageTest {};

TEST_F(InfoButtonPanelTest, theMessageAndTheCrossAreTwoAnswers)
{
    const auto panel = make<InfoButtonPanel>();
    QList<bool> answers;
    panel->tapCallback = bound(panel.get(), [&answers](bool isClosed) { answers += isClosed; });
    panel->setViewWidth(480);
    panel->setText("Forward<br>message");
    panel->activate();
    stage().addChild(panel);
    EXPECT_FALSE(sees("Forward"));

    panel->show();
    EXPECT_TRUE(panel->isShown());
    const auto cross = panel->childAt(1);
    const auto face = std::dynamic_pointer_cast<Sprite>(cross)->childAt(0);
    seconds(0.15);
    EXPECT_TRUE(sees("Forward"));
    EXPECT_EQ(face->scaleX(), 0) << "the cross comes later";
    seconds(0.3);
    EXPECT_EQ(face->scaleX(), 1);

    tap("Forward");
    // One tap lies just under the upper edge of the panel and one just above its lower edge; both
    // must count as the cross.
    tap(cross->x() + 5, 2);
    tap(cross->x() + 5, panel->height() - 3);
    EXPECT_EQ(answers, (QList<bool> {false, true, true}));
    panel->hide();
    seconds(0.5);
    EXPECT_FALSE(sees("Forward"));
}
