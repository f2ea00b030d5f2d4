#include "DialogTest.h"

#include "MobileGui.h"
#include "gui/button/IconButton.h"
#include "screens/base/ScreenFactory.h"
#include "screens/base/ScreenManager.h"
#include "support/EmptyScreen.h"
#include "type/Screens.h"

namespace {
std::shared_ptr<IconButton> iconButtonIn(const std::shared_ptr<Node>& node)
{
    if (const auto button = std::dynamic_pointer_cast<IconButton>(node))
        return button;
    const auto sprite = std::dynamic_pointer_cast<Sprite>(node);
    if (!sprite || !sprite->visible())
        return nullptr;
    for (const auto& child : sprite->children())
        if (const auto found = iconButtonIn(child))
            return found;
    return nullptr;
}
}

DialogTest::DialogTest()
{
    pose("android", 320, {720, 1280});
    for (const ScreenClass* screen : {&Screens::AuthScreen, &Screens::RootScreen})
        ScreenFactory::add(*screen, &ScreenFactory::makerOf<EmptyScreen>);
    const auto root = make<Sprite>();
    stage().addChild(root);
    MobileGui::create(root, &stage());
    EXPECT_TRUE(untilTrue([this] { return mainScreen() == "AuthScreen" && !MobileGui::centerScreen->busy(); }));
}

void DialogTest::tapClose()
{
    std::shared_ptr<IconButton> button;
    for (const auto& child : stage().children())
        if (!button)
            button = iconButtonIn(child);
    ASSERT_TRUE(button) << "no dialog with a close button";
    const QPointF centre = button->toStage({button->width() / 2, button->height() / 2});
    tap(centre.x(), centre.y());
}

QString DialogTest::mainScreen() const
{
    const ScreenClass* screen = MobileGui::centerScreen ? MobileGui::centerScreen->currentScreenClass() : nullptr;
    return screen ? screen->name() : "";
}
