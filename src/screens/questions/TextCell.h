#pragma once

#include "platform/Colour.h"
#include "platform/Sprite.h"

#include <QString>

class TextField;

// A label and its value, around the line y = 0.
class TextCell : public Sprite {
public:
    struct Look {
        QString label {};
        QString value {};
        double valueSize = 0;
        Rgb valueColour = 0x2D384E;
        bool isAmount = false; // of francs, with small decimals
        double valueRoom = 0; // a longer value takes more lines; 0 = one line as long as it is
    };
    explicit TextCell(const Look& look)
        : m_look(look)
    {
    }

    void cellTuning(const QString& value, const QString& label = {}); // new texts; a null one stays

    double labelWidth() const;
    double valueWidth() const;
    double valueHeight() const;
    void setMultilineForLabel(); // breaks it near its middle, if it has a blank
    void setSmallSizeForValue(double size);

    // The values of cells one below the other end at the same x.
    void placeInTable(double gap);
    // On one base line, or the value below the label where there is no room. Gives whether it is one line.
    bool placeInLine(double gap, double room);
    void placeInColumn();

    static QString broken(const QString& label);

protected:
    void construct() override;

private:
    void drawValue();
    std::shared_ptr<TextField> addPart(const QString& text, double size);

    Look m_look;
    std::shared_ptr<TextField> m_label {};
    std::shared_ptr<Sprite> m_value {};
    double m_ascent = 0; // of the value
};
