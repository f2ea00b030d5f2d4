/*
 * Lays out a bar with the title at the left and the actions and search at the right. The places
 * depend on each other: the actions stand before the search icon, and the title gets what is left
 * before the actions, so these are placed before the title is rendered. updateActions() alone
 * decides whether the actions can be seen and tapped, from the bar's activity and the state of the
 * search.
 */
#include "gui/topBar/TopBar.h"

#include "Config.h"
#include "gui/button/ActionButton.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

void TopBar::construct()
{
    _view = make<Sprite>();
    m_titlePicture = make<Picture>(nullptr, true);
    m_titlePicture->setX(Config::DOUBLE_MARGIN());
    m_searchBar = make<SearchBar>();
    m_actionsBar = make<Sprite>();
    _view->addChild(m_titlePicture);
    _view->addChild(m_searchBar->view());
    _view->addChild(m_actionsBar);
}

void TopBar::setSize(int width, int height)
{
    if (isDisposed() || (width == m_width && height == m_height))
        return;
    m_width = width;
    m_height = height;
    Graphics& ground = _view->graphics();
    ground.clear();
    ground.fillRect(0, 0, width, height, AppTheme::RED_MEDIUM);
    m_searchBar->setSize(width, height - Config::APPLE_TOP_OFFSET(), Config::APPLE_TOP_OFFSET());
    m_searchBar->view()->setY(Config::APPLE_TOP_OFFSET());
    placeActions();
    renderTitle();
}

// --- Title ---

void TopBar::setTitle(const QString& title)
{
    m_title = title;
    // An icon takes precedence in renderTitle(), so it must go for the text to show.
    m_icon.reset();
    renderTitle();
}

void TopBar::setTitleIcon(IconId icon)
{
    m_icon = icon;
    renderTitle();
}

void TopBar::renderTitle()
{
    // Before the first setSize() there is no room to work with; the title or icon is kept and
    // drawn then.
    if (isDisposed() || m_width == 0)
        return;
    // Ends one margin before the actions: with them at 200, the title at 16 and a margin of 8, 176
    // are left.
    const double room = m_actionsBar->x() - m_titlePicture->x() - Config::MARGIN();
    UI::replaceBitmap(*m_titlePicture,
        m_icon ? makeIcon(*m_icon, Config::FINGER_SIZE_DOUBLE(), int(Config::TOP_BAR_HEIGHT() * 0.56), AppTheme::WHITE)
               : UI::renderTopBarTitle(m_title, room));
    const int top = Config::APPLE_TOP_OFFSET();
    m_titlePicture->setY(int(top + (m_height - top - m_titlePicture->height()) / 2));
}

// --- Actions ---

void TopBar::setActions(const Actions& actions, double cellWidth)
{
    if (isDisposed())
        return;
    for (const auto& button : std::exchange(m_buttons, {}))
        button->dispose();
    m_actionsWidth = 0;
    for (const auto& action : actions) {
        const auto button = make<ActionButton>(action);
        button->build(Config::FINGER_SIZE() * cellWidth, Config::TOP_BAR_HEIGHT(), action->getIconScale());
        // m_actionsWidth serves as the running x: after two buttons of 40 the third begins at 80,
        // plus its overflow. The row stands at the bar's middle, so each button goes up by half
        // its height.
        button->setPosition(m_actionsWidth + button->LEFT_OVERFLOW, int(-button->height() / 2));
        m_actionsBar->addChild(button);
        m_actionsWidth += button->fullWidth();
        m_buttons.push_back(button);
    }
    // The new buttons take on the present state: switched off while the bar is inactive or the
    // user searches.
    updateActions();
    placeActions();
    renderTitle();
}

void TopBar::placeActions()
{
    // Counted from the right: in a bar of 320 with actions of 80, a search icon of 40 and a margin
    // of 8, the row begins at 192.
    m_actionsBar->setPosition(m_width - int(m_actionsWidth) - m_searchBar->getIconWidth() - Config::MARGIN(),
        Config::APPLE_TOP_OFFSET() + int(Config::TOP_BAR_HEIGHT() * 0.5));
}

void TopBar::updateActions()
{
    const bool searches = m_searchBar->inSearchState();
    m_actionsBar->setVisible(!searches);
    for (const auto& button : m_buttons)
        setActive(m_isActivated && !searches, button);
}

void TopBar::setSearchBarVisibility(bool shown)
{
    if (isDisposed())
        return;
    m_searchBar->view()->setVisible(shown);
    m_searchBar->reset();
    placeActions();
}

// --- Life ---

void TopBar::activate()
{
    if (isDisposed())
        return;
    m_isActivated = true;
    // An equal bind of the same object and method lets deactivate() remove this listener again.
    SearchBar::UPDATE_STATE.add(bind<&TopBar::updateActions>(this));
    m_searchBar->activate();
    updateActions();
}

void TopBar::deactivate()
{
    if (isDisposed())
        return;
    m_isActivated = false;
    SearchBar::UPDATE_STATE.remove(bind<&TopBar::updateActions>(this));
    m_searchBar->deactivate();
    updateActions();
}

void TopBar::dispose()
{
    if (isDisposed())
        return;
    // Must run while isDisposed() is still false; later it would return at once and leave the
    // listener on the signal.
    deactivate();
    for (const auto& button : std::exchange(m_buttons, {}))
        button->dispose();
    UI::destroy(m_titlePicture);
    m_searchBar->dispose();
    MobileClip::dispose();
}
