#include "sys/questionsManager/QuestionDraft.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/SelectorItemData.h"
#include "langs/Lang.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/Attachments.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/FirstQuestion.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/store/KeptRecords.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/WS.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/QuestionVO.h"

#include <QSet>

#include <algorithm>
#include <cmath>

namespace {
using Question = QuestionsManager::Question;
using Items = QuestionsManager::Items;

constexpr int longestText = 2048;
constexpr int mostUnanswered = 3;
constexpr int codeLength = 7; // of the server's errors; a blank follows

// The connection broke before the server's reply: it may have the question all the same.
struct Doubt {
    QString text {};
    QSet<QString> known {}; // own questions of that time
};

struct Draft {
    Question question {}; // as it is published; null while a new one is written
    double tips = std::numeric_limits<double>::quiet_NaN();
    QString currency {};
    std::vector<int> categories {};
    Items languages {};
    bool isSecret = false;
    int type = 0; // of the two

    QString text {}; // until it is published
    bool isSending = false;
    std::optional<Doubt> doubt {};
};
using DraftUse = std::shared_ptr<Draft>;

struct Drafts {
    DraftUse open = std::make_shared<Draft>(); // the composer's
    DraftUse left {}; // could not be published before the user left it
    bool isRestored = false; // what the last run left
};

Drafts& drafts()
{
    static auto* drafts = new Drafts;
    return *drafts;
}

Draft& draft() { return *drafts().open; }

void showPublished(Draft& draft, const QuestionVO& question)
{
    draft.tips = question.tipsAmount();
    draft.currency = question.tipsCurrency();
    draft.categories = question.categories();
    draft.isSecret = question.incognito();
    draft.type = question.type() == QuestionsManager::TYPE_PUBLIC;
}

struct QuestionKind {
    const char* type;
    LangText label;
};
constexpr QuestionKind kinds[] = {
    {QuestionsManager::TYPE_PRIVATE, Lang::textQuestionTypePrivate},
    {QuestionsManager::TYPE_PUBLIC, Lang::textQuestionTypePublic},
};

QString joined(const std::vector<int>& categories)
{
    QStringList ids;
    for (const int id : categories)
        ids.append(QString::number(id));
    return ids.join(',');
}

PHP::Question form(const Draft& now, const QString& text)
{
    PHP::Question question {.tipsAmount = now.tips, .tipsCurrency = now.currency, .incognito = now.isSecret};
    if (!text.isNull())
        question.text = Crypter::crypt(text, QuestionsManager::MESSAGE_KEY());
    if (!now.categories.empty())
        question.categories = joined(now.categories);
    question.type = kinds[now.type].type;
    return question;
}

// --- Failures ---

void fail(const DraftUse& draft, const QString& title = {}, const QString& text = {})
{
    draft->isSending = false;
    if (!text.isEmpty())
        DialogManager::alert({.title = title, .text = text});
    if (draft == drafts().open)
        return QuestionsManager::S_QUESTION_CREATE_FAIL.invoke();
    // Its composer has gone: the next one begins with it.
    if (!draft->text.isEmpty())
        drafts().left = draft;
    ToastMessage::display(Lang::sendMessageFail);
}

void failBecauseOf(const DraftUse& draft, const QString& error)
{
    struct Refusal {
        const char* code;
        LangText text;
    };
    constexpr Refusal refusals[] = {
        {"que..16", Lang::questionYouAreBanned},
        {"que..17", Lang::questionOneByOne},
        {"que..23", Lang::questionHasUnpaid},
        {"que..24", Lang::questionNotEnoughMoney},
        {"que..28", Lang::questionWrongTipAmount},
    };
    const QString code = error.left(codeLength);
    if (code == "que..08")
        return fail(draft, Lang::textAlert, error.mid(codeLength + 1));
    for (const Refusal& refusal : refusals)
        if (code == refusal.code)
            return fail(draft, Lang::textAttention, refusal.text);
    fail(draft);
}

// Null: it is not published, and the user knows it.
Question published(const DraftUse& draft, const PHPRespond& respond)
{
    const Question question = respond.error ? nullptr : QuestionLists::take(respond.data.toObject());
    if (question)
        return question;
    if (respond.error)
        failBecauseOf(draft, respond.errorMsg);
    else if (respond.data.isNull())
        fail(draft, Lang::textWarning, Lang::serverError + " " + Lang::emptyData);
    else
        fail(draft);
    return nullptr;
}

// --- What outlives the run ---

constexpr const char* sentQuestion = "question";

// The new question that is on its way.
KeptRecords& sentQuestions()
{
    static auto* records = new KeptRecords("sentQuestion");
    return *records;
}

void keep(const Draft& draft, const QSet<QString>& known, const Answer<>& stored)
{
    QJsonArray categories;
    for (const int id : draft.categories)
        categories.append(id);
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
    if (kept.isEmpty() || drafts().left)
        return;
    const auto draft = std::make_shared<Draft>();
    draft->text = kept["text"].toString();
    draft->tips = kept["tips"].toDouble(std::numeric_limits<double>::quiet_NaN());
    draft->currency = kept["currency"].toString();
    for (const QJsonValue& id : kept["categories"].toArray())
        draft->categories.push_back(id.toInt());
    draft->isSecret = kept["isSecret"].toBool();
    draft->type = std::clamp(kept["type"].toInt(), 0, int(std::size(kinds)) - 1);
    draft->doubt = {.text = draft->text};
    for (const QJsonValue& uid : kept["known"].toArray())
        draft->doubt->known.insert(uid.toString());
    drafts().left = draft;
}

void onConnected()
{
    if (!std::exchange(drafts().isRestored, true))
        sentQuestions().whenLoaded(&restore);
}

// --- Publishing ---

void finish(const DraftUse& draft, const Question& question)
{
    draft->question = question;
    draft->text = QString();
    draft->isSending = false;
    if (draft == drafts().open)
        QuestionsManager::S_CURRENT_QUESTION_UPDATED.invoke();
}

void finishNew(const DraftUse& draft, const Question& question)
{
    sentQuestions().remove(sentQuestion);
    QuestionsManager::S_QUESTIONS.invoke();
    QuestionNews::tellNew(question->uid(), joined(draft->categories));
    finish(draft, question);
}

void create(const DraftUse& draft)
{
    QSet<QString> known;
    for (const Question& question : QuestionLists::own())
        known.insert(question->uid());
    const auto send = [=] {
        PHP::question_create(inThisSession([=](const PHPRespond& respond) {
            if (respond.isNetworkError())
                draft->doubt = {draft->text, known};
            else
                sentQuestions().remove(sentQuestion);
            if (const Question question = published(draft, respond))
                finishNew(draft, question);
        }),
            form(*draft, draft->text));
    };
    keep(*draft, known, inThisSession(send));
}

void finishEdited(const DraftUse& draft, const Question& question)
{
    QuestionsManager::S_QUESTION.invoke(question);
    finish(draft, question);
    QuestionNews::tell("questionUpdated", question->uid(), {}, true);
}

// Without a text only what belongs to it changes.
void edit(const DraftUse& draft, const QString& text = {})
{
    PHP::question_edit(inThisSession([=](const PHPRespond& respond) {
        if (respond.isNetworkError() && !text.isEmpty())
            draft->doubt = {text};
        if (respond.error)
            fail(draft);
        else if (const Question question = published(draft, respond))
            finishEdited(draft, question);
    }),
        draft->question->uid(), form(*draft, text));
}

void editProperties()
{
    if (draft().question)
        edit(drafts().open);
}

// --- A second try ---

// The question that was published although its reply was lost.
Question arrived(const Doubt& doubt)
{
    for (const Question& question : QuestionLists::own())
        if (QuestionLists::isOpen(*question) && !doubt.known.contains(question->uid())
            && question->text() == doubt.text)
            return question;
    return nullptr;
}

void send(const DraftUse& draft);

void goOn(const DraftUse& draft, const Doubt& doubt)
{
    if (draft->question) {
        const auto& parts = draft->question->messages();
        if (parts.size() > 1 && parts.back().text == doubt.text && doubt.text == draft->text)
            return finishEdited(draft, draft->question);
        return send(draft);
    }
    const Question question = arrived(doubt);
    if (!question)
        return send(draft);
    // He may have chosen another secret mode or other tips since, which it does not have.
    showPublished(*draft, *question);
    const QString text = draft->text;
    finishNew(draft, question);
    if (text == doubt.text)
        return;
    // What he has written since becomes an addition.
    draft->text = text;
    send(draft);
}

// Nobody asks twice because the first reply was lost.
void lookFirst(const DraftUse& draft)
{
    const QString uid = draft->question ? draft->question->uid() : QString();
    PHP::question_get(inThisSession([=](const PHPRespond& respond) {
        if (respond.error)
            return fail(draft);
        const QJsonArray records = uid.isEmpty() ? respond.data["mine"].toArray() : QJsonArray {respond.data};
        for (const QJsonValue& record : records)
            QuestionLists::take(record.toObject());
        goOn(draft, *std::exchange(draft->doubt, std::nullopt));
    }),
        {}, uid);
}

void send(const DraftUse& draft)
{
    if (draft->question && draft->question->answersCount() > 0)
        return fail(draft, Lang::textAlert, Lang::alertUpdateQuestion);
    draft->isSending = true;
    if (draft->doubt)
        lookFirst(draft);
    else if (draft->question)
        edit(draft, draft->text);
    else
        create(draft);
}

bool lacksTips(const Draft& draft) { return !draft.question && std::isnan(draft.tips); }

void publish(const DraftUse& draft)
{
    if (!draft->question)
        FirstQuestion::onOwnQuestion();
    if (draft->isSecret && lacksTips(*draft))
        fail(draft, Lang::information, Lang::textIncognitoTips);
    else if (kinds[draft->type].type == QLatin1String(QuestionsManager::TYPE_PUBLIC) && lacksTips(*draft))
        fail(draft, Lang::information, Lang::textTypePublicTips);
    else
        send(draft);
}

// --- A picture in place of a text ---

// Only what was picked for it: any other picture is private.
bool isForQuestion(const QString& chatUID)
{
    return chatUID == PhotoGaleryManager::QUESTION
        && MobileGui::mainScreenClass() == &Screens::QuestionCreateUpdateScreen;
}

void onPicked(bool success, const std::shared_ptr<ImageBitmapData>& image, const QString& title, const QString& chatUID)
{
    if (!success || !image || !isForQuestion(chatUID))
        return;
    ImageUploader::uploadChatImage(
        ImageManager::fitted(image, Config::MAX_UPLOAD_IMAGE_SIZE), chatUID, title, QuestionsManager::MESSAGE_KEY());
}

void onUploaded(const std::shared_ptr<ImageUploader>& uploader, const QJsonObject& file)
{
    if (isForQuestion(uploader->chatUID))
        QuestionsManager::createUpdateQuestion(Json::write(Attachments::describePicture(file)));
}
}

