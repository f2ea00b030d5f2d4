/*
 * Puts together the rows of the chat list for the wanted types: local chats, the account row, the
 * other chats in the order of allChats(), then entry points that the user has no chat with. Rows
 * without a real chat are ChatVO records kept for the session by entry point, so repeated calls
 * hand out the same objects.
 */
#include "Config.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "type/ChatRoomType.h"
#include "vo/ChatVO.h"
#include "vo/company/EntryPointVO.h"

#include <QJsonObject>
#include <QMap>

#include <algorithm>

namespace {
using Chat = ChatManager::Chat;
using Chats = ChatManager::Chats;

// Shares the map's keys with real entry points, so neither value may be the id of one.
constexpr int myAccount = -1; // in place of an entry point
constexpr int openAccount = -2;

// Of what the user has no chat with, by entry point.
constinit OfSession<QMap<int, Chat>> rows;

Chat rowOf(int entryPoint, const QString& title)
{
    // A missing key gives a null pointer here, which is why a null check is enough to tell that
    // the row must be made.
    Chat& row = rows()[entryPoint];
    if (!row) {
        row = make<ChatVO>(QJsonObject {{"type", ChatRoomType::COMPANY}, {"pointID", entryPoint}, {"title", title}});
    } else if (row->title() != title) {
        row->setTitle(title);
    }
    return row;
}

Chat accountRow()
{
    return ChatNeighbours::hasAccount() ? rowOf(myAccount, Lang::myAccount) : rowOf(openAccount, Lang::openAccount);
}

bool hasChatWith(int entryPoint)
{
    // Held in a variable because allChats() returns by value: begin() and end() of two calls would
    // belong to different vectors.
    const Chats list = ChatManager::allChats();
    return std::any_of(list.begin(), list.end(),
        [&](const Chat& chat) { return chat->type() == ChatRoomType::COMPANY && chat->pid() == entryPoint; });
}

Chats entryPointRows()
{
    Chats rows;
    for (const auto& point : Auth::getPhases())
        if (!hasChatWith(point->id))
            rows.push_back(rowOf(point->id, point->title));
    // Only when there are no phases at all; if each phase has its chat already, nothing is added.
    if (Auth::getPhases().empty() && !hasChatWith(Config::EP_MAIN))
        rows.push_back(rowOf(Config::EP_MAIN, Lang::textSupport));
    return rows;
}
}

Chats ChatManager::getLatestChatsAndDatesFilter(const QString& types)
{
    const QStringList wanted = types.split(',');
    // Entries are compared whole, so a space after a comma would make a type match nothing.
    const auto isWanted
        = [&](const QString& type) { return wanted.contains(ChatRoomType::ALL) || wanted.contains(type); };
    const Chats list = allChats();
    Chats rows;
    // Local chats come in with PRIVATE whatever their own type, and the later copy leaves them
    // out, so none shows twice.
    if (isWanted(ChatRoomType::PRIVATE))
        std::copy_if(
            list.begin(), list.end(), std::back_inserter(rows), [](const Chat& chat) { return chat->isLocal(); });
    if (isWanted(ChatRoomType::COMPANY))
        rows.push_back(accountRow());
    std::copy_if(list.begin(), list.end(), std::back_inserter(rows),
        [&](const Chat& chat) { return !chat->isLocal() && isWanted(chat->type()); });
    if (isWanted(ChatRoomType::COMPANY)) {
        const Chats more = entryPointRows();
        rows.insert(rows.end(), more.begin(), more.end());
    }
    return rows;
}
