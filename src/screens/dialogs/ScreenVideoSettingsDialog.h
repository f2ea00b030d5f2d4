#pragma once

#include "screens/base/BaseScreen.h"

class BitmapButton;
class IconButton;
class Picture;

// How good a picture the user sends: a choice counts at once.
class ScreenVideoSettingsDialog : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void layOutButtons(int top);
    void choose(const QString& quality);
    void close();

    std::shared_ptr<Picture> m_title {};
    std::shared_ptr<IconButton> m_close {};
    std::vector<std::shared_ptr<BitmapButton>> m_buttons {}; // for each quality
};
