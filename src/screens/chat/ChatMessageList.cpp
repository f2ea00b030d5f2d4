/*
 * Shows the current chat's messages in a scrolling list and decides, at each change, whether the
 * view follows the end or stays where the user reads. Whole pages go through rowsOf(), which adds
 * day rows and notices; single messages are appended and carry on from the last day. While a
 * finger is on the list, a new page or a move to the end is put off, and onLeft() makes up for it
 * after the release. Pulling the list down far enough asks ChatManager for older messages, and
 * showOlder() or onLoadEnd() ends that wait.
 */
#include "screens/chat/ChatMessageList.h"

#include "Config.h"
#include "data/ChatSystemMessageData.h"
#include "data/DayRow.h"
#include "gui/components/Preloader.h"
#include "gui/list/renderers/ListChatItem.h"
#include "gui/topBar/TopBarScreen.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/chatManager/ChatManager.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

namespace {
constexpr double secondsUntilSpinner = 1.5;
constexpr double fadeTime = 0.7;
constexpr int nearBottom = 100; // pixels
constexpr double secondsUntilMenu = 0.2; // at most
const QStringList imageFields {QStringLiteral("avatarForChat"), QStringLiteral("imageThumbURLWithKey")};
const QStringList fadingFields {QStringLiteral("imageThumbURLWithKey")};

// How far the spinner comes down before letting go loads older messages.
int pullLimit() { return Config::fingers(2.5); }

// Always odd, so that it turns about a whole pixel.
int historySpinnerSide() { return Config::fingers(0.6) | 1; }
}

void ChatMessageList::construct()
{
    Sprite::construct();
    m_list = make<List>("Chat");
    m_list->S_MOVING.add(bind<&ChatMessageList::onMove>(this));
    m_list->S_UP.add(bind<&ChatMessageList::onRelease>(this));
    m_list->S_STOPED.add(bind<&ChatMessageList::onStop>(this));
    addChild(m_list->view());
}

void ChatMessageList::place(int top, int width, int height)
{
    // Asked before the resize, because the end offset depends on the height of the list.
    const bool wasAtBottom = isAtBottom();
    const QSize stage = Stage::current()->size();
    // On the first call the old size is a default QSize with width -1, so no refresh follows.
    const QSize before = std::exchange(m_stage, stage);
    m_list->view()->setY(top);
    m_list->setWidthAndHeight(width, height, !wasAtBottom);
    if (stage.width() == before.width() && stage.height() != before.height())
        m_list->refresh(true); // pictures follow the height
    // A new height moves the end, so a glide under way is started again towards the new one.
    if (m_glidesToBottom)
        glideToBottom();
    else if (wasAtBottom)
        m_list->scrollBottom();
    if (m_spinner)
        m_spinner->setPosition(width / 2, top + height / 2);
}

void ChatMessageList::leaveAbove(int pixels)
{
    if (std::exchange(m_roomAbove, pixels) == pixels)
        return;
    // The distance to the end of the content is kept, so the messages stay put while room is added
    // above them. With an inner height of 2000 and an offset of -1500 it is 500; if the room makes
    // the height 2040, the offset becomes -1540.
    const double fromBottom = m_list->innerHeight() + m_list->getBoxY();
    m_list->setStartVerticalSpace(pixels);
    m_list->setBoxY(fromBottom - m_list->innerHeight());
}

// --- Messages ---

void ChatMessageList::show()
{
    stopWaiting();
    if (!std::exchange(m_hasMessages, true)) {
        m_list->view()->setAlpha(0);
        Tween::to(m_list->view(), {.time = fadeTime, .alpha = 1});
    }
    const auto chat = ChatManager::getCurrentChat();
    // Without messages there may be a notice that no longer holds.
    if (!chat || (!m_hash.isEmpty() && chat->lastMessagesHash == m_hash && !chat->messages().empty()))
        return;
    // Replacing the rows would pull them from under the finger. m_hash is not yet updated here, so
    // when onLeft() calls show() again the page is not mistaken for the one on show.
    m_showsLater = m_list->isTouched() && !m_list->getStock().empty();
    if (m_showsLater)
        return;
    m_hash = chat->lastMessagesHash;
    const List::Rows rows = rowsOf(*chat);
    // Away from the end, a row that is also in the new page serves as anchor. If it lies at 900
    // with the list at -800, its place is 100, and it is scrolled back to 100 after the exchange.
    // Without such a row the list goes to its end.
    const auto read = isAtBottom(nearBottom) ? nullptr : m_list->firstStaying(rows);
    const int place = read ? int(read->y() + m_list->getBoxY()) : 0;
    m_list->putData(rows, rendererOf<ListChatItem>, imageFields, fadingFields);
    if (!read || !m_list->scrollToItem(read->data(), place))
        m_list->scrollBottom();
}

void ChatMessageList::showOlder()
{
    stopWaiting();
    endHistoryLoad();
    m_hasMessages = true;
    m_hash.clear(); // the newest page alone is another list now
    refill();
}

void ChatMessageList::refill()
{
    if (const auto chat = ChatManager::getCurrentChat())
        m_list->updateData(rowsOf(*chat), rendererOf<ListChatItem>, imageFields, List::Stays::End);
}

