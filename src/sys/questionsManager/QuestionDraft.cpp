#include "sys/questionsManager/QuestionDraft.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/SelectorItemData.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/Attachments.h"
#include "sys/crypter/Crypter.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "utils/TextUtils.h"
#include "vo/QuestionVO.h"

#include <QRandomGenerator>

#include <algorithm>
#include <cmath>

namespace {
using Question = QuestionsManager::Question;
using Items = QuestionsManager::Items;

constexpr int longestText = 2048;
constexpr int mostUnanswered = 3;
constexpr int codeLength = 7; // of the server's errors; a blank follows

struct Draft {
    Question question {}; // as it is published; null while a new one is written
    double tips = std::numeric_limits<double>::quiet_NaN();
    QString currency {};
    std::vector<int> categories {};
    Items languages {};
    bool isSecret = false;
    int type = 0; // of the two
};

Draft& draft()
{
    static auto* draft = new Draft;
    return *draft;
}

struct FirstQuestion {
    std::optional<int> seconds {}; // until it is asked
    bool hasAsked = false; // the user himself, in this run
};
FirstQuestion first;

struct QuestionKind {
    const char* type;
    LangText label;
};
constexpr QuestionKind kinds[] = {
    {QuestionsManager::TYPE_PRIVATE, Lang::textQuestionTypePrivate},
    {QuestionsManager::TYPE_PUBLIC, Lang::textQuestionTypePublic},
};

bool hasTips() { return !std::isnan(draft().tips); }

QString categoryIds()
{
    QStringList ids;
    for (const int id : draft().categories)
        ids.append(QString::number(id));
    return ids.join(',');
}

PHP::Question form(const QString& text)
{
    const Draft& now = draft();
    PHP::Question question {.tipsAmount = now.tips, .tipsCurrency = now.currency, .incognito = now.isSecret};
    if (!text.isNull())
        question.text = Crypter::crypt(text, QuestionsManager::MESSAGE_KEY());
    if (!now.categories.empty())
        question.categories = categoryIds();
    question.type = kinds[now.type].type;
    return question;
}

// --- Failures ---

void fail(const QString& title = {}, const QString& text = {})
{
    if (!text.isEmpty())
        DialogManager::alert({.title = title, .text = text});
    QuestionsManager::S_QUESTION_CREATE_FAIL.invoke();
}

void failBecauseOf(const QString& error)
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
        return fail(Lang::textAlert, error.mid(codeLength + 1));
    for (const Refusal& refusal : refusals)
        if (code == refusal.code)
            return fail(Lang::textAttention, refusal.text);
    fail();
}

// False: the question is not published, and the composer knows it.
bool isGood(const PHPRespond& respond)
{
    if (respond.error)
        failBecauseOf(respond.errorMsg);
    else if (respond.data.isNull())
        fail(Lang::textWarning, Lang::serverError + " " + Lang::emptyData);
    else if (!respond.data.isObject())
        fail();
    else
        return true;
    return false;
}

// --- Publishing ---

void announceNew(const Question& question)
{
    const QString ids = categoryIds();
    QuestionsManager::S_QUESTIONS.invoke();
    QuestionNews::tell(
        "questionCreated", question->uid(), {{"categories", ids.isEmpty() ? QJsonValue() : QJsonValue(ids)}}, true);
}

void onCreated(const PHPRespond& respond)
{
    if (!isGood(respond))
        return;
    const Question question = QuestionLists::take(respond.data.toObject());
    if (!question)
        return fail();
    draft().question = question;
    announceNew(question);
    QuestionsManager::S_CURRENT_QUESTION_UPDATED.invoke();
}

void create(const QString& text)
{
    first.hasAsked = true;
    if (draft().isSecret && !hasTips())
        return fail(Lang::information, Lang::textIncognitoTips);
    if (kinds[draft().type].type == QLatin1String(QuestionsManager::TYPE_PUBLIC) && !hasTips())
        return fail(Lang::information, Lang::textTypePublicTips);
    PHP::question_create(inThisSession(&onCreated), form(text));
}

