#pragma once

#include "platform/Callback.h"
#include "sys/signals/Signal.h"

#include <vector>

class SelectorItemData;

// The categories of questions and channels, and the languages of questions.
class CategoryManager {
public:
    using Items = std::vector<std::shared_ptr<SelectorItemData>>;

    static void init();
    static void loadAllCategories(); // ends in S_CATEGORIES_LOADED
    static bool getCategoriesLoaded();
    static void setFilter(const QString& text);
    static Items getCategoriesArrayFiltered();
    static Items getCategoriesByID(const std::vector<int>& ids);
    static Items getLanguagesArrayFiltered();

    static inline constinit Signal<> S_CATEGORIES_LOADED {"CategoryManager.S_CATEGORIES_LOADED"}; // also after an error
};
