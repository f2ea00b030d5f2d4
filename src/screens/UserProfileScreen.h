#pragma once

#include "screens/base/BaseScreen.h"
#include "vo/users/UserUse.h"

enum class IconId;
class BitmapButton;
class OnlineStatus;
class PaidBanSticker;
class ProfileAvatar;
class ProfileRows;
class ProfileStatus;
class ScrollPanel;
class TopBarProfile;

// Somebody else, and what can be done with him. The data's additionalData is a UserVO or a UserView, which an entry of
// the phone's address book is, too.
class UserProfileScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void build();
    void drawPhone();
    void drawStatus();
    void updateSticker();
    void addButtons();
    void addButton(IconId icon, const Callback<>& onTap);
    int placeButtons(int y);
    void appear(); // the buttons, one after another
    void rebuildRows();

    void onFullData();
    void onOnlineChanged(const std::shared_ptr<OnlineStatus>& status);
    void onBanUpdated(const QString& uid);
    void onViewerOpened();
    void onViewerClosed();

    void onPhone();
    void onChat();
    void onCall();
    void onMoney();
    void onInvite();

    UserUse m_user {}; // null when the screen was shown without a person
    bool m_isFirstTime = true;
    bool m_isComplete = false; // the server's profile is shown
    std::shared_ptr<TopBarProfile> m_topBar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<ProfileAvatar> m_avatar {};
    int m_avatarRadius = 0;
    std::shared_ptr<BitmapButton> m_phone {};
    std::shared_ptr<ProfileStatus> m_status {};
    std::shared_ptr<PaidBanSticker> m_sticker {};
    std::vector<std::shared_ptr<BitmapButton>> m_buttons {};
    std::shared_ptr<ProfileRows> m_rows {};
};
