#pragma once

#include "platform/Sprite.h"

class ImageBitmapData;
class Picture;

// Asks to confirm or drop what is shown above it: CANCEL and OK along the bottom of the view, or one of them alone.
class LightboxMenu : public Sprite {
public:
    void setSize(int width, int height); // of the view; the buttons are a tenth as high
    void setCallbacks(const Callback<>& cancelCallback, const Callback<>& okCallback); // null: no such button
    void show();
    void hide();
    void callCancel() { m_cancelCallback(); }
    void dispose();

    int buttonVerticalSize() const;
    int hideOffset() const { return m_hideOffset; }
    void setHideOffset(int offset); // downwards

protected:
    void construct() override;

private:
    void layOut();
    void place();
    void onTap(PointerEvent& event);

    int m_viewWidth = 100;
    int m_viewHeight = 100;
    int m_hideOffset = 0;
    bool m_isShown = false;
    Callback<> m_cancelCallback {};
    Callback<> m_okCallback {};
    std::shared_ptr<Sprite> m_holder {};
    std::shared_ptr<Picture> m_buttonCancel {};
    std::shared_ptr<Picture> m_buttonOk {};
};
