#pragma once

#include "vo/screen/ScreenData.h"

// Whose statistics of the question service are shown.
class UserStatScreenData : public ScreenData {
public:
    QString userUID {}; // empty: the signed-in user's own
};
