#pragma once

#include "platform/Colour.h"
#include "sys/mobileClip/MobileClip.h"

#include <QString>

#include <array>
#include <optional>

class ChatScreenData;
class ChatVO;
class IconButton;
class OnlineStatus;
class Picture;
class StatusLine;
enum class IconId;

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
    enum Place { Settings, Call, Lock, Info, Subscribe, Unsubscribe, Places }; // from the right edge on

    struct Status {
        QString text {};
        std::optional<Rgb> dot {};
        int width = 0;
        bool operator==(const Status&) const = default;
    };

    void followNews(bool on);
    std::shared_ptr<IconButton> makeButton(IconId icon, int overflowX) const;
    void show(Place place);
    void remove(Place place);
    void showSubscription(const ChatVO& channel);
    void arrangeButtons();
    void setButtonsActive(bool active);
    int titleWidth() const;

    void updateStatus();
    void onOnlineChanged(const std::shared_ptr<OnlineStatus>& status);
    void onChatUpdated(const std::shared_ptr<ChatVO>& chat);
    void updateLock();
    void askForPin(const std::shared_ptr<ChatVO>& chat);
    void askToRemovePin(const std::shared_ptr<ChatVO>& chat);

    void onBackTap();
    void onSettingsTap();
    void onCallTap();
    void onInfoTap();
    void onSubscribeTap() { changeSubscription(true); }
    void onUnsubscribeTap() { changeSubscription(false); }
    void changeSubscription(bool isWanted);
    void onAppActivated();
    void onAppDeactivated();

    IChatBarOwner* m_owner;
    Callback<> m_call {};
    int m_width = 0;
    int m_height = 0;
    int m_rightEdge = 0; // of the room for the title
    bool m_isActive = false;
    bool m_mustReveal = true;
    std::shared_ptr<IconButton> m_backButton {};
    std::array<std::shared_ptr<IconButton>, Places> m_buttons {}; // null: the chat does not offer it
    std::shared_ptr<Picture> m_title {};
    QString m_titleText {};
    int m_drawnTitleWidth = 0;
    std::shared_ptr<StatusLine> m_status {}; // null until there is something to tell
    Status m_shownStatus {};
};
