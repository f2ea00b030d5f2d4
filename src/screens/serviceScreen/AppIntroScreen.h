/*
 * Declares the intro screen, whose state is the page index, the slide in progress and the size
 * last drawn.
 */
#pragma once

#include "screens/base/BaseScreen.h"

#include <QSize>

class BitmapButton;
class PageSelector;
class Picture;

// Three pages that introduce the app, after the first login on a phone.
class AppIntroScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    std::shared_ptr<BitmapButton> makeButton(const Callback<>& onTap);
    void drawButtons();
    void drawStart();
    std::shared_ptr<Sprite> drawPage(int index) const;
    void onNext();
    void onSlid();
    void showStart();
    void finish();
    void updateActivity();

    // Index into the table of pages; it starts at 0 and onNext raises it by one, up to lastPage.
    int m_page = 0;
    bool m_isSliding = false;
    // A default QSize is -1 by -1, which no real screen has, so the first drawView draws.
    QSize m_drawnSize {};
    std::shared_ptr<Picture> m_background {};
    std::shared_ptr<Sprite> m_current {};
    std::shared_ptr<Sprite> m_former {}; // while it slides out
    std::shared_ptr<PageSelector> m_selector {};
    std::shared_ptr<BitmapButton> m_skip {};
    std::shared_ptr<BitmapButton> m_next {};
};
