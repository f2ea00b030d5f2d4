#pragma once

#include "screens/base/BaseScreen.h"

class BitmapButton;
class PageSelector;

// Explains gifts in three pages before the first one, and leads to the gifts of the chat's keyboard.
class GiftsTutorialScreen : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override; // no gifts then

protected:
    void createView() override;
    void drawView() override;

private:
    void drawButtons();
    void drawPage(int index);
    void onNext();
    void onPageShown();
    void showLastButton();
    void finish();
    void updateInput();

    int m_page = 0;
    bool m_isChanging = false;
    std::vector<std::shared_ptr<Sprite>> m_pages {};
    std::shared_ptr<PageSelector> m_dots {};
    std::shared_ptr<BitmapButton> m_skip {};
    std::shared_ptr<BitmapButton> m_next {};
};
