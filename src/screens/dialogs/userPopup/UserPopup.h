#pragma once

#include "screens/dialogs/userPopup/RedBandPopup.h"
#include "sys/theme/AppTheme.h"

class CircleAvatar;
class Picture;
class RoundedButton;
class UserPopupData;

// Asks the owner or a moderator of a channel whether he wants to do something with one member. It sends nothing: the
// answer goes to who has opened it. Subclasses say in preinitialize() what they ask. Shown with a UserPopupData.
class UserPopup : public RedBandPopup {
public:
    static constexpr const char* RESPONSE_ACCEPT = "responseAccept";
    static constexpr const char* RESPONSE_REJECT = "responseReject";

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    enum ButtonsLayout {
        BUTTONS_NO_LAYOUT,
        BUTTONS_HORIZONTAL,
        BUTTONS_VERTICAL,
    };

    void createView() override;
    void layOut() override;
    void close() override;

    // Before any control is made.
    virtual void preinitialize() = 0;
    // Below the member and the question, for each width anew.
    virtual void layOutCustomContent() {}
    virtual void resizeButtons(ButtonsLayout layout);
    virtual void repositionButtons();
    // Just before an acceptance is reported.
    virtual void updateResultData(UserPopupData&) {}

    static constexpr Rgb green = AppTheme::GREEN_MEDIUM;
    static constexpr Rgb greenShadow = 0x62943F;
    static constexpr Rgb red = 0xAD1F1E;
    static constexpr Rgb redShadow = 0x8B1718;

    QString messageText {}; // null = no question
    QString buttonAcceptText {};
    QString buttonRejectText {};
    Rgb acceptButtonColor = green;
    Rgb acceptButtonColor2 = greenShadow; // of its shadow
    IconId iconClass = IconId::None;
    int avatarSize = 0; // its radius
    ButtonsLayout currentLayout = BUTTONS_NO_LAYOUT;
    std::shared_ptr<Object> additionalData {};

private:
    std::shared_ptr<RoundedButton> makeButton(const QString& caption, Rgb face, Rgb shadow);
    void placeMember(const UserPopupData& data);
    void accept();
    void reject();
    void respond(const char* response);

    std::shared_ptr<UserPopupData> m_popupData {};
    std::shared_ptr<Picture> m_icon {};
    std::shared_ptr<CircleAvatar> m_avatar {};
    std::shared_ptr<RoundedButton> m_accept {};
    std::shared_ptr<RoundedButton> m_reject {};
};
