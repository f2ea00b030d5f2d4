/*
 * Turns the taps, holds and swipes on a list into signals with a row's record and number. A tap or
 * hold takes the stored touch through endTouch(), press() picks the hit zone and draws the row
 * pressed, and reportLater() redraws it and invokes the signal after 0.1 s. A swipe opens a
 * SwipeMenu under its row instead, and a tap on one of its actions goes straight to reportLater().
 * Rows may be replaced between these steps, so rowNowOf() finds the present row of the same
 * record.
 */
#include "gui/list/List.h"
#include "gui/list/RecordFields.h"
#include "gui/list/SwipeMenu.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"

#include <algorithm>

namespace {
constexpr double pressedTime = 0.1;
}

void List::onTap()
{
    // Comes before the checks, so that an inactive list too forgets the touch and comes to rest.
    const Touch touch = endTouch();
    if (!m_isActive || m_isDisposed)
        return;
    if (m_menu && m_menu->isOpen()) {
        const ContextAction* action = touch.item == m_menu->item() ? m_menu->actionAt(touch.point.x()) : nullptr;
        if (!action) {
            closeMenu(true);
            return;
        }
        // The action passes as a hit zone without a place, so listeners read it like any other
        // zone.
        touch.item->setLastHitZone(HitZoneData {.type = action->type});
        reportLater(touch.item, S_ITEM_TAP);
        return;
    }
    press(touch, S_ITEM_TAP);
}

void List::onHold()
{
    const Touch touch = endTouch();
    if (!m_isActive || m_isDisposed)
        return;
    closeMenu();
    press(touch, S_ITEM_HOLD);
}

List::Touch List::touchAt(QPointF stagePoint) const
{
    const Item item = itemAt(stagePoint);
    return {item, item ? m_box->fromStage(stagePoint) - QPointF(0, item->y()) : QPointF()};
}

// A list that comes to rest may be filled anew at once.
List::Touch List::endTouch()
{
    const Touch touch = std::exchange(m_touch, {});
    if (m_isMoving)
        settle();
    // Looked up after settle(), which may have replaced the touched row.
    return {rowNowOf(touch.item), touch.point};
}

void List::press(const Touch& touch, ItemSignal& signal)
{
    const Item& item = touch.item;
    // What follows so soon on the same row is the same tap, of an unsteady finger.
    if (!item || item == rowNowOf(m_tapped))
        return;
    m_tapped = item;
    const auto& zones = item->getHitZones();
    // The first zone that holds the point wins, so the order of overlapping zones matters.
    const auto zone = std::ranges::find_if(
        zones, [&](const HitZoneData& one) { return one.contains(int(touch.point.x()), int(touch.point.y())); });
    // Set before the draw, since CellRowRenderer reads it there; no zone clears what an earlier
    // tap left.
    item->setLastHitZone(zone == zones.end() ? std::nullopt : std::optional(*zone));
    item->draw(item->width(), true);
    reportLater(item, signal);
}

void List::reportLater(const Item& item, ItemSignal& signal)
{
    Delayed::seconds(pressedTime, bound(this, [this, item, &signal] {
        // A tap on another row may have put its own row here meanwhile.
        if (m_tapped == item)
            m_tapped = nullptr;
        const Item now = m_isDisposed ? nullptr : rowNowOf(item);
        if (!now)
            return;
        // The new row has not seen the touch, and listeners look for the zone there.
        if (now != item)
            now->setLastHitZone(item->getLastHitZoneObject());
        if (m_menu && m_menu->isOpen())
            closeMenu(true);
        now->draw(now->width());
        signal.invoke(now->data(), now->num());
    }));
}

// The list may have been filled anew since the touch. Null when the record has gone.
List::Item List::rowNowOf(const Item& item) const
{
    // A row that still belongs to a list is its own answer; others are sought by record.
    if (!item || item->list())
        return item;
    const auto now = std::ranges::find_if(m_items,
        [&](const Item& one) { return item->data() && one->data() && isSameRow(*one->data(), *item->data()); });
    return now == m_items.end() ? nullptr : *now;
}

void List::setContextAvaliable(bool on)
{
    if (m_isDisposed)
        return;
    m_tapper->listenOppositeMoving(on);
    if (!on)
        closeMenu();
}

void List::onSwipe(double distance, bool stopped)
{
    if (m_pressIsOver)
        return;
    if (stopped && m_isMoving)
        settle(); // the press had ended a movement
    if (!m_isSwiping) {
        m_isSwiping = true;
        const Item item = rowNowOf(m_touch.item);
        // A menu of the same row stays, and the swipe goes on from where it stands.
        if (m_menu && m_menu->item() != item)
            closeMenu();
        const bool toLeft = Stage::current()->pointer().x() < m_press.x();
        if (!m_menu && toLeft && item && item->liView() && item->data()) {
            const auto actions = m_renderer->getContextActions(*item->data());
            if (!actions.empty()) {
                m_menu = make<SwipeMenu>(item, actions);
                m_box->addChildAt(m_menu->view(), 0);
            }
        }
        m_swipeStart = m_menu ? m_menu->open() : 0;
    }
    if (!m_menu)
        return;
    // With a menu open by 150, a distance of -50 leaves it open by 100.
    m_menu->setOpen(m_swipeStart + distance);
    if (stopped)
        m_menu->glideToNearerEnd();
}

void List::closeMenu(bool animate)
{
    if (!m_menu)
        return;
    // The menu object stays while it glides, but isOpen() is false at once, so taps count as usual
    // again.
    if (animate) {
        m_menu->close();
        return;
    }
    m_menu->remove();
    m_menu = nullptr;
}
