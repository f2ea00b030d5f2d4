/*
 * Lists a chat's members in two titled sections, ordinary ones first and blocked ones after, and
 * lets a tap open a profile or, once confirmed, remove a member. The rows are built afresh from
 * the chat on opening and again when members or blocks change. A removal locks the screen until
 * the server has answered for the same chat and user.
 */
#include "screens/chat/ChatUsersScreen.h"

#include "data/SectionTitle.h"
#include "gui/list/ListUpdater.h"
#include "gui/list/renderers/ListChatUsers.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/showProfile.h"
#include "type/HitZoneType.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatPickerData.h"
#include "vo/users/ChatUserlistModel.h"

namespace {
// An empty group gets no title either. Three members add four rows, the first being the title that
// starts with "3".
void addSection(List::Rows& rows, const List::Rows& members, const QString& title)
{
    if (members.empty())
        return;
    rows.push_back(make<SectionTitle>(QString::number(members.size()) + ' ' + title));
    rows.insert(rows.end(), members.begin(), members.end());
}
}

void ChatUsersScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ListScreen::initScreen(data);
    _params.title = QStringLiteral("Chat users screen");
    topBar()->setData(Lang::usersList);
    list()->setContextAvaliable(true);
    const auto shown = dataAs<ChatPickerData>();
    m_chat = shown ? shown->chat : nullptr;
    // Without a chat there are neither listeners nor rows, so the handlers below can use m_chat
    // unchecked.
    if (!m_chat)
        return;
    dependOn(m_chat);
    hear<ChatManager::S_USER_REMOVED_FROM_CHAT>(bind<&ChatUsersScreen::onUserRemoved>(this));
    hear<ChatManager::S_CHAT_USERS_CHANGED>(bind<&ChatUsersScreen::onMembersChanged>(this));
    hear<UsersManager::USER_BLOCK_CHANGED>(bind<&ListUpdater::refill>(updater()));
    fill();
}

void ChatUsersScreen::fill()
{
    List::Rows members;
    List::Rows blocked;
    for (const auto& user : m_chat->users()) {
        const auto row = make<ChatUserlistModel>();
        const bool isBlocked = Auth::blocked().contains(user->uid());
        row->contact = user->userVO();
        row->chatUid = m_chat->uid();
        row->status = isBlocked ? UserStatusType::BLOCKED : UserStatusType::REGULAR;
        row->statusText = isBlocked ? QString(Lang::textBlocked) : QString();
        (isBlocked ? blocked : members).push_back(row);
    }
    List::Rows rows;
    addSection(rows, members, Lang::usersInChat);
    addSection(rows, blocked, Lang::blockedUsers);
    list()->updateData(rows, rendererOf<ListChatUsers>, {"avatarURL"});
}

void ChatUsersScreen::onMembersChanged(const QString& chatUID)
{
    if (chatUID == m_chat->uid())
        updater()->refill();
}

void ChatUsersScreen::onUserRemoved(const ChatManager::UserRemoved& answer)
{
    // Only the awaited answer lifts the lock, whether it succeeded or failed. The refill below is
    // separate: any successful removal from this chat brings it about.
    if (answer.chatUID == m_chat->uid() && answer.userUID == m_removedUser) {
        m_removedUser.clear();
        setIsLocked(false);
    }
    if (answer.success)
        onMembersChanged(answer.chatUID);
}

// --- Taps ---

void ChatUsersScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    // Section titles are not ChatUserlistModel objects, so the cast turns them away; the user's
    // own row does not react either.
    const auto row = std::dynamic_pointer_cast<ChatUserlistModel>(record);
    if (!row || !row->contact || row->contact->uid() == Auth::uid())
        return;
    // The member may have left since the row was made, which gives null and opens no profile. The
    // delete zone is tested first and works for secret members and bots too.
    const auto member = m_chat->getUser(row->contact->uid());
    if (list()->tappedZone(index) == HitZoneType::DELETE)
        askToRemove(row->contact->uid());
    else if (member && !member->secretMode() && member->type() != UserVO::TYPE_BOT)
        showProfile(row->contact);
}

void ChatUsersScreen::askToRemove(const QString& userUID)
{
    // The callback holds a shared pointer to the screen, so the screen outlives the open dialog.
    DialogManager::alert({
        .title = Lang::textConfirm,
        .text = Lang::alertConfirmRemoveUser,
        .buttons = {Lang::removeUser.text().toUpper(), Lang::textCancel.text().toUpper()},
        .callback = inThisSession(ifAgreed([self = shared(this), userUID] { self->remove(userUID); })),
    });
}

void ChatUsersScreen::remove(const QString& userUID)
{
    // Noted before the request is sent, so that an immediate answer still matches and unlocks the
    // screen.
    m_removedUser = userUID;
    setIsLocked(true);
    ChatManager::removeUser(m_chat->uid(), userUID);
}
