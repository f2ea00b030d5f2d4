/*
 * With a tab opener it only switches the tab and stays usable for the next call; without one it
 * opens a screen and disposes itself.
 */
#include "data/screenAction/customActions/OpenRavloScreenAction.h"

#include "MobileGui.h"
#include "type/Screens.h"

void OpenRavloScreenAction::execute()
{
    if (m_openTab) {
        m_openTab(QStringLiteral("questions"));
        return;
    }
    const auto screen = make<ScreenData>();
    MobileGui::setBackToMainScreen(*screen);
    MobileGui::changeMainScreen(Screens::EmergencyScreen, screen);
    dispose();
}
