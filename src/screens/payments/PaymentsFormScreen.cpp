#include "screens/payments/PaymentsFormScreen.h"

#include "Config.h"
#include "gui/button/DDFieldButton.h"
#include "gui/button/renderMainButton.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/renderers/PayRow.h"
#include "gui/tabs/TabsPay.h"
#include "langs/Lang.h"
#include "screens/payments/PaymentsScreen.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/payments/vo/PayRecord.h"
#include "utils/Convert.h"
#include "vo/screen/PaymentsScreenData.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double labelSize = 0.21;
constexpr double showTime = 0.3;
constexpr double showDelay = 0.5;
constexpr double paleAlpha = 0.5;
constexpr int selectionBelow = 1;
constexpr int touchMargin = 10;
}

int PaymentsFormScreen::fieldHeight() { return Config::fingers(0.8); }

void PaymentsFormScreen::createView()
{
    PaymentsTab::createView();
    m_panel = make<ScrollPanel>();
    m_panel->setBackground(false);
    _view->addChild(m_panel->view());
    m_panel->setRoomBelow(Config::DOUBLE_MARGIN());
    hear<PayManager::S_UNANSWERED>(bind<&PaymentsFormScreen::onUnanswered>(this));
    hear<PayManager::S_ACCOUNT>(bind<&PaymentsFormScreen::onAccount>(this));
}

void PaymentsFormScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsTab::initScreen(data);
    if (!m_mainButton)
        return;
    m_mainButton->hide();
    m_mainButton->show(showTime, showDelay);
}

// --- Parts ---

void PaymentsFormScreen::addPart(Part part) { m_parts.push_back(std::move(part)); }

std::shared_ptr<TextField> PaymentsFormScreen::addLabel()
{
    const auto field = UIFactory::createParagraph(labelSize, AppTheme::GREY_MEDIUM, Align::Left);
    addPart({.node = field});
    return field;
}

std::shared_ptr<TextField> PaymentsFormScreen::addLabel(LangText text)
{
    const auto field = addLabel();
    field->setText(text);
    m_labels.push_back({field, text});
    return field;
}

std::shared_ptr<TabsPay> PaymentsFormScreen::addTabs()
{
    const auto tabs = make<TabsPay>(TabsLook {
        .item = {.backgroundColour = PayRow::GROUND, .textColour = AppTheme::GREY_DARK},
        .selectionColour = AppTheme::RED_MEDIUM,
        .itemMaker = tabsItemOf<TabsItemNew>,
        .arrowColour = AppTheme::GREY_DARK,
        .arrowGround = PayRow::GROUND,
    });
    tabs->setSelectionPosition(selectionBelow);
    addField(tabs);
    return tabs;
}

int PaymentsFormScreen::putTabs(const std::shared_ptr<TabsPay>& tabs, int y)
{
    tabs->setWidthAndHeight(_width, Config::fingers(0.85));
    return put(tabs, {0, _width}, y);
}

void PaymentsFormScreen::addAmountRow(const std::shared_ptr<DDFieldButton>& currency)
{
    m_amountLabel = addLabel(Lang::textAmount);
    m_amount = make<Input>();
    m_amount->setMode(Input::MODE_DIGIT_DECIMAL);
    m_amount->setDecimals(2); // "1.234,50" is no 1.2345
    m_amount->setLabelText(Lang::textAmount, AppTheme::GREY_MEDIUM);
    addField(m_amount);
    m_currencyLabel = addLabel(Lang::textCurrency);
    m_currency = currency;
    addField(m_currency);
}

int PaymentsFormScreen::putAmountRow(int y)
{
    const int top
        = std::max(put(m_amountLabel, leftHalf(), y), put(m_currencyLabel, rightHalf(), y)) + Config::MARGIN();
    return std::max(put(m_amount, leftHalf(), top), put(m_currency, rightHalf(), top));
}

QString PaymentsFormScreen::typedAmount() const
{
    const QString amount = m_amount->value();
    return !m_amount->getIncorrect() && !std::isnan(Convert::parseNumber(amount)) ? amount : QString();
}

QString PaymentsFormScreen::missingAmount() const
{
    return m_amount->value().isEmpty() ? Lang::TEXT_CHOOSE_FILL_FIELDS : Lang::pleaseEnterAmount;
}

void PaymentsFormScreen::setMainButton(LangText text, const Callback<QString>& onTap, bool inCapitals)
{
    m_isMainInCapitals = inCapitals;
    m_mainText = text;
    m_mainWidth = 0;
    if (!m_mainButton) {
        m_mainButton = make<BitmapButton>();
        m_mainButton->setStandartButtonParams();
        m_mainButton->scrollAlong();
        m_mainButton->setOverflow(touchMargin, Config::FINGER_SIZE(), Config::FINGER_SIZE(), touchMargin);
        addField(m_mainButton);
    }
    m_mainButton->tapCallback = onTap;
}

void PaymentsFormScreen::drawMainButton(int width)
{
    if (width == m_mainWidth || width < 1)
        return;
    m_mainWidth = width;
    const QString text = *m_mainText;
    m_mainButton->setBitmapData(renderMainButton(m_isMainInCapitals ? text.toUpper() : text, width), true);
    drawSpinner();
}

