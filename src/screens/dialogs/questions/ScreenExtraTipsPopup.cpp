/*
 * Lets the user set an amount and a currency as extra tips for the current question. initScreen()
 * corrects the dialog data in place, and PriceDialog then works on that same object. isValid()
 * holds typed amounts to the same limits, and send() stores what the data contains.
 */
#include "screens/dialogs/questions/ScreenExtraTipsPopup.h"

#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayLimits.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "utils/Convert.h"

#include <QRegularExpression>

#include <algorithm>

namespace {
constexpr const char* usualCurrency = "EUR";

struct TipsLimits {
    double least;
    double most;
};

TipsLimits limitsOf(const ExtraTipsDialogData& tips)
{
    const QString currency = tips.currency.toUpper();
    return {PayLimits::getTipsLimitMinForCurrency(currency, tips.type),
        double(PayLimits::getTipsLimitMaxForCurrency(currency, tips.type))};
}

// The list of currencies has taken the dialog's place.
void openAgain(const std::shared_ptr<PriceDialogData>& composition)
{
    // Builds the new popup from the passed data alone, so nothing of the old popup is needed.
    if (const auto tips = std::dynamic_pointer_cast<ExtraTipsDialogData>(composition))
        DialogManager::showExtraTipsPopup({tips->amount, tips->currency, tips->type});
}
}

void ScreenExtraTipsPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    m_tips = std::dynamic_pointer_cast<ExtraTipsDialogData>(data);
    if (m_tips->currency.isEmpty())
        m_tips->currency = usualCurrency;
    // Another currency has other limits.
    if (const double amount = Convert::parseNumber(m_tips->amount); amount > 0) {
        const TipsLimits limits = limitsOf(*m_tips);
        // With limits of 1 and 100 an amount of "250" becomes "100". An amount of 0 is not raised
        // to the minimum, since it skips this block.
        m_tips->amount = Convert::numberText(std::clamp(amount, limits.least, limits.most));
    }
    // Comes last, so that the base class starts with the corrected currency and amount.
    PriceDialog::initScreen(data);
}

// 0 takes the promise back.
bool ScreenExtraTipsPopup::isValid(const QString& amount) const
{
    // Allows no leading zeros and at most two decimals after a point: "0.5", ".5" and "12." match,
    // "01", "1.234" and "1,5" do not. Being static, the pattern is built once.
    static const QRegularExpression correct(R"(^(0|[1-9]\d*)?(\.\d{0,2})?$)");
    const double number = Convert::parseNumber(amount);
    const TipsLimits limits = limitsOf(*m_tips);
    return !amount.isEmpty() && correct.match(amount).hasMatch()
        && (number == 0 || (number >= limits.least && number <= limits.most));
}

void ScreenExtraTipsPopup::send()
{
    QuestionsManager::saveTipsForCurrentQuestion(Convert::parseNumber(m_tips->amount), m_tips->currency);
}

PriceDialog::Reopen ScreenExtraTipsPopup::reopen() const { return &openAgain; }
