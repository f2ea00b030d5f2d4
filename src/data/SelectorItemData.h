#pragma once

#include "platform/Object.h"
#include "sys/assets/IconId.h"

#include <QJsonValue>

// Something to choose: a label to show, and what it stands for.
class SelectorItemData : public Object {
public:
    SelectorItemData(QString label, QJsonValue data, IconId icon = IconId::None)
        : label(std::move(label))
        , data(std::move(data))
        , icon(icon)
    {
    }

    QString label;
    QJsonValue data; // of a category its record: id, name, total
    IconId icon; // for rows that show one
    bool selected = false; // for rows that show a tick; selectors keep their own account
};
