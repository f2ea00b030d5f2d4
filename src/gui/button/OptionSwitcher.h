#pragma once

#include "platform/Sprite.h"
#include "sys/signals/Signal.h"

class BitmapToggleSwitch;
class Picture;
class Pixels;

struct OptionRow {
    int width = 340;
    int height = 0; // 0 = one finger
    std::shared_ptr<Pixels> icon {}; // goes over to the row
    QString label {};
    bool selected = false;
    bool expand = true; // the switch at the row's right end, else right after the label
    std::optional<Rgb> textColor {};
};

// A settings row: an icon, a label and a switch. Only what the user does is reported.
class OptionSwitcher : public Sprite {
public:
    OptionSwitcher();

    // Again: everything is set anew, but the first icon stays.
    void create(const OptionRow& row);
    void activate();
    void deactivate();
    void dispose();

    // Gets the new state. Until it returns isSelected() is the old one, and it may set the switch back.
    Callback<bool> onSwitchCallback {};
    // The label of any row whose switch was used.
    static inline constinit Signal<QString> S_CLICK {"OptionSwitcher.S_CLICK"};

    bool isSelected() const { return m_isSelected; }
    void setIsSelected(bool selected);

    int viewWidth() const { return m_width; }
    void setViewWidth(int width) { setSize(width, m_height); }
    int viewHeight() const { return m_height; }
    void setViewHeight(int height) { setSize(m_width, height); }
    void setSize(int width, int height);
    double trueWidth() const; // up to the switch's right edge

    std::shared_ptr<BitmapToggleSwitch> toggler {}; // from create() on

protected:
    // Not called for a row of less than two fingers.
    virtual void updateViewPort();
    void placeLabel(double x, Rgb colour);
    // Puts it around the row's middle line.
    void placeAt(double x, Node& part) const;

    std::shared_ptr<Picture> iconBitmap {};
    std::shared_ptr<Picture> textBitmap {};

private:
    void layOut();
    void onToggled();

    QString m_label {};
    Rgb m_textColor;
    int m_width = 340;
    int m_height;
    bool m_expand = true;
    bool m_isSelected = false;
    bool m_isDisposed = false;
};
