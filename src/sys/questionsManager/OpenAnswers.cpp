/*
 * Decides whether an answer can still be accepted, first by what the phone knows, then by asking
 * the server. ask finds the question, or fetches it, and hands it to askAbout; for a private
 * answer the server's list has the last word in onAnswers. If the chat is missing there, the
 * answer is ended locally and listeners are told. Each refusal shows its reason before the reply
 * says no.
 */
#include "sys/questionsManager/OpenAnswers.h"

#include "langs/Lang.h"
#include "sys/chatManager/KnownChats.h"
#include "sys/errors/tellFailure.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <algorithm>

namespace {
using Chat = std::shared_ptr<ChatVO>;
using Question = QuestionsManager::Question;

void onAnswers(const Chat& chat, const PHPRespond& respond, const Answer<bool>& reply)
{
    if (respond.error) {
        tellFailure(respond);
        return reply(false);
    }
    const QJsonArray answers = Convert::toList(respond.data["answers"]);
    const bool isAmongThem = std::ranges::any_of(
        answers, [&](const QJsonValue& answer) { return Convert::toText(answer["uid"]) == chat->uid(); });
    if (!isAmongThem) {
        // The list just received is also the newest count of answers, so the question takes it
        // over before end tells the listeners.
        if (const Question question = KnownChats::questionOf(*chat))
            question->setUpdatedAnswersCount(int(answers.size()));
        OpenAnswers::end(chat->uid());
    }
    reply(isAmongThem);
}

void askAbout(const Question& question, const Chat& chat, const Answer<bool>& reply)
{
    if (!question) {
        tellFailure();
        return reply(false);
    }
    // mayAccept looks the question up anew by the chat, and refuses if KnownChats does not have
    // it. The toast depends on the question: a rejected answer to an open one gives chatClosed, a
    // question no longer open gives questionResolved.
    if (!OpenAnswers::mayAccept(*chat)) {
        ToastMessage::display(question->isOpen() ? Lang::chatClosed : Lang::questionResolved);
        return reply(false);
    }
    if (chat->type() == ChatRoomType::CHANNEL) // only private answers can be taken back
        return reply(true);
    PHP::question_answers([=](const PHPRespond& respond) { onAnswers(chat, respond, reply); }, question->uid(), "");
}
}

void OpenAnswers::end(const QString& chatUID)
{
    ToastMessage::display(Lang::chatClosed);
    // The toast comes even if the chat is unknown here; only the update needs it.
    const Chat chat = KnownChats::find(chatUID);
    if (!chat)
        return;
    chat->setQuestionStatus();
    if (const Question question = KnownChats::questionOf(*chat))
        QuestionsManager::S_QUESTION.invoke(question);
}

bool OpenAnswers::mayAccept(const ChatVO& chat)
{
    const Question question = KnownChats::questionOf(chat);
    if (!question || !question->isMine())
        return false;
    if (chat.type() == ChatRoomType::CHANNEL)
        return !question->isPaid();
    // isAccepting keeps a second answer from being accepted while the first is still on its way.
    return question->isOpen() && !QuestionsManager::isAccepting(question->uid()) && chat.hasAnswer() && counts(chat);
}

bool OpenAnswers::counts(const ChatVO& chat) { return !chat.queStatus() && chat.complainStatus().isEmpty(); }

void OpenAnswers::ask(const Chat& chat, const Answer<bool>& reply)
{
    if (const Question known = KnownChats::questionOf(*chat))
        askAbout(known, chat, reply);
    else
        QuestionLists::ask(chat->questionID(), [=](const Question& question) { askAbout(question, chat, reply); });
}
