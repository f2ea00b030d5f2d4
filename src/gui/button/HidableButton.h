#pragma once

#include "gui/button/Pressable.h"
#include "sys/assets/IconId.h"

class BitmapButton;
class ImageBitmapData;

// A floating button, parked half beyond the right edge. A first tap or a drag to the left slides it in, a tap on it
// then acts; after three seconds, or dragged to the right, it parks again.
class HidableButton : public Pressable {
public:
    Callback<> tapCallback {};

    void setDesign(IconId icon, int size = -1); // one finger unless given
    void setDesign(const std::shared_ptr<ImageBitmapData>& face);
    // Where it stands when slid in. A press in progress goes on where it was.
    void setPosition(int x = 0, int y = 0);
    // How far above the stage's lower edge a drag ends.
    void setOffset(int offset) { m_bottomOffset = offset; }

    // Peeks out again and again to draw attention; a tap then acts at once.
    void startWiggle();
    void stopWiggle();

    void activate() override;
    void deactivate() override;
    void dispose() override;

protected:
    void construct() override;
    void pressed() override;
    void held(QPointF way) override;
    bool followsFinger() const override { return true; }
    void released(bool inside) override;
    void cancelled() override;

private:
    void tap();
    void act();
    void place(double time);
    void park();
    void wiggle();
    double parkedX() const { return m_anchor.x() + m_hideDistance; }

    std::shared_ptr<BitmapButton> m_button {};
    QPoint m_anchor {};
    int m_hideDistance = 0;
    int m_bottomOffset = 0;
    bool m_isCollapsed = true;
    bool m_isWiggling = false;
    bool m_isDragging = false;
    QPoint m_startPlace {}; // of the button at the press
    QPoint m_startWay {}; // of the finger when the press became a drag
};
