/*
 * Builds and runs the screen where a chat's title, background, PIN and notifications are set, its
 * people are listed and the user can leave it. Two columns share one scroll panel: the settings
 * column is filled once by initScreen, the people column is emptied and refilled when members or
 * user data change. Dialog answers may come back after the screen is gone, so their handlers check
 * the disposal flag before touching rows. The uid in m_leftChat marks a leave request in flight
 * and ties the leave row, the spinner and the server's answer together.
 */
#include "screens/chat/ChatSettingsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/ChatBackgroundCollection.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/SettingsColumn.h"
#include "gui/components/textEditors/TitleTextEditor.h"
#include "gui/lightbox/UI.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "screens/chat/ChatBackground.h"
#include "screens/chat/ChatEndWatch.h"
#include "screens/chat/GroupAvatar.h"
#include "screens/chat/MemberRow.h"
#include "screens/chat/PushSwitch.h"
#include "screens/chat/chatOrHome.h"
#include "screens/chat/leaveChat.h"
#include "sys/assets/Assets.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/pointerManager/waitForFinger.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/UsersManager.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/screen/BackgroundPickerData.h"
#include "vo/screen/ChatPickerData.h"
#include "vo/screen/ChatScreenData.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
int margin() { return Config::DOUBLE_MARGIN(); }
int gapBelowRows() { return Config::MARGIN() / 2; }
int gapAboveLeaving() { return Config::fingers(0.6); }
double thumbnailRadius() { return Config::fingers(0.35); }
}

// May be null, so the methods that read from it test it first.
std::shared_ptr<ChatSettingsData> ChatSettingsScreen::settings() const { return dataAs<ChatSettingsData>(); }

// Reads m_chat unchecked, so it may be called only once initScreen has found a chat.
bool ChatSettingsScreen::isGroup() const { return m_chat->type() == ChatRoomType::GROUP; }

bool ChatSettingsScreen::isQuestion() const { return m_chat->type() == ChatRoomType::QUESTION; }

// --- Building ---

void ChatSettingsScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_settings = make<SettingsColumn>(m_panel, SettingsRow::Room::ForPictures, gapBelowRows());
    m_people = make<SettingsColumn>(m_panel, SettingsRow::Room::ForPictures, gapBelowRows());
    m_spinner = make<Preloader>();
    m_topBar = make<TopBarScreen>();
    _view->addChild(m_panel->view());
    _view->addChild(m_spinner);
    _view->addChild(m_topBar);
}

void ChatSettingsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Chat settings screen");
    m_topBar->setData(Lang::chatSettingsScreenTitle);
    m_chat = chatOrHome(settings());
    // Without a chat there are no rows and no listeners; layOut returns early on the same
    // condition.
    if (!m_chat)
        return;
    m_endWatch = make<ChatEndWatch>(m_chat);
    hear<ChatManager::S_CHAT_USERS_CHANGED>(bind<&ChatSettingsScreen::onMembersChanged>(this));
    hear<ChatManager::S_TITLE_CHANGE>(bind<&ChatSettingsScreen::showTitle>(this)); // it may have been refused
    hear<ChatManager::S_LATEST>(bind<&ChatSettingsScreen::showTitle>(this)); // changed while there was no connection
    hear<Auth::AUTH_DATA_UPDATED>(bind<&ChatSettingsScreen::rebuildPeople>(this)); // the user is one of them
    hear<UsersManager::S_USERS_FULL_DATA>(bind<&ChatSettingsScreen::rebuildPeople>(this));
    addSettings();
    addPeople();
}

// The avatar and the title editor are made together, and for a group alone. That is why the other
// methods test just m_title before they use m_avatar as well.
void ChatSettingsScreen::addSettings()
{
    if (isGroup()) {
        m_avatar = make<GroupAvatar>(m_chat, bind<&ChatSettingsScreen::layOut>(this));
        m_settings->add(m_avatar);
        m_settings->addLine();
        m_title = make<TitleTextEditor>();
        m_title->savesWhenLeft = false;
        // The value goes in before the listener is added, so filling the field cannot send a title
        // change to the server.
        m_title->setValue(m_chat->title());
        m_title->S_CHANGED.add(bind<&ChatSettingsScreen::onTitleEdited>(this));
        m_settings->add(m_title);
    }
    m_settings->addSpace(Config::MARGIN());
    // A question has neither row, so m_pin stays null there; the code that uses m_pin is reached
    // through that row's own switch.
    if (!isQuestion()) {
        m_settings->addRow({.picture = backgroundThumbnail(),
            .title = Lang::backgroundImage,
            .hasArrow = true,
            .onTap = bind<&ChatSettingsScreen::chooseBackground>(this)});
        m_pin = m_settings->addRow({.icon = IconId::LockIcon,
            .title = Lang::setSecurityMode,
            .isOn = m_chat->locked(),
            .onSwitch = bind<&ChatSettingsScreen::onPinSwitch>(this)});
    }
    m_notifications = make<PushSwitch>(*m_settings, m_chat);
    m_settings->addLine();
}

