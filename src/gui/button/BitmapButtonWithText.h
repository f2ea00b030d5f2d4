#pragma once

#include "gui/button/BitmapButton.h"
#include "platform/TextField.h"

struct TextButtonLook {
    int width = 1;
    int height = 1;
    QString label {};
    std::shared_ptr<Node> icon {};
    Align align = Align::Center; // in the middle, icon and label lie on each other
    Argb colour = 0x44000000; // with its alpha
    int leftLabelOffset = -1; // a tenth of the width unless given
    int rightLabelOffset = -1;
    double textSizeModifyer = 0.6; // of the height
};

// A flat box with a light label and an icon.
class BitmapButtonWithText : public BitmapButton {
public:
    explicit BitmapButtonWithText(const TextButtonLook& look)
        : m_look(look)
    {
    }

    void setIcon(const std::shared_ptr<Node>& icon);
    void draw(int width);
    // Crosses to serve as icons.
    static std::shared_ptr<Node> closeButtonIcon();

protected:
    void construct() override;

private:
    void redraw();

    TextButtonLook m_look;
};
