/*
 * Draws the title row of the payments screen and swaps its sync button for a spinner while a sync
 * runs. construct() stores the buttons in a fixed order on which the rest relies: the first stands
 * at the left, the last is the sync button. draw() has to place them before drawTitle() and
 * placeSpinner() can measure from them. Whether m_spinner is set is the record of a running sync,
 * read by setSyncing(), placeSpinner() and showButtons(). A timer ends a sync that is not ended
 * otherwise.
 */
#include "screens/payments/PaymentsHeader.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double longestSync = 30; // seconds
constexpr double showTime = 0.3;
constexpr double firstDelay = 0.6;
constexpr double nextDelay = 0.1;
constexpr double syncEndDelay = 0.5;
constexpr double titleSize = 0.38;
constexpr Rgb titleShadow = 0x84251B;
int iconSize() { return Config::fingers(0.4); }
int gap() { return Config::fingers(0.35); }
int top() { return Config::APPLE_TOP_OFFSET(); }
}

int PaymentsHeader::rowHeight() { return Config::fingers(0.85); }

int PaymentsHeader::heightWith(bool tabs) { return top() + (tabs ? 2 : 1) * rowHeight(); }

void PaymentsHeader::construct()
{
    Sprite::construct();
    m_title = make<Picture>();
    addChild(m_title);
    const auto add = [this](IconId icon, const Callback<QString>& onTap) {
        const auto button = make<IconButton>(icon, iconSize(), AppTheme::WHITE);
        // Half a gap goes to each side, so the overflows of two neighbours meet in the middle and
        // do not overlap.
        const int around = gap() / 2;
        button->setOverflow(around, around, around, around);
        button->tapCallback = onTap;
        m_buttons.push_back(button);
        addChild(button);
    };
    add(IconId::ICON_LEFT, m_taps.back);
    add(IconId::IconHelpClip3, m_taps.help);
    add(IconId::MainMenuIconSettings, m_taps.settings);
    add(IconId::PaymentsRefreshIcon, m_taps.sync);
}

void PaymentsHeader::draw(int width, bool tabs)
{
    m_width = width;
    graphics().clear();
    graphics().fillRect(0, 0, width, heightWith(tabs), AppTheme::RED_MEDIUM);

    const auto place
        = [](IconButton& button, double x) { button.setPosition(x, int(top() + (rowHeight() - button.height()) / 2)); };
    place(*m_buttons.front(), Config::DOUBLE_MARGIN());
    double right = width - Config::DOUBLE_MARGIN();
    // Places sync, settings and help from the right edge leftwards. Index 0, the back button, is
    // left out; this also keeps the unsigned index from wrapping below zero.
    for (std::size_t i = m_buttons.size() - 1; i > 0; --i) {
        place(*m_buttons[i], right - m_buttons[i]->width());
        right = m_buttons[i]->x() - gap();
    }
    placeSpinner();
    drawTitle();
}

void PaymentsHeader::drawTitle()
{
    // The title gets the room between the back and help buttons. Where none is left, its width
    // stops at 1 and does not become zero or negative.
    const double left = m_buttons[0]->x() + m_buttons[0]->width() + gap();
    const bool isSwiss = PayAPIManager::isCurrentlySwiss();
    UI::replaceBitmap(*m_title,
        UI::renderTextShadowed(
            {
                .text = isSwiss ? Lang::swissPaymentsTitle : Lang::europePaymentsTitle,
                .width = std::max(1.0, m_buttons[1]->x() - Config::MARGIN() - left),
                .multiline = false,
                .align = Align::Left,
                .fontSize = titleSize * Config::FINGER_SIZE(),
                .textColor = titleShadow,
                .isTransparent = true,
                .truncate = true,
            },
            {.shadowColor = AppTheme::WHITE}));
    m_title->setPosition(left, int(top() + (rowHeight() - m_title->height()) / 2));
}

void PaymentsHeader::showButtons()
{
    double delay = firstDelay;
    // The delays are 0.6, 0.7, 0.8 and 0.9 seconds. A sync button under the spinner stays hidden
    // until setSyncing(false) shows it.
    for (const auto& button : m_buttons) {
        button->hide();
        const bool isUnderSpinner = m_spinner && button == m_buttons.back();
        if (!isUnderSpinner)
            button->show(showTime, delay);
        delay += nextDelay;
    }
}

void PaymentsHeader::placeSpinner()
{
    const auto& button = m_buttons.back();
    if (m_spinner)
        m_spinner->setPosition(button->x() + button->width() / 2, button->y() + button->height() / 2);
}

void PaymentsHeader::setSyncing(bool syncing)
{
    // Cancelled first, so each call with true starts the time limit afresh, even when the spinner
    // is already there. After a sync has ended, no old timer is left to cut the next one short.
    Delayed::cancel(bind<&PaymentsHeader::endSync>(this));
    if (syncing)
        Delayed::seconds(longestSync, bind<&PaymentsHeader::endSync>(this));
    if (syncing == (m_spinner != nullptr))
        return;
    const auto& button = m_buttons.back();
    if (syncing) {
        m_spinner = make<Preloader>(iconSize(), IconId::PaymentsRefreshIcon);
        placeSpinner();
        addChild(m_spinner);
        m_spinner->show();
        button->hide(showTime);
    } else {
        // m_spinner is emptied at once, though the spinner fades only after half a second, so a
        // sync that starts meanwhile gets one of its own. The button appears with the same delay
        // and duration.
        std::exchange(m_spinner, nullptr)->hide(true, {}, showTime, syncEndDelay);
        button->show(showTime, syncEndDelay);
    }
}

void PaymentsHeader::activate()
{
    for (const auto& button : m_buttons)
        button->activate();
}

void PaymentsHeader::deactivate()
{
    for (const auto& button : m_buttons)
        button->deactivate();
}

void PaymentsHeader::dispose()
{
    // Otherwise the timer could still call endSync() on buttons that are disposed of.
    Delayed::cancel(bind<&PaymentsHeader::endSync>(this));
    if (m_spinner)
        m_spinner->dispose();
    for (const auto& button : m_buttons)
        button->dispose();
    UI::destroy(m_title);
}
