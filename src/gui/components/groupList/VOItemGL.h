#pragma once

#include <QString>

// What the user did on a row of a group list.
struct VOItemGL {
    QString id {};
    bool switchSelected = false; // the new state of a switch row
};
