#pragma once

#include "platform/Callback.h"

// The terms of paying without the password. 1 = the user agrees.
void showOneClickTerms(const Answer<int>& onAnswer);
