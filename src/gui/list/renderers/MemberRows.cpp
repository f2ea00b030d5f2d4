/*
 * Draws the people of a chat, of a channel and those banned from one. Each fill reads the item's
 * data, builds a Person with name, avatar, second line and the room kept free at the sides, and
 * gives it to addPerson. Chat rows share addMember, where the selectable ones pass a wider left
 * side; channel rows share member, which hides people in secret mode. An item without the expected
 * data adds nothing, except that chat lists also take section titles.
 */
#include "data/SectionTitle.h"
#include "gui/list/ContextCollectionBuilder.h"
#include "gui/list/ListItem.h"
#include "gui/list/renderers/ChannelBannedUserListRenderer.h"
#include "gui/list/renderers/ListChatUsersSelect.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/ChatVO.h"
#include "vo/users/ChatUserVO.h"
#include "vo/users/ChatUserlistModel.h"

namespace {
bool isOnline(const QString& uid)
{
    const auto status = UsersManager::isOnline(uid);
    return status && status->online;
}

bool isSecret(const ChatUserlistModel& member)
{
    // A chat or user that can't be found counts as not secret, so the member is shown by name.
    const auto chat = ChatManager::getChatByUID(member.chatUid);
    const auto user = chat ? chat->getUser(member.contact->uid()) : nullptr;
    return user && user->secretMode();
}

// The user himself is always online, whatever his status text says. For others that text comes
// before the plain online or offline.
QString lineOf(const ChatUserlistModel& member, const QString& uid)
{
    if (uid == Auth::uid())
        return Lang::textOnline;
    if (!member.statusText.isEmpty())
        return member.statusText;
    return isOnline(uid) ? Lang::textOnline : Lang::textOffline;
}

// The time alone when it is over before midnight.
QString endOf(const UserBanData& ban)
{
    // No end, as 0 or as not a number, means for ever.
    if (ban.banEndTime == 0 || std::isnan(ban.banEndTime))
        return Lang::permanentBan;
    const QDateTime end = QDateTime::fromSecsSinceEpoch(qint64(ban.banEndTime));
    // The start of tomorrow in local time. At 22:00 a ban until 23:30 shows "23:30", but one until
    // 00:10 shows its date too, and so does one that ends at midnight exactly.
    const QDateTime midnight = Clock::localTime().date().addDays(1).startOfDay();
    return Lang::bannedTill + end.toString(end < midnight ? "HH:mm" : "dd.MM.yyyy HH:mm");
}
}

// --- Chats ---

int ListChatUsers::getHeight(ListItem& item, int width)
{
    return item.dataAs<SectionTitle>() ? sectionHeight() : UserListRenderer::getHeight(item, width);
}

std::vector<ContextAction> ListChatUsers::getContextActions(const Object& record) const
{
    return ContextCollectionBuilder::forChatUser(record);
}

void ListChatUsers::fill(const ListItem& item)
{
    if (const auto section = item.dataAs<SectionTitle>())
        return addSectionTitle(section->title);
    if (const auto member = item.dataAs<ChatUserlistModel>())
        addMember(*member, {});
}

void ListChatUsers::addMember(const ChatUserlistModel& member, Person person)
{
    if (!member.contact)
        return;
    const QString uid = member.contact->uid();
    // A secret member gets only the icon and a general name; person.user stays unset, so his own
    // avatar and name don't reach the row.
    if (isSecret(member)) {
        person.icon = IconId::IncognitoAvatar;
        person.name = Lang::textIncognito;
    } else {
        person.user = member.contact;
        person.name = member.contact->getDisplayName();
    }
    person.line = lineOf(member, uid);
    if (member.status == UserStatusType::BLOCKED)
        person.nameColour = AppTheme::GREY_MEDIUM;
    // The signs of his devices take room at the right, so their width is added before the person
    // is laid out.
    if (const auto status = UsersManager::isOnline(uid))
        person.right += addDevices(*status, Config::DOUBLE_MARGIN(), Config::fingers(0.3));
    addPerson(person);
}

void ListChatUsersSelect::fill(const ListItem& item)
{
    const auto member = item.dataAs<ChatUserlistModel>();
    // Section titles stand between the members here too, and the base class draws them.
    if (!member)
        return ListChatUsers::fill(item);
    const int side = Config::fingers(0.45);
    const bool isSelected = member->status == UserStatusType::SELECTED;
    addIcon(isSelected ? IconId::CheckOnIcon : IconId::CheckOffIcon, Config::DOUBLE_MARGIN(), side);
    // The icon with a margin on both sides: with a margin of 20 and a side of 30 the person begins
    // at 70.
    addMember(*member, {.left = 2.0 * Config::DOUBLE_MARGIN() + side});
}

// --- Channels ---

int ChannelUserListRenderer::getHeight(ListItem&, int) { return Config::FINGER_SIZE(); }

std::vector<ContextAction> ChannelUserListRenderer::getContextActions(const Object& record) const
{
    return ContextCollectionBuilder::forChannelUser(record);
}

UserListRenderer::Person ChannelUserListRenderer::member(const ChatUserVO& user)
{
    if (user.secretMode())
        return {.icon = IconId::IncognitoAvatar, .name = Lang::textIncognito};
    return personOf(user.userVO());
}

void ChannelUserListRenderer::fill(const ListItem& item)
{
    const auto user = item.dataAs<ChatUserVO>();
    if (!user)
        return;
    Person person = member(*user);
    // A bot with a moderator's rights gets no icon, unless it is the owner. The owner's icon wins
    // when somebody is both.
    const bool isModerator = user->isChatModerator() && user->type() != UserVO::TYPE_BOT;
    if (user->isChatOwner() || isModerator) {
        const int side = Config::fingers(0.4);
        addIcon(user->isChatOwner() ? IconId::OwnerIcon : IconId::ModeratorIcon,
            width() - Config::DOUBLE_MARGIN() - side, side);
        person.right += side + Config::MARGIN();
    }
    addPerson(person);
}

std::vector<ContextAction> ChannelBannedUserListRenderer::getContextActions(const Object& record) const
{
    return ContextCollectionBuilder::forBannedUser(record);
}

void ChannelBannedUserListRenderer::fill(const ListItem& item)
{
    const auto user = item.dataAs<ChatUserVO>();
    if (!user)
        return;
    Person person = member(*user);
    person.line = user->banData ? endOf(*user->banData) : QString();
    person.lineColour = AppTheme::GREY_DARK;
    addPerson(person);
}
