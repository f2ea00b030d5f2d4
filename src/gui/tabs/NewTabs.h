#pragma once

#include "sys/assets/IconId.h"
#include "sys/mobileClip/MobileClip.h"
#include "sys/signals/Signal.h"

#include <vector>

class ImageBitmapData;
class TabsItemSmileSticker;
class TapperInstance;
struct PointerEvent;

// The strip of square icons above the chat's emoji and stickers; one of them is selected. It moves freely under the
// finger and eases back when let go.
//
//     m_strip = make<NewTabs>();
//     m_strip->add({.id = "0", .selected = true, .icon = IconId::IconSmileGroup1});
//     m_strip->setWidthAndHeight(width, height);
//     m_strip->activate();
class NewTabs : public MobileClip {
public:
    struct Tab {
        QString id {};
        bool selected = false;
        IconId icon = IconId::None;
        std::shared_ptr<ImageBitmapData> picture {}; // in place of the icon; the caller's
    };
    void add(const Tab& tab); // before the strip gets its size; an id that is there already is left as it is
    void setPicture(int index, const std::shared_ptr<ImageBitmapData>& picture); // that came late

    Signal<QString> S_ITEM_SELECTED {"NewTabs.S_ITEM_SELECTED"}; // the id
    void updateSelected(int index); // reports also when it was selected already
    int indexSelected() const { return m_selected; } // -1 = none yet
    int getLastIndex() const { return int(m_stock.size()) - 1; }
    bool busy = false; // taps are ignored

    void setWidthAndHeight(int width, int height);
    int height() const { return m_height; }

    void activate();
    void deactivate();
    void dispose() override;

protected:
    void construct() override;

private:
    void setSelected(int index, bool selected);
    void showSelected();
    void onPress();
    void onRelease();
    double limited(double x) const; // without a gap at an end
    void onTap(PointerEvent& event);

    std::vector<std::shared_ptr<TabsItemSmileSticker>> m_stock {};
    int m_selected = -1;
    std::shared_ptr<Sprite> m_row {}; // what the finger moves
    std::shared_ptr<TapperInstance> m_tapper {};
    int m_width = 0;
    int m_height = 0;
};
