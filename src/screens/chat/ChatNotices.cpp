/*
 * Puts the app's own notices among the messages of the open chat and takes them away once their
 * reason is gone. When the list is filled, beforeMessages drops what no longer holds and
 * afterMessages adds what does, both asking the managers for the present state. In between,
 * signals about bans, contacts and the app's activation keep the notices up to date. The flags
 * m_isBanned and m_hasStranger tell lookForEnd and onContacts whether there is a notice to end at
 * all.
 */
#include "screens/chat/ChatNotices.h"

#include "data/ChatSystemMessageData.h"
#include "data/UserBanData.h"
#include "data/screenAction/customActions/AddUserToContactsAction.h"
#include "data/screenAction/customActions/BlockUserAction.h"
#include "data/screenAction/customActions/OpenOrbifynProfileAction.h"
#include "data/screenAction/customActions/ShowBanInfoAction.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "screens/chat/ChatMessageList.h"
#include "screens/chat/IChatHost.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/connectionManager/serverTime.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/signals/follow.h"
#include "sys/usersManager/UsersManager.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatScreenData.h"

namespace {
using Notice = ChatSystemMessageData;

constexpr double banAlpha = 0.7;
constexpr double secondsToBeSure = 2; // the clocks agree on whole seconds

// The outline follows the ground unless it is given. addLook names only its ground, so its outline
// is 0x78C043 too, while blockLook sets one of its own.
struct ButtonLook {
    Rgb ground = 0xFFC600;
    Rgb letters = 0xFFFFFF;
    Rgb outline = ground;
};
constexpr ButtonLook detailsLook {.letters = 0x723E44};
constexpr ButtonLook addLook {.ground = 0x78C043};
constexpr ButtonLook blockLook {.ground = 0x3E4756, .outline = 0x94A2AF};
constexpr ButtonLook profileLook {.ground = 0x3B4452, .outline = 0x8497B6};

std::shared_ptr<Notice> notice(const QString& type, const QString& message)
{
    const auto made = make<Notice>();
    made->type = type;
    made->message = message;
    return made;
}

std::shared_ptr<Notice> banNotice(const QString& type, const QString& message)
{
    const auto made = notice(type, message);
    made->backAlpha = banAlpha;
    return made;
}

void addButton(Notice& notice, const QString& text, const std::shared_ptr<IAction>& action, const ButtonLook& look)
{
    const auto button = make<ButtonActionData>();
    button->text = text;
    button->action = action;
    button->backColor = look.ground;
    button->textColor = look.letters;
    button->outlineColor = look.outline;
    notice.addButton(button);
}
}

void ChatNotices::construct() { followNews(true); }

void ChatNotices::dispose() { followNews(false); }

// Both directions share this list, so a signal added here is also let go in dispose.
void ChatNotices::followNews(bool on)
{
    follow(ChatManager::S_BANNED_IN_CHAT, bind<&ChatNotices::onBanned>(this), on);
    follow(ChatManager::S_UNBANNED_IN_CHAT, bind<&ChatNotices::onUnbanned>(this), on);
    follow(ContactsManager::S_CONTACTS_UPDATE, bind<&ChatNotices::onContacts>(this), on);
    follow(Application::onActivate(), bind<&ChatNotices::lookForEnd>(this), on);
}

void ChatNotices::beforeMessages()
{
    const auto chat = ChatManager::getCurrentChat();
    // Without an open chat there is no ban to report, so the notice goes in that case, too.
    if (!chat || !Auth::isBanned(chat->uid()))
        m_messages->forgetNotice(Notice::YOU_BANNED);
    if (!ChatManager::currentChatApproveStatus())
        m_messages->forgetNotice(Notice::NOT_IN_CONTACTS);
    if (!ChatManager::areMessagesMissing())
        m_messages->forgetNotice(Notice::NOT_LOADED);
}

void ChatNotices::afterMessages()
{
    const auto chat = ChatManager::getCurrentChat();
    // The tests mirror those in beforeMessages. If one is changed, its counterpart must follow, or
    // a notice is left behind or dropped for no reason.
    if (chat && Auth::isBanned(chat->uid()))
        addBan(Auth::getBanData(chat->uid()));
    if (ChatManager::currentChatApproveStatus())
        addStranger();
    if (ChatManager::areMessagesMissing())
        m_messages->addNotice(notice(Notice::NOT_LOADED, Lang::noInternetConnection));
}

