/*
 * Opens a chat, shows its messages and arranges the bars, panels and the composer around them.
 * Activation asks for the chat once, and onChatOpened fills the parts when the engine reports it;
 * after that, signals bring messages, questions and changes of rights to the handlers, which pass
 * them on. The open chat belongs to ChatManager and may be null or another one, so the handlers
 * check it before they act. Changes of size end in layOut, which measures upwards from the
 * composer. A puzzle or a payment switches the screen off for a while, and resume brings it back.
 */
#include "screens/ChatScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/puzzle/Puzzle.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "screens/chat/AboveComposer.h"
#include "screens/chat/AnswerButtons.h"
#include "screens/chat/BelowTopBar.h"
#include "screens/chat/ChatBackground.h"
#include "screens/chat/ChatMessageList.h"
#include "screens/chat/ChatMessageTaps.h"
#include "screens/chat/ChatNotices.h"
#include "screens/chat/ChatSender.h"
#include "screens/chat/ChatVoices.h"
#include "screens/chat/InvoiceProcessView.h"
#include "screens/chat/PublicQuestion.h"
#include "screens/chat/QuestionCard.h"
#include "screens/chat/chatTitle.h"
#include "screens/chat/leaveChat.h"
#include "screens/chat/openChat.h"
#include "sys/callManager/CallManager.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/sound/SoundController.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/ChannelUpdate.h"
#include "sys/ws/WS.h"
#include "type/ActionType.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "utils/GlobalDate.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

namespace {
// A new payment, or a second end within this time, cancels the wait.
constexpr double secondsAfterPayment = 0.4;
// Compared as a whole, unlike the table below, which looks at how an error begins.
constexpr QLatin1String onlyFriends("chat.04 No access - user want to chat only with friends");

// A start of "io" fits "io timeout" too, so the order of the rows matters where one start begins
// another.
struct OpeningError {
    const char* start;
    const LangText* words; // null = none
    bool leavesOpenChat; // a chat that did not open is left in any case
};

// The first that fits says what becomes of the screen, or else the last.
constexpr OpeningError errors[] {
    {ActionType::CHAT_CLOSE_ON_ERROR, nullptr, true},
    {"que..06", nullptr, true}, // those about the question are explained already
    {"que..07", nullptr, true},
    {"que..09", nullptr, true},
    {"que..16", &Lang::questionYouAreBanned, true},
    {"io", &Lang::textConnectionError, true},
    {"Json error", &Lang::TEXT_SERVER_CANNT_RESPOND, false},
    {"", &Lang::somethingWentWrong, false},
};
}

// --- Life ---

void ChatScreen::createView()
{
    BaseScreen::createView();
    m_background = make<ChatBackground>();
    m_background->onPictureShown = bind<&ChatScreen::onBackground>(this);
    // The order of creation counts: voices, taps and notices are given the list made here, and the
    // taps need the voices as well.
    m_messages = make<ChatMessageList>();
    m_voices = make<ChatVoices>(m_messages->list());
    m_taps = make<ChatMessageTaps>(*this, m_messages->list(), m_voices);
    m_messages->list()->S_UP.add(bind<&ChatScreen::onListRelease>(this));
    m_notices = make<ChatNotices>(*this, m_messages);
    m_topBar = make<TopBarChat>(this);
    m_sender = make<ChatSender>(*this);
    m_sender->input()->S_HEIGHT_CHANGED.add(bind<&ChatScreen::onComposerMoved>(this));
    m_aboveComposer = make<AboveComposer>();
    m_belowTopBar = make<BelowTopBar>();
    m_belowTopBar->onLockTap = bind<&ChatScreen::askForPin>(this);
    m_belowTopBar->onRows = bind<&ChatScreen::makeWayForRows>(this);
    m_answerButtons = make<AnswerButtons>(*this);
    m_publicQuestion = make<PublicQuestion>(*this);
    m_questionCard = make<QuestionCard>(*this);
    // Later ones lie above earlier ones, and the payment view, added last, lies over them all. The
    // question card is not among them; showInfo opens it.
    const std::shared_ptr<Node> bottomToTop[] {m_background, m_messages, m_topBar->view(), m_sender->input(),
        m_aboveComposer, m_answerButtons, m_publicQuestion, m_belowTopBar};
    for (const auto& part : bottomToTop)
        _view->addChild(part);
    m_payment = make<InvoiceProcessView>();
    _view->addChild(m_payment);
    // Comes last because some signals are bound to m_messages itself and others may reach any
    // part.
    hearEngine();
}

void ChatScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = Lang::textChats;
    // A screen that was still sliding in when this one was asked for has opened its chat since. What is written here
    // would go there until the own one has come.
    if (const auto open = ChatManager::getCurrentChat(); open && open != knownChat())
        ChatManager::closeChat();
    // Only noted here: the chat is asked for by the first activation that goes through.
    m_mustOpenChat = true;
    m_belowTopBar->showForwarding();
    // Finds a draft only if the chat is known by now; onChatOpened tries again.
    takeDraft();
}

void ChatScreen::drawView()
{
    const int barHeight = Config::APPLE_TOP_OFFSET() + Config::TOP_BAR_HEIGHT();
    m_topBar->setWidthAndHeight(_width, barHeight);
    // The stage stays as it is while a keyboard comes and goes.
    m_background->setSize(_width, int(Stage::current()->height()), barHeight);
    updateBackground();
    m_belowTopBar->place(barHeight, _width);
    m_sender->input()->setBarWidth(_width);
    // Has to come before layOut, which takes the composer's top as its starting point.
    m_sender->moveToBottom();
    m_sender->updateChatInput();
    layOut();
}

void ChatScreen::layOut()
{
    // The composer may still report a move while the parts are being taken down.
    if (_isDisposing)
        return;
    const int composer = m_sender->top();
    // With the composer at 700, buttons of 150 and a top bar of 80, the buttons start at 550 and
    // stay. With the composer at 200 they would start at 50, under the bar, so they are hidden and
    // the messages reach down to 200.
    const int buttons = m_answerButtons->place(composer, _width);
    // In a low window a panel below the composer leaves no room for them.
    const bool hasRoom = composer - buttons >= m_topBar->height();
    m_answerButtons->setVisible(hasRoom);
    const int bottom = hasRoom ? composer - buttons : composer;
    // The question panel comes after the buttons because it needs to know where its room ends.
    // What it leaves goes to the messages.
    const int top = m_publicQuestion->place(m_topBar->height(), _width, bottom);
    m_messages->place(top, _width, bottom - top);
    // The panel's part alone: a top of 200 below a bar of 80 gives 120. makeWayForRows counts with
    // it and so has to follow.
    m_panelHeight = top - m_topBar->height();
    makeWayForRows();
    m_messages->list()->setActivityPadding(m_publicQuestion->overlap());
    m_aboveComposer->place(bottom);
}

void ChatScreen::startRenderingBitmap()
{
    if (ChatSender::checkWritingAvaliablity())
        m_sender->input()->showBG();
}

void ChatScreen::activateScreen()
{
    // The end of a puzzle or of a payment can lead back here through resume, so nothing is lost by
    // turning away now.
    if (_isActivated || _isDisposed || Puzzle::isOpened() || InvoiceManager::isProcessingInvoice())
        return;
    BaseScreen::activateScreen();
    // The exchange lets the chat be opened once; later activations merely wake the parts.
    if (std::exchange(m_mustOpenChat, false)) {
        const auto data = chatData();
        // Without data there is no chat to open and no place to return to, so the main screen
        // takes over.
        if (!data) {
            MobileGui::changeMainScreen(Screens::RootScreen);
            return;
        }
        openChat(*data);
        // What came of it at once may have closed the screen.
        if (_isDisposed || !_isActivated)
            return;
    }
    m_messages->activate();
    m_topBar->activate();
    m_topBar->setCallCallback(&ChatManager::callToChatUser);
    m_belowTopBar->activate();
    m_answerButtons->activate();
    m_publicQuestion->activate();
    m_sender->activate();
    m_background->reveal();
    // A chat that is already open and locked needs its button now, without waiting for a signal.
    if (const auto chat = ChatManager::getCurrentChat(); chat && chat->locked())
        showLockButton();
    layOut();
}