void QuestionDraft::init()
{
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.add(&onPicked);
    ImageUploader::S_FILE_UPLOADED.add(&onUploaded);
    WS::S_CONNECTED.add(&onConnected);
}

void QuestionDraft::clear()
{
    FirstQuestion::cancel();
    drafts() = {};
}

Question QuestionsManager::getCurrentQuestion() { return draft().question; }

void QuestionsManager::setCurrentQuestion(const Question& question)
{
    DraftUse& left = drafts().left;
    const bool goesOn = left && left->question == question;
    drafts().open = goesOn ? std::exchange(left, nullptr) : std::make_shared<Draft>();
    if (goesOn && (question || !draft().doubt || !arrived(*draft().doubt)))
        return;
    if (goesOn)
        sentQuestions().remove(sentQuestion);
    draft() = {.question = question};
    if (question)
        showPublished(draft(), *question);
}

void QuestionsManager::resetCurrentProperties(const QString& typed)
{
    const DraftUse open = drafts().open;
    const bool isUnsent = !getUnsentText().isEmpty();
    if (isUnsent && !typed.isEmpty()) {
        open->text = typed;
        drafts().left = open;
    } else if (isUnsent && !open->question) {
        sentQuestions().remove(sentQuestion); // he has thrown it away
    }
    // A reply may still come for the former one.
    drafts().open = std::make_shared<Draft>(Draft {.question = open->question});
}

