/*
 * Takes the user from choosing a gift's sum to having it paid. The first page shows either fields
 * for an open sum or a sentence for a fixed one, the second an optional comment. onNext() gathers
 * the entries in m_gift, and pay() and send() turn them into a task for InvoiceManager. For a
 * rewarded answer it is first asked whether the answer may still be accepted. Results come back as
 * signals, which are matched to this popup's own task or call. The gift and the typed amount are
 * also kept in the screen data, where a reopened popup finds them.
 */
#include "screens/gifts/CreateGiftPopup.h"

#include "Config.h"
#include "data/GiftData.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/DDFieldButton.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Picture.h"
#include "screens/base/FullscreenTextEditor.h"
#include "screens/payments/PayPicker.h"
#include "screens/purchase/PurchaseBand.h"
#include "sys/GiftNotices.h"
#include "sys/Gifts.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/questionsManager/OpenAnswers.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/GiftType.h"
#include "type/Screens.h"
#include "utils/Amounts.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "utils/fitInto.h"
#include "utils/isolated.h"
#include "vo/ChatVO.h"
#include "vo/screen/GiftScreenData.h"

namespace {
constexpr Rgb greyText = AppTheme::GREY_MEDIUM;
constexpr Rgb darkText = AppTheme::GREY_DARK;
constexpr double textSize = 0.3; // fingers
constexpr double sentenceSize = 0.3;
constexpr double confettiAlpha = 0.3;
constexpr double giftTint = 0.2;
constexpr double giftInSight = 0.6; // the rest lies beyond the edge
constexpr double leastInSight = 0.25; // less could be anything

int giftHeight() { return Config::fingers(1.6); }
int leastGiftHeight() { return Config::fingers(0.5); }
int leastGap() { return Config::MARGIN(); }
int giftWidth() { return Config::fingers(4); }
int fieldHeight() { return Config::fingers(0.8); }
int bandHeight() { return Config::fingers(3.5); }

QString emphasised(const QString& value)
{
    // The value is escaped before it goes between the tags, so a name like A<B is shown as typed.
    return QStringLiteral("<font color=\"#3B4452\"><b>%1</b></font>").arg(value.toHtmlEscaped());
}
}

CreateGiftPopup::CreateGiftPopup()
    : PurchasePopup(Screens::CreateGiftPopup)
{
}

void CreateGiftPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PurchasePopup::initScreen(data);
    const auto wanted = dataAs<GiftScreenData>();
    const auto user = wanted ? wanted->user : nullptr;
    if (!start({.user = user, .isSecret = wanted && wanted->receiverSecret}))
        return;
    m_user = UserUse(user);
    m_gift = wanted->gift ? wanted->gift : make<GiftData>();
    // The gift is put back into the screen data, so a popup opened again with it goes on with the
    // same comment and sum. The receiver, type and secrecy are set anew from that data.
    wanted->gift = m_gift;
    m_gift->user = user;
    m_gift->type = wanted->giftType;
    m_gift->recieverSecret = wanted->receiverSecret;
    m_transfer = make<PayWait>(bind<&CreateGiftPopup::onTransferWait>(this), "_gift");

    // Fixed tips borrow the picture of a money transfer.
    const int picture = m_gift->type == GiftType::FIXED_TIPS ? GiftType::MONEY_TRANSFER : m_gift->type;
    if (const auto icon = Gifts::getGiftImage(picture))
        m_picture = make<Picture>(makeIcon(*icon, giftWidth(), giftHeight()));
    else
        m_picture = make<Picture>();
    addText(m_picture);
    m_sentence = UIFactory::createParagraph(sentenceSize, greyText);
    addText(m_sentence);
    if (isSumOpen())
        addSumFields();
    m_comment = make<BitmapButton>();
    m_comment->setStandartButtonParams();
    m_comment->tapCallback = bind<&CreateGiftPopup::onCommentTap>(this);
    add(m_comment, Page::Second);
    // These signals also report on payments and questions of others, so the handlers check for
    // themselves whether they are concerned.
    hear<InvoiceManager::S_PAY_TASK_COMPLETED>(bind<&CreateGiftPopup::onPaid>(this));
    hear<InvoiceManager::S_TRANSFER_RESPOND>(bind<&CreateGiftPopup::onTransferReply>(this));
    hear<QuestionsManager::S_QUESTION>(bind<&CreateGiftPopup::onQuestion>(this));
    hear<QuestionsManager::S_QUESTION_CLOSED>(bind<&CreateGiftPopup::onQuestion>(this));
}

