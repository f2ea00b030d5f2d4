#pragma once

#include "platform/Sprite.h"
#include "sys/signals/Signal.h"

#include <QRect>
#include <array>

class BitmapButton;
class IconButton;
class ImageBitmapData;
class Picture;
class Preloader;

// The choice between the two payments servers, over the whole payments screen. Each half says what the user has there:
// an account to log in to, or one to open.
class PaymentsAPISelector : public Sprite {
public:
    // PayAPIManager knows which one. Whoever hears of it may dispose the panel within the call.
    Signal<> S_ON_SELECT_API {"PaymentsAPISelector.S_ON_SELECT_API"};

    // Checks both servers, also when it is on show already.
    void initScreen(int width, int height);
    void setSize(int width, int height);
    void activateScreen();
    void deactivateScreen();
    void drawViewLang();
    void dispose();

protected:
    void construct() override;

private:
    struct Server;
    static const Server servers[2];
    struct Half {
        std::shared_ptr<Picture> logo {};
        std::shared_ptr<Picture> text {};
        std::shared_ptr<BitmapButton> button {};
        std::shared_ptr<Preloader> spinner {};
        QRect box {};
    };

    void check();
    void onSwissChecked() { onChecked(0); }
    void onEuropeChecked() { onChecked(1); }
    void onChecked(std::size_t index);
    void onSwissTap() { onTap(0); }
    void onEuropeTap() { onTap(1); }
    void onTap(std::size_t index);
    void onSaveSelectionTap();
    void updateSaveButtonActivity();
    void drawView();
    void drawHalves();
    static std::shared_ptr<ImageBitmapData> renderText(const Server& server, int width, double part);
    void drawHalf(std::size_t index);
    void drawFace(std::size_t index);
    void drawSaveButton();
    static void onBack();

    int m_width = 400;
    int m_height = 100;
    bool m_savesSelection = false;
    bool m_isActive = false;
    bool m_isDisposed = false;
    std::shared_ptr<IconButton> m_back {};
    std::shared_ptr<Picture> m_ribbon {};
    std::shared_ptr<BitmapButton> m_save {};
    std::array<Half, 2> m_halves {};
};
