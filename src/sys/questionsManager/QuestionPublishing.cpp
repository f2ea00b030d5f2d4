/*
 * Publishes a draft as a new question or as a change to a published one, and makes sure that a
 * lost reply doesn't lead to asking twice. publish() checks the tips, then send() marks the draft
 * as sending and goes on to create(), edit() or, when an earlier reply was lost, lookFirst(). A
 * reply passes through published() to finishNew() or finishEdited(), and both end in finish();
 * failures end in fail(). A new question is also kept on the device from before its request until
 * its fate is known, and the first connection of a session turns such a record into a draft again.
 */
#include "sys/questionsManager/QuestionPublishing.h"

#include "langs/Lang.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/FirstQuestion.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/store/KeptRecords.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WS.h"
#include "type/WSMethodType.h"
#include "utils/Convert.h"
#include "vo/QuestionVO.h"

#include <QJsonArray>

#include <cmath>

namespace {
using Question = QuestionsManager::Question;
using Draft = QuestionDraft;
using DraftUse = QuestionDraft::Use;
using Doubt = QuestionDraft::Doubt;

constexpr int codeLength = 7; // of the server's errors; a blank follows

// Set by the first connection, so that a reconnect doesn't add the kept draft again.
constinit OfSession<bool> isRestored; // what the last run left

QString joined(const std::vector<int>& categories)
{
    // Ids 3 and 7 become "3,7"; without categories the text is empty.
    QStringList ids;
    for (const int id : categories)
        ids.append(QString::number(id));
    return ids.join(',');
}

PHP::Question form(const Draft& now, const QString& text)
{
    // A null text stays out of the form, which is how edit() sends the properties alone.
    PHP::Question question {.tipsAmount = now.tips, .tipsCurrency = now.currency, .incognito = now.isSecret};
    if (!text.isNull())
        question.text = Crypter::crypt(text, QuestionsManager::MESSAGE_KEY());
    if (!now.categories.empty())
        question.categories = joined(now.categories);
    question.type = now.typeName();
    return question;
}

// --- Failures ---

void failBecauseOf(const DraftUse& draft, const QString& error)
{
    struct Refusal {
        const char* code;
        LangText text;
    };
    // Codes whose alert has a fixed text of the app. "que..08" is treated apart because its text
    // comes from the server.
    constexpr Refusal refusals[] = {
        {"que..16", Lang::questionYouAreBanned},
        {"que..17", Lang::questionOneByOne},
        {"que..23", Lang::questionHasUnpaid},
        {"que..24", Lang::questionNotEnoughMoney},
        {"que..28", Lang::questionWrongTipAmount},
    };
    // Of "que..08 Wait" the first 7 characters are the code, and mid(8) skips the blank and leaves
    // "Wait" for the alert.
    const QString code = error.left(codeLength);
    if (code == "que..08")
        return QuestionPublishing::fail(draft, Lang::textAlert, error.mid(codeLength + 1));
    for (const Refusal& refusal : refusals)
        if (code == refusal.code)
            return QuestionPublishing::fail(draft, Lang::textAttention, refusal.text);
    // A code that is not in the table gets no alert, only the signal or the toast of fail().
    QuestionPublishing::fail(draft);
}

// Null: it is not published, and the user knows it.
Question published(const DraftUse& draft, const PHPRespond& respond)
{
    // Null after an error and also when take() makes no question of the record; the branches below
    // tell these cases apart.
    const Question question = respond.error ? nullptr : QuestionLists::take(respond.data.toObject());
    if (question)
        return question;
    if (respond.error)
        failBecauseOf(draft, respond.errorMsg);
    else if (respond.data.isNull())
        QuestionPublishing::fail(draft, Lang::textWarning, Lang::serverError + " " + Lang::emptyData);
    else
        QuestionPublishing::fail(draft);
    return nullptr;
}

// --- What outlives the run ---

constexpr const char* sentQuestion = "question";

// The new question that is on its way.
KeptRecords& sentQuestions()
{
    // Made at the first use and never deleted, so no destructor runs at the end of the program.
    static auto* records = new KeptRecords("sentQuestion");
    return *records;
}

void keep(const Draft& draft, const QSet<QString>& known, const Answer<>& stored)
{
    QJsonArray categories;
    for (const int id : draft.categories)
        categories.append(id);
    // JSON has no NaN, so missing tips are written as null; restore() turns that back into NaN by
    // its default value.
    sentQuestions().set(sentQuestion,
        {{"text", draft.text}, {"tips", std::isnan(draft.tips) ? QJsonValue() : QJsonValue(draft.tips)},
            {"currency", draft.currency}, {"categories", categories}, {"isSecret", draft.isSecret},
            {"type", draft.type}, {"known", QJsonArray::fromStringList(known.values())}},
        stored);
}

// The next composer begins with it, unless it has arrived.
void restore()
{
    const QJsonObject kept = sentQuestions().value(sentQuestion);
    // A draft with this text has already been begun, and a second one would offer the same
    // question twice.
    const auto isKnown = [&](const DraftUse& each) { return each->text == kept["text"].toString(); };
    if (kept.isEmpty() || std::ranges::any_of(QuestionDraft::begun(), isKnown))
        return;
    const auto draft = std::make_shared<Draft>();
    draft->text = kept["text"].toString();
    draft->tips = kept["tips"].toDouble(std::numeric_limits<double>::quiet_NaN());
    draft->currency = kept["currency"].toString();
    for (const QJsonValue& id : kept["categories"].toArray())
        draft->categories.push_back(id.toInt());
    draft->isSecret = kept["isSecret"].toBool();
    draft->setType(kept["type"].toInt());
    // Whether the server got the question is unknown after a restart. The doubt makes the next
    // send() look there before it asks, and `known` lets arrived() tell the new question from
    // older ones with the same text.
    draft->doubt = {.text = draft->text};
    for (const QJsonValue& uid : kept["known"].toArray())
        draft->doubt->known.insert(uid.toString());
    QuestionDraft::begun().push_back(draft);
}

void onConnected()
{
    // exchange() returns the old value: false the first time, which starts the loading, and true
    // at each later connection.
    if (!std::exchange(isRestored(), true))
        sentQuestions().whenLoaded(&restore);
}

// --- Publishing ---

void finish(const DraftUse& draft, const Question& question)
{
    // From here on the draft belongs to a published question, so what is sent next becomes an
    // edit.
    draft->question = question;
    draft->showPublished(*question); // whatever was tapped meanwhile
    draft->text = QString();
    draft->isSending = false;
    // The composer works on the open draft only; one that finishes in the background must not be
    // reported as its result.
    if (draft == QuestionDraft::open())
        QuestionsManager::S_CURRENT_QUESTION_UPDATED.invoke();
}

void finishNew(const DraftUse& draft, const Question& question)
{
    // The record goes first, so that the next run doesn't bring back a question that is published.
    // The type is set before S_QUESTIONS, so that a listener which reads the question finds it,
    // and finish() comes last because it empties the draft's text.
    sentQuestions().remove(sentQuestion);
    question->setType(draft->typeName()); // which the reply may leave out
    QuestionsManager::S_QUESTIONS.invoke();
    QuestionNews::tellNew(question->uid(), joined(question->categories()));
    finish(draft, question);
}

void create(const DraftUse& draft)
{
    // The user's questions before the request. If the reply gets lost, one with the same text
    // whose uid is not among them must be the new one.
    QSet<QString> known;
    for (const Question& question : QuestionLists::own())
        known.insert(question->uid());
    const auto send = [=] {
        PHP::question_create(
            [=](const PHPRespond& respond) {
                // Only a network error leaves open whether the server has the question, so the
                // doubt is noted and the kept record stays. With any other reply the matter is
                // decided and the record can go.
                if (respond.isNetworkError())
                    draft->doubt = {draft->text, known};
                else
                    sentQuestions().remove(sentQuestion);
                if (const Question question = published(draft, respond))
                    finishNew(draft, question);
            },
            form(*draft, draft->text));
    };
    // The request is handed over as the answer to the storing and not sent here, so that the
    // record is there before the server can know the question.
    keep(*draft, known, inThisSession(send));
}

void finishEdited(const DraftUse& draft, const Question& question)
{
    // Also reached from goOn(), when an addition whose reply was lost turns out to have arrived.
    QuestionsManager::S_QUESTION.invoke(question);
    finish(draft, question);
    QuestionNews::tell(WSMethodType::QUESTION_UPDATED, question->uid(), {}, true);
}

// Without a text only what belongs to it changes.
void edit(const DraftUse& draft, const QString& text = {})
{
    PHP::question_edit(
        [=](const PHPRespond& respond) {
            // Only a text leaves a doubt, because sent twice it could be added twice, while
            // properties are just set again. `known` stays empty: goOn() recognises an addition by
            // the last part of the question, not by uid.
            if (respond.isNetworkError() && !text.isEmpty())
                draft->doubt = {text};
            if (respond.error)
                QuestionPublishing::fail(draft);
            else if (const Question question = published(draft, respond))
                finishEdited(draft, question);
        },
        draft->question->uid(), form(*draft, text));
}

// --- A second try ---

// The question that was published although its reply was lost.
Question arrived(const Doubt& doubt)
{
    // With known uids a and b, and now a, b and c in the list, only c can be the lost one, and
    // only if it is open and has the same text.
    for (const Question& question : QuestionLists::own())
        if (question->isOpen() && !doubt.known.contains(question->uid()) && question->text() == doubt.text)
            return question;
    return nullptr;
}

// Declared ahead because send(), lookFirst() and goOn() call each other in a circle.
void send(const DraftUse& draft);

bool finishArrived(const DraftUse& draft, const Doubt& doubt)
{
    const Question question = arrived(doubt);
    if (!question)
        return false;
    // Taken before finishNew() empties it. If "A" was sent and the draft now says "B", "B" is put
    // back and goOn() sends it as an addition; if it still says "A", the draft stays empty.
    const QString text = draft->text;
    finishNew(draft, question);
    // What he has written since becomes an addition.
    if (text != doubt.text)
        draft->text = text;
    return true;
}

void goOn(const DraftUse& draft, const Doubt& doubt)
{
    if (draft->question) {
        // The first part is the question itself, so an addition can only have arrived when there
        // are at least two. With parts "Q" and "A", a doubt about "A" and "A" still in the draft,
        // nothing is left to send; a changed text is sent.
        const auto& parts = draft->question->messages();
        if (parts.size() > 1 && parts.back().text == doubt.text && doubt.text == draft->text)
            return finishEdited(draft, draft->question);
        return send(draft);
    }
    // Three ways out: not arrived, so it is created now; arrived with more text since, which is
    // sent as an edit; arrived with nothing more, and no request follows.
    if (!finishArrived(draft, doubt) || !draft->text.isEmpty())
        send(draft);
}

// Nobody asks twice because the first reply was lost.
void lookFirst(const DraftUse& draft)
{
    const QString uid = draft->question ? draft->question->uid() : QString();
    PHP::question_get(
        [=](const PHPRespond& respond) {
            // The doubt stays on the draft, so the next try looks again.
            if (respond.error)
                return QuestionPublishing::fail(draft);
            // Asked without a uid, the reply lists the user's questions under "mine"; with one, it
            // is the record itself. All are taken in before goOn(), which searches the lists.
            const QJsonArray records
                = uid.isEmpty() ? Convert::toList(respond.data["mine"]) : QJsonArray {respond.data};
            for (const QJsonValue& record : records)
                QuestionLists::take(record.toObject());
            // The doubt is removed before goOn() runs; otherwise its send() would come back here
            // without end.
            goOn(draft, *std::exchange(draft->doubt, std::nullopt));
        },
        {}, uid);
}

void send(const DraftUse& draft)
{
    // Once somebody has answered, the question can't be changed any more; this is checked before
    // the draft counts as sending.
    if (draft->question && draft->question->answersCount() > 0)
        return QuestionPublishing::fail(draft, Lang::textAlert, Lang::alertUpdateQuestion);
    draft->isSending = true;
    // The doubt comes first, because it concerns both new questions and additions.
    if (draft->doubt)
        lookFirst(draft);
    else if (draft->question)
        edit(draft, draft->text);
    else
        create(draft);
}

// NaN means no tips were chosen; a question that is already published passes in any case.
bool lacksTips(const Draft& draft) { return !draft.question && std::isnan(draft.tips); }
}

