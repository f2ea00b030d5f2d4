#pragma once

#include "gui/lightbox/LightBox.h"

#include <deque>

// A picture that waits to be looked at. Owns its actions.
struct LightBoxItemVO : LightBox::Item {
    explicit LightBoxItemVO(const LightBox::Item& item, std::shared_ptr<ImageBitmapData> bitmap = nullptr)
        : LightBox::Item(item)
        , bitmapData(std::move(bitmap))
    {
    }
    ~LightBoxItemVO();
    LightBoxItemVO(const LightBoxItemVO&) = delete;
    LightBoxItemVO& operator=(const LightBoxItemVO&) = delete;

    std::shared_ptr<ImageBitmapData> bitmapData; // shown as it is
};

// The viewer's pictures in their order, and which of them is on show.
class LightBoxQueue {
public:
    using Item = std::shared_ptr<LightBoxItemVO>;

    // Behind the others. An address that is there already keeps its item.
    void add(const LightBox::Item& item);
    void append(const Item& item) { m_items.push_back(item); }
    // The one on show stays the same one.
    void remove(const QString& url);
    void clear();

    int count() const { return int(m_items.size()); }
    int positionOf(const QString& url) const; // -1 = not there

    int index() const { return m_index; } // -1 = none
    // The item now on show; null when that changes nothing.
    Item select(int index);
    bool hasNext() const { return m_index + 1 < count() && count() > 1; }
    bool hasPrevious() const { return m_index > 0; }
    QString counter() const; // "2/5"; empty for a single picture

private:
    std::deque<Item> m_items {};
    int m_index = -1;
};
