/*
 * Scrolls the rows by one offset, which moveTo passes on to the handle under the finger and to the
 * box with the rows. Drags come in through onMove, tweens through onGlide and jumps through
 * setBoxY. Movements end in rest, which tells of the stop and then lets the waiting updates
 * through; stopMoving only breaks off, so its caller must go on to rest or to a new movement.
 */
#include "Config.h"
#include "gui/button/Pressable.h"
#include "gui/list/List.h"
#include "gui/list/RecordFields.h"
#include "gui/list/SwipeMenu.h"
#include "platform/Tween.h"
#include "utils/findFirst.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double settlingTime = 0.25;
constexpr double scrollingTime = 0.2;

// How far coasting goes past an end.
double overshoot() { return Config::FINGER_SIZE() / 2.0; }
}

// Height 500 with 1200 of rows gives -700; with 300 it gives 0, so a short list stays at its top.
// Overrides must not go above 0, or the clamp in limited has no valid range.
double List::bottomLimit() const { return std::min(0, m_height - innerHeight()); }

double List::limited(double offset) const { return std::clamp(offset, bottomLimit(), 0.0); }

void List::moveTo(double offset)
{
    layOut();
    m_offset = offset;
    m_handle->setY(offset);
    if (m_tapper->mayBeTap())
        m_tapper->renewObjectStart();
    // Halves go up, also below zero: -10.5 gives -10, where std::round would give -11. The
    // fraction is kept in m_offset.
    m_box->setY(std::floor(offset + 0.5));
    showRows();
}

void List::setBoxY(double offset)
{
    if (m_isDisposed)
        return;
    layOut();
    // Who has a finger on it keeps hold of it.
    if (!m_isMoving && limited(offset) == m_offset) {
        showRows();
        return;
    }
    // Read before stopMoving clears it; a jump from rest sends no S_STOPED.
    const bool wasMoving = m_isMoving;
    stopMoving();
    moveTo(limited(offset));
    if (wasMoving)
        rest();
}

void List::scrollBottom(bool animate)
{
    if (m_isDisposed)
        return;
    layOut();
    if (animate)
        glideTo(bottomLimit(), scrollingTime);
    else
        setBoxY(bottomLimit());
}

void List::navigateToItem(int index)
{
    layOut();
    if (const Item item = getItemByNum(index))
        setBoxY(-item->y());
}

bool List::scrollToItem(const std::shared_ptr<Object>& record, int offset)
{
    const auto item = std::ranges::find(m_items, record, &ListItem::data);
    if (!record || item == m_items.end())
        return false;
    layOut();
    setBoxY(offset - (*item)->y());
    return true;
}

bool List::scrollToItem(const QString& field, const QString& value, int offset)
{
    const auto item = findFirst(m_items,
        [&](const Item& one) { return one->data() && !value.isNull() && recordField(*one->data(), field) == value; });
    return item && scrollToItem(item->data(), offset);
}

void List::glideTo(double offset, double seconds)
{
    if (offset == m_offset && !m_isMoving) {
        showRows();
        return;
    }
    stopMoving();
    m_isMoving = true;
    Tween::number(
        this, m_offset, offset, {.time = seconds, .onEnd = bind<&List::rest>(this)}, bind<&List::onGlide>(this));
}

void List::onGlide(double offset)
{
    moveTo(offset);
    S_MOVING.invoke(offset);
}

// Such a button lets the list scroll, but keeps its taps.
bool List::isOnButtonAbove(const Node* target) const
{
    if (!target || m_view->contains(target))
        return false;
    while (target && !dynamic_cast<const Pressable*>(target))
        target = target->parent().get();
    return target;
}

void List::onPress(PointerEvent& event)
{
    Tween::stop(this);
    m_pressIsOver = false;
    m_isSwiping = false;
    m_press = event.stage;
    m_touch = isOnButtonAbove(event.target.get()) ? Touch {} : touchAt(m_press);
    // Without one a long press is a tap.
    if (S_ITEM_HOLD.callBacksCount() > 0)
        m_tapper->setHoldCallback(bind<&List::onHold>(this));
    else
        m_tapper->setHoldCallback({});
}

void List::onUp() { S_UP.invoke(); }

void List::onMove(bool stopped)
{
    if (m_pressIsOver && !m_tapper->isFrame) {
        m_handle->setY(m_offset);
        return;
    }
    if (m_menu && m_menu->isOpen())
        closeMenu(true);
    m_isMoving = true;
    moveTo(m_handle->y());
    S_MOVING.invoke(m_offset);
    // A listener may have jumped elsewhere or disposed of the list.
    if (!m_isMoving || m_isDisposed)
        return;
    // With an overshoot of 20 and a limit of -700, a frame at -721 turns back; a finger may pull
    // further until it stops.
    if (stopped || (m_tapper->isFrame && std::abs(m_offset - limited(m_offset)) > overshoot()))
        settle();
}

void List::stopMoving()
{
    Tween::stop(this);
    m_isMoving = false;
    if (m_keepsPress)
        return;
    m_pressIsOver = true;
    m_tapper->stop();
}

void List::settle()
{
    const double offset = limited(m_offset);
    if (offset != m_offset) {
        glideTo(offset, settlingTime);
        return;
    }
    stopMoving();
    rest();
}

void List::rest()
{
    // Cleared before the signal, so that a listener can start a new movement; the updates then
    // wait for that one's end.
    m_isMoving = false;
    moveTo(limited(m_offset)); // the size may have changed on the way
    S_STOPED.invoke(m_offset);
    if (!m_isDisposed && !m_isMoving)
        updateWaiting();
}
