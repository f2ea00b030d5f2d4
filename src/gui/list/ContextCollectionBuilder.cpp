/*
 * Chooses the actions that a swiped row offers, from the type and the present state of its record.
 * Each method casts the record to the type it expects and answers with an empty list if the cast
 * fails or nothing is allowed. No state is kept: besides the record, some methods ask
 * NetworkManager, ChatManager or Auth, so an answer holds for the moment of the call.
 */
#include "gui/list/ContextCollectionBuilder.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/theme/AppTheme.h"
#include "type/ChatRoomType.h"
#include "type/HitZoneType.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/users/ChatUserlistModel.h"

namespace {
using Actions = ContextCollectionBuilder::Actions;

ContextAction remove(const QString& text, Rgb colour = AppTheme::RED_MEDIUM)
{
    return {HitZoneType::DELETE, text, colour, IconId::DeleteIcon};
}
}

Actions ContextCollectionBuilder::forChat(const Object& record)
{
    const auto* chat = dynamic_cast<const ChatVO*>(&record);
    if (!chat)
        return {};
    const bool isPrivate = chat->type() == ChatRoomType::PRIVATE;
    if (!isPrivate && chat->type() != ChatRoomType::GROUP && chat->type() != ChatRoomType::QUESTION)
        return {};
    Actions actions {remove(Lang::textDelete)};
    // Deleting is there for all three types; calling needs a private chat with a partner, and a
    // connection at this moment.
    if (isPrivate && chat->partner() && !chat->isNotebook() && NetworkManager::isConnected())
        actions.push_back({HitZoneType::CALL, Lang::textCall, AppTheme::GREEN_MEDIUM, IconId::CallRowIcon});
    return actions;
}

Actions ContextCollectionBuilder::forQuestion(const Object& record)
{
    const auto* question = dynamic_cast<const QuestionVO*>(&record);
    if (!question || !question->isMine() || question->isRemoving)
        return {};
    // A question that is answered but not paid offers nothing.
    if (!question->isUnanswered() && !question->isPaid())
        return {};
    return {remove(Lang::textDelete, AppTheme::GREY_MEDIUM)};
}

Actions ContextCollectionBuilder::forChatUser(const Object& record)
{
    const auto* user = dynamic_cast<const ChatUserlistModel*>(&record);
    // A failed cast gives no chat either, so one test below covers both.
    const auto chat = user ? ChatManager::getChatByUID(user->chatUid) : nullptr;
    return chat && chat->isOwner(Auth::uid()) ? Actions {remove(Lang::removeUser)} : Actions {};
}

Actions ContextCollectionBuilder::forChannelUser(const Object& record)
{
    const auto* user = dynamic_cast<const ChatUserVO*>(&record);
    if (!user || user->uid() == Auth::uid() || user->isChatOwner())
        return {};
    // The order of the tests decides: a bot offers removal even when it is banned, and a moderator
    // offers only the loss of that role, so kicking and banning appear once the role is gone.
    if (user->type() == UserVO::TYPE_BOT)
        return {{HitZoneType::DELETE, Lang::textRemove, AppTheme::RED_MEDIUM, IconId::BlockUserIcon}};
    if (user->isChatModerator())
        return {
            {HitZoneType::MODERATOR_REMOVE, Lang::textModerator, AppTheme::GREY_MEDIUM, IconId::ModeretorRemoveIcon}};
    if (user->banned)
        return {};
    return {
        {HitZoneType::MODERATOR, Lang::textModerator, AppTheme::GREEN_MEDIUM, IconId::ModeratorIcon},
        {HitZoneType::KICK, Lang::textKick, AppTheme::GREY_MEDIUM, IconId::DeleteIcon},
        {HitZoneType::BAN, Lang::textBan, AppTheme::RED_MEDIUM, IconId::KickIcon},
    };
}

Actions ContextCollectionBuilder::forBannedUser(const Object& record)
{
    const auto* user = dynamic_cast<const ChatUserVO*>(&record);
    // The way back from a ban, which forChannelUser leaves out for banned users.
    if (!user || !user->banned)
        return {};
    return {{HitZoneType::UNBAN, Lang::removeBan, AppTheme::GREEN_MEDIUM, IconId::KickIcon}};
}