bool QuestionsManager::isSending() { return draft().isSending; }

QString QuestionsManager::getUnsentText() { return draft().isSending ? QString() : draft().text; }

void QuestionsManager::createUpdateQuestion(const QString& text)
{
    const DraftUse open = drafts().open;
    open->text = text;
    if (text.size() > longestText)
        fail(open, Lang::textAlert, Lang::textMessageIsTooLong + QString::number(longestText));
    else if (text.trimmed().isEmpty())
        fail(open);
    else
        publish(open);
}

// --- What belongs to it ---

double QuestionsManager::getTipsAmount() { return draft().tips; }

QString QuestionsManager::getTipsCurrency() { return draft().currency; }

void QuestionsManager::saveTipsForCurrentQuestion(double amount, const QString& currency)
{
    resetTips();
    if (amount > 0) {
        draft().tips = amount;
        draft().currency = currency;
    }
    S_TIPS.invoke();
    editProperties();
}

void QuestionsManager::resetTips()
{
    draft().tips = std::numeric_limits<double>::quiet_NaN();
    draft().currency = QString();
}

bool QuestionsManager::getQuestionSecretMode() { return draft().isSecret; }

void QuestionsManager::saveSecretMode(bool secret) { draft().isSecret = secret; }

QString QuestionsManager::getQuestionType() { return kinds[draft().type].type; }

