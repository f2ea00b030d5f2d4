#include "screens/dialogs/ScreenAddInvoiceDialog.h"

#include "Config.h"
#include "gui/components/PayMessagePreviewBox.h"
#include "gui/components/ScrollPanel.h"
#include "gui/input/TextComposer.h"
#include "langs/Lang.h"
#include "platform/Stage.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/pointerManager/PointerManager.h"
#include "utils/Convert.h"

namespace {
constexpr int maxMessage = 256;

void openAgain(const std::shared_ptr<PriceDialogData>& composition)
{
    DialogManager::showAddInvoice({}, std::dynamic_pointer_cast<InvoiceDialogData>(composition));
}
}

void ScreenAddInvoiceDialog::createView()
{
    PriceDialog::createView();
    m_message = make<PayMessagePreviewBox>();
    m_message->setEmptyLabelText(Lang::addYourDescription);
}

void ScreenAddInvoiceDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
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

// The placeholder reads as "", which the shared conversion takes for 0.
bool ScreenAddInvoiceDialog::isValid(const QString& amount) const { return Convert::parseNumber(amount) > 0; }

void ScreenAddInvoiceDialog::send() { m_invoice->onSend(*m_invoice); }

PriceDialog::Reopen ScreenAddInvoiceDialog::reopen() const { return &openAgain; }

// --- The message ---

void ScreenAddInvoiceDialog::onMessageTap()
{
    deactivateScreen();
    if (!m_composer) {
        m_composer = make<TextComposer>();
        m_composer->setMaxChars(maxMessage);
    }
    Stage& stage = *Stage::current();
    m_composer->setSize(int(stage.width()), int(stage.height()));
    stage.addChild(m_composer);
    m_composer->show(bind<&ScreenAddInvoiceDialog::onComposed>(this), Lang::TEXT_COMPOSE_MESSAGE, m_invoice->message);
}

void ScreenAddInvoiceDialog::onComposed(bool ok, const QString& text)
{
    m_composer->hide(ok);
    if (ok) {
        m_invoice->message = text;
        m_message->setTextValue(text);
    }
    drawView(); // the box may be higher now
    activateScreen();
}

// --- Life ---

void ScreenAddInvoiceDialog::activateScreen()
{
    PriceDialog::activateScreen();
    if (_isActivated)
        PointerManager::addTap(m_message.get(), bind<&ScreenAddInvoiceDialog::onMessageTap>(this));
}

void ScreenAddInvoiceDialog::deactivateScreen()
{
    PriceDialog::deactivateScreen();
    PointerManager::removeTap(m_message.get(), bind<&ScreenAddInvoiceDialog::onMessageTap>(this));
}

void ScreenAddInvoiceDialog::dispose()
{
    if (_isDisposed)
        return;
    PriceDialog::dispose();
    m_message->dispose();
    if (m_composer) {
        m_composer->dispose();
        m_composer->removeFromParent();
    }
}
