/*
 * Keeps what the user writes for a new or changed question, with its tips, categories, languages,
 * type and secrecy. One draft is open, and the getters and setters work on it; others that were
 * begun wait in a list until they are sent or emptied. createUpdateQuestion checks the text and
 * hands the draft to QuestionPublishing, which shares it, so a late reply still reaches the right
 * one. A picture takes the same way, as a text that describes it.
 */
#include "sys/questionsManager/QuestionDraft.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/SelectorItemData.h"
#include "langs/Lang.h"
#include "sys/auth/OfSession.h"
#include "sys/categories/CategoryManager.h"
#include "sys/chatManager/Attachments.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/questionsManager/QuestionFilter.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionPublishing.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/QuestionVO.h"

#include <algorithm>

namespace {
using Question = QuestionsManager::Question;
using Items = QuestionsManager::Items;

constexpr int mostUnanswered = 3;

// Open is never null, as the code here uses it unchecked. It need not be among the begun ones:
// only setDraft puts a draft there.
struct Drafts {
    QuestionDraft::Use open = std::make_shared<QuestionDraft>();
    std::vector<QuestionDraft::Use> begun {};
};

constinit OfSession<Drafts> drafts;

QuestionDraft& draft() { return *drafts().open; }

bool isOver(const QuestionDraft::Use& draft)
{
    // A draft being sent must stay, even without a text, because its reply is still to come.
    return !draft->isSending && draft->text.isEmpty() && draft->typed.isEmpty();
}

struct QuestionKind {
    const char* type;
    LangText label;
};
// The position is the type's index: 0 is private, 1 is public. setType clamps to this range, so 5
// becomes 1 and -1 becomes 0, and reading kinds by the type stays within bounds.
constexpr QuestionKind kinds[] = {
    {QuestionsManager::TYPE_PRIVATE, Lang::textQuestionTypePrivate},
    {QuestionsManager::TYPE_PUBLIC, Lang::textQuestionTypePublic},
};

// --- A picture in place of a text ---

// Only what was picked for it: any other picture is private.
bool isForQuestion(const QString& chatUID)
{
    return chatUID == PhotoGaleryManager::QUESTION
        && MobileGui::mainScreenClass() == &Screens::QuestionCreateUpdateScreen;
}

void onPicked(bool success, const std::shared_ptr<ImageBitmapData>& image, const QString& title, const QString& chatUID)
{
    // Checked here and again after the upload, since the user may have left the screen in between;
    // the picture is then not published.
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

// --- The record ---

void QuestionDraft::setType(int index) { type = std::clamp(index, 0, int(std::size(kinds)) - 1); }

const char* QuestionDraft::typeName() const { return kinds[type].type; }

void QuestionDraft::showPublished(const QuestionVO& published)
{
    tips = published.tipsAmount();
    currency = published.tipsCurrency();
    categories = published.categories();
    isSecret = published.incognito();
    // Turns the comparison into an index, 1 for public and 0 for anything else, so it relies on
    // the order of kinds.
    type = published.type() == QuestionsManager::TYPE_PUBLIC;
}

QuestionDraft::Use& QuestionDraft::open() { return drafts().open; }

std::vector<QuestionDraft::Use>& QuestionDraft::begun() { return drafts().begun; }

void QuestionDraft::init()
{
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.add(&onPicked);
    ImageUploader::S_FILE_UPLOADED.add(&onUploaded);
    QuestionPublishing::init();
}

// --- Which one is written ---

Question QuestionsManager::getCurrentQuestion() { return draft().question; }

void QuestionsManager::setCurrentQuestion(const Question& question)
{
    std::vector<QuestionDraft::Use>& begun = drafts().begun;
    // Settled first, because isOver judges by what settling leaves.
    std::ranges::for_each(begun, &QuestionPublishing::settle);
    std::erase_if(begun, &isOver);
    auto next = std::make_shared<QuestionDraft>(QuestionDraft {.question = question});
    // The same question means the same object, and null matches null, so an unsent new question
    // comes back as well. Of several matches the last wins, which is the one opened most recently.
    // A draft being sent is passed over, and a fresh one takes its place.
    for (const QuestionDraft::Use& each : begun)
        if (each->question == question && !each->isSending)
            next = each;
    setDraft(next);
}

void QuestionsManager::resetCurrentProperties(const QString& typed)
{
    const QuestionDraft::Use open = drafts().open;
    // Only a text that was not sent is replaced by what stands in the field now; one on its way
    // must stay as it was sent.
    if (!getUnsentText().isEmpty()) {
        open->text = typed;
        if (typed.isEmpty() && !open->question)
            QuestionPublishing::forgetSent(); // he has thrown it away
    }
    // A reply may still come for the former one.
    drafts().open = std::make_shared<QuestionDraft>(QuestionDraft {.question = open->question});
}

void QuestionsManager::keepTyped(const QString& typed)
{
    // An unsent text is already kept in the draft, and the typed one would only compete with it.
    if (getUnsentText().isEmpty())
        draft().typed = typed;
}

// Handed out once: the draft is left without it.
QString QuestionsManager::takeTyped() { return std::exchange(draft().typed, {}); }

std::shared_ptr<QuestionDraft> QuestionsManager::getDraft() { return drafts().open; }

void QuestionsManager::setDraft(const std::shared_ptr<QuestionDraft>& draft)
{
    QuestionPublishing::settle(draft);
    // For a published question its own values replace those in the draft, so the screen starts
    // from what others see.
    if (draft->question)
        draft->showPublished(*draft->question);
    // Removed and added again, so each draft is listed once and the latest stands last, as
    // setCurrentQuestion expects.
    std::erase(drafts().begun, draft);
    drafts().begun.push_back(draft);
    drafts().open = draft;
}

bool QuestionsManager::isSending() { return draft().isSending; }

// A text counts as unsent from the moment it is set until sending starts, and again if the sending
// ends with the text still there.
QString QuestionsManager::getUnsentText() { return draft().isSending ? QString() : draft().text; }

void QuestionsManager::createUpdateQuestion(const QString& text)
{
    const QuestionDraft::Use open = drafts().open;
    // Stored before the checks, so that a refused text is not lost. The length is taken untrimmed,
    // so blanks count towards it, and too many of them get the alert about length.
    open->text = text;
    if (text.size() > LONGEST_TEXT)
        QuestionPublishing::fail(open, Lang::textAlert, Lang::textMessageIsTooLong + QString::number(LONGEST_TEXT));
    else if (text.trimmed().isEmpty())
        QuestionPublishing::fail(open);
    else
        QuestionPublishing::publish(open);
}

// --- What belongs to it ---

double QuestionsManager::getTipsAmount() { return draft().tips; }

QString QuestionsManager::getTipsCurrency() { return draft().currency; }

void QuestionsManager::saveTipsForCurrentQuestion(double amount, const QString& currency)
{
    if (isSending())
        return;
    // Clears the former choice first. An amount of 5 then sets tips and currency, while 0 leaves
    // NaN and no currency; both count as confirmed, since no tips is a choice too.
    resetTips();
    if (amount > 0) {
        draft().tips = amount;
        draft().currency = currency;
    }
    draft().areTipsConfirmed = true;
    S_TIPS.invoke();
    QuestionPublishing::updateProperties(drafts().open);
}

void QuestionsManager::resetTips()
{
    // NaN stands for no amount. It is not equal even to itself, so test it with isnan, not with
    // ==.
    draft().tips = std::numeric_limits<double>::quiet_NaN();
    draft().currency = QString();
    draft().areTipsConfirmed = false;
}

bool QuestionsManager::getTipsSetted() { return draft().areTipsConfirmed; }

bool QuestionsManager::getQuestionSecretMode() { return draft().isSecret; }

void QuestionsManager::saveSecretMode(bool secret) { draft().isSecret = secret; }

QString QuestionsManager::getQuestionType() { return draft().typeName(); }

QString QuestionsManager::getQuestionTypeLabel() { return kinds[draft().type].label; }

void QuestionsManager::setQuestionType(int index) { draft().setType(index); }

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
    // Only the ids are kept; getQuestionCategories looks the items up again, in this order.
    for (const auto& category : categories)
        draft().categories.push_back(Convert::toInt32(category->data["id"]));
    S_CATEGORIES.invoke();
    QuestionPublishing::updateProperties(drafts().open);
}

Items QuestionsManager::getQuestionCategories()
{
    Items categories;
    for (const int id : draft().categories)
        for (const auto& category : CategoryManager::getCategoriesByID({id}))
            categories.push_back(category);
    return categories;
}

QString QuestionsManager::getQuestionCategoriesString()
{
    QStringList names;
    for (const auto& category : getQuestionCategories()) {
        // In secret mode only the dating category gets the addition: one named "Dating" reads
        // "Dating incognito", the others stay plain.
        const bool isIncognito = draft().isSecret && Convert::toInt32(category->data["id"]) == QuestionFilter::DATING;
        names.append(Convert::toText(category->data["name"]) + (isIncognito ? " incognito" : ""));
    }
    return names.join(", ");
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
    // True means that he has too many: with 2 questions in the status "created" it is false, with
    // 3 it is true.
    return std::ranges::count(own, "created", [](const Question& question) { return question->status(); })
        >= mostUnanswered;
}

QuestionsManager::Unpaid QuestionsManager::checkForUnsatisfiedQuestionWithTipsExists()
{
    // The unpaid question may be the very one he is changing, and that must not stand in his way.
    if (draft().question && !draft().question->isPaid())
        return Unpaid::No;
    // Unknown is no verdict: loading has only begun, and the caller has to ask again later.
    if (!QuestionLists::isLoaded()) {
        QuestionLists::load();
        return Unpaid::Unknown;
    }
    const Questions own = QuestionLists::own();
    // Without any questions of his own all_of is true, so the result is No.
    return std::ranges::all_of(own, [](const Question& question) { return question->isPaid(); }) ? Unpaid::No
                                                                                                 : Unpaid::Yes;
}
