/*
 * Shows conversations under three filters: chats, answers and help. Rows are cached by filter in
 * m_rows; signals from the managers drop the stale entries, and the next fill builds them anew.
 * Some signals are heard for the whole life of the tab: while it is inactive they raise the two
 * m_mustLoad flags, and load turns these into requests on the next activation or filter change.
 * Loading notices and holds on rows are followed just while the tab is active.
 */
#include "screens/innerScreens/InnerChatScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/screenAction/customActions/CreateChatAction.h"
#include "data/screenAction/customActions/CreateRavloQuestionAction.h"
#include "gui/button/HidableButton.h"
#include "gui/components/StatusClip.h"
#include "gui/list/renderers/ListConversation.h"
#include "langs/Lang.h"
#include "screens/chat/ChatRowTaps.h"
#include "screens/innerScreens/EmptyClip.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WS.h"
#include "type/ChatRoomType.h"
#include "type/HitZoneType.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
constexpr const char* chats = "pg";
constexpr const char* answers = "q";
constexpr const char* help = "h";

// Rows of the support that stand for no chat.
constexpr int myAccount = -1;
constexpr int openAccount = -2;
}

InnerChatScreen::InnerChatScreen()
    : InnerListScreen(Screens::InnerChatScreen, "Chat",
        {{chats, Lang::textChats}, {answers, Lang::title_Ravlo}, {help, Lang::textHelp}})
{
}

void InnerChatScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    InnerListScreen::initScreen(data);
    // The base has already added its own action; inserting at the beginning puts chat creation
    // ahead of it.
    _params.actions.insert(_params.actions.begin(), make<CreateChatAction>());
}

void InnerChatScreen::createView()
{
    InnerListScreen::createView();
    list()->setContextAvaliable(true);
    setEmptyClip(make<EmptyClip>(Lang::textChatsNull, IconId::ChatsIllustration));
    addButton(bind<&InnerChatScreen::onButton>(this));
    drawButton();
    hearChats();
}

void InnerChatScreen::drawView()
{
    InnerListScreen::drawView();
    if (m_statusClip)
        placeStatusClip();
}

void InnerChatScreen::placeStatusClip()
{
    m_statusClip->setSize(_width, Config::fingers(0.6));
    // The position depends on the tab's height, so drawView must come here again after a change of
    // size.
    m_statusClip->setY(_height);
}

void InnerChatScreen::drawViewLang()
{
    // Titles depend on the language. They are renewed through the cached rows, so this loop has to
    // run before the cache is cleared; the base call may then refill the list from new rows.
    for (const auto& [id, chats] : m_rows)
        for (const auto& chat : chats)
            chat->updateTitle();
    m_rows.clear();
    InnerListScreen::drawViewLang();
}

// --- The list ---

const ChatManager::Chats& InnerChatScreen::rows()
{
    // Builds the rows for a filter on first use. "q" takes the answers, "h" the company chats, and
    // "pg" the private, group and public ones. The reference returned stays valid until the entry
    // is erased, so a caller should not keep it past a signal.
    if (!m_rows.contains(filter())) {
        m_rows[filter()] = filter() == QLatin1String(answers)
            ? AnswersManager::getAllAnswers()
            : ChatManager::getLatestChatsAndDatesFilter(
                filter() == QLatin1String(help) ? ChatRoomType::COMPANY : QStringLiteral("private,group,public"));
    }
    return m_rows[filter()];
}

bool InnerChatScreen::isLoaded() const
{
    // Answers have their own manager, so an empty answers list says nothing about whether the
    // chats have come, and the other way round.
    return filter() == QLatin1String(answers) ? AnswersManager::hasList() : ChatManager::isListHeld();
}

void InnerChatScreen::fill()
{
    show(List::Rows(rows().begin(), rows().end()), rendererOf<ListConversation>, {"avatarURL"});
}

bool InnerChatScreen::mustLoadAnswers() const { return m_mustLoadAnswers && filter() == QLatin1String(answers); }