List::Rows ChatMessageList::rowsOf(const ChatVO& chat)
{
    // Days are counted afresh for the whole page. Afterwards m_day holds the day of its last day
    // row, from which add() carries on.
    m_day = {};
    List::Rows rows;
    for (const Message& message : chat.messages()) {
        if (const auto day = newDay(*message, rows.empty()))
            rows.push_back(day);
        rows.push_back(message);
    }
    rows.insert(rows.end(), m_notices.begin(), m_notices.end());
    return rows;
}

// The row that goes in front of the message; null on the day of the one above.
std::shared_ptr<DayRow> ChatMessageList::newDay(const ChatMessageVO& message, bool isFirst)
{
    const QDate day = message.date().date();
    // An app row gets a day row only when it is the first of all. Otherwise it leaves m_day alone,
    // so the next ordinary message can still bring its day.
    if (!day.isValid() || day == m_day || (message.isAppRow() && !isFirst))
        return nullptr;
    m_day = day;
    return make<DayRow>(day);
}

void ChatMessageList::add(const Message& message)
{
    // Whether to follow, and the old end, must be taken before anything is appended, since each
    // new row moves the end.
    const bool follows = m_endInHand || isAtBottom(nearBottom);
    const double end = endOffset();
    // Index of the row that was last until now, still right if a day row is put in between. In an
    // empty list it is -1, which tells newDay() that the message is the first.
    const int above = int(m_list->getStock().size()) - 1;
    if (const auto day = newDay(*message, above < 0))
        append(day);
    append(message);
    m_list->updateItemByIndex(above); // no longer the last one
    if (message->isOwn())
        glideToBottom();
    else if (follows)
        followEnd(end);
}

// Where the list stands at its end.
double ChatMessageList::endOffset() const { return m_list->height() - m_list->innerHeight(); }

// The messages stay in the user's hand as long as he has a finger on them.
void ChatMessageList::followEnd(double endBefore)
{
    // Only the first offset is kept: when several messages come during one touch, the end before
    // the first of them is what the user was looking at.
    if (!m_list->isTouched())
        glideToBottom();
    else if (!m_endInHand)
        m_endInHand = endBefore;
}

// A tap or a hold may open a menu a moment after the finger has left.
void ChatMessageList::letGo()
{
    if (m_endInHand || m_showsLater)
        Delayed::seconds(secondsUntilMenu, bind<&ChatMessageList::onLeft>(this));
}

void ChatMessageList::onLeft()
{
    // Touched again within the delay: the next release starts it anew.
    if (m_list->isTouched())
        return;
    // A flick may still be running, and a new page would cut it short, so the check repeats until
    // the list rests.
    if (m_showsLater && m_list->getScrolling())
        return letGo();
    const auto end = std::exchange(m_endInHand, {});
    // Scrolling back to older messages raises the offset. With an old end of -1000, a list at -950
    // is 50 away and follows; at -850 it is 150 away, so the user has moved off and stays there.
    const bool follows = end && m_list->getBoxY() - *end <= nearBottom;
    // The page goes in first, so that the glide aims at the end of the new rows.
    if (std::exchange(m_showsLater, false))
        show();
    if (follows)
        glideToBottom();
}

void ChatMessageList::glideToBottom()
{
    m_endInHand.reset();
    m_list->scrollBottom(true);
    // True only if a movement has really begun, because onStop() is what clears it again.
    m_glidesToBottom = m_list->getScrolling();
}

void ChatMessageList::onStop() { m_glidesToBottom = false; }

void ChatMessageList::append(const std::shared_ptr<Object>& row)
{
    m_list->appendItem(row, rendererOf<ListChatItem>, imageFields, true);
}

// An invoice that was paid grows, below the composer if it is the last message.
void ChatMessageList::update(const Message& message)
{
    const bool wasAtBottom = isAtBottom();
    const double end = endOffset();
    m_list->updateItem(message);
    // Content that fits into the view has no end to scroll to.
    if (wasAtBottom && m_list->innerHeight() > m_list->height())
        followEnd(end);
}

// A PIN makes long texts of short notices, or the reverse.
void ChatMessageList::updateAll()
{
    const bool wasAtBottom = isAtBottom();
    if (wasAtBottom)
        m_list->scrollBottom(); // while it moves, nothing is measured
    m_list->refresh(true);
    if (wasAtBottom)
        m_list->scrollBottom();
}

// A notice may grow by names that have become known.
void ChatMessageList::updateNames()
{
    const auto namesSomebody = [](const auto& item) {
        const auto message = item->template dataAs<ChatMessageVO>();
        const QString type = message ? message->typeEnum() : QString();
        return type == QLatin1String(ChatSystemMsgVO::TYPE_CHAT_SYSTEM)
            || type == QLatin1String(ChatSystemMsgVO::TYPE_INVOICE);
    };
    if (std::ranges::any_of(m_list->getStock(), namesSomebody))
        updateAll();
    else
        m_list->refresh();
}

void ChatMessageList::updateDays()
{
    if (!m_list->getStock().empty())
        refill();
}