void ChatScreen::deactivateScreen()
{
    // Puzzle and payment may both ask for this, and the second call must find nothing left to do.
    if (!_isActivated)
        return;
    BaseScreen::deactivateScreen();
    m_messages->deactivate();
    m_topBar->deactivate();
    m_belowTopBar->deactivate();
    m_answerButtons->deactivate();
    m_publicQuestion->deactivate();
    m_sender->deactivate();
    // Sounds would otherwise play on after the screen is left or covered.
    if (const auto chat = ChatManager::getCurrentChat())
        SoundController::stopSoundsByChat(chat->uid());
}

void ChatScreen::resume()
{
    // Something else may have been opened over the chat in the meantime, and the chat must not
    // wake beneath it.
    if (_isDisposed || MobileGui::isMainLayerCovered())
        return;
    activateScreen();
    // Runs even if activateScreen turned back at once, since calls and payments may have changed
    // what can be written.
    m_sender->updateChatInput();
}

void ChatScreen::onCallChanged()
{
    // An inactive screen leaves it to resume.
    if (_isActivated)
        m_sender->updateChatInput();
}

void ChatScreen::clearView()
{
    // Goes roughly against the order of creation, so that parts built on others go first: the
    // notices before the messages they stand in. The base class clears the view last.
    m_payment->dispose();
    m_belowTopBar->dispose();
    m_publicQuestion->dispose();
    m_answerButtons->dispose();
    m_aboveComposer->dispose();
    m_sender->dispose();
    m_topBar->dispose();
    m_notices->dispose();
    m_messages->dispose();
    m_background->dispose();
    BaseScreen::clearView();
}

void ChatScreen::dispose()
{
    if (_isDisposing)
        return;
    // Read while the sender is still there to be asked. The draft waits in the chat's own record
    // until takeDraft fetches it.
    if (const auto chat = knownChat())
        chat->draft = m_sender->typedText();
    // The chat stays open in the engine until another one is shown.
    ChatManager::onExitChat();
    BaseScreen::dispose();
}

// Several signals are bound to the raw pointer of m_messages, which therefore must exist by now
// and must not be replaced while they are heard.
void ChatScreen::hearEngine()
{
    hear<ChatManager::S_CHAT_OPENED>(bind<&ChatScreen::onChatOpened>(this));
    hear<ChatManager::S_CHAT_ENDED>(bind<&ChatScreen::onChatEnded>(this));
    hear<ChatManager::S_ERROR_CANT_OPEN_CHAT>(bind<&ChatScreen::onError>(this));
    hear<ChatManager::S_MESSAGES>(bind<&ChatScreen::onMessages>(this));
    hear<ChatManager::S_HISTORICAL_MESSAGES>(bind<&ChatScreen::onOlderMessages>(this));
    hear<ChatManager::S_MESSAGES_LOADING_FROM_PHP>(bind<&ChatMessageList::onLoadStart>(m_messages.get()));
    hear<ChatManager::S_REMOTE_MESSAGES_STOP_LOADING>(bind<&ChatMessageList::onLoadEnd>(m_messages.get()));
    hear<ChatManager::S_MESSAGE>(bind<&ChatScreen::onMessage>(this));
    hear<ChatManager::S_MESSAGE_UPDATED>(bind<&ChatScreen::onMessageUpdated>(this));
    hear<ChatManager::S_CHAT_STAT_CHANGED>(bind<&ChatScreen::onReadOn>(this));
    hear<ChatManager::S_PIN>(bind<&ChatScreen::onPin>(this));
    hear<GlobalDate::S_NEW_DATE>(bind<&ChatMessageList::updateDays>(m_messages.get()));
    hear<UsersManager::S_USERS_FULL_DATA>(bind<&ChatScreen::onNames>(this));
    hear<WS::S_CONNECTED>(bind<&ChatScreen::askForQuestion>(this));
    hear<QuestionsManager::S_QUESTION>(bind<&ChatScreen::onQuestion>(this));
    hear<QuestionsManager::S_QUESTION_NEW>(bind<&ChatScreen::onQuestion>(this));
    hear<QuestionsManager::S_QUESTION_CLOSED>(bind<&ChatScreen::onQuestionClosed>(this));
    hear<ChannelsManager::S_CHANNEL_SETTINGS_UPDATED>(bind<&ChatScreen::onChannelChanged>(this));
    hear<ChannelsManager::S_CHANNEL_MODERATORS_UPDATED>(bind<&ChatScreen::onModeratorsChanged>(this));
    hear<CallManager::S_CALLVO_CHANGED>(bind<&ChatScreen::onCallChanged>(this));
    hear<InvoiceManager::S_START_PROCESS_INVOICE>(bind<&ChatScreen::onPaymentStart>(this));
    hear<InvoiceManager::S_STOP_PROCESS_INVOICE>(bind<&ChatScreen::onPaymentEnd>(this));
    hear<Puzzle::S_PUZZLE_OPENED>(bind<&ChatScreen::deactivateScreen>(this));
    hear<Puzzle::S_PUZZLE_CLOSED>(bind<&ChatScreen::resume>(this));
}

