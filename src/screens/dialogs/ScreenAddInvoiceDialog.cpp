/*
 * Fills the price composer in for invoices by adding a message field below the price. The amount,
 * currency and message all end up in one InvoiceDialogData, which send() passes to its own onSend
 * callback. The same record goes through the currency picker and back to openAgain(), so nothing
 * entered is lost.
 */
#include "screens/dialogs/ScreenAddInvoiceDialog.h"

#include "Config.h"
#include "gui/components/PayMessageField.h"
#include "gui/components/ScrollPanel.h"
#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "utils/Convert.h"

namespace {
constexpr int decimals = 2;

void openAgain(const std::shared_ptr<PriceDialogData>& composition)
{
    // The base knows the record only as PriceDialogData; the cast gives back its full type.
    DialogManager::showAddInvoice({}, std::dynamic_pointer_cast<InvoiceDialogData>(composition));
}
}

void ScreenAddInvoiceDialog::createView()
{
    PriceDialog::createView();
    m_message = make<PayMessageField>(bind<&ScreenAddInvoiceDialog::onMessage>(this));
    m_message->setEmptyLabelText(Lang::addYourDescription);
}

void ScreenAddInvoiceDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    // The base keeps the same object as its price, so both pointers see each change.
    m_invoice = std::dynamic_pointer_cast<InvoiceDialogData>(data);
    PriceDialog::initScreen(data);
    m_message->setTextValue(m_invoice->message);
}

double ScreenAddInvoiceDialog::recreateDetails(double y)
{
    m_message->setViewWidth(areaWidth() - Config::DOUBLE_MARGIN());
    m_message->setPosition(Config::MARGIN(), y);
    content->addObject(m_message);
    return y + m_message->height();
}

// The placeholder reads as "", which the shared conversion takes for 0. "1.234,50" is no 1.2345.
bool ScreenAddInvoiceDialog::isValid(const QString& amount) const
{
    // Counts what follows the first point: "12.50" has two characters and passes, "12.505" has
    // three and fails.
    return Convert::parseNumber(amount) > 0 && amount.section('.', 1).size() <= decimals;
}

void ScreenAddInvoiceDialog::send() { m_invoice->onSend(*m_invoice); }

PriceDialog::Reopen ScreenAddInvoiceDialog::reopen() const { return &openAgain; }

void ScreenAddInvoiceDialog::onMessage()
{
    // Stored at each change, so the text is already in the record when the currency picker opens.
    m_invoice->message = m_message->textValue();
    drawView(); // the box may be higher now
}

// --- Life ---

void ScreenAddInvoiceDialog::activateScreen()
{
    PriceDialog::activateScreen();
    if (_isActivated)
        m_message->activate();
}

void ScreenAddInvoiceDialog::deactivateScreen()
{
    PriceDialog::deactivateScreen();
    m_message->deactivate();
}

void ScreenAddInvoiceDialog::dispose()
{
    if (_isDisposed)
        return;
    PriceDialog::dispose();
    m_message->dispose();
}
