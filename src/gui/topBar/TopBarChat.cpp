/*
 * Shows the current chat's title, a back button, the buttons that suit the kind of chat, and who
 * is online. The chat is asked of ChatManager at each use and not kept, so it can be null in any
 * of the handlers. update() chooses the buttons; arrangeButtons() places them from the right,
 * which gives the width left for the title and the status, and then has both drawn. Signals lead
 * to the same drawing methods, which skip a text that is already shown at that width.
 */
#include "gui/topBar/TopBarChat.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/IconButton.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "gui/topBar/StatusLine.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatUsersCollection.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/signals/follow.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/UsersManager.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
constexpr double growTime = 0.3;

int barHeight() { return Config::TOP_BAR_HEIGHT(); } // of the bar below the phone's status
// In a bar 100 high the icon is 38, with 31 above and below it and 21 at each side.
int iconSize() { return int(barHeight() * 0.38); }
int marginY() { return (barHeight() - iconSize()) / 2; }
int marginX() { return int(marginY() * 0.7); }

bool isRunBy(const ChatVO& channel, const QString& uid) { return channel.isOwner(uid) || channel.isModerator(uid); }
}

// --- Life ---

void TopBarChat::construct()
{
    _view = make<Sprite>();
    m_title = make<Picture>(nullptr, true);
    _view->addChild(m_title);
    m_backButton = makeButton(IconId::IconBack, marginY());
    m_backButton->listenNativeClickEvents(true);
    m_backButton->tapCallback = bind<&TopBarChat::onBackTap>(this);
    _view->addChild(m_backButton);
    // Last, because the listeners work on the title and the buttons made above.
    followNews(true);
}

// One list for both directions, so that dispose() lets go of exactly what construct() has
// followed.
void TopBarChat::followNews(bool on)
{
    follow(ChatManager::S_CHAT_UPDATED, bind<&TopBarChat::onChatUpdated>(this), on);
    follow(ChatManager::S_LATEST, bind<&TopBarChat::redrawTitle>(this), on); // renamed while there was no connection
    follow(ChatUsersCollection::S_USERLIST_CHANGED, bind<&TopBarChat::updateStatus>(this), on);
    follow(UsersManager::S_ONLINE_CHANGED, bind<&TopBarChat::onOnlineChanged>(this), on);
    follow(UsersManager::USER_BLOCK_CHANGED, bind<&TopBarChat::updateStatus>(this), on);
    follow(Application::onActivate(), bind<&TopBarChat::onAppActivated>(this), on);
    follow(Application::onDeactivate(), bind<&TopBarChat::onAppDeactivated>(this), on);
}

void TopBarChat::activate()
{
    m_isActive = true;
    setButtonsActive(true);
}

void TopBarChat::deactivate()
{
    m_isActive = false;
    setButtonsActive(false);
}

// m_isActive keeps what the owner last asked for and is left alone while the app is in the
// background. On return the buttons wake only if the bar was active.
void TopBarChat::onAppActivated() { setButtonsActive(m_isActive); }

void TopBarChat::onAppDeactivated() { setButtonsActive(false); }

void TopBarChat::setButtonsActive(bool active)
{
    setActive(active, m_backButton);
    for (const auto& button : m_buttons)
        setActive(active, button);
}

void TopBarChat::dispose()
{
    if (isDisposed())
        return;
    // Comes first, so that no signal reaches a bar that is half taken apart.
    followNews(false);
    m_backButton->dispose();
    for (int place = 0; place < Places; ++place)
        remove(Place(place));
    if (m_status)
        m_status->dispose();
    // reveal() moves the title with a tween as well, and the status line's own dispose() stops
    // just its fade.
    Tween::stop(m_title.get());
    UI::destroy(m_title);
    MobileClip::dispose();
}

// --- Title and places ---

void TopBarChat::setWidthAndHeight(int width, int height)
{
    // A height of 0 is not a layout; the last one stays.
    if (height == 0)
        return;
    m_width = width;
    m_height = height;
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, width, height, AppTheme::RED_MEDIUM);
    m_backButton->setPosition(marginY(), Config::APPLE_TOP_OFFSET() + marginY());
    arrangeButtons();
}

