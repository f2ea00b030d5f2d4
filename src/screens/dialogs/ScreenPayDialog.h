#pragma once

#include "screens/base/BaseScreen.h"

class IconButton;
class List;
class TextField;

// A titled picker of currencies, accounts, cards and filters. See PickerData.
class ScreenPayDialog : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    // For what a subclass puts under the list.
    virtual int footerHeight() const { return 0; }
    void doCallBack(const std::shared_ptr<Object>& row);

    std::shared_ptr<List> list {};
    std::shared_ptr<Sprite> topBox {};
    std::shared_ptr<IconButton> closeBtn {};

private:
    void drawHeader();
    void onItemTap(const std::shared_ptr<Object>& row);
    void onCloseTap();

    std::shared_ptr<TextField> m_title {};
};
