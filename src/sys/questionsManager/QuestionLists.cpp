/*
 * Keeps one shared record per question for the session and works out from it the lists that the
 * tab shows. Pages of the server's list and answers about single questions both go through take,
 * which updates the record in place and decides whether it is listed. Changes made here while a
 * page is on its way are noted as news, so that the older answer can't undo them. The getters at
 * the end load again if the list is stale, but return at once what is known; signals tell of the
 * rest later.
 */
#include "sys/questionsManager/QuestionLists.h"

#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/QuestionFilter.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/store/FreshRequest.h"
#include "sys/store/PublishedList.h"
#include "sys/store/retryIfLost.h"
#include "sys/ws/WS.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

#include <QHash>
#include <QSet>

#include <algorithm>

namespace {
using Question = QuestionsManager::Question;
using Questions = QuestionsManager::Questions;

constexpr int firstPage = 10;
constexpr int wholePage = 50;
constexpr size_t mostOthers = 50;
constexpr size_t mostOthersWithTips = 200;
constexpr qint64 freshFor = 3000; // ms in which a new connection loads nothing again

struct KnownQuestion {
    Question question {};
    bool isListed = false; // among the user's own, or among those that he may answer
};

void load(const FreshRequest::Answered& answered);

struct ListsState {
    QHash<QString, KnownQuestion> known {};
    QSet<QString> paid {}; // on this device

    // The server's list
    FreshRequest request {&load};
    QString hash {};
    bool isLoaded = false;
    // Set back by the whole span, so that the first connection is never taken for a recent one,
    // even with a clock that starts at 0.
    qint64 askedAt = -freshFor;
    QSet<QString> news {}; // changed here since the server was asked: its answer does not know of it yet
    QHash<QString, std::vector<Answer<Question>>> waiting {}; // single questions on their way
    QSet<QString> staleAnswers {}; // something was told after they had been asked for

