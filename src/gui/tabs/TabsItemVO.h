#pragma once

#include "sys/assets/IconId.h"

#include <QString>

// What a tab of a Tabs strip is made of.
struct TabsItemVO {
    QString name {};
    QString id {};
    IconId icon = IconId::None;
    bool doSelection = true; // false: a tap is reported, but the strip does not show the tab as chosen
};
