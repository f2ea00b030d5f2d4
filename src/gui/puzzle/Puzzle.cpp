/*
 * Shows a locked picture as a puzzle and sells it. The Puzzle functions forward to one
 * PuzzleTable, made at the first openPuzzle; setStage has to come before that, and add works on an
 * open table. A tap to buy leads through the dialog, the account check and the payment, step by
 * step through callbacks and signals. Payment turns the chat message into a picture message, tells
 * the seller and hands the picture to LightBox. Sales stay listed after closing, so a payment that
 * ends late is still carried through.
 */
#include "gui/puzzle/Puzzle.h"

#include "gui/lightbox/LightBox.h"
#include "gui/lightbox/LightBoxLoad.h"
#include "gui/puzzle/PuzzleGame.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/overlays/Overlays.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PaidMessage.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/signals/follow.h"
#include "sys/ws/WSClient.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/chat/PuzzleMessageVO.h"

#include <cmath>

namespace {
constexpr PuzzleBoard::Shape shape {.columns = 3, .rows = 4, .cellsToOpen = 6};
constexpr double slideSeconds = 0.5;
constexpr double secondsBeforePlaceholder = 12;
constexpr int framesBeforeBuying = 2; // the dialog goes first
// The answer counts from 1: CANCEL is 1, BUY is 2.
constexpr int buyButton = 2;

// Null as soon as one link is missing, which offer takes as not for sale.
std::shared_ptr<PuzzleMessageVO> priceOf(const PayTaskVO& task)
{
    const auto payload = task.messageVO ? task.messageVO->systemMessageVO() : nullptr;
    return payload ? payload->puzzleVO() : nullptr;
}

// What a purchase needs of its message, whose record ends with its page of the chat: the money may come later.
struct PuzzleSale {
    std::weak_ptr<PayTaskVO> task {};
    PaidMessage message {};
    QString sellerUID {};
    QString paidText {};
};

// From now on everybody in the chat sees the picture itself.
QString paidMessage(const ChatMessageVO& message, const PuzzleMessageVO& price)
{
    // Not null here: offer has reached a price through the same systemMessageVO before it calls
    // this.
    const auto& picture = message.systemMessageVO();
    // The id and the original size go as one text: file f7 of 800 by 600 becomes f7,800,600.
    return ChatSystemMsgVO::write({
        {"method", ChatSystemMsgVO::METHOD_FILE_SENDED},
        {"type", ChatSystemMsgVO::TYPE_FILE},
        {"title", message.name()},
        {"fileType", ChatSystemMsgVO::FILETYPE_PUZZLE_CRYPTED},
        {"additionalData",
            QStringLiteral("%1,%2,%3")
                .arg(picture->fileID())
                .arg(picture->originalImageWidth())
                .arg(picture->originalImageHeight())},
        {"puzzleData", QJsonObject {{"amount", price.amount}, {"currency", price.currency}, {"isPaid", true}}},
    });
}

// In a secret chat neither call gives the buyer's login: the text and user_name both carry the
// incognito word. Otherwise the text leaves with the {name} mark in it, and user_name holds the
// login.
void tellSeller(const PuzzleSale& sale)
{
    const QStringList seller {sale.sellerUID};
    const bool isSecret = ChatManager::isAnon(sale.message.chatUID);
    const QString incognito = Lang::textIncognito;
    WSClient::call_pushToUser(seller, "custom", "42.caf",
        {{"chatUID", sale.message.chatUID}, {"type", "text"},
            {"text", (isSecret ? incognito : "{name}") + " bought your puzzle"}});
    WSClient::call_blackHole(seller, WSMethodType::PUZZLE_PAID,
        {{"chatUID", sale.message.chatUID}, {"user_uid", Auth::uid()},
            {"user_name", isSecret ? incognito : Auth::login()}});
}

// One serves the whole run.
class PuzzleTable : public Object {
public:
    PuzzleTable(Stage* stage, const std::shared_ptr<Sprite>& layer)
        : m_stage(stage)
        , m_layer(layer)
    {
    }

    void open();
    void add(const Puzzle::Item& item);
    void close(bool useAnimation, double delaySeconds);
    bool isOpen() const { return m_isOpen; }
    void setSize(int width, int height) { m_game->setSize(width, height); }
    void activate();
    void deactivate() { m_game->deactivate(); }

protected:
    void construct() override;

private:
    // The picture
    void onPicture(const QString& url, ImageUse& picture, bool success);
    void showPlaceholder();
    void cancelLoad();

