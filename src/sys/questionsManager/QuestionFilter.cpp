/*
 * Decides which questions the user sees by category or tips, out of one state kept for the
 * session. Picking categories replaces the filter and asks the server for matching questions;
 * those not known yet go into QuestionLists, but stay off its plain list. QuestionLists in turn
 * runs the fit and hidden tests when it sorts records into lists and builds the tab, and passes
 * its sorted questions here to have some with tips moved up.
 */
#include "sys/questionsManager/QuestionFilter.h"

#include "data/SelectorItemData.h"
#include "sys/auth/OfSession.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/QuestionLists.h"
#include "utils/Convert.h"
#include "vo/QuestionVO.h"

#include <algorithm>

namespace {
// Categories that mean something
constexpr int noCategory = 2; // also stands for questions without any
constexpr int dating = QuestionFilter::DATING;

struct FilterState {
    bool tipsOnly = false;
    bool publicTipsOnly = false;
    std::vector<int> categories {};
    QString names = "";
    QStringList promoted {};
};

constinit OfSession<FilterState> state;

bool isWanted(int category) { return std::ranges::find(state().categories, category) != state().categories.end(); }

void onOthers(const PHPRespond& respond)
{
    if (respond.error || !respond.data.isObject())
        return;
    const QJsonArray others = Convert::toList(respond.data["others"]);
    for (const QJsonValue& record : others) {
        const QString uid = Convert::toText(record["uid"]);
        // A known question keeps its record and its place on the lists; taking it again and
        // unlisting it would drop it from the unfiltered tab.
        if (QuestionLists::find(uid))
            continue;
        QuestionLists::take(record.toObject());
        QuestionsManager::removeQuestionFromOthers(uid); // only who looks for its category sees it
    }
    QuestionsManager::S_QUESTIONS_FILTERED.invoke();
}
}

// --- Categories ---

void QuestionFilter::clearCategories()
{
    state().categories.clear();
    state().names = "";
}

bool QuestionFilter::hasCategories() { return !state().categories.empty(); }

// One shared category is enough: a question in 3 and 7 fits a filter of 7 and 9. One without
// categories fits only if 2 was picked.
bool QuestionFilter::fitsCategories(const QuestionVO& question)
{
    const auto& categories = question.categories();
    return categories.empty() ? isWanted(noCategory) : std::ranges::any_of(categories, &isWanted);
}

bool QuestionFilter::isHidden(const QuestionVO& question)
{
    return std::ranges::find(question.categories(), dating) != question.categories().end() && !isWanted(dating);
}

bool QuestionFilter::isHidden(const QStringList& categories)
{
    return categories.contains(QString::number(dating)) && !isWanted(dating);
}

void QuestionsManager::getFilteredQuestionsFromServer(const Items& categories)
{
    QStringList ids;
    QStringList names;
    // The new filter holds before the request leaves, so the tab filters by it while the answer is
    // on its way. An empty choice asks nothing.
    state().categories.clear();
    for (const auto& category : categories) {
        state().categories.push_back(Convert::toInt32(category->data["id"]));
        ids.append(QString::number(state().categories.back()));
        names.append(Convert::toText(category->data["name"]));
    }
    state().names = names.join(", ");
    if (categories.empty())
        S_FILTER_CLEARED.invoke();
    else
        PHP::question_get(&onOthers, {}, {}, ids.join(','));
}

QString QuestionsManager::getCategoriesFilterNames() { return state().names; }

std::vector<int> QuestionsManager::getCategoriesFilter() { return state().categories; }

// --- Tips ---

bool QuestionFilter::fitsTips(const QuestionVO& question)
{
    // The restriction to public tips counts only while tips alone are wanted; by itself it hides
    // nothing.
    const FilterState& now = state();
    return !now.tipsOnly
        || (question.hasTips() && (!now.publicTipsOnly || question.type() == QuestionsManager::TYPE_PUBLIC));
}

void QuestionFilter::promoteTips(QuestionsManager::Questions& newestFirst)
{
    constexpr qsizetype most = 2;
    QStringList& promoted = state().promoted;
    promoted.clear();
    if (hasCategories() && state().categories.front() == dating)
        return;
    // Each hit is rotated to the place after those already promoted, and the rest keeps its order:
    // with tips at 1 and 4, a b c d e becomes b e a c d.
    for (size_t i = 0; i < newestFirst.size() && promoted.size() < most; ++i) {
        if (!newestFirst[i]->hasTips())
            continue;
        const auto from = newestFirst.begin() + qsizetype(i);
        std::rotate(newestFirst.begin() + promoted.size(), from, from + 1);
        // The list has not grown yet, so its size is still the index just filled.
        promoted.append(newestFirst[size_t(promoted.size())]->uid());
    }
}

void QuestionFilter::promoteNone() { state().promoted.clear(); }

bool QuestionsManager::isPromoted(const QString& uid) { return state().promoted.contains(uid); }

QString QuestionsManager::getLastTipsQUID() { return state().promoted.isEmpty() ? QString() : state().promoted.last(); }

bool QuestionsManager::getShowTipsOnly() { return state().tipsOnly; }

void QuestionsManager::setShowTipsOnly(bool tipsOnly) { state().tipsOnly = tipsOnly; }

bool QuestionsManager::getShowTipsOnlyPublic() { return state().publicTipsOnly; }

void QuestionsManager::setShowTipsOnlyPublic(bool publicOnly) { state().publicTipsOnly = publicOnly; }