// Expects an empty column: on a second call without clearPeople the rows would stand there twice.
// A group shows its owner and a row with the member count that leads to the full list; other chats
// show their people directly.
void ChatSettingsScreen::addPeople()
{
    m_people->addCaption(Lang::textUsers);
    m_people->addLine();
    m_people->addSpace(gapBelowRows());
    const auto partner = m_chat->partner();
    if (isGroup()) {
        addOwner();
        m_people->addRow({.icon = IconId::MembersIcon,
            .title = Lang::usersInChat,
            .rightText = QString::number(m_chat->users().size()),
            .hasArrow = true,
            .onTap = bind<&ChatSettingsScreen::showMembers>(this)});
    } else {
        // In a notebook the partner is skipped, which leaves the user as the only person listed.
        if (partner && !m_chat->isNotebook())
            addMember(partner->userVO(), partner->secretMode());
        addMember(Auth::myProfile());
    }
    // A notebook can get a bot but no further users; a question can get neither.
    if (!isQuestion()) {
        if (!m_chat->isNotebook())
            m_people->addRow({.icon = IconId::AddMembersIcon,
                .title = Lang::addUsersToChat,
                .onTap = bind<&ChatSettingsScreen::addUsers>(this)});
        m_people->addRow({.icon = IconId::AddBotIcon,
            .title = Lang::addBotToChat,
            .onTap = bind<&ChatSettingsScreen::addBot>(this)});
        m_people->addLine();
    }
    m_people->addSpace(gapAboveLeaving());
    m_people->addLine();
    m_leave = m_people->addRow({.icon = IconId::LeaveChatIcon,
        .title = Lang::leaveChat,
        .isRed = true,
        .onTap = bind<&ChatSettingsScreen::askToLeave>(this)});
    // Each rebuild makes this row anew, so it has to be disabled again while a leave request is
    // unanswered. Otherwise a change of members in the meantime would let the user ask twice.
    m_leave->setIsEnabled(m_leftChat.isEmpty());
    m_people->addLine();
}

// The owner's data may not be known yet. Then no owner row is added, and the rebuild on
// S_USERS_FULL_DATA gets another chance to add it. An owner who is not found among the members is
// shown as not secret.
void ChatSettingsScreen::addOwner()
{
    const QString uid = m_chat->ownerUID();
    const auto member = m_chat->getUser(uid);
    if (uid == Auth::uid())
        addMember(Auth::myProfile());
    else if (const auto owner = UsersManager::getFullUserData(uid))
        addMember(owner, member && member->secretMode());
}

// Does nothing for a null user. The row is also kept in m_members, because clearPeople has to
// dispose it before the column is cleared.
void ChatSettingsScreen::addMember(const std::shared_ptr<UserVO>& user, bool isSecret)
{
    if (user)
        m_members.push_back(make<MemberRow>(
            MemberRow::Person {.user = user, .isSecret = isSecret, .isOwner = m_chat->isOwner(user->uid())}, m_people));
}

void ChatSettingsScreen::clearPeople()
{
    // The exchange empties m_members before the first row is disposed, so nothing set off by a
    // dispose can find a half-disposed row in it.
    for (const auto& member : std::exchange(m_members, {}))
        member->dispose();
    m_people->clear();
}

// The signal carries the uid of the chat concerned, which need not be this one.
void ChatSettingsScreen::onMembersChanged(const QString& chatUID)
{
    if (chatUID == m_chat->uid())
        rebuildPeople();
}

void ChatSettingsScreen::rebuildPeople()
{
    // When waitForFinger returns true, nothing is rebuilt now; it was given this same method to
    // call back. The later run reads the chat afresh, so it shows the members as they are by then.
    if (_isDisposing || waitForFinger(bind<&ChatSettingsScreen::rebuildPeople>(this)))
        return;
    clearPeople();
    addPeople();
    // The new rows have no place until the columns are laid out, and the scroll panel has to learn
    // the new height.
    layOut();
}

// --- Layout ---

