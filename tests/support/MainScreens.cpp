/*
 * Gives the app's code a bare ScreenManager where it looks for the main layer, in the static
 * members of MobileGui. Four screen classes get EmptyScreen as their maker, so that show() changes
 * the current screen without building real content.
 */
#include "support/MainScreens.h"

#include "MobileGui.h"
#include "screens/base/ScreenFactory.h"
#include "screens/base/ScreenManager.h"
#include "support/EmptyScreen.h"
#include "type/Screens.h"

MainScreens::MainScreens(Stage& stage)
{
    for (const ScreenClass* screen :
        {&Screens::RootScreen, &Screens::ChatScreen, &Screens::PaymentsScreen, &Screens::AuthScreen})
        ScreenFactory::add(*screen, &ScreenFactory::makerOf<EmptyScreen>);
    MobileGui::stage = &stage;
    MobileGui::centerScreen = make<ScreenManager>("Main");
    MobileGui::centerScreen->setSize(stage.size().width(), stage.size().height());
    stage.addChild(MobileGui::centerScreen->view());
}

MainScreens::~MainScreens()
{
    // Both are static and would carry this test's objects into the next one.
    MobileGui::centerScreen = nullptr;
    MobileGui::stage = nullptr;
}

void MainScreens::show(const ScreenClass& screen) { MobileGui::centerScreen->show(&screen); }

QString MainScreens::shown() const
{
    const ScreenClass* screen = MobileGui::centerScreen->currentScreenClass();
    if (!screen)
        return "";
    const auto chat = std::dynamic_pointer_cast<ChatScreenData>(MobileGui::centerScreen->currentScreen()->data());
    if (!chat)
        return screen->name();
    // An orbifynid of 7 gives "ChatScreen 7"; with 0 the chatUID stands there.
    return screen->name() + ' ' + (chat->orbifynid ? QString::number(chat->orbifynid) : chat->chatUID);
}
