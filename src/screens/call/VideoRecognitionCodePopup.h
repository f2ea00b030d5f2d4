#pragma once

#include "platform/Sprite.h"
#include "sys/signals/Signal.h"

class IconButton;
class Picture;

// The code that the bank's staff send the user while they identify him.
class VideoRecognitionCodePopup : public Sprite {
public:
    Signal<> POPUP_CLOSE {"VideoRecognitionCodePopup.POPUP_CLOSE"};

    void setSizes(int width, int height);
    void display(const QString& code);
    void setTurn(double degrees); // of what it lies in
    void activate();
    void deactivate();
    void destroy();

protected:
    void construct() override;

private:
    void drawCode();
    void onClose();

    QSize m_size {};
    QString m_text {};
    std::shared_ptr<Picture> m_code {};
    std::shared_ptr<IconButton> m_close {};
};