void onEdited(const PHPRespond& respond)
{
    if (respond.error)
        return fail();
    if (!isGood(respond))
        return;
    const Question question = QuestionLists::take(respond.data.toObject());
    if (!question)
        return fail();
    QuestionsManager::S_QUESTION.invoke(question);
    QuestionsManager::S_CURRENT_QUESTION_UPDATED.invoke();
    QuestionNews::tell("questionUpdated", question->uid(), {}, true);
}

// Without a text only what belongs to it changes.
void edit(const QString& text = {})
{
    PHP::question_edit(inThisSession(&onEdited), draft().question->uid(), form(text));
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
    constexpr int largest = Config::MAX_UPLOAD_IMAGE_SIZE;
    const bool fits = image->width() <= largest && image->height() <= largest;
    ImageUploader::uploadChatImage(
        fits ? image : ImageManager::resize(image, {.width = largest, .height = largest, .clone = true}), chatUID,
        title, QuestionsManager::MESSAGE_KEY());
}

void onUploaded(const std::shared_ptr<ImageUploader>& uploader, const QJsonObject& file)
{
    if (isForQuestion(uploader->chatUID))
        QuestionsManager::createUpdateQuestion(Json::write(Attachments::describePicture(file)));
}

// --- The first question ---

QString pickGreeting()
{
    constexpr int attempts = 5;
    const QStringList texts = Lang::firstQuestionRavlo.text().split(';');
    for (int i = 0; i < attempts; ++i) {
        const auto index = QRandomGenerator::global()->bounded(texts.size());
        if (const QString text = TextUtils::clearDelimeters(texts[index]).trimmed(); !text.isEmpty())
            return text;
    }
    return {};
}

void askFirstQuestion()
{
    if (WSClient::getWasMessage() || first.hasAsked)
        return;
    const QString text = pickGreeting();
    const QString language = LangManager::model() ? LangManager::model()->getCurrentLanguageID() : QString();
    if (text.isEmpty())
        return;
    // Nothing to do with what the user may be writing by now.
    PHP::question_createFirstRavlo(inThisSession([](const PHPRespond& respond) {
        const Question question = respond.error ? nullptr : QuestionLists::take(respond.data.toObject());
        if (question)
            announceNew(question);
    }),
        language.isEmpty() ? LangModel::EN : language, Crypter::crypt(text, QuestionsManager::MESSAGE_KEY()));
}
}

void QuestionDraft::init()
{
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.add(&onPicked);
    ImageUploader::S_FILE_UPLOADED.add(&onUploaded);
}

void QuestionDraft::clear()
{
    Delayed::cancel(&askFirstQuestion);
    draft() = {};
}

Question QuestionsManager::getCurrentQuestion() { return draft().question; }

void QuestionsManager::setCurrentQuestion(const Question& question)
{
    resetCurrentProperties();
    draft().question = question;
    if (!question)
        return;
    draft().tips = question->tipsAmount();
    draft().currency = question->tipsCurrency();
    draft().categories = question->categories();
    draft().isSecret = question->incognito();
    draft().type = question->type() == TYPE_PUBLIC;
}

void QuestionsManager::resetCurrentProperties() { draft() = {.question = draft().question}; }

void QuestionsManager::createUpdateQuestion(const QString& text)
{
    const Question& question = draft().question;
    if (text.size() > longestText)
        fail(Lang::textAlert, Lang::textMessageIsTooLong + QString::number(longestText));
    else if (text.trimmed().isEmpty())
        fail();
    else if (!question)
        create(text);
    else if (question->answersCount() > 0)
        fail(Lang::textAlert, Lang::alertUpdateQuestion);
    else
        edit(text);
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
    if (draft().question)
        edit();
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
    if (draft().question)
        edit();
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

void QuestionsManager::setFirstQuestionTimeOut(int seconds) { first.seconds = seconds; }

void QuestionsManager::startFirstQuestion()
{
    if (first.seconds && std::exchange(Auth::needToAskFirstQuestion, false))
        Delayed::seconds(*first.seconds, &askFirstQuestion);
}
