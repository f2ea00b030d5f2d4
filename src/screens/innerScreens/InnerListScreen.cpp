/*
 * Gives the tabs of the home screen their common frame: filter tabs, a list, a waiting sign, an
 * empty clip and an optional floating button. A subclass supplies the rows in fill and hands them
 * to show, which updates the list and then calls checkEmpty to choose between waiting, rows and
 * the empty clip. createView must run before the rest, as the other methods use the list and tabs
 * unchecked. Signals connected on activation are removed on deactivation, and subclasses test
 * _isActivated to keep their own in step.
 */
#include "screens/innerScreens/InnerListScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/screenAction/customActions/OpenRavloScreenAction.h"
#include "gui/button/HidableButton.h"
#include "gui/list/ListWait.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "screens/innerScreens/EmptyClip.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "type/Screens.h"

namespace {
// Lists fill in steps: an empty one may be full a moment later.
constexpr double secondsUntilEmpty = 1;
}

// At least one filter is required, since the first becomes the current one. It is read from the
// member because the parameter has been moved from by then.
InnerListScreen::InnerListScreen(const ScreenClass& kind, const char* listName, std::vector<Filter> filters)
    : m_kind(kind)
    , m_listName(listName)
    , m_filters(std::move(filters))
    , m_filter(m_filters.front().id)
{
}

void InnerListScreen::createView()
{
    BaseScreen::createView();
    m_list = make<List>(m_listName);
    m_list->setBackground(true);
    // The updater gets the virtual fill as its callback, so a refill it starts ends in the
    // subclass.
    m_updater = make<ListUpdater>(m_list, bind<&InnerListScreen::fill>(this));
    hear<PaidBan::S_USER_BAN_UPDATED>(bind<&ListUpdater::refill>(m_updater.get())); // avatars show who is in jail
    m_tabs = make<FilterTabs>();
    for (const Filter& filter : m_filters) {
        // The ends of the row get their own shape: three filters give LEFT, none and RIGHT. A
        // single filter counts as first and gets LEFT.
        const bool isFirst = &filter == &m_filters.front();
        const bool isLast = &filter == &m_filters.back();
        m_tabs->add(filter.name, filter.id, isFirst, isFirst ? FilterTabs::LEFT : isLast ? FilterTabs::RIGHT : "");
    }
    m_wait = make<ListWait>();
    _view->addChild(m_list->view());
    _view->addChild(m_wait);
    _view->addChild(m_tabs->view());
}

void InnerListScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    // The screen is kept when closed, so its list and filter are still there when the user
    // returns.
    _params.doDisposeAfterClose = false;
    _params.addAction(make<OpenRavloScreenAction>());
}

void InnerListScreen::drawView()
{
    m_tabs->setWidthAndHeight(_width, Config::TOP_BAR_HEIGHT());
    // Hidden tabs take no room: the list then starts at 0 and gets the full height.
    const int top = m_tabs->view()->visible() ? m_tabs->height() : 0;
    m_list->view()->setY(top);
    m_list->setWidthAndHeight(_width, _height - top);
    // So that it slides in with what is known already; the rest comes when it stands.
    if (!_isActivated)
        fill();
    m_wait->fill(*m_list);
    // A clip on show is placed again, because its size follows the list's.
    if (m_emptyClip && m_emptyClip->parent())
        showEmptyClip();
    if (!m_button)
        return;
    // Leaves a margin around the button: with a finger of 80 and a margin of 20 it sits 120 from
    // the right and bottom edges, at (280, 480) in a tab of 400 by 600.
    const int beside = Config::FINGER_SIZE() + 2 * Config::MARGIN();
    m_button->setPosition(_width - beside, _height - beside);
    m_button->setOffset(int(Stage::current()->height()) - _height);
}

void InnerListScreen::drawViewLang()
{
    QStringList names;
    for (const Filter& filter : m_filters)
        names += filter.name;
    m_tabs->updateLabels(names);
    m_list->refresh(true);
    // Rows that hold a text are made anew with it.
    if (!m_list->data().empty())
        fill();
    drawView();
}

// --- Rows ---

void InnerListScreen::onFilterTab(const QString& id)
{
    m_filter = id;
    onFilter();
    checkEmpty();
}

