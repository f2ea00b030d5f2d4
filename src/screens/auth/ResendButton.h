#pragma once

#include "platform/Timer.h"
#include "screens/auth/LoginButton.h"

// Asks for the code again. The first tap sends; the next one, or a failure, only locks the button for a minute.
class ResendButton : public LoginButton {
public:
    ResendButton();

    void draw(int width); // also after a change of language
    Callback<> onSend {};
    void onReply(bool error);

    void activate() override; // not while it is locked
    void deactivate() override;
    void dispose() override;

protected:
    void construct() override;

private:
    void onTap();
    void lock();
    void onTick();

    Timer m_timer;
    int m_rest = 0; // seconds; 0 = not locked
    int m_width = 0;
    bool m_isPending = false;
    bool m_isWanted = false;
};
