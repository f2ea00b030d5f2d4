#pragma once

#include "gui/components/selector/ISelectorItem.h"
#include "platform/Sprite.h"

class Picture;

// Items as chips that wrap from row to row. Drawn as soon as there are items and a width.
class ChipSelector : public Sprite {
public:
    static constexpr const char* LAYOUT_HORIZONTAL = "layoutHorizontal";
    static constexpr const char* LAYOUT_VERTICAL = "layoutVertical";
    using Items = std::vector<std::shared_ptr<SelectorItemData>>;

    const Items& dataProvider() const { return m_items; }
    void setDataProvider(const Items& items);
    void setMaxWidth(double width);
    // These two show at the next full drawing.
    int gap() const { return m_gap; }
    void setGap(int pixels) { m_gap = pixels; }
    ISelectorItem itemRenderer() const { return m_renderer; }
    void setItemRenderer(ISelectorItem renderer) { m_renderer = renderer; }

    void activate();
    void deactivate();
    virtual void dispose();

protected:
    ChipSelector(const QString& layout, ISelectorItem renderer);

    virtual bool isChipSelected(int index) const = 0;
    virtual void onChipTapped(int index) = 0;

    void drawAll();
    void drawChip(int index); // in its present state
    std::shared_ptr<SelectorItemData> itemAt(int index) const; // null beyond the ends

private:
    std::shared_ptr<ImageBitmapData> render(int index) const;
    void clear();
    void onTap(PointerEvent& event);

    QString m_layout;
    ISelectorItem m_renderer;
    Items m_items {};
    double m_maxWidth = 0;
    int m_gap = 0;
    std::vector<std::shared_ptr<Picture>> m_chips {};
};
