#pragma once

#include "gui/tabs/TabsItem.h"
#include "sys/mobileClip/MobileClip.h"
#include "sys/signals/Signal.h"
#include "sys/theme/AppTheme.h"

#include <vector>

class TapperInstance;
struct PointerEvent;

using TabsItemMaker = std::shared_ptr<TabsItem> (*)(const TabsItemVO& data, const TabsItem::Look& look);

template <class Item> std::shared_ptr<TabsItem> tabsItemOf(const TabsItemVO& data, const TabsItem::Look& look)
{
    return make<Item>(data, look);
}

struct TabsLook {
    TabsItem::Look item {};
    Rgb selectionColour = 0xEA3311;
    TabsItemMaker itemMaker = tabsItemOf<TabsItem>;

    // For TabsPay alone
    Rgb arrowColour = 0;
    Rgb arrowGround = AppTheme::WHITE;
    int marginSides = 0;
};

// A strip of tabs that moves under the finger, with a bar that slides to the chosen one.
class Tabs : public MobileClip {
public:
    explicit Tabs(const TabsLook& look = TabsLook())
        : m_look(look)
    {
    }

    void adds(const std::vector<TabsItemVO>& tabs); // in place of all; what was chosen stays so, if it is among them
    void add(const TabsItemVO& tab); // an id that is there already is left as it is
    bool remove(const QString& id);
    void removeAll();

    // The id and the side where the new tab lies: "left", "right", or null when the side was not to be told.
    Signal<QString, QString> S_ITEM_SELECTED {"Tabs.MobileClip"};
    virtual void select(const QString& id, bool animate = true, bool ignoreSide = false);
    void selectFirst(bool ignoreSide = false);
    void selectLast();
    void selectNext() { selectNeighbour(1); }
    void selectPrev() { selectNeighbour(-1); }
    void selectCurrent(); // the first one without any
    QString currentID() const; // "" without any
    const QString& prevID() const { return m_prevID; }
    int indexSelected() const; // -1 = none is shown as chosen
    bool isMoved() const; // a finger is on it
    bool busy = false; // taps are ignored

    virtual void setWidthAndHeight(int width, int height);
    virtual int width() const { return m_width; }
    int height() const { return m_height; }
    int offsetTop() const { return m_offsetTop; }
    void setOffsetTop(int pixels); // free space above the tabs
    void setSelectionPosition(int position); // 0 = the bar lies above the tabs, else below

    virtual void activate();
    virtual void deactivate();
    void dispose() override;

protected:
    void construct() override;
    virtual void updateView();
    virtual void onMove(bool stopped);
    void stack(); // the tabs side by side
    void moveTo(double x, double seconds);
    void useWidth(int width) { m_width = width; } // what the strip has for itself
    void showCurrent();
    double stripWidth() const;
    double restX() const; // of a strip that fits
    double currentX() const; // of one that does not, with the chosen tab in the middle
    double limited(double x) const;

    const std::vector<std::shared_ptr<TabsItem>>& stock() const { return m_stock; }
    const std::shared_ptr<Sprite>& box() const { return m_box; }
    const TabsLook& look() const { return m_look; }
    bool isActive() const { return m_isActive; }
    bool isSelecting() const { return m_isSelecting; }

private:
    int indexOf(const QString& id) const;
    void selectNeighbour(int step);
    void placeSelection(double seconds);
    void onPress(PointerEvent& event);
    void onTap(PointerEvent& event);
    void onMoved();

    TabsLook m_look;
    std::vector<std::shared_ptr<TabsItem>> m_stock {};
    std::shared_ptr<TabsItem> m_current {};
    QString m_prevID = QStringLiteral("");
    std::shared_ptr<Sprite> m_strip {}; // below the free space
    std::shared_ptr<Sprite> m_box {}; // what the finger moves
    std::shared_ptr<Sprite> m_selection {};
    std::shared_ptr<TapperInstance> m_tapper {};
    QPointF m_press {};
    int m_width = 320;
    int m_height = 0;
    int m_offsetTop = 0;
    int m_selectionPosition = 0;
    bool m_isSelecting = false; // on its way to the chosen tab
    bool m_isActive = false;
};
