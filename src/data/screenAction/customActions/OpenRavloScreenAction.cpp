#include "data/screenAction/customActions/OpenRavloScreenAction.h"

#include "MobileGui.h"
#include "screens/base/ScreenManager.h"
#include "type/Screens.h"

void OpenRavloScreenAction::execute()
{
    if (m_openTab) {
        m_openTab(QStringLiteral("questions"));
        return;
    }
    const auto screen = make<ScreenData>();
    screen->backScreen = MobileGui::centerScreen->currentScreenClass();
    if (const auto& current = MobileGui::centerScreen->currentScreen())
        screen->backScreenData = current->data();
    MobileGui::changeMainScreen(Screens::EmergencyScreen, screen);
    dispose();
}
