/*
 * Sends complaints about a question or about the chat of an answer, and carries out what follows.
 * complainAbout() fills in the complaint from a chat and stops the chat beforehand if the question
 * is the user's own; complain() sends it; onComplained() either takes back what was done early or
 * tells the partner, reports a free place and blocks.
 */
#include "sys/questionsManager/complainAbout.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/chatManager/ChatReading.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/QuestionClosings.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

namespace {
using Question = QuestionsManager::Question;

void onComplained(const QuestionsManager::Complaint& complaint, const PHPRespond& respond)
{
    const bool isAboutChat = complaint.type == "chat";
    // After an error this fetches the question's real state, since complain() has already marked
    // it as closed.
    if (isAboutChat || respond.error)
        QuestionLists::fetch(complaint.questionUID);
    const auto chat = isAboutChat ? ChatManager::getChatByUID(complaint.chatUID) : nullptr;
    if (respond.error) {
        // Takes back the stop that complainAbout() set before the server had agreed.
        if (chat)
            chat->setStoped(false);
        if (QuestionsManager::answersDialogOpened)
            DialogManager::closeDialog();
        if (!respond.errorMsg.startsWith("block04"))
            alertWhenFree({.title = Lang::textAlert, .text = QuestionClosings::reasonOf(respond.errorMsg)});
        return;
    }
    if (chat && chat->unreaded() > 0) // somebody has written on before he heard of it
        ChatReading::dismiss(chat);
    const QJsonObject notice {
        {"title", complaint.reason}, {"type", ChatSystemMsgVO::TYPE_COMPLAIN}, {"method", complaint.reason.toLower()}};
    // Only "Stop" with tips goes without a notice: "Spam" with tips and "Stop" without them are
    // both sent.
    if (!complaint.withTips || complaint.reason != "Stop")
        ChatManager::sendMessageToOtherChat(
            ChatSystemMsgVO::write(notice), complaint.chatUID, complaint.chatKey, complaint.incognito);
    if (Convert::looseEquals1(respond.data["slotsReduced"]))
        QuestionNews::tellFreePlace(complaint.questionUID, complaint.chatUID);
    if (complaint.reason != "Block")
        return;
    const Question question = QuestionLists::find(complaint.questionUID);
    const auto partner = UsersManager::getInterlocutor(chat);
    // In a chat the partner is blocked, otherwise whoever asked the question. If the chat, the
    // partner or the question is not found, the uid stays empty and nobody is blocked.
    const QString blocked
        = isAboutChat ? (partner ? partner->uid() : QString()) : (question ? question->userUID() : QString());
    if (!blocked.isEmpty())
        Auth::setBlocked(blocked, true);
}
}

bool complainAbout(const QuestionVO& question, ChatVO& chat, const QString& reason, bool withTips)
{
    if (question.isMine()) {
        // Checked before anything is changed, so that a refused complaint leaves the chat as it
        // was.
        if (ChatNeighbours::tellReward(question.uid()))
            return false;
        chat.setStoped();
        // Looked up by uid, because the chat passed in need not be the one that the manager holds.
        if (const auto known = ChatManager::getChatByUID(chat.uid()))
            ChatReading::dismiss(known);
    }
    QuestionsManager::complain({
        .questionUID = question.uid(),
        .chatUID = chat.uid(),
        .chatKey = chat.chatSecurityKey(),
        .reason = reason,
        .type = question.isMine() ? "chat" : "que",
        .incognito = question.isMine() && question.incognito(),
        .withTips = withTips,
    });
    return true;
}

void QuestionsManager::complain(const Complaint& complaint)
{
    const bool isAboutChat = complaint.type == "chat";
    PHP::complain_complain([=](const PHPRespond& respond) { onComplained(complaint, respond); }, complaint.type,
        isAboutChat ? complaint.chatUID : complaint.questionUID, complaint.reason.toLower(), "");
    // Closed at once, without waiting for the reply; if the complaint fails, onComplained()
    // fetches the question again.
    if (!isAboutChat)
        QuestionLists::setClosed(complaint.questionUID, "resolved");
}