// --- Opening ---

void ChatScreen::onChatOpened()
{
    const auto chat = ChatManager::getCurrentChat();
    const auto data = chatData();
    // The signal alone is no proof: the chat may be closed again, or the screen may have no data.
    if (!chat || !data)
        return;
    // Whoever keeps this record as the way back comes back to this very chat.
    data->chatVO = chat;
    // The second try, for a chat that became known only by opening.
    takeDraft();
    m_topBar->update();
    // Settings already in the record are used as they are; otherwise onChatSettings takes them in
    // later and redraws what depends on them.
    if (!data->settings)
        ChatManager::getChatSettingsModel(
            chat->uid(), Callback<std::shared_ptr<ChatSettingsModel>>(bind<&ChatScreen::onChatSettings>(this)));
    updateBackground();
    m_sender->updateChatInput();
    m_aboveComposer->onChatOpened();
    m_belowTopBar->onChatOpened();
    m_answerButtons->update();
    m_publicQuestion->onChatOpened();
    askForQuestion();
    if (chat->type() == ChatRoomType::CHANNEL && !chat->isPublicQuestion())
        ChannelsManager::setInOut(true);
    // The parts filled above may have changed their heights.
    layOut();
    // Taken out of the record, so that the same payment does not start again when the chat is
    // opened a second time.
    if (const auto task = std::exchange(data->unfinishedPayTask, nullptr))
        InvoiceManager::preProcessInvoce(task);
}

// Known from the start in most cases, else once it is open.
std::shared_ptr<ChatVO> ChatScreen::knownChat() const
{
    const auto data = chatData();
    return data ? ChatManager::getChatByUID(data->targetUid()) : nullptr;
}

void ChatScreen::takeDraft()
{
    const auto chat = knownChat();
    // The exchange empties the draft as it is taken. The later call from onChatOpened thus finds
    // nothing and does not write over what was typed since.
    if (const QString draft = chat ? std::exchange(chat->draft, {}) : QString(); !draft.isEmpty())
        m_sender->input()->restore(draft);
}

void ChatScreen::onChatSettings(const std::shared_ptr<ChatSettingsModel>& settings)
{
    const auto data = chatData();
    // The answer may come after the screen has gone.
    if (_isDisposed || !data)
        return;
    // Kept in the record so that onChatOpened need not ask again.
    data->settings = settings;
    updateBackground();
    m_topBar->update();
}

void ChatScreen::onChatEnded(const ChatManager::Chat& chat)
{
    // As long as the screen's own chat has still to be opened, one that ends is not its own and is
    // no reason to leave.
    if (!m_mustOpenChat && chat == ChatManager::getCurrentChat())
        leave();
}

void ChatScreen::onError(const QString& error)
{
    // Comes before the decision, so the list gives up also when the screen stays.
    m_messages->giveUp();
    if (error == onlyFriends) {
        m_notices->addFriendsOnly();
        return;
    }
    // The search stops before the last row and returns it if no other fits, so the result can be
    // used without a check. "que..07 closed" finds its row and gets no words, while an unlisted
    // text gets the general ones.
    const auto& known = *std::find_if(std::begin(errors), std::prev(std::end(errors)),
        [&](const OpeningError& each) { return error.startsWith(QLatin1String(each.start)); });
    // With a chat open, "Json error" is passed over without a word; with none it is shown and the
    // screen is left. An empty error leaves in both cases.
    if (ChatManager::getCurrentChat() && !known.leavesOpenChat && !error.isEmpty())
        return;
    if (known.words)
        ToastMessage::display(*known.words);
    leave();
}

