#pragma once

#include "sys/mobileClip/MobileClip.h"

#include <QString>

class BitmapButton;
class ChatScreenData;
class Picture;

// The chat screen, as the bar above it sees it.
class IChatBarOwner {
public:
    virtual ~IChatBarOwner() = default;
    virtual QString getTitleValue() const = 0;
    // How the chat was opened, with its settings on this device; null when the screen knows of no chat.
    virtual std::shared_ptr<ChatScreenData> chatData() const = 0;
    virtual void onBack() = 0;
    virtual void showLockButton() = 0;
    virtual void hideLockButton() = 0;
    virtual void showInfo() = 0; // of the question
    virtual void subscribe() = 0;
    virtual void unsubscribe() = 0;
};

// The red bar of a chat: its title, who is online, and what can be done with a chat of its kind.
class TopBarChat : public MobileClip {
public:
    explicit TopBarChat(IChatBarOwner* owner) // ends before it
        : m_owner(owner)
    {
    }

    void setCallCallback(const Callback<>& call) { m_call = call; }
    void setWidthAndHeight(int width, int height);
    int height() const { return m_height; }

    // After the chat has opened, or what the user may do in it has changed.
    void update();
    void redrawTitle();
    // Sets the chat's PIN, or asks whether to remove it.
    void onLockButtonTap();

    void activate();
    void deactivate();
    void dispose() override;

protected:
    void construct() override;

private:
    void onBackTap();

    IChatBarOwner* m_owner;
    Callback<> m_call {};
    int m_width = 0;
    int m_height = 0;
    std::shared_ptr<BitmapButton> m_backButton {};
    std::shared_ptr<Picture> m_title {};
};
