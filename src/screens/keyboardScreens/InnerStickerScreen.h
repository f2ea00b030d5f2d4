#pragma once

#include "data/Sticker.h"
#include "screens/keyboardScreens/CellsPage.h"

using StickersData = CellsData<std::shared_ptr<Sticker>>;

// One page of stickers. Each tap is a message, but the same sticker only once in a second.
class InnerStickerScreen : public CellsPage<std::shared_ptr<Sticker>> {
public:
    InnerStickerScreen();
    void activateScreen() override;

protected:
    void createView() override;
    int cellSide() const override;
    void onCell(const std::shared_ptr<Sticker>& sticker) override;

private:
    void onWaitingEnds();
    bool m_isOutdated = false;
};
