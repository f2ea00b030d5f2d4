/*
 * Draws the same question a second time two frames after the first, while the panel still fades
 * in, and expects it fully opaque a second later.
 */
#include "gui/chat/QuestionPanel.h"
#include "support/StageTest.h"
#include "vo/QuestionVO.h"

class QuestionPanelTest : public StageTest {};

TEST_F(QuestionPanelTest, newsWhileItAppearsDoNotHideIt)
{
    const auto panel = make<QuestionPanel>();
    stage().addChild(panel);
    const auto question = make<QuestionVO>(QJsonObject {{"uid", "q1"}});
    panel->draw(question, 700, {});
    frames(2);
    panel->draw(question, 700, {});
    seconds(1);
    EXPECT_EQ(panel->alpha(), 1);
    panel->dispose();
}
