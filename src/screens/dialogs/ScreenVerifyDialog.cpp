/*
 * Lets the user type either an amount or a code into the one input of InputAlertDialog, with two
 * tabs to switch between them. The chosen tab is kept in m_kind, which decides the label, whether
 * a currency stands beside the input, and what is reported along with the typed text. A switch
 * empties the input, since an amount means nothing as a code.
 */
#include "screens/dialogs/ScreenVerifyDialog.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/tabs/FilterTabs.h"
#include "langs/Lang.h"
#include "sys/payments/vo/PayRecord.h"

namespace {
const QString amountKind = QStringLiteral("amount");
const QString codeKind = QStringLiteral("code");

int tabsHeight() { return Config::fingers(0.85); }
}

void ScreenVerifyDialog::createView()
{
    InputAlertDialog::createView();
    m_kind = amountKind;
    m_tabs = make<FilterTabs>();
    m_tabs->add(Lang::textAmount, amountKind, true, FilterTabs::LEFT);
    m_tabs->add(Lang::textCode, codeKind, false, FilterTabs::RIGHT);
    // m_kind must change before onTab(), which takes the label and the currency from it.
    m_tabs->S_ITEM_SELECTED.add(bound(this, [this](const QString& kind) {
        m_kind = kind;
        onTab();
    }));
    m_currency = UIFactory::createTextField(-1, false, true);
    input->setParams(Lang::textAmount, Input::MODE_DIGIT_DECIMAL);
}

// Also keeps the width, which showCurrency() needs to size the input, so this has to run before
// recreateContent().
void ScreenVerifyDialog::recreateHeader(int width)
{
    m_fullWidth = width;
    m_tabs->setWidthAndHeight(width, tabsHeight());
    content->addObject(m_tabs);
}

void ScreenVerifyDialog::recreateContent(double padding)
{
    InputAlertDialog::recreateContent(padding);
    content->addObject(m_currency);
    showCurrency();
}

// Divides the line between input and currency. At a full width of 300, with a currency 40 wide and
// a margin of 10, the input gets 250 and the currency stands at 260. For a code the text is empty,
// no room is taken and the input gets all 300.
void ScreenVerifyDialog::showCurrency()
{
    const auto data = dataAs<RecordDialogData>();
    // Null when the record is no PayRecord; the currency then counts as unknown.
    const auto card = data ? std::dynamic_pointer_cast<PayRecord>(data->record) : nullptr;
    const QString currency = card ? card->text("ccy") : QString();
    // An unknown currency becomes a blank rather than an empty text, so that room is still kept
    // for an amount; only the code has an empty text.
    m_currency->setText(m_kind == codeKind ? QString() : currency.isEmpty() ? QStringLiteral(" ") : currency);
    const int room = m_currency->text().isEmpty() ? 0 : int(m_currency->width()) + Config::MARGIN();
    input->setWidth(m_fullWidth - room);
    m_currency->setPosition(
        m_fullWidth - int(m_currency->width()), input->view()->y() + int((input->height() - m_currency->height()) / 2));
}

void ScreenVerifyDialog::onTab()
{
    input->resetValue();
    input->setLabelText(m_kind == codeKind ? Lang::textCode : Lang::textAmount);
    showCurrency();
    // Comes after the reset, so that the button is updated for the emptied input.
    updateFirstButton();
    input->setFocus();
}

void ScreenVerifyDialog::fireCallbackFunctionWithValue(int value)
{
    // The member is emptied before the call, so the callback no longer hangs on this dialog while
    // it runs.
    std::exchange(callback, {})(value, input->value(), m_kind);
}

void ScreenVerifyDialog::activateScreen()
{
    InputAlertDialog::activateScreen();
    // The tabs follow the state that the base class arrived at, and stay off if it did not
    // activate.
    if (_isActivated)
        m_tabs->activate();
}

void ScreenVerifyDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    InputAlertDialog::deactivateScreen();
    m_tabs->deactivate();
}

void ScreenVerifyDialog::dispose()
{
    if (_isDisposed)
        return;
    InputAlertDialog::dispose();
    m_tabs->dispose();
}
