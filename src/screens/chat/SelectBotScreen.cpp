/*
 * Loads the list of bots, shows those that can be added to the chat, and adds the tapped one. A
 * channel is served by the bot manager, whose answer comes through a shared signal and is matched
 * by request id; other chats go through AddToChat. The screen is locked from the tap on, and a
 * successful addition leads back.
 */
#include "screens/chat/SelectBotScreen.h"

#include "gui/list/ListUpdater.h"
#include "gui/list/renderers/ListChatUsers.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "screens/chat/AddToChat.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatPickerData.h"
#include "vo/users/ChatUserlistModel.h"

void SelectBotScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ListScreen::initScreen(data);
    _params.title = QStringLiteral("Select bot screen");
    const auto picker = dataAs<ChatPickerData>();
    m_chat = picker ? picker->chat : nullptr;
    topBar()->setData(picker && !picker->title.isEmpty() ? picker->title : QString(Lang::addBot));
    if (m_chat)
        dependOn(m_chat);
    // Both signals are joined before the first request, so an answer that comes at once is not
    // missed. After a reconnection the bots are asked for again.
    hear<BotManager::S_BOTS>(bind<&SelectBotScreen::onBots>(this));
    hear<WS::S_CONNECTED>(&BotManager::getAllBots);
    setIsWaiting(true);
    BotManager::getAllBots();
}

// --- Rows ---

void SelectBotScreen::onBots(const std::shared_ptr<BotManager::Bots>& bots)
{
    // A null list keeps what is shown, and the screen goes on waiting if it was.
    if (!bots)
        return;
    // Stored before the refill, because fill() reads the bots without a null check.
    m_bots = bots;
    setIsWaiting(false);
    updater()->refill();
}

void SelectBotScreen::fill()
{
    List::Rows rows;
    // A bot for which rowOf() gives no row is left out of the list.
    for (const auto& bot : *m_bots)
        if (const auto row = AddToChat::rowOf(bot->userVO(), m_chat.get()))
            rows.push_back(row);
    list()->updateData(rows, rendererOf<ListChatUsers>, {"avatarURL"});
}

// --- Adding ---

void SelectBotScreen::onItemTap(const std::shared_ptr<Object>& record, int)
{
    const auto row = std::dynamic_pointer_cast<ChatUserlistModel>(record);
    if (!row)
        return;
    setIsLocked(true);
    if (!m_chat)
        return ApplicationErrors::add("empty data");
    if (m_chat->type() == ChatRoomType::CHANNEL)
        return addToChannel(row->contact->uid());
    // Held as a member so that it lives on after this method returns; it gets onBack() to call.
    m_addition = make<AddToChat>(_data, bind<&SelectBotScreen::onBack>(this));
    m_addition->add(m_chat->uid(), {row->contact->uid()});
}

void SelectBotScreen::addToChannel(const QString& botUID)
{
    // The id must be set and the signal joined before the request goes out, or the answer could
    // not be recognized.
    m_requestId = AddToChat::newRequestId();
    BotManager::S_BOT_ADDED_TO_CHAT.add(bind<&SelectBotScreen::onAddedToChannel>(this));
    BotManager::addBotToChannel(m_chat->uid(), botUID, m_requestId);
}

void SelectBotScreen::onAddedToChannel(const BotManager::Added& answer)
{
    // The signal also brings answers to other requests; those leave the lock and the listener as
    // they are.
    if (answer.requestId != m_requestId)
        return;
    BotManager::S_BOT_ADDED_TO_CHAT.remove(bind<&SelectBotScreen::onAddedToChannel>(this));
    // Unlocked on failure too, so the user can tap another bot.
    setIsLocked(false);
    ToastMessage::display(answer.success ? Lang::botAdded : Lang::cantAddUsersToChat);
    if (answer.success)
        onBack();
}

void SelectBotScreen::dispose()
{
    if (_isDisposing)
        return;
    // The screen may close while an addition is still under way, so both the helper and the
    // channel listener are dropped here.
    m_addition = nullptr;
    BotManager::S_BOT_ADDED_TO_CHAT.remove(bind<&SelectBotScreen::onAddedToChannel>(this));
    ListScreen::dispose();
}
