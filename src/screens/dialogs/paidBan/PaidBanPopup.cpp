/*
 * Runs the course that the paid ban purchases share: wait for the prices, pick a wallet, wait for
 * the answer to the purchase and show its result. The popup is locked during both waits, and the
 * back key then does nothing. A subclass calls awaitPurchase() and then sends its request;
 * onPurchaseEnd() takes the answer that bears the same request id. m_requestId is also the sign
 * that a purchase is running, so it must be cleared when the wait ends.
 */
#include "screens/dialogs/paidBan/PaidBanPopup.h"

#include "Config.h"
#include "data/SelectorItemData.h"
#include "gui/components/CircleAvatar.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "screens/purchase/PurchaseBand.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/errors/tellFailure.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/payments/vo/PayRecord.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/Screens.h"
#include "utils/Amounts.h"
#include "utils/Convert.h"

namespace {
constexpr Rgb bandColour = 0x91A3AD;
constexpr Rgb infoGround = 0xDEDEDE;
constexpr Rgb infoColour = 0x4A5364;
constexpr double lineFadeTime = 0.3;

int bandHeight() { return Config::fingers(2.6); }
}

bool PaidBanPopup::open(const std::shared_ptr<UserVO>& user)
{
    if (!start({.user = user, .showJail = true}))
        return false;
    m_user = UserUse(user);
    hear<PaidBan::S_USER_BAN_UPDATED>(bind<&PaidBanPopup::onBanUpdated>(this));
    // The popup opens without prices too, but locked; onPrices() unlocks it whether or not they
    // came.
    if (!PaidBan::getConfig()) {
        PaidBan::S_UPDATED.add(bind<&PaidBanPopup::onPrices>(this));
        setLocked(true);
    }
    return true;
}

// Each attempt to draw or to buy asks for them again.
void PaidBanPopup::onPrices(bool success)
{
    setLocked(false);
    // After a failure the listener stays, so a later answer can still bring the prices in. Only
    // success removes it.
    if (!success)
        return tellFailure();
    PaidBan::S_UPDATED.remove(bind<&PaidBanPopup::onPrices>(this));
    drawView();
    askCommission();
}

void PaidBanPopup::onBanUpdated(const QString& uid)
{
    // Only news that makes the popup of this user pointless goes further. isWanted() is true by
    // default, so a subclass has to override it for anything to happen here.
    if (_isDisposing || uid != user()->uid() || isWanted() || page() == Page::Done)
        return;
    // A running purchase is not closed directly: when its failed end arrives, onPurchaseEnd() sees
    // that the popup is no longer wanted and leaves.
    if (isBuying())
        InvoiceManager::endUnpaid(); // it hears of the end
    else
        closeUnwanted();
}

void PaidBanPopup::setLocked(bool locked)
{
    m_isLocked = locked;
    setBusy(locked);
}

void PaidBanPopup::onBack()
{
    // Once a purchase other than a ban is done, the back key is ignored; a finished ban can still
    // be left with it.
    const bool isOver = page() == Page::Done && m_kind.purchase != PaidBan::BUY_BAN;
    if (!m_isLocked && !isOver)
        PurchasePopup::onBack();
}

void PaidBanPopup::dispose()
{
    if (_isDisposing)
        return;
    // This listener and the one for the end of the purchase are added by hand, so they are taken
    // off by hand, before the base is disposed of.
    PaidBan::S_UPDATED.remove(bind<&PaidBanPopup::onPrices>(this));
    if (isBuying())
        stopWaiting();
    PurchasePopup::dispose();
    m_user.release();
}

// --- Wallet ---

std::shared_ptr<PayTaskVO> PaidBanPopup::accountTask() const
{
    const bool isProtection = m_kind.purchase == PaidBan::BUY_PROTECTION;
    auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_MERCH);
    task->from_uid = Auth::uid();
    task->to_uid = user()->uid();
    task->handleInCustomScreenName = (isProtection ? Screens::CreateGiftPopup : m_kind.screen).name();
    return task;
}

void PaidBanPopup::openWallets()
{
    PayAPIManager::selectMainAPI();
    // Protection, or a user without account info, takes the base class's way to the wallets. The
    // others go through an invoice first.
    if (m_kind.purchase == PaidBan::BUY_PROTECTION || !PayManager::accountInfo()) {
        PurchasePopup::openWallets();
        return;
    }
    Keyboard::close();
    InvoiceManager::processInvoice(accountTask()); // chooses the usual one
    pickWallet();
}

