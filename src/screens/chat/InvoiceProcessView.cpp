/*
 * Leads one invoice from its start signal to the transfer, as a view that stays hidden between
 * tasks. onTaskStart() resets the state, slides the view up and follows the InvoiceManager signals
 * of that task. The account's arrival picks a wallet, the wallet asks for the commission, and the
 * commission lets Send appear. onSend() hands the payment to a PayWait, whose state decides
 * between spinner and input. Each step changes a few flags, and updateInput() derives from them
 * what can be tapped.
 */
#include "screens/chat/InvoiceProcessView.h"

#include "Config.h"
#include "gui/button/DDAccountButton.h"
#include "gui/button/IconButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/renderers/PayRow.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/showOneClickTerms.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/signals/follow.h"
#include "sys/theme/AppTheme.h"

#include <cmath>

namespace {
constexpr double slideTime = 0.3;
constexpr double sendTime = 0.3;
constexpr double startsBelow = 0.6; // of the stage's height
constexpr double sendPressed = 0.9;
constexpr int sendEdge = 8; // the darker strip

int margin() { return Config::DOUBLE_MARGIN(); }
int headerHeight() { return Config::APPLE_TOP_OFFSET() + Config::fingers(0.85); }
int iconHeight() { return Config::fingers(0.4); }
int fieldHeight() { return Config::fingers(0.8); }

// A phone held sideways has no room to leave.
double sendTop(QSize stage)
{
    // Room is counted from the button's top to the stage's bottom. Sideways it is just the button,
    // its strip and the offset below; the margin is then taken off in both cases.
    const double room = stage.width() > stage.height()
        ? Config::FINGER_SIZE() + sendEdge + Config::APPLE_BOTTOM_OFFSET()
        : Config::fingers(1.85);
    return stage.height() - room - margin();
}
}

void InvoiceProcessView::construct()
{
    Overlay::construct();
    setVisible(false);
    m_title = make<Picture>();
    m_close = make<IconButton>(IconId::ICON_LEFT, iconHeight(), AppTheme::WHITE);
    // Closing only ends the task. The view itself slides away in onTaskStop(), so a stop from
    // elsewhere takes the same path.
    m_close->tapCallback = &InvoiceManager::stopProcessInvoice;
    m_walletField = make<DDAccountButton>(bind<&InvoiceProcessView::onWalletTap>(this));
    m_summary = UIFactory::createParagraph(0.3, AppTheme::GREY_DARK, Align::Left);
    m_summaryPanel = make<ScrollPanel>();
    m_summaryPanel->setBackground(false);
    m_summaryPanel->addObject(m_summary);
    m_send = make<BitmapButton>();
    m_send->setStandartButtonParams();
    m_send->setDownScale(sendPressed);
    m_send->cancelOnVerticalMovement = true;
    m_send->tapCallback = bind<&InvoiceProcessView::onSend>(this);
    const std::shared_ptr<Node> bottomToTop[] {m_title, m_close, m_walletField, m_summaryPanel->view(), m_send};
    for (const auto& part : bottomToTop)
        addChild(part);
    // These two stay connected until dispose(), as they open and close the view. The others are
    // followed only while a task runs, see followTask().
    InvoiceManager::S_START_PROCESS_INVOICE.add(bind<&InvoiceProcessView::onTaskStart>(this));
    InvoiceManager::S_STOP_PROCESS_INVOICE.add(bind<&InvoiceProcessView::onTaskStop>(this));
}

void InvoiceProcessView::layOut(QSize stage)
{
    // A closed view may have no current task, and placeHeader() reads the task's title without a
    // check. showScreen() lays out again on opening, so nothing is missed.
    if (!m_isOpen)
        return;
    const int fieldWidth = stage.width() - 2 * margin();
    graphics().clear();
    graphics().fillRect(0, 0, stage.width(), stage.height(), PayRow::GROUND);
    graphics().fillRect(0, 0, stage.width(), headerHeight(), AppTheme::RED_MEDIUM);
    placeHeader(stage.width());

    m_walletField->setPosition(margin(), headerHeight() + margin());
    m_walletField->setSize(fieldWidth, fieldHeight());
    const double bottom = sendTop(stage);
    const double summaryTop = m_walletField->y() + fieldHeight() + margin();
    // The text is one margin narrower than its panel. With a stage of 400 and a margin of 20, the
    // field spans 20 to 380, the panel 40 to 380 and the text 40 to 360, which leaves 20 free at
    // the panel's right.
    m_summary->setWidth(stage.width() - 4 * margin());
    m_summaryPanel->view()->setPosition(2 * margin(), summaryTop);
    m_summaryPanel->setWidthAndHeight(stage.width() - 3 * margin(), int(bottom - margin() - summaryTop));
    // Both need the width of the text and the height of the panel, so they follow the lines that
    // set them.
    updateScrolling();
    scrollToFee();
    placeSend(fieldWidth, bottom);
    if (m_spinner)
        m_spinner->setPosition(stage.width() / 2, stage.height() / 2);
}

