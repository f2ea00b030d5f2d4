#pragma once

#include "gui/button/BitmapButton.h"
#include "sys/assets/IconId.h"

#include <optional>

// A bare icon to tap on: the back, close and action marks of bars and dialogs. Grows under the finger.
class IconButton : public BitmapButton {
public:
    // As high as given, with the icon's own proportions.
    IconButton(IconId icon, int height, std::optional<Rgb> colour = {})
        : m_icon(icon)
        , m_height(height)
        , m_colour(colour)
    {
    }

    void setIcon(IconId icon, std::optional<Rgb> colour = {});

protected:
    void construct() override;

private:
    IconId m_icon;
    int m_height;
    std::optional<Rgb> m_colour;
};
