/*
 * Adds one flag to the common screen inputs: pay buttons show unless it is cleared.
 */
#pragma once

#include "vo/screen/ScreenData.h"

class AttachScreenData : public ScreenData {
public:
    bool showPayButtons = true;
};
