/*
 * Lists the people who got reactions in a question's chat and lets the owner of a question that is
 * still unpaid tap one of them to send him the tips. initScreen() settles the question and chat
 * ids and asks ChannelsManager for the reactions; the answer comes by signal to onReactions(),
 * which fills m_reactions and brings in the tabs. From then on showRows() sorts and redraws at a
 * change of tab. questionToPay() decides both whether the title pulses and whether a tap on a row
 * does anything.
 */
#include "screens/dialogs/questions/ScreenQuestionReactionsDialog.h"

#include "Config.h"
#include "data/GiftData.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ChatUserReactionRenderer.h"
#include "gui/tabs/FilterTabs.h"
#include "langs/Lang.h"
#include "platform/TextField.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/Gifts.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/UsersManager.h"
#include "type/GiftType.h"
#include "utils/Animator.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/chat/QuestionUserReactions.h"

#include <algorithm>

namespace {
// Ids handed to the tabs. showRows() goes by the index of the selected tab instead, so Mine has to
// be added first (0) and All second (1).
const QString FILTER_MINE = QStringLiteral("filterMine");
const QString FILTER_ALL = QStringLiteral("filterAll");

int tabsHeight() { return Config::fingers(0.85); }

// Null unless its owner is still to choose who gets the tips.
std::shared_ptr<QuestionVO> questionToPay(const QString& uid)
{
    // Looked up anew at each call rather than kept, so that drawing and tapping go by the state of
    // that moment.
    const auto question = uid.isEmpty() ? nullptr : QuestionsManager::getQuestionByUID(uid);
    return question && question->isMine() && !question->isPaid() ? question : nullptr;
}
}

ScreenQuestionReactionsDialog::ScreenQuestionReactionsDialog()
    : LoadingListDialog("ScreenQuestionReactionsDialog")
{
}

void ScreenQuestionReactionsDialog::createView()
{
    LoadingListDialog::createView();
    m_sortBy = UIFactory::createLabel(0.3, AppTheme::GREY_MEDIUM);
    m_tabs = make<FilterTabs>();
    m_tabs->setBackgroundVisible(false);
    m_tabs->add(Lang::textMine, FILTER_MINE, true, FilterTabs::LEFT);
    m_tabs->add(Lang::textAll, FILTER_ALL, false, FilterTabs::RIGHT);
    m_tabs->S_ITEM_SELECTED.add(bind<&ScreenQuestionReactionsDialog::onFilter>(this));
}

void ScreenQuestionReactionsDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    LoadingListDialog::initScreen(data);
    // Ids from the data win; the current chat fills in those still null. With a questionUID of
    // "q1" and no chatUID, "q1" stays and the chat's own uid is taken.
    if (const auto own = dataAs<QuestionReactionsData>()) {
        m_questionUID = own->questionUID;
        m_chatUID = own->chatUID;
    }
    if (const auto chat = ChatManager::getCurrentChat()) {
        if (m_questionUID.isNull())
            m_questionUID = chat->questionID();
        if (m_chatUID.isNull())
            m_chatUID = chat->uid();
    }
    // Added before the request, so that an answer given within the call is heard too.
    ChannelsManager::S_TOP_REACTIONS_LOADED_FROM_PHP.add(bind<&ScreenQuestionReactionsDialog::onReactions>(this));
    ChannelsManager::getQuestionTopReactions(m_chatUID);
}

void ScreenQuestionReactionsDialog::onReactions(
    const std::shared_ptr<ChannelsManager::Reactions>& reactions, const QString& chatUID)
{
    // The signal is shared and also brings the reactions of other chats. Those are passed over,
    // and the dialog goes on listening for its own.
    if (_isDisposed || chatUID != m_chatUID)
        return;
    ChannelsManager::S_TOP_REACTIONS_LOADED_FROM_PHP.remove(bind<&ScreenQuestionReactionsDialog::onReactions>(this));
    endLoading();
    // Without reactions the caption and tabs stay out of topBox, and the empty m_reactions tells
    // drawHead() and activateScreen() to leave them out as well.
    if (!reactions || reactions->empty())
        return;
    m_reactions = *reactions;
    m_sortBy->setText(Lang::sortBy);
    topBox->addChild(m_sortBy);
    topBox->addChild(m_tabs->view());
    // When the answer comes late, activateScreen() has already run and skipped the tabs.
    if (_isActivated)
        m_tabs->activate();
    showRows();
}

