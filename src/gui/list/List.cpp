/*
 * Shows a column of rows, of which only those in or near the visible part have a view. setRows
 * makes a ListItem for each record, measureAll gives the items their heights, stack puts them
 * below one another, and showRows hides and shows them to match the place of the box. m_items
 * holds the rows in order, m_drawn those with a view. While the list moves, update and refresh
 * only note what is wanted, and updateWaiting carries it out.
 */
#include "gui/list/List.h"

#include "gui/list/SwipeMenu.h"
#include "platform/Stage.h"

#include <QHash>
#include <algorithm>
#include <cmath>

void List::construct()
{
    m_view = make<Sprite>();
    m_view->name = m_name;
    m_box = make<Sprite>();
    m_touchArea = make<Sprite>();
    m_handle = make<Sprite>();
    m_view->addChild(m_box);
    // Added after the box, so it lies above the rows; setActivityPadding can move it down without
    // moving them.
    m_view->addChild(m_touchArea);
    m_touchArea->addChild(m_handle);

    m_tapper = make<TapperInstance>(Stage::current(), m_handle, bind<&List::onMove>(this));
    m_tapper->setDownCallback(bind<&List::onPress>(this));
    m_tapper->setUpCallback(bind<&List::onUp>(this));
    m_tapper->setTapCallback(bind<&List::onTap>(this));
    m_tapper->S_MOVING_OPPOSITE.add(bind<&List::onSwipe>(this));
}

void List::activate()
{
    if (m_isDisposed)
        return;
    m_isActive = true;
    m_tapper->activate();
}

void List::deactivate()
{
    if (m_isDisposed || !m_isActive)
        return;
    m_isActive = false;
    if (isTouched())
        m_tapper->stop(); // nobody hears of its release
    m_tapper->deactivate();
    closeMenu();
    if (!m_isMoving)
        return;
    stopMoving();
    // A list stopped halfway may be beyond its ends, so it is brought back within them.
    moveTo(limited(m_offset));
    rest();
}

void List::dispose()
{
    if (m_isDisposed)
        return;
    // Comes before the flag, because methods such as setRows do nothing once it is set.
    clear();
    m_isDisposed = true;
    m_tapper->dispose();
    m_view->removeFromParent();
    S_ITEM_TAP.dispose();
    S_ITEM_HOLD.dispose();
    S_MOVING.dispose();
    S_STOPED.dispose();
    S_UP.dispose();
}

// --- Size and look ---

void List::setWidthAndHeight(int width, int height, bool keepPosition)
{
    if (m_isDisposed)
        return;
    const bool isNewWidth = width != m_width;
    // Rows may get another height: what is being read stays at the top.
    const Item first = isNewWidth && keepPosition && m_offset < 0 ? getFirstVisibleItem() : nullptr;
    // Kept as a share, since the row may change its height. At offset -250 a row at 200, 100 high,
    // is half hidden; if it then lies at 240 and is 80 high, the new offset is -240 - 0.5 * 80 =
    // -280.
    const double hiddenPart = first && first->height() > 0 ? (-m_offset - first->y()) / first->height() : 0;
    if (isNewWidth)
        closeMenu();
    // Only the width affects the heights of rows. A false value makes the next layOut measure
    // them.
    m_isMeasured = m_isMeasured && !isNewWidth;
    m_width = width;
    m_height = height;
    drawBackground();
    updateBounds();
    if (!keepPosition)
        return;
    layOut();
    // During a movement the list may be beyond its ends, so the offset is not limited here.
    if (m_isMoving)
        moveTo(m_offset);
    else
        moveTo(limited(first ? -first->y() - hiddenPart * first->height() : m_offset));
}

int List::fitToRows(int width, int most)
{
    most = std::max(0, most);
    setWidthAndHeight(width, most);
    // Rows 320 high in all give 320 when most is 500, and rows 900 high give 500.
    const int height = std::min(most, innerHeight());
    setWidthAndHeight(width, height);
    return height;
}

void List::setActivityPadding(int pixels)
{
    if (m_isDisposed)
        return;
    m_touchArea->setY(pixels);
    updateBounds();
}

// The padding is taken off the height, so that the touch area still ends at the bottom of the
// list.
void List::updateBounds() { m_tapper->setBounds({m_width, m_height - int(m_touchArea->y())}); }

