/*
 * Sells protection from bans by the week. The page has a description, a choice of weeks, the total
 * price and the wallet; choosing other weeks redraws it. Weeks are turned into days both for the
 * price and for the request, so the two must use the same factor. If the user turns out to be
 * protected already, the popup closes and his protection is shown instead.
 */
#include "screens/dialogs/paidBan/PaidBuyProtectionUserPopup.h"

#include "Config.h"
#include "data/paidBan/config/PaidBanConfig.h"
#include "data/paidBan/serverTask/PaidBanProtectionRequestData.h"
#include "gui/button/DDFieldButton.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "type/Screens.h"
#include "utils/Amounts.h"
#include "utils/Convert.h"
#include "vo/screen/PaidBanScreenData.h"

namespace {
constexpr Rgb shieldColour = 0x76848C;
constexpr Rgb titleColour = 0x1C2935;
constexpr Rgb priceColour = 0x3C4350;
constexpr double textSize = 0.28;
constexpr int mostWeeks = 4;
constexpr int daysInWeek = 7;

int weeksWidth() { return Config::fingers(1.4); }
int weeksHeight() { return Config::fingers(0.8); }
}

PaidBuyProtectionUserPopup::PaidBuyProtectionUserPopup()
    : PaidBanPopup({Screens::PaidBuyProtectionUserPopup, PaidBan::BUY_PROTECTION, PaidBan::S_ADD_PROTECTOION_RESPONSE,
        Lang::protectionAdded})
{
}

void PaidBuyProtectionUserPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaidBanPopup::initScreen(data);
    const auto wanted = dataAs<PaidBanScreenData>();
    // getWeeks() and layOutPage() use the parts made below, which exist only if open() succeeded.
    if (!open(wanted ? wanted->user : nullptr))
        return;
    m_info = make<Sprite>();
    m_weeksTitle = UIFactory::createParagraph(textSize, titleColour, Align::Left);
    m_price = UIFactory::createParagraph(textSize, priceColour, Align::Left);
    addText(m_info);
    addText(m_weeksTitle);
    addText(m_price);
    m_weeks = make<DDFieldButton>(bind<&PaidBuyProtectionUserPopup::onWeeksTap>(this), QStringLiteral("1"));
    add(m_weeks);
}

int PaidBuyProtectionUserPopup::getWeeks() const { return m_weeks->value().toInt(); }

// Shown in cents.
PurchasePopup::Price PaidBuyProtectionUserPopup::price() const
{
    const auto& prices = PaidBan::getConfig();
    if (!prices)
        return {};
    // The configured price is for one day. At 0.333 a day, 2 weeks make 14 days and 4.662, which
    // the next line rounds to 466 cents, or 4.66.
    const double exact = Amounts::times(prices->protect.value, getWeeks() * daysInWeek);
    return {Convert::roundHalfUp(Amounts::times(exact, 100)) / 100, prices->protect.currency};
}

int PaidBuyProtectionUserPopup::layOutPage(int width)
{
    const int column = width - 2 * margin();
    const auto icon = makeIcon(IconId::ProtectionIcon, Config::fingers(0.8), Config::fingers(1.5), shieldColour);
    // drawInfo() returns the height of the grey area, and the rest of the page is placed below it.
    int y = drawInfo(*m_info, width, icon, {{Lang::protectionDescription, 0.25}}) + Config::DOUBLE_MARGIN();
    m_weeks->setSize(weeksWidth(), weeksHeight());
    m_weeks->setPosition(width - margin() - weeksWidth(), y);
    m_weeksTitle->setText(Lang::textWeeks);
    m_weeksTitle->setWidth(column - weeksWidth());
    // Centred beside the button: with a button 80 high and a title 30 high it starts 25 below y.
    m_weeksTitle->setPosition(margin(), y + int((weeksHeight() - m_weeksTitle->height()) / 2));
    // The row takes a whole finger while the button is 0.8 of one, which leaves a small gap above
    // the price.
    y += Config::FINGER_SIZE();
    const Price cost = price();
    // Until the prices are known only the label stands here, rather than a price of 0.
    m_price->setText(Lang::totalPrice.text() + QStringLiteral(": ")
        + (PaidBan::getConfig() ? priceText(cost.amount, cost.currency) : QString()));
    m_price->setWidth(column);
    m_price->setPosition(margin(), y);
    return placeWallet(int(y + m_price->height()) + Config::MARGIN());
}

void PaidBuyProtectionUserPopup::onWeeksTap()
{
    pickCount(Lang::protectionDuration, mostWeeks, Lang::textWeek, Lang::textWeeks,
        answerTo<&PaidBuyProtectionUserPopup::onWeeks>(this));
}

void PaidBuyProtectionUserPopup::onWeeks(int weeks)
{
    // The answer can come after disposal has begun.
    if (_isDisposing)
        return;
    m_weeks->setValue(QString::number(weeks));
    drawView();
}

void PaidBuyProtectionUserPopup::onNext()
{
    // No request id is passed along with this request, so the user's uid serves as one:
    // onPurchaseEnd() accepts only an end that carries it.
    awaitPurchase(user()->uid());
    // Sent in days: 3 weeks go out as 21.
    PaidBan::processAddProtection({Auth::uid(), getWeeks() * daysInWeek}, payingWallet());
}

// Turns false once the user has protection; onBanUpdated() then closes the popup or ends the
// unpaid purchase.
bool PaidBuyProtectionUserPopup::isWanted() const { return !user()->paidPanProtection(); }

void PaidBuyProtectionUserPopup::closeUnwanted()
{
    // A copy, not a reference: user() refers to what m_user holds, and dispose() releases that,
    // while the user is still needed after close().
    const auto owner = user();
    close();
    PaidBan::showProtection(owner);
}
