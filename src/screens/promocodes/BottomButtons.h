#pragma once

#include "platform/Sprite.h"

class RoundedButton;

// The two flat buttons at the lower edge of a screen: a grey one that leads back, and a green one that goes on.
class BottomButtons : public Sprite {
public:
    BottomButtons(const QString& left, const QString& right);

    void draw(int screenWidth, int screenHeight);
    // The green one alone, with another text and as wide as both. It fades in.
    void showLast(const QString& label);
    double height() const override;

    Callback<> onLeft {};
    Callback<> onRight {};
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    std::shared_ptr<RoundedButton> makeButton(const QString& label, Rgb colour);
    void onLeftTap() { onLeft(); }
    void onRightTap() { onRight(); }

    QString m_leftText;
    QString m_rightText;
    bool m_isLast = false;
    std::shared_ptr<RoundedButton> m_left {};
    std::shared_ptr<RoundedButton> m_right {};
};
