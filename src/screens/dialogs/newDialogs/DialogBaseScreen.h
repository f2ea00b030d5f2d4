#pragma once

#include "screens/base/BaseScreen.h"

class ScrollPanel;
class TopBarDialog;

// The frame of the newer dialogs: a rounded white panel with a title bar and a scroll panel. Subclasses fill
// `scrollPanel`; those with buttons below it make room by getMaxContentHeight() and calculateBGHeight().
class DialogBaseScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    int componentsWidth() const;
    void setContainerVerticalPosition();
    virtual int calculateBGHeight() const;
    virtual int getMaxContentHeight() const;
    virtual int headHeight() const { return 0; } // above the panel, for what does not scroll with it
    // Reports 0 and closes; the back key reports nothing.
    virtual void onCloseTap();

    std::shared_ptr<Sprite> container {}; // the panel
    std::shared_ptr<TopBarDialog> topBar {};
    std::shared_ptr<ScrollPanel> scrollPanel {};

private:
    int m_backgroundHeight = 0;
};
