#pragma once

#include "platform/Callback.h"

// For who rebuilds what the user may be pressing: his tap would be lost, or fall on what comes to lie there. True while
// a finger is down; the callback then comes once it has left.
//
//     if (_isDisposed || waitForFinger(bind<&SettingsScreen::rebuild>(this)))
//         return;
bool waitForFinger(const Callback<>& callback);
