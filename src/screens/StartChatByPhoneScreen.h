#pragma once

#include "screens/phoneSearch/PhoneSearchScreen.h"

// Opens a chat with who has a phone number.
class StartChatByPhoneScreen : public PhoneSearchScreen {
public:
    StartChatByPhoneScreen();

protected:
    Action actionFor(State state) override;

private:
    void startChat();
};
