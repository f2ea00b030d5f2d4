/*
 * Supplies CellsPanel with tabs, page data and the test for recent emoji, and saves those on
 * disposal.
 */
#pragma once

#include "screens/keyboardScreens/CellsPanel.h"

// The emoji of the chat's keyboard.
class SmilesScreen : public CellsPanel {
public:
    SmilesScreen();
    void dispose() override;

protected:
    void createView() override;
    bool hasRecent() const override;
    std::shared_ptr<ScreenData> pageOf(int tab) const override;
};
