/*
 * Starts the parts of the chat engine and answers questions about chats, mostly from the records
 * in KnownChats and the list of allChats(). At start, WSClient is given functions through which it
 * asks about chats and passes messages on; the parts are initialised after that. The lookups
 * return null or false for a chat that is not known and change nothing. A call to the partner of
 * the open private chat is handed to ChatNeighbours.
 */
#include "sys/chatManager/ChatManager.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/Attachments.h"
#include "sys/chatManager/ChatMembers.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ChatPresence.h"
#include "sys/chatManager/ChatReading.h"
#include "sys/chatManager/ChatSettings.h"
#include "sys/chatManager/IncomingMessages.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/chatManager/LatestChats.h"
#include "sys/chatManager/MessageLikes.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/chatManager/OfflineChats.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/chatManager/OutgoingMessages.h"
#include "sys/chatManager/Strangers.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "utils/findFirst.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/users/ChatUserVO.h"

#include <algorithm>

namespace {
using Chat = ChatManager::Chat;

bool isManagedBy(const QString& chatUID, const QString& userUID)
{
    const Chat chat = KnownChats::find(chatUID);
    return chat && (chat->isOwner(userUID) || chat->isModerator(userUID));
}

// The staff of a company need not be among the members of its chats. The server tells who comes there and who writes.
bool isStaff(const ChatVO& chat, const QString& userUID)
{
    // Two sources, since either can miss someone: presence misses who wrote and left, the messages
    // miss who came and has not written. Only messages that the record holds at the moment count.
    const auto isHe = [&userUID](const auto& person) { return person->uid() == userUID; };
    const auto isHis = [&userUID](const auto& message) { return message->userUID() == userUID; };
    return chat.type() == ChatRoomType::COMPANY
        && (std::ranges::any_of(ChatManager::getOnlineUsers(chat.uid()), isHe)
            || std::ranges::any_of(chat.messages(), isHis));
}

// A channel names few of its readers, and a chat of two not the user himself, whose other phones are members, too.
bool isMember(const QString& chatUID, const QString& userUID)
{
    // In a known channel every uid passes, as does the user's own uid in any known chat; an
    // unknown chat gives false for all. The staff test stands last because it may walk through all
    // messages.
    const Chat chat = KnownChats::find(chatUID);
    return chat
        && (chat->type() == ChatRoomType::CHANNEL || userUID == Auth::uid() || chat->isOwner(userUID)
            || chat->getUser(userUID) || isStaff(*chat, userUID));
}

bool isGroup(const QString& chatUID)
{
    const Chat chat = KnownChats::find(chatUID);
    return chat && chat->type() == ChatRoomType::GROUP;
}

void introduce()
{
    // The four questions answered in this file look the chat up anew at each call, so they can be
    // handed over before any chat is known.
    WSClient::chats.isAnon = &ChatManager::isAnon;
    WSClient::chats.isOpen = &OpenChat::is;
    WSClient::chats.isManagedBy = &isManagedBy;
    WSClient::chats.isMember = &isMember;
    WSClient::chats.isGroup = &isGroup;
    WSClient::chats.onSent = &MessagesController::newLocalMessage;
    WSClient::chats.sendAgain = &MessagesController::sendTextMessages;
}
}

void ChatManager::init()
{
    // Comes first, so that WSClient has its functions by the time the parts below start.
    introduce();
    OpenChat::init();
    Strangers::init();
    LatestChats::init();
    OutgoingMessages::init();
    IncomingMessages::init();
    MessageLikes::init();
    ChatReading::init();
    ChatPresence::init();
    ChatMembers::init();
    ChatSettings::init();
    OfflineChats::init();
    Attachments::init();
}

Chat ChatManager::getChatByUID(const QString& uid) { return KnownChats::find(uid); }

Chat ChatManager::getChatByQuestionUID(const QString& questionUID)
{
    // Without this an empty uid would match the first chat whose questionID() is empty.
    if (questionUID.isEmpty())
        return nullptr;
    const auto isAboutIt = [&](const Chat& chat) { return chat->questionID() == questionUID; };
    const Chat listed = findFirst(allChats(), isAboutIt);
    // A listed chat wins; ChatNeighbours is asked only when the list has none about this question.
    return listed ? listed : ChatNeighbours::questions.chatAbout(questionUID);
}

Chat ChatManager::getChatWithUsersList(const QStringList& uids)
{
    // Guards first() below, which must not be called on an empty list. Two or more uids give null
    // as well, even if a group has exactly these members.
    if (uids.size() != 1)
        return nullptr;
    return findFirst(allChats(), [&](const Chat& chat) {
        // The type is tested before partner() is asked, so a group or company chat never matches,
        // even if the user sought is in it.
        const auto partner = chat->type() == ChatRoomType::PRIVATE ? chat->partner() : nullptr;
        return partner && partner->uid() == uids.first();
    });
}

bool ChatManager::isAnon(const QString& chatUID)
{
    const Chat chat = KnownChats::find(chatUID);
    const auto question = chat ? KnownChats::questionOf(*chat) : nullptr;
    // All three must hold: for an incognito question of somebody else the answer is false, as it
    // is when the chat or its question is not known.
    return question && question->incognito() && question->isMine();
}

void ChatManager::callToChatUser()
{
    // The one refusal that the user is told about; without an open private chat, or with a partner
    // in secret mode, the call just doesn't start.
    if (!WS::connected()) {
        DialogManager::alert({.title = Lang::textAttention, .text = Lang::checkNetworkStatus});
        return;
    }
    const Chat chat = getCurrentChat();
    const auto partner = chat && chat->type() == ChatRoomType::PRIVATE ? chat->partner() : nullptr;
    if (!partner || partner->secretMode())
        return;
    const auto back = make<ScreenData>();
    // Only backScreenData is taken from this object; the screen to return to after the call is set
    // to ChatScreen below.
    MobileGui::setBackToMainScreen(*back);
    ChatNeighbours::placeCall({.userUID = partner->uid(),
        .backScreen = &Screens::ChatScreen,
        .backScreenData = back->backScreenData,
        .name = partner->name(),
        .avatar = partner->avatarURL()});
}