// From the square at the left, as wide as the bar is high, that holds the back button, to the
// space before the leftmost button. Below 1 there is no room, as before a width is set, and
// neither title nor status is drawn.
int TopBarChat::titleWidth() const { return m_rightEdge - barHeight(); }

void TopBarChat::redrawTitle()
{
    const int width = titleWidth();
    if (isDisposed() || width < 1)
        return;
    const QString text = m_owner->getTitleValue();
    // Several signals lead here, and the same text at the same width would give the same bitmap.
    if (text == m_titleText && width == m_drawnTitleWidth)
        return;
    m_titleText = text;
    m_drawnTitleWidth = width;
    // An empty title is drawn as a blank, so that the picture keeps the height of a line, from
    // which its own place and that of the status line are worked out.
    UI::replaceBitmap(*m_title,
        UI::renderText({
            .text = text.isEmpty() ? QStringLiteral(" ") : text,
            .width = double(width),
            .multiline = false,
            .align = Align::Left,
            .fontSize = barHeight() * 0.45,
            .textColor = AppTheme::WHITE,
            .isTransparent = true,
            .truncate = true,
        }));
    m_title->setX(barHeight());
    // Above a status line it stays where it is.
    if (!m_status)
        m_title->setY(Config::APPLE_TOP_OFFSET() + int((barHeight() - m_title->height()) / 2));
}

std::shared_ptr<IconButton> TopBarChat::makeButton(IconId icon, int overflowX) const
{
    const auto button = make<IconButton>(icon, iconSize(), AppTheme::WHITE);
    // Icon and overflow together are as high as the bar: 31 + 38 + 31 = 100.
    button->setOverflow(marginY(), overflowX, overflowX, marginY());
    return button;
}

void TopBarChat::arrangeButtons()
{
    // Goes from right to left in the order of Place; an empty place takes no room. With a width of
    // 400 and a bar of 100 the step is 38 + 2 * 21 = 80: the first button stands at 331 and the
    // second at 251, so the right edge is 251 - 31 = 220 and the title gets 120.
    const int step = iconSize() + 2 * marginX();
    int x = m_width - barHeight() + marginY();
    m_rightEdge = m_width - marginY();
    for (const auto& button : m_buttons) {
        if (!button)
            continue;
        button->setPosition(x, Config::APPLE_TOP_OFFSET() + marginY());
        m_rightEdge = x - marginY();
        x -= step;
    }
    // Both use the right edge found by the loop, so they come after it.
    redrawTitle();
    updateStatus();
}

// --- What the chat offers ---

void TopBarChat::show(Place place)
{
    struct Look {
        IconId icon;
        Callback<QString> onTap;
    };
    // Indexed by Place, so the rows must stand in the order of that enum, and a new place needs a
    // row of its own.
    const Look looks[Places] {
        {IconId::IconSettingsS, bind<&TopBarChat::onSettingsTap>(this)},
        {IconId::IconCallsS, bind<&TopBarChat::onCallTap>(this)},
        {IconId::UnlockIcon, bind<&TopBarChat::onLockButtonTap>(this)},
        {IconId::IconInfoClip, bind<&TopBarChat::onInfoTap>(this)},
        {IconId::ownerIconOutline, bind<&TopBarChat::onSubscribeTap>(this)},
        {IconId::OwnerIcon, bind<&TopBarChat::onUnsubscribeTap>(this)},
    };
    auto& button = m_buttons[place];
    // A button that is already there stays, so update() can run again without letting it grow a
    // second time.
    if (button)
        return;
    button = makeButton(looks[place].icon, marginX());
    button->tapCallback = looks[place].onTap;
    button->hide();
    _view->addChild(button);
    button->show(growTime);
    // setButtonsActive() reaches the buttons that exist when it is called; one that comes later
    // catches up here.
    if (m_isActive)
        button->activate();
}

void TopBarChat::remove(Place place)
{
    // An empty place is passed over, so callers need not ask first whether the button is there.
    if (const auto button = std::exchange(m_buttons[place], nullptr))
        button->dispose();
}

