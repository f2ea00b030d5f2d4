#pragma once

#include "support/StageTest.h"
#include "sys/dialogManager/DialogManager.h"

// The app's shell over an empty login screen; dialogs are answered as a user does.
class DialogTest : public StageTest {
protected:
    DialogTest();

    // The mark in the dialog's corner.
    void tapClose();
    void back() { pressKey("back"); }
    void wait() { seconds(0.5); }
    // Which main screen is on show.
    QString mainScreen() const;
};
