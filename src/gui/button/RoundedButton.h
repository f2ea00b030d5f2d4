#pragma once

#include "gui/button/DrawnButton.h"
#include "sys/assets/IconId.h"

class TextField;

struct RoundedLook {
    QString label {};
    Rgb topColor = 0;
    Rgb bottomColor = 0; // of the strip that shows as a shadow
    IconId icon = IconId::None; // before the text
    std::optional<double> cornerRounding {}; // twice the visible radius
    std::optional<double> shadowHeight {}; // 0 = flat
    int boxHeight = -1;
    int fontSize = -1;
};

// A white text on a raised box, as wide as the text within the limits. Draw it once those are set.
class RoundedButton : public DrawnButton {
public:
    explicit RoundedButton(const RoundedLook& look)
        : m_look(look)
    {
    }

    // 0 = no limit. The upper one wins.
    void setSizeLimits(int minimum, int maximum);
    void draw(); // only after a change
    void setValue(const QString& label = {}); // and draws; null = "Invite"
    bool isTextCropped() const;
    int getWidth() const { return layOut().width; }
    int getHeight() const; // with the shadow's strip

protected:
    void construct() override;

private:
    struct Layout {
        int width = 0;
        double textWidth = 0; // what the whole text takes
        int textRoom = 0;
    };
    Layout layOut() const;
    double iconWidth() const;
    double iconGap() const;

    RoundedLook m_look;
    int m_minimum = 0;
    int m_maximum = 0;
    bool m_isStale = true;
    std::shared_ptr<TextField> m_field {};
    std::shared_ptr<Picture> m_icon {};
};
