#pragma once

#include "gui/megaText/RichTextSmilesCodes.h"
#include "screens/keyboardScreens/CellsPage.h"

class BitmapButton;

using SmilesData = CellsData<std::shared_ptr<Smile>>;

// One page of emoji, with a key that deletes. Each tap goes to the open chat's text field.
class InnerSmileScreen : public CellsPage<std::shared_ptr<Smile>> {
public:
    InnerSmileScreen();

    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    int gridWidth() const override;
    int cellSide() const override;
    void onCell(const std::shared_ptr<Smile>& smile) override;

private:
    std::shared_ptr<BitmapButton> m_backspace {};
};
