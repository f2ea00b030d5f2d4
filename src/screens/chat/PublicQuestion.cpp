/*
 * Puts a question panel over the messages of a public question's chat, and a winner button for the
 * author while the question is unpaid. onChatOpened() creates and draws the panel, and the other
 * methods do without it while it is null. The question is fetched anew from the current chat for
 * each step, since dialogs and storage answer later. Positions are set in place() alone, so a
 * change of height or a new button asks the host to lay out again.
 */
#include "screens/chat/PublicQuestion.h"

#include "Config.h"
#include "gui/button/HidableButton.h"
#include "gui/chat/QuestionPanel.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Delayed.h"
#include "screens/chat/IChatHost.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/store/Store.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

namespace {
constexpr double secondsUntilRules = 0.5;

int winnerSide() { return Config::fingers(1.5); }

// Null both without an open chat and for a chat without a question; when it is not null, there is
// a current chat too.
std::shared_ptr<QuestionVO> openQuestion()
{
    const auto chat = ChatManager::getCurrentChat();
    return chat ? chat->getQuestion() : nullptr;
}
}

void PublicQuestion::onChatOpened()
{
    const auto chat = ChatManager::getCurrentChat();
    if (!chat || !chat->isPublicQuestion())
        return;
    // The panel and its listener are made once; opening a chat again only redraws the same panel.
    if (!m_panel) {
        m_panel = make<QuestionPanel>();
        m_panel->S_HEIGHT_CHANGE.add(bind<&PublicQuestion::onHeight>(this));
        addChild(m_panel);
    }
    drawPanel(*chat);
    addWinnerButton();
    showRules();
}

// Draws for the width stored by place(), which is 0 until the first layout; place() then sees a
// new width and draws again. An owner that the chat does not know is passed as a null user and not
// as incognito.
void PublicQuestion::drawPanel(const ChatVO& chat)
{
    const auto owner = chat.getUser(chat.ownerUID());
    m_panel->draw(chat.getQuestion(), m_width,
        {.text = chat.title(), .user = owner ? owner->userVO() : nullptr, .incognito = owner && owner->secretMode()});
    if (m_host.isActive())
        m_panel->activate();
}

void PublicQuestion::onQuestionChanged()
{
    if (!m_panel) // the chat of a private question
        return;
    m_panel->update();
    addWinnerButton();
    // addWinnerButton() adds nothing for a paid question, so a button still here dates from before
    // the payment. The member is emptied before the button is disposed, so later layouts no longer
    // touch it.
    const auto question = openQuestion();
    if (m_winnerButton && question && question->isPaid())
        std::exchange(m_winnerButton, nullptr)->dispose();
}

// --- Layout ---

int PublicQuestion::place(int top, int width, int bottom)
{
    // The width is stored even without a panel, so that a panel made later is drawn for it. Since
    // it is stored before the redraw, a height change that leads back here finds the width
    // unchanged and does not draw again.
    const bool isNewWidth = width != std::exchange(m_width, width);
    if (!m_panel)
        return top;
    if (m_winnerButton) {
        const int y = bottom - winnerSide() - Config::MARGIN();
        m_winnerButton->setPosition(width - winnerSide() - Config::MARGIN(), y);
        m_winnerButton->setVisible(y >= top + QuestionPanel::minHeight()); // else it lies over the question
    }
    m_panel->setY(top);
    if (const auto chat = ChatManager::getCurrentChat(); chat && isNewWidth) {
        // Whether the panel was folded is read before the redraw and restored after it, so a new
        // width does not unfold it.
        const bool wasFolded = m_panel->isFolded();
        drawPanel(*chat);
        if (wasFolded)
            m_panel->fold();
    }
    // The list makes room for the minimum height at most. With a minimum of 100 and an unfolded
    // panel of 300, the list begins at top + 100 and overlap() gives the other 200.
    const int height = std::min(m_panel->getHeight(), QuestionPanel::minHeight());
    // In a low window a panel below the composer leaves no room for it.
    m_panel->setVisible(top + height <= bottom);
    return m_panel->visible() ? top + height : top;
}