void ChatSettingsScreen::drawView()
{
    m_topBar->drawView(_width);
    // The panel gets what the bar leaves over: with a height of 1000 and a bar of 100 it starts at
    // 100 and is 900 high.
    m_panel->view()->setY(TopBarScreen::trueHeight());
    m_panel->setWidthAndHeight(_width, _height - TopBarScreen::trueHeight(), false);
    m_spinner->setPosition(_width / 2, _height / 2);
    layOut();
}

// Also handed to the avatar as its callback, so it can be called at times this class does not
// choose; hence the check for disposal and for a missing chat.
void ChatSettingsScreen::layOut()
{
    if (_isDisposing || !m_chat)
        return;
    // One margin on either side: a width of 360 with margins of 20 leaves 320.
    const int width = _width - 2 * margin();
    if (m_title) {
        m_avatar->layOut({_width, _height - TopBarScreen::trueHeight()});
        m_title->setX(margin());
        m_title->draw(width);
    }
    // The people start where the settings end, so the settings must be laid out first. The panel
    // is updated last, when both columns have their final size.
    const int bottom = m_settings->layOut({margin(), 0}, width);
    m_people->layOut({margin(), bottom}, width);
    m_panel->update();
}

// --- The title ---

void ChatSettingsScreen::onTitleEdited()
{
    // Only sends the wish. The chat's own title is not touched here, and showTitle later puts
    // whatever the chat then holds into the field.
    ChatManager::changeChatTitle(m_chat->uid(), m_title->value(), m_chat->securityKey());
}

void ChatSettingsScreen::showTitle()
{
    if (m_title)
        m_title->updateValue(m_chat->title());
}

// --- Background, PIN, notifications ---

std::shared_ptr<Node> ChatSettingsScreen::backgroundThumbnail() const
{
    // There are three outcomes: an id found in the collection gives its small picture, an empty id
    // gives the plain colour, and an id the collection does not have gives light grey.
    const auto own = settings() ? settings()->chatSettings : nullptr;
    const QString id = own ? own->chatBackId : QString();
    const auto* background = ChatBackgroundCollection::getBackground(id);
    const auto circle = make<Sprite>();
    if (background)
        ImageManager::drawGraphicCircleImage(
            circle->graphics(), thumbnailRadius(), Assets::getAsset(background->small));
    else
        UI::drawElipseSquare(circle->graphics(), 2 * thumbnailRadius(), thumbnailRadius(),
            {.color = id.isEmpty() ? ChatBackground::PLAIN : AppTheme::GREY_LIGHT});
    return circle;
}

void ChatSettingsScreen::chooseBackground()
{
    const auto own = settings() ? settings()->chatSettings : nullptr;
    const auto data = make<BackgroundPickerData>();
    data->chatId = m_chat->uid();
    data->currentBackgroundId = own ? own->chatBackId : QString();
    openPicker(Screens::SelectBackgroundScreen, data);
}

void ChatSettingsScreen::onPinSwitch(bool on)
{
    // The switch has already been moved by the user, but no PIN exists until the dialog is
    // answered. Both answers therefore set the switch again to match the outcome.
    if (on)
        return DialogManager::showPin(inThisSession(answerTo<&ChatSettingsScreen::onPin>(this)));
    DialogManager::alert({
        .title = Lang::textAlert,
        .text = Lang::areYouSureRemovePin,
        .buttons = {Lang::textYes.text().toUpper(), Lang::textCancel.text().toUpper()},
        .callback = inThisSession(answerTo<&ChatSettingsScreen::onRemovePin>(this)),
    });
}

// Anything but button 1 with a non-empty PIN turns the switch back off. The delayed call captures
// the PIN and the chat but not the screen, so the PIN is still added if the screen has been
// disposed by then.
void ChatSettingsScreen::onPin(int button, const QString& pin)
{
    const bool isSet = button == 1 && !pin.isEmpty();
    if (!_isDisposed)
        m_pin->setIsOn(isSet);
    // The question that follows is refused while this dialog is open.
    if (isSet)
        Delayed::answer(1, inThisSession([pin, chat = m_chat] { ChatManager::addPin(pin, chat); }));
}

void ChatSettingsScreen::onRemovePin(int button)
{
    // The removal concerns the chat and goes ahead even when the screen is gone; only the switch
    // needs a living screen. Any button other than 1 turns the switch back on.
    if (button == 1)
        ChatManager::removePin(m_chat);
    if (!_isDisposed)
        m_pin->setIsOn(button != 1);
}

// --- People ---

void ChatSettingsScreen::openPicker(const ScreenClass& screen, const std::shared_ptr<ScreenData>& data)
{
    // The way back is set on the data before the change, since the next screen is handed this same
    // object.
    MobileGui::setBackToMainScreen(*data);
    MobileGui::changeMainScreen(screen, data);
}

