#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/assets/IconId.h"

class IconButton;
class Picture;

// The frame of the older dialogs: a white panel in the middle of the dialog area, with a close button and, if the
// data has a title, a title over a line. Subclasses call drawView() first, put their content below
// `positionDrawing`, set `contentHeight` and end with updateBack().
class PopupDialogBase : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void setWidthAndHeight(int width, int height) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    // The dialog is being closed, by whomever.
    void onBack() override {}

protected:
    void createView() override;
    void drawView() override;
    // Draws the panel and puts it in the middle.
    void updateBack();
    // Reports, where there is somebody to report to, and closes.
    virtual void onCloseButtonClick();
    virtual IconId getCloseButtonIcon() const { return IconId::CloseButtonIcon; }
    virtual double getMaxContentHeight() const;

    int contentWidth = 0; // of the panel
    int contentHeight = 0; // of the panel, if it fits
    int screenWidth = 0; // the area in whose middle it lies
    int screenHeight = 0;
    std::shared_ptr<Sprite> container {}; // the panel
    std::shared_ptr<Picture> titleBitmap {};
    std::shared_ptr<IconButton> buttonClose {};
    std::shared_ptr<Sprite> headerLine {};
    double headerHeight = 0;
    double positionDrawing = 0;
    double padding = 0;

private:
    void initCloseButton();
    void drawTitle(const QString& title, bool wraps);
    QString title() const;
    double titleHeight() const;
};
