#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/assets/IconId.h"

class IconButton;

// A popup in the middle of the screen: white below a red band, in whose corner it is closed. Subclasses add their
// controls to `container`.
class RedBandPopup : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override { close(); }

protected:
    void createView() override;
    void drawView() override;
    // For each width anew: from `position` down, and advances it. `drawn` is empty by then.
    virtual void layOut() = 0;
    virtual void initCloseButton();
    virtual IconId getCloseButtonIcon() const { return IconId::CloseButtonIcon; }
    virtual void onCloseButtonClick() { close(); }
    virtual void updateBack();
    virtual void close();

    // Centred, and moves `position` below it.
    void addText(const QString& text, double size, Rgb colour);

    std::shared_ptr<Sprite> container {};
    std::shared_ptr<Sprite> drawn {}; // what has one width for life
    std::shared_ptr<IconButton> closeButton {};
    int headerHeight = 0;
    int padding = 0;
    int position = 0;

private:
    int topOf(double scale) const;

    int m_contentWidth = 0;
};
