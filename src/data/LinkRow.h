#pragma once

#include "platform/Object.h"
#include "sys/assets/IconId.h"

// A line of a menu. Who wants more back with the tap derives a record of his own.
class LinkRow : public Object {
public:
    LinkRow(QString fullLink, int id, IconId icon = IconId::None, bool disabled = false)
        : fullLink(std::move(fullLink))
        , id(id)
        , icon(icon)
        , disabled(disabled)
    {
    }

    const QString fullLink; // markup: texts of people are escaped; the id is shown when empty
    const int id;
    const IconId icon;
    const bool disabled; // grey; the tap arrives all the same
};
