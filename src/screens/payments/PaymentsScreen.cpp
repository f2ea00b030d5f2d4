/*
 * Takes the user through the stages of the payments area: chooseServer() settles the server or
 * shows the selector, enterSession() listens and starts the readiness check, and onAccount()
 * builds the tabs. Whether m_navigation exists decides what the entrance, the header and the way
 * back look like; closeTabs() takes it away on logout, on a change of server and on disposal.
 * m_entryData keeps what the screen was entered with, while _data may be replaced by wayBack(), so
 * that coming back does not repeat the first choice.
 */
#include "screens/payments/PaymentsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/Nodes.h"
#include "screens/base/ScreenManager.h"
#include "screens/payments/PaymentsAPISelector.h"
#include "screens/payments/PaymentsEntrance.h"
#include "screens/payments/PaymentsHeader.h"
#include "screens/payments/PaymentsNavigation.h"
#include "screens/payments/PaymentsTab.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayNews.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/ws/WS.h"
#include "type/Screens.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
constexpr double beforeLimitCheck = 7; // seconds
constexpr double untilAskedAgain = 1; // whether the user is free for the questionnaire
int leastForm() { return Config::fingers(2); } // a field with its label

std::weak_ptr<PaymentsScreen>& instance()
{
    // The weak pointer does not keep the screen alive: lock() gives null once it is gone. The
    // holder itself is never deleted, so no destructor runs for it at exit.
    static auto* last = new std::weak_ptr<PaymentsScreen>;
    return *last;
}
}

void PaymentsScreen::construct()
{
    BaseScreen::construct();
    instance() = shared(this);
}

void PaymentsScreen::createView()
{
    BaseScreen::createView();
    m_readiness = make<PayReadiness>(bind<&PaymentsScreen::onReadiness>(this));
    m_entrance = make<PaymentsEntrance>();
    m_screens = make<Sprite>();
    m_header = make<PaymentsHeader>(PaymentsHeader::Taps {
        .back = bind<&PaymentsScreen::onBack>(this),
        .help = bind<&PaymentsScreen::onHelp>(this),
        .settings = bind<&PaymentsScreen::onSettings>(this),
        .sync = bind<&PaymentsScreen::onSync>(this),
    });
    m_tabs = make<Sprite>();
    // From bottom to top: a later layer lies over the earlier ones.
    for (const auto& layer : Nodes {m_entrance, m_screens, m_header, m_tabs})
        _view->addChild(layer);

    hear<S_SHOW_HISTORY>(bind<&PaymentsScreen::onShowHistory>(this));
    hear<PayManager::S_RESET>(bind<&PaymentsScreen::dispose>(this));
    Application::onActivate().add(bind<&PaymentsScreen::onAppActivated>(this));
    hear<NetworkManager::S_CONNECTION_CHANGED>(bind<&PaymentsScreen::onNetwork>(this));
    hear<WS::S_CONNECTED>(bind<&PaymentsScreen::followBank>(this));
    hear<WS::S_DISCONNECTED>(bind<&PaymentsScreen::followBank>(this));
    onNetwork();
}

void PaymentsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    // The screen outlives its closing, so initScreen() can run again with tabs already there.
    _params.doDisposeAfterClose = false;
    m_entryData = dataAs<PaymentsScreenData>();
    m_entrance->offerAccount(false);
    m_header->showButtons();
    if (m_entryData && m_entryData->destinationScreen)
        PayManager::currentScreen = m_entryData->destinationScreen;
    chooseServer();
    m_header->drawTitle();
    // Asked after chooseServer(), which may have closed the tabs. Only tabs that exist by now have
    // to be switched, in onShowComplete(); new ones get the entry data when onAccount() opens
    // them.
    m_mustChangeTab = m_navigation && m_entryData && m_entryData->destinationScreen;
    keepWayBack();
}

// --- The payments server ---

