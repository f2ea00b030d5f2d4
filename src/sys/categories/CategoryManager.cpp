/*
 * Holds the session's categories as the server last gave them and hands them out whole, filtered
 * by name or by id. Requests go through one FreshRequest, whose reply lands in onCategories() and
 * ends in S_CATEGORIES_LOADED; a change of the filter raises the same signal, so listeners read
 * the list anew in both cases. Languages and the consent to the disclaimer are kept apart from
 * this.
 */
#include "sys/categories/CategoryManager.h"

#include "Config.h"
#include "data/SelectorItemData.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/errors/tellFailure.h"
#include "sys/php/PHP.h"
#include "sys/store/FreshRequest.h"
#include "sys/store/Store.h"
#include "utils/Convert.h"
#include "utils/findFirst.h"

namespace {
using Items = CategoryManager::Items;

void ask(const FreshRequest::Answered& answered);

struct CategoriesState {
    FreshRequest request {&ask};
    Items all {};
    QString filter {};
    bool isAwaited = false; // by the user
    bool isAnswered = false;
    bool hasAgreed = false;
};

constinit OfSession<CategoriesState> state;

void onCategories(const PHPRespond& respond)
{
    // Set after an error too, which keeps getCategoriesByID() from asking again each time it is
    // called on the signal.
    state().isAnswered = true;
    // An error leaves the last good list in place. It is told only to a user who waits and has no
    // list to look at.
    if (!respond.error) {
        state().all.clear();
        const QJsonArray records = respond.data.toArray();
        for (const QJsonValue& record : records)
            state().all.push_back(make<SelectorItemData>("", record));
    } else if (state().isAwaited && state().all.empty()) {
        tellFailure(respond);
    }
    state().isAwaited = false;
    CategoryManager::S_CATEGORIES_LOADED.invoke();
}

void ask(const FreshRequest::Answered& answered)
{
    // Also takes back an earlier answer, so getCategoriesLoaded() is false while a new request
    // runs.
    state().isAnswered = false;
    PHP::search_category(
        [=](const PHPRespond& respond) {
            if (!answered)
                return;
            // The request is ended before the listeners hear of the result, as they may ask anew
            // from within the signal.
            answered(FreshRequest::endOf(respond));
            onCategories(respond);
        },
        "");
}
}

void CategoryManager::loadAllCategories()
{
    // Set before the request, so that its failure is told to the user. A load begun by
    // getCategoriesByID() fails silently.
    state().isAwaited = true;
    state().request.renew();
}

bool CategoryManager::getCategoriesLoaded() { return state().isAnswered; }

void CategoryManager::setFilter(const QString& text)
{
    state().filter = text;
    S_CATEGORIES_LOADED.invoke();
}

Items CategoryManager::getCategoriesArrayFiltered()
{
    Items fitting;
    for (const auto& category : state().all) {
        const QString name = Convert::toText(category->data["name"]);
        // Case does not matter and any part will do: "art" finds "Party". An empty filter fits
        // each category that has a name.
        if (!name.isEmpty() && name.contains(state().filter, Qt::CaseInsensitive))
            fitting.push_back(category);
    }
    return fitting;
}

QJsonArray CategoryManager::getCategoriesArray()
{
    QJsonArray records;
    for (const auto& category : state().all)
        records.append(category->data);
    return records;
}

Items CategoryManager::getCategoriesData() { return state().all; }

Items CategoryManager::getCategoriesByID(const std::vector<int>& ids)
{
    if (ids.empty())
        return {};
    // A failed or empty list is not asked for again: whoever hears of its end looks it up anew.
    if (state().all.empty() && !state().isAnswered)
        state().request.renew();
    // With ids {7, 9} only 7 is looked for. While the list is still missing the result is empty,
    // and the caller has to ask again on S_CATEGORIES_LOADED.
    const auto found = findFirst(
        state().all, [&](const auto& category) { return Convert::toInt32(category->data["id"]) == ids.front(); });
    return found ? Items {found} : Items();
}

Items CategoryManager::getLanguagesArrayFiltered()
{
    // Built on the first call and kept for good; each caller gets a copy of the vector with the
    // same records in it.
    static const auto* languages = new Items([] {
        Items all;
        for (const char* name : {"Русский", "Deutsch", "English", "Español"})
            all.push_back(
                make<SelectorItemData>("lang", QJsonObject {{"name", QString::fromUtf8(name)}, {"total", 0}}));
        return all;
    }());
    return *languages;
}

void CategoryManager::getNeedDisclaimer(const Answer<bool>& agreed)
{
    if (state().hasAgreed)
        return agreed(true);
    // A failed read counts as not agreed, so the question is rather asked once too often.
    Store::load(Store::CATEGORY_NEED_DISCLAIMER,
        inThisSession([=](const QJsonValue& value, bool error) { agreed(!error && value.toBool()); }));
}

void CategoryManager::setNeedDisclaimer()
{
    PHP::info_saveLog({}, "datingDisclaimer", "agree", Config::VERSION, "mobile");
    // Set at once, so a question right after this one need not wait for the store.
    state().hasAgreed = true;
    Store::save(Store::CATEGORY_NEED_DISCLAIMER, true);
}
