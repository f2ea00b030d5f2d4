#pragma once

#include "screens/base/BaseScreen.h"

class Input;
class MultiSelector;
class Preloader;
class ScrollPanel;
class TopBarScreen;

// The categories of channels, as chips to mark; typing leaves those with the text in their name.
class SearchChannelScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void onCategories();
    void onTyped();
    void applyFilter();

    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<Input> m_input {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<MultiSelector> m_categories {};
    std::shared_ptr<Preloader> m_spinner {};
    QString m_wanted {};
};
