/*
 * Shows one page of cells at a time under a strip of tabs and slides to another on a tap or a
 * swipe. Both end in the strip's selection signal, which onTab answers by showing the page; a
 * swipe just moves the selection. The strip comes from setTabs, which needs createView to have
 * run, and m_strip is null until then. It is busy from the start of a change until the page is
 * shown.
 */
#include "screens/keyboardScreens/CellsPanel.h"

#include "Config.h"
#include "screens/base/ScreenManager.h"
#include "sys/swiper/Swiper.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb stripColour = 0xECEEEF;
constexpr int lineAboveStrip = 2;

int stripHeight() { return Config::fingers(0.85); }
// The strip is set down by lineAboveStrip, so its lower edge is exactly where the page begins.
int pageY() { return stripHeight() + lineAboveStrip; }
}

CellsPanel::CellsPanel(const char* name, const ScreenClass& page, const ScreenClass& otherPage)
    : m_name(name)
    , m_nextPage(&page)
    , m_otherPage(&otherPage)
{
}

void CellsPanel::createView()
{
    BaseScreen::createView();
    m_pages = make<ScreenManager>(QString::fromLatin1(m_name));
    m_pages->setBackground(false);
    m_pages->ingnoreBackSignal();
    m_pages->S_COMPLETE_SHOW.add(bind<&CellsPanel::onPageShown>(this));
    _view->addChild(m_pages->view());
    m_swiper = make<Swiper>(QString::fromLatin1(m_name));
    m_swiper->S_ON_SWIPE.add(bind<&CellsPanel::onSwipe>(this));
}

void CellsPanel::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.doDisposeAfterClose = false;
}

void CellsPanel::drawView()
{
    Graphics& graphics = _view->graphics();
    graphics.clear();
    graphics.fillRect(0, 0, _width, _height, AppTheme::WHITE);
    graphics.fillRect(0, 0, _width, pageY(), stripColour);
    m_pages->view()->setY(pageY());
    m_pages->setSize(_width, _height - pageY());
    layOutStrip();
    m_swiper->setBounds(_width, _height - pageY(), m_pages->view().get(), 0, pageY());
}

void CellsPanel::layOutStrip()
{
    if (m_strip)
        m_strip->setWidthAndHeight(_width, stripHeight());
}

// --- Tabs ---

void CellsPanel::setTabs(const std::vector<NewTabs::Tab>& tabs)
{
    m_tab = hasRecent() ? 0 : 1;
    m_strip = make<NewTabs>();
    m_strip->view()->setY(lineAboveStrip);
    _view->addChild(m_strip->view());
    m_strip->add({.id = "0", .selected = m_tab == 0, .icon = IconId::IconSmileGroup1});
    for (NewTabs::Tab tab : tabs) {
        // The id is the tab's position as text, which onTab turns back into a number: six tabs
        // passed in become "1" to "6", after the "0" above.
        tab.id = QString::number(m_strip->getLastIndex() + 1);
        tab.selected = tab.id == QString::number(m_tab);
        m_strip->add(tab);
    }
    m_strip->S_ITEM_SELECTED.add(bind<&CellsPanel::onTab>(this));
    layOutStrip();
    // Tabs can come when the panel is already active, too late for activateScreen to reach the
    // strip.
    if (_isActivated)
        m_strip->activate();
    m_pages->show(m_nextPage, pageOf(m_tab));
}

void CellsPanel::onTab(const QString& id)
{
    const int tab = id.toInt();
    // Taken before the early return, so that the flag can't carry over to a later change.
    const bool atOnce = std::exchange(m_changesAtOnce, false);
    if (tab == m_tab)
        return;
    std::swap(m_nextPage, m_otherPage);
    m_strip->busy = true;
    m_pages->show(m_nextPage, pageOf(tab),
        tab > m_tab ? ScreenManager::DIRECTION_RIGHT_LEFT : ScreenManager::DIRECTION_LEFT_RIGHT,
        atOnce ? 0 : ScreenManager::usualTime);
    // Set after show(), whose direction depends on the tab being left: from 2 to 5 is right to
    // left.
    m_tab = tab;
}

void CellsPanel::onPageShown()
{
    if (m_strip)
        m_strip->busy = false;
}

void CellsPanel::onSwipe(const QString& direction)
{
    if (!m_strip || m_strip->busy)
        return;
    if (direction == QLatin1String(Swiper::DIRECTION_RIGHT) && m_tab > 0)
        m_strip->updateSelected(m_tab - 1);
    else if (direction == QLatin1String(Swiper::DIRECTION_LEFT) && m_tab < m_strip->getLastIndex())
        m_strip->updateSelected(m_tab + 1);
}

void CellsPanel::showRecent()
{
    if (m_tab == 0 || !m_strip || !hasRecent())
        return;
    // Set before the selection moves, as onTab reads it to give the change a time of 0.
    m_changesAtOnce = true;
    m_strip->updateSelected(0);
}

// --- Life ---

void CellsPanel::activateScreen()
{
    BaseScreen::activateScreen();
    if (!_isActivated)
        return;
    if (m_strip) {
        // Ends a change that never reported its completion, which would otherwise go on blocking
        // swipes.
        m_strip->busy = false;
        m_strip->activate();
    }
    m_pages->activate();
    m_swiper->activate();
}

void CellsPanel::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    if (m_strip)
        m_strip->deactivate();
    m_pages->deactivate();
    m_swiper->deactivate();
}

void CellsPanel::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    if (m_strip)
        m_strip->dispose();
    m_pages->dispose();
    m_swiper->dispose();
}