    // What is shown
    bool isInView = false;
    Question askRow = make<QuestionVO>(); // the same for the whole session: lists find their place by it
};

constinit OfSession<ListsState> state;

// --- Which list a question belongs to ---

bool belongsToList(const QuestionVO& question, bool isListed)
{
    if (question.isMine())
        return question.isOpen() || (isListed && question.status() != "removed");
    return question.isOpen() && !question.isFullForMe() && !QuestionFilter::isHidden(question);
}

// Chats only point to their question.
bool isNeeded(const QString& uid)
{
    const auto open = ChatManager::getCurrentChat();
    return (open && open->questionID() == uid) || ChatManager::getChatByQuestionUID(uid);
}

// Off the lists; who still shows the record may keep it.
void takeOff(const QString& uid)
{
    const auto known = state().known.find(uid);
    if (known == state().known.end())
        return;
    known->isListed = false;
    if (!isNeeded(uid))
        state().known.erase(known);
}

// With categories picked, the filtered signal goes out even before the first page has come;
// without them, nothing is told until then.
void announceLists()
{
    if (QuestionFilter::hasCategories())
        QuestionsManager::S_QUESTIONS_FILTERED.invoke();
    else if (QuestionLists::isLoaded())
        QuestionsManager::S_QUESTIONS.invoke();
}

void sortNewestFirst(Questions& questions)
{
    std::ranges::stable_sort(
        questions, std::greater(), [](const Question& question) { return question->createdTime(); });
}

Questions listedOthers()
{
    Questions others;
    for (const KnownQuestion& each : std::as_const(state().known))
        if (each.isListed && !each.question->isMine())
            others.push_back(each.question);
    return others;
}

// Old questions go, those with tips later than others.
void dropOldest()
{
    Questions others = listedOthers();
    if (others.size() <= mostOthers)
        return;
    sortNewestFirst(others);
    size_t count = others.size();
    // Goes from the oldest to the newest. Of 60 others, 5 of them with tips and none needed by a
    // chat, the 10 oldest without tips go. If 55 have tips, only the 5 without go and 55 stay,
    // since tips give way only from 200 on.
    for (size_t i = others.size(); i-- > 0 && count > mostOthers;) {
        const QuestionVO& question = *others[i];
        if (isNeeded(question.uid()) || (question.hasTips() && count < mostOthersWithTips))
            continue;
        takeOff(question.uid());
        --count;
    }
}

// --- One question ---

// The record, though the server may have put it together before it had the user's answer or knew what he has read.
QJsonObject corrected(QJsonObject record, const Question& known, const SinceAsked& since)
{
    QJsonArray unread;
    const QJsonArray answered = Convert::toList(record["unread"]);
    for (const QJsonValue& chatUID : answered)
        if (!since.isRead(Convert::toText(chatUID)))
            unread.append(chatUID);
    record["unread"] = unread;
    const auto chat = known && known->isAnsweredByMe() ? ChatManager::getChatByQuestionUID(known->uid()) : nullptr;
    if (chat && since.isNew(chat->uid()))
        record["bind"] = true;
    return record;
}

void warnOfNoData()
{
    DialogManager::alert({.title = Lang::textWarning, .text = Lang::serverError + " " + Lang::emptyData});
}

// The open chat shows the question above its messages.
void showInOpenChat(const Question& question)
{
    const auto chat = ChatManager::getCurrentChat();
    if (chat && chat->questionID() == question->uid() && chat->setQuestion(question))
        ChatManager::S_MESSAGES.invoke();
}

void request(const QString& uid);

// Control runs from the waiting replies to the signals: those who asked get the question first,
// then the open chat, the lists and the single question's listeners are told.
void onQuestion(const QString& uid, const PHPRespond& respond, const SinceAsked& since)
{
    if (retryIfLost(respond, [=] { request(uid); }))
        return; // whoever waits for it goes on waiting
    // Taken out before fetch is called: with the entry still there, fetch would only mark the
    // answer as stale again instead of sending a request.
    const auto waiting = state().waiting.take(uid);
    if (state().staleAnswers.remove(uid))
        QuestionLists::fetch(uid);
    // Must be looked up before take, which makes the record and would let each question pass for
    // known.
    const bool wasKnown = QuestionLists::find(uid) != nullptr;
    const Question question = respond.error ? nullptr : QuestionLists::take(respond.data.toObject(), since);
    for (const auto& reply : waiting)
        reply(question);
    if (!question) {
        if (!respond.error && respond.data.isNull())
            warnOfNoData();
        return;
    }
    // take may have dropped the question at once because it is full for the user; then it is not
    // announced as new.
    const bool isKept = QuestionLists::find(uid) != nullptr;
    if (!wasKnown)
        dropOldest();
    showInOpenChat(question);
    announceLists();
    if (wasKnown)
        QuestionsManager::S_QUESTION.invoke(question);
    else if (isKept)
        QuestionsManager::S_QUESTION_NEW.invoke(question);
    if (question == QuestionsManager::getCurrentQuestion())
        QuestionsManager::S_CURRENT_QUESTION_UPDATED.invoke();
}

void request(const QString& uid)
{
    // The mark is made anew for each request, so a retry is measured from its own start.
    PHP::question_get(
        [=, since = SinceAsked()](const PHPRespond& respond) { onQuestion(uid, respond, since); }, {}, uid);
}

// --- The whole list ---

struct AskedPage {
    FreshRequest::Answered answered {};
    int limit = 0;
    QString hash {};
    SinceAsked since {};
};

void askForPage(int limit, const FreshRequest::Answered& answered);

constexpr const char* lists[] = {"mine", "others"};

// A damaged list does not say what has gone, and must not pass for known.
bool isSound(const QJsonValue& data)
{
    return std::ranges::all_of(lists, [&](const char* name) {
        const QJsonValue list = data[QLatin1String(name)];
        // A list that is absent does not count as damaged.
        return !Convert::isPresent(list) || PublishedList::isSound(list);
    });
}

// Here news holds what changed before this answer came. Those records are left alone, as the
// answer may be older than they are. With A, B and C listed, an answer that names only A, and C in
// the news, B is taken off and C stays.
void merge(const QJsonValue& data, const QSet<QString>& news, const SinceAsked& since)
{
    // take notes every record as news; this copy is put back at the end, or the next request would
    // drop its hash for nothing.
    const QSet<QString> newsNow = state().news;
    QSet<QString> named;
    for (const char* list : lists) {
        const QJsonArray records = Convert::toList(data[QLatin1String(list)]);
        for (const QJsonValue& value : records) {
            const QJsonObject record = value.toObject();
            const QString uid = Convert::toText(record["uid"]);
            named.insert(uid);
            if (!uid.isEmpty() && !news.contains(uid))
                QuestionLists::take(record, since);
            // The server's word keeps an own question listed even when it is closed, which
            // belongsToList alone would not do for a record just made.
            if (const auto known = state().known.find(uid); known != state().known.end() && known->question->isMine())
                known->isListed = known->question->status() != "removed";
        }
    }
    // A copy of the keys, because takeOff may erase from the map during the loop. After a damaged
    // answer it is empty, and nothing is taken off.
    const QStringList all = isSound(data) ? state().known.keys() : QStringList();
    for (const QString& uid : all)
        if (state().known[uid].isListed && !named.contains(uid) && !news.contains(uid))
            takeOff(uid);
    state().news = newsNow; // what came with the list itself is none
}

void onPage(const PHPRespond& respond, const AskedPage& asked)
{
    // Without a callback nobody waits for this page any more, and its answer changes nothing.
    if (!asked.answered)
        return;
    const QString hash = Convert::toText(respond.data["hash"]);
    // The same hash means that nothing has changed. An answer without a hash can't show that and
    // is merged.
    const bool isNew = !respond.error && respond.data.isObject() && (hash.isEmpty() || hash != asked.hash);
    // On the first load the page of 10 is merged and shown while the page of 50 is under way, and
    // only the latter ends the loading. An unchanged or failed page ends it at once.
    const bool isLast = !isNew || asked.limit != firstPage;
    if (isNew) {
        // After a damaged page no hash is kept, so the next request can't be answered with
        // "unchanged".
        state().hash = isSound(respond.data) ? hash : QString();
        state().isLoaded = true;
        // Copied before askForPage, which empties the set; merge still needs the old changes to
        // protect them from this page.
        const QSet<QString> news = state().news;
        // The whole page is asked for before the first few are shown.
        if (!isLast)
            askForPage(wholePage, asked.answered);
        merge(respond.data, news, asked.since);
    }
    if (isLast) {
        // What the server refuses is not asked for by each look at the list.
        asked.answered(respond.isNetworkError() ? FreshRequest::End::Lost : FreshRequest::End::Answered);
        QuestionsManager::S_QUESTIONS_END_LOADING.invoke();
    }
    if (isNew)
        QuestionsManager::S_QUESTIONS.invoke();
    else if (!respond.error && !respond.data.isObject())
        warnOfNoData();
}

void askForPage(int limit, const FreshRequest::Answered& answered)
{
    // The time counts from the asking, not from the answer, when onConnected decides whether to
    // load again.
    state().askedAt = Clock::now();
    // What has changed here may have changed back there: "unchanged" would hide it.
    if (!std::exchange(state().news, {}).isEmpty())
        state().hash = QString();
    const AskedPage asked {.answered = answered, .limit = limit, .hash = state().hash};
    PHP::question_get([=](const PHPRespond& respond) { onPage(respond, asked); }, asked.hash, {}, {}, limit);
}

// Runs for each renewed request. The small page is for the very first load only; later ones ask
// for the whole page straight away.
void load(const FreshRequest::Answered& answered)
{
    askForPage(QuestionLists::isLoaded() ? wholePage : firstPage, answered);
    // The list may lack it, and tells its chat nothing.
    if (const auto chat = ChatManager::getCurrentChat(); chat && QuestionLists::find(chat->questionID()))
        QuestionLists::fetch(chat->questionID());
    QuestionsManager::S_QUESTIONS_START_LOADING.invoke();
}

void loadIfStale()
{
    if (!state().request.isFresh() || !QuestionLists::isLoaded())
        QuestionLists::load();
}

void onConnected()
{
    if (!state().isInView)
        return;
    QuestionNews::onConnected();
    // Whatever was told meanwhile is lost.
    if (Clock::now() - state().askedAt >= freshFor)
        QuestionLists::load();
}

// --- What the tab shows ---

bool isShownToAll(const KnownQuestion& each)
{
    const QuestionVO& question = *each.question;
    if (!question.isOpen())
        return false;
    // Whether it is listed does not count here: what came for the picked categories was taken off
    // the plain list on purpose.
    if (QuestionFilter::hasCategories())
        return !question.isFullForMe() && QuestionFilter::fitsCategories(question);
    return each.isListed && QuestionFilter::fitsTips(question);
}
}

