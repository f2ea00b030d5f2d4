/*
 * Declares the home screen, its tab ids and the table behind them. Tab is defined in the source
 * file, so outside code deals in ids and uses openTab and isCurrentTab.
 */
#pragma once

#include "screens/base/BaseScreen.h"

class IScreenAction;
class ScreenManager;
class TabBar;
class TopBar;

// The home screen: a tab between the top bar, which shows its title and actions, and the bottom bar, which
// chooses it. Where the back key of every other screen leads.
class RootScreen : public BaseScreen {
public:
    // These ids do double duty: they name items of the bottom bar and are what the store keeps
    // between runs. A renamed id would no longer match a value saved before.
    static constexpr const char* CHATS_SCREEN_ID = "chats";
    static constexpr const char* CHANNELS_SCREEN_ID = "channels";
    static constexpr const char* CONTACTS_SCREEN_ID = "contacts";
    static constexpr const char* PAYMENTS_SCREEN_ID = "payments";
    static constexpr const char* QUESTIONS_SCREEN_ID = "questions";
    static constexpr const char* SETTINGS_SCREEN_ID = "other";

    bool isCurrentTab(const QString& id) const;
    void openTab(const QString& id);

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void onBack() override;
    QString getAdditionalDebugInfo() const override;

protected:
    void createView() override;
    void drawView() override;

private:
    struct Tab;
    static const Tab tabs[];
    static const Tab* find(const QString& id);

    void showScreen(int direction);
    void drawTopBar();
    void drawTitle();
    void selectCurrent();
    bool isQuestions() const;
    void onTabShown();
    void onNotification();

    // Points into tabs and is not owned. Null until the first tab opens, which waits for the
    // store's answer.
    const Tab* m_current = nullptr;
    bool m_isFirstTime = true;
    std::shared_ptr<TopBar> m_topBar {};
    std::shared_ptr<ScreenManager> m_inner {};
    std::shared_ptr<TabBar> m_bar {};
    std::shared_ptr<IScreenAction> m_openQuestions {};
    std::vector<std::shared_ptr<IScreenAction>> m_questionActions {};
};
