#pragma once

#include <QString>
#include <memory>

class TextField;

// What the keypad asks of the text input it types into.
class SoftKeyboardInput {
public:
    virtual ~SoftKeyboardInput() = default;

    virtual QString getMode() const = 0; // "phone", "digit" or "digitdecimal"
    virtual std::shared_ptr<TextField> getTextField() const = 0;
    virtual int getDecimals() const = 0; // -1 = any number
    virtual double getMaxValue() const = 0; // NaN = none
    virtual double getMinValue() const = 0;
    virtual void setIncorrect(bool incorrect) = 0;
    // False when it has no way of its own: then the keypad types what the clipboard holds.
    virtual bool paste() { return false; }
};