void QuestionPublishing::init() { WS::S_CONNECTED.add(&onConnected); }

void QuestionPublishing::publish(const QuestionDraft::Use& draft)
{
    if (!draft->question)
        FirstQuestion::onOwnQuestion();
    // A new question that is secret or public needs tips. Without them it is refused here and no
    // request is made.
    if (draft->isSecret && lacksTips(*draft))
        fail(draft, Lang::information, Lang::textIncognitoTips);
    else if (draft->typeName() == QLatin1String(QuestionsManager::TYPE_PUBLIC) && lacksTips(*draft))
        fail(draft, Lang::information, Lang::textTypePublicTips);
    else
        send(draft);
}

void QuestionPublishing::updateProperties(const QuestionDraft::Use& draft)
{
    // For a new question nothing is sent, since create() takes the properties along with the text.
    if (draft->question)
        edit(draft);
}

void QuestionPublishing::fail(const QuestionDraft::Use& draft, const QString& title, const QString& text)
{
    // Cleared before anything is reported, so that a listener can start the next try at once.
    draft->isSending = false;
    if (!text.isEmpty())
        alertWhenFree({.title = title, .text = text});
    if (draft == QuestionDraft::open())
        return QuestionsManager::S_QUESTION_CREATE_FAIL.invoke();
    ToastMessage::display(Lang::sendMessageFail);
}

void QuestionPublishing::settle(const QuestionDraft::Use& draft)
{
    // Works on the lists as they are, without asking the server. finishArrived() gets a reference
    // into the doubt, so the doubt may be reset only after it has returned.
    if (!draft->isSending && !draft->question && draft->doubt && finishArrived(draft, *draft->doubt))
        draft->doubt.reset();
}

void QuestionPublishing::forgetSent() { sentQuestions().remove(sentQuestion); }