void TopBarChat::update()
{
    const auto chat = ChatManager::getCurrentChat();
    if (isDisposed() || !chat)
        return;
    const bool isCompany = chat->type() == ChatRoomType::COMPANY;
    const bool isQuestion = chat->type() == ChatRoomType::QUESTION;
    const bool isChannel = chat->type() == ChatRoomType::CHANNEL;
    if (!isCompany)
        show(Settings);
    if (chat->type() == ChatRoomType::PRIVATE && !chat->isNotebook())
        show(Call);
    if (!isCompany && !isQuestion && !isChannel)
        show(Lock);
    if (isQuestion)
        show(Info);
    // The channel's data can be null, and showSubscription() reads it without asking.
    if (isChannel && chat->channelData)
        showSubscription(*chat);
    // Set before arrangeButtons(), whose updateStatus() reveals the line and clears the flag. If
    // there is no status to show yet, the flag waits for a later call.
    m_mustReveal = true;
    arrangeButtons();
    // Needs the lock button, so it comes after show(Lock).
    updateLock();
}

void TopBarChat::showSubscription(const ChatVO& channel)
{
    // Those who run the channel get neither button. For others the outdated one goes before its
    // counterpart comes, so the two do not stand side by side.
    const bool isRunner = isRunBy(channel, Auth::uid());
    const bool isSubscribed = channel.channelData->subscribed;
    if (isRunner || isSubscribed)
        remove(Subscribe);
    if (isRunner || !isSubscribed)
        remove(Unsubscribe);
    if (!isRunner)
        show(isSubscribed ? Unsubscribe : Subscribe);
}

void TopBarChat::onBackTap() { m_owner->onBack(); }

void TopBarChat::onCallTap() { m_call(); }

void TopBarChat::onInfoTap() { m_owner->showInfo(); }

// The bar shows the change at once, and takes it back if it is refused.
void TopBarChat::changeSubscription(bool isWanted)
{
    const auto chat = ChatManager::getCurrentChat();
    if (!chat)
        return;
    remove(isWanted ? Subscribe : Unsubscribe);
    show(isWanted ? Unsubscribe : Subscribe);
    arrangeButtons();
    // Holds the bar until the reply comes. After a refusal update() goes by the channel's data and
    // not by the tap, which brings the former button back.
    const auto onReply = [self = shared(this), isWanted](bool isDone, const QString& error) {
        const LangText& success = isWanted ? Lang::channelSubscribeSuccess : Lang::channelUnsubscribeSuccess;
        ToastMessage::display(isDone ? success.text() : error);
        if (!isDone)
            self->update();
    };
    const auto change = isWanted ? &ChannelsManager::subscribe : &ChannelsManager::unsubscribe;
    change(chat->uid(), onReply);
}

void TopBarChat::onSettingsTap()
{
    const auto chat = ChatManager::getCurrentChat();
    const auto opened = m_owner->chatData();
    if (!chat || !opened)
        return;
    const auto data = make<ChatSettingsData>();
    data->chatId = chat->uid();
    data->chatSettings = opened->settings;
    // Gives the next screen its way back: the screen now on show, with the data it was opened
    // with.
    data->backScreen = MobileGui::mainScreenClass();
    data->backScreenData = opened;
    const bool isChannel = chat->type() == ChatRoomType::CHANNEL;
    // An admin counts as one who runs the channel here, but not in showSubscription(): he gets the
    // moderator's screen and can still subscribe.
    const bool mayRun = isRunBy(*chat, Auth::uid()) || Config::isAdmin(Auth::uid());
    MobileGui::changeMainScreen(!isChannel ? Screens::ChatSettingsScreen
            : mayRun                       ? Screens::ChannelInfoModeratorScreen
                                           : Screens::ChannelInfoScreen,
        data);
}

// --- Who is online ---

void TopBarChat::onOnlineChanged(const std::shared_ptr<OnlineStatus>& status)
{
    const auto chat = ChatManager::getCurrentChat();
    // Just a chat between two has one person whose presence the line tells; news of anyone else is
    // passed over.
    const auto partner = chat && chat->isBetweenTwo() ? chat->partner() : nullptr;
    if (partner && status && status->uid == partner->uid())
        updateStatus();
}

