/*
 * Lays the background collection out as a grid, three cells to a list row, and turns a tap on a
 * cell back into the id of its background. The choice goes into the settings record of the screen
 * behind and to the chat manager, and then the screen closes.
 */
#include "screens/chat/SelectBackgroundScreen.h"

#include "data/ChatBackgroundCollection.h"
#include "gui/list/renderers/ListItemBackgrounds.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "sys/chatManager/ChatManager.h"
#include "vo/screen/BackgroundPickerData.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
constexpr int columns = 3;
}

void SelectBackgroundScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ListScreen::initScreen(data);
    _params.title = QStringLiteral("Select background screen");
    topBar()->setData(Lang::backgroundsGallery);
    fill();
}

void SelectBackgroundScreen::fill()
{
    const auto choice = dataAs<BackgroundPickerData>();
    std::vector<std::shared_ptr<BackgroundRow>> rows;
    std::vector<BackgroundCell> cells;
    // The exchange hands the cells over and leaves the vector empty for the next row. Seven
    // backgrounds give rows of 3, 3 and 1; with six the last call finds no cells and adds no empty
    // row.
    const auto finishRow = [&] {
        if (!cells.empty())
            rows.push_back(make<BackgroundRow>(std::exchange(cells, {}), columns));
    };
    for (const BackgroundModel& model : ChatBackgroundCollection::getCollection()) {
        cells.push_back({model, choice ? choice->currentBackgroundId : QString()});
        if (int(cells.size()) == columns)
            finishRow();
    }
    finishRow();
    list()->setData(rows, rendererOf<ListItemBackgrounds>);
}

void SelectBackgroundScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const auto row = std::dynamic_pointer_cast<BackgroundRow>(record);
    const auto choice = dataAs<BackgroundPickerData>();
    // A list row holds several backgrounds, so the row index is not enough: the tapped zone
    // carries the number of the cell as text. Zone "1" in the second row is the fifth background.
    // A tap outside the zones is ignored.
    const QString zone = list()->tappedZone(index);
    if (!row || !choice || zone.isEmpty())
        return;
    const QString id = row->cells.at(zone.toUInt()).model.id;
    // The record that the settings and the chat screen show the background from, now: storing takes a while.
    const auto settings = std::dynamic_pointer_cast<ChatSettingsData>(choice->backScreenData);
    if (settings && settings->chatSettings)
        settings->chatSettings->chatBackId = id;
    ChatManager::setBackgroundImage(choice->chatId, id);
    onBack();
}