void List::drawBackground()
{
    Graphics& graphics = m_view->graphics();
    graphics.clear();
    if (m_hasBackground)
        graphics.fillRect(0, 0, m_width, m_height, m_backgroundColor);
    m_view->setClip(m_hasMask ? std::optional(QRectF(0, 0, m_width, m_height)) : std::nullopt);
}

void List::setMask(bool on)
{
    m_hasMask = on;
    drawBackground();
}

void List::setBackground(bool shown)
{
    m_hasBackground = shown;
    drawBackground();
}

void List::setBackgroundColor(Rgb colour)
{
    m_backgroundColor = colour;
    drawBackground();
}

// --- Rows ---

void List::setRows(Rows rows, RendererClass renderer, const QStringList& imageFields, const QStringList& fadingFields)
{
    if (m_isDisposed)
        return;
    stopMoving();
    forgetWaiting();
    const std::vector<Item> before = std::exchange(m_items, {});
    for (const Item& item : std::exchange(m_drawn, {}))
        item->hide();
    QHash<const Object*, Item> measured;
    // Items are used again only with the same renderer, the same width and the same record object,
    // which spares measuring long lists each time.
    if (renderer == m_rendererClass)
        for (const Item& item : before)
            if (item->isMeasuredFor(m_width))
                measured.insert(item->data().get(), item);

    // Comes after the comparison above, because it overwrites m_rendererClass.
    takeRenderer(renderer);
    m_imageFields = imageFields;
    m_fadingFields = fadingFields;
    m_data = renderer ? std::move(rows) : Rows();
    m_items.reserve(m_data.size());
    for (const auto& record : m_data) {
        // take() removes the item from the table, so a record that occurs twice gets a new item
        // the second time instead of sharing one.
        const Item known = measured.take(record.get());
        m_items.push_back(known ? known : make<ListItem>(shared(this), record));
        m_items.back()->m_num = int(m_items.size()) - 1;
    }
    for (const Item& item : before)
        if (getItemByNum(item->num()) != item)
            item->dispose();
    measureAll();
    moveTo(0);
}

void List::putRows(Rows rows, RendererClass renderer, const QStringList& imageFields, const QStringList& fadingFields)
{
    // setRows ends at the top. Drawing there would be wasted when the caller goes on to another
    // offset, so showRows is held back meanwhile.
    m_drawsLater = true;
    setRows(std::move(rows), renderer, imageFields, fadingFields);
    m_drawsLater = false;
}

void List::updateRows(Rows rows, RendererClass renderer, const QStringList& imageFields, Stays stays)
{
    // Lists come again and again unchanged: the tap on a row must not get lost by it.
    if (rows == m_data && renderer == m_rendererClass) {
        if (!m_isMoving)
            measureAll();
        // During a movement this only notes that the rows must be measured and drawn again.
        refresh(m_isMoving);
        return;
    }
    const double offset = m_offset;
    const Item first = stays == Stays::FirstRow && offset < 0 ? firstStaying(rows) : nullptr;
    // The place of the row in the view, negative if its top is hidden: y 200 at offset -230 gives
    // -30, and scrollToItem brings it back there.
    const int firstY = first ? int(first->y() + offset) : 0;
    const int heightBefore = innerHeight();
    // Both flags must be taken before putRows, which stops the movement and closes the menu that
    // they depend on.
    const bool goesOn = stays == Stays::End && m_isMoving && (m_tapper->wasDown() || m_tapper->isFrame);
    m_keepsPress = stays == Stays::End || (!m_isMoving && m_tapper->mayBeTap() && !(m_menu && m_menu->isOpen()));
    putRows(std::move(rows), renderer, imageFields, stays == Stays::End ? m_fadingFields : QStringList());
    // Keeps the distance to the end, for rows added in front. At offset -100, a growth from 1000
    // to 1200 gives -100 + 1000 - 1200 = -300.
    if (stays == Stays::End)
        setBoxY(offset + heightBefore - innerHeight());
    else if (!first || !scrollToItem(first->data(), firstY))
        setBoxY(offset);
    m_keepsPress = false;
    if (!goesOn)
        return;
    // setRows has stopped the movement; it is taken up again from the new offset.
    m_tapper->renewObjectStart();
    m_isMoving = true;
}

