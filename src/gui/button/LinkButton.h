#pragma once

#include "gui/button/BitmapButton.h"

// An underlined line of text to tap on, with room for the finger around it.
class LinkButton : public BitmapButton {
public:
    explicit LinkButton(int touchMargin)
        : m_touchMargin(touchMargin)
    {
    }
    // A longer text ends in "...".
    void draw(const QString& text, int maxWidth);

protected:
    void construct() override;

private:
    int m_touchMargin;
};
