/*
 * Offers to buy a user out of his ban and shows the reason, the payer, the time left and the
 * price. initScreen() keeps the user's ban in m_ban; if its full data is still to come, it asks
 * for it and starts a bar that grows and shrinks in turn until onBanUpdated() stops it.
 * layOutPage() writes the texts anew at each layout, with the price worked out from the time left.
 * onNext() hands the ban and the chosen wallet to PaidBan.
 */
#include "screens/dialogs/paidBan/PaidUnbanUserPopup.h"

#include "Config.h"
#include "data/paidBan/PaidBanReasons.h"
#include "data/paidBan/config/PaidBanConfig.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/Screens.h"
#include "utils/Amounts.h"
#include "utils/Convert.h"
#include "utils/DateUtils.h"
#include "utils/isolated.h"
#include "vo/screen/PaidBanScreenData.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
constexpr Rgb lineColour = 0x3C4350;
constexpr Rgb barColour = 0xA8A8A8;
constexpr double lineSize = 0.28;
constexpr double growTime = 0.8;
constexpr double shrinkTime = 0.3;
constexpr double barPause = 0.5;
// In milliseconds, 86400000, which still fits an int while it is multiplied.
constexpr qint64 day = 24 * 3600 * 1000;

int barHeight() { return Config::fingers(0.05); }
}

PaidUnbanUserPopup::PaidUnbanUserPopup()
    : PaidBanPopup({Screens::PaidUnbanUserPopup, PaidBan::BUY_UNBAN, PaidBan::S_BAN_REMOVE_RESPONSE, Lang::banRemoved})
{
}

void PaidUnbanUserPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaidBanPopup::initScreen(data);
    const auto wanted = dataAs<PaidBanScreenData>();
    m_ban = wanted && wanted->user ? wanted->user->banRavloVO() : nullptr;
    // Without a user or a ban open() gets null. The nodes below are made only after it has agreed.
    if (!open(m_ban ? wanted->user : nullptr))
        return;
    m_info = make<Sprite>();
    m_bar = make<Sprite>();
    m_expiry = UIFactory::createParagraph(lineSize, lineColour, Align::Left);
    m_price = UIFactory::createParagraph(lineSize, lineColour, Align::Left);
    addText(m_info);
    addText(m_bar);
    addText(m_expiry);
    addText(m_price);
    // With the full record at hand there is nothing to wait for, so neither bar nor request is
    // needed.
    if (m_ban->fullData)
        return;
    growBar();
    PaidBan::getBanFullData(m_ban->id);
}

void PaidUnbanUserPopup::dispose()
{
    if (_isDisposing)
        return;
    // The bar is null if initScreen() returned before making it.
    if (m_bar)
        Tween::stop(m_bar.get());
    PaidBanPopup::dispose();
}

void PaidUnbanUserPopup::onBanUpdated(const QString& uid)
{
    PaidBanPopup::onBanUpdated(uid);
    // An update about somebody else must not stop the bar. The check follows the base call, so a
    // disposal that began there is noticed too.
    if (_isDisposing || uid != user()->uid())
        return;
    Tween::stop(m_bar.get());
    m_bar->graphics().clear();
    drawView();
}

// Another ban has another price than the one on show.
bool PaidUnbanUserPopup::isWanted() const
{
    const auto& ban = user()->banRavloVO();
    return ban && ban->id == m_ban->id;
}

// --- What it costs ---

qint64 PaidUnbanUserPopup::timeLeft() const
{
    // `canceled` is in seconds. A ban that is already over gives 0 and not a negative time.
    return std::max<qint64>(0, Convert::toInt64(m_ban->canceled * 1000) - Clock::unixMilliseconds());
}

// A day that has begun counts, but no clock that is late makes more of them than the ban has.
PurchasePopup::Price PaidUnbanUserPopup::price() const
{
    const auto& prices = PaidBan::getConfig();
    // Until the configuration is there an empty price is given; layOutPage() then leaves the
    // amount out.
    if (!prices)
        return {};
    // Rounds up to whole days: 25 hours are 90000000 ms, and (90000000 + 86399999) / 86400000
    // gives 2. Exactly 24 hours give 1, and no time left gives 0.
    const int begun = int((timeLeft() + day - 1) / day);
    // If the clock is behind and a ban of 1 day seems to have 2 left, 1 is charged. A `days` of 0
    // or less sets no cap.
    const int daysLeft = m_ban->days > 0 ? std::min(begun, m_ban->days) : begun;
    return {Amounts::times(prices->remove.value, daysLeft), prices->remove.currency};
}