void List::takeRenderer(RendererClass renderer)
{
    if (renderer == m_rendererClass)
        return;
    if (m_renderer)
        m_renderer->dispose();
    m_rendererClass = renderer;
    m_renderer = renderer ? renderer() : nullptr;
}

void List::forgetWaiting()
{
    closeMenu();
    m_mustRefresh = false;
    m_mustMeasure = false;
    m_mustUpdate.clear();
}

void List::appendItem(
    const std::shared_ptr<Object>& record, RendererClass renderer, const QStringList& imageFields, bool addToData)
{
    if (m_isDisposed || !renderer)
        return;
    if (!m_renderer)
        takeRenderer(renderer);
    const auto item = make<ListItem>(shared(this), record);
    item->m_num = int(m_items.size());
    for (const QString& field : imageFields)
        item->addImageFieldForLoading(field);
    // Comes before the item is added, because innerHeight() would then look at the new item
    // itself.
    item->place(innerHeight());
    m_items.push_back(item);
    // If left out, the row is shown, but updateRows does not count it when it compares the rows.
    if (addToData)
        m_data.push_back(record);
    item->measure(m_width);
    showRows();
}

void List::layOut()
{
    if (!m_isMeasured)
        measureAll();
}

// What is measured anew is drawn anew, too, once it is seen.
void List::measureAll(ListItem::Measure measure)
{
    m_isMeasured = true;
    // Before the first layout the screen's width is the best guess; owners ask for the height of all rows.
    const int width = m_width > 0 ? m_width : int(Stage::current()->width());
    for (const Item& item : m_items)
        item->measure(width, measure);
    stack();
}

void List::stack()
{
    // With a start space of 10 and heights of 50 and 30, the rows lie at 10 and 60, and
    // innerHeight() is 90.
    int y = m_startSpace;
    for (const Item& item : m_items) {
        item->place(y);
        y += item->height();
        if (const auto row = item->liView())
            row->setY(item->y());
    }
}

int List::innerHeight() const
{
    return m_items.empty() ? m_startSpace : m_items.back()->y() + m_items.back()->height();
}

void List::setStartVerticalSpace(int pixels)
{
    if (m_isDisposed)
        return;
    m_startSpace = pixels;
    closeMenu();
    stack();
    moveTo(m_isMoving ? m_offset : limited(m_offset));
}

void List::updateItem(const std::shared_ptr<Object>& record)
{
    const auto item = std::ranges::find(m_items, record, &ListItem::data);
    if (record && item != m_items.end())
        updateItemByIndex((*item)->num());
}

void List::updateItemByIndex(int index)
{
    if (const Item item = getItemByNum(index))
        update({item});
}

void List::updateItems(const std::function<bool(const Object& record)>& isMeant)
{
    std::vector<Item> items;
    std::ranges::copy_if(
        m_drawn, std::back_inserter(items), [&](const Item& item) { return item->data() && isMeant(*item->data()); });
    update(items);
}

void List::update(const std::vector<Item>& items)
{
    // New heights would shift the rows during the movement, so the items wait for updateWaiting.
    if (m_isMoving) {
        m_mustUpdate.insert(m_mustUpdate.end(), items.begin(), items.end());
        return;
    }
    bool hasMoved = false;
    for (const Item& item : items) {
        const int height = item->height();
        item->measure(item->width(), ListItem::Measure::Anew);
        hasMoved |= item->height() != height;
    }
    if (!hasMoved) {
        showRows();
        return;
    }
    closeMenu();
    // The height of a row may depend on the rows beside it, so these are measured too before all
    // are stacked.
    for (const Item& item : items)
        for (const int beside : {item->num() - 1, item->num() + 1})
            if (const Item other = getItemByNum(beside))
                other->measure(other->width());
    stack();
    moveTo(limited(m_offset));
}

void List::refresh(bool measureAgain)
{
    if (m_isDisposed)
        return;
    if (m_isMoving) {
        m_mustRefresh = true;
        m_mustMeasure |= measureAgain;
        return;
    }
    closeMenu();
    if (measureAgain)
        measureAll(ListItem::Measure::Anew);
    // Does nothing if the rows were just measured; otherwise it makes up for a change of width.
    layOut();
    for (const Item& item : m_drawn)
        item->outdate();
    moveTo(limited(m_offset));
}

