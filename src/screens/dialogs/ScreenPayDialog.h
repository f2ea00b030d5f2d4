#pragma once

#include "screens/dialogs/ListPickerBase.h"

// A titled picker of currencies, accounts, cards and filters. See PickerData.
class ScreenPayDialog : public ListPickerBase {
public:
    ScreenPayDialog();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    void createView() override;
    void drawView() override;
    // For what a subclass puts under the list.
    virtual int footerHeight() const { return 0; }
    void doCallBack(const std::shared_ptr<Object>& row);
    void onItemTap(const std::shared_ptr<Object>& row) override;
    void onCloseTap() override;

private:
    void drawHeader();
};