// --- Messages ---

void ChatScreen::onMessages()
{
    // The notices need the list as it was before the new messages and once more after they are
    // shown.
    m_notices->beforeMessages();
    m_messages->show();
    m_notices->afterMessages();
    m_answerButtons->update();
    m_voices->update();
}

void ChatScreen::onOlderMessages() { m_messages->showOlder(); }

void ChatScreen::onMessage(const ChatManager::Message& message)
{
    // The signal also tells of messages in other chats.
    if (!OpenChat::is(message->chatUID()))
        return;
    m_messages->add(message);
    m_aboveComposer->onMessageOf(message->userUID());
    m_answerButtons->update();
}

void ChatScreen::onMessageUpdated(const ChatManager::Message& message) { m_messages->update(message); }

void ChatScreen::onReadOn(const ChatManager::Chat& chat)
{
    if (chat == ChatManager::getCurrentChat())
        redrawMessages();
}

void ChatScreen::redrawMessages() { m_messages->list()->refresh(); }

void ChatScreen::onPin() { m_messages->updateAll(); }

// --- Title and way back ---

QString ChatScreen::getTitleValue() const
{
    const auto data = chatData();
    return data ? chatTitle(*data) : QString();
}

void ChatScreen::onNames()
{
    m_messages->updateNames();
    m_topBar->redrawTitle();
}

void ChatScreen::onBack()
{
    // A panel closes like the phone's own keyboard.
    if (!m_sender->input()->closeMediaKeyboard())
        leave();
}

void ChatScreen::leave()
{
    m_sender->moveToBottom();
    leaveChat(data());
}

// --- Background ---

void ChatScreen::updateBackground()
{
    const auto data = chatData();
    // Both may be null, before the chat is open or before its settings have come.
    m_background->update(ChatManager::getCurrentChat().get(), data ? data->settings.get() : nullptr);
    onBackground();
}

// The rows choose the colour of their texts by it.
void ChatScreen::onBackground()
{
    m_aboveComposer->setTextColour(m_background->textColour());
    const auto chat = ChatManager::getCurrentChat();
    // drawView comes here too, so the rows are redrawn only if the brightness has really changed.
    if (!chat || chat->settings.backgroundBrightness == m_background->brightness())
        return;
    // Stored before the redraw, as the rows read it from there.
    chat->settings.backgroundBrightness = m_background->brightness();
    redrawMessages();
}

// --- What lies around the messages ---

void ChatScreen::showLockButton() { m_belowTopBar->showLock(true); }

void ChatScreen::hideLockButton() { m_belowTopBar->showLock(false); }

void ChatScreen::askForPin() { m_topBar->onLockButtonTap(); }

bool ChatScreen::isTypedInto() const
{
    return m_sender->input()->softKeyboardActivated() || m_sender->input()->mediaScreenActivated();
}

void ChatScreen::edit(const ChatMessageVO& message) { m_sender->edit(message); }

// What hangs below the top bar stays in sight, however much is written, but leaves the composer its one line. It covers
// no message for good.
void ChatScreen::makeWayForRows()
{
    // With a bar of 80 and rows of 60 the composer's top must be at 140 or lower; at 130 the rows
    // are hidden.
    m_belowTopBar->setVisible(m_topBar->height() + m_belowTopBar->rowsHeight() <= m_sender->top());
    // The messages already start below the question panel, so they leave only what the rows need
    // beyond it: rows of 60 over a panel of 40 take 20, over one of 120 nothing.
    m_messages->leaveAbove(std::max(0, m_belowTopBar->rowsHeight() - m_panelHeight));
    // Rows and panel share the same place, so the taller one counts, not their sum.
    const int rows = std::max(m_belowTopBar->rowsHeight(), m_panelHeight);
    const int limit = m_topBar->height() + rows + Config::DOUBLE_MARGIN() + Config::MARGIN() + Config::FINGER_SIZE();
    // A new limit may move the composer, which leads through onComposerMoved and layOut back here.
    // The comparison ends that circle, because the second time the limit is the same.
    if (std::exchange(m_composerLimit, limit) != limit)
        m_sender->input()->setMaxTopY(limit);
}

