#pragma once

#include "screens/base/BaseScreen.h"

// Stands where a test needs some screen, whichever.
class EmptyScreen : public BaseScreen {
protected:
    void drawView() override {}
};
