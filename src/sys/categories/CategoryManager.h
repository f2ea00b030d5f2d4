#pragma once

#include "platform/Callback.h"
#include "sys/signals/Signal.h"

#include <QJsonArray>
#include <vector>

class SelectorItemData;

// The categories of questions and channels, and the languages of questions.
class CategoryManager {
public:
    using Items = std::vector<std::shared_ptr<SelectorItemData>>;

    static void loadAllCategories(); // ends in S_CATEGORIES_LOADED
    static bool getCategoriesLoaded(); // the server has answered, well or not
    static void setFilter(const QString& text); // a part of the name; raises S_CATEGORIES_LOADED
    static Items getCategoriesArrayFiltered();
    static QJsonArray getCategoriesArray(); // the server's last good list, as it came
    static Items getCategoriesData(); // the same as records
    static Items getCategoriesByID(const std::vector<int>& ids); // the first id's alone; loads a missing list
    static Items getLanguagesArrayFiltered(); // always the same records: a selection knows them by these

    static inline constinit Signal<> S_CATEGORIES_LOADED {"CategoryManager.S_CATEGORIES_LOADED"}; // also after an error

    // Who asks in secret agrees once to what others may then see of him.
    static void getNeedDisclaimer(const Answer<bool>& agreed);
    static void setNeedDisclaimer(); // he has agreed
};
