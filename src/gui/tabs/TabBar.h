#pragma once

#include "gui/tabs/TabsItemBottom.h"
#include "platform/Tween.h"
#include "sys/mobileClip/MobileClip.h"
#include "sys/signals/Signal.h"

#include <vector>

// The row of icons along the bottom of a screen. Its owner marks it busy while the chosen tab slides in, and
// then tells it which one is selected.
//
//     m_bar = make<TabBar>(TabBarLook {.line = true});
//     m_bar->add({.id = "chats", .icon = ..., .notSelectedIcon = ..., .iconSize = size});
//     m_bar->setWidthAndHeight(width, Config::TOP_BAR_HEIGHT());
//     m_bar->S_ITEM_SELECTED.add(bind<&RootScreen::openTab>(this));
class TabBar : public MobileClip {
public:
    explicit TabBar(const TabBarLook& look = TabBarLook())
        : m_look(look)
    {
    }

    void add(const TabBarItem& item); // an id that is there already is left as it is
    void selectTap(const QString& id); // null = none
    void selectNotification(const QString& id, bool shown = true);
    void displayNewItemsInTab(const QString& id, int count);
    void callTap(const QString& id);

    Signal<QString> S_ITEM_SELECTED {"Tabs.MobileClip"};
    bool busy = false; // taps are not reported

    // The offset lies below the items: the home indicator's place.
    void setWidthAndHeight(int width, int height, int bottomOffset = 0);
    int height() const { return m_height + m_bottomOffset; }

    void activate();
    void deactivate();
    void dispose() override;

    // A collapsable bar
    void setExpandedState(double time = 0); // collapses by itself after a while
    void setCollapsedState(double time = 0);
    double getCurrentOffset() const; // how far the items have sunk
    Callback<double> offsetChangeCallback {};

protected:
    void construct() override;

private:
    std::shared_ptr<TabsItemBottom> find(const QString& id) const;
    void layOut();
    void onDown();
    void onUp();
    void collapse();
    void sink(double time);
    void rise(double time);
    void moveItems(double y, Ease ease, double time);
    void onStep();

    TabBarLook m_look;
    std::vector<std::shared_ptr<TabsItemBottom>> m_items {};
    std::shared_ptr<Sprite> m_itemsBox {};
    std::shared_ptr<Sprite> m_hitZone {}; // over a collapsed bar: the first touch only brings it up
    std::shared_ptr<Sprite> m_line {};
    int m_width = 320;
    int m_height;
    int m_bottomOffset = 0;
    bool m_takesTaps = true;
};
