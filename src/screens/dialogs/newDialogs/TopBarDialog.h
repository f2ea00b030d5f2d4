#pragma once

#include "platform/Sprite.h"

class IconButton;
class Picture;

// The title of a newer dialog and its close button, over a line.
class TopBarDialog : public Sprite {
public:
    void init(const QString& title, const Callback<>& onClose);
    void draw(int width);
    void activate();
    void deactivate();
    void dispose();
    int trueHeight() const { return m_trueHeight; }

private:
    void createCloseButton(int side);
    void onCloseTap() { m_onClose(); }

    QString m_title {};
    Callback<> m_onClose {};
    std::shared_ptr<Picture> m_titleBitmap {};
    std::shared_ptr<IconButton> m_closeButton {};
    int m_width = -1;
    int m_trueHeight = 0;
    bool m_isDisposed = false;
};
