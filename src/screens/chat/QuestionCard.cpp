/*
 * Shows a dialog about the other person in a question's chat and carries out what the user picks
 * in it. open() stores the chat, the person and his secrecy, and the later callbacks work with
 * these and not with whatever chat is current by then. Complaints go through a table: some are
 * filed at once and followed by a notice, the others are filed after a confirmation, and both ways
 * end in leaveChat(). The remaining choices start a transfer, a profile, a private chat or an
 * unblocking.
 */
#include "screens/chat/QuestionCard.h"

#include "MobileGui.h"
#include "data/GiftData.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "screens/chat/IChatHost.h"
#include "sys/Gifts.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/isSecretHere.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/questionsManager/complainAbout.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/showProfile.h"
#include "type/ChatRoomType.h"
#include "type/GiftType.h"
#include "type/QuestionChatActionType.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/screen/ChatScreenData.h"

namespace {
using Choice = QuestionChatActionType;

constexpr double noticeTime = 4; // seconds

// True also when there is no question or no user to complain about, so the user can still leave
// the chat. Otherwise the result of complainAbout() decides.
bool fileComplaint(ChatVO& chat, const QString& reason)
{
    const auto question = chat.getQuestion();
    return !question || !question->user() || complainAbout(*question, chat, reason);
}
}

// The last value tells whether the user must confirm before the complaint is filed. The table is
// static, so the delayed lambdas may hold references to its entries.
const QuestionCard::Complaint QuestionCard::complaints[] = {
    {Choice::STOP, "Stop", Lang::chatClosed, false},
    {Choice::SPAM, "Spam", Lang::alertChatScreenSpam, false},
    {Choice::ABUSE, "Abuse", Lang::alertChatScreenAbuse, true},
    {Choice::BLOCK, "Block", Lang::alertChatScreenBlock, true},
};

void QuestionCard::open()
{
    const auto chat = ChatManager::getCurrentChat();
    const auto question = chat ? chat->getQuestion() : nullptr;
    if (!question || (chat->type() != ChatRoomType::QUESTION && chat->type() != ChatRoomType::CHANNEL))
        return;
    // For the user's own question the card is about the one who answers, otherwise about the one
    // who asked. An answerer who is not found leaves the person null, and no card opens.
    const auto answerer = question->isMine() ? UsersManager::getInterlocutor(chat) : nullptr;
    m_chat = chat;
    m_person = UserUse(question->isMine() ? (answerer ? answerer->userVO() : nullptr) : question->user());
    if (!m_person)
        return;
    m_isSecret = isSecretHere(*m_person.get());
    DialogManager::showQuestionInfoDialog(
        m_person.get(), Callback<int>(bind<&QuestionCard::onChoice>(this)), Lang::controlPanel.text().toUpper());
}

// The card is still open: dialogs come a frame later.
void QuestionCard::onChoice(int choice)
{
    for (const Complaint& complaint : complaints) {
        if (choice != complaint.choice)
            continue;
        // Complaints without confirmation are filed here, before the notice. If filing fails, no
        // notice follows and the user stays in the chat.
        if (!complaint.asksFirst && !fileComplaint(*m_chat, complaint.reason))
            return;
        Delayed::frames(1, bound(this, [this, &complaint] { complain(complaint); }));
        return;
    }
    if (choice == Choice::MORE_INFO)
        Delayed::frames(1, &QuestionsManager::showRules);
    else if (choice == Choice::TIPS)
        giveTips();
    else if (choice == Choice::SHOW_USER_INFO)
        showProfile(m_person.get());
    else if (choice == Choice::START_CHAT)
        startPrivateChat();
    else if (choice == Choice::UNBLOCK)
        UsersManager::changeUserBlock(m_person->uid(), UserBlockStatusType::UNBLOCK);
}

void QuestionCard::complain(const Complaint& complaint)
{
    // The complaint has been filed by onChoice() already, so this only tells the user and then
    // leaves.
    if (!complaint.asksFirst) {
        DialogManager::alert({.title = Lang::information,
            .text = complaint.text,
            .callback = Callback<>(bind<&QuestionCard::leaveChat>(this)),
            .closeTimer = noticeTime});
        return;
    }
    // Answers other than 1 change nothing, and after a 1 the chat is left only if the complaint
    // was filed.
    const Callback<int> onAnswer = bound(this, [this, &complaint](int button) {
        if (button == 1 && fileComplaint(*m_chat, complaint.reason))
            leaveChat();
    });
    DialogManager::alert({.title = Lang::textConfirm,
        .text = complaint.text,
        .buttons = {Lang::textOk, Lang::textCancel},
        .callback = onAnswer});
}

// Having no current chat does not stop it: the screen is still left then. Only a different current
// chat does.
void QuestionCard::leaveChat()
{
    // A notification may have led to another one.
    if (const auto current = ChatManager::getCurrentChat(); current && current != m_chat)
        return;
    ChatManager::closeChat();
    m_host.leave();
}

void QuestionCard::giveTips() const
{
    const auto gift = make<GiftData>();
    gift->type = GiftType::MONEY_TRANSFER;
    gift->user = m_person.get();
    // The secrecy found when the card opened goes along with the gift, since the person's record
    // alone is passed otherwise.
    gift->recieverSecret = m_isSecret;
    Gifts::startSendMoney(gift);
}

void QuestionCard::startPrivateChat() const
{
    const auto data = make<ChatScreenData>();
    data->type = ChatScreenType::User;
    data->usersUIDs = {m_person->uid()};
    // The way back is set before the screen is shown, so that going back from the private chat
    // leads to the main screen and not to the question.
    MobileGui::setBackToMainScreen(*data);
    MobileGui::showChatScreen(data);
}
