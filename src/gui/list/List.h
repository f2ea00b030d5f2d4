#pragma once

#include "gui/list/ListItem.h"
#include "gui/list/renderers/IListRenderer.h"
#include "sys/signals/Signal.h"
#include "sys/tapper/TapperInstance.h"
#include "sys/theme/AppTheme.h"

#include <functional>

class SwipeMenu;

// Rows of any number, drawn by one renderer and only where they are seen. They move under the finger, are tapped,
// held, and swiped to the left for their actions. See also ListScrolling.cpp, ListTouches.cpp.
//
//     m_list = make<List>("Chats");
//     addChild(m_list->view());
//     m_list->setWidthAndHeight(width, height);
//     m_list->setData(chats, rendererOf<ListConversation>, {"avatarURL"});
//     m_list->S_ITEM_TAP.add(bind<&ChatsScreen::onItemTap>(this));
//     m_list->activate();
class List : public Object {
public:
    using Rows = std::vector<std::shared_ptr<Object>>;

    explicit List(const QString& name)
        : m_name(name)
    {
    }

    const std::shared_ptr<Sprite>& view() const { return m_view; }
    int width() const { return m_width; }
    int height() const { return m_height; }
    // With `keepPosition` off the rows are laid out by the next call that scrolls.
    void setWidthAndHeight(int width, int height, bool keepPosition = true);
    // As high as its rows, which are measured for the width, but no higher than `most`. Gives the height.
    int fitToRows(int width, int most);
    void activate();
    void deactivate();
    virtual void dispose();

    // --- Rows ---
    // Shows them from the top. Takes any row of shared pointers; rows load the pictures whose addresses are in the
    // image fields, and fade in those of the fading ones.
    template <class Records>
    void setData(const Records& records, RendererClass renderer, const QStringList& imageFields = {},
        const QStringList& fadingFields = {})
    {
        setRows(Rows(records.begin(), records.end()), renderer, imageFields, fadingFields);
    }
    // The same, but draws nothing before the next call that scrolls: for lists that don't begin at their top.
    template <class Records>
    void putData(const Records& records, RendererClass renderer, const QStringList& imageFields = {},
        const QStringList& fadingFields = {})
    {
        putRows(Rows(records.begin(), records.end()), renderer, imageFields, fadingFields);
    }
    // As setData after news: the list stays where it was, and rows that did not change are only drawn anew. A finger
    // that rests on a row still means that row. With `End`, for more rows at the top, movements go on, too.
    enum class Stays { Offset, FirstRow, End };
    template <class Records>
    void updateData(const Records& records, RendererClass renderer, const QStringList& imageFields = {},
        Stays stays = Stays::Offset)
    {
        updateRows(Rows(records.begin(), records.end()), renderer, imageFields, stays);
    }
    void clear() { setRows({}, nullptr, {}, {}); }
    // At the end; `addToData` puts it into data() too.
    void appendItem(const std::shared_ptr<Object>& record, RendererClass renderer, const QStringList& imageFields = {},
        bool addToData = false);
    const Rows& data() const { return m_data; }

    // After a record has changed: its row is measured and drawn anew. All of these wait while the list moves.
    void updateItem(const std::shared_ptr<Object>& record);
    void updateItemByIndex(int index);
    // Those among the rows that are drawn.
    void updateItems(const std::function<bool(const Object& record)>& isMeant);
    // Draws what is on show anew; `measureAgain`: after measuring every row.
    void refresh(bool measureAgain = false);

    std::shared_ptr<ListItem> getItemByNum(int index) const;
    const std::vector<std::shared_ptr<ListItem>>& getStock() const { return m_items; }
    int getFirstVisibleItemIndex() const; // -1 when there is none
    std::shared_ptr<ListItem> getFirstVisibleItem() const { return getItemByNum(getFirstVisibleItemIndex()); }
    std::shared_ptr<ListItem> firstStaying(const Rows& rows) const; // the first on show that is among these, or null

    // --- Scrolling. The offset is 0 at the top, negative when scrolled down, positive while pulled down. ---
    double getBoxY() const { return m_offset; }
    void setBoxY(double offset);
    void scrollBottom(bool animate = false);
    void navigateToItem(int index);
    // Puts the row so far below the top; false when there is none.
    bool scrollToItem(const std::shared_ptr<Object>& record, int offset = 0);
    bool scrollToItem(const QString& field, const QString& value, int offset = 0);
    bool getScrolling() const { return m_isMoving; }
    bool isTouched() const { return m_tapper->wasDown(); } // what scrolls it now takes it out of the user's hand
    int innerHeight() const; // of all rows and the space above them
    void setStartVerticalSpace(int pixels);
    // So much at the top takes no touches.
    void setActivityPadding(int pixels);

