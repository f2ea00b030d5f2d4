#pragma once

#include "platform/Sprite.h"
#include "sys/assets/IconId.h"

// The busy spinner, placed by its centre. Takes no input.
//
//     m_preloader = make<Preloader>();
//     addChild(m_preloader);
//     m_preloader->show();
//     ... m_preloader->hide(true); // and disposes it then
class Preloader : public Sprite {
public:
    explicit Preloader(int size = -1, IconId icon = IconId::PreloaderShape); // -1 = one finger

    // With overrideAnimation off a spinner on show goes on; without `animate` it stands still at full size.
    void show(bool overrideAnimation = true, bool animate = true);
    void hide(bool disposeOnHide = false, const Callback<>& callback = {}, double hideTime = 0.3, double delay = 0);
    void setShown(bool shown);
    bool isShown() const { return m_isShown; }
    double MAX_SCALE = 1;

    // The turning alone.
    void startAnimation();
    void stopAnimation();

    int originalWidth() const { return m_originalSize.width(); }
    int originalHeight() const { return m_originalSize.height(); }

    void dispose();
    bool isDisposed() const { return m_isDisposed; }

protected:
    void construct() override;

private:
    void onFrame();
    void onHidden();

    int m_size;
    IconId m_icon;
    std::shared_ptr<Sprite> m_holder {};
    QSize m_originalSize {};
    int m_speed = 1; // degrees a frame
    bool m_isShown = false;
    bool m_disposeOnHide = false;
    bool m_isDisposed = false;
    Callback<> m_onHidden {};
};