bool InnerChatScreen::load()
{
    // Read before the requests go out, because onChats and onAnswers change the flags and could
    // run while a request is being made.
    const bool loads = m_mustLoadChats || mustLoadAnswers();
    if (m_mustLoadChats || !ChatManager::isListHeld())
        ChatManager::getChats();
    if (mustLoadAnswers())
        AnswersManager::getAnswers();
    return loads;
}

void InnerChatScreen::onFilter()
{
    drawButton();
    // The rows at hand are shown without waiting for the request; a later signal replaces them.
    load();
    fill();
}

// --- Rows ---

void InnerChatScreen::onItemTap(const std::shared_ptr<Object>& record, int index)
{
    const auto chat = std::dynamic_pointer_cast<ChatVO>(record);
    if (!chat)
        return;
    // The zone is looked at first, so that a tap on the call or delete part of a row does not open
    // the chat as well.
    const QString zone = list()->tappedZone(index);
    if (zone == QLatin1String(HitZoneType::CALL))
        ChatRowTaps::call(chat);
    else if (zone == QLatin1String(HitZoneType::DELETE))
        ChatRowTaps::askToLeave(chat);
    else if (chat->uid().isEmpty())
        openWithoutUid(chat);
    else
        openChat(chat);
}

void InnerChatScreen::openWithoutUid(const Chat& chat)
{
    // Negative pids mark the two account rows: -1 leads to the payments screen and -2 to opening
    // an account. Another pid, such as 7, is taken as a support chat.
    if (chat->pid() == myAccount) {
        const auto payments = make<PaymentsScreenData>();
        payments->destinationAPI = QLatin1String(PayAPIManager::SWISS_API_NAME);
        MobileGui::changeMainScreen(Screens::PaymentsScreen, payments);
    } else if (chat->pid() == openAccount) {
        PayAPIManager::openSwissQEN();
    } else {
        MobileGui::showChatScreen(ChatScreenData::ofSupport(chat->pid()));
    }
}

void InnerChatScreen::onHold(const std::shared_ptr<Object>& record)
{
    const auto chat = std::dynamic_pointer_cast<ChatVO>(record);
    // Channels and company chats get no menu on a long press.
    if (chat && chat->type() != ChatRoomType::CHANNEL && chat->type() != ChatRoomType::COMPANY)
        ChatRowTaps::showMenu(chat);
}

// --- The floating button ---

void InnerChatScreen::drawButton()
{
    // Help has no button. The design is set even then, so the button is right when it shows again.
    button()->setVisible(filter() != QLatin1String(help));
    button()->setDesign(filter() == QLatin1String(answers) ? IconId::AddQuestionIcon : IconId::NumericKeyboardIcon);
}

void InnerChatScreen::onButton()
{
    if (filter() == QLatin1String(answers)) {
        make<CreateRavloQuestionAction>()->execute();
        return;
    }
    openScreen(Screens::StartChatByPhoneScreen);
}

// --- What the managers tell ---

// As long as the tab lives: what changes while another one is on show is loaded later.
void InnerChatScreen::hearChats()
{
    const Callback<> onChats = bind<&InnerChatScreen::onChats>(this);
    hear<ChatManager::S_LATEST>(onChats);
    hear<ChatManager::S_LATEST_OVERRIDE>(onChats);
    hear<Auth::AUTH_DATA_UPDATED>(onChats);
    hear<ChatManager::S_LATEST_REPOSITION>(bind<&InnerChatScreen::onReposition>(this));
    const Callback<Chat> onChanged = bind<&InnerChatScreen::onChatChanged>(this);
    hear<ChatManager::S_CHAT_UPDATED>(onChanged);
    hear<ChatManager::S_CHAT_UNREADED_UPDATED>(onChanged);
    hear<ChannelsManager::S_CHANNEL_UPDATED>(onChanged);
    hear<AnswersManager::S_ANSWERS>(bind<&InnerChatScreen::onAnswers>(this));
    hear<WS::S_CONNECTED>(bind<&InnerChatScreen::onConnected>(this));
}

