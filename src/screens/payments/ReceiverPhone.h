#pragma once

#include "sys/mobileClip/MobileClip.h"

class Country;
class IconButton;
class InputWithPrompt;

// The phone number of who gets money: the calling code of a country and what is typed behind it. It comes from the
// phone book or, after a long press, from the clipboard as well.
class ReceiverPhone : public MobileClip {
public:
    // All its digits, with the calling code.
    void setNumber(const QString& digits);
    QString number() const; // "" when nothing stands behind the calling code

    void setWidth(int width);
    int height() const;
    void drawViewLang();
    void activate();
    void deactivate();
    void dispose() override;

protected:
    void construct() override;

private:
    void pickCountry();
    void onCountry(const std::shared_ptr<Country>& country);
    void setCode(const QString& code);
    void onPhoneBook();
    void onPaste();
    void fill(const QString& digits);
    void updateInput();
    QString shown() const; // tag and field together

    std::shared_ptr<InputWithPrompt> m_input {};
    std::shared_ptr<IconButton> m_phoneBook {};
    QString m_filled {}; // as it came from elsewhere; it is sent so until the user changes it
    bool m_isActive = false;
};