void CreateGiftPopup::activateScreen()
{
    // A refusal from before is forgotten on return; canProceed() still wants a number in the
    // field.
    m_isAmountRefused = false;
    PurchasePopup::activateScreen();
}

void CreateGiftPopup::dispose()
{
    if (_isDisposing)
        return;
    // Gifts with a fixed value have no m_options, as it is made together with the sum fields.
    if (m_options)
        m_options->stop();
    PurchasePopup::dispose();
    // The editor is taken out before it is disposed, so a late onCommentEdited() would find null
    // and not dispose it twice.
    if (const auto editor = std::exchange(m_editor, nullptr))
        editor->dispose();
    m_user.release();
}

// --- Amount and currency ---

bool CreateGiftPopup::isSumOpen() const
{
    return m_gift->type == GiftType::GIFT_X || m_gift->type == GiftType::MONEY_TRANSFER;
}

void CreateGiftPopup::addSumFields()
{
    m_amount = make<Input>();
    m_amount->setParams(Lang::textAmount, Input::MODE_DIGIT_DECIMAL);
    m_amount->setDecimals(2);
    // An earlier amount is restored before onAmount() is connected, so this is not handled as
    // typing.
    if (const QString& typed = dataAs<GiftScreenData>()->amount; !typed.isEmpty())
        m_amount->setValue(typed);
    m_amount->S_CHANGED.add(bind<&CreateGiftPopup::onAmount>(this));
    m_currency = make<DDFieldButton>(bind<&CreateGiftPopup::onCurrencyTap>(this));
    add(m_amount);
    add(m_currency);
    // Has to exist before loadCurrencies(), which starts it when the currency list is not there
    // yet.
    m_options = make<PayReadiness>(bind<&CreateGiftPopup::onOptions>(this), PayReadiness::Wants::Options);
    loadCurrencies();
}

// An empty field is no number, though it reads as 0.
double CreateGiftPopup::typedAmount() const
{
    // Gifts without an amount field come out as NaN too, which sends price() to the gift's own
    // value.
    const QString typed = m_amount ? m_amount->value() : QString();
    return typed.isEmpty() ? std::numeric_limits<double>::quiet_NaN() : Convert::parseNumber(typed);
}

// For an open sum this is empty until the currency list has arrived, and canProceed() holds the
// user back that long.
QString CreateGiftPopup::currency() const
{
    if (isSumOpen())
        return m_currency->getValue().toString();
    return m_gift->type == GiftType::FIXED_TIPS ? m_gift->currency : QStringLiteral("EUR");
}

void CreateGiftPopup::onAmount()
{
    dataAs<GiftScreenData>()->amount = m_amount->value();
    // Written as a negation so that NaN is refused as well: an empty field and 0 are refused, 2.50
    // is accepted.
    m_isAmountRefused = !(typedAmount() > 0);
    askCommissionSoon();
    updateInput();
}

void CreateGiftPopup::onCurrencyTap()
{
    Keyboard::close();
    // Without the payment options there is nothing to pick from, so this tap starts loading them
    // again and opens no picker.
    if (!PayManager::systemOptions()) {
        loadCurrencies();
        return;
    }
    askCommissionSoon();
    PayPicker::currency(answerTo<&CreateGiftPopup::setCurrency>(this));
}

void CreateGiftPopup::setCurrency(const QString& currency)
{
    m_gift->currency = currency;
    m_currency->setValue(currency);
    askCommissionSoon();
    updateInput();
}

void CreateGiftPopup::loadCurrencies()
{
    if (const auto& options = PayManager::systemOptions(); options && !options->currencyList.isEmpty()) {
        // A currency chosen earlier goes before the first of the list. The gift itself is not
        // changed here; onNext() copies the field into it.
        m_currency->setValue(m_gift->currency.isEmpty() ? options->currencyList.front() : m_gift->currency);
        return;
    }
    m_options->begin();
}

void CreateGiftPopup::onOptions(PayReadiness::State state)
{
    // Success and failure both lead to showCurrency(), which looks for the list itself.
    if (state != PayReadiness::State::Loading)
        showCurrency();
}

void CreateGiftPopup::showCurrency()
{
    const auto& options = PayManager::systemOptions();
    if (!options || options->currencyList.isEmpty()) {
        ToastMessage::display(NetworkManager::isConnected() ? Lang::wrongTimeOnDevice : Lang::connectionError);
        // With the account data missing too, the wallets are opened, unless the popup is busy.
        // onWalletsReady() then tries for a currency once more.
        if (!PayManager::accountInfo() && !isBusy())
            openWallets();
    } else if (currency().isEmpty()) {
        setCurrency(options->currencyList.front());
    }
}

