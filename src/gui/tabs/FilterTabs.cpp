/*
 * Keeps a row of tabs in step with one chosen index: a press, a tap or a call selects, the old and
 * the new tab are rebuilt, and listeners can be told the id. Adding, renaming and resizing lay the
 * whole row out again, since the tabs share its width. Tabs may be added before the size is known,
 * as layout waits for a width other than zero. Pointer listening starts with activate and ends
 * with deactivate or dispose.
 */
#include "gui/tabs/FilterTabs.h"

#include "Config.h"
#include "sys/pointerManager/PointerManager.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double smallestText = 0.7; // of the usual size; a longer name is cut
int margin() { return Config::fingers(0.25); }
}

void FilterTabs::construct() { _view = make<Sprite>(); }

void FilterTabs::add(const QString& name, const QString& id, bool doSelection, const QString& end)
{
    // Ids are unique in the row: a second tab with the same id is dropped.
    if (isDisposed() || find(id) >= 0)
        return;
    const auto item = make<TabsItemRounded>(id, name, end);
    m_stock.push_back(item);
    _view->addChild(item);
    if (doSelection) {
        // The index is still the old one here, so this finds the tab chosen until now. A choice
        // made by adding sends no signal.
        if (const auto before = getCurrentItem())
            before->setSelection(false);
        item->setSelection(true);
        m_indexSelected = int(m_stock.size()) - 1;
    }
    layOut();
}

void FilterTabs::removeAll()
{
    for (const auto& item : std::exchange(m_stock, {}))
        item->removeFromParent();
    m_indexSelected = -1;
}

void FilterTabs::updateLabels(const QStringList& names)
{
    // Surplus names are ignored, and tabs beyond the end of the list keep theirs.
    for (std::size_t i = 0; i < m_stock.size() && i < std::size_t(names.size()); ++i)
        m_stock[i]->setName(names[int(i)]);
    layOut();
}

int FilterTabs::find(const QString& id) const
{
    const auto found = std::ranges::find(m_stock, id, &TabsItemRounded::id);
    return found == m_stock.end() ? -1 : int(found - m_stock.begin());
}

// --- Choosing ---

std::shared_ptr<TabsItemRounded> FilterTabs::getCurrentItem() const
{
    return m_indexSelected < 0 ? nullptr : m_stock[std::size_t(m_indexSelected)];
}

void FilterTabs::setSelection(const QString& id, bool invokeSignal)
{
    if (const int index = find(id); index >= 0)
        select(index, invokeSignal);
}

void FilterTabs::callTap(PointerEvent& event)
{
    if (isDisposed() || m_stock.empty())
        return;
    const double x = _view->fromStage(event.stage).x();
    std::size_t index = 0;
    // Only right edges are compared, so a press in the left margin goes to the first tab and one
    // past the end to the last. With three tabs of 100 from x = 20, a press at 130 passes the edge
    // at 120 but not the one at 220: the second tab.
    while (index + 1 < m_stock.size() && x >= m_stock[index]->x() + m_stock[index]->width())
        ++index;
    select(int(index), true);
}

void FilterTabs::onPress(PointerEvent& event)
{
    m_press = event.stage;
    if (!m_scrollsAlong)
        callTap(event);
}

void FilterTabs::onTap(PointerEvent& event)
{
    // A finger that ended further up or down than this was scrolling the form, not choosing.
    const bool scrollsForm = std::abs(event.stage.y() - m_press.y()) > Config::FINGER_SIZE_DOT_5();
    if (m_scrollsAlong && !scrollsForm)
        callTap(event);
}

void FilterTabs::select(int index, bool invokeSignal)
{
    // Choosing the same tab again sends no signal.
    if (index == m_indexSelected)
        return;
    // Changed before the signal, so a listener that asks for the current item gets the new one.
    const int before = std::exchange(m_indexSelected, index);
    if (before >= 0) {
        m_stock[std::size_t(before)]->setSelection(false);
        rebuild(before);
    }
    const auto item = getCurrentItem();
    item->setSelection(true);
    rebuild(index);
    if (invokeSignal)
        S_ITEM_SELECTED.invoke(item->id());
}

// --- Layout ---

void FilterTabs::setWidthAndHeight(int width, int height)
{
    if (width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    layOut();
}

void FilterTabs::layOut()
{
    if (isDisposed() || m_width == 0)
        return;
    drawBackground();
    if (m_stock.empty())
        return;
    // Whole pixels: a width of 640 with margins of 20 and 3 tabs gives 200 each.
    m_tabWidth = (m_width - 2 * margin()) / int(m_stock.size());
    m_tabHeight = int(m_height * 0.66);
    double scale = 1;
    // One scale for the whole row, so that the texts match in size: 1, 0.9 and 0.6 give 0.6, which
    // is raised to 0.7 below. Tabs as wide as their texts keep scale 1.
    if (!m_widthByText)
        for (const auto& item : m_stock)
            scale = std::min(scale, item->fittingTextScale(m_tabWidth));
    int x = margin();
    for (std::size_t i = 0; i < m_stock.size(); ++i) {
        m_stock[i]->setTextScale(std::max(smallestText, scale));
        // After the scale is set and before the width is read, since the next tab's x depends on
        // it.
        rebuild(int(i));
        m_stock[i]->setPosition(x, (m_height - m_tabHeight) / 2);
        x += int(m_stock[i]->width());
    }
    m_trueWidth = x + margin();
}

void FilterTabs::rebuild(int index) { m_stock[std::size_t(index)]->rebuild(m_tabWidth, m_tabHeight, m_widthByText); }

int FilterTabs::width() const { return m_widthByText ? m_trueWidth : m_width; }

// Without colour it still takes the presses.
void FilterTabs::drawBackground()
{
    Graphics& graphics = _view->graphics();
    graphics.clear();
    graphics.fillRect(0, 0, m_width, m_height, m_backgroundColor, m_hasBackground ? 1 : 0);
}

void FilterTabs::setTabsWidthByText(bool byText)
{
    m_widthByText = byText;
    layOut();
}

void FilterTabs::setBackgroundColor(Rgb colour)
{
    m_backgroundColor = colour;
    layOut();
}

void FilterTabs::setBackgroundVisible(bool visible)
{
    m_hasBackground = visible;
    layOut();
}

// --- Life ---

void FilterTabs::activate()
{
    if (isDisposed())
        return;
    PointerManager::addDown(_view.get(), bind<&FilterTabs::onPress>(this));
    PointerManager::addTap(_view.get(), bind<&FilterTabs::onTap>(this));
}

void FilterTabs::deactivate()
{
    if (isDisposed())
        return;
    PointerManager::removeDown(_view.get(), bind<&FilterTabs::onPress>(this));
    PointerManager::removeTap(_view.get(), bind<&FilterTabs::onTap>(this));
}

void FilterTabs::dispose()
{
    if (isDisposed())
        return;
    // Before the base class is disposed, because deactivate does nothing on a disposed object.
    deactivate();
    S_ITEM_SELECTED.dispose();
    removeAll();
    MobileClip::dispose();
}