void QuestionLists::init() { WS::S_CONNECTED.add(&onConnected); }

void QuestionLists::leave()
{
    // Clears the flag too, so a second call does nothing and a later setInOut(true) joins the
    // group again.
    if (std::exchange(state().isInView, false))
        QuestionNews::follow(false);
}

Question QuestionLists::find(const QString& uid) { return state().known.value(uid).question; }

// A known question is answered at once, within the call; otherwise the reply waits with others for
// the same uid, and one request serves them all.
void QuestionLists::ask(const QString& uid, const Answer<Question>& reply)
{
    if (const Question known = find(uid))
        return reply(known);
    if (uid.isEmpty())
        return reply(nullptr);
    // fetch must come before the reply is stored: with an entry present it would send no request.
    if (!state().waiting.contains(uid))
        fetch(uid);
    state().waiting[uid].push_back(reply);
}

void QuestionLists::fetch(const QString& uid)
{
    if (uid.isEmpty())
        return;
    // The answer on its way may be older than the reason for this call, so onQuestion fetches once
    // more when it arrives. Several calls meanwhile still make one extra request.
    if (state().waiting.contains(uid)) {
        state().staleAnswers.insert(uid);
        return;
    }
    state().waiting[uid] = {};
    request(uid);
}

Question QuestionLists::take(const QJsonObject& answered, const SinceAsked& since)
{
    const QString uid = Convert::toText(answered["uid"]);
    if (uid.isEmpty())
        return nullptr;
    // Noted as changed even when the record comes from the server, so a page asked for earlier
    // does not overwrite it.
    state().news.insert(uid);
    KnownQuestion& known = state().known[uid];
    const QJsonObject record = corrected(answered, known.question, since);
    // An existing record is updated, not replaced, so that all who hold it see the change.
    if (known.question)
        known.question->update(record);
    else
        known.question = make<QuestionVO>(record);
    // Copied out of the map, because takeOff below may erase the entry that known refers to; the
    // caller still gets the question.
    const Question question = known.question;
    // Set again after each update, which may carry a state from before the payment.
    if (state().paid.contains(uid))
        question->setIsPaid();
    known.isListed = belongsToList(*question, known.isListed);
    if (question->isOpen() && question->isFullForMe())
        takeOff(uid);
    return question;
}

