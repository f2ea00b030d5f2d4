#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/chatManager/ChatManager.h"
#include "vo/users/UserVO.h"

class ChatEndWatch;
class ChatSettingsData;
class GroupAvatar;
class MemberRow;
class Preloader;
class PushSwitch;
class ScrollPanel;
class SettingsColumn;
class SettingsRow;
class TitleTextEditor;
class TopBarScreen;

// The settings of a private, group or question chat: its name, looks and PIN, who is in it, and the way out of it.
// Shown with a ChatSettingsData, which the screens opened from here change in place.
class ChatSettingsScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void dispose() override;
    void onBack() override;

protected:
    void createView() override;
    void drawView() override;

private:
    std::shared_ptr<ChatSettingsData> settings() const;
    bool isGroup() const;
    bool isQuestion() const;

    void addSettings();
    void addPeople();
    void addMember(const std::shared_ptr<UserVO>& user, bool isSecret = false);
    void addOwner();
    void clearPeople();
    void rebuildPeople();
    void onMembersChanged(const QString& chatUID);
    void layOut();

    void onTitleEdited();
    void showTitle();
    std::shared_ptr<Node> backgroundThumbnail() const;
    void chooseBackground();
    void onPinSwitch(bool on);
    void onPin(int button, const QString& pin);
    void onRemovePin(int button);

    void showMembers();
    void addUsers();
    void addBot();
    void openPicker(const ScreenClass& screen, const std::shared_ptr<ScreenData>& data);

    void askToLeave();
    void leave();
    void onUserRemoved(const ChatManager::UserRemoved& answer);

    std::shared_ptr<ChatVO> m_chat {};
    std::shared_ptr<ChatEndWatch> m_endWatch {};
    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<SettingsColumn> m_settings {};
    std::shared_ptr<SettingsColumn> m_people {}; // made anew when they change
    std::shared_ptr<GroupAvatar> m_avatar {};
    std::shared_ptr<TitleTextEditor> m_title {};
    std::shared_ptr<SettingsRow> m_pin {};
    std::shared_ptr<PushSwitch> m_notifications {};
    std::vector<std::shared_ptr<MemberRow>> m_members {};
    std::shared_ptr<SettingsRow> m_leave {};
    std::shared_ptr<Preloader> m_spinner {};
    QString m_leftChat {}; // its uid, while the server is asked
};