// --- Places ---

PaymentsFormScreen::Span PaymentsFormScreen::wholeRow() const
{
    return {Config::DOUBLE_MARGIN(), std::max(1, _width - 2 * Config::DOUBLE_MARGIN())};
}

PaymentsFormScreen::Span PaymentsFormScreen::leftHalf() const
{
    return {Config::DOUBLE_MARGIN(), std::max(1, (_width - 3 * Config::DOUBLE_MARGIN()) / 2)};
}

PaymentsFormScreen::Span PaymentsFormScreen::rightHalf() const
{
    const int width = leftHalf().width;
    return {width + 2 * Config::DOUBLE_MARGIN(), width};
}

void PaymentsFormScreen::fit(TextField& label, int width) { label.setWidth(width); }

void PaymentsFormScreen::place(const Node& node, int x, int y)
{
    const auto part = std::ranges::find(m_parts, &node, [](const Part& part) { return part.node.get(); });
    if (part == m_parts.end())
        return;
    part->node->setPosition(x, y);
    part->isPlaced = true;
}

void PaymentsFormScreen::drawView()
{
    PaymentsTab::drawView();
    std::vector<const Node*> before;
    for (Part& part : m_parts) {
        if (part.isPlaced)
            before.push_back(part.node.get());
        part.isPlaced = false;
    }
    layOut();
    // The panel shows all that it holds, so what is not wanted leaves it.
    for (const Part& part : m_parts) {
        const bool wasPlaced = std::ranges::find(before, part.node.get()) != before.end();
        if (part.isPlaced && !wasPlaced)
            m_panel->addObject(part.node);
        else if (!part.isPlaced && wasPlaced)
            m_panel->removeObject(part.node);
    }
    m_panel->view()->setY(formTop());
    m_panel->setWidthAndHeight(_width, _height - formTop(), false);
    m_panel->update();
    updateInput();
}

void PaymentsFormScreen::drawViewLang()
{
    for (const Label& label : m_labels)
        label.field->setText(label.text);
    for (const Part& part : m_parts)
        if (part.drawLang)
            part.drawLang();
    if (m_amount)
        m_amount->updateLabelVulue(Lang::textAmount);
    m_mainWidth = 0;
    drawView();
}

// --- Input ---

void PaymentsFormScreen::updateInput()
{
    for (Part& part : m_parts) {
        const bool isOff = m_isBusy || (part.node == m_mainButton && !m_isMainEnabled);
        const bool isActive = _isActivated && part.isPlaced && !isOff;
        if (!part.setActive || isActive == part.isActive)
            continue;
        part.isActive = isActive;
        part.setActive(isActive);
    }
    if (m_mainButton)
        m_mainButton->setAlpha(m_isMainEnabled && !m_isBusy ? 1 : paleAlpha);
    _isActivated ? m_panel->enable() : m_panel->disable();
}

std::shared_ptr<PayRecord> PaymentsFormScreen::repeated() const
{
    const auto order = dataAs<PaymentsScreenData>();
    return order && order->autofillData ? order->autofillData->operation : nullptr;
}

QString PaymentsFormScreen::amountOf(const PayRecord& operation)
{
    const QString amount = operation.text("AMOUNT");
    return amount.startsWith(u'-') ? amount.mid(1) : amount;
}

void PaymentsFormScreen::fillAmount(const PayRecord& operation)
{
    if (const QString amount = amountOf(operation); !amount.isEmpty())
        m_amount->setValue(amount);
}

void PaymentsFormScreen::onAccount()
{
    const auto& account = PayManager::accountInfo();
    if (_isDisposed || !account)
        return;
    for (const auto& field : m_wallets)
        if (const auto wallet = account->wallet(Convert::toText(field->getValue()["ACCOUNT_NUMBER"])))
            field->setValue(wallet->fields);
}

void PaymentsFormScreen::complain(const QString& text)
{
    DialogManager::alert({.title = Lang::textAlert, .text = text});
}

void PaymentsFormScreen::setBusy(bool busy)
{
    if (busy == m_isBusy || _isDisposed)
        return;
    m_isBusy = busy;
    drawSpinner();
    updateInput();
}

// The history tells whether it was paid; the filled form would invite to pay twice.
void PaymentsFormScreen::onUnanswered(const QString& callID)
{
    const auto own = payment();
    if (!_isDisposed && own && own->isFor(callID))
        PaymentsScreen::S_SHOW_HISTORY.invoke();
}

void PaymentsFormScreen::setMainButtonEnabled(bool enabled)
{
    m_isMainEnabled = enabled;
    if (!_isDisposed)
        updateInput();
}

void PaymentsFormScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsTab::activateScreen();
    updateInput();
}

void PaymentsFormScreen::deactivateScreen()
{
    PaymentsTab::deactivateScreen();
    if (!_isDisposed)
        updateInput();
}

void PaymentsFormScreen::dispose()
{
    if (_isDisposed)
        return;
    PaymentsTab::dispose();
    m_spinner.showIn(nullptr);
    for (const Part& part : m_parts)
        if (part.dispose)
            part.dispose();
    m_parts.clear();
    m_panel->dispose();
}
