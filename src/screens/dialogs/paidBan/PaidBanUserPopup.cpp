/*
 * Sells a ban in two steps: the first page takes the number of days and the incognito choice and
 * shows the total, the second takes a reason, and going on from there sends the request. A change
 * on the first page redraws the popup so that the total follows. A tap on a reason marks the rows
 * afresh and updates the input. The prices may still be missing when the popup opens, so whatever
 * needs them checks first.
 */
#include "screens/dialogs/paidBan/PaidBanUserPopup.h"

#include "Config.h"
#include "data/SelectorItemData.h"
#include "data/paidBan/PaidBanReasons.h"
#include "data/paidBan/config/PaidBanConfig.h"
#include "data/paidBan/serverTask/PaidBanRequestData.h"
#include "gui/button/DDFieldButton.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListSimpleText.h"
#include "langs/Lang.h"
#include "type/Screens.h"
#include "utils/Amounts.h"
#include "vo/screen/PaidBanScreenData.h"

namespace {
constexpr Rgb textColour = 0x1C2935;
constexpr double textSize = 0.3;
constexpr int longestBan = 7;

int rowHeight() { return Config::fingers(0.8); }
int daysWidth() { return Config::fingers(1.4); }
int totalWidth() { return Config::fingers(3); }

// Uses the prices unchecked, so a caller must first see that PaidBan::getConfig() has them. An
// incognito ban has its own price per day.
const PaidBanCost& costOfDay(bool incognito)
{
    const PaidBanConfig& prices = *PaidBan::getConfig();
    return incognito ? prices.setAsAnon : prices.setCost;
}
}

PaidBanUserPopup::PaidBanUserPopup()
    : PaidBanPopup({Screens::PaidBanUserPopup, PaidBan::BUY_BAN, PaidBan::S_BAN_SET_RESPONSE, Lang::userJailed})
{
}

void PaidBanUserPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaidBanPopup::initScreen(data);
    const auto wanted = dataAs<PaidBanScreenData>();
    // The parts below are made only when the popup stays open.
    if (!open(wanted ? wanted->user : nullptr))
        return;
    m_title = UIFactory::createParagraph(textSize, textColour, Align::Left);
    m_daysTitle = UIFactory::createParagraph(textSize, textColour, Align::Left);
    m_totalTitle = UIFactory::createParagraph(textSize, textColour, Align::Left);
    m_total = UIFactory::createParagraph(textSize, textColour, Align::Right);
    for (const auto& text : {m_title, m_daysTitle, m_totalTitle, m_total})
        addText(text);
    m_days = make<DDFieldButton>(bind<&PaidBanUserPopup::onDaysTap>(this), QStringLiteral("1"));
    add(m_days);
    m_incognito = make<OptionSwitcher>();
    m_incognito->create({.height = rowHeight(), .label = Lang::keepMeIncognito});
    m_incognito->onSwitchCallback = bind<&PaidBanUserPopup::onIncognito>(this);
    add(m_incognito);
    m_reasons = make<List>("PaidBanUserPopupList");
    m_reasons->setBackground(true);
    m_reasons->setMask();
    m_reasons->S_ITEM_TAP.add(bind<&PaidBanUserPopup::onReasonTap>(this));
    add(m_reasons, Page::Second);
}

// --- First page ---

int PaidBanUserPopup::getDays() const { return m_days->value().toInt(); }

// The commission is asked for in euros, whatever the price is in.
PurchasePopup::Price PaidBanUserPopup::price() const
{
    if (!PaidBan::getConfig())
        return {};
    // The configured price is for one day: 2 a day for 3 days makes 6.
    return {Amounts::times(costOfDay(m_isIncognito).value, getDays()), QStringLiteral("EUR")};
}

QString PaidBanUserPopup::total() const
{
    // Only the amount is taken from price(). The sign comes from the configured currency, since
    // price() names euros in any case.
    return PaidBan::getConfig() ? priceText(price().amount, costOfDay(m_isIncognito).currency) : QString();
}

