/*
 * Declares the sticker panel, which starts with a preloader and gets its tabs when the group icons
 * have been answered, and the signal by which a tapped sticker leaves as a message.
 */
#pragma once

#include "screens/keyboardScreens/CellsPanel.h"
#include "sys/imageManager/ImageUse.h"

class Preloader;

// The stickers of the chat's keyboard.
class StickersScreen : public CellsPanel {
public:
    // The whole message.
    static inline constinit Signal<QString> S_STICKER_PRESSED {"StickersScreen.S_STICKER_PRESSED"};

    StickersScreen();
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

protected:
    void drawView() override;
    bool hasRecent() const override;
    std::shared_ptr<ScreenData> pageOf(int tab) const override;

private:
    struct Icon {
        QString key {};
        ImageUse picture {};
        // An answer without a picture counts too, so a slow icon can't hold up the tabs.
        bool hasCome = false;
    };
    void askForIcons();
    void onIcon(const QString& key, ImageUse& picture);
    void onAllIcons();

    std::vector<Icon> m_icons {}; // by group
    std::shared_ptr<Preloader> m_preloader {};
};
