#pragma once

#include "gui/list/ListItem.h"
#include "gui/list/renderers/IListRenderer.h"
#include "sys/signals/Signal.h"
#include "sys/tapper/TapperInstance.h"

class SwipeMenu;

// Rows of any number, drawn by one renderer and only where they are seen. They move under the finger, are tapped,
// held, and swiped to the left for their actions.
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

    // Its owner places it, and then calls tapperInstance()->setBounds().
    const std::shared_ptr<Sprite>& view() const { return m_view; }
    int width() const { return m_width; }
    int height() const { return m_height; }
    // With `keepPosition` off the rows are laid out by the next call that scrolls.
    void setWidthAndHeight(int width, int height, bool keepPosition = true);
    void activate();
    void deactivate();
    virtual void dispose();

    // --- Rows ---
    // Shows them from the top. Takes any row of shared pointers; rows load the pictures whose addresses are in the
    // image fields, and fade in those of the fading ones.
    template<class Records>
    void setData(const Records& records, RendererClass renderer, const QStringList& imageFields = {},
        const QStringList& fadingFields = {})
    {
        setRows(Rows(records.begin(), records.end()), renderer, imageFields, fadingFields);
    }
    void clear();
    // At the end; `addToData` puts it into data() too.
    void appendItem(const std::shared_ptr<Object>& record, RendererClass renderer,
        const QStringList& imageFields = {}, bool addToData = false);
    const Rows& data() const { return m_data; }

    // The record has changed: its row is measured and drawn again. These three wait while the list moves.
    void updateItem(const std::shared_ptr<Object>& record);
    void updateItemByIndex(int index);
    void refresh(bool measureAgain = false);

    std::shared_ptr<ListItem> getItemByNum(int index) const;
    const std::vector<std::shared_ptr<ListItem>>& getStock() const { return m_items; }
    int getFirstVisibleItemIndex() const; // -1 when there is none
    std::shared_ptr<ListItem> getFirstVisibleItem() const;

    // --- Scrolling. The offset is 0 at the top, negative when scrolled down, positive while pulled down. ---
    double getBoxY() const { return m_offset; }
    void setBoxY(double offset);
    void scrollBottom(bool animate = false);
    void navigateToItem(int index);
    // Puts the record's row so far below the top; false when no row has it.
    bool scrollToItem(const std::shared_ptr<Object>& record, int offset = 0);
    bool scrollToItem(const QString& field, const QString& value, int offset = 0);
    bool getScrolling() const { return m_isMoving; }
    int innerHeight() const; // of all rows and the space above them
    void setStartVerticalSpace(int pixels);
    // So much at the top takes no touches.
    void setActivityPadding(int pixels);
    const std::shared_ptr<TapperInstance>& tapperInstance() const { return m_tapper; }

    // --- Look ---
    void setMask(bool on = true); // clips to width and height
    void setBackground(bool on);
    bool background() const { return m_hasBackground; }
    void setBackgroundColor(Rgb colour);
    void setBGColorOnly(Rgb colour) { setBackgroundColor(colour); }
    Rgb backgroundColor() const { return m_backgroundColor; }

    // Whether rows can be swiped to the left for their actions.
    void setContextAvaliable(bool on);

    // The record and its row's index, a moment after the touch, when the row was seen pressed. What was hit in the
    // row tells getItemByNum(index)->getLastHitZone().
    Signal<std::shared_ptr<Object>, int> S_ITEM_TAP {"List.S_ITEM_TAP"};
    Signal<std::shared_ptr<Object>, int> S_ITEM_HOLD {"List.S_ITEM_HOLD"};
    Signal<double> S_MOVING {"List.S_MOVING"}; // the offset
    Signal<double> S_STOPED {"List.S_STOPED"}; // the offset, once at rest
    Signal<> S_UP {"List.S_UP"}; // the finger has left; the offset is still the pulled one

protected:
    void construct() override;
    virtual void setRows(Rows rows, RendererClass renderer, const QStringList& imageFields, const QStringList& fadingFields);
    // How far up the content may go; below it there is nothing to see.
    virtual double bottomLimit() const;
    bool isDisposed() const { return m_isDisposed; }
    const std::shared_ptr<Sprite>& box() const { return m_box; }

private:
    friend class ListItem;

    // Rows
    void takeRenderer(RendererClass renderer);
    void disposeRows();
    void measure(ListItem& item);
    void measureAll();
    void stackFrom(std::size_t index);
    std::size_t firstBelow(double top) const;
    void showRows();
    void drawRow(const std::shared_ptr<ListItem>& item, bool highlight = false);
    void runWaiting();

    // Moving
    void onMove(bool stopped);
    void onPress(PointerEvent& event);
    void onRelease();
    void settle();
    void rest();
    void endMoving();
    void glideTo(double offset, double seconds);
    void moveTo(double offset);
    double limited(double offset) const;
    void updateBounds();

    // Taps and swipe menus
    void onTap(PointerEvent& event);
    void onHold();
    void answerTap(QPointF stagePoint, Signal<std::shared_ptr<Object>, int>& signal);
    void onSwipe(double distance, bool stopped);
    void closeMenu(bool animate = true);
    void showMenu(double open);

    QString m_name;
    std::shared_ptr<Sprite> m_view {};
    std::shared_ptr<Sprite> m_touchArea {};
    std::shared_ptr<Sprite> m_handle {};
    std::shared_ptr<Sprite> m_box {};
    std::shared_ptr<TapperInstance> m_tapper {};
    int m_width = 0;
    int m_height = 0;
    int m_startSpace = 0;
    int m_padding = 0;
    bool m_hasMask = false;
    bool m_hasBackground = false;
    Rgb m_backgroundColor = 0xFFFFFF;
    bool m_isActive = false;
    bool m_isDisposed = false;

    Rows m_data {};
    RendererClass m_rendererClass = nullptr;
    std::shared_ptr<IListRenderer> m_renderer {};
    QStringList m_imageFields {};
    QStringList m_fadingFields {};
    std::vector<std::shared_ptr<ListItem>> m_items {};
    std::vector<std::shared_ptr<ListItem>> m_drawn {};

    double m_offset = 0;
    bool m_isMoving = false;
    bool m_pressIsOver = false; // what the finger still does moves nothing
    QPointF m_press {};
    enum class Waiting { Nothing, Draw, Measure } m_waiting = Waiting::Nothing;
    std::vector<std::weak_ptr<ListItem>> m_waitingItems {};

    bool m_hasMenus = false;
    std::shared_ptr<SwipeMenu> m_menu {};
};