int PaidBanUserPopup::layOutPage(int width)
{
    const int column = width - 2 * margin();
    // Centres a text on a line. The height is read after the text and width are set, because
    // wrapping can change it: a middle of 100 and a height of 30 give a top of 85.
    const auto placeText = [](TextField& field, const QString& text, double x, double middle, double width) {
        field.setText(text);
        field.setWidth(width);
        field.setPosition(x, int(middle - field.height() / 2));
    };
    m_title->setText(Lang::putInJail);
    m_title->setWidth(column);
    m_title->setPosition(margin(), 0);

    int y = int(m_title->height() / 2) + Config::fingers(0.4);
    m_days->setSize(daysWidth(), rowHeight());
    m_days->setPosition(width - margin() - daysWidth(), y);
    placeText(*m_daysTitle, Lang::days, margin(), y + rowHeight() / 2.0, column - daysWidth());
    y += rowHeight();
    m_incognito->setSize(column, rowHeight());
    m_incognito->setPosition(margin(), y);
    y += rowHeight();
    const double middle = y + rowHeight() / 2.0;
    placeText(*m_total, total(), width - margin() - totalWidth(), middle, totalWidth());
    // The title gets what the total really leaves free, not just what lies beside its field. With
    // a column of 400, a field of 150, a text of 60 and a double margin of 20 it gets 320 instead
    // of 250. A long total takes at most the field's width.
    const double titleWidth = column - std::min<double>(totalWidth(), m_total->textWidth() + Config::DOUBLE_MARGIN());
    placeText(*m_totalTitle, Lang::totalPrice.text().toUpper() + ':', margin(), middle, titleWidth);
    return placeWallet(y + rowHeight());
}

void PaidBanUserPopup::onDaysTap()
{
    pickCount(Lang::banDuration, longestBan, Lang::textDay, Lang::days, answerTo<&PaidBanUserPopup::onDays>(this));
}

void PaidBanUserPopup::onDays(int days)
{
    // The choice may arrive when the popup is already being disposed of.
    if (_isDisposing)
        return;
    m_days->setValue(QString::number(days));
    drawView();
}

void PaidBanUserPopup::onIncognito(bool incognito)
{
    m_isIncognito = incognito;
    drawView();
}

// --- Second page ---

void PaidBanUserPopup::showReasons()
{
    std::vector<std::shared_ptr<SelectorItemData>> rows;
    for (const auto& reason : PaidBanReasons::getReasons()) {
        rows.push_back(make<SelectorItemData>(reason->label, reason->id));
        // Keeps an earlier choice marked when the user comes back to this page.
        rows.back()->selected = reason->id == m_reason;
    }
    m_reasons->setData(rows, rendererOf<ListSimpleText>);
    showPage(Page::Second);
}

void PaidBanUserPopup::layOutSecondPage(QSize size)
{
    m_reasons->view()->setX(margin());
    m_reasons->setWidthAndHeight(size.width() - 2 * margin(), size.height());
}

void PaidBanUserPopup::onReasonTap(const std::shared_ptr<Object>& row)
{
    const auto tapped = std::dynamic_pointer_cast<SelectorItemData>(row);
    if (!tapped)
        return;
    const int reason = tapped->data.toInt();
    // A second tap on the chosen reason takes it back: with 3 chosen, tapping 3 gives 0 and
    // tapping 5 gives 5.
    m_reason = reason == m_reason ? 0 : reason;
    // Goes through all rows, so the mark of the former choice is cleared as the new one is set.
    for (const auto& each : m_reasons->data())
        if (const auto choice = std::dynamic_pointer_cast<SelectorItemData>(each))
            choice->selected = choice->data.toInt() == m_reason;
    m_reasons->refresh();
    // canProceed() depends on the reason just changed.
    updateInput();
}

// A wallet is needed on both pages, a reason only on the second.
bool PaidBanUserPopup::canProceed() const { return wallet() && (page() == Page::First || m_reason != 0); }

void PaidBanUserPopup::onNext()
{
    if (page() == Page::First)
        return showReasons();
    // The same id has to go to awaitPurchase() and to the request, or onPurchaseEnd() would pass
    // over the answer.
    const QString requestId = QString::number(objectId());
    awaitPurchase(requestId);
    PaidBan::processBan({user()->uid(), getDays(), m_reason, m_isIncognito}, requestId, payingWallet());
}
