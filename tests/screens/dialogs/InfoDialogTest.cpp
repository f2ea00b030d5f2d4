#include "DialogTest.h"

class InfoDialogTest : public DialogTest {};

TEST_F(InfoDialogTest, tellsTheChoiceAndWhetherToAskAgain)
{
    QStringList choices;
    const auto open = [&] {
        DialogManager::showInfoDialog([&choices](const InfoDialogChoice& choice) {
            choices += QString::number(choice.id) + (choice.doNotShowAgain ? " never again" : "");
        });
        wait();
    };
    open();
    tap("Open messenger");
    open();
    tap(620, centre("Do not show again").y());
    tap("Open payments");
    open();
    tapClose();
    open();
    back();
    EXPECT_EQ(choices, (QStringList {"0", "1 never again", "-1"}));
}
