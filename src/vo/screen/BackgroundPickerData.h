#pragma once

#include "vo/screen/ScreenData.h"

// For the choice of a chat's background.
class BackgroundPickerData : public ScreenData {
public:
    QString chatId {};
    QString currentBackgroundId {}; // null = the usual one
};