void QuestionLists::setClosed(const QString& uid, const QString& status)
{
    const Question question = find(uid);
    if (!question)
        return;
    question->setStatus(status);
    state().news.insert(uid);
    KnownQuestion& known = state().known[uid];
    // The record stays in the map either way; an own "resolved" question that was listed remains
    // so, a "removed" one leaves unless it still counts as open.
    known.isListed = belongsToList(*question, known.isListed);
    QuestionsManager::S_QUESTION.invoke(question);
    announceLists();
}

void QuestionLists::setAnswered(const Question& question)
{
    question->setAnsweredByMe();
    state().news.insert(question->uid());
}

void QuestionLists::setRead(const ChatVO& chat)
{
    const Question question = find(chat.questionID());
    // Nothing is told or noted if the chat was not among the unread ones.
    if (!question || !question->removeFromUnread(chat.uid()))
        return;
    state().news.insert(question->uid());
    QuestionsManager::S_QUESTION.invoke(question);
}

void QuestionLists::setUnread(const ChatVO& chat)
{
    const Question question = find(chat.questionID());
    if (!question || !question->isMine())
        return;
    question->updateUnread(chat.uid(), true);
    state().news.insert(question->uid());
    QuestionsManager::S_QUESTION.invoke(question);
}

bool QuestionLists::hasRoom() { return listedOthers().size() < mostOthers; }