void PaymentsScreen::chooseServer()
{
    const QString current = PayAPIManager::getCurrentAPI();
    const auto use = [&](const QString& server) {
        // To select it anew would bring back the session and the account that were there before its tabs.
        const bool isInUse = m_navigation && m_tabsServer == server && current == server;
        if (!isInUse)
            server == PayAPIManager::SWISS_API_NAME ? PayAPIManager::selectSwissAPI()
                                                    : PayAPIManager::selectEuropeAPI();
        // Set also when the server is in use already, so that a choice still pending is settled by
        // it.
        PayAPIManager::selectedAPI = server;
        PayAPIManager::needSelectAPI = false;
    };
    // The first case that fits wins: a server named by the entry data, then the selector if a
    // choice is due, then selectedAPI if it differs from the current server. With no current
    // server the last one is passed over.
    if (m_entryData && !m_entryData->destinationAPI.isEmpty()) {
        use(m_entryData->destinationAPI);
    } else if (PayAPIManager::needSelectAPI) {
        // The session is not entered yet: onServerChosen() goes on from here.
        showSelector();
        return;
    } else if (!current.isEmpty() && current != PayAPIManager::selectedAPI) {
        use(PayAPIManager::selectedAPI);
    }
    removeSelector();
    enterSession();
}

void PaymentsScreen::showSelector()
{
    if (!m_selector) {
        m_selector = make<PaymentsAPISelector>();
        m_selector->S_ON_SELECT_API.add(bind<&PaymentsScreen::onServerChosen>(this));
        _view->addChild(m_selector);
        updateFrame();
    }
    m_selector->initScreen(_width, _height);
    if (_isActivated)
        m_selector->activateScreen();
    // No account is waited for while the choice is open; onServerChosen() begins the check anew.
    m_readiness->stop();
    m_entrance->setLoading(false);
}

void PaymentsScreen::removeSelector()
{
    // The member is emptied first, so updateFrame() below already counts the selector as gone.
    // Without a selector the call just refreshes the frame.
    if (const auto selector = std::exchange(m_selector, nullptr))
        selector->dispose();
    updateFrame();
}

void PaymentsScreen::onServerChosen()
{
    removeSelector();
    closeTabsOfOtherServer();
    // Who came for a certain tab still gets it.
    if (m_entryData && m_entryData->destinationScreen)
        PayManager::currentScreen = m_entryData->destinationScreen;
    updateBranding();
    m_header->drawTitle();
    listen();
    m_readiness->begin();
    PayNews::onServerChosen();
    if (_isActivated)
        activateScreen();
}

// --- The session ---

void PaymentsScreen::listen()
{
    PayManager::S_ACCOUNT.add(bind<&PaymentsScreen::onAccount>(this));
    // stopListening() takes off the three signals around this one but not the logout, which is
    // thus still heard while the selector shows.
    hear<PayManager::S_LOGOUT_CALL>(bind<&PaymentsScreen::onLogout>(this));
    PayManager::S_TRIAL_REACHED.add(bind<&PaymentsScreen::onLimitReached>(this));
    PayManager::S_LIMIT_FOUND.add(bind<&PaymentsScreen::onLimitFound>(this));
}

void PaymentsScreen::stopListening()
{
    PayManager::S_ACCOUNT.remove(bind<&PaymentsScreen::onAccount>(this));
    PayManager::S_TRIAL_REACHED.remove(bind<&PaymentsScreen::onLimitReached>(this));
    PayManager::S_LIMIT_FOUND.remove(bind<&PaymentsScreen::onLimitFound>(this));
    m_readiness->stop();
}

void PaymentsScreen::enterSession()
{
    // Must come before the check begins: onAccount() does nothing while there are tabs, so those
    // of the other server would stay in place of the new account's.
    closeTabsOfOtherServer();
    listen();
    m_readiness->begin();
    updateBranding();
}

