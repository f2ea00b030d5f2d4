#pragma once

#include "gui/tabs/MainColors.h"
#include "platform/Sprite.h"

class ChatSettingsModel;
class ChatVO;
class ImageUse;
class Picture;
class Pixels;

// What lies behind the messages of a chat: the picture that its channel has, else the built-in one that the user
// chose, else a plain colour.
class ChatBackground : public Sprite {
public:
    static constexpr Rgb PLAIN = MainColors::CHAT_COLOR_1;

    // A channel's picture begins at `top`.
    void setSize(int width, int height, int top);
    // Either may be null. What is on show already stays as it is.
    void update(const ChatVO* chat, const ChatSettingsModel* settings);
    // The screen has slid in: a picture that came meanwhile, or comes from now on, fades in.
    void reveal();
    void dispose();

    Rgb textColour() const { return m_textColour; } // for what lies over it
    double brightness() const { return m_brightness; } // 0 to 1

    Callback<> onPictureShown {};

protected:
    void construct() override;

private:
    void onLoaded(const QString& url, ImageUse& picture, bool success);
    void forget();
    void show(const Pixels& picture, int top);
    void clear();
    void fadeIn();

    int m_width = 0;
    int m_height = 0;
    int m_top = 0;
    QString m_wanted {}; // the id of a built-in picture, or an address
    std::shared_ptr<Picture> m_picture {};
    bool m_isLate = false; // the picture was not at hand at once
    bool m_isRevealed = false;
    Rgb m_textColour = 0;
    double m_brightness = 0;
};
