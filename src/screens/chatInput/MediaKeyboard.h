#pragma once

#include "platform/Sprite.h"

class BaseScreen;
class ScreenClass;
class ScreenData;
class ScreenManager;

// The app's own panels in the place of the phone's keyboard: emoji, stickers, attachments, voice, gifts, camera. Each
// is kept for its next showing.
class MediaKeyboard : public Sprite {
public:
    static int usualHeight(); // that of the phone's keyboard, as soon as it is known

    // Slides in over the present one. One that is up already stays as it is.
    void open(const ScreenClass& panel, const std::shared_ptr<ScreenData>& data = nullptr);
    void close();
    const ScreenClass* panel() const { return m_panel; } // null while closed
    bool isSliding() const { return m_isSliding; }
    std::shared_ptr<BaseScreen> kept(const ScreenClass& panel) const; // null until it was shown

    void setSize(int width, int height);
    void activate();
    void deactivate();
    void dispose();

private:
    void makeManager();
    void onShown(const ScreenClass* panel);

    std::shared_ptr<ScreenManager> m_manager {}; // null until the first panel opens
    const ScreenClass* m_panel = nullptr;
    bool m_isSliding = false;
    int m_width = 0;
    int m_height = 0;
};
