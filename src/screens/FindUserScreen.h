#pragma once

#include "screens/phoneSearch/PhoneSearchScreen.h"

// Adds who has a phone number to the user's contacts, and to the phone's address book.
class FindUserScreen : public PhoneSearchScreen {
public:
    FindUserScreen();
    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    Action actionFor(State state) override;

private:
    void addToContacts();
    void onAdded(const std::shared_ptr<ContactVO>& contact, const PHPRespond& respond);
    void saveToPhone();
    bool writeToPhone(); // false where the user has not allowed it
    void onPhoneError(const QString& error);
    void tellOutcome();

    bool m_isPhoneRefused = false;
};
