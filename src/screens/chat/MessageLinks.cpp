/*
 * Tries a link as a page of the app and falls back to the platform, while a list of links either
 * opens directly or goes through a picker dialog whose choice takes the same way.
 */
#include "screens/chat/MessageLinks.h"

#include "bridges/CommunityApp.h"
#include "gui/list/renderers/ListLink.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "type/Screens.h"
#include "vo/chat/LinkVO.h"

void MessageLinks::open(const QString& link)
{
    if (!CommunityApp::openPage(link))
        Application::openLink(link);
}

void MessageLinks::open(const std::vector<std::shared_ptr<LinkVO>>& links)
{
    if (links.size() == 1)
        open(links.front()->shortLink);
    // A single link was opened just above and an empty list has nothing to open, so the dialog
    // comes only from two links on.
    if (links.size() < 2)
        return;
    DialogManager::showDialog(Screens::ScreenLinksDialog,
        pickerData<LinkVO>({
            .title = Lang::chooseLinkToOpen,
            .rows = links,
            .renderer = rendererOf<ListLink>,
            .callback =
                [](const std::shared_ptr<LinkVO>& chosen) {
                    if (chosen)
                        open(chosen->shortLink);
                },
        }));
}
