#pragma once

#include "platform/Colour.h"
#include "sys/assets/IconId.h"

#include <QString>

// What a swiped row offers.
struct ContextAction {
    QString type {}; // the tap zone that it reports
    QString text {};
    Rgb backgroundColor = 0;
    IconId icon = IconId::None;
};
