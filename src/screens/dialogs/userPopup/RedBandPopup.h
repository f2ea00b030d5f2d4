#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/assets/IconId.h"

class IconButton;

// A popup in the middle of the screen: white below a red band, in whose corner it is closed. Subclasses add their
// content to `container` in initScreen(), from `position` down, and advance it.
class RedBandPopup : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override { close(); }

protected:
    void createView() override;
    void drawView() override;
    virtual void initCloseButton();
    virtual IconId getCloseButtonIcon() const { return IconId::CloseButtonIcon; }
    virtual void onCloseButtonClick() { close(); }
    virtual void updateBack();
    virtual void close();

    // Centred, and moves `position` below it.
    void addText(const QString& text, double size, Rgb colour);

    std::shared_ptr<Sprite> container {};
    std::shared_ptr<IconButton> closeButton {};
    int contentWidth = 0; // that of the screen on which it was opened
    int headerHeight = 0;
    int padding = 0;
    int position = 0;

private:
    int topOf(double scale) const;
};
