#pragma once

#include "gui/list/renderers/PayRow.h"
#include "screens/base/BaseScreen.h"
#include "sys/payments/PayReadiness.h"
#include "sys/signals/Signal.h"

class PaymentsAPISelector;
class PaymentsEntrance;
class PaymentsHeader;
class PaymentsNavigation;
class PaymentsScreenData;

// The payments area: the choice of a payments server, the login there, and then the tabs. It stays alive behind the
// other payments screens, until the payments session is reset. Takes a PaymentsScreenData.
class PaymentsScreen : public BaseScreen {
public:
    static constexpr Rgb bgColor = PayRow::GROUND; // of all payments screens

    static constexpr const char* TAB_HOME = "home";
    static constexpr const char* TAB_SENDMONEY = "sendmoney";
    static constexpr const char* TAB_DEPOSIT = "deposit";
    static constexpr const char* TAB_WITHDRAWAL = "withdrawal";
    static constexpr const char* TAB_INTERNALTRANSFER = "internaltransfer";
    static constexpr const char* TAB_HISTORY = "history";
    static constexpr const char* TAB_CARDS = "cards";

    // Back to the payments area from one of its other screens, with a tab that is given data of its own: an operation
    // to repeat, a card to top up.
    static void showInnerScreen(const char* tabID, const std::shared_ptr<PaymentsScreenData>& data);
    // A tab has moved money: the history comes.
    static inline constinit Signal<> S_SHOW_HISTORY {"PaymentsScreen.S_SHOW_HISTORY"};

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;
    void onBack() override;
    void onHide() override;
    void onShowComplete() override;

protected:
    void construct() override;
    void createView() override;
    void drawView() override;

private:
    bool hasRoomForFrame() const;
    // The payments server
    void chooseServer();
    void showSelector();
    void removeSelector();
    void onServerChosen();
    // The session
    void listen();
    void stopListening();
    void enterSession();
    void onReadiness(PayReadiness::State state);
    void onAccount();
    void onLogout();
    void onLimitReached();
    void checkLimit();
    void onLimitFound();
    // The network
    void onNetwork();
    void followBank();
    void onAppActivated();
    // Ways
    void onHelp();
    void onSettings();
    void onSync();
    void onShowHistory();
    std::shared_ptr<PaymentsScreenData> wayBack() const;
    void keepWayBack();
    void leave();
    void closeTabs();
    void closeTabsOfOtherServer();
    void updateFrame();
    void updateBranding();

    std::shared_ptr<PaymentsScreenData> m_entryData {}; // also where back leads
    std::shared_ptr<PayReadiness> m_readiness {};
    std::shared_ptr<PaymentsEntrance> m_entrance {};
    std::shared_ptr<Sprite> m_screens {}; // below the header
    std::shared_ptr<PaymentsHeader> m_header {};
    std::shared_ptr<Sprite> m_tabs {}; // above it
    std::shared_ptr<PaymentsAPISelector> m_selector {};
    std::shared_ptr<PaymentsNavigation> m_navigation {}; // while there is an account to show
    QString m_tabsServer {}; // whose account it is
    bool m_hasFailed = false; // to bring the account
    bool m_wasBankLost = false; // since it was last asked for
    bool m_mustChangeTab = false; // the tabs were there before the wish for another one
};