// --- Bans ---

void ChatNotices::addBan(const std::shared_ptr<UserBanData>& ban)
{
    const auto banned = banNotice(Notice::YOU_BANNED, Lang::youBanned);
    // Without the data of the ban the notice still appears, only with no button for details.
    if (ban) {
        const auto details = make<ShowBanInfoAction>();
        details->setData(ban);
        addButton(*banned, Lang::textDetails, details, detailsLook);
    }
    m_messages->addNotice(banned);
    m_isBanned = true;
    // addBan runs at each filling of the list and again on the signal, so an earlier timer has to
    // go before a new one is set. It also goes if the new ban has no end.
    Delayed::cancel(bind<&ChatNotices::lookForEnd>(this));
    // With an end at 1000 and a server time of 940 the timer runs for 60 + 2 = 62 seconds. If the
    // end has passed already, max keeps the wait at 2. A ban without an end gets no timer.
    if (ban && ban->banEndTime > 0)
        Delayed::seconds(
            std::max(0.0, ban->banEndTime - serverTime()) + secondsToBeSure, bind<&ChatNotices::lookForEnd>(this));
}

// Nobody tells the end of a ban that runs out.
void ChatNotices::lookForEnd()
{
    const auto chat = ChatManager::getCurrentChat();
    // This runs by the timer and also whenever the app is activated. The flag keeps an ordinary
    // activation from announcing the end of a ban that was never shown, and if the ban still
    // holds, nothing changes.
    if (!m_isBanned || !chat || Auth::isBanned(chat->uid()))
        return;
    onUnbanned(chat->uid());
    ChatManager::activateChat(); // until now the server kept its messages to itself
}

void ChatNotices::onBanned(const QString& chatUID, const std::shared_ptr<UserBanData>& ban)
{
    if (!OpenChat::is(chatUID))
        return;
    m_host.resume();
    addBan(ban);
}

void ChatNotices::onUnbanned(const QString& chatUID)
{
    if (!OpenChat::is(chatUID))
        return;
    // Cleared here, so that a ban ends the same way whether the signal or lookForEnd comes first.
    // If lookForEnd comes second, it finds the flag down and stops.
    m_isBanned = false;
    m_messages->forgetNotice(Notice::YOU_BANNED);
    m_messages->addNotice(banNotice({}, Lang::youUnbanned));
    m_host.resume();
}

// --- Strangers ---

void ChatNotices::addStranger()
{
    const auto partner = ChatManager::getCurrentChat()->partner();
    if (!partner)
        return;
    const auto add = make<AddUserToContactsAction>();
    add->setData(partner);
    const auto block = make<BlockUserAction>();
    block->setData(partner);
    // Only blocking is followed through its action, as it makes the user leave the chat. That the
    // partner was added is learnt from the contacts signal in onContacts.
    block->getSuccessSignal()->add(bind<&ChatNotices::onBlocked>(this));
    const auto stranger = notice(Notice::NOT_IN_CONTACTS, Lang::contactNotInList);
    stranger->title = partner->name();
    addButton(*stranger, Lang::addToContacts, add, addLook);
    addButton(*stranger, Lang::textBlock, block, blockLook);
    m_messages->addNotice(stranger);
    m_hasStranger = true;
}

// His profile is where one becomes a friend.
void ChatNotices::addFriendsOnly()
{
    const auto friendsOnly = notice({}, Lang::onlyFriendsAllowed);
    const auto data = m_host.chatData();
    // value(0) gives an empty string if the screen names no user. If no user is found, the notice
    // appears without the button.
    if (const auto user = data ? UsersManager::getFullUserData(data->usersUIDs.value(0)) : nullptr)
        addButton(*friendsOnly, Lang::openProfile, make<OpenOrbifynProfileAction>(user->login()), profileLook);
    m_messages->addNotice(friendsOnly);
}

// The user may have added him on another of his phones.
void ChatNotices::onContacts()
{
    // Contacts change for many reasons. This goes on only if the stranger's notice was added and
    // the chat no longer needs approval.
    if (!m_hasStranger || ChatManager::currentChatApproveStatus())
        return;
    // The flag goes down before the chat is activated, so later updates of the contacts don't
    // activate it again.
    m_hasStranger = false;
    ChatManager::activateChat();
}

void ChatNotices::onBlocked() { m_host.leave(); }
