/*
 * Keeps a horizontal strip of tabs, lets the finger scroll it and brings the chosen tab towards
 * the middle. The tapper calls onMove(), which pulls the strip back from past an end; a tap is
 * matched to a tab by its x and goes to select(). That sets m_current, moves the box and the bar,
 * and emits S_ITEM_SELECTED. While m_isSelecting is set, onMove() keeps out of the move, until
 * onMoved() clears it.
 */
#include "gui/tabs/Tabs.h"

#include "Config.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/tapper/TapperInstance.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double selectionTime = 0.2;
constexpr int framesBack = 10;
constexpr double resistance = 0.4; // of the way past an end
constexpr int selectionHeight = 4;
}

void Tabs::construct()
{
    m_height = Config::FINGER_SIZE_DOUBLE();
    _view = make<Sprite>();
    m_box = make<Sprite>();
    m_strip = make<Sprite>();
    _view->addChild(m_strip);
    m_strip->addChild(m_box);
    m_selection = make<Sprite>();
    m_selection->graphics().fillRect(0, 0, 10, selectionHeight, m_look.selectionColour);
    m_selection->setVisible(false);
    m_box->addChild(m_selection);
    m_tapper = make<TapperInstance>(
        Stage::current(), m_box, bind<&Tabs::onMove>(this), QSize(m_width, m_height), QStringLiteral("x"));
    m_tapper->setDownCallback(bind<&Tabs::onPress>(this));
    m_tapper->setTapCallback(bind<&Tabs::onTap>(this));
}

// --- Tabs ---

void Tabs::adds(const std::vector<TabsItemVO>& tabs)
{
    // Taken before removeAll() clears m_current; the tab is then found again by id among the new
    // ones, without a signal.
    const QString chosen = currentID();
    removeAll();
    for (const TabsItemVO& tab : tabs)
        add(tab);
    if (const int index = indexOf(chosen); index >= 0) {
        m_current = m_stock[std::size_t(index)];
        updateView();
        showCurrent();
    }
}

void Tabs::showCurrent()
{
    if (!m_current)
        return;
    // It may still be on its way to where it would have stood before.
    Tween::stop(m_box.get());
    m_isSelecting = false;
    m_box->setX(limited(currentX()));
    onMove(true);
}

void Tabs::add(const TabsItemVO& tab)
{
    if (isDisposed() || indexOf(tab.id) >= 0)
        return;
    const auto item = m_look.itemMaker(tab, m_look.item);
    m_stock.push_back(item);
    // At the bottom, so that the selection bar stays in front of the tabs.
    m_box->addChildAt(item, 0);
    updateView();
}

bool Tabs::remove(const QString& id)
{
    const int index = indexOf(id);
    if (index < 0)
        return false;
    m_stock[std::size_t(index)]->removeFromParent();
    if (m_current == m_stock[std::size_t(index)])
        m_current = nullptr;
    m_stock.erase(m_stock.begin() + index);
    updateView();
    return true;
}

void Tabs::removeAll()
{
    m_current = nullptr;
    // The list is empty before the first tab leaves its parent, and the exchanged copy keeps the
    // tabs alive through the loop.
    for (const auto& item : std::exchange(m_stock, {}))
        item->removeFromParent();
}

int Tabs::indexOf(const QString& id) const
{
    const auto found = std::ranges::find(m_stock, id, &TabsItem::id);
    return found == m_stock.end() ? -1 : int(found - m_stock.begin());
}

// --- Choosing ---

void Tabs::select(const QString& id, bool animate, bool ignoreSide)
{
    const int index = indexOf(id);
    if (isDisposed() || index < 0 || (m_current && m_current->id() == id))
        return;
    // With nothing chosen yet the old index is -1, so the first choice counts as "right"; from
    // index 2 to index 0 it is "left".
    const QString side = index < indexOf(currentID()) ? QStringLiteral("left") : QStringLiteral("right");
    m_prevID = m_current ? m_current->id() : id;
    m_current = m_stock[std::size_t(index)];
    // Such a tab becomes current and is reported, but the strip and the bar are not moved here.
    if (!m_current->doSelection()) {
        S_ITEM_SELECTED.invoke(id, side);
        return;
    }
    const double time = animate ? selectionTime : 0;
    // Coasting left over from the finger would pull against the tween.
    m_tapper->stop();
    if (stripWidth() > m_width)
        moveTo(currentX(), time);
    else
        m_box->setX(restX());
    placeSelection(time);
    S_ITEM_SELECTED.invoke(id, ignoreSide ? QString() : side);
}

void Tabs::moveTo(double x, double seconds)
{
    m_isSelecting = true;
    Tween::stop(m_box.get());
    // With a width of 320, a strip of 500 and a tab of 100 at x 300, currentX() gives 110 - 300 =
    // -190, and limited() stops it at 320 - 500 = -180.
    Tween::to(m_box, {.time = seconds, .x = limited(x), .onEnd = bind<&Tabs::onMoved>(this)});
}

void Tabs::onMoved()
{
    m_isSelecting = false;
    onMove(true);
}

