#pragma once

#include "gui/tabs/Tabs.h"

class BitmapButton;

// A strip with an arrow at each end that has more tabs. When all fit, tabs that can grow fill the row.
class TabsPay : public Tabs {
public:
    using Tabs::Tabs;

    void select(const QString& id, bool animate = true, bool ignoreSide = false) override;
    void setWidthAndHeight(int width, int height) override;
    int width() const override { return m_fullWidth; }

    void activate() override;
    void deactivate() override;
    void dispose() override;

protected:
    void updateView() override;
    void onMove(bool stopped) override;

private:
    std::shared_ptr<BitmapButton> makeArrow(bool left);
    void drawArrows();
    void share(int freeWidth); // for each tab
    void checkArrows();
    void onLeft();
    void onRight();

    int m_fullWidth = 320;
    bool m_allFit = true;
    int m_arrowHeight = 0;
    std::shared_ptr<BitmapButton> m_left {};
    std::shared_ptr<BitmapButton> m_right {};
};
