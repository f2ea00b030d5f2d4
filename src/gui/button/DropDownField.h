#pragma once

#include "gui/button/DrawnButton.h"

#include <QJsonObject>

// A closed drop-down field: a framed box with what was chosen, and a small arrow. A tap only calls back; the owner lets
// the user choose and hands the choice in. The face comes with the first size.
class DropDownField : public DrawnButton {
public:
    void setSize(int width, int height); // below 1: ignored
    // Null shows the placeholder, a text itself, a record what the subclass makes of it.
    void setValue(const QJsonValue& value = QJsonValue::Null);
    const QJsonValue& getValue() const { return m_value; }
    static QString placeholder();
    void updateDefaultLabel() { redraw(); } // after a change of language

protected:
    explicit DropDownField(const Callback<QString>& callback, const QJsonValue& value = QJsonValue::Null);

    struct Content {
        QString text {};
        QString shortText {}; // where the text has no room; without one it is cut
        QString amount {}; // at the right, its whole part the largest
        QString currency {};
    };
    virtual Content contentOf(const QJsonObject&) const { return {}; }
    virtual void drawBox(Graphics& box, int width, int height) const;
    virtual Rgb amountColour() const;

private:
    void redraw();
    void addTexts(Sprite& box, double right) const;

    QJsonValue m_value;
    int m_width = 0;
    int m_height = 0;
};
