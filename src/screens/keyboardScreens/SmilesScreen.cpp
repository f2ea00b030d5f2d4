/*
 * Fills the panel with the recent emoji and six further groups, and stores the recent ones when it
 * is disposed.
 */
#include "screens/keyboardScreens/SmilesScreen.h"

#include "screens/keyboardScreens/InnerSmileScreen.h"
#include "type/Screens.h"

SmilesScreen::SmilesScreen()
    : CellsPanel("Smiles", Screens::InnerSmileScreen1, Screens::InnerSmileScreen2)
{
}

void SmilesScreen::createView()
{
    CellsPanel::createView();
    std::vector<NewTabs::Tab> tabs;
    for (const IconId icon : {IconId::IconSmileGroup2, IconId::IconSmileGroup3, IconId::IconSmileGroup4,
             IconId::IconSmileGroup5, IconId::IconSmileGroup6, IconId::IconSmileGroup7})
        tabs.push_back({.icon = icon});
    setTabs(tabs);
}

bool SmilesScreen::hasRecent() const { return !RichTextSmilesCodes::recentSmiles().empty(); }

std::shared_ptr<ScreenData> SmilesScreen::pageOf(int tab) const
{
    if (tab == 0)
        return make<SmilesData>(&RichTextSmilesCodes::recentSmiles);
    // Tab 1 shows category 0, as tab 0 is the recent page. The auto& keeps the result a reference;
    // without it the lambda would return a copy, and the reference that CellsData passes on would
    // dangle.
    return make<SmilesData>([tab]() -> auto& { return RichTextSmilesCodes::emojiCategories()[std::size_t(tab - 1)]; });
}

void SmilesScreen::dispose()
{
    if (_isDisposed)
        return;
    CellsPanel::dispose();
    RichTextSmilesCodes::saveRecentToStore();
}
