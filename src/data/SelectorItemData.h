#pragma once

#include "platform/Object.h"

#include <QJsonValue>

// Something to choose: a label to show, and what it stands for.
class SelectorItemData : public Object {
public:
    SelectorItemData(QString label, QJsonValue data)
        : label(std::move(label))
        , data(std::move(data))
    {
    }

    QString label;
    QJsonValue data; // of a category its record: id, name, total
    bool selected = false; // for rows that show a tick; selectors keep their own account
};
