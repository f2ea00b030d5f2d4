#pragma once

#include "gui/button/DropDownField.h"

// The drop-down field of a plain text: a currency, a number of days.
class DDFieldButton : public DropDownField {
public:
    explicit DDFieldButton(const Callback<QString>& callback, const QString& value = {})
        : DropDownField(callback, orNone(value))
    {
    }

    // An empty one brings the placeholder back.
    void setValue(const QString& value = {}) { DropDownField::setValue(orNone(value)); }
    // What is shown: the placeholder while nothing is chosen.
    QString value() const { return getValue().toString(placeholder()); }

private:
    static QJsonValue orNone(const QString& value) { return value.isEmpty() ? QJsonValue() : QJsonValue(value); }
};
