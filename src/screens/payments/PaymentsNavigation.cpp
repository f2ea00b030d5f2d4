/*
 * Ties the tab strip, the swiper and the screen manager together, so that a tap or a swipe changes
 * the payments tab. Both go through the strip, whose S_ITEM_SELECTED leads to onSelected, which
 * records the tab in PayManager::currentScreen and shows its screen. The strip's busy flag is
 * raised while screens slide and holds back further choices until onShown lowers it. construct
 * must have run before the other calls, and setSize fixes the area in which swipes count.
 */
#include "screens/payments/PaymentsNavigation.h"

#include "Config.h"
#include "gui/tabs/TabsPay.h"
#include "langs/Lang.h"
#include "platform/Sprite.h"
#include "screens/base/ScreenManager.h"
#include "screens/payments/PaymentsHeader.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/PaymentsTab.h"
#include "sys/payments/PayManager.h"
#include "sys/swiper/Swiper.h"
#include "sys/theme/AppTheme.h"
#include "vo/screen/PaymentsScreenData.h"

#include <algorithm>

namespace {
constexpr int selectionBelow = 1;

// The order here is the order of the tabs in the strip, and the first entry is also what
// entryNamed falls back on for an unknown id.
const PaymentsNavigation::Entry entries[] = {
    {PaymentsScreen::TAB_HOME, Lang::TEXT_HOME, PayManager::SCREEN_HOME},
    {PaymentsScreen::TAB_SENDMONEY, Lang::TEXT_SEND_MONEY, PayManager::SCREEN_SEND_MONEY},
    {PaymentsScreen::TAB_DEPOSIT, Lang::TEXT_DEPOSIT, PayManager::SCREEN_DEPOSITE},
    {PaymentsScreen::TAB_WITHDRAWAL, Lang::TEXT_WITHDRAWAL, PayManager::SCREEN_WITHDRAWAL},
    {PaymentsScreen::TAB_INTERNALTRANSFER, Lang::TEXT_INTERNAL_TRANSFER, PayManager::SCREEN_INTERNAL_TRANSFER},
    {PaymentsScreen::TAB_HISTORY, Lang::TEXT_HISTORY, PayManager::SCREEN_HISTORY},
    {PaymentsScreen::TAB_CARDS, Lang::TEXT_CARDS, PayManager::SCREEN_CARDS},
};

const PaymentsNavigation::Entry& entryNamed(const QString& id)
{
    const auto* found
        = std::ranges::find_if(entries, [&id](const auto& entry) { return id == QLatin1String(entry.id); });
    return found == std::end(entries) ? entries[0] : *found;
}

// Deposits and withdrawals begin with tabs of their own, which are dragged, too.
int ownTabsHeight()
{
    const bool hasTabs = PayManager::currentScreen == PayManager::SCREEN_DEPOSITE
        || PayManager::currentScreen == PayManager::SCREEN_WITHDRAWAL;
    return hasTabs ? 2 * Config::DOUBLE_MARGIN() + Config::fingers(2.85) : 0;
}
}

const PaymentsNavigation::Entry* PaymentsNavigation::entryOf(const ScreenClass* screen)
{
    // The result points into the static table, so callers may keep it and must not free it.
    const auto* found = std::ranges::find(entries, screen, &Entry::screen);
    return found == std::end(entries) ? nullptr : found;
}

PaymentsNavigation::PaymentsNavigation(std::shared_ptr<Sprite> below, std::shared_ptr<Sprite> above)
    : m_below(std::move(below))
    , m_above(std::move(above))
{
}

void PaymentsNavigation::construct()
{
    m_screens = make<ScreenManager>(Lang::morvanePayments);
    m_screens->ingnoreBackSignal();
    m_screens->S_COMPLETE_SHOW.add(bind<&PaymentsNavigation::onShown>(this));
    m_below->addChild(m_screens->view());

    m_strip = make<TabsPay>(TabsLook {
        .item = {.backgroundColour = AppTheme::RED_MEDIUM, .textColour = AppTheme::WHITE},
        .selectionColour = PaymentsScreen::bgColor,
        .arrowColour = AppTheme::WHITE,
        .arrowGround = AppTheme::RED_DARK,
    });
    m_strip->setSelectionPosition(selectionBelow);
    m_strip->S_ITEM_SELECTED.add(bind<&PaymentsNavigation::onSelected>(this));
    m_above->addChild(m_strip->view());

    m_swiper = make<Swiper>("paymentScreen");
    m_swiper->S_ON_SWIPE.add(bind<&PaymentsNavigation::onSwipe>(this));
}

void PaymentsNavigation::open(const std::shared_ptr<PaymentsScreenData>& entryData)
{
    // Data and tabs have to be in place before select, which sets off onSelected: that reads
    // m_entryData, and the strip needs its items to find the id.
    m_entryData = entryData;
    drawViewLang();
    const Entry* entry = entryOf(PayManager::currentScreen);
    m_strip->select(entry ? entry->id : PaymentsScreen::TAB_HOME, false);
}

// --- Choosing ---

