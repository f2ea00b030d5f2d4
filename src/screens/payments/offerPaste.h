#pragma once

#include "platform/Callback.h"

// Offers to paste the clipboard; what is no use there is pale and can't be taken.
void offerPaste(bool isUsable, const Answer<>& paste);