    // Buying
    void onBuyTap();
    void onAnswer(int button);
    void buy();
    void onAccountChecked();
    void onPaymentStart();
    void onPaymentEnd();
    void onPaid(const std::shared_ptr<PayTaskVO>& task);
    void showWhole();
    void followMessage(bool on);
    const PaidMessage* offered() const;
    void onMessagesChanged();
    void onMessageRemoved(const QJsonObject& removal);
    void offer(const std::shared_ptr<PayTaskVO>& task);
    const PuzzleSale* saleOf(const std::shared_ptr<PayTaskVO>& task) const;

    void onBack() { close(true, 0); }
    void onClosed();

    Stage* m_stage;
    std::shared_ptr<Sprite> m_layer;
    std::shared_ptr<PuzzleGame> m_game {};
    Puzzle::Item m_item {};
    std::vector<PuzzleSale> m_sales {}; // offered in this run
    // False from the start of the closing slide on, not from its end.
    bool m_isOpen = false;
    bool m_isPaying = false; // the payment has the screen
};

void PuzzleTable::construct()
{
    m_game = make<PuzzleGame>();
    m_game->backButtonCallback = bind<&PuzzleTable::onBack>(this);
    m_game->buyButtonCallback = bind<&PuzzleTable::onBuyTap>(this);
    m_game->dialogCallback = bind<&PuzzleTable::onBuyTap>(this);
    m_layer->addChild(m_game);
    // A payment may end after its puzzle was closed.
    InvoiceManager::S_PAY_TASK_COMPLETED.add(bind<&PuzzleTable::onPaid>(this));
}

// --- Opening and closing ---

void PuzzleTable::open()
{
    m_isOpen = true;
    m_game->clearGame();
    m_game->show();
    m_game->activate();
    // A closing slide may still run; its end would call onClosed and hide the game just opened.
    Tween::stop(m_game.get());
    m_game->setY(m_stage->height());
    Tween::to(m_game, {.time = slideSeconds, .ease = Ease::QuintInOut, .y = 0});
    InvoiceManager::S_STOP_PROCESS_INVOICE.add(bind<&PuzzleTable::onPaymentEnd>(this));
    followMessage(true);
    Puzzle::S_PUZZLE_OPENED.invoke();
}

// Further calls find m_isOpen false and do nothing. The signals of the shown puzzle are unhooked,
// while m_sales is kept and S_PAY_TASK_COMPLETED stays hooked.
void PuzzleTable::close(bool useAnimation, double delaySeconds)
{
    if (!std::exchange(m_isOpen, false))
        return;
    // Needs the url, so it comes before m_item is emptied.
    cancelLoad();
    m_item = {};
    m_isPaying = false;
    followMessage(false);
    InvoiceManager::S_STOP_PROCESS_INVOICE.remove(bind<&PuzzleTable::onPaymentEnd>(this));
    InvoiceManager::S_START_PROCESS_INVOICE.remove(bind<&PuzzleTable::onPaymentStart>(this));
    InvoiceManager::S_STOP_PREPROCESS_INVOICE.remove(bind<&PuzzleTable::onAccountChecked>(this));
    m_game->deactivate();
    Tween::stop(m_game.get());
    Tween::to(m_game,
        {
            .time = useAnimation ? slideSeconds : 0,
            .delay = delaySeconds,
            .ease = Ease::QuintInOut,
            .y = m_stage->height(),
            .onEnd = bind<&PuzzleTable::onClosed>(this),
        });
}

// S_PUZZLE_CLOSED comes after the slide, whereas S_PUZZLE_OPENED is told while the game still
// slides in.
void PuzzleTable::onClosed()
{
    m_game->hide();
    m_game->clearGame();
    Puzzle::S_PUZZLE_CLOSED.invoke();
}

// While the payment has the screen, a call to activate is passed over; onPaymentEnd activates the
// game itself.
void PuzzleTable::activate()
{
    if (m_isOpen && !m_isPaying)
        m_game->activate();
}

// --- The picture ---

void PuzzleTable::add(const Puzzle::Item& item)
{
    // An answer or a placeholder meant for the item before must not land on this one.
    cancelLoad();
    m_item = item;
    offer(item.task);
    m_game->setTitle(item.name);
    ImageManager::awaitImage(m_item.url, m_item.size, bind<&PuzzleTable::onPicture>(this));
}

void PuzzleTable::cancelLoad()
{
    Delayed::cancel(bind<&PuzzleTable::showPlaceholder>(this));
    ImageManager::cancelLoad(m_item.url, bind<&PuzzleTable::onPicture>(this));
}

// Tells three cases apart: no picture starts the wait for the placeholder, a picture without
// success is a preview under the preloader, and one with success starts the game. A later answer
// within the 12 seconds cancels the placeholder. Answers for another url are passed over.
void PuzzleTable::onPicture(const QString& url, ImageUse& picture, bool success)
{
    if (url != m_item.url || !m_isOpen)
        return;
    Delayed::cancel(bind<&PuzzleTable::showPlaceholder>(this));
    if (!picture)
        return Delayed::seconds(secondsBeforePlaceholder, bind<&PuzzleTable::showPlaceholder>(this));
    ImageUse readable = m_item.crypt ? LightBoxLoad::descrambled(picture) : std::move(picture);
    if (success) {
        m_game->setupGame(url, std::move(readable), shape);
    } else if (readable) {
        m_game->setupPreview(std::move(readable));
        m_game->showPreloader(); // the whole is on its way
    }
}

void PuzzleTable::showPlaceholder()
{
    // The shorter side, so that the square fits: 600 on a stage of 600 by 900.
    const int side = int(std::min(m_stage->width(), m_stage->height()));
    m_game->setupPreview(ImageUse(drawIcon(IconId::EmptyImage, side, side)));
}

// --- Buying ---

void PuzzleTable::offer(const std::shared_ptr<PayTaskVO>& task)
{
    const auto price = task ? priceOf(*task) : nullptr;
    if (!price)
        return;
    // Drops sales whose task is gone and an earlier one of this task, so a task has one sale at
    // most.
    std::erase_if(m_sales, [&](const PuzzleSale& sale) { return sale.task.expired() || sale.task.lock() == task; });
    const ChatMessageVO& message = *task->messageVO;
    const QString paidText = paidMessage(message, *price);
    m_sales.push_back({task, PaidMessage::of(message), message.userUID(), paidText});
    task->sequel.message = {message.chatUID(), message.id(), paidText};
}

// Gives a pointer into m_sales, good until the next offer changes the vector.
const PuzzleSale* PuzzleTable::saleOf(const std::shared_ptr<PayTaskVO>& task) const
{
    const auto sale = std::ranges::find_if(m_sales, [&](const PuzzleSale& each) { return each.task.lock() == task; });
    // An expired sale locks to null and would match a null task, so null is refused here.
    return task && sale != m_sales.end() ? &*sale : nullptr;
}

void PuzzleTable::onBuyTap()
{
    const auto& task = m_item.task;
    if (!task || !(task->amount > 0) || task->currency.isEmpty())
        return;
    DialogManager::alert({
        .title = Lang::imageIsLocked,
        .text = LangManager::replace(
            Lang::regExtValue, Lang::imageIsLockedBody, {Convert::numberText(task->amount), task->currency}),
        .buttons = {Lang::CANCEL, Lang::BUY},
        .callback = answerTo<&PuzzleTable::onAnswer>(this),
    });
}

void PuzzleTable::onAnswer(int button)
{
    if (button == buyButton)
        Delayed::frames(framesBeforeBuying, bind<&PuzzleTable::buy>(this));
}

void PuzzleTable::buy()
{
    // The puzzle may have been closed in the two frames since the answer; m_item.task is then null
    // and there is no sale.
    const PuzzleSale* sale = saleOf(m_item.task);
    if (!sale || InvoiceManager::isPreProcessing())
        return;
    if (InvoiceManager::hasTransactionWithChatMessageID(sale->message.id))
        return InvoiceManager::tellTransaction(sale->message.id);
    m_game->showPreloader();
    // Hooked before the call, so that a signal given within it is not missed.
    InvoiceManager::S_STOP_PREPROCESS_INVOICE.add(bind<&PuzzleTable::onAccountChecked>(this));
    InvoiceManager::S_START_PROCESS_INVOICE.add(bind<&PuzzleTable::onPaymentStart>(this));
    InvoiceManager::preProcessInvoce(m_item.task);
}

// S_START_PROCESS_INVOICE stays hooked, as the payment follows this check; onPaymentEnd or close
// unhooks it.
void PuzzleTable::onAccountChecked()
{
    InvoiceManager::S_STOP_PREPROCESS_INVOICE.remove(bind<&PuzzleTable::onAccountChecked>(this));
    m_game->hidePrelaoder();
}

void PuzzleTable::onPaymentStart()
{
    m_isPaying = true;
    m_game->hide();
}

// m_isPaying tells whether the payment had taken the screen; if not, the game was not hidden and
// nothing has to come back.
void PuzzleTable::onPaymentEnd()
{
    InvoiceManager::S_START_PROCESS_INVOICE.remove(bind<&PuzzleTable::onPaymentStart>(this));
    if (!std::exchange(m_isPaying, false))
        return;
    m_game->show();
    m_game->hidePrelaoder();
    m_game->activate();
}

// Hears of completed tasks also with the puzzle closed, and passes over those without a sale here.
// Marking the price, changing the message and telling the seller do not depend on what is shown;
// the whole picture opens only if its puzzle is still open.
void PuzzleTable::onPaid(const std::shared_ptr<PayTaskVO>& task)
{
    const PuzzleSale* sale = saleOf(task);
    if (!sale)
        return;
    if (const auto price = priceOf(*task))
        price->isPaid = true;
    ChatManager::updatePuzzle(
        sale->paidText, {.messageId = sale->message.id, .chatUID = sale->message.chatUID, .untilItLeft = true});
    tellSeller(*sale);
    const PuzzleSale* shown = m_isOpen ? saleOf(m_item.task) : nullptr;
    // Compared by message and not by task, since one message may have been offered again under
    // another task.
    if (shown && shown->message.id == sale->message.id)
        showWhole();
}

void PuzzleTable::followMessage(bool on)
{
    follow(ChatManager::S_MESSAGE_UPDATED, bind<&PuzzleTable::onMessagesChanged>(this), on);
    follow(ChatManager::S_MESSAGES, bind<&PuzzleTable::onMessagesChanged>(this), on);
    follow(WSClient::S_CHAT_MSG_REMOVED, bind<&PuzzleTable::onMessageRemoved>(this), on);
}

// A payment that is under way tells its end itself.
const PaidMessage* PuzzleTable::offered() const
{
    const PuzzleSale* sale = saleOf(m_item.task);
    return sale && !InvoiceManager::hasTransactionWithChatMessageID(sale->message.id) ? &sale->message : nullptr;
}

// Another has bought it, or the user on his second phone.
void PuzzleTable::onMessagesChanged()
{
    if (const PaidMessage* message = offered(); message && message->hasChanged())
        showWhole();
}

void PuzzleTable::onMessageRemoved(const QJsonObject& removal)
{
    if (const PaidMessage* message = offered(); message && message->id == Convert::toNumber(removal["id"]))
        close(true, 0);
}

// m_item is read before close empties it, and m_isPaying goes to false before stopProcessInvoice,
// whose signal could otherwise make onPaymentEnd show the game again.
void PuzzleTable::showWhole()
{
    LightBox::add({
        .url = m_item.url,
        .crypt = m_item.crypt,
        .size = m_item.size,
        .name = m_item.name,
        .smallPreview = m_item.smallPreview,
    });
    LightBox::show(m_item.url, m_item.name, true);
    m_isPaying = false; // the game does not come back
    InvoiceManager::stopProcessInvoice();
    close(false, 0);
}

struct PuzzlePlace {
    Stage* stage = nullptr;
    std::shared_ptr<Sprite> layer {};
    std::shared_ptr<PuzzleTable> table {};
};

PuzzlePlace& puzzlePlace()
{
    static auto* place = new PuzzlePlace;
    return *place;
}

const std::shared_ptr<PuzzleTable>& table() { return puzzlePlace().table; }
}

