#include "screens/dialogs/loader/DotLoader.h"
#include "support/StageTest.h"

class DotLoaderTest : public StageTest {};

TEST_F(DotLoaderTest, stepsOverItsDotsAndGoesOnWhereItStood)
{
    const auto loader = make<DotLoader>();
    stage().addChild(loader);
    const auto marker = loader->childAt(0);
    const double middle = marker->x();
    loader->startAnim();
    loader->startAnim();
    EXPECT_LT(marker->x(), middle);
    seconds(0.4);
    loader->stopAnim();
    seconds(1);
    EXPECT_EQ(marker->x(), middle);
    loader->startAnim();
    EXPECT_GT(marker->x(), middle);
    seconds(0.4);
    EXPECT_FALSE(marker->visible());
}