void ScreenQuestionReactionsDialog::onFilter()
{
    if (!_isDisposed)
        showRows();
}

void ScreenQuestionReactionsDialog::showRows()
{
    const bool byAll = m_tabs->indexSelected() == 1;
    // Highest tally first. The sort works in place and is stable, so equal tallies keep the order
    // of the tab before. Say A has mine 2, all 5 and B has mine 2, all 9: All puts B before A, and
    // going back to Mine leaves B first.
    std::ranges::stable_sort(
        m_reactions, std::greater(), [byAll](const auto& person) { return byAll ? person->all : person->mine; });
    list->setData(m_reactions,
        byAll ? rendererOf<ChatUserReactionAllRenderer> : rendererOf<ChatUserReactionMineRenderer>, {"avatar"});
    drawView();
}

// --- Layout ---

int ScreenQuestionReactionsDialog::drawHead(int y)
{
    if (m_reactions.empty())
        return 0;
    // The tabs take the right half, and the caption is centred in the height of the strip: 80 high
    // with a label of 30 puts it 25 below y.
    const int width = _width / 2;
    m_tabs->setWidthAndHeight(width, tabsHeight());
    m_tabs->view()->setPosition(_width - width, y);
    m_sortBy->setPosition(Config::DOUBLE_MARGIN(), int(y + (tabsHeight() - m_sortBy->height()) / 2));
    return tabsHeight();
}

void ScreenQuestionReactionsDialog::drawView()
{
    LoadingListDialog::drawView();
    // Drawing happens many times, but the title gets one animator: once m_pulse is set, this
    // returns early.
    if (_isDisposed || m_pulse || !questionToPay(m_questionUID))
        return;
    m_pulse = make<Animator>(titleField());
    m_pulse->start();
}

// --- The winner ---

void ScreenQuestionReactionsDialog::onItemTap(const std::shared_ptr<Object>& row)
{
    const auto winner = std::dynamic_pointer_cast<QuestionUserReactions>(row);
    const auto question = questionToPay(m_questionUID);
    // A row of another type gives a null winner. On a question of someone else, or one already
    // paid, a tap does nothing.
    if (_isDisposed || !winner || !question)
        return;
    const auto tips = make<GiftData>();
    tips->type = GiftType::FIXED_TIPS;
    // Currency and amount are those the question promised; the row settles just who receives them.
    tips->currency = question->tipsCurrency();
    tips->customValue = question->tipsAmount();
    tips->chatUID = m_chatUID;
    tips->recieverSecret = winner->secretMode;
    tips->user = UsersManager::getUserByChatUserObject(
        {{"uid", winner->uid}, {"avatar", winner->avatar}, {"username", winner->username}});
    // tips is captured by reference, so the action has to run before this method returns.
    reportAndClose(*this, [&tips] { Gifts::startSendMoney(tips); });
}

// --- Life ---

void ScreenQuestionReactionsDialog::activateScreen()
{
    LoadingListDialog::activateScreen();
    if (_isActivated && !m_reactions.empty())
        m_tabs->activate();
}

void ScreenQuestionReactionsDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    LoadingListDialog::deactivateScreen();
    m_tabs->deactivate();
}

void ScreenQuestionReactionsDialog::dispose()
{
    if (_isDisposed)
        return;
    // A dialog closed before its answer still has a handler bound to it here.
    ChannelsManager::S_TOP_REACTIONS_LOADED_FROM_PHP.remove(bind<&ScreenQuestionReactionsDialog::onReactions>(this));
    // The pulse works on the title field, so it is stopped before the base is disposed.
    if (m_pulse)
        m_pulse->dispose();
    LoadingListDialog::dispose();
    m_tabs->dispose();
}
