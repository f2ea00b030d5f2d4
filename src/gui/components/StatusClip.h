#pragma once

#include "platform/Sprite.h"

class Picture;

// A strip with a line of text that slides into view above its own position, and away again by itself. Only people of
// a company see it.
class StatusClip : public Sprite {
public:
    void setSize(int width, int height);
    // A newer text replaces the one on show.
    void show(const QString& text);
    // A text that is just coming stays long enough to be read.
    void hide();
    void destroy();

protected:
    void construct() override;

private:
    void drawText();
    void slideTo(double y, const Callback<>& onEnd);
    void slideIn();
    void slideOut();
    void onSlidIn();
    void onRead();
    void onSlidOut();
    void cancelAll();

    std::shared_ptr<Sprite> m_content {};
    std::shared_ptr<Picture> m_picture {};
    int m_width = 0;
    int m_height = 0;
    QString m_text {};
    bool m_isShown = false; // stands still in full view
    bool m_hideRequested = false;
};
