/*
 * Shows channel categories as chips in a scrolling panel and narrows them by the text typed into
 * the top bar. Typing waits a moment in onTyped before applyFilter hands the text to
 * CategoryManager; the chips themselves are filled in one place, onCategories, from the manager's
 * filtered list. That filter belongs to the manager and not to this screen, so dispose has to
 * empty it.
 */
#include "screens/SearchChannelScreen.h"

#include "Config.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/selector/CategorySelectorItem.h"
#include "gui/components/selector/MultiSelector.h"
#include "gui/input/Input.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/categories/CategoryManager.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double filterDelay = 0.1; // seconds after the last key

int margin() { return Config::DOUBLE_MARGIN(); }
}

void SearchChannelScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_categories = make<MultiSelector>();
    m_categories->setItemRenderer(&CategorySelectorItem::render);
    m_categories->setGap(Config::fingers(0.15));
    m_categories->setPosition(margin(), Config::fingers(0.25));
    m_panel->addObject(m_categories);
    m_topBar = make<TopBarScreen>();
    m_input = make<Input>();
    m_input->setParams(Lang::textSearch + QStringLiteral("..."), Input::MODE_INPUT);
    m_input->setTextColor(AppTheme::WHITE);
    m_input->setLabelText(Lang::textSearch + QStringLiteral("..."), AppTheme::WHITE);
    m_input->setBorderVisibility(false);
    m_input->setBackgroundAlpha(0);
    m_input->getTextField()->onShownText().add(bind<&SearchChannelScreen::onTyped>(this));
    m_spinner = make<Preloader>();
    _view->addChild(m_panel->view());
    _view->addChild(m_topBar);
    _view->addChild(m_input->view());
    _view->addChild(m_spinner);
}

void SearchChannelScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Search channel screen");
    m_topBar->setData("");
    // Heard before the loading starts, so that an answer given at once is not missed.
    hear<CategoryManager::S_CATEGORIES_LOADED>(bind<&SearchChannelScreen::onCategories>(this));
    onCategories();
    // Has to follow onCategories, which hides the spinner, and precede the loading, whose answer
    // hides it again. With categories already known there is no wait to show.
    if (CategoryManager::getCategoriesArrayFiltered().empty())
        m_spinner->show();
    CategoryManager::loadAllCategories();
}

void SearchChannelScreen::drawView()
{
    const int top = TopBarScreen::trueHeight();
    m_topBar->drawView(_width);
    m_input->setWidth(_width - Config::FINGER_SIZE());
    // One finger at the left of the top bar stays free and the field takes the rest. In a bar of
    // 100 a field 60 high sits 20 below the bar's upper edge.
    m_input->view()->setPosition(
        Config::FINGER_SIZE(), Config::APPLE_TOP_OFFSET() + (Config::TOP_BAR_HEIGHT() - m_input->height()) / 2);
    m_panel->view()->setY(top);
    m_panel->setWidthAndHeight(_width, _height - top, false);
    // The width limits the chips' rows, so it is set before the panel measures its content.
    m_categories->setMaxWidth(_width - 2 * margin());
    m_panel->updateObjects();
    m_panel->update();
    m_spinner->setPosition(_width / 2, _height / 2);
}

void SearchChannelScreen::onCategories()
{
    m_spinner->setShown(false);
    m_categories->setDataProvider(CategoryManager::getCategoriesArrayFiltered());
    m_panel->updateObjects();
    m_panel->update();
}

// --- The filter ---

void SearchChannelScreen::onTyped()
{
    // Each key starts the wait anew: with "a" and then "b" 0.05 seconds later, only "ab" is
    // applied, 0.15 seconds after the first key.
    Delayed::cancel(bind<&SearchChannelScreen::applyFilter>(this));
    m_wanted = m_input->getTextField()->shownText().trimmed();
    // An emptied field, or one with only spaces, brings everything back without the wait.
    if (m_wanted.isEmpty())
        return applyFilter();
    m_spinner->show(false);
    Delayed::seconds(filterDelay, bind<&SearchChannelScreen::applyFilter>(this));
}

void SearchChannelScreen::applyFilter()
{
    CategoryManager::setFilter(m_wanted);
    m_spinner->setShown(false);
}

// --- Life ---

void SearchChannelScreen::activateScreen()
{
    if (_isDisposed || _isActivated)
        return;
    BaseScreen::activateScreen();
    m_topBar->activate();
    m_input->activate();
    m_categories->activate();
    m_panel->enable();
}

void SearchChannelScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    BaseScreen::deactivateScreen();
    m_topBar->deactivate();
    // Gives up the focus while the field is still active, so that it is not left focused on a
    // screen that is off.
    m_input->forceFocusOut();
    m_input->deactivate();
    m_categories->deactivate();
    m_panel->disable();
}

void SearchChannelScreen::clearView()
{
    m_spinner->dispose();
    m_input->dispose();
    m_categories->dispose();
    m_topBar->dispose();
    m_panel->dispose();
    BaseScreen::clearView();
}

// The form of a new channel shows the same categories: all of them.
void SearchChannelScreen::dispose()
{
    // The filter is emptied and the parts are disposed once, even if dispose is called again.
    if (_isDisposing)
        return;
    CategoryManager::setFilter("");
    BaseScreen::dispose();
}