    // --- Look ---
    void setMask(bool on = true); // clips to width and height
    bool background() const { return m_hasBackground; }
    void setBackground(bool shown);
    Rgb backgroundColor() const { return m_backgroundColor; }
    void setBackgroundColor(Rgb colour);
    // Swiping to the left shows what the row offers.
    void setContextAvaliable(bool on);

    // The record and its row's index, a moment after the touch, when the row was seen pressed.
    using ItemSignal = Signal<std::shared_ptr<Object>, int>;
    ItemSignal S_ITEM_TAP {"List.S_ITEM_TAP"};
    ItemSignal S_ITEM_HOLD {"List.S_ITEM_HOLD"};
    QString tappedZone(int index) const; // what was hit in that row; null when no zone was
    Signal<double> S_MOVING {"List.S_MOVING"}; // the offset
    Signal<double> S_STOPED {"List.S_STOPED"}; // the offset, once at rest
    Signal<> S_UP {"List.S_UP"}; // the finger has left; the offset is still the pulled one

protected:
    void construct() override;
    virtual void setRows(
        Rows rows, RendererClass renderer, const QStringList& imageFields, const QStringList& fadingFields);
    virtual double bottomLimit() const; // the smallest offset at rest
    const std::shared_ptr<Sprite>& box() const { return m_box; }

private:
    friend class ListItem;
    using Item = std::shared_ptr<ListItem>;
    struct Touch {
        Item item {}; // null below the rows
        QPointF point {}; // in it
    };

    // Rows
    void takeRenderer(RendererClass renderer);
    void putRows(Rows rows, RendererClass renderer, const QStringList& imageFields, const QStringList& fadingFields);
    void updateRows(Rows rows, RendererClass renderer, const QStringList& imageFields, Stays stays);
    void update(const std::vector<Item>& items);
    void layOut(); // after a new width
    void measureAll(ListItem::Measure measure = ListItem::Measure::IfChanged);
    void stack();
    std::size_t firstBelow(double y) const;
    Item itemAt(QPointF stagePoint) const;
    bool isOnShow(const ListItem& item, double margin = 0) const;
    void showRows();
    void updateWaiting();
    void forgetWaiting();

    // Moving
    bool isOnButtonAbove(const Node* target) const;
    void onPress(PointerEvent& event);
    void onUp();
    void onMove(bool stopped);
    void onGlide(double offset);
    void moveTo(double offset);
    void glideTo(double offset, double seconds);
    double limited(double offset) const;
    void stopMoving();
    void settle();
    void rest();
    void updateBounds(); // of what takes touches
    void drawBackground();

    // Touches of rows
    void onTap();
    void onHold();
    Touch touchAt(QPointF stagePoint) const;
    Touch endTouch();
    void press(const Touch& touch, ItemSignal& signal);
    void reportLater(const Item& item, ItemSignal& signal);
    Item rowNowOf(const Item& item) const;
    void onSwipe(double distance, bool stopped);
    void closeMenu(bool animate = false);

    QString m_name;
    std::shared_ptr<Sprite> m_view {};
    std::shared_ptr<Sprite> m_box {}; // the rows, always on whole pixels
    std::shared_ptr<Sprite> m_touchArea {};
    std::shared_ptr<Sprite> m_handle {}; // what the finger moves
    std::shared_ptr<TapperInstance> m_tapper {};
    int m_width = 0;
    int m_height = 0;
    int m_startSpace = 0;
    bool m_hasMask = false;
    bool m_hasBackground = false;
    Rgb m_backgroundColor = AppTheme::WHITE;
    bool m_isActive = false;
    bool m_isDisposed = false;

    Rows m_data {};
    RendererClass m_rendererClass = nullptr;
    std::shared_ptr<IListRenderer> m_renderer {};
    QStringList m_imageFields {};
    QStringList m_fadingFields {};
    std::vector<Item> m_items {};
    std::vector<Item> m_drawn {};
    bool m_isMeasured = true;
    bool m_drawsLater = false;

    double m_offset = 0;
    bool m_isMoving = false;
    bool m_pressIsOver = false; // though the finger may still be down
    QPointF m_press {};
    Touch m_touch {}; // what the finger was put on; the rows may move under it
    bool m_keepsPress = false;
    Item m_tapped {}; // and not yet told

    // What came while the list moved
    bool m_mustRefresh = false;
    bool m_mustMeasure = false;
    std::vector<Item> m_mustUpdate {};

    bool m_isSwiping = false;
    double m_swipeStart = 0;
    std::shared_ptr<SwipeMenu> m_menu {};
};
