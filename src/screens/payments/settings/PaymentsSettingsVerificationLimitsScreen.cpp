/*
 * Builds one page for each account limit that is shown, lays the pages side by side on a strip,
 * and moves the strip so that the gauge of the current page stands in the middle of the screen. A
 * swipe changes m_index, then slide() moves the dots and tweens the strip, with the swiper off
 * until the tween ends. drawView() lays the pages out again when the screen size differs from
 * m_drawnSize. With no limit to show, there are no dots and the strip stays out of the panel.
 */
#include "screens/payments/settings/PaymentsSettingsVerificationLimitsScreen.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "langs/Lang.h"
#include "platform/Tween.h"
#include "screens/dialogs/loader/DotPicker.h"
#include "screens/payments/settings/ItemVerificationLimit.h"
#include "sys/payments/PayManager.h"
#include "sys/swiper/Swiper.h"

namespace {
constexpr double slideTime = 0.5;
constexpr double slideDelay = 0.2;

bool isShown(const ItemAccountLimit& limit)
{
    return limit.type != AccountLimit::TURNOVER_NOKYC_COUNT && limit.type != AccountLimit::TURNOVER_NOKYC_EUR;
}
}

void PaymentsSettingsVerificationLimitsScreen::createView()
{
    PaymentsBaseScreen::createView();
    m_swiper = make<Swiper>("paymentScreen");
    m_swiper->S_ON_SWIPE.add(bind<&PaymentsSettingsVerificationLimitsScreen::onSwipe>(this));
    m_strip = make<Sprite>();
    const auto& account = PayManager::accountInfo();
    if (account && account->accountLimits)
        for (const ItemAccountLimit& limit : account->accountLimits->vector)
            if (isShown(limit)) {
                m_pages.push_back(make<ItemVerificationLimit>(limit));
                m_strip->addChild(m_pages.back());
            }
    // From here on m_dots is null, so code that uses it must know that there are pages or test the
    // pointer.
    if (m_pages.empty())
        return;
    m_panel->addObject(m_strip);
    m_dots = make<DotPicker>(int(m_pages.size()));
    m_dots->setPosByIndex(0);
    m_panel->addObject(m_dots);
}

QString PaymentsSettingsVerificationLimitsScreen::title() const { return Lang::verificationLimits; }

void PaymentsSettingsVerificationLimitsScreen::drawPages()
{
    const int pitch = 2 * ItemVerificationLimit::centreX(_width);
    const int room = _height - contentTop() - 6 * Config::DOUBLE_MARGIN() - int(m_dots->height());
    int x = 0;
    for (const auto& page : m_pages) {
        page->draw(_width, room);
        page->setPosition(x, Config::DOUBLE_MARGIN());
        x += pitch;
    }
    m_drawnSize = {_width, _height};
}

// Its gauge stands in the middle of the screen.
double PaymentsSettingsVerificationLimitsScreen::stripTarget() const
{
    // With a width of 400, a centre offset of 150 and page 1 at x 300, this is 200 - 150 - 300 =
    // -250, and the gauge lands at -250 + 300 + 150 = 200.
    return _width / 2 - ItemVerificationLimit::centreX(_width) - m_pages[std::size_t(m_index)]->x();
}

void PaymentsSettingsVerificationLimitsScreen::drawView()
{
    if (_isDisposing)
        return;
    if (!m_pages.empty()) {
        if (m_drawnSize != QSize(_width, _height)) {
            drawPages();
            // A running slide aims at a place worked out for the old size, so it is stopped and
            // the strip is set at once.
            Tween::stop(m_strip.get());
            m_strip->setX(stripTarget());
            startSwiper(); // the phone may have been turned while the pages slid
        }
        const int gap = Config::DOUBLE_MARGIN();
        const int left = _height - contentTop() - int(m_strip->height() + m_dots->height()) - 2 * gap;
        // The dots stand one to four gaps below the strip: with a gap of 20, 200 pixels left give
        // 80, and 5 left give 20.
        m_dots->setPosition(int((_width - m_dots->width()) / 2), m_strip->height() + std::clamp(left, gap, 4 * gap));
    }
    PaymentsBaseScreen::drawView();
    m_swiper->setBounds(_width, _height - contentTop(), m_panel->view().get(), 0, contentTop());
}

void PaymentsSettingsVerificationLimitsScreen::drawViewLang()
{
    // An empty size makes the next drawView() draw the pages again, now in the new language.
    m_drawnSize = {};
    PaymentsBaseScreen::drawViewLang();
}

void PaymentsSettingsVerificationLimitsScreen::onSwipe(const QString& direction)
{
    const int step = direction == Swiper::DIRECTION_LEFT ? 1 : direction == Swiper::DIRECTION_RIGHT ? -1 : 0;
    // On the last of three pages a left swipe gives clamp(3, 0, 2) = 2, so nothing moves; with no
    // pages the result is 0, and slide() never meets the null dots.
    const int next = std::clamp(m_index + step, 0, std::max(0, int(m_pages.size()) - 1));
    if (next == m_index)
        return;
    m_index = next;
    slide();
}

void PaymentsSettingsVerificationLimitsScreen::slide()
{
    m_swiper->deactivate();
    m_dots->setPosByIndex(m_index);
    Tween::stop(m_strip.get());
    Tween::to(m_strip,
        {
            .time = slideTime,
            .delay = slideDelay,
            .x = stripTarget(),
            .onEnd = bind<&PaymentsSettingsVerificationLimitsScreen::startSwiper>(this),
        });
}

void PaymentsSettingsVerificationLimitsScreen::startSwiper()
{
    // The slide can end after the screen was deactivated, and the swiper must then stay off.
    if (_isActivated && !_isDisposing)
        m_swiper->activate();
}

void PaymentsSettingsVerificationLimitsScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsBaseScreen::activateScreen();
    startSwiper();
}

void PaymentsSettingsVerificationLimitsScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsBaseScreen::deactivateScreen();
    m_swiper->deactivate();
}

void PaymentsSettingsVerificationLimitsScreen::dispose()
{
    if (_isDisposing)
        return;
    Tween::stop(m_strip.get());
    PaymentsBaseScreen::dispose();
    for (const auto& page : m_pages)
        page->dispose();
    m_swiper->dispose();
    if (m_dots)
        m_dots->dispose();
}