void InnerChatScreen::followLoading(bool on)
{
    follow(ChatManager::S_SERVER_DATA_LOAD_START, bind<&InnerChatScreen::onLoadStart>(this), on);
    follow(ChatManager::S_SERVER_DATA_LOAD_END, bind<&InnerChatScreen::onLoadEnd>(this), on);
    // Notices name people who are known only now.
    follow(UsersManager::S_USERS_FULL_DATA, bind<&InnerChatScreen::onNames>(this), on);
}

void InnerChatScreen::onNames() { list()->refresh(); }

void InnerChatScreen::onChats()
{
    // A signal that comes while the tab is active brings the news itself, so nothing is owed. One
    // that comes while it is inactive sets the flag, and the next load asks for the chats. The
    // cache goes in both cases.
    m_mustLoadChats = !_isActivated;
    m_rows.clear();
    if (_isActivated)
        fillWhenStill();
}

// Just the chats are dropped, as answers and help are cached under other keys. The list on show is
// left as it is, and the new order appears with the next fill.
void InnerChatScreen::onReposition() { m_rows.erase(chats); }

void InnerChatScreen::onChatChanged(const Chat& chat)
{
    if (!chat)
        return;
    // On show, the row is updated in place. Otherwise the chat's type decides what to reload: a
    // question marks the answers, a channel marks nothing as it has no place in these lists, and
    // the rest mark the chats.
    if (_isActivated)
        list()->updateItem(chat);
    else if (chat->type() == ChatRoomType::QUESTION)
        m_mustLoadAnswers = true;
    else if (chat->type() != ChatRoomType::CHANNEL)
        m_mustLoadChats = true;
}

void InnerChatScreen::onAnswers()
{
    m_mustLoadAnswers = !_isActivated;
    m_rows.erase(answers);
    // The cache is dropped under whichever filter is on, but a refill is needed just when the
    // answers are what the user sees.
    if (_isActivated && filter() == QLatin1String(answers))
        fillWhenStill();
}

void InnerChatScreen::onConnected()
{
    // While inactive, a reconnect costs no request: both lists are marked and loaded when the tab
    // is opened or the filter calls for them.
    if (!_isActivated) {
        m_mustLoadChats = true;
        m_mustLoadAnswers = true;
        return;
    }
    ChatManager::getChats();
    if (filter() == QLatin1String(answers))
        AnswersManager::getAnswers();
}

void InnerChatScreen::onLoadStart()
{
    // The notice is made on first use and kept. It is added above the existing children, so the
    // button has to be raised again.
    if (!m_statusClip) {
        m_statusClip = make<StatusClip>();
        _view->addChild(m_statusClip);
        placeStatusClip();
        putButtonOnTop();
    }
    m_statusClip->show(Lang::updatingConversations);
}

void InnerChatScreen::onLoadEnd()
{
    if (m_statusClip)
        m_statusClip->hide();
}

// --- Life ---

void InnerChatScreen::activateScreen()
{
    InnerListScreen::activateScreen();
    if (!_isActivated)
        return;
    list()->S_ITEM_HOLD.add(bind<&InnerChatScreen::onHold>(this));
    followLoading(true);
    // When nothing marked was asked for, no new list is expected, so the rows are redrawn here to
    // catch up with what changed meanwhile.
    if (!load())
        list()->refresh();
}

void InnerChatScreen::deactivateScreen()
{
    if (!_isActivated)
        return;
    InnerListScreen::deactivateScreen();
    list()->S_ITEM_HOLD.remove(bind<&InnerChatScreen::onHold>(this));
    followLoading(false);
    // The end signal is no longer followed at this point, so a notice still on show is hidden by
    // hand.
    onLoadEnd();
}

void InnerChatScreen::clearView()
{
    if (m_statusClip)
        m_statusClip->destroy();
    InnerListScreen::clearView();
}
