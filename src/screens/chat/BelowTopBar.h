#pragma once

#include "platform/Sprite.h"

class BitmapButton;
class ConnectionIndicator;
class InfoButtonPanel;

// What hangs below the top bar of a chat: the offer to forward a message, the word that there is no connection, and
// the lock of a chat with a PIN.
class BelowTopBar : public Sprite {
public:
    void place(int top, int width);
    int rowsHeight() const; // of all but the lock

    // A message may wait to be forwarded. Taps count from the moment the chat is open.
    void showForwarding();
    void onChatOpened();
    void showLock(bool shown);

    void activate();
    void deactivate();
    void dispose();

    Callback<> onLockTap {};
    Callback<> onRows {}; // one has come or gone; also told once by activate()

protected:
    void construct() override;

private:
    void onForwarding(bool isCancelled);
    void onNetworkChanged();
    void onLock();
    void arrange();
    int forwardingHeight() const;

    int m_width = 0;
    bool m_isChatOpen = false;
    std::shared_ptr<InfoButtonPanel> m_forwarding {};
    std::shared_ptr<ConnectionIndicator> m_strip {};
    std::shared_ptr<BitmapButton> m_lock {};
};