void QuestionLists::setPaid(const QString& uid)
{
    // Remembered even for a question not known yet; take applies it once the record comes.
    state().paid.insert(uid);
    if (const Question question = find(uid))
        question->setIsPaid();
}

bool QuestionLists::isLoaded() { return state().isLoaded; }

void QuestionLists::load()
{
    // Without a connection nothing is asked; onConnected makes up for it while the questions are
    // in view.
    if (WS::connected())
        state().request.renew();
}

bool QuestionLists::isLoading() { return state().request.isUnderWay(); }

Questions QuestionLists::own()
{
    Questions own;
    for (const KnownQuestion& each : std::as_const(state().known))
        if (each.isListed && each.question->isMine())
            own.push_back(each.question);
    return own;
}

bool QuestionsManager::isListHeld() { return QuestionLists::isLoaded(); }

Questions QuestionsManager::getMine()
{
    loadIfStale();
    // Promotion belongs to the tab of all questions; left over, it would mark rows in this list as
    // well.
    QuestionFilter::promoteNone();
    Questions questions = QuestionLists::own();
    sortNewestFirst(questions);
    questions.insert(questions.begin(), state().askRow);
    return questions;
}

Questions QuestionsManager::getNotResolved()
{
    loadIfStale();
    // Before the first page there is not even the ask row, so an empty result means "not loaded",
    // not "no questions".
    if (!QuestionLists::isLoaded())
        return {};
    Questions questions;
    for (const KnownQuestion& each : std::as_const(state().known))
        if (isShownToAll(each))
            questions.push_back(each.question);
    // The order matters: promoteTips takes the first with tips for the newest, and the ask row is
    // put in last to stay at the top.
    sortNewestFirst(questions);
    QuestionFilter::promoteTips(questions);
    questions.insert(questions.begin(), state().askRow);
    return questions;
}

Questions QuestionsManager::getOther()
{
    loadIfStale();
    Questions others;
    for (const KnownQuestion& each : std::as_const(state().known))
        if (!each.question->isMine() && (QuestionFilter::hasCategories() ? isShownToAll(each) : each.isListed))
            others.push_back(each.question);
    sortNewestFirst(others);
    return others;
}

// Unlisted records are included, such as those kept only for a chat.
Questions QuestionsManager::getAll()
{
    loadIfStale();
    Questions all;
    for (const KnownQuestion& each : std::as_const(state().known))
        all.push_back(each.question);
    sortNewestFirst(all);
    return all;
}

Question QuestionsManager::getQuestionByUID(const QString& uid, bool needServerCall)
{
    const Question question = QuestionLists::find(uid);
    if (!question && needServerCall)
        QuestionLists::fetch(uid);
    return question;
}

void QuestionsManager::removeQuestionFromOthers(const QString& uid)
{
    // Only the mark goes; the record stays for category filters and chats.
    if (const auto known = state().known.find(uid); known != state().known.end() && !known->question->isMine())
        known->isListed = false;
}

void QuestionsManager::setInOut(bool in)
{
    // A repeated call must not reset the filters or join the group twice.
    if (state().isInView == in)
        return;
    state().isInView = in;
    setShowTipsOnly(false);
    // On entering, the list is made stale, so that the next getter loads it; on leaving, the
    // picked categories are forgotten.
    if (in)
        state().request.expire();
    else
        QuestionFilter::clearCategories();
    QuestionNews::follow(in);
}