void InvoiceProcessView::placeHeader(int width)
{
    const int top = Config::APPLE_TOP_OFFSET();
    const int barHeight = headerHeight() - top;
    // Centres the button in the bar below the top offset: in a bar of 85, a button of 40 gets 22
    // above it.
    const int above = int(barHeight - m_close->height()) / 2;
    m_close->setPosition(margin(), top + above);
    m_close->setOverflow(above, margin(), margin(), above);
    // The task's own title wins over the general one. It is read at each layout, so a new task
    // shows its own.
    const QString& own = InvoiceManager::getCurrentInvoiceData()->customDialogTitle;
    UI::replaceBitmap(*m_title,
        UI::renderTopBarTitle(
            own.isEmpty() ? Lang::processingInvoiceTitle : own, width - Config::FINGER_SIZE() - 2 * margin()));
    m_title->setPosition(Config::FINGER_SIZE(), int(top + (barHeight - m_title->height()) / 2));
}

void InvoiceProcessView::placeSend(int width, double y)
{
    m_send->setBitmapData(UI::renderButton({
                              .text = Lang::textSend.text().toUpper(),
                              .width = double(width),
                              .height = double(Config::FINGER_SIZE()),
                              .textColor = AppTheme::WHITE,
                              .fillColor = AppTheme::RED_MEDIUM,
                              .sideColor = AppTheme::RED_DARK,
                              .sideHeight = sendEdge,
                          }),
        true);
    m_send->setPosition(margin(), y);
}

// --- The task ---

void InvoiceProcessView::onTaskStart()
{
    const auto& task = InvoiceManager::getCurrentInvoiceData();
    if (!task->handleInCustomScreenName.isEmpty())
        return;
    if (const auto screen = parent())
        screen->addChild(shared<Node>(this)); // on top of all that it has
    // The last invoice's money may still be on its way.
    m_transfer = make<PayWait>(bind<&InvoiceProcessView::onTransferWait>(this), "_inv");
    // Nothing of the former task may count: an empty m_wallet makes onAccountReady() choose anew
    // and keeps onSend() from sending.
    m_wallet.clear();
    m_awaitsAccount = true;
    m_commissionReady = false;
    m_walletField->setValue();
    m_walletField->setVisible(false);
    showSummary({});
    // Hidden directly and not by updateInput(), which acts only on a difference between what is
    // shown and what should be.
    m_send->hide();
    showScreen();
    followTask(true);
}

void InvoiceProcessView::onTaskStop()
{
    // A dialog left open, such as the choice of a wallet, would otherwise outlive the task it was
    // opened for.
    if (DialogManager::hasOpenedDialog)
        DialogManager::closeDialog();
    followTask(false);
    // Tasks with a screen of their own stop here too, though this view never opened for them.
    if (m_isOpen)
        hideScreen();
}

// One list serves for both connecting and disconnecting, so a signal added here is also let go
// when the task stops or the view is disposed of.
void InvoiceProcessView::followTask(bool on)
{
    follow(InvoiceManager::S_ACCOUNT_READY, bind<&InvoiceProcessView::onAccountReady>(this), on);
    follow(InvoiceManager::S_CALL_GET_COMMISSION, bind<&InvoiceProcessView::onCommissionAsked>(this), on);
    follow(InvoiceManager::S_RECEIVED_COMMISSION, bind<&InvoiceProcessView::onCommission>(this), on);
    follow(InvoiceManager::S_RECEIVE_COMMISSION_ERROR, bind<&InvoiceProcessView::onCommissionFailed>(this), on);
    follow(InvoiceManager::S_ERROR_PROCESS_INVOICE, bind<&InvoiceProcessView::onAccountFailed>(this), on);
}

void InvoiceProcessView::showScreen()
{
    // Set before layOut(), which does nothing for a closed view.
    m_isOpen = true;
    layOut(Stage::current()->size());
    // The view may still be on its way down from the last task; that slide must not go on against
    // the new one.
    Tween::stop(this);
    setVisible(true);
    // On a stage of 800 it starts at 480 and rises to 0.
    setY(startsBelow * Stage::current()->height());
    Tween::to(shared<Node>(this),
        {.time = slideTime, .ease = Ease::ExpoOut, .y = 0, .onEnd = bind<&InvoiceProcessView::onShown>(this)});
}

