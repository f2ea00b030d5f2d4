#pragma once

#include "platform/Timer.h"
#include "screens/auth/ResendButton.h"

class Layout;
class TextField;

// What surrounds the entry of a login code: Cancel, Resend, and after a minute the offer of a call.
class CodeEntry : public Object {
public:
    explicit CodeEntry(std::shared_ptr<Layout> layout);

    void draw(int buttonWidth); // also after a change of language
    Callback<> onCancel {};
    Callback<> onResend {};
    Callback<> onCall {};
    Callback<> onChange {}; // there is another control to place

    void enter();
    void leave();
    bool isEntered() const;
    // While a code is checked.
    void hide();
    void show();
    void onReply(bool error) { m_resend->onReply(error); }

    // Cancel and Resend share a row below the main button; a call is offered in the row below them.
    void place(const Node& mainButton);
    void setScreenWidth(int width); // before the layout is updated
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    std::vector<std::shared_ptr<LoginButton>> buttons() const { return {m_cancel, m_resend, m_call}; }
    void startCountdown();
    void showCountdown();
    void onTick();
    void onCallTap();
    void unlockCall();

    std::shared_ptr<Layout> m_layout;
    std::shared_ptr<LoginButton> m_cancel {};
    std::shared_ptr<ResendButton> m_resend {};
    std::shared_ptr<LoginButton> m_call {};
    std::shared_ptr<TextField> m_countdown {};
    Timer m_timer;
    int m_rest = 0; // seconds until a call is offered
    int m_buttonWidth = 0;
    bool m_isActive = false;
    bool m_isHidden = false;
};
