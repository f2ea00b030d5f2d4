/*
 * Checks that an attachment button runs its action for taps inside its box, once it has been
 * activated.
 */
#include "gui/button/AttachScreenButtonLabel.h"

#include "data/Value.h"
#include "data/screenAction/ScreenAction.h"
#include "support/StageTest.h"

namespace {
class Counting : public ScreenAction {
public:
    void execute() override
    {
        // Disposing on each run also shows that the button goes on calling a disposed action.
        ++count;
        dispose();
    }
    int count = 0;
};
}

TEST_F(StageTest, anActionRunsByATapAnywhereInItsBox)
{
    const auto action = make<Counting>();
    action->setIconClass(IconId::AttachCamIcon);
    action->setData(make<TextValue>("Camera"));
    const auto button = make<AttachScreenButtonLabel>(action);
    stage().addChild(button);
    button->setSizes(300, 200);
    button->draw();
    button->show();
    EXPECT_TRUE(sees("Camera"));
    tap(150, 100);
    EXPECT_EQ(action->count, 0);
    button->activate();
    // The middle and two opposite corners of the 300 by 200 box, 3 inside the edges; x = 303 is
    // just outside.
    for (const auto& [x, y] : {std::pair {150, 100}, {3, 3}, {297, 197}})
        tap(x, y);
    EXPECT_EQ(action->count, 3);
    tap(303, 100);
    EXPECT_EQ(action->count, 3);
}
