/*
 * Lays out a row of equally wide tabs and passes their taps on through S_ITEM_SELECTED. A tab
 * calls callTap(), which marks it and reports it unless the bar is busy or collapsed. With the
 * collapsable look, a touch raises the items, its release starts a timer, and the timer sinks them
 * again under a hit zone. The hit zone exists only with that look, so the entry points for
 * activation and collapsing test the look first.
 */
#include "gui/tabs/TabBar.h"

#include "Config.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "sys/pointerManager/PointerManager.h"
#include "utils/findFirst.h"

#include <algorithm>

namespace {
constexpr Rgb lineColour = 0xC5D1DB;
constexpr int roundedCornerPadding = 30;
constexpr double moveTime = 0.3;
constexpr double secondsUntilCollapse = 3;

int sidePadding() { return Config::APPLE_BOTTOM_OFFSET() > 0 ? roundedCornerPadding : 0; }

void drawBox(Sprite& box, Rgb colour, double alpha, double width, double height)
{
    Graphics& graphics = box.graphics();
    graphics.clear();
    graphics.fillRect(0, 0, width, height, colour, alpha);
}
}

void TabBar::construct()
{
    m_height = Config::FINGER_SIZE_DOUBLE();
    _view = make<Sprite>();
    m_itemsBox = make<Sprite>();
    _view->addChild(m_itemsBox);
    if (m_look.line) {
        m_line = make<Sprite>();
        _view->addChild(m_line);
    }
    if (m_look.collapsable) {
        // Added last, it lies over the items and takes the touch before them while it is visible.
        m_hitZone = make<Sprite>();
        _view->addChild(m_hitZone);
        setCollapsedState();
    }
}

// --- Tabs ---

std::shared_ptr<TabsItemBottom> TabBar::find(const QString& id) const
{
    return findFirst(m_items, [&id](const auto& item) { return item->id() == id; });
}

void TabBar::add(const TabBarItem& item)
{
    if (isDisposed() || find(item.id))
        return;
    const auto tab = make<TabsItemBottom>(item, m_look);
    tab->tapCallback = bind<&TabBar::callTap>(this);
    m_items.push_back(tab);
    m_itemsBox->addChild(tab);
    layOut();
}

void TabBar::callTap(const QString& id)
{
    if (!m_takesTaps || busy)
        return;
    selectTap(id);
    // An id without a tab leaves nothing selected and goes unreported.
    if (find(id))
        S_ITEM_SELECTED.invoke(id);
}

void TabBar::selectTap(const QString& id)
{
    for (const auto& item : m_items)
        item->select(!id.isNull() && item->id() == id);
}

void TabBar::selectNotification(const QString& id, bool shown)
{
    if (const auto item = find(id))
        item->notificate(shown);
}

void TabBar::displayNewItemsInTab(const QString& id, int count)
{
    if (const auto item = find(id))
        item->displayNewItemsNum(count);
}

// --- Layout ---

void TabBar::setWidthAndHeight(int width, int height, int bottomOffset)
{
    m_width = width;
    m_height = height;
    m_bottomOffset = bottomOffset;
    layOut();
}

void TabBar::layOut()
{
    if (isDisposed())
        return;
    // The background reaches down through the bottom offset, while the items get m_height alone.
    drawBox(*_view, m_look.itemColour, 1, m_width, height());
    if (m_line)
        drawBox(*m_line, lineColour, 1, m_width, 1);
    if (m_hitZone)
        drawBox(*m_hitZone, 0, 0, m_width, height());
    if (m_items.empty())
        return;
    // Whole pixels: 320 wide with 30 of padding at each side and 3 tabs gives 260 / 3 = 86 each,
    // and the 2 left over stay free at the right.
    const int itemWidth = (m_width - 2 * sidePadding()) / int(m_items.size());
    int x = sidePadding();
    for (const auto& item : m_items) {
        item->rebuild(m_height, itemWidth);
        item->setX(x);
        x += itemWidth;
    }
}

// --- Life ---

void TabBar::activate()
{
    if (isDisposed() || !m_look.collapsable)
        return;
    PointerManager::addDown(m_itemsBox.get(), bind<&TabBar::onDown>(this));
    PointerManager::addDown(m_hitZone.get(), bind<&TabBar::onDown>(this));
}

void TabBar::deactivate()
{
    if (isDisposed() || !m_look.collapsable)
        return;
    PointerManager::removeDown(m_itemsBox.get(), bind<&TabBar::onDown>(this));
    PointerManager::removeDown(m_hitZone.get(), bind<&TabBar::onDown>(this));
    // The finger may still be down, and then onUp() has not yet removed this listener.
    PointerManager::removeUp(Stage::current(), bind<&TabBar::onUp>(this));
}

void TabBar::dispose()
{
    if (isDisposed())
        return;
    // It has to come before MobileClip::dispose(), as deactivate() does nothing once the bar is
    // disposed.
    deactivate();
    Delayed::cancel(bind<&TabBar::collapse>(this));
    Tween::stop(m_itemsBox.get());
    for (const auto& item : m_items)
        item->dispose();
    m_items.clear();
    S_ITEM_SELECTED.dispose();
    MobileClip::dispose();
}

// --- Collapsing ---

void TabBar::onDown()
{
    // A collapse still pending from the last release must not sink the bar under the finger.
    Delayed::cancel(bind<&TabBar::collapse>(this));
    rise(moveTime);
    // Listened for on the stage, so a release away from the bar counts too.
    PointerManager::addUp(Stage::current(), bind<&TabBar::onUp>(this));
}

void TabBar::onUp()
{
    PointerManager::removeUp(Stage::current(), bind<&TabBar::onUp>(this));
    // rise() leaves this flag alone: a bar touched while collapsed takes taps from the release on.
    m_takesTaps = true;
    Delayed::seconds(secondsUntilCollapse, bind<&TabBar::collapse>(this));
}

void TabBar::collapse() { sink(moveTime); }

void TabBar::setExpandedState(double time)
{
    if (isDisposed() || !m_look.collapsable)
        return;
    rise(time);
    m_takesTaps = true;
    // A count already running would end too early; a second call starts the three seconds anew.
    Delayed::cancel(bind<&TabBar::collapse>(this));
    Delayed::seconds(secondsUntilCollapse, bind<&TabBar::collapse>(this));
}

void TabBar::setCollapsedState(double time)
{
    if (isDisposed() || !m_look.collapsable)
        return;
    Delayed::cancel(bind<&TabBar::collapse>(this));
    sink(time);
}

void TabBar::sink(double time)
{
    m_takesTaps = false;
    m_hitZone->setVisible(true);
    moveItems(Config::FINGER_SIZE_DOT_5(), Ease::BackOut, time);
}

void TabBar::rise(double time)
{
    m_hitZone->setVisible(false);
    moveItems(0, Ease::ExpoOut, time);
}

void TabBar::moveItems(double y, Ease ease, double time)
{
    const Callback<> onStep = bind<&TabBar::onStep>(this);
    // Rising and sinking move the same y, so the earlier move ends before the new one starts.
    Tween::stop(m_itemsBox.get());
    // The same callback as onEnd reports the offset once more where the items have come to rest.
    Tween::to(m_itemsBox, {.time = time, .ease = ease, .y = y, .onStep = onStep, .onEnd = onStep});
}

void TabBar::onStep() { offsetChangeCallback(getCurrentOffset()); }

double TabBar::getCurrentOffset() const { return isDisposed() ? 0 : m_itemsBox->y(); }
