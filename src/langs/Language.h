#pragma once

#include "platform/Object.h"
#include "sys/assets/IconId.h"

#include <QString>

// A language that the server offers.
class Language : public Object {
public:
    QString id {};
    QString fullLink {}; // its name; null when the server gives none
    QString hash {}; // names the version of its texts
    IconId icon = IconId::None;
};
