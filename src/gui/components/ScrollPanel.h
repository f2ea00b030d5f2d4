#pragma once

#include "sys/mobileClip/MobileClip.h"
#include "sys/theme/AppTheme.h"

class TapperInstance;

// A column of controls that the user drags up and down. Whoever adds them also places them and disposes them; the
// panel moves them, hides those out of sight, and keeps the field that is typed into above the keyboard.
//
//     m_panel = make<ScrollPanel>();
//     m_panel->setBackground(false);
//     m_panel->addObject(m_title);
//     ... on every layout:
//     m_panel->setWidthAndHeight(width, height, false);
//     m_panel->update();
//     ... while the screen takes touches:
//     m_panel->enable();
class ScrollPanel : public MobileClip {
public:
    void addObject(const std::shared_ptr<Node>& object);
    void addObject(const std::shared_ptr<MobileClip>& clip);
    void removeObject(const std::shared_ptr<Node>& object);
    void removeObject(const std::shared_ptr<MobileClip>& clip);
    void removeAllObjects();
    // After objects changed their size or place.
    void updateObjects();

    void setWidthAndHeight(int width, int height, bool needUpdate = true);
    // Above a bar of buttons, with which it shares the height. The bar is hidden where it leaves the field in use no
    // room.
    void setSizeAbove(Node& bar, int barHeight, int width, int height);
    void update();
    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    int height() const { return m_height; }

    // Takes drags whenever the content does not fit.
    void enable();
    void disable();

    void scrollToPosition(int position);
    void scrollToBottom();
    int getPositionY() const;
    bool fitInScrollArea() const;
    bool isItemVisible(const Node& item) const; // as a whole
    int itemsHeight() const; // from the panel's top to the end of the lowest object
    void setRoomBelow(int pixels); // free space at the end of the content
    double heightInFocus() const; // of the object that holds the field in use; 0 without one

    void hideScrollBar();
    static int getScrollBarWidth();

    // What the objects lie in. What is put there directly scrolls, too, but stays visible.
    const std::shared_ptr<Sprite>& containerBox() const { return m_box; }

    bool background() const { return !_isDisposed && m_background; }
    void setBackground(bool shown);
    Rgb backgroundColor() const { return _isDisposed ? 0 : m_backgroundColor; }
    void setBackgroundColor(Rgb colour);
    double backgroundAlpha() const { return _isDisposed ? 0 : m_backgroundAlpha; }
    void setBackgroundAlpha(double alpha);
    void setMask(bool clips); // off: objects may reach over its edges

    void dispose() override;

protected:
    void construct() override;

private:
    double contentHeight() const;
    void updateDragging(double content);
    void drawBackground();
    void setScrollBarSize(double content);
    void onDragged(bool stopped);
    void endMovement();
    void onMoved(bool stopped);
    void moved(bool stopped, double content);
    void checkBoxBounds(bool stopped, double content);
    void settle(double y, const Callback<>& onEnd = {});
    void onSettling();
    void onTweenMovingComplete();
    void fadeScrollBar();
    void setBarAlpha(double alpha);
    void cull();
    void checkForItemInFocus(double content);
    std::shared_ptr<Node> itemInFocus() const;
    std::optional<QRectF> placeInFocus() const;

    std::shared_ptr<Sprite> m_box {};
    std::shared_ptr<Sprite> m_scrollBar {};
    std::vector<std::shared_ptr<Node>> m_items {};
    std::shared_ptr<TapperInstance> m_tapper {};
    bool m_isEnabled = false;
    bool m_takesDrags = false;
    bool m_isMoving = false; // by the finger, or still coasting
    int m_roomBelow = 0;
    int m_width = 320;
    int m_height = 240;
    bool m_background = true;
    double m_backgroundAlpha = 1;
    bool m_clips = true;
    Rgb m_backgroundColor = AppTheme::WHITE;
};