QString PaidBanPopup::payingWallet() const { return wallet()->text("ACCOUNT_NUMBER"); }

// --- Purchase ---

void PaidBanPopup::awaitPurchase(const QString& requestId)
{
    m_requestId = requestId;
    PaidBan::setAwaited(m_kind.purchase, requestId);
    m_kind.ended.add(bind<&PaidBanPopup::onPurchaseEnd>(this));
    setLocked(true);
}

// Undoes what awaitPurchase() set up, except for the lock, which the caller has to lift.
// Afterwards isBuying() is false.
void PaidBanPopup::stopWaiting()
{
    m_kind.ended.remove(bind<&PaidBanPopup::onPurchaseEnd>(this));
    m_requestId.clear();
    PaidBan::setAwaited(m_kind.purchase, {});
}

void PaidBanPopup::onPurchaseEnd(const PaidBan::PurchaseEnd& end)
{
    // An end with another id belongs to some other purchase.
    if (_isDisposing || end.requestId != m_requestId)
        return;
    stopWaiting();
    // Must come before onBack() below, which does nothing while the popup is locked.
    setLocked(false);
    if (end.success) {
        showResult();
        PayManager::callGetAccountInfo(); // the result shows the new balance
        return;
    }
    InvoiceManager::setProcessingInvoice(true); // the popup goes on
    if (end.mayTryAgain)
        ToastMessage::display(end.message);
    // A failure that may be tried again leaves the popup open with its message, unless the popup
    // has become unwanted meanwhile.
    if (!end.mayTryAgain || !isWanted())
        onBack();
}

void PaidBanPopup::showResult()
{
    avatar()->update();
    Tween::to(secondLine(), {.time = lineFadeTime, .alpha = 0});
    finish();
}

std::shared_ptr<PurchaseBand> PaidBanPopup::makeBand(int width) const
{
    auto band = make<PurchaseBand>(width);
    band->graphics().fillRect(0, 0, width, bandHeight(), bandColour);
    band->addDoneMark(0.7, 0.3);
    band->addText(m_kind.done, 0.27, 1.2);
    return band;
}

// --- Parts of the pages ---

void PaidBanPopup::pickCount(
    const QString& title, int most, const QString& one, const QString& many, Answer<int> chosen)
{
    std::vector<std::shared_ptr<SelectorItemData>> rows;
    // Each row carries its count as data, apart from the text: a most of 3 gives "1 Day", "2 Days"
    // and "3 Days" with 1, 2 and 3.
    for (int count = 1; count <= most; ++count)
        rows.push_back(make<SelectorItemData>(QString::number(count) + ' ' + (count == 1 ? one : many), count));
    const auto onRow = [chosen](const std::shared_ptr<SelectorItemData>& row) {
        // Without a row nothing was chosen, and the old count stands.
        if (row)
            chosen(row->data.toInt());
    };
    DialogManager::showDialog(Screens::ScreenPayDialog,
        pickerData<SelectorItemData>(
            {.title = title, .rows = rows, .renderer = rendererOf<ListPayCurrency>, .callback = onRow}));
}

QString PaidBanPopup::priceText(double amount, const QString& currency)
{
    return Convert::numberText(amount) + ' ' + Amounts::sign(currency);
}

int PaidBanPopup::drawInfo(
    Sprite& info, int width, const std::shared_ptr<ImageBitmapData>& icon, std::initializer_list<InfoLine> lines)
{
    // The parts are made anew at each call, so those of the last one have to go first.
    info.removeChildren();
    const auto picture = make<Picture>(icon);
    picture->setPosition(margin(), Config::fingers(0.17));
    info.addChild(picture);
    const int left = int(margin() + picture->width()) + Config::fingers(0.2);
    // The ground ends below the icon or the last text, whichever reaches lower; each line placed
    // below may push this down.
    int bottom = int(picture->y() + picture->height()) + Config::fingers(0.17);
    int y = Config::fingers(0.25);
    for (const InfoLine& line : lines) {
        if (line.text.isEmpty())
            continue;
        const auto field = UIFactory::createParagraph(line.size, infoColour);
        field->setText(line.text);
        field->setWidth(width - left - margin());
        field->setPosition(left, y);
        info.addChild(field);
        bottom = std::max(bottom, int(y + field->height()) + Config::fingers(0.15));
        y += int(field->height()) + Config::fingers(0.08);
    }
    // Filled last, because the height is known only after the texts have been measured.
    info.graphics().clear();
    info.graphics().fillRect(0, 0, width, bottom, infoGround);
    return bottom;
}