void InvoiceProcessView::onShown()
{
    // Input is held back until here, so that a tap cannot hit a part still moving. The steps below
    // read this flag.
    m_isInPlace = true;
    m_close->activate();
    // The account may have come during the slide. Then the spinner belongs to the commission, and
    // chooseWallet() has already shown it.
    if (m_awaitsAccount)
        showSpinner(true);
    updateScrolling();
    updateInput();
}

void InvoiceProcessView::hideScreen()
{
    // Clearing the flags first makes late answers harmless to the view: chooseWallet() and
    // onTransferWait() return, and updateInput() finds no input to give.
    m_isOpen = m_isInPlace = false;
    showSpinner(false);
    m_close->deactivate();
    m_walletField->deactivate();
    m_summaryPanel->disable();
    m_send->deactivate();
    Tween::stop(this);
    Tween::to(shared<Node>(this),
        {.time = slideTime,
            .ease = Ease::QuintOut,
            .y = Stage::current()->height(),
            .onEnd = bind<&InvoiceProcessView::onHidden>(this)});
}

void InvoiceProcessView::onHidden() { setVisible(false); }

// --- The wallet ---

void InvoiceProcessView::onAccountReady()
{
    m_awaitsAccount = false;
    m_walletField->setVisible(true);
    const auto& account = PayManager::accountInfo();
    // Looked up by number in the account as it is now, so the field gets the fresh record of the
    // chosen wallet. In a new task the number is empty and the default is chosen.
    const auto known = account ? account->wallet(m_wallet) : nullptr;
    // The user's own choice stays while the account is read again.
    if (known)
        m_walletField->setValue(known->fields);
    else
        chooseDefaultWallet();
    updateInput();
    offerOneClick();
}

// The user is told why. It may come after all.
void InvoiceProcessView::onAccountFailed()
{
    m_awaitsAccount = false;
    showSpinner(false);
}

void InvoiceProcessView::offerOneClick()
{
    const auto& account = PayManager::accountInfo();
    const auto setting = account ? account->setting : nullptr;
    // Offered only if the account has its settings, PWP_IS_EMPTY() and PWP_ENABLED() are both
    // false and no transfer is running.
    if (!setting || setting->PWP_IS_EMPTY() || setting->PWP_ENABLED() || m_transfer->isRunning())
        return;
    showOneClickTerms(&InvoiceManager::onPWPDialog);
}

void InvoiceProcessView::chooseDefaultWallet()
{
    const auto& account = PayManager::accountInfo();
    const auto& task = InvoiceManager::getCurrentInvoiceData();
    if (!account || !task)
        return;
    const PayRecords& wallets = account->accounts;
    if (wallets.empty()) {
        // Without a wallet no commission is asked for, so no answer would come to end the spinner.
        showSpinner(false);
        onWalletTap(); // says so
        return;
    }
    // The first wallet in the task's currency, else the first of all. For a task in EUR, the
    // wallets USD, EUR, EUR give the second; USD, GBP give USD.
    const auto fitting = std::ranges::find_if(
        wallets, [&](const std::shared_ptr<PayRecord>& wallet) { return wallet->text("CURRENCY") == task->currency; });
    chooseWallet(fitting == wallets.end() ? wallets.front() : *fitting);
}

void InvoiceProcessView::chooseWallet(const std::shared_ptr<PayRecord>& wallet)
{
    // The answer of the picker may come after the view has closed or while money is on its way.
    // The wallet must not change under a running transfer.
    if (!m_isOpen || m_transfer->isRunning())
        return;
    showSpinner(true);
    m_wallet = wallet->text("ACCOUNT_NUMBER");
    m_walletField->setValue(wallet->fields);
    // The commission is asked for the account set here, so the order of these two calls matters.
    InvoiceManager::setFromAccount(m_wallet);
    InvoiceManager::getCommission();
}

void InvoiceProcessView::onWalletTap() { PayPicker::wallet(answerTo<&InvoiceProcessView::chooseWallet>(this)); }

// --- What it costs ---

void InvoiceProcessView::onCommissionAsked()
{
    // The fee on show belonged to the former wallet or request. Send goes with it and returns only
    // with the new answer.
    m_commissionReady = false;
    showSummary({});
    updateInput();
}

void InvoiceProcessView::onCommission()
{
    m_commissionReady = true;
    showSpinner(false);
    showSummary(InvoiceManager::getCommisiionObject());
    updateInput();
}

