#include "sys/categories/CategoryManager.h"

#include "Config.h"
#include "data/SelectorItemData.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/errors/tellFailure.h"
#include "sys/php/PHP.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "utils/Convert.h"
#include "utils/findFirst.h"

namespace {
using Items = CategoryManager::Items;

struct CategoriesState {
    Items all {};
    QString filter {};
    bool isLoading = false;
    bool isAwaited = false; // by the user
    bool isLost = false; // asked for again with the next connection
    bool isAnswered = false;
    bool hasAgreed = false;
};

constinit OfSession<CategoriesState> state;

void onCategories(const PHPRespond& respond)
{
    state().isLoading = false;
    state().isAnswered = true;
    if (!respond.error) {
        state().all.clear();
        const QJsonArray records = respond.data.toArray();
        for (const QJsonValue& record : records)
            state().all.push_back(make<SelectorItemData>("", record));
    } else if (state().isAwaited && state().all.empty()) {
        tellFailure(respond);
    }
    state().isAwaited = false;
    state().isLost = respond.isNetworkError();
    CategoryManager::S_CATEGORIES_LOADED.invoke();
}

void load()
{
    if (std::exchange(state().isLoading, true))
        return;
    state().isAnswered = false;
    PHP::search_category(&onCategories, "");
}

void onConnected()
{
    if (std::exchange(state().isLost, false))
        load();
}
}

void CategoryManager::loadAllCategories()
{
    WS::S_CONNECTED.add(&onConnected);
    state().isAwaited = true;
    load();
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
        load();
    const auto found = findFirst(
        state().all, [&](const auto& category) { return Convert::toInt32(category->data["id"]) == ids.front(); });
    return found ? Items {found} : Items();
}

Items CategoryManager::getLanguagesArrayFiltered()
{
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
    Store::load(Store::CATEGORY_NEED_DISCLAIMER,
        inThisSession([=](const QJsonValue& value, bool error) { agreed(!error && value.toBool()); }));
}

void CategoryManager::setNeedDisclaimer()
{
    PHP::info_saveLog({}, "datingDisclaimer", "agree", Config::VERSION, "mobile");
    state().hasAgreed = true;
    Store::save(Store::CATEGORY_NEED_DISCLAIMER, true);
}