void ChatSettingsScreen::showMembers() { openPicker(Screens::ChatUsersScreen, make<ChatPickerData>(m_chat)); }

void ChatSettingsScreen::addUsers()
{
    // In a chat with a partner in secret mode the tap does nothing. For a group the partner is not
    // looked at.
    const auto partner = isGroup() ? nullptr : m_chat->partner();
    if (!partner || !partner->secretMode())
        openPicker(Screens::SelectContactsScreen, make<ChatPickerData>(m_chat, Lang::addUserToChat));
}

void ChatSettingsScreen::addBot() { openPicker(Screens::SelectBotScreen, make<ChatPickerData>(m_chat, Lang::addBot)); }

// --- Leaving the chat ---

void ChatSettingsScreen::askToLeave()
{
    DialogManager::alert({
        .title = Lang::textConfirm,
        .text = Lang::alertConfirmLeaveConversation,
        .buttons = {Lang::textExit, Lang::textCancel.text().toUpper()},
        .callback = inThisSession(ifAgreed(answerTo<&ChatSettingsScreen::leave>(this))),
    });
}

void ChatSettingsScreen::leave()
{
    if (_isDisposed)
        return;
    // Who leaves by himself sees what lay behind the chat.
    m_endWatch = nullptr;
    // The uid, the disabled row and the listener are all in place before the request goes out, so
    // even an immediate answer is recognised by onUserRemoved.
    m_leftChat = m_chat->uid();
    m_leave->setIsEnabled(false);
    m_spinner->show();
    ChatManager::S_USER_REMOVED_FROM_CHAT.add(bind<&ChatSettingsScreen::onUserRemoved>(this));
    ChatManager::removeUser(m_leftChat);
}

void ChatSettingsScreen::onUserRemoved(const ChatManager::UserRemoved& answer)
{
    // The signal also tells of other users and other chats. Those answers leave the request
    // pending, with the spinner on.
    if (answer.userUID != Auth::uid() || answer.chatUID != m_leftChat)
        return;
    ChatManager::S_USER_REMOVED_FROM_CHAT.remove(bind<&ChatSettingsScreen::onUserRemoved>(this));
    m_leftChat.clear();
    m_spinner->setShown(false);
    if (!answer.success) {
        // The user is still in the chat, so what leave took away is restored: the watch for the
        // chat's end and the enabled row.
        m_endWatch = make<ChatEndWatch>(m_chat);
        return m_leave->setIsEnabled(true);
    }
    leaveChat(settings() ? settings()->backScreenData : nullptr, 0);
}

void ChatSettingsScreen::onBack()
{
    // Null data gives a null ofChat, and that keeps the next condition from reading _data. A chat
    // screen is reopened with its own data; everything else goes the usual way back.
    const auto ofChat = std::dynamic_pointer_cast<ChatScreenData>(_data ? _data->backScreenData : nullptr);
    if (ofChat && _data->backScreen == &Screens::ChatScreen)
        MobileGui::showChatScreen(ofChat, 1);
    else
        BaseScreen::onBack();
}

// --- Life ---

void ChatSettingsScreen::activateScreen()
{
    BaseScreen::activateScreen();
    // The base class may decline to activate; the parts must then stay inactive too.
    if (!_isActivated)
        return;
    m_topBar->activate();
    m_settings->activate();
    m_people->activate();
    if (m_title) {
        m_avatar->activate();
        m_title->activate();
    }
    m_panel->enable();
}

void ChatSettingsScreen::deactivateScreen()
{
    // After disposal the parts have been disposed by clearView and must not be called again.
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_topBar->deactivate();
    m_settings->deactivate();
    m_people->deactivate();
    if (m_title) {
        m_avatar->deactivate();
        m_title->deactivate();
    }
    m_panel->disable();
}

void ChatSettingsScreen::clearView()
{
    // Works from the inside out: the member rows before their column is emptied, the settings
    // before the panel that holds them, and the base class last.
    clearPeople();
    m_spinner->dispose();
    m_settings->dispose();
    if (m_title) {
        m_avatar->dispose();
        m_title->dispose();
    }
    m_topBar->dispose();
    m_panel->dispose();
    BaseScreen::clearView();
}

void ChatSettingsScreen::dispose()
{
    if (_isDisposing)
        return;
    m_endWatch = nullptr;
    // leave adds this listener with a plain add, so it is taken off by hand here. If the request
    // is still unanswered, the answer would otherwise reach a disposed screen.
    ChatManager::S_USER_REMOVED_FROM_CHAT.remove(bind<&ChatSettingsScreen::onUserRemoved>(this));
    BaseScreen::dispose();
}
