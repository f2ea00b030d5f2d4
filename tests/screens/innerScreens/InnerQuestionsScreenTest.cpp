#include "Config.h"
#include "support/AppTest.h"

class InnerQuestionsScreenTest : public AppTest {
protected:
    void tapArrows(double y)
    {
        tap(stage().width() / 2.0, y);
        seconds(1);
    }
    // Below the last question that is promoted for its tips
    double arrowsInList() { return centre("+25.5 CHF").y() + Config::fingers(0.85); }
    double arrowsAtFoot()
    {
        return stage().height() - Config::TOP_BAR_HEIGHT() - Config::DOUBLE_MARGIN() - Config::fingers(0.25);
    }
};

TEST_F(InnerQuestionsScreenTest, theArrowsAreBackAtTheirRowAfterTipsAlone)
{
    const QString withoutTips = "Hello! How does this work?";
    start();
    signIn();
    ASSERT_TRUE(until("Anna Keller"));
    tap(stage().width() - 1.5 * Config::FINGER_SIZE(), Config::TOP_BAR_HEIGHT() / 2.0);
    ASSERT_TRUE(until(withoutTips));
    seconds(1);
    tapArrows(arrowsInList());
    ASSERT_FALSE(sees(withoutTips));
    drag({100, stage().height() * 0.8}, {100, stage().height() * 0.5});
    seconds(2);
    tapArrows(arrowsAtFoot());
    ASSERT_TRUE(sees(withoutTips));
    tapArrows(arrowsInList());
    EXPECT_FALSE(sees(withoutTips));
    EXPECT_TRUE(sees("Ask new question")); // no row was hit instead
}
