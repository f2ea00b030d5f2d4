#pragma once

#include "screens/chat/ListScreen.h"

class ChatUserVO;
class FilterTabs;
class ScrollPanel;
class SettingsColumn;

// The people of a channel in tabs: who is in it now, and who runs it. Subclasses say what stands above the tabs and
// what a tap does. Whoever wins or loses the moderator's role sees the other version. Shown with a ChatSettingsData.
class ChannelPeopleScreen : public ListScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void dispose() override;

protected:
    using Member = std::shared_ptr<ChatUserVO>;
    static constexpr const char* presentTab = "present";
    static constexpr const char* runnersTab = "runners";

    virtual void addHead(SettingsColumn& head) = 0;
    virtual void addTabs(FilterTabs& tabs) = 0;
    virtual bool isRunner(const ChatUserVO& member) const;
    struct Role {
        const char* event; // ends this version for the signed-in user
        const ScreenClass& screen;
    };
    virtual Role otherRole() const = 0;

    void createView() override;
    void drawView() override;
    void fill() override;
    int listTop() const override { return m_listTop; }
    const QString& tab() const { return m_tab; }
    void refill(const char* tab); // if it is on show
    const std::shared_ptr<ChatVO>& channel() const { return m_channel; }

private:
    List::Rows present() const;
    List::Rows runners() const;
    void onTab(const QString& tab);
    void onPresentChanged() { refill(presentTab); }
    void onRolesChanged(const QString& event, const QString& channelUID);
    void showOtherVersion();
    void followManagers(bool on);

    std::shared_ptr<ChatVO> m_channel {};
    std::shared_ptr<ScrollPanel> m_headPanel {};
    std::shared_ptr<SettingsColumn> m_head {};
    std::shared_ptr<FilterTabs> m_tabs {};
    QString m_tab = QString::fromLatin1(presentTab);
    int m_listTop = 0;
};
