#include "sys/categories/CategoryManager.h"

#include "data/SelectorItemData.h"

void CategoryManager::init() {}

void CategoryManager::loadAllCategories() { S_CATEGORIES_LOADED.invoke(); }

bool CategoryManager::getCategoriesLoaded() { return false; }

void CategoryManager::setFilter(const QString&) {}

CategoryManager::Items CategoryManager::getCategoriesArrayFiltered() { return {}; }

CategoryManager::Items CategoryManager::getCategoriesByID(const std::vector<int>&) { return {}; }

CategoryManager::Items CategoryManager::getLanguagesArrayFiltered() { return {}; }