int PublicQuestion::overlap() const
{
    return m_panel && m_panel->visible() ? std::max(0, m_panel->getHeight() - QuestionPanel::minHeight()) : 0;
}

void PublicQuestion::onHeight() { m_host.layOut(); }

void PublicQuestion::collapse()
{
    if (m_panel)
        m_panel->collapse();
}

// --- Rules ---

void PublicQuestion::showRules()
{
    // The exchange stands last, so the question is marked as shown only when the other checks let
    // it through. The mark is kept in the question itself, so opening its chat again does not ask
    // again.
    const auto question = openQuestion();
    if (!question || question->isMine() || !question->isOpen() || std::exchange(question->rulesShown, true))
        return;
    Store::load(Store::VAR_DO_NOT_SHOW_QUESTION_RULES, Callback<QJsonValue>(bind<&PublicQuestion::onRulesKnown>(this)));
}

void PublicQuestion::onRulesKnown(const QJsonValue& dontShow)
{
    // Storage may answer after the user has moved to another chat, so the question is looked up
    // and checked once more. One without tips has no amount to put into the text.
    const auto question = openQuestion();
    if (Convert::truthy(dontShow) || !question || !question->hasTips())
        return;
    const QString tips = Convert::numberText(question->tipsAmount()) + ' ' + question->tipsCurrency();
    DialogManager::showQuestionRulesDialog(Callback<InfoDialogChoice>(bind<&PublicQuestion::onRulesChosen>(this)),
        Lang::information, LangManager::replace(Lang::regExtValue, Lang::publicQuestionIntroText, {tips}));
}

void PublicQuestion::onRulesChosen(const InfoDialogChoice& choice)
{
    // The wish not to see the rules again is saved whatever button was chosen, while the id -1
    // only keeps the full rules from following.
    if (choice.doNotShowAgain)
        Store::save(Store::VAR_DO_NOT_SHOW_QUESTION_RULES, true);
    if (choice.id != -1)
        Delayed::seconds(secondsUntilRules, bind<&PublicQuestion::showAllRules>(this));
}

void PublicQuestion::showAllRules() { DialogManager::showRavloRules(Lang::textRules); }

// --- The winner ---

void PublicQuestion::addWinnerButton()
{
    // Does nothing when a button exists already, so it can be called on each change of the
    // question. A button made while the host is active must be activated here, because activate()
    // may have run before.
    const auto question = openQuestion();
    if (m_winnerButton || !question || !question->isMine() || question->isPaid())
        return;
    m_winnerButton = make<HidableButton>();
    m_winnerButton->setDesign(IconId::WinnerButtonIcon, winnerSide());
    m_winnerButton->tapCallback = bind<&PublicQuestion::chooseWinner>(this);
    addChild(m_winnerButton);
    if (m_host.isActive())
        m_winnerButton->activate();
    m_host.layOut();
}

void PublicQuestion::chooseWinner()
{
    // The chat needs no check of its own: a question was found, and it comes from the same current
    // chat.
    const auto chat = ChatManager::getCurrentChat();
    const auto question = openQuestion();
    if (question && !question->busy && !question->isPaid())
        DialogManager::showQuestionsReactionsDialog(Lang::selectWinner, question->uid(), chat->uid());
}

// --- Life ---

void PublicQuestion::activate()
{
    if (m_panel)
        m_panel->activate();
    if (m_winnerButton)
        m_winnerButton->activate();
}

void PublicQuestion::deactivate()
{
    if (m_panel)
        m_panel->deactivate();
    if (m_winnerButton)
        m_winnerButton->deactivate();
}

void PublicQuestion::dispose()
{
    // The full rules may still be waiting for their half second; without this the delayed call
    // would reach a disposed object.
    Delayed::cancel(bind<&PublicQuestion::showAllRules>(this));
    if (m_panel)
        m_panel->dispose();
    if (m_winnerButton)
        m_winnerButton->dispose();
    removeFromParent();
}