void CreateGiftPopup::onWalletsReady()
{
    if (isSumOpen() && currency().isEmpty())
        showCurrency();
}

PurchasePopup::Price CreateGiftPopup::price() const
{
    const double typed = typedAmount();
    return {std::isnan(typed) ? m_gift->getValue() : typed, currency()};
}

// --- First page ---

QString CreateGiftPopup::sentence() const
{
    if (isSumOpen())
        return {};
    const QString name = emphasised(isolated(personName()));
    const QString value = Convert::numberText(m_gift->getValue());
    // The translated text is escaped first and the values go in afterwards, because they already
    // carry their own tags, which would otherwise be shown as text.
    const auto fill = [](const QString& text, std::initializer_list<QString> values) {
        return LangManager::replace(Lang::regExtValue, text.toHtmlEscaped(), values);
    };
    return m_gift->type == GiftType::FIXED_TIPS
        ? fill(Lang::rewardForAnswers, {emphasised(value + ' ' + m_gift->currency), name})
        : fill(Lang::youPraiseUserWith, {name, emphasised(QStringLiteral("€") + value)});
}

// The fee is seen before it is paid: where there is room for little, the gaps and then the picture give way.
int CreateGiftPopup::layOutPage(int width)
{
    const int widest = 2 * verticalMargin();
    int gap = widest;
    int height = giftHeight();
    // The page is first placed at full size to learn how much is too high, and then placed again
    // with the final sizes.
    if (const int excess = place(width, height, gap) - pageRoom(); excess > 0) {
        // The gap occurs twice, so it gives up half the excess, rounded up. With a widest gap of
        // 40, a least of 10 and a picture of 160, an excess of 30 leaves gaps of 25 and the full
        // picture. An excess of 100 takes the gaps to 10, which saves 60, and the picture to 120
        // for the other 40.
        gap = std::max(leastGap(), widest - (excess + 1) / 2);
        height = std::clamp(height - excess + 2 * (widest - gap), leastGiftHeight(), height);
    }
    return place(width, height, gap);
}

int CreateGiftPopup::place(int width, int pictureHeight, int gap)
{
    const int column = width - 2 * margin();
    // The scale is reckoned from the full height, so a second call does not shrink the result of
    // the first.
    m_picture->setScale(double(pictureHeight) / giftHeight());
    m_picture->setPosition(int((width - m_picture->width()) / 2), 0);
    int y = pictureHeight + gap;
    if (isSumOpen()) {
        // With a width of 400 and a margin of 20 the column is 360 and each field 170 wide, at 20
        // and at 210.
        const int half = (column - margin()) / 2;
        m_amount->setWidth(half);
        m_amount->view()->setPosition(margin(), y);
        m_currency->setSize(half, fieldHeight());
        m_currency->setPosition(margin() + half + margin(), y);
        y += std::max(m_amount->height(), fieldHeight());
    } else {
        m_sentence->setHtml(sentence());
        m_sentence->setWidth(column);
        m_sentence->setPosition(int((width - m_sentence->width()) / 2), y);
        y += int(m_sentence->height());
    }
    return placeWallet(y + gap);
}

bool CreateGiftPopup::canProceed() const
{
    // No page goes on without a wallet. After the first page the wallet is enough, as onNext() has
    // already taken over the sum.
    if (page() != Page::First || !wallet())
        return wallet() != nullptr;
    return !isSumOpen()
        || (!m_isAmountRefused && !m_amount->getIncorrect() && !std::isnan(typedAmount()) && !currency().isEmpty());
}

void CreateGiftPopup::onNext()
{
    if (page() == Page::Second) {
        pay();
        return;
    }
    // From here on the payment reads the sum and currency from m_gift and not from the fields.
    m_gift->currency = currency();
    if (isSumOpen())
        m_gift->customValue = typedAmount();
    m_gift->commentAvaliable ? showPage(Page::Second) : pay();
}

// --- Comment ---

void CreateGiftPopup::layOutSecondPage(QSize size)
{
    // The size is kept because an edited comment is redrawn without a new layout.
    m_commentRoom = size;
    drawComment();
}

