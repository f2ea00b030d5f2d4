#pragma once

#include <QRect>
#include <QString>
#include <memory>

class Pixels;
class TextField;

// Draws the keys of a keypad, one after the other, into its bitmap.
class SoftKeyboardFlatButton {
public:
    struct Face {
        QString text {};
        QString label {}; // small, below the text
        bool isSystem = false; // grey, with its text in the middle
        bool isWhite = false; // a system key that looks like a digit
        bool isBackspace = false;
    };

    SoftKeyboardFlatButton();

    void draw(Pixels& keys, const QRect& box, const Face& face);

private:
    void drawTexts(Pixels& keys, const QRect& box, const Face& face);
    void drawBackspace(Pixels& keys, const QRect& box);

    std::shared_ptr<TextField> m_text;
    std::shared_ptr<TextField> m_label;
};