void Puzzle::setStage(Stage* stage, const std::shared_ptr<Sprite>& layer)
{
    if (!stage || !layer)
        return;
    // Leaves table null, so a second call lets go of the table made before, and the next
    // openPuzzle makes one on the new layer.
    puzzlePlace() = {stage, layer};
    Overlays::set(Overlays::Puzzle,
        {
            .isOpen = &Puzzle::isOpened,
            .close = [] { closePuzzle(); },
            .activate = [] { table()->activate(); },
            .deactivate = [] { table()->deactivate(); },
        });
}

void Puzzle::setSize(int width, int height)
{
    if (table())
        table()->setSize(width, height);
}

void Puzzle::openPuzzle()
{
    PuzzlePlace& place = puzzlePlace();
    if (!place.stage)
        return;
    if (!place.table)
        place.table = make<PuzzleTable>(place.stage, place.layer);
    place.table->open();
}

// Without an open table the item is dropped, not kept for later, so openPuzzle comes first.
void Puzzle::add(const Item& item)
{
    if (isOpened())
        table()->add(item);
}

void Puzzle::closePuzzle(bool useAnimation, double delaySeconds)
{
    if (table())
        table()->close(useAnimation, delaySeconds);
}

bool Puzzle::isOpened() { return table() && table()->isOpen(); }
