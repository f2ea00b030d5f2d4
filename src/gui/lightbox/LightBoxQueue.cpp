/*
 * Keeps the viewer's items in order, with the index of the one on show. Items are found by their
 * address: add() skips an address that is already there, while append() takes the item unchecked.
 * remove() and clear() adjust the index along with the list.
 */
#include "gui/lightbox/LightBoxQueue.h"

LightBoxItemVO::~LightBoxItemVO()
{
    for (const auto& action : imageActions)
        if (action)
            action->dispose();
}

void LightBoxQueue::add(const LightBox::Item& item)
{
    if (positionOf(item.url) < 0)
        append(std::make_shared<LightBoxItemVO>(item));
}

void LightBoxQueue::remove(const QString& url)
{
    const int position = positionOf(url);
    if (position < 0)
        return;
    m_items.erase(m_items.begin() + position);
    // With index 3 on show, removing position 1 moves that item to 2, so the index follows it.
    if (position < m_index)
        --m_index;
}

void LightBoxQueue::clear()
{
    m_index = -1;
    // An action's end may ask for the queue.
    std::exchange(m_items, {});
}

int LightBoxQueue::positionOf(const QString& url) const
{
    const auto found
        = std::find_if(m_items.begin(), m_items.end(), [&url](const Item& item) { return item->url == url; });
    return found == m_items.end() ? -1 : int(found - m_items.begin());
}

LightBoxQueue::Item LightBoxQueue::select(int index)
{
    if (index < 0 || index >= count() || index == m_index)
        return nullptr;
    m_index = index;
    return m_items[std::size_t(index)];
}

QString LightBoxQueue::counter() const
{
    return count() > 1 ? QStringLiteral("%1/%2").arg(m_index + 1).arg(count()) : QString();
}
