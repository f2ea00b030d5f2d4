/*
 * Lets the user put together an amount and a currency, and writes each change straight into the
 * shared PriceDialogData. The currencies come from the payment options: if these are not there
 * yet, PayReadiness fetches them and reports to onOptions(), while a loader stands in for a
 * currency still unknown. check() decides after changes whether the first button works, from the
 * amount, the currency and what the subclass requires. Choosing a currency replaces this dialog
 * with a picker, whose callback opens a new one on the same record.
 */
#include "screens/dialogs/PriceDialog.h"

#include "Config.h"
#include "data/Value.h"
#include "gui/button/DDFieldButton.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "screens/dialogs/loader/DotLoader.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/payments/PayManager.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/Screens.h"
#include "utils/Convert.h"

namespace {
constexpr double incompleteAlpha = 0.5;
constexpr Rgb labelColour = AppTheme::GREY_MEDIUM;

double labelSize() { return Config::FINGER_SIZE() * 0.21; }
int fieldHeight() { return Config::fingers(0.8); }
int gapAboveButtons() { return Config::MARGIN(); }

// Gives an empty list as long as the options are not loaded.
std::vector<std::shared_ptr<TextValue>> currencies()
{
    std::vector<std::shared_ptr<TextValue>> rows;
    if (const auto& options = PayManager::systemOptions())
        for (const QString& code : options->currencyList)
            rows.push_back(make<TextValue>(code));
    return rows;
}
}

void PriceDialog::createView()
{
    ScreenAlertDialog::createView();
    m_options = make<PayReadiness>(bind<&PriceDialog::onOptions>(this), PayReadiness::Wants::Options);
    m_amount = make<Input>();
    m_amount->setParams(Lang::textAmount, QString::fromLatin1(Input::MODE_DIGIT_DECIMAL));
    m_amount->setDecimals(2);
    m_amount->setRoundBG(false);
    m_amount->setRoundRectangleRadius(0);
    m_amount->setTextColor(AppTheme::GREY_DARK);
    m_amount->setLabelText(Lang::textAmount, AppTheme::GREY_MEDIUM);
    m_amount->S_CHANGED.add(bind<&PriceDialog::onAmount>(this));
    m_currency = make<DDFieldButton>(bind<&PriceDialog::onCurrencyTap>(this));
    m_loader = make<DotLoader>();
    m_amountLabel = makeLabel(Lang::textAmount);
    m_currencyLabel = makeLabel(Lang::textCurrency);
    m_spacer = make<Sprite>();
    // An invisible block that only takes up height. Together with gapAboveButtons() it keeps two
    // double margins between the details and the buttons.
    m_spacer->graphics().fillRect(0, 0, 1, 2 * Config::DOUBLE_MARGIN() - gapAboveButtons(), 0, 0);
}

std::shared_ptr<Picture> PriceDialog::makeLabel(const QString& text) const
{
    return make<Picture>(UI::renderText({
                             .text = text,
                             .width = double(Config::fingers(4)),
                             .multiline = false,
                             .fontSize = labelSize(),
                             .textColor = labelColour,
                             .isTransparent = true,
                         }),
        true);
}

void PriceDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ScreenAlertDialog::initScreen(data);
    // The data must be a PriceDialogData: it is used without a null check from here on, and what
    // is typed is written into it.
    m_price = dataAs<PriceDialogData>();
    if (!m_price->amount.isEmpty())
        m_amount->setValue(m_price->amount);
    // Shown before the options are asked for, so a currency chosen earlier is visible while they
    // load.
    m_currency->setValue(m_price->currency);
    if (PayManager::systemOptions())
        showCurrency();
    else
        m_options->begin();
}

// --- Currencies ---

void PriceDialog::onOptions(PayReadiness::State state)
{
    if (state == PayReadiness::State::Loading) {
        m_loader->startAnim();
    } else if (state == PayReadiness::State::Ready) {
        // The currency is settled before drawing, because recreateContent() chooses between loader
        // and currency field by it. The field is activated here since activateScreen() skipped it
        // without options.
        showCurrency();
        drawView();
        if (_isActivated)
            m_currency->activate();
    } else if (m_price->currency.isEmpty()) { // one that is chosen already does without
        ToastMessage::display(Lang::connectionError);
        answer(0);
    }
}

// Call only when the options exist. The first currency offered becomes the default if none is
// chosen; from an empty list value(0) gives an empty string, and the price stays incomplete.
void PriceDialog::showCurrency()
{
    const QStringList& offered = PayManager::systemOptions()->currencyList;
    if (m_price->currency.isEmpty())
        m_price->currency = offered.value(0);
    m_currency->setValue(m_price->currency);
    m_loader->stopAnim();
}