void CreateGiftPopup::drawComment()
{
    const int column = m_commentRoom.width() - 2 * margin();
    if (m_gift->comment.isEmpty()) {
        m_comment->setBitmapData(
            TextUtils::createbutton(
                {.text = Lang::addComment, .color = darkText, .size = Config::fingers(textSize) * 1.0},
                {.backgroundAlpha = 0, .outlineColor = greyText}),
            true);
        m_comment->setPosition(int((m_commentRoom.width() - m_comment->width()) / 2),
            int((m_commentRoom.height() - m_comment->height()) / 2));
        return;
    }
    const auto block = make<Sprite>();
    const auto caption = UIFactory::createParagraph(textSize, greyText, Align::Left);
    setLine(*caption, Lang::yourComment, column);
    const auto comment = UIFactory::createParagraph(textSize, darkText, Align::Left);
    comment->setText(m_gift->comment);
    comment->setWidth(column);
    comment->setY(caption->height() + Config::MARGIN());
    // All of it is sent, though there may be no room to show it.
    const double room = m_commentRoom.height() - margin() - comment->y();
    // In a room 400 high with a margin of 20 and the comment starting at 40, 340 of it is shown.
    // The lower bound of 0 keeps the clip from getting a negative height.
    comment->setClip(QRectF(0, 0, column, std::max(0.0, room)));
    block->addChild(caption);
    block->addChild(comment);
    m_comment->setBitmapData(UI::getSnapshot(block), true);
    m_comment->setPosition(margin(), margin());
}

void CreateGiftPopup::onCommentTap()
{
    m_editor = make<FullscreenTextEditor>();
    m_editor->editText(m_gift->comment, bind<&CreateGiftPopup::onCommentEdited>(this));
}

void CreateGiftPopup::onCommentEdited(bool ok, const QString& text)
{
    // The editor is disposed whether the edit was confirmed or cancelled, but not before the text
    // is used, since the reference may point into the editor.
    const auto editor = std::exchange(m_editor, nullptr);
    if (ok) {
        m_gift->comment = text.isNull() ? QStringLiteral("") : text;
        drawComment();
    }
    if (editor)
        editor->dispose();
}

// --- Payment ---

std::shared_ptr<PayTaskVO> CreateGiftPopup::accountTask() const
{
    auto task = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_GIFT_BY_UID);
    task->from_uid = Auth::uid();
    task->to_uid = m_gift->user->uid();
    // The phone number stands in for the receiver when he has no uid, with a plus put before it:
    // 41000 becomes +41000.
    if (task->to_uid.isEmpty() && !m_gift->user->phone().isEmpty()) // of the phone's address book
        task->to_phone = '+' + m_gift->user->phone();
    task->handleInCustomScreenName = Screens::CreateGiftPopup.name();
    return task;
}

// Null means that nothing has to be asked before paying: the gift is no fixed tip, its chat is not
// found, or the chat has no question.
std::shared_ptr<ChatVO> CreateGiftPopup::rewardedAnswer() const
{
    const auto chat = m_gift->type == GiftType::FIXED_TIPS ? GiftNotices::chatOf(*m_gift) : nullptr;
    return chat && !chat->questionID().isEmpty() ? chat : nullptr;
}

void CreateGiftPopup::pay()
{
    // Two states block a second tap: busy while the answer is being checked, and a running
    // transfer after that.
    if (isBusy() || m_transfer->isRunning())
        return;
    const auto answer = rewardedAnswer();
    if (!answer)
        return send();
    setBusy(true);
    OpenAnswers::ask(answer, answerTo<&CreateGiftPopup::onAnswerKnown>(this));
}

// Its writer may have left, or the user has paid the reward on his other phone.
void CreateGiftPopup::onAnswerKnown(bool mayAccept)
{
    if (_isDisposing)
        return;
    setBusy(false);
    const auto answer = GiftNotices::chatOf(*m_gift);
    if (mayAccept)
        send();
    else if (!answer || !OpenAnswers::mayAccept(*answer))
        close();
}

void CreateGiftPopup::send()
{
    // Set before anything goes out, and taken back if the transfer does not start or the reply
    // reports a trial version error.
    dataAs<GiftScreenData>()->isSent = true;
    m_task = accountTask();
    m_task->amount = m_gift->getValue();
    m_task->currency = m_gift->currency;
    m_task->messageText = m_gift->comment;
    m_task->from_wallet = wallet()->text("ACCOUNT_NUMBER");
    // Hands the task the same question about the answer to ask again later. It holds the chat
    // itself, not this popup.
    if (const auto answer = rewardedAnswer())
        m_task->lastLook = [answer](const Answer<bool>& isWanted) { OpenAnswers::ask(answer, isWanted); };
    // The gift is registered with its task before the invoice is processed, so that it is already
    // known when a result comes.
    Gifts::awaitPayment(m_task, m_gift);
    InvoiceManager::processInvoice(m_task);
    // The call ID given here is what onTransferReply() later uses to tell its own reply from
    // others.
    const bool isSent = m_transfer->start(
        [this](const QString& callID) { return InvoiceManager::sendPaymentToPayServer(m_task, callID); });
    if (!isSent)
        dataAs<GiftScreenData>()->isSent = false;
}