void PaymentsScreen::onReadiness(PayReadiness::State state)
{
    // The entrance speaks only while there are no tabs. With tabs, a sync under way shows in the
    // header alone.
    m_entrance->setLoading(state == PayReadiness::State::Loading && !m_navigation);
    m_entrance->offerAccount(state == PayReadiness::State::NoAccount && !m_navigation);
    if (state != PayReadiness::State::Loading)
        m_header->setSyncing(false);
    // Set before followBank(), which reads it and may ask again at once if the bank was lost and
    // came back during the request.
    m_hasFailed = state == PayReadiness::State::Failed && !m_navigation;
    followBank();
}

void PaymentsScreen::onAccount()
{
    // The signal can come again for an account that is shown already; a second set of tabs must
    // not be built over the first.
    if (PayAPIManager::needSelectAPI || m_navigation)
        return;
    m_navigation = make<PaymentsNavigation>(m_screens, m_tabs);
    m_tabsServer = PayAPIManager::getCurrentAPI();
    m_entrance->setLoading(false);
    m_entrance->offerAccount(false);
    updateBranding();
    // Drawn before open(), so that the navigation has its size by then.
    drawView();
    m_navigation->open(m_entryData);
    keepWayBack();
    if (_isActivated)
        m_navigation->activate();
    // The pending check is cancelled first, so that a single one runs, seven seconds after the
    // latest tabs were built.
    Delayed::cancel(bind<&PaymentsScreen::checkLimit>(this));
    Delayed::seconds(beforeLimitCheck, bind<&PaymentsScreen::checkLimit>(this));
}

void PaymentsScreen::checkLimit() { PayManager::callKYCStatus(); }

// The questionnaire would throw away what is being filled in.
void PaymentsScreen::onLimitFound()
{
    // This is the handler of the signal and also its own retry, each second until the screen is
    // active with neither keyboard nor dialog open. The cancel keeps a repeated signal from
    // starting a second chain of retries.
    Delayed::cancel(bind<&PaymentsScreen::onLimitFound>(this));
    if (_isActivated && !Keyboard::isOpen() && !DialogManager::hasOpenedDialog)
        PayManager::openQuestionnaire();
    else
        Delayed::seconds(untilAskedAgain, bind<&PaymentsScreen::onLimitFound>(this));
}

void PaymentsScreen::onLimitReached()
{
    if (!PayManager::isInsidePaymentsScreenNow())
        return;
    const auto data = make<ScreenData>();
    data->backScreen = &Screens::PaymentsScreen;
    data->backScreenData = wayBack();
    MobileGui::changeMainScreen(Screens::PaymentsQENLimitsScreen, data);
}

void PaymentsScreen::onLogout()
{
    PayManager::currentScreen = PayManager::SCREEN_HOME;
    closeTabs();
    if (PayAPIManager::needSelectAPI) {
        // The signals of the session come back with listen() once a server is chosen.
        stopListening();
        showSelector();
    }
    updateBranding();
}

void PaymentsScreen::closeTabs()
{
    // Both delayed calls belong to the account that goes with the tabs, and must not fire for the
    // next one.
    Delayed::cancel(bind<&PaymentsScreen::checkLimit>(this));
    Delayed::cancel(bind<&PaymentsScreen::onLimitFound>(this));
    if (const auto navigation = std::exchange(m_navigation, nullptr))
        navigation->dispose();
    _data = m_entryData; // he chooses again
    m_header->draw(_width, false);
}

// A payment in a chat changes the server behind them.
void PaymentsScreen::closeTabsOfOtherServer()
{
    if (m_navigation && m_tabsServer != PayAPIManager::getCurrentAPI())
        closeTabs();
}

// --- The network ---

void PaymentsScreen::onNetwork()
{
    if (PayManager::isInsidePaymentsScreenNow() && !NetworkManager::isConnected())
        DialogManager::alert({.title = Lang::TEXT_CONNECTION_PROBLEM, .text = Lang::alertProvideInternetConnection});
}

