#pragma once

#include "gui/tabs/NewTabs.h"
#include "screens/base/BaseScreen.h"

class ScreenManager;
class Swiper;

// A panel of the chat's keyboard that offers cells to tap, page by page below a strip of tabs. The first page holds
// what was used most.
class CellsPanel : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void showRecent() override;

protected:
    // Two names for the page's class: they take turns, so that one can slide in over the other.
    CellsPanel(const char* name, const ScreenClass& page, const ScreenClass& otherPage);

    void createView() override;
    void drawView() override;

    // The first tab is added here. Opens the recent page, or the next one while there is nothing recent.
    void setTabs(const std::vector<NewTabs::Tab>& tabs);
    void setTabPicture(int tab, const std::shared_ptr<ImageBitmapData>& picture) { m_strip->setPicture(tab, picture); }
    virtual bool hasRecent() const = 0;
    virtual std::shared_ptr<ScreenData> pageOf(int tab) const = 0; // 0 = recent

private:
    void layOutStrip();
    void onTab(const QString& id);
    void onSwipe(const QString& direction);
    void onPageShown();

    const char* m_name;
    const ScreenClass* m_nextPage;
    const ScreenClass* m_otherPage;
    std::shared_ptr<NewTabs> m_strip {}; // null until there are tabs
    std::shared_ptr<ScreenManager> m_pages {};
    std::shared_ptr<Swiper> m_swiper {};
    int m_tab = 0;
    bool m_changesAtOnce = false;
};