// While the password is awaited, its reward may be paid elsewhere.
void CreateGiftPopup::onQuestion()
{
    const auto answer = rewardedAnswer();
    // The order matters: endUnpaid() is reached just when a transfer runs for an answer that can
    // no longer be accepted. If it gives false, the popup stays and waits for the result.
    if (!answer || !m_transfer->isRunning() || OpenAnswers::mayAccept(*answer) || !InvoiceManager::endUnpaid())
        return;
    ToastMessage::display(Lang::questionResolved);
    close();
}

void CreateGiftPopup::onTransferWait() { setBusy(m_transfer->isRunning()); }

void CreateGiftPopup::onPaid(const std::shared_ptr<PayTaskVO>& task)
{
    // Compared by identity, so another task with the same receiver and sum does not finish this
    // popup.
    if (task && task == m_task)
        finish();
}

void CreateGiftPopup::onTransferReply(const PayRespond& respond)
{
    if (!m_transfer->isFor(respond.callID()))
        return;
    if (respond.hasTrialVersionError())
        dataAs<GiftScreenData>()->isSent = false; // the popup comes back after the questionnaire
    if (respond.hasNoAnswer) // it may have been paid, and another tap would pay twice
        close();
}

// --- Sent ---

std::shared_ptr<PurchaseBand> CreateGiftPopup::makeBand(int width) const
{
    const int height = bandHeight();
    const Gifts::Colours colours = Gifts::getColors(m_gift->type);
    auto band = make<PurchaseBand>(width);
    Graphics& ground = band->graphics();
    ground.beginLinearFill({0, 0}, QPointF(0, height), {{colours.top, 1, 0}, {colours.bottom, 1, 1}});
    ground.drawRect(0, 0, width, height);
    ground.endFill();

    const bool isMoney = m_gift->type == GiftType::MONEY_TRANSFER || m_gift->type == GiftType::FIXED_TIPS;
    if (!isMoney) {
        const auto confetti = make<Picture>(drawIcon(IconId::Confeti, width, height, true));
        confetti->setAlpha(confettiAlpha);
        band->addChild(confetti);
    }
    std::shared_ptr<Picture> gift;
    const auto icon = Gifts::getGiftImage(m_gift->type);
    if (icon && m_gift->type != GiftType::FIXED_TIPS) {
        gift = make<Picture>(makeIcon(*icon, int(1.5 * height), height - 2 * Config::MARGIN()));
        gift->setColour(ColourTransform::tint(colours.bottom, giftTint));
        band->addChild(gift);
    }
    band->addDoneMark(0.8, 0.4);
    band->addText(Amounts::signBefore(m_gift->currency) + Convert::numberText(m_gift->getValue()), 0.5, 1.4);
    // The end of this text limits how far left the gift may reach, so the gift is placed after it.
    const double textEnd = band->addText(isMoney ? Lang::theMoneyWasSent : Lang::theGiftWasSent, 0.3, 2.1);
    if (gift) {
        // A gift 200 wide on a band of 400 starts at 280, with 60 percent in sight. If text and
        // margin reach 320, it starts there and shows 80, still above the least of 50. At 360 just
        // 40 would be left, and it is hidden.
        const double left = std::max(width - giftInSight * gift->width(), textEnd + Config::MARGIN());
        gift->setPosition(int(left), int((height - gift->height()) / 2));
        gift->setVisible(width - left > leastInSight * gift->width());
    }
    return band;
}

QString CreateGiftPopup::totalText() const
{
    // The sum leaves the wallet, hence the minus, and includes the commission: a value of 10 with
    // 0.25 of commission gives 10.25.
    return '-' + Amounts::signBefore(m_gift->currency)
        + Amounts::cutToCents(Amounts::plus(m_gift->getValue(), commission()));
}

QString CreateGiftPopup::walletText(const PayRecord& wallet) const
{
    // Drops the first eight characters: 123456789012 is shown as ** 9012. A number of eight
    // characters or fewer leaves the stars alone.
    return QStringLiteral("** ") + wallet.text("ACCOUNT_NUMBER").mid(8);
}