void TopBarChat::updateStatus()
{
    const auto chat = ChatManager::getCurrentChat();
    if (isDisposed() || !chat || titleWidth() < 1)
        return;
    Status status {.width = titleWidth()};
    if (chat->type() == ChatRoomType::CHANNEL) {
        // A channel shows how many are online and has no dot, so its text begins at the left.
        status.text = QString::number(ChatManager::getOnlineUsersNum(chat->uid())) + ' ' + Lang::textOnline;
    } else {
        const auto partner = chat->isBetweenTwo() ? chat->partner() : nullptr;
        // Without a single partner no line is made, and the title stays in the middle of the bar.
        if (!partner || partner->uid().isEmpty())
            return;
        UsersManager::registrateUserUID(partner->uid());
        const auto presence = UsersManager::isOnline(partner->uid());
        // A notebook counts as online whatever the presence says; for others a missing presence
        // means offline.
        const bool isOnline = chat->isNotebook() || (presence && presence->online);
        status.text = isOnline ? Lang::textOnline : Lang::textOffline;
        status.dot = isOnline ? StatusLine::online : StatusLine::offline;
        if (!chat->isNotebook() && Auth::blocked().contains(partner->uid()))
            status.text += '-' + QString(Lang::textBlocked).toLower();
    }
    // Made at first need, because once it exists redrawTitle() no longer sets the title's height
    // in the bar. It stays hidden until reveal().
    if (!m_status) {
        m_status = make<StatusLine>();
        m_status->setVisible(false);
        _view->addChild(m_status);
    }
    if (!(status == m_shownStatus)) {
        m_status->draw(status.text, status.width, status.dot);
        m_shownStatus = status;
    }
    // Cleared as it is read, so later news changes the text without a second fade.
    if (std::exchange(m_mustReveal, false))
        m_status->reveal(m_title);
}

// --- The PIN ---

void TopBarChat::onChatUpdated(const std::shared_ptr<ChatVO>& chat)
{
    // Compared as objects: an update of another chat does not touch this bar.
    if (!chat || chat != ChatManager::getCurrentChat())
        return;
    redrawTitle();
    updateLock();
}

void TopBarChat::updateLock()
{
    const auto chat = ChatManager::getCurrentChat();
    // Kinds of chat without a lock button end here, so their owner is not told about a lock
    // either.
    if (isDisposed() || !chat || !m_buttons[Lock])
        return;
    m_buttons[Lock]->setIcon(chat->locked() ? IconId::LockIcon : IconId::UnlockIcon, AppTheme::WHITE);
    // The owner is told as well, so that its own lock button agrees with the icon in the bar.
    chat->locked() ? m_owner->showLockButton() : m_owner->hideLockButton();
}

void TopBarChat::onLockButtonTap()
{
    const auto chat = ChatManager::getCurrentChat();
    if (!chat)
        return;
    chat->locked() ? askToRemovePin(chat) : askForPin(chat);
}

void TopBarChat::askForPin(const std::shared_ptr<ChatVO>& chat)
{
    // Holds the chat the PIN was asked for, so that it does not go to another one opened in the
    // meantime.
    DialogManager::showPin([self = shared(this), chat](int button, const QString& pin) {
        // Any button but 1, or an empty PIN, leaves the chat as it is.
        if (button != 1 || pin.isEmpty())
            return;
        // The dialog is gone by then.
        Delayed::answer(1, inThisSession(Answer<>([self, chat, pin] {
            ChatManager::addPin(pin, chat);
            // Redraws the lock at once and does not wait for S_CHAT_UPDATED. It reads the current
            // chat, which may by then be another.
            self->updateLock();
        })));
    });
}

void TopBarChat::askToRemovePin(const std::shared_ptr<ChatVO>& chat)
{
    DialogManager::alert({
        .title = Lang::textAlert,
        .text = Lang::areYouSureRemovePin,
        .buttons = {QString(Lang::textYes).toUpper(), QString(Lang::textCancel).toUpper()},
        .callback = ifAgreed([self = shared(this), chat] {
            // Again the chat the question was about, even if another is open when the answer
            // comes.
            ChatManager::removePin(chat);
            self->updateLock();
        }),
    });
}
