#pragma once

#include "platform/Object.h"

#include <QString>

// A lone text or number where any value may travel. A null, an empty text and 0 count as nothing set.
class TextValue : public Object {
public:
    explicit TextValue(QString text)
        : text(std::move(text))
    {
    }
    const QString text;

    // Null when the value is no text.
    static QString of(const std::shared_ptr<Object>& value)
    {
        const auto found = std::dynamic_pointer_cast<TextValue>(value);
        return found ? found->text : QString();
    }
};

class NumberValue : public Object {
public:
    explicit NumberValue(double number)
        : number(number)
    {
    }
    const double number;

    static double of(const std::shared_ptr<Object>& value, double otherwise = 0)
    {
        const auto found = std::dynamic_pointer_cast<NumberValue>(value);
        return found ? found->number : otherwise;
    }
};

inline bool isSet(const std::shared_ptr<Object>& value)
{
    if (std::dynamic_pointer_cast<TextValue>(value))
        return !TextValue::of(value).isEmpty();
    if (std::dynamic_pointer_cast<NumberValue>(value))
        return NumberValue::of(value) != 0;
    return value != nullptr;
}