void InnerListScreen::show(const List::Rows& rows, RendererClass renderer, const QStringList& imageFields)
{
    // m_filterOfRows names the filter whose rows the list holds. The same filter means newer rows
    // of one list, so they go in as an update; another filter means a different list, which is set
    // afresh.
    if (m_filterOfRows == m_filter)
        m_list->updateData(rows, renderer, imageFields);
    else
        m_list->setData(rows, renderer, imageFields);
    m_filterOfRows = m_filter;
    checkEmpty();
}

void InnerListScreen::checkEmpty()
{
    // Drops the earlier timer, so that repeated checks do not pile up. The clip is scheduled just
    // when the data has come and the list is still empty; while loading, the waiting sign stands
    // instead.
    Delayed::cancel(bind<&InnerListScreen::showEmptyClip>(this));
    if (isLoaded())
        m_wait->hide();
    else
        m_wait->show();
    m_wait->fill(*m_list);
    if (m_list->data().empty() && isLoaded())
        Delayed::seconds(secondsUntilEmpty, bind<&InnerListScreen::showEmptyClip>(this));
    else
        hideEmptyClip();
}

void InnerListScreen::showEmptyClip()
{
    if (!m_emptyClip)
        return;
    m_emptyClip->setY(m_list->view()->y());
    m_emptyClip->setSize(_width, m_list->height());
    if (!m_emptyClip->parent())
        _view->addChild(m_emptyClip);
    // The clip may have just been added above the button, which must stay within reach.
    putButtonOnTop();
}

void InnerListScreen::hideEmptyClip()
{
    // Cancels the timer too, or a clip hidden now could appear a moment later.
    Delayed::cancel(bind<&InnerListScreen::showEmptyClip>(this));
    if (m_emptyClip)
        m_emptyClip->hide();
}

// --- The floating button ---

void InnerListScreen::addButton(const Callback<>& onTap)
{
    m_button = make<HidableButton>();
    m_button->tapCallback = onTap;
    _view->addChild(m_button);
}

void InnerListScreen::putButtonOnTop()
{
    if (m_button)
        m_button->toTop();
}

// --- Where rows lead ---

void InnerListScreen::openScreen(const ScreenClass& screen, const std::shared_ptr<Object>& additionalData)
{
    const auto data = make<ScreenData>();
    data->additionalData = additionalData;
    // Sends the user back to the root screen from whatever is opened here.
    data->backScreen = &Screens::RootScreen;
    MobileGui::changeMainScreen(screen, data);
}

void InnerListScreen::openChat(const std::shared_ptr<ChatVO>& chat)
{
    const auto data = make<ChatScreenData>();
    data->chatVO = chat;
    data->backScreen = &Screens::RootScreen;
    MobileGui::showChatScreen(data);
}

// --- Life ---

void InnerListScreen::activateScreen()
{
    // Leaves before the base call, so a disposed screen connects nothing to its list and tabs.
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    m_list->S_ITEM_TAP.add(bind<&InnerListScreen::onItemTap>(this));
    m_list->activate();
    m_tabs->S_ITEM_SELECTED.add(bind<&InnerListScreen::onFilterTab>(this));
    m_tabs->activate();
    if (m_button)
        m_button->activate();
    m_updater->activate();
}

void InnerListScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_updater->deactivate();
    m_list->deactivate();
    m_list->S_ITEM_TAP.remove(bind<&InnerListScreen::onItemTap>(this));
    m_tabs->deactivate();
    if (m_button)
        m_button->deactivate();
    m_tabs->S_ITEM_SELECTED.remove(bind<&InnerListScreen::onFilterTab>(this));
}

void InnerListScreen::clearView()
{
    // Goes first, so that no pending timer puts the clip into a view being taken down. The updater
    // is stopped before the list it works on is disposed.
    hideEmptyClip();
    m_updater->deactivate();
    if (m_button)
        m_button->dispose();
    m_tabs->dispose();
    m_list->dispose();
    BaseScreen::clearView();
}

QString InnerListScreen::getAdditionalDebugInfo() const { return m_kind.name() + QStringLiteral(" > ") + m_filter; }