QString QuestionsManager::getQuestionTypeLabel() { return kinds[draft().type].label; }

void QuestionsManager::setQuestionType(int index) { draft().type = std::clamp(index, 0, int(std::size(kinds)) - 1); }

QStringList QuestionsManager::questionTypeLabels()
{
    QStringList labels;
    for (const QuestionKind& kind : kinds)
        labels.append(kind.label);
    return labels;
}

void QuestionsManager::saveCategories(const Items& categories)
{
    draft().categories.clear();
    for (const auto& category : categories)
        draft().categories.push_back(Convert::toInt32(category->data["id"]));
    S_CATEGORIES.invoke();
    editProperties();
}

Items QuestionsManager::getQuestionLanguages() { return draft().languages; }

QString QuestionsManager::getQuestionLanguagesString()
{
    QStringList names;
    for (const auto& language : draft().languages)
        names.append(Convert::toText(language->data["name"]));
    return names.join(", ");
}

void QuestionsManager::saveLanguages(const Items& languages)
{
    draft().languages = languages;
    S_LANGUAGES.invoke();
}

// --- May he ask? ---

bool QuestionsManager::checkForUnsatisfiedQuestions()
{
    const Questions own = QuestionLists::own();
    return std::ranges::count(own, "created", [](const Question& question) { return question->status(); })
        >= mostUnanswered;
}

QuestionsManager::Unpaid QuestionsManager::checkForUnsatisfiedQuestionWithTipsExists()
{
    if (draft().question && !draft().question->isPaid())
        return Unpaid::No;
    if (!QuestionLists::isLoaded()) {
        QuestionLists::load();
        return Unpaid::Unknown;
    }
    const Questions own = QuestionLists::own();
    return std::ranges::all_of(own, [](const Question& question) { return question->isPaid(); }) ? Unpaid::No
                                                                                                 : Unpaid::Yes;
}