void PaymentsNavigation::select(const char* id, bool animate)
{
    if (!isBusy())
        m_strip->select(id, animate);
}

void PaymentsNavigation::onSelected(const QString& id, const QString& side)
{
    const Entry& entry = entryNamed(id);
    PayManager::currentScreen = entry.screen;
    const auto data = make<PaymentsScreenData>();
    // Choosing any other tab drops the entry data for good, so a later return to send-money starts
    // with an empty form.
    if (entry.screen != PayManager::SCREEN_SEND_MONEY)
        m_entryData = nullptr;
    if (m_entryData) {
        // Copied into a fresh object, so the tab does not get hold of the entry data itself.
        data->autofillData = m_entryData->autofillData;
        data->destinationUserData = m_entryData->destinationUserData;
        data->destinationPhone = m_entryData->destinationPhone;
    }
    m_screens->show(
        entry.screen, data, side == "left" ? ScreenManager::DIRECTION_LEFT_RIGHT : ScreenManager::DIRECTION_RIGHT_LEFT);
    // Taken from the manager after show. From here on select and onSwipe do nothing until the
    // slide is complete.
    m_strip->busy = m_screens->busy();
    updateSwipeZone();
}

void PaymentsNavigation::show(const char* id, const std::shared_ptr<PaymentsScreenData>& data)
{
    // The listener is taken off for the moment, as onSelected would otherwise open the tab with
    // data of its own before the given data is shown.
    m_strip->S_ITEM_SELECTED.remove(bind<&PaymentsNavigation::onSelected>(this));
    m_strip->select(id, false);
    m_strip->S_ITEM_SELECTED.add(bind<&PaymentsNavigation::onSelected>(this));
    // Set before updateSwipeZone, which reads it through ownTabsHeight.
    PayManager::currentScreen = entryNamed(id).screen;
    m_screens->show(PayManager::currentScreen, data, ScreenManager::DIRECTION_LEFT_RIGHT, 0);
    updateSwipeZone();
}

void PaymentsNavigation::onShown() { m_strip->busy = false; }

bool PaymentsNavigation::isBusy() const { return m_strip->busy; }

void PaymentsNavigation::onSwipe(const QString& direction)
{
    const auto tab = current();
    // With no current tab the swipe is allowed. Otherwise the tab itself can refuse it.
    if (isBusy() || m_strip->isMoved() || (tab && !tab->swipeAllowed()))
        return;
    // The content follows the finger: a swipe to the right brings in the previous tab, one to the
    // left the next.
    if (direction == Swiper::DIRECTION_RIGHT)
        m_strip->selectPrev();
    else if (direction == Swiper::DIRECTION_LEFT)
        m_strip->selectNext();
}

std::shared_ptr<PaymentsTab> PaymentsNavigation::current() const
{
    return std::dynamic_pointer_cast<PaymentsTab>(m_screens->currentScreen());
}

const ScreenClass* PaymentsNavigation::currentClass() const { return m_screens->currentScreenClass(); }

// --- Looks ---

void PaymentsNavigation::setSize(int width, int height, int top)
{
    m_width = width;
    m_height = height;
    m_top = top;
    // Puts the strip in the last row of the header at its full height.
    m_strip->view()->setY(PaymentsHeader::heightWith(true) - PaymentsHeader::rowHeight());
    m_strip->setWidthAndHeight(width, PaymentsHeader::rowHeight());
    m_screens->view()->setY(top);
    m_screens->setSize(width, height - top);
    updateSwipeZone();
}

void PaymentsNavigation::updateSwipeZone()
{
    // Swipes count only below the tabs that a screen has of its own. With a height of 800, a top
    // of 120 and own tabs of 180, the zone begins at 300 and is 500 high. If nothing is left, the
    // height is 0 and not negative.
    const int top = m_top + ownTabsHeight();
    m_swiper->setBounds(m_width, std::max(0, m_height - top), m_below.get(), 0, top);
}

void PaymentsNavigation::drawViewLang()
{
    std::vector<TabsItemVO> tabs;
    for (const Entry& entry : entries)
        tabs.push_back({.name = entry.label.text().toUpper(), .id = QString::fromLatin1(entry.id)});
    m_strip->adds(tabs);
    m_screens->refreshEachScreen();
}

// --- Life ---

void PaymentsNavigation::activate()
{
    m_swiper->activate();
    m_strip->activate();
    m_screens->activate();
    // A busy flag left over from before would block select and onSwipe, so it is lowered when no
    // screen is sliding.
    if (!m_screens->busy())
        m_strip->busy = false;
}

void PaymentsNavigation::deactivate()
{
    m_swiper->deactivate();
    m_strip->deactivate();
    m_screens->deactivate();
}

void PaymentsNavigation::dispose()
{
    // Sets the flag and tests its old value in one step, so a second call does nothing.
    if (std::exchange(m_isDisposed, true))
        return;
    m_below->removeChildren();
    m_above->removeChildren();
    m_swiper->dispose();
    m_strip->dispose();
    m_screens->dispose();
}
