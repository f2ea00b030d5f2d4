/*
 * Switches between the home tabs, each an inner screen run by its own ScreenManager, and keeps
 * both bars in step with the tab. Choices from the bar, the back key, the question action and the
 * store all pass through openTab, which sets m_current, shows the screen, redraws the top bar and
 * saves the id. The bottom bar is busy from there until onTabShown, and openTab refuses calls
 * meanwhile. Payments leave this screen altogether and do not change m_current.
 */
#include "screens/RootScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/screenAction/customActions/CreateChatAction.h"
#include "data/screenAction/customActions/CreateRavloQuestionAction.h"
#include "data/screenAction/customActions/OpenRavloInfoAction.h"
#include "data/screenAction/customActions/OpenRavloScreenAction.h"
#include "data/screenAction/customActions/OpenRavloSupportAction.h"
#include "gui/homeMarkRoom.h"
#include "gui/tabs/TabBar.h"
#include "gui/topBar/TopBar.h"
#include "langs/Lang.h"
#include "screens/base/ScreenManager.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/store/Store.h"
#include "type/Screens.h"

namespace {
constexpr Rgb barColour = 0xF7F8F9;
constexpr Rgb barTextColour = 0x333333;
constexpr double questionCells = 0.7;

// With a bar height of 100 the icons are 55 high, or 49 where there is a bottom offset: 49.5 cut
// to a whole number.
int barIconSize()
{
    const bool isWideIphone = Config::APPLE_BOTTOM_OFFSET() > 0;
    return int(0.55 * Config::TOP_BAR_HEIGHT() * (isWideIphone ? 0.9 : 1));
}
}

struct RootScreen::Tab {
    const char* id;
    const ScreenClass* screen;
    LangText title;
    IconId selectedIcon = IconId::None; // none: the bottom bar does not have the tab
    IconId icon = IconId::None;
    bool hasSearch = false;
};

// In the order of the bar, which is also the order in which they slide.
const RootScreen::Tab RootScreen::tabs[] = {
    {CHATS_SCREEN_ID, &Screens::InnerChatScreen, Lang::textChats, IconId::MainMenuIconChatsSelected,
        IconId::MainMenuIconChats},
    {CHANNELS_SCREEN_ID, &Screens::InnerChannelsScreen, Lang::textChannels, IconId::MainMenuIconChannelsSelected,
        IconId::MainMenuIconChannels},
    {CONTACTS_SCREEN_ID, &Screens::InnerContactScreen, Lang::textContacts, IconId::MainMenuIconContactsSelected,
        IconId::MainMenuIconContacts, true},
    {PAYMENTS_SCREEN_ID, &Screens::PaymentsScreen, Lang::textPayments, IconId::MainMenuIconPaySelected,
        IconId::MainMenuIconPay},
    {SETTINGS_SCREEN_ID, &Screens::SettingsScreen, Lang::textSettings, IconId::MainMenuIconSettingsSelected,
        IconId::MainMenuIconSettings},
    {QUESTIONS_SCREEN_ID, &Screens::InnerQuestionsScreen, Lang::title_Ravlo},
};

// Gives a pointer into tabs, or null for an unknown id. openTab compares such pointers to learn
// which tab lies further left, so they must not point to copies.
const RootScreen::Tab* RootScreen::find(const QString& id)
{
    const auto found
        = std::find_if(std::begin(tabs), std::end(tabs), [&id](const Tab& tab) { return id == QLatin1String(tab.id); });
    return found == std::end(tabs) ? nullptr : found;
}

bool RootScreen::isCurrentTab(const QString& id) const { return m_current && id == QLatin1String(m_current->id); }

bool RootScreen::isQuestions() const { return isCurrentTab(QUESTIONS_SCREEN_ID); }

// --- Building ---

void RootScreen::createView()
{
    BaseScreen::createView();
    m_inner = make<ScreenManager>("RootScreenInner");
    m_inner->ingnoreBackSignal();
    m_topBar = make<TopBar>();
    m_topBar->setSearchBarVisibility(false);
    m_bar = make<TabBar>(TabBarLook {.itemColour = barColour, .textColour = barTextColour, .line = true});
    // The questions have no selected icon and so get no item; they are reached through
    // m_openQuestions in the top bar.
    for (const Tab& tab : tabs)
        if (tab.selectedIcon != IconId::None)
            m_bar->add(
                {.id = tab.id, .icon = tab.selectedIcon, .notSelectedIcon = tab.icon, .iconSize = barIconSize()});
    _view->addChild(m_inner->view());
    _view->addChild(m_topBar->view());
    _view->addChild(m_bar->view());

    m_openQuestions = make<OpenRavloScreenAction>(bind<&RootScreen::openTab>(this));
    m_questionActions
        = {make<OpenRavloSupportAction>(), make<OpenRavloInfoAction>(), make<CreateRavloQuestionAction>()};
    m_inner->S_COMPLETE_SHOW.add(bind<&RootScreen::onTabShown>(this));
    hear<InnerNotificationManager::S_NOTIFICATION_NEED>(bind<&RootScreen::onNotification>(this));
}

void RootScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Root screen");
    // The screen outlives its closing, which is why initScreen can run again on the same object
    // with its tab still open.
    _params.doDisposeAfterClose = false;
    // The exchange gives the old value, so only the first call goes on to the store. Later calls
    // find the tab in place and only catch up: the bar's mark, the state of the questions, and the
    // notification that came while another screen covered the chats.
    if (!std::exchange(m_isFirstTime, false)) {
        selectCurrent();
        QuestionsManager::setInOut(isQuestions());
        if (isCurrentTab(CHATS_SCREEN_ID))
            m_bar->selectNotification(CHATS_SCREEN_ID, false);
        return;
    }
    // The answer may come after the screen is gone, which the captured pointer allows for. On an
    // error or a value that is no string, the questions open.
    Store::load(Store::VAR_ROOT_SCREEN_TAB, [keep = shared(this)](const QJsonValue& id, bool error) {
        if (!keep->_isDisposed)
            keep->openTab(error || !id.isString() ? QString(QUESTIONS_SCREEN_ID) : id.toString());
    });
}