void PriceDialog::onCurrencyTap()
{
    const auto picker = pickerData<TextValue>({
        .title = Lang::selectCurrency,
        .rows = currencies(),
        .renderer = rendererOf<ListPayCurrency>,
        // This dialog has gone by then.
        .callback =
            [composition = m_price, open = reopen()](const std::shared_ptr<TextValue>& code) {
                // Without a choice the record keeps its currency, and the dialog opens again all
                // the same. The lambda holds the record and a plain function, not `this`.
                if (code)
                    composition->currency = code->text;
                open(composition);
            },
    });
    picker->additionalData = m_price; // what a call interrupts comes back
    DialogManager::showDialog(Screens::ScreenPayDialog, picker);
}

// --- What is composed ---

void PriceDialog::onAmount()
{
    m_price->amount = m_amount->value();
    check();
}

// Marks the amount as wrong only if it is above zero and still refused by isValid(). A missing
// currency or detail dims the button but leaves the amount unmarked.
bool PriceDialog::check()
{
    const bool hasPrice = isValid(m_price->amount);
    m_amount->setIncorrect(!hasPrice && Convert::parseNumber(m_price->amount) > 0); // "0." may become one
    const bool isReady = hasPrice && !m_price->currency.isEmpty() && isComplete();
    button0->setAlpha(isReady ? 1 : incompleteAlpha);
    setActive(isReady && _isActivated, button0);
    return isReady;
}

void PriceDialog::btn0Clicked()
{
    // Checked once more at the tap, so nothing incomplete is sent.
    if (check())
        reportAndClose(*this, [this] { send(); });
}

// --- Layout ---

int PriceDialog::areaWidth() const { return int(_width - 2 * padding); }

void PriceDialog::drawView()
{
    ScreenAlertDialog::drawView();
    check();
}

void PriceDialog::recreateContent(double padding)
{
    ScreenAlertDialog::recreateContent(padding);
    const int margin = Config::MARGIN();
    // Two equal columns with a margin before, between and after them. An area of 430 with margins
    // of 10 gives columns of 200, the right one starting at 220 and ending at 420.
    const int column = (areaWidth() - 3 * margin) / 2;
    const int right = 2 * margin + column;
    const double fieldY = margin + m_amountLabel->height() + margin;
    m_amountLabel->setPosition(margin, margin);
    m_currencyLabel->setPosition(right, margin);
    m_amount->setWidth(column);
    m_amount->view()->setPosition(margin, fieldY);
    content->addObject(m_amountLabel);
    content->addObject(m_currencyLabel);
    content->addObject(m_amount);
    // The loader appears only if both the currency and the options are missing; a currency chosen
    // earlier keeps its field during loading.
    if (m_price->currency.isEmpty() && !PayManager::systemOptions()) {
        m_loader->setPosition(right, fieldY + Config::DOUBLE_MARGIN());
        content->addObject(m_loader);
    } else {
        m_currency->setSize(column, fieldHeight());
        m_currency->setPosition(right, fieldY);
        content->addObject(m_currency);
    }
    // The details start below the higher of the two fields, and the spacer goes where the subclass
    // says they end.
    m_spacer->setY(recreateDetails(fieldY + std::max(m_amount->height(), fieldHeight()) + Config::DOUBLE_MARGIN()));
    content->addObject(m_spacer);
}

double PriceDialog::getMaxContentHeight() const
{
    return _height - 2 * padding - headerHeight - buttonsAreaHeight - gapAboveButtons();
}

// Keeps room for the spacer, rounds down and leaves one unit spare. A maximum of 500.6 with y at
// 300 and a spacer of 40 gives 159.
double PriceDialog::roomBelow(double y) const { return int(getMaxContentHeight() - y - m_spacer->height()) - 1; }

// Adds the same parts that getMaxContentHeight() takes away; a change to one must be made in the
// other.
void PriceDialog::updateContentHeight()
{
    contentHeight = int(2 * padding + headerHeight + buttonsAreaHeight + gapAboveButtons() + content->itemsHeight());
}

void PriceDialog::repositionButtons()
{
    // Set before the base call, so that it places the buttons with this gap.
    contentBottomPadding = gapAboveButtons();
    ScreenAlertDialog::repositionButtons();
}

// --- Life ---

void PriceDialog::activateScreen()
{
    ScreenAlertDialog::activateScreen();
    if (!_isActivated)
        return;
    m_amount->activate();
    // Without options the picker would have no rows; onOptions() activates the field when they
    // arrive.
    if (PayManager::systemOptions())
        m_currency->activate();
    check();
}

void PriceDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    ScreenAlertDialog::deactivateScreen();
    m_amount->forceFocusOut();
    m_amount->deactivate();
    m_currency->deactivate();
}

void PriceDialog::dispose()
{
    if (_isDisposed)
        return;
    ScreenAlertDialog::dispose();
    // The callback is bound to this dialog, so the request is stopped along with it.
    m_options->stop();
    m_amount->dispose();
    m_currency->dispose();
    m_loader->dispose();
    UI::destroy(m_amountLabel);
    UI::destroy(m_currencyLabel);
}
