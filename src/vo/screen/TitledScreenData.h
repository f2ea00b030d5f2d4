#pragma once

#include "vo/screen/ScreenData.h"

#include <QString>

// For screens that several things lead to, each with its own title.
class TitledScreenData : public ScreenData {
public:
    explicit TitledScreenData(QString title)
        : title(std::move(title))
    {
    }
    QString title;
};
