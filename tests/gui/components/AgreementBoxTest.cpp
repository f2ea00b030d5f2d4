/*
 * Gives one box a short and then a long text: the first must leave it lower than the size asked
 * for, the second must fill that height and move under a drag.
 */
#include "gui/components/AgreementBox.h"

#include "support/StageTest.h"

#include <QImage>

class AgreementBoxTest : public StageTest {};

TEST_F(AgreementBoxTest, isNoHigherThanItsTextAndScrollsALongOne)
{
    const auto box = make<AgreementBox>();
    stage().addChild(box);
    box->setText("Short");
    box->setSize(400, 300, true);
    EXPECT_LT(box->getHeight(), 60);

    box->setText("First line" + QString("\nand so on").repeated(30) + "\nLast line");
    box->setSize(400, 301, true);
    EXPECT_EQ(box->getHeight(), 301);
    box->activate();
    const QRect shown(0, 0, 400, 301);
    // The movement is told by comparing pixels of the same area.
    const QImage before = stage().image().copy(shown);
    drag({100, 250}, {100, 50});
    seconds(1);
    EXPECT_NE(stage().image().copy(shown), before);
}