// --- Layout ---

int PaidUnbanUserPopup::drawBan(int width)
{
    const QString reason = PaidBanReasons::getReason(m_ban->reason);
    // The empty name is tested before incognito, so a ban without a payer's name gets no "banned
    // by" text even if it is marked incognito.
    const QString payer = m_ban->payerName().isEmpty() ? QString()
        : m_ban->incognito                             ? Lang::textIncognito.text()
                                                       : m_ban->payerName();
    const int side = Config::fingers(0.8);
    return drawInfo(*m_info, width, makeIcon(IconId::PaidBanCircleIcon, side, side),
        {{reason.isEmpty() ? QString() : '"' + reason + '"', 0.3},
            {payer.isEmpty() ? QString() : Lang::banBy.text() + ' ' + isolated(payer), 0.24}});
}

int PaidUnbanUserPopup::layOutPage(int width)
{
    const int column = width - 2 * margin();
    const int infoHeight = drawBan(width);
    // Puts the bar's lower edge on that of the info area, so drawBan() has to give the height
    // first.
    m_bar->setY(infoHeight - barHeight());

    m_expiry->setText(Lang::banEndsIn.text() + ' ' + DateUtils::getComfortTimeRepresentation(double(timeLeft())));
    m_expiry->setWidth(column);
    m_expiry->setPosition(margin(), infoHeight + Config::DOUBLE_MARGIN());
    const Price cost = price();
    m_price->setText(Lang::banRemovalPrice.text() + QStringLiteral(": ")
        + (PaidBan::getConfig() ? priceText(cost.amount, cost.currency) : QString()));
    m_price->setWidth(column);
    // The price starts at least half a finger below the top of the expiry line, and lower if that
    // text wraps to more.
    m_price->setPosition(margin(), m_expiry->y() + std::max(m_expiry->height(), 1.0 * Config::fingers(0.5)));
    return placeWallet(int(m_price->y() + m_price->height()) + Config::MARGIN());
}

void PaidUnbanUserPopup::growBar()
{
    // growBar() and shrinkBar() start each other when they end, so the bar runs until
    // Tween::stop(). One round takes 0.5 + 0.8 + 0.5 + 0.3 = 2.1 seconds.
    Tween::number(m_bar.get(), 0, 1,
        {.time = growTime, .delay = barPause, .onEnd = bind<&PaidUnbanUserPopup::shrinkBar>(this)},
        bind<&PaidUnbanUserPopup::onBarGrows>(this));
}

void PaidUnbanUserPopup::shrinkBar()
{
    Tween::number(m_bar.get(), 0, 1,
        {.time = shrinkTime, .delay = barPause, .onEnd = bind<&PaidUnbanUserPopup::growBar>(this)},
        bind<&PaidUnbanUserPopup::onBarShrinks>(this));
}

void PaidUnbanUserPopup::onBarGrows(double part)
{
    m_bar->graphics().clear();
    m_bar->graphics().fillRect(0, 0, part * _width, barHeight(), barColour);
}

void PaidUnbanUserPopup::onBarShrinks(double part)
{
    m_bar->graphics().clear();
    // The bar empties from the left: at part 0.25 and a width of 400 it starts at 100 and is 300
    // wide.
    m_bar->graphics().fillRect(part * _width, 0, (1 - part) * _width, barHeight(), barColour);
}

void PaidUnbanUserPopup::onNext()
{
    // Without a uid there is nobody to wait for, so the popup reports the failure and closes
    // before any purchase starts.
    if (m_ban->user_uid.isEmpty()) {
        ToastMessage::display(Lang::somethingWentWrong);
        close();
        return;
    }
    // The waiting begins before the request is made, so that even a quick answer finds the popup
    // waiting.
    awaitPurchase(m_ban->user_uid);
    PaidBan::processUnban(m_ban, payingWallet());
}
