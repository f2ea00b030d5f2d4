#pragma once

#include "platform/Sprite.h"

class IconButton;
class Picture;
class Preloader;

// The title row of the payments screen, over the ground of its tabs: back, title, help, settings and sync.
class PaymentsHeader : public Sprite {
public:
    struct Taps {
        Callback<QString> back {};
        Callback<QString> help {};
        Callback<QString> settings {};
        Callback<QString> sync {};
    };
    explicit PaymentsHeader(const Taps& taps)
        : m_taps(taps)
    {
    }

    static int rowHeight(); // of the title, and of the tabs below it
    // Where the content begins.
    static int heightWith(bool tabs);

    void draw(int width, bool tabs);
    void drawTitle(); // the current payments server's
    void showButtons(); // one after the other

    // A spinner in place of the sync button, for half a minute at most.
    void setSyncing(bool syncing);

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void placeSpinner();
    void endSync() { setSyncing(false); }

    Taps m_taps;
    int m_width = 0;
    std::vector<std::shared_ptr<IconButton>> m_buttons {}; // back, help, settings, sync
    std::shared_ptr<Picture> m_title {};
    std::shared_ptr<Preloader> m_spinner {};
};