// The payments servers are reached as the bank is. Its return may come before the request has failed.
void PaymentsScreen::followBank()
{
    // Remembers a loss until a retry uses it up. Say the bank drops and returns while the request
    // still runs: the failure then comes with the bank connected, finds the flag set and asks
    // again. If that fails too, the flag is false and no further retry follows until the bank is
    // lost anew.
    m_wasBankLost |= !WS::connected();
    const bool isWaiting = m_hasFailed && !m_selector && MobileGui::mainScreenClass() == &Screens::PaymentsScreen;
    m_entrance->tellLost(isWaiting && !WS::connected());
    // The exchange stands last, so the flag is cleared only when the retry really happens.
    if (isWaiting && WS::connected() && std::exchange(m_wasBankLost, false))
        onSync();
}

void PaymentsScreen::onAppActivated()
{
    if (PayManager::isInsidePaymentsScreenNow() && !NetworkManager::isConnected())
        MobileGui::changeMainScreen(Screens::RootScreen);
}

// --- Ways ---

// To what was interrupted: another choice of the server would close the tabs, and the tab that he came for is as he has
// left it, or done with.
std::shared_ptr<PaymentsScreenData> PaymentsScreen::wayBack() const
{
    const auto data = make<PaymentsScreenData>();
    data->destinationAPI = PayAPIManager::getCurrentAPI();
    if (m_entryData) {
        data->backScreen = m_entryData->backScreen;
        data->backScreenData = m_entryData->backScreenData;
    }
    return data;
}

// Whatever leads away from the tabs comes back by the screen's data.
void PaymentsScreen::keepWayBack()
{
    // The entry data can serve as the way back by itself if it names the server of these tabs and
    // no certain tab. Otherwise a return by it would choose a server or a tab once more, so it is
    // replaced.
    const bool leadsHere
        = m_entryData && m_entryData->destinationAPI == m_tabsServer && !m_entryData->destinationScreen;
    if (m_navigation && !leadsHere)
        _data = wayBack();
}

void PaymentsScreen::onHelp()
{
    const auto chat = ChatScreenData::ofSupport(PayConfig::EP_PAYMENTS());
    MobileGui::setBackToMainScreen(*chat);
    MobileGui::showChatScreen(chat);
}

void PaymentsScreen::onSettings() { MobileGui::changeMainScreen(Screens::PaymentsSettingsScreen); }

void PaymentsScreen::onSync()
{
    // The current tab has the first say. Only without one, or if it does not take the sync on
    // itself, is the account asked for again; onReadiness() then ends the header's sign of
    // syncing.
    const auto tab = m_navigation ? m_navigation->current() : nullptr;
    if (tab && tab->imidiateSync())
        return;
    m_header->setSyncing(true);
    m_readiness->begin();
}

void PaymentsScreen::onShowHistory()
{
    if (!m_navigation)
        return;
    // Only the tabs that move money give way to the history. A user who has gone to another tab
    // meanwhile is left there.
    const ScreenClass* tab = m_navigation->currentClass();
    if (tab == PayManager::SCREEN_SEND_MONEY || tab == PayManager::SCREEN_INTERNAL_TRANSFER
        || tab == PayManager::SCREEN_WITHDRAWAL || tab == PayManager::SCREEN_DEPOSITE)
        m_navigation->select(TAB_HISTORY);
}

void PaymentsScreen::showInnerScreen(const char* tabID, const std::shared_ptr<PaymentsScreenData>& data)
{
    // The tab gets its data directly, as the area is then shown with none. Without a living screen
    // or tabs this step is passed over.
    if (const auto screen = instance().lock(); screen && screen->m_navigation)
        screen->m_navigation->show(tabID, data);
    MobileGui::centerScreen->show(&Screens::PaymentsScreen, nullptr, ScreenManager::DIRECTION_LEFT_RIGHT);
}