// Who turns to the messages or to the composer needs the room.
void ChatScreen::onListRelease() { m_publicQuestion->collapse(); }

void ChatScreen::onComposerMoved()
{
    const int top = m_sender->top();
    const QSize stage = Stage::current()->size();
    // Both exchanges run before the test, so that a move caused by turning is remembered too and
    // is not taken for one by the user later.
    const bool isTurned = std::exchange(m_composerStage, stage) != stage;
    const bool hasMoved = std::exchange(m_composerTop, top) != top;
    // A top that goes from 900 to 600 on the same stage means that somebody is writing, and the
    // panel gives way. On a turned stage the same move says nothing about the user.
    if (hasMoved && !isTurned && _isActivated)
        m_publicQuestion->collapse();
    layOut();
}

// --- Questions and channels ---

void ChatScreen::showInfo() { m_questionCard->open(); }

// Questions are loaded when their tab is first seen, and closed ones only when somebody asks for them.
void ChatScreen::askForQuestion()
{
    const auto chat = ChatManager::getCurrentChat();
    // A reconnect calls this again, so a question already attached ends it here.
    if (!chat || chat->questionID().isEmpty() || chat->getQuestion())
        return;
    // One that is not known yet is left to S_QUESTION, which leads to onQuestion as well.
    if (const auto known = QuestionsManager::getQuestionByUID(chat->questionID()))
        onQuestion(known);
}

void ChatScreen::onQuestion(const std::shared_ptr<QuestionVO>& question)
{
    const auto chat = ChatManager::getCurrentChat();
    // The signals carry questions of other chats too.
    if (!chat || !question || question->uid() != chat->questionID())
        return;
    // It may have come only after its chat.
    if (!chat->getQuestion() && chat->setQuestion(question))
        m_messages->show();
    m_messages->list()->updateItem(chat->getEuroActionMessageVO());
    m_answerButtons->update();
    m_publicQuestion->onQuestionChanged();
    m_topBar->redrawTitle();
    m_sender->updateChatInput();
}

void ChatScreen::onQuestionClosed(const QString& questionUID)
{
    const auto chat = ChatManager::getCurrentChat();
    // The screen is not left here; the list gives up as it does after an error.
    if (chat && chat->questionID() == questionUID)
        m_messages->giveUp();
}

void ChatScreen::onChannelChanged(const QString& event, const QString& channelUID)
{
    if (!OpenChat::is(channelUID))
        return;
    // Other events of the channel change nothing on this screen.
    if (event == ChannelUpdate::BACKGROUND_CHANGED)
        updateBackground();
    else if (event == ChannelUpdate::TITLE_CHANGED)
        m_topBar->redrawTitle();
    else if (event == ChannelUpdate::MODE_CHANGED)
        m_sender->updateChatInput();
}

void ChatScreen::onModeratorsChanged(const QString& event, const QString& channelUID)
{
    // These two tell of a change to the user's own rights, which decide what the composer and the
    // top bar offer.
    const bool isMe
        = event == ChannelsManager::ADDED_TO_MODERATORS || event == ChannelsManager::REMOVED_FROM_MODERATORS;
    if (!isMe || !OpenChat::is(channelUID))
        return;
    m_sender->updateChatInput();
    m_topBar->update();
}

// --- Payments over the chat ---

void ChatScreen::onPaymentStart()
{
    // The wait after an earlier payment could otherwise end in the middle of this one and call
    // resume.
    Delayed::cancel(bind<&ChatScreen::resume>(this));
    deactivateScreen();
    // Done here directly, because onCallChanged and others skip an inactive screen.
    m_sender->updateChatInput();
}

void ChatScreen::onPaymentEnd()
{
    Delayed::cancel(bind<&ChatScreen::resume>(this));
    const auto& task = InvoiceManager::getCurrentInvoiceData();
    // With no payment data, or with a screen named to handle the outcome, no return is planned and
    // the chat stays off until something else activates it.
    if (task && task->handleInCustomScreenName.isEmpty())
        Delayed::seconds(secondsAfterPayment, bind<&ChatScreen::resume>(this));
}