// The offset minus the end offset is what still lies below the view. With a height of 600 and 2000
// of content the end is at -1400, so a list at -1350 is 50 pixels short: not at the bottom with
// tolerance 0, but there with nearBottom.
bool ChatMessageList::isAtBottom(int tolerance) const
{
    return m_glidesToBottom || m_list->getBoxY() - endOffset() <= tolerance;
}

// --- Notices ---

void ChatMessageList::addNotice(const std::shared_ptr<ChatSystemMessageData>& notice)
{
    const auto isAlike = [&](const Message& row) { return row->systemMessage->type == notice->type; };
    if (std::ranges::any_of(m_notices, isAlike))
        return;
    const auto row = make<ChatMessageVO>();
    row->systemMessage = notice;
    // rowsOf() puts only these kept rows back, and the check above knows only them, so notices
    // without a type may be added repeatedly.
    if (!notice->type.isEmpty())
        m_notices.push_back(row);
    const int above = int(m_list->getStock().size()) - 1;
    const double end = endOffset();
    append(row);
    m_list->updateItemByIndex(above);
    followEnd(end);
}

void ChatMessageList::forgetNotice(const QString& type)
{
    std::erase_if(m_notices, [&](const Message& row) { return row->systemMessage->type == type; });
}

// --- Waiting ---

void ChatMessageList::awaitMessages()
{
    if (!m_hasMessages)
        Delayed::seconds(secondsUntilSpinner, bind<&ChatMessageList::showSpinner>(this));
}

void ChatMessageList::showSpinner()
{
    if (!m_spinner) {
        m_spinner = make<Preloader>();
        m_spinner->setPosition(m_list->width() / 2, m_list->view()->y() + m_list->height() / 2);
        addChild(m_spinner);
    }
    m_spinner->show(false);
}

void ChatMessageList::stopWaiting()
{
    // The spinner may still be due rather than visible; without this it would turn up over
    // messages that have already come.
    Delayed::cancel(bind<&ChatMessageList::showSpinner>(this));
    if (m_spinner)
        m_spinner->hide();
}

void ChatMessageList::giveUp()
{
    // Also keeps a later activate() from starting the wait again, and lets the next page appear
    // without the fade.
    m_hasMessages = true;
    stopWaiting();
}

void ChatMessageList::onLoadStart()
{
    if (m_spinner)
        m_spinner->show(false);
    else if (m_list->getStock().empty()) // this phone has kept nothing of the chat
        Delayed::seconds(secondsUntilSpinner, bind<&ChatMessageList::showSpinner>(this));
}

void ChatMessageList::onLoadEnd()
{
    stopWaiting();
    endHistoryLoad();
}

// --- Older messages ---

void ChatMessageList::onMove(double offset)
{
    // Once a spinner exists, offsets of 0 and below still pass, so that pushing the list back
    // hides it and takes back the wish to load.
    if (m_isLoadingHistory || (offset <= 0 && !m_historySpinner))
        return;
    const int barHeight = TopBarScreen::trueHeight();
    // With a bar of 100, a finger of 80 and a limit of 200, an offset of 50 gives 70. Beyond an
    // offset of 180 letting go loads, and the spinner comes down no further than 200.
    const int pulled = int(barHeight + offset) - Config::FINGER_SIZE();
    m_loadsOnRelease = offset > 0 && pulled > pullLimit();
    const int way = std::min(pulled, pullLimit());
    if (!m_historySpinner) {
        m_historySpinner = make<Preloader>(historySpinnerSide(), IconId::ListLoaderShape);
        addChild(m_historySpinner);
    }
    m_historySpinner->show(true, false);
    m_historySpinner->setVisible(offset > 0);
    m_historySpinner->setRotation(way * 100.0 / Config::FINGER_SIZE());
    m_historySpinner->setPosition(
        m_list->width() / 2, m_list->view()->y() - barHeight + way + historySpinnerSide() / 2);
}

void ChatMessageList::onRelease()
{
    letGo();
    // The flag is set by onMove() alone, which makes the spinner in the same call, so from here on
    // there is one.
    if (!std::exchange(m_loadsOnRelease, false))
        return;
    const auto chat = ChatManager::getCurrentChat();
    if (!chat || chat->messages().empty() || chat->isHistoryLoaded()) {
        m_historySpinner->hide();
        return;
    }
    // Makes onMove() leave the spinner where it is until endHistoryLoad().
    m_isLoadingHistory = true;
    m_historySpinner->startAnimation();
    ChatManager::loadChatHistorycalMessages();
}

void ChatMessageList::endHistoryLoad()
{
    if (std::exchange(m_isLoadingHistory, false))
        m_historySpinner->hide();
}

// --- Life ---

void ChatMessageList::activate()
{
    m_list->activate();
    awaitMessages();
}

void ChatMessageList::deactivate()
{
    m_endInHand.reset(); // what was held has opened a menu
    m_list->deactivate();
}

void ChatMessageList::dispose()
{
    stopWaiting();
    for (const auto& spinner : {m_spinner, m_historySpinner})
        if (spinner)
            spinner->dispose();
    m_list->dispose();
    removeFromParent();
}
