#pragma once

#include "platform/Sprite.h"

class BottomButtons;
class Picture;
class ScrollPanel;

// The terms of the referral programme, to be accepted before anything else of it is seen.
class ReferralTerms : public Sprite {
public:
    void draw(int width, int top, int height);

    Callback<> onAccept {};
    Callback<> onBack {};
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void drawText(int width);

    int m_textWidth = 0;
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Sprite> m_text {};
    std::shared_ptr<BottomButtons> m_buttons {};
};