void Tabs::placeSelection(double seconds)
{
    Tween::stop(m_selection.get());
    m_selection->setVisible(indexSelected() >= 0);
    m_selection->setY(m_selectionPosition == 0 ? 0 : m_height - m_offsetTop - selectionHeight);
    if (m_current)
        Tween::to(m_selection, {.time = seconds, .x = m_current->x(), .width = m_current->width()});
}

void Tabs::selectFirst(bool ignoreSide)
{
    if (!m_stock.empty())
        select(m_stock.front()->id(), true, ignoreSide);
}

void Tabs::selectLast()
{
    if (!m_stock.empty())
        select(m_stock.back()->id());
}

void Tabs::selectNeighbour(int step)
{
    const int index = indexOf(currentID()) + step;
    // Without a current tab the index starts from -1 and a step of 1 would land on the first tab,
    // hence the test of m_current.
    if (m_current && index >= 0 && index < int(m_stock.size()))
        select(m_stock[std::size_t(index)]->id());
}

void Tabs::selectCurrent()
{
    if (m_current)
        select(m_current->id());
    else
        selectFirst();
}

QString Tabs::currentID() const { return m_current ? m_current->id() : QStringLiteral(""); }

int Tabs::indexSelected() const { return m_current && m_current->doSelection() ? indexOf(m_current->id()) : -1; }

void Tabs::onPress(PointerEvent& event) { m_press = event.stage; }

void Tabs::onTap(PointerEvent& event)
{
    // The press may have ended the coasting beyond an end.
    onMove(true);
    // A press that travelled further than this up or down counts as scrolling, not as a tap.
    const bool scrollsForm = std::abs(event.stage.y() - m_press.y()) > Config::FINGER_SIZE_DOT_5();
    if (busy || scrollsForm)
        return;
    const double x = m_box->fromStage(event.stage).x();
    // The right edge belongs to the next tab: with tabs at 0 to 100 and 100 to 180, x 100 picks
    // the second.
    for (const auto& item : m_stock)
        if (x >= item->x() && x < item->x() + item->width()) {
            select(item->id());
            return;
        }
}

// --- Moving ---

bool Tabs::isMoved() const { return m_tapper->wasDown(); }

double Tabs::stripWidth() const { return m_stock.empty() ? 0 : m_stock.back()->x() + m_stock.back()->width(); }

double Tabs::restX() const { return std::floor((m_width - stripWidth()) / 2); }

double Tabs::currentX() const { return (m_width - m_current->width()) / 2 - m_current->x(); }

// A long strip may lie from m_width - stripWidth() to 0. One that fits is caught first, since
// std::clamp needs a lower bound that is not above the upper one.
double Tabs::limited(double x) const
{
    return stripWidth() <= m_width ? restX() : std::clamp(double(int(x)), m_width - stripWidth(), 0.0);
}

void Tabs::onMove(bool stopped)
{
    if (m_isSelecting || isDisposed())
        return;
    const double past = m_box->x() - limited(m_box->x());
    // limited() cuts off the fraction, so -50.7 gives a difference of -0.7 that is no overshoot.
    if (std::abs(past) < 1)
        return;
    // A strip that fits goes straight back to its rest place. Past an end, a step under the finger
    // takes back 0.4 of the excess, so x 20 becomes 12; once stopped, the strip eases all the way
    // back.
    if (stripWidth() <= m_width)
        m_box->setX(restX());
    else if (stopped)
        Tween::to(m_box, {.time = framesBack, .inFrames = true, .x = limited(m_box->x())});
    else
        m_box->setX(m_box->x() - past * resistance);
}

// --- Layout ---

void Tabs::setWidthAndHeight(int width, int height)
{
    m_width = width;
    m_height = height;
    updateView();
}

void Tabs::stack()
{
    double x = 0;
    for (const auto& item : m_stock) {
        item->rebuild(m_height - m_offsetTop);
        item->setPosition(x, 0);
        x += item->width();
    }
}

void Tabs::updateView()
{
    if (isDisposed())
        return;
    // First, since limited() and placeSelection() read the tabs' new places and widths.
    stack();
    m_box->setX(limited(m_box->x()));
    placeSelection(0);
    m_tapper->setBounds({width(), m_height - m_offsetTop});
}

void Tabs::setOffsetTop(int pixels)
{
    m_offsetTop = pixels;
    m_strip->setY(pixels);
    updateView();
}

void Tabs::setSelectionPosition(int position)
{
    m_selectionPosition = position;
    updateView();
}

// --- Life ---

void Tabs::activate()
{
    if (isDisposed())
        return;
    m_isActive = true;
    m_tapper->activate();
}

void Tabs::deactivate()
{
    if (isDisposed())
        return;
    m_isActive = false;
    m_tapper->deactivate();
    onMove(true);
}

void Tabs::dispose()
{
    if (isDisposed())
        return;
    deactivate();
    // After deactivate(), whose onMove(true) may have started a tween of the box.
    Tween::stop(m_box.get());
    Tween::stop(m_selection.get());
    removeAll();
    m_tapper->dispose();
    S_ITEM_SELECTED.dispose();
    MobileClip::dispose();
}