void PaymentsScreen::onBack()
{
    const auto tab = m_navigation ? m_navigation->current() : nullptr;
    if (tab && tab->destroyWebView())
        return;
    // After a web page in the tab, back leads to the payments tab that the tab's data names as its
    // origin, and only if there is none out of the area.
    const auto* before = tab && tab->data() ? PaymentsNavigation::entryOf(tab->data()->backScreen) : nullptr;
    if (before)
        m_navigation->select(before->id);
    else
        leave();
}

void PaymentsScreen::leave()
{
    // The entry data takes the place of what keepWayBack() may have put into _data, and the member
    // is emptied, as this visit is over.
    _data = std::exchange(m_entryData, nullptr);
    BaseScreen::onBack();
}

void PaymentsScreen::onHide()
{
    if (!m_navigation)
        return;
    if (const auto tab = m_navigation->current())
        tab->onHide();
    m_navigation->forgetEntryData();
}

void PaymentsScreen::onShowComplete()
{
    if (PayAPIManager::needSelectAPI || !m_navigation)
        return;
    const auto* entry = PaymentsNavigation::entryOf(PayManager::currentScreen);
    // The exchange comes first in the condition, so the wish is used up even if currentScreen
    // names no tab; the current tab is then told as usual.
    if (std::exchange(m_mustChangeTab, false) && entry)
        m_navigation->show(entry->id, m_entryData);
    else if (const auto tab = m_navigation->current())
        tab->onShowComplete();
}

// --- Looks ---

void PaymentsScreen::drawView()
{
    if (_isDisposing)
        return;
    m_header->draw(_width, m_navigation != nullptr);
    if (m_navigation)
        m_navigation->setSize(_width, _height, hasRoomForFrame() ? PaymentsHeader::heightWith(true) : 0);
    if (m_selector)
        m_selector->setSize(_width, _height);
    updateFrame();
    updateBranding();
    m_entrance->draw(_width, _height);
}

// The choice of a server has a bar of its own.
void PaymentsScreen::updateFrame()
{
    const bool hasFrame = !m_selector && (!m_navigation || hasRoomForFrame());
    m_header->setVisible(hasFrame);
    m_tabs->setVisible(hasFrame);
}

// Tabs and choice have pictures of their own.
void PaymentsScreen::updateBranding() { m_entrance->showBank(!m_navigation && !m_selector); }

// Where a keyboard leaves less than a field needs, the form has it all.
bool PaymentsScreen::hasRoomForFrame() const
{
    // With no keyboard there is always room. Otherwise, with a header of 120 and a least form of
    // 100, a height of 300 leaves 180 and the frame stays, while 200 leaves 80 and the frame goes.
    return Keyboard::height() == 0 || _height - PaymentsHeader::heightWith(true) >= leastForm();
}

void PaymentsScreen::drawViewLang()
{
    if (!LangManager::initialized() || _isDisposed)
        return;
    if (m_navigation)
        m_navigation->drawViewLang();
    drawView();
    if (m_selector)
        m_selector->drawViewLang();
}

// --- Life ---

void PaymentsScreen::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    m_header->activate();
    m_entrance->activate();
    if (m_selector)
        m_selector->activateScreen();
    // While a choice of server is due, tabs stay inactive behind it; onServerChosen() runs
    // activateScreen() again for those that outlive the choice.
    if (m_navigation && !PayAPIManager::needSelectAPI)
        m_navigation->activate();
}

void PaymentsScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_header->deactivate();
    m_entrance->deactivate();
    if (m_selector)
        m_selector->deactivateScreen();
    if (m_navigation)
        m_navigation->deactivate();
}

void PaymentsScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    // The entrance and the header are disposed last, since removeSelector() and closeTabs() still
    // set and draw them.
    removeSelector();
    closeTabs();
    stopListening();
    // This signal belongs to the application and was joined by add() and not by hear(), so it is
    // left by hand.
    Application::onActivate().remove(bind<&PaymentsScreen::onAppActivated>(this));
    PayManager::forgetServerTime();
    m_entrance->dispose();
    m_header->dispose();
    m_entryData = nullptr;
}
