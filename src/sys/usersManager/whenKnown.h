#pragma once

#include "platform/Callback.h"

#include <QString>

// Calls once the bank or the phone book has told who he is, perhaps at once. When nobody does, the user hears why, and
// nothing follows.
void whenKnown(const QString& uid, const Answer<>& then);
