#pragma once

#include "gui/button/DrawnButton.h"

// A bar across the bottom of a screen, as high as its white text and what the phone's home mark covers.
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
    int middleOfText() const { return (getHeight() - m_roomBelow) / 2; }

private:
    void draw();

    QString m_text;
    Rgb m_colour;
    int m_width = 0;
    int m_roomBelow = 0;
};
