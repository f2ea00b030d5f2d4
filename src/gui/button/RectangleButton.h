#pragma once

#include "gui/button/DrawnButton.h"

// A bar across the screen, as high as its white text.
class RectangleButton : public DrawnButton {
public:
    RectangleButton(const QString& text, Rgb colour)
        : m_text(text)
        , m_colour(colour)
    {
    }

    void setWidth(double width) override; // and draws
    void setValue(const QString& text = {}); // and draws; null = "OK"
    int getWidth() const { return m_width; }
    int getHeight() const { return int(height()); }

private:
    void draw();

    QString m_text;
    Rgb m_colour;
    int m_width = 0;
};