void RootScreen::drawView()
{
    if (_isDisposing)
        return;
    m_topBar->setSize(_width, Config::APPLE_TOP_OFFSET() + Config::TOP_BAR_HEIGHT());
    m_bar->setWidthAndHeight(_width, Config::TOP_BAR_HEIGHT(), homeMarkRoom());
    // Both bars get their sizes first, since the places below are worked out from their heights.
    m_bar->view()->setY(_height - m_bar->height());
    m_inner->view()->setY(m_topBar->height());
    m_inner->setSize(_width, _height - m_topBar->height() - m_bar->height());
}

void RootScreen::drawViewLang()
{
    m_inner->refreshEachScreen();
    drawTitle();
}

// --- Tabs ---

void RootScreen::openTab(const QString& id)
{
    const Tab* tab = find(id);
    if (m_bar->busy || !tab || tab == m_current)
        return;
    const int direction
        = m_current && tab < m_current ? ScreenManager::DIRECTION_LEFT_RIGHT : ScreenManager::DIRECTION_RIGHT_LEFT;
    if (tab->screen == &Screens::PaymentsScreen) {
        MobileGui::changeMainScreen(Screens::PaymentsScreen, nullptr, direction);
        // Refused without a connection, or left again: the tab is still the old one.
        selectCurrent();
        return;
    }
    // Set before all that follows: the questions' state, the screen shown, the actions and the
    // title are each taken from it.
    m_current = tab;
    if (isCurrentTab(CHATS_SCREEN_ID))
        m_bar->selectNotification(CHATS_SCREEN_ID, false);
    // The questions are not on the bar, which stays free to lead away from them.
    m_bar->busy = !isQuestions();
    QuestionsManager::setInOut(isQuestions());
    showScreen(direction);
    drawTopBar();
    Store::save(Store::VAR_ROOT_SCREEN_TAB, id);
}

void RootScreen::showScreen(int direction)
{
    const auto data = make<ScreenData>();
    // Remembers the tab being left; onBack reads it from the data of the shown screen. It must be
    // taken before show() changes the current one.
    data->backScreen = m_inner->currentScreenClass();
    m_inner->show(m_current->screen, data, direction);
}

void RootScreen::onTabShown()
{
    m_bar->busy = false;
    selectCurrent();
}

// The id is empty until the first tab opens, and on the questions it is one that the bar was not
// given.
void RootScreen::selectCurrent() { m_bar->selectTap(m_current ? QString(m_current->id) : QString()); }

// Needs an open tab, which openTab has set by then; drawTitle, also called on a change of
// language, does without one.
void RootScreen::drawTopBar()
{
    m_topBar->setSearchBarVisibility(m_current->hasSearch);
    if (isQuestions())
        m_topBar->setActions(m_questionActions, questionCells);
    else if (isCurrentTab(SETTINGS_SCREEN_ID))
        m_topBar->setActions({});
    else if (isCurrentTab(CHATS_SCREEN_ID))
        m_topBar->setActions({m_openQuestions, make<CreateChatAction>()});
    else
        m_topBar->setActions({m_openQuestions});
    drawTitle();
}

void RootScreen::drawTitle()
{
    if (isQuestions())
        m_topBar->setTitleIcon(IconId::IconRavlo);
    else if (m_current)
        m_topBar->setTitle(m_current->title);
}

// Leads to the tab before this one and, again, to this one; from the first tab out of the app. There is no
// way back to the question service.
void RootScreen::onBack()
{
    const auto& screen = m_inner->currentScreen();
    const ScreenClass* back = screen && screen->data() ? screen->data()->backScreen : nullptr;
    if (!back) {
        MobileGui::askToQuit();
        return;
    }
    // Goes from a screen class back to its tab id, so that the way back runs through openTab like
    // a tap and is saved in the same way.
    for (const Tab& tab : tabs)
        if (tab.screen == back && tab.selectedIcon != IconId::None) {
            openTab(tab.id);
            return;
        }
}

// --- What others tell ---

void RootScreen::onNotification()
{
    // It is not enough that the chats are the current tab: with another main screen in front the
    // user does not see them, so the mark is set.
    const bool seesChats = isCurrentTab(CHATS_SCREEN_ID) && MobileGui::centerScreen
        && MobileGui::centerScreen->currentScreen().get() == this;
    if (!seesChats)
        m_bar->selectNotification(CHATS_SCREEN_ID);
}

// --- Life ---

void RootScreen::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    m_inner->activate();
    m_bar->S_ITEM_SELECTED.add(bind<&RootScreen::openTab>(this));
    m_bar->activate();
    m_topBar->activate();
}

void RootScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_inner->deactivate();
    // The binding must equal the one added in activateScreen, or taps would still arrive.
    m_bar->S_ITEM_SELECTED.remove(bind<&RootScreen::openTab>(this));
    m_bar->deactivate();
    m_topBar->deactivate();
}

void RootScreen::clearView()
{
    // The parts go before the base clears the view that holds them.
    m_bar->dispose();
    m_topBar->dispose();
    m_inner->dispose();
    BaseScreen::clearView();
}

QString RootScreen::getAdditionalDebugInfo() const
{
    const auto& screen = m_inner->currentScreen();
    return screen ? screen->getAdditionalDebugInfo() : QStringLiteral("empty");
}
