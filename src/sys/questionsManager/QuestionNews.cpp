#include "sys/questionsManager/QuestionNews.h"

#include "platform/Clock.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/questionsManager/QuestionFilter.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/signals/follow.h"
#include "sys/store/GatheredNews.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

namespace {
using Question = QuestionsManager::Question;

const QString group = QStringLiteral("que");

struct NewsState {
    std::shared_ptr<GatheredNews> gathered = make<GatheredNews>(GatheredNews::List {
        .fetch = &QuestionLists::fetch, .load = &QuestionLists::load, .isLoading = &QuestionLists::isLoading});
};

constinit OfSession<NewsState> state;

// Tells announcements of this app from those of the user's other phones.
qint64 senderUID()
{
    static const qint64 started = Clock::unixMilliseconds();
    return started;
}

bool isFromHere(const QJsonObject& data) { return Convert::toNumber(data["senderUID"]) == double(senderUID()); }

void onAnnounced(const QJsonObject& data)
{
    const QString uid = Convert::toText(data["quid"]);
    const auto open = ChatManager::getCurrentChat();
    if (isFromHere(data) || (!QuestionLists::isLoaded() && !(open && open->questionID() == uid)))
        return;
    if (!QuestionFilter::isHidden(Convert::toText(data["categories"]).split(',')))
        state().gathered->add(uid);
}

// Anybody can announce that a place was taken, or many: the server alone counts them.
void onChanged(const QJsonObject& data)
{
    const QString uid = Convert::toText(data["quid"]);
    if (!isFromHere(data) && (QuestionLists::find(uid) || QuestionLists::hasRoom()))
        state().gathered->add(uid);
}

// Anybody can announce it: only the author is believed, for others the server is asked.
void onClosed(const QString& uid, const QString& sender)
{
    const Question question = QuestionLists::find(uid);
    if (!question)
        return;
    const bool isByAuthor = !sender.isEmpty() && sender == question->userUID();
    if (isByAuthor)
        QuestionLists::setClosed(uid, "resolved");
    if (!isByAuthor || question->hasTips()) // they have been paid, too
        state().gathered->add(uid);
}
}

void QuestionNews::follow(bool on)
{
    ::follow(WSClient::S_QUESTION_NEW, Callback<QJsonObject>(&onAnnounced), on);
    ::follow(WSClient::S_QUESTION_UPDATED, Callback<QJsonObject>(&onChanged), on);
    ::follow(WSClient::S_QUESTION_CLOSED, Callback<QString, QString>(&onClosed), on);
    // The next connection begins in no group, and then joins by itself.
    if (WS::connected())
        WSClient::call_blackHoleToGroup(group, on ? "subscribe" : "unsubscribe");
}

void QuestionNews::onConnected() { WSClient::call_blackHoleToGroup(group, "subscribe"); }

// The user's first answer takes a place that others hoped for.
void QuestionNews::onAnswer(const ChatVO& chat, bool isFromHere)
{
    const Question question = QuestionLists::find(chat.questionID());
    if (!question || question->isMine() || question->isAnsweredByMe())
        return;
    QuestionLists::setAnswered(question);
    if (chat.type() == ChatRoomType::CHANNEL) // it is listed among his answers from now on
        AnswersManager::S_ANSWERS.invoke();
    if (isFromHere && chat.type() == ChatRoomType::QUESTION)
        tell(WSMethodType::QUESTION_UPDATED, question->uid(), {{"action", "take"}, {"chatUID", chat.uid()}}, false);
}

void QuestionNews::tell(const char* news, const QString& questionUID, QJsonObject data, bool signedByApp)
{
    data["quid"] = questionUID;
    if (signedByApp)
        data["senderUID"] = senderUID();
    WSClient::call_blackHoleToGroup(group, "send", "mobile", news, data);
}

void QuestionNews::tellNew(const QString& questionUID, const QString& categories)
{
    const QJsonValue ids = categories.isEmpty() ? QJsonValue() : QJsonValue(categories);
    tell(WSMethodType::QUESTION_CREATED, questionUID, {{"categories", ids}}, true);
}

// Signed, since it comes back: this app has counted the place already.
void QuestionNews::tellFreePlace(const QString& questionUID, const QString& chatUID)
{
    tell(WSMethodType::QUESTION_UPDATED, questionUID, {{"action", "release"}, {"chatUID", chatUID}}, true);
}
