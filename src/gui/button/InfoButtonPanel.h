#pragma once

#include "platform/Sprite.h"

class BitmapButton;

// A strip with a short message and a cross to close it. It stays until its owner hides it.
class InfoButtonPanel : public Sprite {
public:
    Callback<bool> tapCallback {}; // true = the cross

    void setText(const QString& text); // understands simple markup
    int viewWidth() const { return m_width; }
    void setViewWidth(int width);
    void updateViewport();
    double height() const override; // of the message

    // One after the other; times in seconds.
    void show(double time = 0.2, double delay = 0);
    void hide(double time = 0.2, double delay = 0);
    bool isShown() const { return m_isShown; }

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void onInfo() { tapCallback(false); }
    void onClose() { tapCallback(true); }

    QString m_text = QStringLiteral("");
    int m_width = 400;
    bool m_isShown = false;
    std::shared_ptr<BitmapButton> m_info {};
    std::shared_ptr<BitmapButton> m_close {};
};
