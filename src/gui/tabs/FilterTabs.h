#pragma once

#include "gui/tabs/TabsItemRounded.h"
#include "platform/PointerEvent.h"
#include "sys/mobileClip/MobileClip.h"
#include "sys/signals/Signal.h"
#include "sys/theme/AppTheme.h"

#include <QStringList>
#include <vector>

// A row of filters, one of which is chosen, by the press already.
//
//     m_tabs = make<FilterTabs>();
//     m_tabs->add(Lang::textAll, "all", true, FilterTabs::LEFT);
//     m_tabs->add(Lang::textMine, "mine", false, FilterTabs::RIGHT);
//     m_tabs->setWidthAndHeight(width, Config::TOP_BAR_HEIGHT());
//     m_tabs->S_ITEM_SELECTED.add(bind<&ChannelsScreen::onFilter>(this));
//     m_tabs->activate();
class FilterTabs : public MobileClip {
public:
    static constexpr const char* LEFT = TabsItemRounded::LEFT;
    static constexpr const char* RIGHT = TabsItemRounded::RIGHT;

    void add(const QString& name, const QString& id, bool doSelection = false, const QString& end = {});
    void removeAll();
    void updateLabels(const QStringList& names); // by position

    Signal<QString> S_ITEM_SELECTED {"FilterTabs.S_ITEM_SELECTED"}; // the id
    void setSelection(const QString& id, bool invokeSignal = false);
    int indexSelected() const { return m_indexSelected; } // -1 = none
    std::shared_ptr<TabsItemRounded> getCurrentItem() const;
    void callTap(PointerEvent& event);
    void scrollAlong() { m_scrollsAlong = true; } // in a form, which a finger may scroll by them: only a tap chooses

    void setWidthAndHeight(int width, int height);
    int width() const; // of the filters alone when they are as wide as their texts
    int height() const { return m_height; }
    void setTabsWidthByText(bool byText);
    void setBackgroundColor(Rgb colour);
    void setBackgroundVisible(bool visible);

    void activate();
    void deactivate();
    void dispose() override;

protected:
    void construct() override;

private:
    int find(const QString& id) const;
    void onPress(PointerEvent& event);
    void onTap(PointerEvent& event);
    void layOut();
    void drawBackground();
    void select(int index, bool invokeSignal);
    void rebuild(int index);

    std::vector<std::shared_ptr<TabsItemRounded>> m_stock {};
    int m_indexSelected = -1;
    Rgb m_backgroundColor = AppTheme::WHITE;
    bool m_hasBackground = true;
    bool m_scrollsAlong = false;
    QPointF m_press {};
    bool m_widthByText = false;
    int m_width = 0;
    int m_height = 0;
    int m_tabWidth = 0;
    int m_tabHeight = 0;
    int m_trueWidth = 0;
};