void List::updateWaiting()
{
    // The notes are taken out first, because update and refresh write new ones if the list is
    // moving again.
    const bool mustRefresh = std::exchange(m_mustRefresh, false);
    const bool mustMeasure = std::exchange(m_mustMeasure, false);
    const auto items = std::exchange(m_mustUpdate, {});
    if (!mustRefresh) {
        update(items);
        return;
    }
    for (const Item& item : items)
        item->measure(item->width(), ListItem::Measure::Anew);
    // The items were measured one by one without being stacked, so layOut in refresh is made to
    // run over all rows.
    m_isMeasured = m_isMeasured && items.empty();
    refresh(mustMeasure);
}

std::shared_ptr<ListItem> List::getItemByNum(int index) const
{
    return index >= 0 && index < int(m_items.size()) ? m_items[std::size_t(index)] : nullptr;
}

QString List::tappedZone(int index) const
{
    const auto item = getItemByNum(index);
    return item ? item->getLastHitZone() : QString();
}

std::size_t List::firstBelow(double y) const
{
    // A binary search, which relies on the order that stack() keeps. For rows 50 high from 0 on, y
    // = 100 gives index 2, since the row that ends exactly there counts as above. Below the last
    // row the result is the number of rows.
    const auto found
        = std::ranges::partition_point(m_items, [y](const Item& item) { return item->y() + item->height() <= y; });
    return std::size_t(found - m_items.begin());
}

int List::getFirstVisibleItemIndex() const
{
    // The box moves up as the list is scrolled, so its negated y is the top edge of the view among
    // the rows.
    const std::size_t index = firstBelow(-m_box->y());
    return index < m_items.size() ? int(index) : -1;
}

std::shared_ptr<ListItem> List::firstStaying(const Rows& rows) const
{
    const auto isEnd = [this](const Item& item) { return !item || !isOnShow(*item); };
    int index = getFirstVisibleItemIndex();
    Item item = getItemByNum(index);
    // Looks only at rows in view; if none of them is among the new rows, there is nothing to hold
    // on to.
    while (!isEnd(item) && std::ranges::find(rows, item->data()) == rows.end())
        item = getItemByNum(++index);
    return isEnd(item) ? nullptr : item;
}

List::Item List::itemAt(QPointF stagePoint) const
{
    const double y = m_box->fromStage(stagePoint).y();
    const std::size_t index = firstBelow(y);
    // In the start space the first row is found although it begins further down, hence the second
    // test.
    return index < m_items.size() && m_items[index]->y() <= y ? m_items[index] : nullptr;
}

bool List::isOnShow(const ListItem& item, double margin) const
{
    const double y = item.y() + m_box->y();
    // Touching the edge is not enough: in a view 400 high a row at 400 is out of sight, but with a
    // margin of 200 it counts until it reaches 600.
    return y < m_height + margin && y + item.height() > -margin;
}

void List::showRows()
{
    if (m_drawsLater)
        return;
    // What has just left may come back.
    const double margin = m_height / 2.0;
    std::erase_if(m_drawn, [&](const Item& item) {
        if (item->height() > 0 && isOnShow(*item, margin))
            return false;
        item->hide();
        return true;
    });
    if (m_width <= 0)
        return;
    // Rows within the margin keep their view but are invisible, and an outdated one is drawn again
    // only when it is seen.
    for (const Item& item : m_drawn) {
        const bool isSeen = isOnShow(*item);
        item->liView()->setVisible(isSeen);
        if (isSeen && item->isOutdated())
            item->draw(item->width());
    }
    // Since the rows are in order, the loop can stop at the first one out of sight and need not
    // visit the rest.
    for (std::size_t i = firstBelow(-m_box->y()); i < m_items.size() && isOnShow(*m_items[i]); ++i) {
        // Rows kept above already have a view, and adding them again would put them into m_drawn
        // twice.
        if (m_items[i]->liView() || m_items[i]->height() == 0)
            continue;
        m_drawn.push_back(m_items[i]);
        m_items[i]->show(*m_box);
    }
}
