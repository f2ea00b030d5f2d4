#pragma once

#include "data/BackgroundModel.h"

#include <vector>

class ChatBackgroundCollection {
public:
    // In the order of the picker.
    static const std::vector<BackgroundModel>& getCollection();
    // Null for an unknown id.
    static const BackgroundModel* getBackground(const QString& id);
};
