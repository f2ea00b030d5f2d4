/*
 * Shows tabs of equal width in a row that a finger drags sideways, and keeps track of the selected
 * one. Tabs are added first, then setWidthAndHeight builds and places them; adding alone lays out
 * nothing. A press halts the row, a release brings it back within its limits, and a tap on another
 * tab selects it, signals its id and scrolls it into view.
 */
#include "gui/tabs/NewTabs.h"

#include "Config.h"
#include "gui/tabs/TabsItemSmileSticker.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/tapper/TapperInstance.h"

#include <algorithm>

namespace {
constexpr int framesBack = 15;

int tabWidth() { return Config::FINGER_SIZE(); }
}

void NewTabs::construct()
{
    _view = make<Sprite>();
    m_row = make<Sprite>();
    _view->addChild(m_row);
    // Stops where it is let go.
    m_tapper = make<TapperInstance>(Stage::current(), m_row, nullptr, QSize(0, 0), QStringLiteral("x"), false);
    m_tapper->setTapCallback(bind<&NewTabs::onTap>(this));
    m_tapper->setDownCallback(bind<&NewTabs::onPress>(this));
    m_tapper->setUpCallback(bind<&NewTabs::onRelease>(this));
}

void NewTabs::add(const Tab& tab)
{
    if (isDisposed() || std::ranges::find(m_stock, tab.id, &TabsItemSmileSticker::id) != m_stock.end())
        return;
    const auto item = make<TabsItemSmileSticker>(tab.id, tab.icon, tab.picture);
    m_row->addChild(item);
    m_stock.push_back(item);
    if (!tab.selected)
        return;
    // Only the flag changes here; the tabs are built later, in setWidthAndHeight.
    if (m_selected >= 0)
        m_stock[std::size_t(m_selected)]->selection = false;
    m_selected = getLastIndex();
    item->selection = true;
}

void NewTabs::setPicture(int index, const std::shared_ptr<ImageBitmapData>& picture)
{
    if (isDisposed())
        return;
    const auto& item = m_stock[std::size_t(index)];
    item->setPicture(picture);
    item->rebuild(tabWidth(), m_height);
}

void NewTabs::setWidthAndHeight(int width, int height)
{
    if (isDisposed() || (width == m_width && height == m_height))
        return;
    m_width = width;
    m_height = height;
    double x = 0;
    for (const auto& item : m_stock) {
        item->rebuild(tabWidth(), height);
        item->setX(x);
        x += tabWidth();
    }
    m_tapper->setBounds({width, height});
    // Back to the start, then only as far as the selected tab needs.
    m_row->setX(0);
    if (m_selected >= 0)
        showSelected();
}

// --- Selecting ---

void NewTabs::setSelected(int index, bool selected)
{
    const auto& item = m_stock[std::size_t(index)];
    item->selection = selected;
    item->rebuild(tabWidth(), m_height);
}

void NewTabs::updateSelected(int index)
{
    if (isDisposed())
        return;
    if (m_selected >= 0)
        setSelected(m_selected, false);
    m_selected = index;
    setSelected(index, true);
    // Sent before the scrolling. A listener may dispose of the tabs, which is why showSelected
    // checks for that again.
    S_ITEM_SELECTED.invoke(m_stock[std::size_t(index)]->id());
    showSelected();
}

void NewTabs::showSelected()
{
    if (isDisposed())
        return;
    const double left = m_selected * tabWidth();
    const double right = left + tabWidth();
    // Moves no further than needed: with tabs of 50 in a width of 200, tab 5 ends at 300, so the
    // row goes to -100. Tab 1 begins at 50, so choosing it next brings the row to -50.
    if (left + m_row->x() < 0)
        m_row->setX(-left);
    else if (right + m_row->x() > m_width)
        m_row->setX(m_width - right);
}

void NewTabs::onTap(PointerEvent& event)
{
    if (m_stock.empty() || busy)
        return;
    // Measured in the row's own coordinates, so its scrolling is accounted for. A tap beside the
    // tabs counts for the nearest end.
    const int index = std::clamp(int(m_row->fromStage(event.stage).x() / tabWidth()), 0, getLastIndex());
    if (index != m_selected)
        updateSelected(index);
}

// --- Moving ---

void NewTabs::onPress() { Tween::stop(m_row.get()); }

double NewTabs::limited(double x) const
{
    // Eight tabs of 50 in a width of 200 may move between -200 and 0. Three tabs fit, and min
    // turns their lower limit of 50 into 0, because clamp needs it no higher than the upper one.
    return std::clamp(x, std::min(0.0, m_width - double(m_stock.size()) * tabWidth()), 0.0);
}

void NewTabs::onRelease()
{
    const double target = limited(m_row->x());
    Tween::stop(m_row.get());
    if (target != m_row->x())
        Tween::to(m_row, {.time = framesBack, .inFrames = true, .x = target});
}

// --- Life ---

void NewTabs::activate()
{
    if (isDisposed())
        return;
    m_tapper->activate();
}

void NewTabs::deactivate()
{
    if (!isDisposed())
        m_tapper->deactivate();
}

void NewTabs::dispose()
{
    if (isDisposed())
        return;
    m_tapper->dispose();
    // A row still gliding back would otherwise go on being moved.
    Tween::stop(m_row.get());
    S_ITEM_SELECTED.dispose();
    for (const auto& item : m_stock)
        item->bitmap()->dispose();
    MobileClip::dispose();
}
