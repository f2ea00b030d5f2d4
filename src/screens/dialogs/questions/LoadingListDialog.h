#pragma once

#include "screens/dialogs/ListPickerBase.h"

// A white panel as wide as the dialog area: a title, and rows which the device may have already. A strip below the
// title grows until the server has answered.
class LoadingListDialog : public ListPickerBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

protected:
    explicit LoadingListDialog(const char* listName);

    void createView() override;
    void drawView() override;
    // What stands between title and rows, drawn into `topBox` from `y` on. Gives its height.
    virtual int drawHead(int y) = 0;

    void startLoading();
    void endLoading();

    int titleHeight() const;

private:
    void onAlmostLoaded();
    void onStripFull();
    void growStrip(double from, double to, double seconds, const Callback<>& then);
    void drawStrip(double part, double height = 1);

    std::shared_ptr<Sprite> m_strip {};
    double m_stripPart = 0; // of the width
    bool m_isLoading = false;
};