void InvoiceProcessView::onCommissionFailed()
{
    // m_commissionReady is still false from onCommissionAsked(), so Send stays away. The message
    // is plain text and is escaped because the summary takes HTML.
    showSpinner(false);
    showSummary(Lang::failedToLoadCommission.text().toHtmlEscaped());
}

void InvoiceProcessView::showSummary(const QString& html)
{
    m_summary->setHtml(html);
    updateScrolling();
    scrollToFee();
}

// Nobody is to pay it unseen. The partner's message, which may be long, stands below.
void InvoiceProcessView::scrollToFee()
{
    const auto& task = InvoiceManager::getCurrentInvoiceData();
    // The line break in the search finds the fee only at the start of a line, not inside another
    // sentence. The index is that of the break, so the fee's first character is one further.
    const qsizetype fee = task ? m_summary->text().indexOf('\n' + task->commissionText) : -1;
    const auto box = fee < 0 ? std::nullopt : m_summary->characterBox(int(fee) + 1);
    // How far the fee's first line reaches below the panel. With its bottom at 230.4 and a panel
    // of 180, the text scrolls by 231 - 180 = 51. With its bottom at 120 the result is negative
    // and the text stays at the top, as it does when no fee is found.
    const int hidden = box ? int(std::ceil(box->bottom())) - m_summaryPanel->getHeight() : 0;
    m_summaryPanel->scrollToPosition(std::max(0, hidden));
}

// Whoever pays can read all of it, also on a small phone.
void InvoiceProcessView::updateScrolling()
{
    // The panel first takes in the new size of its content. It scrolls by hand only once the view
    // is in place.
    m_summaryPanel->update();
    m_isInPlace ? m_summaryPanel->enable() : m_summaryPanel->disable();
}

// --- Sending ---

void InvoiceProcessView::onSend()
{
    // Send may still take a tap before it has gone; while a transfer runs, a second tap must not
    // pay again.
    if (m_wallet.isEmpty() || m_transfer->isRunning())
        return;
    const auto task = InvoiceManager::getCurrentInvoiceData();
    task->from_wallet = m_wallet;
    // After a refusal, the next choice of a wallet brings Send back.
    m_commissionReady = false;
    m_transfer->start([&](const QString& callID) { return InvoiceManager::sendPaymentToPayServer(task, callID); });
}

void InvoiceProcessView::onTransferWait()
{
    // The wait may outlast the view, since closing does not end a transfer. A closed view then
    // ignores its news.
    if (!m_isOpen)
        return;
    showSpinner(m_transfer->isRunning());
    updateInput();
}

void InvoiceProcessView::updateInput()
{
    // m_transfer is made in onTaskStart(), before anything sets m_isInPlace, so it is not read
    // before it exists.
    const bool takesInput = m_isInPlace && !m_transfer->isRunning();
    setActive(takesInput, m_walletField);
    const bool canSend = takesInput && m_commissionReady;
    // Many signals lead here. Without this check each would start the button's appearance over
    // again.
    if (canSend == m_send->getIsShown())
        return;
    if (canSend) {
        m_send->show(sendTime);
        m_send->activate();
    } else {
        m_send->deactivate();
        m_send->hide();
    }
}

void InvoiceProcessView::showSpinner(bool show)
{
    if (!show) {
        if (m_spinner)
            m_spinner->hide();
        return;
    }
    if (!m_spinner) {
        m_spinner = make<Preloader>();
        addChild(m_spinner);
    }
    const QSize stage = Stage::current()->size();
    // Placed at each showing, since layOut() moves only a spinner that already exists.
    m_spinner->setPosition(stage.width() / 2, stage.height() / 2);
    m_spinner->show(false);
}

void InvoiceProcessView::dispose()
{
    // Disconnected before stopProcessInvoice() below, so that its stop signal does not start a
    // slide on a view that is being taken apart.
    InvoiceManager::S_START_PROCESS_INVOICE.remove(bind<&InvoiceProcessView::onTaskStart>(this));
    InvoiceManager::S_STOP_PROCESS_INVOICE.remove(bind<&InvoiceProcessView::onTaskStop>(this));
    followTask(false);
    // Else no chat could open any more.
    if (std::exchange(m_isOpen, false))
        InvoiceManager::stopProcessInvoice();
    m_isInPlace = false;
    // A slide still running would call back into this view at its end.
    Tween::stop(this);
    if (m_spinner)
        m_spinner->dispose();
    m_close->dispose();
    m_walletField->dispose();
    m_summaryPanel->dispose();
    m_send->dispose();
    UI::destroy(m_title);
    removeFromParent();
}
